#pragma once

#include <memory>
#include <source_location>
#include <string>

#include "dtm/object/Answers.h"
#include "dtm/object/DTMBaseImpl.h"
#include "dtm/object/IChannelAdministration.h"
#include "dtm/object/IDTMBaseCallback.h"
#include "interfaces/FdtDtm.h"

class CXMLTagFilter;

// The generic DTM object. A concrete DTM derives from it and answers the callbacks it cares for; the DTM's
// COM class (dtm/object/DTMObject.h) forwards each interface method to the method of the same name with an
// underscore in front.
//
// These methods run on the frame's thread. No exception leaves them: the frame gets S_OK and learns of a
// failure from the out argument and the events that it is sent.
class CDTMBase : public CDTMBaseImpl, public IDTMBaseCallback, public IChannelAdministration {
public:
    ~CDTMBase() override;

    // A satellite component that is not registered is looked for beside the module. The owner is the COM
    // object that contains this one; it is held until the release that PrepareToRelease starts. Without an
    // owner there is no hidden window, and the frame hears at once that the release is prepared.
    //
    // False when the DTM cannot work; nothing but the destructor may follow.
    virtual bool Initialize(HMODULE module, IUnknown* owner);
    virtual void Terminate();

    // IDtm
    HRESULT _Environment(BSTR systemTag, IFdtContainer* container, VARIANT_BOOL* result);
    HRESULT _InitNew(BSTR deviceType, VARIANT_BOOL* result);
    HRESULT _Config(BSTR userInformation, VARIANT_BOOL* result);
    HRESULT _SetCommunication(IFdtCommunication* communication, VARIANT_BOOL* result);
    HRESULT _PrepareToRelease(VARIANT_BOOL* result);
    HRESULT _PrepareToReleaseCommunication(VARIANT_BOOL* result);
    HRESULT _ReleaseCommunication(VARIANT_BOOL* result);
    HRESULT _PrepareToDelete(VARIANT_BOOL* result);
    HRESULT _SetLanguage(LONG languageId, VARIANT_BOOL* result);
    HRESULT _GetFunctions(BSTR operationPhase, BSTR* functions);
    HRESULT _InvokeFunctionRequest(BSTR invokeId, BSTR functionCall, VARIANT_BOOL* result);
    HRESULT _PrivateDialogEnabled(VARIANT_BOOL enabled, VARIANT_BOOL* result);

    // IDtmActiveXInformation, IDtmInformation, IDtmInformation2, IDtmParameter, IDtmChannel
    HRESULT _GetActiveXGuid(BSTR functionCall, BSTR* classId);
    HRESULT _GetActiveXProgId(BSTR functionCall, BSTR* progId);
    HRESULT _GetInformation(BSTR* document);
    HRESULT _GetDeviceIdentificationInformation(BSTR deviceType, BSTR protocolId, BSTR* document);
    HRESULT _GetParameters(BSTR parameterPath, BSTR* document);
    HRESULT _SetParameters(BSTR parameterPath, BSTR document, VARIANT_BOOL* result);
    HRESULT _GetChannels(IFdtChannelCollection** channels);

    // IFdtEvents
    HRESULT _OnChildParameterChanged(BSTR systemTag);
    HRESULT _OnParameterChanged(BSTR systemTag, BSTR parameter);
    HRESULT _OnLockDataSet(BSTR systemTag, BSTR userName);
    HRESULT _OnUnlockDataSet(BSTR systemTag, BSTR userName, VARIANT_BOOL* result);

    // IPersistStreamInit
    HRESULT _InitNew();
    HRESULT _Load(IStream* stream);
    HRESULT _Save(IStream* stream, BOOL clearDirty);
    HRESULT _GetClassID(CLSID* classId);
    HRESULT _GetSizeMax(ULONGLONG* size);
    HRESULT _IsDirty();

    // IDTMBaseServices
    HRESULT _CloseRequest(BSTR invokeId);
    HRESULT _TranslateText(BSTR key, BSTR* text);
    HRESULT _LockDataSet(VARIANT_BOOL* result);
    HRESULT _UnlockDataSet(VARIANT_BOOL* result);
    HRESULT _GetVersionInfo(BSTR* text);
    HRESULT _GetDTMInfo(BSTR* document);
    HRESULT _GetItem(BSTR key, VARIANT* value);
    HRESULT _SetItem(BSTR key, const VARIANT& value, VARIANT_BOOL* result);
    HRESULT _RegisterActiveXControl(BSTR controlId, BSTR invokeId, IDtmActiveXControl* control,
                                    VARIANT_BOOL lockDataSet, VARIANT_BOOL* result);
    HRESULT _UnregisterActiveXControl(BSTR invokeId, VARIANT_BOOL unlockDataSet, VARIANT_BOOL* result);

    // Expires with this object. Whoever may be kept longer by the frame looks here before it uses the DTM.
    std::weak_ptr<void> GetLifetime() const { return lifetime_; }
    IUnknownPtr GetOwner() const override { return owner_; }

    // Locks, publishes and unlocks the data set; failures are logged, and told when nothing could be stored.
    void LockPublishUnlockSequence();

    // IDTMStatus
    std::wstring GetTag() override { return Callback_GetTag(); }
    std::wstring GetVersionInfo() override { return Callback_GetVersionInfo(); }

    // IChannelAdministration
    void AddChannel(const std::wstring& name, IUnknown* channel) override;
    IFdtChannelPtr CreateChannel(LONG kind, CDTMBase* owner, IChannelRequestHandler* handler,
                                 CChannelCallbackBase* callback, ULONG cookie) override;
    IUnknownPtr GetChannelCollection() override;
    void ClearChannels() override;

