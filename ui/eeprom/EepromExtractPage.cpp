#include "ui/eeprom/EepromExtractPage.h"

#include <algorithm>
#include <iterator>

#include "dtm/runtime/CatchLadder.h"
#include "interfaces/UINotifications.h"
#include "platform/atl/FileDialog.h"
#include "platform/com/ComError.h"
#include "ui/eeprom/EepromTemplates.h"
#include "ui/eeprom/EepromViewPage.h"
#include "ui/framework/GlobalUtilities.h"
#include "ui/framework/IStatusArea.h"

namespace {

constexpr struct {
    int id;
    const wchar_t* key;
} captions[] = {
    {TargetLabel, L"EE_FILE_LABEL"},
    {TargetBrowseButton, L"EE_BROWSE_BUTTON"},
    {UploadButton, L"EE_UPLOAD_BUTTON"},
    {CancelButton, L"EE_CANCEL_BUTTON"},
};

// How an extraction ends.
struct Outcome {
    LONG kind;
    const wchar_t* statusKey;
};
constexpr Outcome outcomes[] = {
    {UI_NOTIFY_EEPROM_UPLOAD_DONE, L"EEPROM_STATUS_SUCEESS"},
    {UI_NOTIFY_EEPROM_UPLOAD_FAILED, L"EEPROM_STATUS_FAILED"},
    {UI_NOTIFY_EEPROM_UPLOAD_CANCELLED, L"EEPROM_STATUS_CANCELLED"},
};

}  // namespace

CEepromExtractPage::CEepromExtractPage(ITalvexActuatorDTMAccess* dtm, CEepromViewPage& viewPage)
    : CApplicationViewBase(extractDialog), dtm_(dtm), viewPage_(viewPage) {}

BOOL CEepromExtractPage::ProcessWindowMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam,
                                              LRESULT& result, DWORD map) {
    const MessageRouter route(this, window, message, wParam, lParam, result);
    return route.CommandCode(BN_CLICKED, &CEepromExtractPage::OnClick) ||
           CApplicationViewBase::ProcessWindowMessage(window, message, wParam, lParam, result, map);
}

// --- what it shows ---

void CEepromExtractPage::OnInitDialog(LPARAM) {
    KeepRoomForDialog();
    SetCaptions();
    UpdateButtons();
}

void CEepromExtractPage::SetCaptions() {
    for (const auto& [id, key] : captions) SetCaption(id, key);
}

void CEepromExtractPage::SetTarget(const std::wstring& path) {
    CWindow(GetDlgItem(TargetBox)).SetWindowText(path.c_str());
    // What is said there is about the file before.
    if (IStatusArea* const status = controller_->GetStatusArea()) status->SetMessageText({});
    UpdateButtons();
}

void CEepromExtractPage::ShowStatus(const wchar_t* key) {
    if (IStatusArea* const status = controller_->GetStatusArea()) status->SetMessageText(Translate(key));
}

void CEepromExtractPage::UpdateButtons() {
    const bool isAllowed = controller_->IsEditAllowed();
    // A DTM that is not connected any more may never tell the name.
    if (!isAllowed) isWaitingForName_ = false;

    const bool isIdle = isAllowed && extracting_.empty() && !isWaitingForName_;
    const bool hasTarget = !CWindow(GetDlgItem(TargetBox)).GetWindowText().empty();
    ::EnableWindow(GetDlgItem(TargetBrowseButton), isIdle && controller_->IsPrivateDialogEnabled());
    ::EnableWindow(GetDlgItem(UploadButton), isIdle && hasTarget);
    ::EnableWindow(GetDlgItem(CancelButton), isAllowed && !extracting_.empty());
}

void CEepromExtractPage::RefreshControls() {
    CApplicationViewBase::RefreshControls();
    UpdateButtons();
}

// --- what the DTM tells ---

void CEepromExtractPage::OnActivate() {
    CApplicationViewBase::OnActivate();
    if (defaultName_.empty()) AskForName();
    SetTarget({});
}

void CEepromExtractPage::AskForName() {
    isWaitingForName_ = Ask(&ITalvexActuatorDTMAccess::RequestDefaultEepromFilename);
}

