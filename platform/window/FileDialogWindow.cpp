/*
 * Shows the file dialog as a modal window over a FileChoice and returns the accepted path, or an
 * empty text when cancelled. Ask puts a Request on its stack and passes its address to the window,
 * which fills its controls from it on WM_INITDIALOG. Commands then change the choice's folder or
 * filter and list the entries anew. Typed names, the Up button and double clicks all end in
 * Accept, which opens a folder or stores the path and closes the dialog.
 */
#include "platform/window/FileDialogWindow.h"

#include "platform/system/File.h"
#include "platform/window/ButtonMessages.h"
#include "platform/window/ComboBoxMessages.h"
#include "platform/window/DialogTemplate.h"
#include "platform/window/EditMessages.h"
#include "platform/window/ListBoxMessages.h"
#include "platform/window/MessageBox.h"
#include "platform/window/ModalDialog.h"
#include "platform/window/StaticMessages.h"

namespace {

// These tie the table of controls to the GetDlgItem calls and the cases in OnCommand.
constexpr int nameId = 100;
constexpr int filterId = 101;
constexpr int folderId = 102;
constexpr int upId = 103;
constexpr int listId = 104;

// Positions are in dialog units. The order is also the tab order, so the name field comes first.
// The IDOK button has no text here, since Initialize writes "Save" or "Open" on it.
constexpr DialogControl controls[] = {
    {.text = L"File name:", .x = 7, .y = 151, .width = 46, .height = 8},
    {.id = nameId,
     .className = L"EDIT",
     .x = 55,
     .y = 149,
     .width = 190,
     .height = 13,
     .style = WS_TABSTOP | WS_BORDER | ES_AUTOHSCROLL},
    {.text = L"Type:", .x = 7, .y = 170, .width = 46, .height = 8},
    {.id = filterId,
     .className = L"COMBOBOX",
     .x = 55,
     .y = 167,
     .width = 190,
     .height = 14,
     .style = WS_TABSTOP | WS_BORDER | CBS_DROPDOWNLIST},
    {.id = IDOK,
     .className = L"BUTTON",
     .x = 253,
     .y = 148,
     .width = 50,
     .height = 14,
     .style = WS_TABSTOP | BS_DEFPUSHBUTTON},
    {.id = IDCANCEL,
     .className = L"BUTTON",
     .text = L"Cancel",
     .x = 253,
     .y = 167,
     .width = 50,
     .height = 14,
     .style = WS_TABSTOP},
    {.id = folderId, .x = 7, .y = 10, .width = 238, .height = 8, .style = SS_NOPREFIX | SS_ENDELLIPSIS},
    {.id = upId,
     .className = L"BUTTON",
     .text = L"Up",
     .x = 253,
     .y = 7,
     .width = 50,
     .height = 14,
     .style = WS_TABSTOP},
    {.id = listId,
     .className = L"LISTBOX",
     .x = 7,
     .y = 26,
     .width = 296,
     .height = 116,
     .style = WS_TABSTOP | WS_BORDER | WS_VSCROLL},
};

}  // namespace

std::wstring FileDialogWindow::Ask(FileChoice& choice, const OPENFILENAMEW& dialog) {
    const LPCWSTR title = choice.save ? L"Save As" : L"Open";
    const DialogTemplate window{.caption = dialog.lpstrTitle ? dialog.lpstrTitle : title,
                                .width = 310,
                                .height = 188,
                                .style = WS_POPUP | WS_CAPTION | WS_SYSMENU,
                                .controls = controls,
                                .className = fileDialogClass};
    // The window keeps a pointer to this, so it must live until RunModalDialog has returned.
    Request request{choice, dialog.Flags, {}};
    // An owner that is no longer a window is replaced by none.
    const HWND owner = IsWindow(dialog.hwndOwner) ? dialog.hwndOwner : nullptr;
    const HWND created =
        CreateDialogIndirectParamW(nullptr, window, owner, reinterpret_cast<LPARAM>(&request));
    return RunModalDialog(created) == IDOK ? request.path : L"";
}

LRESULT FileDialogWindow::OnMessage(UINT message, WPARAM wParam, LPARAM lParam) {
    switch (message) {
        case WM_INITDIALOG:
            request_ = reinterpret_cast<Request*>(lParam);
            Initialize();
            return TRUE;
        // Controls can notify before WM_INITDIALOG has brought the request; such messages are
        // ignored.
        case WM_COMMAND: return request_ ? OnCommand(LOWORD(wParam), HIWORD(wParam)) : 0;
        default: return Dialog::OnMessage(message, wParam, lParam);
    }
}

void FileDialogWindow::Initialize() {
    const FileChoice& choice = request_->choice;
    SetWindowTextW(GetDlgItem(window_, IDOK), choice.save ? L"Save" : L"Open");
    const HWND filters = GetDlgItem(window_, filterId);
    for (const FileChoice::Filter& filter : choice.filters)
        SendMessageW(filters, CB_ADDSTRING, 0, reinterpret_cast<LPARAM>(filter.name.c_str()));
    // Selecting by message sends no CBN_SELCHANGE, so the entries have to be listed explicitly
    // below.
    SendMessageW(filters, CB_SETCURSEL, choice.filter, 0);
    ShowName(choice.name);
    ShowEntries();
}

