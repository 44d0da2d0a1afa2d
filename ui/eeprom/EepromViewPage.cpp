#include "ui/eeprom/EepromViewPage.h"

#include "dtm/runtime/CatchLadder.h"
#include "platform/atl/FileDialog.h"
#include "platform/com/ComError.h"
#include "ui/eeprom/EepromExtractPage.h"
#include "ui/eeprom/EepromTemplates.h"
#include "ui/framework/IStatusArea.h"

namespace {

// To the page itself.
constexpr UINT WM_SHOW_FILE = WM_APP + 1;

// In such a file a tab stands between name and value. In dialog units.
constexpr int nameWidth = 64;

}  // namespace

CEepromViewPage::CEepromViewPage(ITalvexActuatorDTMAccess* dtm, bool hasBackButton)
    : CApplicationViewBase(viewDialog), dtm_(dtm), hasBackButton_(hasBackButton) {}

BOOL CEepromViewPage::ProcessWindowMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam,
                                           LRESULT& result, DWORD map) {
    const MessageRouter route(this, window, message, wParam, lParam, result);
    return route.Message(WM_SHOW_FILE, &CEepromViewPage::OnShowFile) ||
           route.CommandCode(BN_CLICKED, &CEepromViewPage::OnClick) ||
           CApplicationViewBase::ProcessWindowMessage(window, message, wParam, lParam, result, map);
}

void CEepromViewPage::OnInitDialog(LPARAM) {
    KeepRoomForDialog();

    SendMessageW(GetDlgItem(ContentBox), EM_SETTABSTOPS, 1, reinterpret_cast<LPARAM>(&nameWidth));

    SetCaption(FileLabel, L"EV_FILE_LABEL");
    SetCaption(FileBrowseButton, L"EV_BROWSE_BUTTON");
    SetCaption(BackButton, L"EV_BACK_BUTTON");
    ::EnableWindow(GetDlgItem(FileBrowseButton), controller_->IsPrivateDialogEnabled());
    ::ShowWindow(GetDlgItem(BackButton), hasBackButton_ ? SW_SHOW : SW_HIDE);
}

void CEepromViewPage::SetFileName(const std::wstring& path) {
    CWindow(GetDlgItem(FileBox)).SetWindowText(path.c_str());
}

// The page may be activated by a notification, which a message about the file must not hold up: those of
// every other page wait behind it.
void CEepromViewPage::OnActivate() {
    CApplicationViewBase::OnActivate();
    if (!CWindow(GetDlgItem(FileBox)).GetWindowText().empty()) PostMessage(WM_SHOW_FILE);
}

LRESULT CEepromViewPage::OnShowFile(UINT, WPARAM, LPARAM, BOOL&) {
    const CBusyGuard busy(*controller_);
    ShowFile();
    return 0;
}

LRESULT CEepromViewPage::OnClick(WORD, WORD id, HWND, BOOL&) {
    const CBusyGuard busy(*controller_);
    if (id == FileBrowseButton) Browse();
    if (id == BackButton) controller_->ActivateView(CEepromExtractPage::viewId);
    return 0;
}

void CEepromViewPage::Browse() {
    CFileDialog dialog(TRUE, L"ucf", nullptr, OFN_HIDEREADONLY, eepromFiles);
    if (dialog.DoModal(m_hWnd) != IDOK || !IsWindow()) return;
    SetFileName(dialog.GetPath());
    // What is said there is about the file before.
    if (IStatusArea* const status = controller_->GetStatusArea()) status->SetMessageText({});
    ShowFile();
}

void CEepromViewPage::ShowFile() {
    const std::wstring content = ReadFile(CWindow(GetDlgItem(FileBox)).GetWindowText());
    if (IsWindow()) CWindow(GetDlgItem(ContentBox)).SetWindowText(content.c_str());
}

// What the DTM makes of the file; why it cannot be read, it tells the user itself, too.
std::wstring CEepromViewPage::ReadFile(const std::wstring& path) const {
    _bstr_t content;
    VARIANT_BOOL isRead = VARIANT_FALSE;
    const bool isAnswered = LogFailures(controller_->GetProgId(), [&] {
        _com_util_CheckError(
            dtm_->ViewEepromFileRequest(_bstr_t(path).GetBSTR(), content.GetAddress(), &isRead));
    });
    return isAnswered ? content.str() : Translate(L"EV_FAIL_TO_DISPLAY_FILE");
}