// Each connection may lead to another actuator.
void CEepromExtractPage::FollowConnection(const std::wstring& state) {
    if (state == L"CommunicationSet" || state == L"Aborted") defaultName_.clear();
    if (state == L"Online" && !isWaitingForName_) AskForName();
}

void CEepromExtractPage::OnUpdateUI(LONG kind, const std::wstring& payload) {
    if (kind == UI_NOTIFY_DTMINFO) {
        const IXMLDOMDocument2Ptr info = CGlobalUtilities::LoadXml(payload);
        if (CGlobalUtilities::GetNodeValue(info, L"//@languageChanged") == L"1") SetCaptions();
        FollowConnection(CGlobalUtilities::GetNodeValue(info, L"//@state"));
        UpdateButtons();  // the frame may allow dialogs later
    } else if (kind == UI_NOTIFY_EEPROM_DEFAULT_NAME) {
        if (!payload.empty()) defaultName_ = payload;
        isWaitingForName_ = false;
        UpdateButtons();
    } else if (const auto outcome = std::ranges::find(outcomes, kind, &Outcome::kind);
               outcome != std::end(outcomes)) {
        // One that was cancelled when its page closed may still tell its end.
        if (extracting_.empty() || payload != extracting_) return;
        extracting_.clear();
        UpdateButtons();
        ShowStatus(outcome->statusKey);
        if (kind != UI_NOTIFY_EEPROM_UPLOAD_DONE) return;
        viewPage_.SetFileName(payload);
        controller_->ActivateView(CEepromViewPage::viewId);
    }
}

// --- what the user does ---

LRESULT CEepromExtractPage::OnClick(WORD, WORD id, HWND, BOOL&) {
    // The frame cannot close the page under its file dialog or a message of the DTM. It may still destroy the
    // window.
    const CBusyGuard busy(*controller_);
    switch (id) {
        case TargetBrowseButton: Browse(); break;
        case UploadButton: Upload(); break;
        case CancelButton: Cancel(); break;
    }
    return 0;
}

void CEepromExtractPage::Browse() {
    const std::wstring name = defaultName_.empty() ? L"Actuator EEPROM File" : defaultName_;
    CFileDialog dialog(FALSE, L"ucf", name.c_str(), OFN_HIDEREADONLY | OFN_OVERWRITEPROMPT, eepromFiles);
    if (dialog.DoModal(m_hWnd) == IDOK && IsWindow()) SetTarget(dialog.GetPath());
}

void CEepromExtractPage::Upload() {
    const std::wstring path = CWindow(GetDlgItem(TargetBox)).GetWindowText();
    const bool isAccepted = Ask(&ITalvexActuatorDTMAccess::UploadEepromRequest, _bstr_t(path).GetBSTR());
    if (!IsWindow()) return;
    if (isAccepted) extracting_ = path;
    UpdateButtons();
    ShowStatus(isAccepted ? L"EEPROM_STATUS_IN_PROGRESS" : L"EEPROM_STATUS_FAILED");
}

// It runs on until the DTM tells its end.
void CEepromExtractPage::Cancel() {
    const bool isAccepted = Ask(&ITalvexActuatorDTMAccess::CancelUploadEeprom);
    if (IsWindow())
        ShowStatus(isAccepted ? L"EEPROM_STATUS_CANCEL_IN_PROGRESS" : L"EEPROM_STATUS_CANCEL_FAILED");
}

void CEepromExtractPage::CancelOnClose() {
    if (!extracting_.empty()) Ask(&ITalvexActuatorDTMAccess::CancelUploadEeprom);
}

template <class... Parameters, class... Arguments>
bool CEepromExtractPage::Ask(HRESULT (ITalvexActuatorDTMAccess::*request)(Parameters...),
                             const Arguments&... arguments) {
    VARIANT_BOOL answer = VARIANT_FALSE;
    LogFailures(controller_->GetProgId(),
                [&] { _com_util_CheckError(((*dtm_).*request)(arguments..., &answer)); });
    return answer == VARIANT_TRUE;
}
