#pragma once

#include "dtm/object/DTMBase.h"
#include "interfaces/FdtDtm.h"
#include "interfaces/NorvixSatellite.h"
#include "platform/com/Object.h"
#include "platform/com/Stream.h"

// The COM class around a DTM: it has no behaviour of its own and hands every call to the DTM that it embeds.
// `Others` are interfaces that a class derived from this one forwards itself.
template <class Dtm, class... Others>
class CDTMObject
    : public CComObjectRoot<IDispatchImpl<IDtm>, IDispatchImpl<IDtmActiveXInformation>,
                            IDispatchImpl<IDTMBaseServices>, IDispatchImpl<IDtmInformation>,
                            IDispatchImpl<IDtmParameter>, IDispatchImpl<IFdtEvents>, IPersistStreamInit,
                            IDispatchImpl<IDtmChannel>, IDispatchImpl<IFdtCommunicationEvents>,
                            IDispatchImpl<IDtmInformation2>, Others...> {
public:
    HRESULT FinalConstruct() {
        return dtm_.Initialize(ModuleOfAddress(reinterpret_cast<const void*>(&TypeMark)), this->GetUnknown())
                   ? S_OK
                   : E_FAIL;
    }
    void FinalRelease() { dtm_.Terminate(); }

    // IDtm
    HRESULT Environment(BSTR systemTag, IFdtContainer* container, VARIANT_BOOL* result) override {
        return dtm_._Environment(systemTag, container, result);
    }
    HRESULT InitNew(BSTR deviceType, VARIANT_BOOL* result) override {
        return dtm_._InitNew(deviceType, result);
    }
    HRESULT Config(BSTR userInformation, VARIANT_BOOL* result) override {
        return dtm_._Config(userInformation, result);
    }
    HRESULT SetCommunication(IFdtCommunication* communication, VARIANT_BOOL* result) override {
        return dtm_._SetCommunication(communication, result);
    }
    HRESULT PrepareToRelease(VARIANT_BOOL* result) override { return dtm_._PrepareToRelease(result); }
    HRESULT PrepareToReleaseCommunication(VARIANT_BOOL* result) override {
        return dtm_._PrepareToReleaseCommunication(result);
    }
    HRESULT ReleaseCommunication(VARIANT_BOOL* result) override { return dtm_._ReleaseCommunication(result); }
    HRESULT PrepareToDelete(VARIANT_BOOL* result) override { return dtm_._PrepareToDelete(result); }
    HRESULT SetLanguage(LONG languageId, VARIANT_BOOL* result) override {
        return dtm_._SetLanguage(languageId, result);
    }
    HRESULT GetFunctions(BSTR operationPhase, BSTR* functions) override {
        return dtm_._GetFunctions(operationPhase, functions);
    }
    HRESULT InvokeFunctionRequest(BSTR invokeId, BSTR functionCall, VARIANT_BOOL* result) override {
        return dtm_._InvokeFunctionRequest(invokeId, functionCall, result);
    }
    HRESULT PrivateDialogEnabled(VARIANT_BOOL enabled, VARIANT_BOOL* result) override {
        return dtm_._PrivateDialogEnabled(enabled, result);
    }

    // IDtmActiveXInformation
    HRESULT GetActiveXGuid(BSTR functionCall, BSTR* classId) override {
        return dtm_._GetActiveXGuid(functionCall, classId);
    }
    HRESULT GetActiveXProgId(BSTR functionCall, BSTR* progId) override {
        return dtm_._GetActiveXProgId(functionCall, progId);
    }

    // IDtmInformation, IDtmInformation2
    HRESULT GetInformation(BSTR* document) override { return dtm_._GetInformation(document); }
    HRESULT GetDeviceIdentificationInformation(BSTR deviceType, BSTR protocolId, BSTR* document) override {
        return dtm_._GetDeviceIdentificationInformation(deviceType, protocolId, document);
    }

    // IDtmParameter
    HRESULT GetParameters(BSTR parameterPath, BSTR* document) override {
        return dtm_._GetParameters(parameterPath, document);
    }
    HRESULT SetParameters(BSTR parameterPath, BSTR document, VARIANT_BOOL* result) override {
        return dtm_._SetParameters(parameterPath, document, result);
    }

    // IDtmChannel
    HRESULT GetChannels(IFdtChannelCollection** channels) override { return dtm_._GetChannels(channels); }

    // IFdtEvents
    HRESULT OnChildParameterChanged(BSTR systemTag) override {
        return dtm_._OnChildParameterChanged(systemTag);
    }
    HRESULT OnParameterChanged(BSTR systemTag, BSTR parameter) override {
        return dtm_._OnParameterChanged(systemTag, parameter);
    }
    HRESULT OnLockDataSet(BSTR systemTag, BSTR userName) override {
        return dtm_._OnLockDataSet(systemTag, userName);
    }
    HRESULT OnUnlockDataSet(BSTR systemTag, BSTR userName, VARIANT_BOOL* result) override {
        return dtm_._OnUnlockDataSet(systemTag, userName, result);
    }

    // IFdtCommunicationEvents: the answers to the DTM's own requests go to the sink of their connection.
    HRESULT OnAbort(BSTR) override { return S_OK; }
    HRESULT OnConnectResponse(BSTR, BSTR) override { return S_OK; }
    HRESULT OnDisconnectResponse(BSTR, BSTR) override { return S_OK; }
    HRESULT OnTransactionResponse(BSTR, BSTR) override { return S_OK; }

    // IPersistStreamInit
    HRESULT GetClassID(CLSID* classId) override { return dtm_._GetClassID(classId); }
    HRESULT IsDirty() override { return dtm_._IsDirty(); }
    HRESULT Load(IStream* stream) override { return dtm_._Load(stream); }
    HRESULT Save(IStream* stream, BOOL clearDirty) override { return dtm_._Save(stream, clearDirty); }
    HRESULT GetSizeMax(ULONGLONG* size) override { return dtm_._GetSizeMax(size); }
    HRESULT InitNew() override { return dtm_._InitNew(); }

    // IDTMBaseServices
    HRESULT CloseRequest(BSTR invokeId) override { return dtm_._CloseRequest(invokeId); }
    HRESULT TranslateText(BSTR key, BSTR* text) override { return dtm_._TranslateText(key, text); }
    HRESULT LockDataSet(VARIANT_BOOL* result) override { return dtm_._LockDataSet(result); }
    HRESULT UnlockDataSet(VARIANT_BOOL* result) override { return dtm_._UnlockDataSet(result); }
    HRESULT GetVersionInfo(BSTR* text) override { return dtm_._GetVersionInfo(text); }
    HRESULT GetDTMInfo(BSTR* document) override { return dtm_._GetDTMInfo(document); }
    HRESULT GetItem(BSTR key, VARIANT* value) override { return dtm_._GetItem(key, value); }
    HRESULT SetItem(BSTR key, VARIANT value, VARIANT_BOOL* result) override {
        return dtm_._SetItem(key, value, result);
    }
    HRESULT RegisterActiveXControl(BSTR controlId, BSTR invokeId, IDtmActiveXControl* control,
                                   VARIANT_BOOL lockDataSet, VARIANT_BOOL* result) override {
        return dtm_._RegisterActiveXControl(controlId, invokeId, control, lockDataSet, result);
    }
    HRESULT UnregisterActiveXControl(BSTR invokeId, VARIANT_BOOL unlockDataSet,
                                     VARIANT_BOOL* result) override {
        return dtm_._UnregisterActiveXControl(invokeId, unlockDataSet, result);
    }

protected:
    ~CDTMObject() = default;

    Dtm dtm_;

private:
    static void TypeMark() {}  // its address tells which module this is
};
