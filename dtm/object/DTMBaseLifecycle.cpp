// The life of a DTM, in the order of its steps: from Initialize to the last reference to itself.

#include "dtm/documents/DeviceType.h"
#include "dtm/object/DTMBase.h"
#include "dtm/runtime/FdtEnumerations.h"
#include "dtm/runtime/LanguageSupport.h"
#include "dtm/runtime/Logger.h"
#include "dtm/runtime/MessageDecoupler.h"
#include "dtm/runtime/PumpingWait.h"
#include "platform/system/DebugOutput.h"

namespace {

constexpr wchar_t defaultLanguage[] = L"1033";
constexpr wchar_t halfReadText[] =
    L"The stored data set could be read only in part. Please release the DTM and create it anew.";
constexpr DWORD patience = 100;  // milliseconds in which the frame may finish what the release waits for

class RaisedFlag {
public:
    explicit RaisedFlag(std::atomic<bool>& flag) : flag_(flag) { flag_ = true; }
    ~RaisedFlag() { flag_ = false; }
    RaisedFlag(const RaisedFlag&) = delete;
    RaisedFlag& operator=(const RaisedFlag&) = delete;

private:
    std::atomic<bool>& flag_;
};

// The release or the deletion, as the data set knows it.
class DataSetRelease {
public:
    explicit DataSetRelease(CPersistenceManager& dataSet) : dataSet_(dataSet) { dataSet_.BeginRelease(); }
    ~DataSetRelease() { dataSet_.EndRelease(); }
    DataSetRelease(const DataSetRelease&) = delete;
    DataSetRelease& operator=(const DataSetRelease&) = delete;

private:
    CPersistenceManager& dataSet_;
};

}  // namespace

CDTMBase::~CDTMBase() {
    lifetime_ = nullptr;
    GetLogger().Log(LogLevel::LibraryTrace, {}, FormatSourceLocation(), {});
}

bool CDTMBase::Initialize(HMODULE module, IUnknown* owner) {
    if (owner) {
        // Without it nothing would ever let go of the owner.
        if (!CreateHiddenWindow([this] { AsynchronousReleaseDTM(); })) {
            GetLogger().Log(LogLevel::Error, GetTag(), FormatSourceLocation(),
                            L"The hidden window cannot be created!");
            return false;
        }
        owner_ = owner;
    }
    bool initialized = false;
    LogFailures(GetTag(), [&] {
        // The first configuration stays.
        if (IsDebuggerPresent())
            GetLogger().Configure(BuildLoggerConfiguration({}, L"0", L"LOG_LEVEL_LIBRARY_TRACE"));
        Callback_GetLoggerConfiguration();
        InitializeServices(this, module);
        initialized = true;
        std::wstring language = GetLanguageSupport().GetLanguage();
        if (language.empty()) language = defaultLanguage;
        Callback_SetLanguage(language);
        SetLanguage(language);
    });
    GetLogger().Log(LogLevel::LibraryTrace, GetTag(), FormatSourceLocation(), {});
    if (!initialized) {
        Terminate();
        CloseHiddenWindow();
        owner_ = nullptr;
    }
    return initialized;
}

void CDTMBase::Terminate() {
    GetLogger().Log(LogLevel::LibraryTrace, GetTag(), FormatSourceLocation(), {});
    LogFailures(GetTag(), [&] { TerminateServices(); });
}

HRESULT CDTMBase::_Environment(BSTR systemTag, IFdtContainer* container, VARIANT_BOOL* result) {
    return AnswerFlag(result, [&] {
        VerifyCondition(DtmOperation::Environment);
        SetSystemTag(ToText(systemTag));
        SetContainer(container);
        SetFdtVersion(GetDtmEvents2() ? FdtVersion::Fdt_1_2_1 : FdtVersion::Fdt_1_2);
        LoadSchemas();
        SetState(GetState() == DtmState::NewCreated ? DtmState::NewEnabled : DtmState::Running);
        return true;
    });
}

HRESULT CDTMBase::_InitNew(BSTR deviceType, VARIANT_BOOL* result) {
    return AnswerFlag(result, [&] {
        VerifyCondition(DtmOperation::InitNew);
        if (GetPersistenceManager()->IsHalfRead()) {
            SignalError(halfReadText);
            GetLogger().Log(LogLevel::Error, GetTag(), FormatSourceLocation(), halfReadText);
            return false;
        }
        CDeviceType offered(ToText(deviceType), this);
        if (!Callback_AcceptDeviceType(offered)) {
            SignalError(
                CBaseException(FormatSourceLocation(), ErrorCode::DeviceTypeNotSupported).GetErrorText());
            GetLogger().Log(LogLevel::Error, GetTag(), FormatSourceLocation(),
                            L"Device type was not accepted!", BstrView(deviceType));
            return false;
        }
        GetPersistenceManager()->TakeDeviceType(offered);
        SetDeviceType(offered);
        SetState(DtmState::Running);
        GetPersistenceManager()->Publish({.notifyFrame = false, .force = true});
        return true;
    });
}

