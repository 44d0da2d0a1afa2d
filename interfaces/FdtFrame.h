#pragma once

#include "platform/com/ComPtr.h"
#include "platform/com/Variant.h"

// What a frame application offers to its DTMs. The container is the object that a DTM is given; it answers a
// query for the other interfaces as far as the frame has them.
//
// `systemTag` names a DTM in the frame's project, `invokeId` the request that a call answers. A frame says
// yes with VARIANT_TRUE only.

struct IFdtContainer : IDispatch {
    static constexpr GUID iid = "9E759E11-4708-4547-9FCC-D3EBF1C3D6F9"_guid;
    using Parent = IDispatch;

    virtual HRESULT GetXMLSchemaPath(BSTR* path) = 0;
    virtual HRESULT LockDataSet(BSTR systemTag, VARIANT_BOOL* locked) = 0;
    virtual HRESULT UnlockDataSet(BSTR systemTag, VARIANT_BOOL* unlocked) = 0;
    // The frame saves the data set now or later.
    virtual HRESULT SaveRequest(BSTR systemTag, VARIANT_BOOL* accepted) = 0;
};

struct IDtmEvents : IDispatch {
    static constexpr GUID iid = "74AAD30C-458B-4E45-BC81-232F721A57A4"_guid;
    using Parent = IDispatch;

    virtual HRESULT OnApplicationClosed(BSTR invokeId) = 0;
    virtual HRESULT OnDownloadFinished(BSTR invokeId, VARIANT_BOOL success) = 0;
    virtual HRESULT OnErrorMessage(BSTR systemTag, BSTR message) = 0;
    virtual HRESULT OnFunctionChanged(BSTR systemTag) = 0;
    virtual HRESULT OnChannelFunctionChanged(BSTR systemTag, BSTR channelPath) = 0;
    virtual HRESULT OnInvokedFunctionFinished(BSTR invokeId, VARIANT_BOOL success) = 0;
    virtual HRESULT OnNavigation(BSTR systemTag) = 0;
    virtual HRESULT OnOnlineStateChanged(BSTR systemTag, VARIANT_BOOL online) = 0;
    virtual HRESULT OnParameterChanged(BSTR systemTag, BSTR parameter) = 0;
    virtual HRESULT OnPreparedToRelease(BSTR systemTag) = 0;
    virtual HRESULT OnPreparedToReleaseCommunication(BSTR systemTag) = 0;
    virtual HRESULT OnPrint(BSTR systemTag, BSTR functionCall) = 0;
    virtual HRESULT OnProgress(BSTR systemTag, BSTR title, SHORT percentage, VARIANT_BOOL show) = 0;
    virtual HRESULT OnScanResponse(BSTR invokeId, BSTR response) = 0;
    virtual HRESULT OnUploadFinished(BSTR invokeId, VARIANT_BOOL success) = 0;
};

// Offered by frames of FDT 1.2.1.
struct IDtmEvents2 : IDispatch {
    static constexpr GUID iid = "975CB58A-668C-4E78-8528-75317C098A49"_guid;
    using Parent = IDispatch;

    virtual HRESULT OnStateChanged(BSTR systemTag, BSTR transition) = 0;
};

struct IDtmAuditTrailEvents : IDispatch {
    static constexpr GUID iid = "0EE533AF-0C43-4CB1-ADCB-AD0EF37E4E9A"_guid;
    using Parent = IDispatch;

    virtual HRESULT OnStartTransaction(BSTR systemTag, VARIANT_BOOL* accepted) = 0;
    virtual HRESULT OnEndTransaction(BSTR systemTag, VARIANT_BOOL* accepted) = 0;
    virtual HRESULT OnAuditTrailEvent(BSTR systemTag, BSTR event) = 0;
};

// Takes scan responses that are no topology-scan documents.
struct IDtmScanEvents : IDispatch {
    static constexpr GUID iid = "9988DCD7-2799-4F31-AA49-6353131CFD93"_guid;
    using Parent = IDispatch;

    virtual HRESULT OnDtmScanResponse(BSTR invokeId, BSTR response) = 0;
};

// Relays texts to an explorer view of the frame.
struct IFdtExplorer : IDispatch {
    static constexpr GUID iid = "12043CBE-A82E-40C9-A883-F681AC402F71"_guid;
    using Parent = IDispatch;

    virtual HRESULT View1(BSTR first, BSTR second) = 0;
    virtual HRESULT View2(BSTR first, BSTR second) = 0;
    virtual HRESULT View3(BSTR first, BSTR second) = 0;
    virtual HRESULT View4(BSTR first, BSTR second) = 0;
};

// Opens and closes the user interfaces of a DTM.
struct IFdtActiveX : IDispatch {
    static constexpr GUID iid = "45203FA1-B6C4-4BAF-8294-DE32672B329E"_guid;
    using Parent = IDispatch;

    virtual HRESULT OpenActiveXControlRequest(BSTR systemTag, BSTR functionCall, VARIANT_BOOL* accepted) = 0;
    virtual HRESULT CloseActiveXControlRequest(BSTR invokeId, VARIANT_BOOL* accepted) = 0;
};

struct IFdtDialog : IDispatch {
    static constexpr GUID iid = "5AC2B84D-8CEB-4D66-8670-E6EA7C9E1ACD"_guid;
    using Parent = IDispatch;

    // Returns when the user has answered.
    virtual HRESULT UserDialog(BSTR systemTag, BSTR userMessage, BSTR* answer) = 0;
};

// The frame's project: the DTMs below the channels of other DTMs.
struct IFdtTopology : IDispatch {
    static constexpr GUID iid = "8D57C543-9D42-47D8-A86B-A5ECE6F20EE8"_guid;
    using Parent = IDispatch;

    virtual HRESULT GetChildNodes(BSTR systemTag, BSTR channelPath, BSTR* children) = 0;
    virtual HRESULT CreateChild(BSTR description, BSTR channelPath, BSTR* childSystemTag) = 0;
    virtual HRESULT DeleteChild(BSTR childSystemTag, BSTR channelPath, VARIANT_BOOL* deleted) = 0;
    // The DTM object of a system tag, which the caller hands back with ReleaseDtmForSystemTag.
    virtual HRESULT GetDtmForSystemTag(BSTR systemTag, IUnknown** dtm) = 0;
    virtual HRESULT ReleaseDtmForSystemTag(BSTR systemTag, VARIANT_BOOL* released) = 0;
};

using IFdtContainerPtr = _com_ptr_t<IFdtContainer>;
using IDtmEventsPtr = _com_ptr_t<IDtmEvents>;
using IDtmEvents2Ptr = _com_ptr_t<IDtmEvents2>;
using IDtmAuditTrailEventsPtr = _com_ptr_t<IDtmAuditTrailEvents>;
using IDtmScanEventsPtr = _com_ptr_t<IDtmScanEvents>;
using IFdtExplorerPtr = _com_ptr_t<IFdtExplorer>;
using IFdtActiveXPtr = _com_ptr_t<IFdtActiveX>;
using IFdtDialogPtr = _com_ptr_t<IFdtDialog>;
using IFdtTopologyPtr = _com_ptr_t<IFdtTopology>;
