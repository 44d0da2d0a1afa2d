#include "DeviceModel/IOperations.h"
#include "dtm/core/DTMCoreImpl.h"
#include "dtm/runtime/LanguageSupport.h"

// --- What user interfaces ask ---

HRESULT CDTMCoreImpl::QueueMethodRequest(BSTR requester, BSTR method, VARIANT_BOOL* result) {
    return AnswerFlag(result, [&] {
        std::unique_ptr<CommandRequest> request = MakeRequest(CommandKind::Method);
        request->requesterId = ToText(requester);
        request->text = ToText(method);
        return Enqueue(std::move(request), false);
    });
}

HRESULT CDTMCoreImpl::CancelMethod(BSTR, VARIANT_BOOL* result) {
    return AnswerMethodLayer(result, [](IOperations& operations) {
        if (operations.IsMethodRunning()) operations.CancelMethod();
    });
}

HRESULT CDTMCoreImpl::SendMethodAnswer(BSTR page, VARIANT_BOOL* result) {
    return AnswerMethodLayer(result, [&](IOperations& operations) { operations.SetResponse(ToText(page)); });
}

HRESULT CDTMCoreImpl::AnswerMethodLayer(VARIANT_BOOL* result, const std::function<void(IOperations&)>& work,
                                        const Place& place) {
    IOperations* operations = deviceModel_->GetOperations();
    const HRESULT answer = AnswerFlag(
        result,
        [&] {
            if (operations) work(*operations);
            return operations != nullptr;
        },
        place);
    return operations ? answer : E_FAIL;
}

// --- On the worker ---

void CDTMCoreImpl::RunDeviceModelRequest(CommandRequest& request) {
    IOperations& operations = *deviceModel_->GetOperations();
    if (!operations.GetMethodByName(request.text)) return;
    if (IsCommunicating() && !IsRightActuator()) {  // it may write
        SignalError(TranslateText(L"ERROR_CONNECTED_DEVICE"));
        return;
    }
    operations.StartMethodByName(request.text, request.requesterId);
    request.unserved = nullptr;  // the method itself has told its end
}