LRESULT FileDialogWindow::OnCommand(int id, WORD code) {
    switch (id) {
        case IDOK: {
            const HWND name = GetDlgItem(window_, nameId);
            // One place more for the terminating zero; the resize afterwards cuts the text to what
            // was really copied.
            std::wstring typed(static_cast<std::size_t>(GetWindowTextLengthW(name)) + 1, 0);
            typed.resize(
                static_cast<std::size_t>(GetWindowTextW(name, typed.data(), static_cast<int>(typed.size()))));
            Accept(typed);
            return 0;
        }
        case IDCANCEL: EndDialog(window_, IDCANCEL); return 0;
        // Taken like typed text: from "C:\a\b\" the path becomes "C:\a", which is a folder and is
        // opened.
        case upId: Accept(L".."); return 0;
        case listId:
            if (code == LBN_SELCHANGE || code == LBN_DBLCLK) TakeChosenEntry();
            // The entry has just been put into the name field, so this acts as if it had been
            // typed and confirmed: a folder opens, a file ends the dialog.
            if (code == LBN_DBLCLK) OnCommand(IDOK, 0);
            return 0;
        case filterId:
            if (code != CBN_SELCHANGE) return 0;
            request_->choice.filter =
                static_cast<std::size_t>(SendMessageW(GetDlgItem(window_, filterId), CB_GETCURSEL, 0, 0));
            // The new filter has to be stored first, because the listing reads it.
            ShowEntries();
            return 0;
        default: return 0;
    }
}

void FileDialogWindow::ShowEntries() {
    SetWindowTextW(GetDlgItem(window_, folderId), request_->choice.folder.c_str());
    entries_ = request_->choice.Entries();
    const HWND list = GetDlgItem(window_, listId);
    SendMessageW(list, LB_RESETCONTENT, 0, 0);
    // Rows and entries_ must keep the same order, since a chosen row is used as an index into
    // entries_. The list box therefore has no sorting style.
    for (const std::wstring& entry : entries_)
        SendMessageW(list, LB_ADDSTRING, 0, reinterpret_cast<LPARAM>(entry.c_str()));
}

void FileDialogWindow::ShowName(const std::wstring& name) {
    const HWND edit = GetDlgItem(window_, nameId);
    SetWindowTextW(edit, name.c_str());
    // Selects the whole name, so that typing replaces it.
    SendMessageW(edit, EM_SETSEL, 0, -1);
}

void FileDialogWindow::TakeChosenEntry() {
    const auto chosen =
        static_cast<std::size_t>(SendMessageW(GetDlgItem(window_, listId), LB_GETCURSEL, 0, 0));
    // With nothing chosen LB_GETCURSEL gives -1, which becomes a huge number here and fails this
    // test.
    if (chosen < entries_.size()) ShowName(entries_[chosen]);
}

// A folder is opened; a file ends the dialog.
void FileDialogWindow::Accept(const std::wstring& typed) {
    if (typed.empty()) return;
    FileChoice& choice = request_->choice;
    const std::wstring path = choice.PathOf(typed);
    if (IsFolder(path)) {
        // PathOf may give a folder without its final backslash, which the choice's folder must
        // have.
        choice.folder = path.ends_with(L'\\') ? path : path + L'\\';
        ShowEntries();
        ShowName(L"");
    } else if (!IsFileName(NameOf(path)) || !IsFolder(FolderOf(path))) {
        // The dialog stays open with the typed text, so that the user can correct it.
        MessageBoxW(window_, (path + L"\nThere is no such folder, or the name is not valid.").c_str(),
                    L"File name", MB_OK | MB_ICONWARNING);
    } else if (IsConfirmed(path) && IsWindow(window_)) {
        // The confirmation may run a message loop in which this window is destroyed, hence the
        // IsWindow check before the request is touched.
        request_->path = path;
        EndDialog(window_, IDOK);
    }
}

bool FileDialogWindow::IsConfirmed(const std::wstring& path) const {
    const bool exists = GetFileAttributesW(path.c_str()) != INVALID_FILE_ATTRIBUTES;
    // Which flag counts depends on whether the file exists. If that flag is not set, the path is
    // accepted without a question, for opening as well as for saving.
    if (!(request_->flags & (exists ? OFN_OVERWRITEPROMPT : OFN_CREATEPROMPT))) return true;
    const LPCWSTR question = exists ? L"\nThis file exists already. Do you want to replace it?"
                                    : L"\nThis file does not exist yet. Do you want to create it?";
    // For replacing a file the second button, No, is the default, so a hasty Return does not
    // overwrite anything.
    return MessageBoxW(window_, (path + question).c_str(), L"File name",
                       MB_YESNO | (exists ? MB_ICONWARNING | MB_DEFBUTTON2 : MB_ICONQUESTION)) == IDYES;
}
