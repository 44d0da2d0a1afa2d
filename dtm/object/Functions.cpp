#include "dtm/object/Functions.h"

#include "dtm/object/DTMStateMachine.h"
#include "dtm/object/IDTMStatus.h"
#include "dtm/object/UIManager.h"
#include "dtm/runtime/IDTMNotification.h"
#include "dtm/runtime/LanguageSupport.h"

bool CFunctionBase::IsAvailable(LONG) {
    if (availability_ == FunctionAvailability::Always) return true;
    const bool communicating = CDTMStateMachine::IsCommunicatingState(status_->GetState());
    return communicating == (availability_ == FunctionAvailability::WhileCommunicating);
}

std::wstring CFunctionBase::GetLabel() {
    return GetLanguageSupport().FindText(labelKey_).value_or(labelKey_);
}

CFunctionActiveX::CFunctionActiveX(LONG functionId, std::wstring progId, CUIManager* userInterfaces)
    : CFunctionBase(functionId), progId_(std::move(progId)), userInterfaces_(userInterfaces) {}

bool CFunctionActiveX::IsAvailable(LONG operationPhase) {
    return CFunctionBase::IsAvailable(operationPhase) &&
           !userInterfaces_->IsFunctionOpen(progId_, GetFunctionId());
}

void CFunctionActiveX::Execute(const std::wstring& invokeId, IDTMNotification* notification) {
    const bool opened = userInterfaces_->BuildFunctionCallDocument(GetFunctionId());
    if (notification) notification->SignalFunctionFinished(invokeId, opened);
}
