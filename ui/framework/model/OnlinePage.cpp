#include "ui/framework/model/OnlinePage.h"

#include <algorithm>

#include "ui/framework/IStatusArea.h"
#include "ui/framework/model/EditSession.h"

COnlinePage::COnlinePage(int dialogId, IParameterAccess* dtm)
    : CApplicationViewBase(dialogId), dtm_(dtm), descriptions_(dtm) {}

void COnlinePage::SetMessage(const std::wstring& text) {
    if (text == message_) return;  // there may be another one from elsewhere
    message_ = text;
    if (IStatusArea* const status = controller_->GetStatusArea()) status->SetMessageText(text);
}

bool COnlinePage::HasTorque(ULONG actuatorType) {
    constexpr ULONG types[] = {6, 8, 17, 18, 20, 23};
    return std::ranges::count(types, actuatorType) > 0;
}

std::wstring COnlinePage::GetValue(LONG parameter) {
    IParameterDescription* const description = descriptions_.GetDescription(DataSet::Online, parameter);
    return description ? description->GetValue() : L"";
}

bool COnlinePage::IsPresent(LONG parameter) {
    IParameterDescription* const description = descriptions_.GetDescription(DataSet::Online, parameter);
    return description && description->IsValuePresent();
}

void COnlinePage::RequestRead(LONG parameter) {
    const _bstr_t requester = controller_->GetProgId();
    _com_util_CheckError(
        dtm_->RequestParameterRead(DataSet::Online, requester.GetBSTR(), parameter, VARIANT_FALSE));
}

bool COnlinePage::WriteValue(LONG parameter, const std::wstring& value) {
    std::wstring refusal;
    try {
        _bstr_t error;
        _com_util_CheckError(dtm_->SetEngineeringValue(DataSet::Online, parameter, _bstr_t(value).GetBSTR(),
                                                       error.GetAddress()));
        refusal = error.str();
        if (refusal.empty() &&
            !ManageEditSession(dtm_, DataSet::Online, EditSession::Write, std::to_wstring(parameter))) {
            refusal = Translate(L"ACTUATOR_COMMAND_FAILED");
        }
    } catch (...) {
        refusal = GetFailureText();
    }
    if (!refusal.empty()) SetMessage(refusal);
    return refusal.empty();
}