    // IDTMBaseCallback: the defaults
    void Callback_SetLanguage(const std::wstring&) override {}
    bool Callback_AcceptDeviceType(CDeviceType&) override { return false; }
    std::wstring Callback_GetVersionInfo() override { return {}; }
    void Callback_GetDeviceIdentity(CDTMInformationDocumentImpl&) override {}
    std::wstring Callback_GetInformationXML() override { return {}; }
    CLSID Callback_GetClassId() override { return GUID_NULL; }
    void Callback_GetLoggerConfiguration() override {}
    void Callback_SetDeviceType(CDeviceType&) override {}
    std::wstring Callback_GetTag() override { return L"_tag_not_available"; }
    bool Callback_OnCommunicationSet() override { return true; }
    bool Callback_PrepareToReleaseCommunication(bool&) override { return true; }
    bool Callback_ReleaseCommunication() override { return true; }
    bool Callback_PrepareToRelease() override { return true; }
    bool Callback_PrepareToDelete() override { return true; }
    bool Callback_ExecuteFunction(LONG, const std::wstring&, std::wstring&, bool&) override { return false; }
    void Callback_FillExportDocument(CDTMParameterDocumentImpl&) override {}
    bool Callback_ApplyParameterDocument(CDTMParameterDocumentImpl&) override { return false; }
    void Callback_OnDataSetEvent(DataSetEvent) override {}
    void Callback_UpdateFunctionStatus(IXMLDOMDocument2*, LONG) override {}
    void Callback_GetItem(const std::wstring&, _variant_t&) override {}
    bool Callback_SetItem(const std::wstring&, const _variant_t&) override { return true; }
    void Callback_OnChildParameterChanged(const std::wstring&) override {}
    std::wstring Callback_GetDeviceIdentificationInformation(CDeviceType&, const std::wstring&) override {
        return {};
    }

protected:
    using Place = std::source_location;

    // What the user interfaces show as the device's description.
    virtual std::wstring GetDTMInfoText() { return {}; }
    virtual void LoadSchemas();
    virtual void PublishIfConfigured();

    // The frame of every method that the frame or a user interface calls: a record of the call, the test of
    // the out argument, its value for a failure, and the work, whose exceptions are logged. The work begins
    // with VerifyCondition where the method depends on the state.
    //
    // A flag becomes true when the work returns true.
    template <class Work>
    HRESULT AnswerFlag(VARIANT_BOOL* flag, Work work, const Place& place = Place::current());
    // The work fills a text; the answer is what it has come to, also after a failure.
    template <class Work>
    HRESULT AnswerText(BSTR* text, Work work, const Place& place = Place::current());
    template <class Work>
    HRESULT Answer(Work work, const Place& place = Place::current());
    // E_FAIL after a failure.
    template <class Work>
    HRESULT AnswerResult(Work work, const Place& place = Place::current());
    // Without a record of the call; a failure is published as error info and returned.
    template <class Work>
    HRESULT AnswerErrorInfo(Work work, const Place& place = Place::current());

private:
    // A method that the frame or a user interface has called. It keeps this object alive while it runs, and
    // the most detailed log tells when it comes and when it returns.
    class RunningMethod {
    public:
        RunningMethod(CDTMBase& dtm, const Place& place) : RunningMethod(dtm, {}, place) {}
        RunningMethod(CDTMBase& dtm, std::wstring_view name, const Place& place);
        ~RunningMethod() { Record(L"returns"); }
        RunningMethod(const RunningMethod&) = delete;
        RunningMethod& operator=(const RunningMethod&) = delete;

    private:
        void Record(std::wstring_view event) const;

        CDTMBase& dtm_;
        const IUnknownPtr owner_;
        std::wstring location_;  // empty when nothing is recorded
    };

    void ThrowIfBusy();
    bool BecomeZombie();  // false when the concrete DTM refuses to be released
    bool ApplyParameterDocument(const std::wstring& text, bool& locked);
    void AsynchronousReleaseDTM();
    std::wstring BuildInformationXML();
    std::wstring BuildDTMInfo();
    // Validates the text; one that fails is adapted to the frame's FDT version and validated again.
    void FitToFrame(std::wstring& text, void (CXMLTagFilter::*filter)(std::wstring&),
                    const Place& place = Place::current());

    // The frame may drop its last reference in the middle of a call, so each method holds a copy while it
    // runs.
    IUnknownPtr owner_;
    std::shared_ptr<void> lifetime_ = std::make_shared<char>();
};

template <class Work>
HRESULT CDTMBase::AnswerFlag(VARIANT_BOOL* flag, Work work, const Place& place) {
    const RunningMethod method(*this, place);
    return ::AnswerFlag(GetTag(), flag, work, place);
}

template <class Work>
HRESULT CDTMBase::AnswerText(BSTR* text, Work work, const Place& place) {
    const RunningMethod method(*this, place);
    return ::AnswerText(GetTag(), text, work, place);
}

template <class Work>
HRESULT CDTMBase::Answer(Work work, const Place& place) {
    const RunningMethod method(*this, place);
    LogFailures(GetTag(), work, place);
    return S_OK;
}

template <class Work>
HRESULT CDTMBase::AnswerResult(Work work, const Place& place) {
    const RunningMethod method(*this, place);
    return LogFailures(GetTag(), work, place) ? S_OK : E_FAIL;
}

template <class Work>
HRESULT CDTMBase::AnswerErrorInfo(Work work, const Place& place) {
    const IUnknownPtr owner = owner_;
    try {
        work();
        return S_OK;
    } catch (...) {
        const CBaseException failure = GetCaughtException(place);
        LogFailure(failure);
        return failure.PublishErrorInfo(GUID_NULL, GUID_NULL);
    }
}
