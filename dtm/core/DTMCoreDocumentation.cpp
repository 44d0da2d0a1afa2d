#include "DeviceModel/DocumentationService.h"
#include "dtm/actuator/TalvexIdentificationService.h"
#include "dtm/core/DTMCoreImpl.h"
#include "dtm/runtime/CatchLadder.h"
#include "dtm/runtime/Conversions.h"
#include "dtm/runtime/LanguageSupport.h"
#include "dtm/runtime/PumpingWait.h"

namespace {

constexpr LONG onlineParameterization = 3;
constexpr DWORD patience = 30000;  // in which the worker has to begin

// While it waits, the frame may neither release the DTM nor ask for another documentation.
class BusyTime {
public:
    explicit BusyTime(IDTMStatus& status) : status_(status) { status_.SetBusy(true); }
    ~BusyTime() { status_.SetBusy(false); }
    BusyTime(const BusyTime&) = delete;
    BusyTime& operator=(const BusyTime&) = delete;

private:
    IDTMStatus& status_;
};

}  // namespace

HRESULT CDTMCoreImpl::_GetDocumentation(BSTR functionCall, BSTR* documentation) {
    return AnswerText(documentation, [&](std::wstring& answer) {
        VerifyCondition(DtmOperation::DtmDocumentation);
        VerifyWaitForWorker();
        const auto job = std::make_shared<DocumentationJob>();
        job->functionCall = ToText(functionCall);
        GetFunctionManager()->CheckFunctionAvailable(
            CDocumentationService::GetFunctionIdFromCall(job->functionCall), true);
        StartWorkerQueue();
        const BusyTime busy(*this);
        std::unique_ptr<CommandRequest> request = MakeRequest(CommandKind::Documentation);
        request->documentation = job;
        Enqueue(std::move(request), true);
        AwaitDocumentation(*job);
        answer = job->result;
    });
}

void CDTMCoreImpl::AwaitDocumentation(const DocumentationJob& job) {
    const auto isSettled = [&] {
        // Both may take for ever: one waits for the user, whose input does not get through this wait, the
        // other one for a log that the actuator builds.
        const CommandKind present = present_;
        return job.done.IsSet() || present == CommandKind::Documentation || present == CommandKind::Method ||
               present == CommandKind::UploadDatalogger;
    };
    PumpUntil(isSettled, patience);
    const std::size_t takenBack = worker_.RemoveIf(
        [](const CommandRequest& request) { return request.kind == CommandKind::Documentation; });
    if (takenBack > 0) throw CBaseException(FormatSourceLocation(), ErrorCode::DtmBusy);
    // It has begun, and ends by itself.
    WaitForSingleObjectPumping(job.done.Get(), INFINITE);
}

void CDTMCoreImpl::HandlePrintRequest(DocumentationJob& job) {
    const bool isOnline =
        CDocumentationService::GetFunctionIdFromCall(job.functionCall) == onlineParameterization;
    const bool mayReadDevice = isOnline && IsCommunicating() && EnsureIdentityAndConsistency();
    if (isOnline && !mayReadDevice) SignalError(TranslateText(L"ERROR_UPLOAD_PRINT"));
    job.result = deviceModel_->GetDocumentationService()->GetDocumentationForFunctionCall(job.functionCall,
                                                                                          mayReadDevice);
}

void CDTMCoreImpl::RequestPrint(const std::wstring& functionId) {
    const LONG id = CConversions::to_int(functionId);
    PostWork([this, id] { deviceModel_->GetDocumentationService()->RequestPrinting(id); });
}
