// When the frame gives the DTM its way to the device, changes the device's address, and takes the way back;
// and what the worker is still allowed to do when that, or the DTM itself, comes to its end.

#include "DeviceModel/CommunicationOptimizer.h"
#include "DeviceModel/ICommunication.h"
#include "DeviceModel/IDownloadService.h"
#include "DeviceModel/IOnlineConsistencyService.h"
#include "DeviceModel/IOperations.h"
#include "DeviceModel/IUploadService.h"
#include "DeviceModel/Profibus/AutoProfibusAccessRelease.h"
#include "DeviceModel/Profibus/ProfibusExportService.h"
#include "dtm/actuator/TalvexIdentificationService.h"
#include "dtm/core/DTMCoreImpl.h"
#include "dtm/runtime/CatchLadder.h"
#include "dtm/runtime/ComApartment.h"
#include "dtm/runtime/LanguageSupport.h"
#include "dtm/runtime/LogicalThreadLock.h"
#include "dtm/runtime/ProgressTicker.h"
#include "dtm/runtime/PumpingWait.h"
#include "platform/system/Clock.h"

bool CDTMCoreImpl::Callback_OnCommunicationSet() {
    if (shutdownThread_.IsValid()) return false;  // it still has the one before
    const bool started = LogFailures(GetTag(), [&] {
        ForgetActuator();
        onlineEdits_.clear();
        {
            const CAutoProfibusAccessRelease access(device_, 1000);  // an offline method may try to connect
            if (!access.IsOwned()) throw CBaseException(FormatSourceLocation(), ErrorCode::DtmBusy);
            device_.SetConnectionParameters(busInformation_.GetBusAddress());
        }
        // From here on a worker that runs already finds the device, and keeps it while it connects.
        provider_.Initialize(this);
        provider_.GetPendingQueue().SetMessagePumping(true);
        if (auto* optimizer = deviceModel_->GetCommunicationService()->GetCommunicationOptimizer()) {
            optimizer->Clear();
        }
        StartWorkerQueue();
        Enqueue(MakeRequest(CommandKind::TakeParentChannel), false);
        Enqueue(MakeRequest(CommandKind::CheckActuatorType), false);
    });
    if (!started) provider_.Stop();
    return started;
}

// --- Another address ---

// What the worker is at was meant for the actuator at the old address, and ends. The worker moves on before
// its next request, which checks the actuator there, and serves none that would change it unasked.
void CDTMCoreImpl::LeaveOldAddress() {
    if (!IsCommunicating()) return;
    onlineEdits_.clear();
    ++addressNumber_;
    if (present_ == CommandKind::Upload) deviceModel_->GetUploadService()->Cancel({});
    if (present_ == CommandKind::Download) deviceModel_->GetDownloadService()->Cancel({});
    CancelPresentRequest();
    // One check will do, however often the address changes.
    WithdrawRequests(
        [](const CommandRequest& request) { return request.kind == CommandKind::CheckActuatorType; });
    Enqueue(MakeRequest(CommandKind::CheckActuatorType), true);
}

void CDTMCoreImpl::FollowAddress() {
    const ULONG number = addressNumber_;
    if (std::exchange(workerAddressNumber_, number) == number) return;
    ForgetActuator();
    CloseConnection();
    const CAutoProfibusAccessRelease access(device_);
    device_.SetConnectionParameters(busInformation_.GetBusAddress());
}

// --- The release of the communication ---

bool CDTMCoreImpl::Callback_PrepareToReleaseCommunication(bool& signalsLater) {
    signalsLater = true;
    if (shutdownThread_.IsValid()) return true;
    IOperations* operations = deviceModel_->GetOperations();
    if (operations && !operations->CanCancelMethod()) {
        SignalError(TranslateText(L"METHOD_CANNOT_CANCEL"));
        return false;
    }
    drainsQueue_ = true;
    const bool started = shutdownThread_.Begin([this] {
        ShutdownThreadProc();
        return 0u;
    });
    if (!started) drainsQueue_ = false;
    return started;
}

void CDTMCoreImpl::ShutdownThreadProc() {
    const ComApartment apartment;
    CProgressTicker ticker;
    LogFailures(GetTag(), [&] {
        ticker.Initialize(this, {}, true);
        ticker.RunProgress(500, 10, TranslateText(L"DTMCOREIMPL_SHUTDOWN_THREAD"));
    });
    // The worker closes the connection itself: nobody else talks to the device.
    worker_.PushBack(MakeRequest(CommandKind::CloseConnection));
    worker_.PushBack(MakeRequest(CommandKind::DropParentChannel));
    StopWorker(INFINITE);
    provider_.AwaitLateConnections(5000);
    provider_.Stop();
    ticker.Terminate();
    PostWork([this] { FinishShutdown(); });
}

void CDTMCoreImpl::FinishShutdown() {
    WaitForSingleObjectPumping(shutdownThread_.Get(), INFINITE);
    shutdownThread_.Close();
    drainsQueue_ = false;
    ForgetValues();
    SignalPreparedToReleaseCommunication();
}

// --- The release of the DTM ---

bool CDTMCoreImpl::Callback_PrepareToRelease() {
    VerifyWaitForWorker();
    shuttingDown_ = true;
    drainsQueue_ = true;
    if (!StopWorker(5000)) {
        drainsQueue_ = false;
        shuttingDown_ = false;
        throw CBaseException(FormatSourceLocation(), ErrorCode::DtmBusy);
    }
    CProfibusExportService* service = GetExportService();
    if (service && GetState() != DtmState::NewEnabled) service->Flush();
    return true;
}

// --- The wait for the worker ---

void CDTMCoreImpl::VerifyWaitForWorker() {
    const GUID caller = GetCurrentLogicalThreadId();
    bool isBusy = IsBusy() || shutdownThread_.IsValid();
    {
        const std::lock_guard guard(lock_);
        isBusy = isBusy || caller == workerLogicalThread_;
    }
    if (isBusy) throw CBaseException(FormatSourceLocation(), ErrorCode::DtmBusy);
}

bool CDTMCoreImpl::StopWorker(DWORD milliseconds) {
    worker_.RemoveIf([](const CommandRequest& request) { return !request.OutlivesRelease(); });
    const auto isDone = std::make_shared<EventHandle>(EventHandle::ManualReset);
    auto last = std::make_unique<CommandRequest>(CommandKind::None);
    last->unserved = [isDone](const CommandRequest&) { isDone->Set(); };
    worker_.PushBack(std::move(last));
    last = nullptr;  // no worker runs
    constexpr DWORD step = 10;
    const DWORD start = GetTickCount();
    do {
        if (GetTickCount() - start >= milliseconds) return false;
        CancelPresentRequest();  // again and again: what has just begun does not hear a first cancel
    } while (!WaitForSingleObjectPumping(isDone->Get(), step));
    worker_.Stop(true);
    return true;
}

void CDTMCoreImpl::CancelPresentRequest() {
    switch (present_) {
        case CommandKind::Method:
            if (deviceModel_->GetOperations()->IsMethodRunning())
                deviceModel_->GetOperations()->CancelMethod();
            return;
        case CommandKind::EditSession: deviceModel_->GetOnlineConsistencyService()->Cancel(); [[fallthrough]];
        case CommandKind::Upload:  // goes on if it can connect now
        case CommandKind::Download:
        case CommandKind::CheckActuatorType: deviceModel_->GetTalvexIdentification()->Cancel(); return;
        case CommandKind::UploadDatalogger: cancelDatalogger_ = true; return;
        case CommandKind::UploadEeprom: cancelEeprom_ = true; return;
        default: return;
    }
}