HRESULT CDTMBase::_Config(BSTR userInformation, VARIANT_BOOL* result) {
    return AnswerFlag(result, [&] {
        VerifyCondition(DtmOperation::Config);
        SetUserInfo(ToText(userInformation));
        SetState(DtmState::Configured);
        return true;
    });
}

HRESULT CDTMBase::_SetCommunication(IFdtCommunication* communication, VARIANT_BOOL* result) {
    return AnswerFlag(result, [&] {
        VerifyCondition(DtmOperation::SetCommunication);
        SetCommunication(communication);
        SetState(DtmState::CommunicationSet);
        bool started = false;
        LogFailures(GetTag(), [&] { started = Callback_OnCommunicationSet(); });
        if (!started) {
            SetCommunication(nullptr);
            SetState(DtmState::Configured);
        }
        return started;
    });
}

void CDTMBase::ThrowIfBusy() {
    if (IsBusy()) throw CBaseException(FormatSourceLocation(), ErrorCode::DtmBusy);
}

HRESULT CDTMBase::_PrepareToReleaseCommunication(VARIANT_BOOL* result) {
    return AnswerFlag(result, [&] {
        VerifyCondition(DtmOperation::PrepareToReleaseCommunication);
        ThrowIfBusy();
        bool signalsLater = false;
        if (!Callback_PrepareToReleaseCommunication(signalsLater)) return false;
        if (!signalsLater) SignalPreparedToReleaseCommunication();
        return true;
    });
}

HRESULT CDTMBase::_ReleaseCommunication(VARIANT_BOOL* result) {
    return AnswerFlag(result, [&] {
        VerifyCondition(DtmOperation::ReleaseCommunication);
        if (!Callback_ReleaseCommunication()) return false;
        SetCommunication(nullptr);
        SetState(DtmState::Configured);
        return true;
    });
}

HRESULT CDTMBase::_PrepareToDelete(VARIANT_BOOL* result) {
    return AnswerFlag(result, [&] {
        VerifyCondition(DtmOperation::PreparedToDelete);
        ThrowIfBusy();
        const RaisedFlag releasing(releasing_);
        if (!Callback_PrepareToDelete()) return false;
        if (GetUIManager()->HasOpenControls()) {
            throw CBaseException(FormatSourceLocation(), ErrorCode::OpenViews);
        }
        const DataSetRelease release(*GetPersistenceManager());
        GetPersistenceManager()->ReturnFrameLock();
        SetState(DtmState::Destroyed);
        return true;
    });
}

HRESULT CDTMBase::_PrepareToRelease(VARIANT_BOOL* result) {
    return AnswerFlag(result, [&] {
        VerifyCondition(DtmOperation::PrepareToRelease);
        ThrowIfBusy();
        if (!BecomeZombie()) return false;
        // Without a window the frame may let this object go at once.
        if (!PostReleaseMessage()) SignalPreparedToRelease();
        return true;
    });
}

bool CDTMBase::BecomeZombie() {
    const RaisedFlag releasing(releasing_);
    // A control that is being told something waits for this thread, and the release would wait for it. When
    // it has been told, the next one does not lie below this call.
    const ULONG present = GetUIManager()->GetPresentNotification();
    const auto isTold = [&] { return present == 0 || GetUIManager()->GetPresentNotification() != present; };
    if (!PumpUntil(isTold, patience)) {
        throw CBaseException(FormatSourceLocation(), ErrorCode::DtmBusy);
    }
    const DataSetRelease release(*GetPersistenceManager());  // the callback waits for a worker that may lock
    if (!Callback_PrepareToRelease()) return false;
    GetUIManager()->Shutdown();
    PublishIfConfigured();
    const auto isSaved = [&] { return !GetPersistenceManager()->IsDirty(); };
    const DWORD savingTime = GetPersistenceManager()->IsSaveExpected() ? patience : 0;
    if (GetState() == DtmState::Configured && !PumpUntil(isSaved, savingTime)) {
        GetLogger().Log(LogLevel::Warning, GetTag(), FormatSourceLocation(),
                        L"The frame has not saved the data set");
    }
    GetPersistenceManager()->ReturnFrameLock();
    SetState(DtmState::Zombie);
    GetLogger().Log(LogLevel::LibraryTrace, GetTag(), FormatSourceLocation(), L"DTM is in zombie state");
    return true;
}

void CDTMBase::PublishIfConfigured() {
    if (GetState() == DtmState::Configured) LockPublishUnlockSequence();
}

void CDTMBase::LockPublishUnlockSequence() {
    CBaseException failure;
    bool locked = false;
    try {
        locked = GetPersistenceManager()->Lock();
        if (locked) GetPersistenceManager()->Publish();
    } catch (...) {
        failure = GetCaughtException();
    }
    if (locked) LogFailures(GetTag(), [&] { GetPersistenceManager()->Unlock(); });
    if (!failure.IsSet()) return;
    LogFailure(failure);
    SignalError(failure.GetErrorText());
}

// Runs on the frame's thread when the hidden window has gone, some time after PrepareToRelease has returned.
void CDTMBase::AsynchronousReleaseDTM() {
    const RunningMethod method(*this, Place::current());
    SignalPreparedToRelease();
    Terminate();
    owner_ = nullptr;
}
