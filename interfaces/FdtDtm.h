#pragma once

#include "platform/com/ComPtr.h"
#include "platform/com/Variant.h"

struct IFdtChannelCollection;
struct IFdtCommunication;
struct IFdtContainer;

// What a DTM and its user interfaces offer to the frame. A DTM answers S_OK also when it refuses: the out
// argument tells.

struct IDtm : IDispatch {
    static constexpr GUID iid = "096D1E6C-DBDF-4C3C-8428-CDF711E7DF65"_guid;
    using Parent = IDispatch;

    virtual HRESULT Environment(BSTR systemTag, IFdtContainer* container, VARIANT_BOOL* result) = 0;
    virtual HRESULT InitNew(BSTR deviceType, VARIANT_BOOL* result) = 0;
    virtual HRESULT Config(BSTR userInformation, VARIANT_BOOL* result) = 0;
    virtual HRESULT SetCommunication(IFdtCommunication* communication, VARIANT_BOOL* result) = 0;
    virtual HRESULT PrepareToRelease(VARIANT_BOOL* result) = 0;
    virtual HRESULT PrepareToReleaseCommunication(VARIANT_BOOL* result) = 0;
    virtual HRESULT ReleaseCommunication(VARIANT_BOOL* result) = 0;
    virtual HRESULT PrepareToDelete(VARIANT_BOOL* result) = 0;
    virtual HRESULT SetLanguage(LONG languageId, VARIANT_BOOL* result) = 0;
    virtual HRESULT GetFunctions(BSTR operationPhase, BSTR* functions) = 0;
    virtual HRESULT InvokeFunctionRequest(BSTR invokeId, BSTR functionCall, VARIANT_BOOL* result) = 0;
    virtual HRESULT PrivateDialogEnabled(VARIANT_BOOL enabled, VARIANT_BOOL* result) = 0;
};

// Which control shows a function.
struct IDtmActiveXInformation : IDispatch {
    static constexpr GUID iid = "55A74310-46D5-4439-9BAD-CF16CB9A401A"_guid;
    using Parent = IDispatch;

    virtual HRESULT GetActiveXGuid(BSTR functionCall, BSTR* classId) = 0;
    virtual HRESULT GetActiveXProgId(BSTR functionCall, BSTR* progId) = 0;
};

struct IDtmInformation : IDispatch {
    static constexpr GUID iid = "BC416AFA-6A7F-408F-84AE-2BDD567053A1"_guid;
    using Parent = IDispatch;

    virtual HRESULT GetInformation(BSTR* document) = 0;
};

struct IDtmInformation2 : IDispatch {
    static constexpr GUID iid = "6BC76901-3003-4C21-920C-35F004316923"_guid;
    using Parent = IDispatch;

    virtual HRESULT GetDeviceIdentificationInformation(BSTR deviceType, BSTR protocolId, BSTR* document) = 0;
};

struct IDtmParameter : IDispatch {
    static constexpr GUID iid = "595A308D-CB27-4C3C-BDDC-32FDAB1329CE"_guid;
    using Parent = IDispatch;

    virtual HRESULT GetParameters(BSTR parameterPath, BSTR* document) = 0;
    virtual HRESULT SetParameters(BSTR parameterPath, BSTR document, VARIANT_BOOL* result) = 0;
};

// Both requests are answered through IDtmEvents.
struct IDtmOnlineParameter : IDispatch {
    static constexpr GUID iid = "E54DC816-253A-4E88-9175-B4DEE77A60BD"_guid;
    using Parent = IDispatch;

    virtual HRESULT CancelAction(BSTR invokeId, VARIANT_BOOL* result) = 0;
    virtual HRESULT DownloadRequest(BSTR invokeId, BSTR parameterPath, VARIANT_BOOL* result) = 0;
    virtual HRESULT UploadRequest(BSTR invokeId, BSTR parameterPath, VARIANT_BOOL* result) = 0;
};

struct IDtmChannel : IDispatch {
    static constexpr GUID iid = "76165629-4F2D-4E8D-A05D-3E2086906A9F"_guid;
    using Parent = IDispatch;

    virtual HRESULT GetChannels(IFdtChannelCollection** channels) = 0;
};

struct IDtmDocumentation : IDispatch {
    static constexpr GUID iid = "5E82CD8C-218A-47B9-B2C6-DEA7873AEB63"_guid;
    using Parent = IDispatch;

    virtual HRESULT GetDocumentation(BSTR functionCall, BSTR* document) = 0;
};

// What the frame tells a DTM about other DTMs and its data set.
struct IFdtEvents : IDispatch {
    static constexpr GUID iid = "EFBB10BD-8580-407E-ADA4-2267B18BB309"_guid;
    using Parent = IDispatch;

    virtual HRESULT OnChildParameterChanged(BSTR systemTag) = 0;
    virtual HRESULT OnParameterChanged(BSTR systemTag, BSTR parameter) = 0;
    virtual HRESULT OnLockDataSet(BSTR systemTag, BSTR userName) = 0;
    virtual HRESULT OnUnlockDataSet(BSTR systemTag, BSTR userName, VARIANT_BOOL* result) = 0;
};

// A user interface of a DTM, which the frame creates and hosts.
struct IDtmActiveXControl : IDispatch {
    static constexpr GUID iid = "036D1486-387B-11D4-86E1-00E0987270B9"_guid;
    using Parent = IDispatch;

    // The frame's later calls and the DTM's close requests name the control by this invoke id.
    virtual HRESULT Init(BSTR invokeId, BSTR functionCall, IDtm* dtm, VARIANT_BOOL* result) = 0;
    virtual HRESULT PrepareToRelease(VARIANT_BOOL* result) = 0;
};

using IDtmPtr = _com_ptr_t<IDtm>;
using IDtmActiveXInformationPtr = _com_ptr_t<IDtmActiveXInformation>;
using IDtmInformationPtr = _com_ptr_t<IDtmInformation>;
using IDtmInformation2Ptr = _com_ptr_t<IDtmInformation2>;
using IDtmParameterPtr = _com_ptr_t<IDtmParameter>;
using IDtmOnlineParameterPtr = _com_ptr_t<IDtmOnlineParameter>;
using IDtmChannelPtr = _com_ptr_t<IDtmChannel>;
using IDtmDocumentationPtr = _com_ptr_t<IDtmDocumentation>;
using IFdtEventsPtr = _com_ptr_t<IFdtEvents>;
using IDtmActiveXControlPtr = _com_ptr_t<IDtmActiveXControl>;
