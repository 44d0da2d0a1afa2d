#pragma once

#include "interfaces/FdtCommunication.h"
#include "interfaces/FdtDtm.h"

// The toolkit interfaces between a DTM, its channels and its user interfaces.

// What a user interface asks of its DTM. It names itself by the invoke id that IDtmActiveXControl::Init gave
// it.
struct IDTMBaseServices : IDispatch {
    static constexpr GUID iid = "2C0085AC-8438-4DF3-9ED8-BBCFC6D49E71"_guid;
    using Parent = IDispatch;

    // Asks for the user interface to be closed; the frame then calls its PrepareToRelease.
    virtual HRESULT CloseRequest(BSTR invokeId) = 0;
    // "##" and the key when the language has no text for it.
    virtual HRESULT TranslateText(BSTR key, BSTR* text) = 0;
    virtual HRESULT LockDataSet(VARIANT_BOOL* result) = 0;
    virtual HRESULT UnlockDataSet(VARIANT_BOOL* result) = 0;
    virtual HRESULT GetVersionInfo(BSTR* text) = 0;
    virtual HRESULT GetDTMInfo(BSTR* document) = 0;
    virtual HRESULT GetItem(BSTR key, VARIANT* value) = 0;
    virtual HRESULT SetItem(BSTR key, VARIANT value, VARIANT_BOOL* result) = 0;
    // With `lockDataSet` the answer tells whether the control may edit the data set.
    virtual HRESULT RegisterActiveXControl(BSTR controlId, BSTR invokeId, IDtmActiveXControl* control,
                                           VARIANT_BOOL lockDataSet, VARIANT_BOOL* result) = 0;
    virtual HRESULT UnregisterActiveXControl(BSTR invokeId, VARIANT_BOOL unlockDataSet,
                                             VARIANT_BOOL* result) = 0;
};

// A wider form of IDTMBaseServices, which user interfaces prefer where a DTM offers it.
struct IDtmUIServicesEx : IDispatch {
    static constexpr GUID iid = "3B3E938A-CC5A-46C5-8F84-A12A074FA4A4"_guid;
    using Parent = IDispatch;

    virtual HRESULT RegisterActiveXControl(BSTR controlId, BSTR invokeId, IDtmActiveXControl* control,
                                           VARIANT_BOOL lockDataSet, VARIANT_BOOL* result) = 0;
    virtual HRESULT UnregisterActiveXControl(BSTR invokeId, VARIANT_BOOL unlockDataSet,
                                             VARIANT_BOOL* result) = 0;
    virtual HRESULT CloseRequest(BSTR invokeId) = 0;
    virtual HRESULT TranslateText(BSTR key, BSTR* text) = 0;
    virtual HRESULT LockDataSet(VARIANT_BOOL* result) = 0;
    virtual HRESULT UnlockDataSet(VARIANT_BOOL* result) = 0;
    virtual HRESULT GetVersionInfo(BSTR* text) = 0;
    virtual HRESULT GetDTMInfo(BSTR* document) = 0;
};

// Marks a DTM that serves edit sessions of its own.
struct IDtmEditServices : IDispatch {
    static constexpr GUID iid = "FD000E18-E01D-4BB4-8EA2-224759D39E9F"_guid;
    using Parent = IDispatch;
};

// Takes the notifications of a DTM; each control of a user interface offers it.
struct IUpdateUI : IDispatch {
    static constexpr GUID iid = "35A025F9-220F-415C-A960-8971D0D16B8E"_guid;
    using Parent = IDispatch;

    virtual HRESULT UpdateUI(LONG kind, VARIANT payload) = 0;
};

// The DTM's side of its own channel objects.
struct IChannelConfiguration : IDispatch {
    static constexpr GUID iid = "585FDACF-5A72-450C-AE1F-383F45961F9A"_guid;
    using Parent = IDispatch;

    virtual HRESULT SetParameterXML(BSTR document) = 0;
    virtual HRESULT GetParameterXML(BSTR* document) = 0;
    virtual HRESULT IsChannelProtected(VARIANT_BOOL* result) = 0;
    // Bits: 1 communication, 2 module slot, 4 process value.
    virtual HRESULT GetChannelKind(LONG* kind) = 0;
    virtual HRESULT GetChannelId(BSTR* id) = 0;
    virtual HRESULT SetChannelId(BSTR id) = 0;  // once
    virtual HRESULT GetChannelTag(BSTR* tag) = 0;
    virtual HRESULT SetChannelTag(BSTR tag) = 0;
    virtual HRESULT GetSupportedProtocolsXML(BSTR* document) = 0;
    virtual HRESULT AddSupportedProtocol(BSTR protocolId, BSTR protocolName) = 0;
    // These two are not implemented anywhere.
    virtual HRESULT Reserved1(BSTR first, BSTR second, BSTR third, BSTR fourth, BSTR* result) = 0;
    virtual HRESULT Reserved2(BSTR first, BSTR* result) = 0;
};

// The channel collection as its DTM fills it. Usable from any thread.
struct IChannelDictionary : IFdtChannelCollection {
    static constexpr GUID iid = "B7C9282E-7E15-49C1-A695-C37F826D808E"_guid;
    using Parent = IFdtChannelCollection;

    virtual HRESULT Add(BSTR name, IUnknown* item) = 0;
    virtual HRESULT RemoveAll() = 0;
};

inline constexpr CLSID CLSID_ChannelDictionary = "8514B9F8-E0E1-474A-95B6-CAD06165ED20"_guid;

using IDTMBaseServicesPtr = _com_ptr_t<IDTMBaseServices>;
using IDtmUIServicesExPtr = _com_ptr_t<IDtmUIServicesEx>;
using IDtmEditServicesPtr = _com_ptr_t<IDtmEditServices>;
using IUpdateUIPtr = _com_ptr_t<IUpdateUI>;
using IChannelConfigurationPtr = _com_ptr_t<IChannelConfiguration>;
using IChannelDictionaryPtr = _com_ptr_t<IChannelDictionary>;
