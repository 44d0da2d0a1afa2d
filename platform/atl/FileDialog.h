#pragma once

#include <string>

#include "platform/window/DialogKeys.h"
#include "platform/window/FileDialog.h"

// The dialog in which the user names a file to open or to save:
//
//     CFileDialog dialog(FALSE, L"", name.c_str(), OFN_HIDEREADONLY | OFN_OVERWRITEPROMPT,
//                        L"Comma Separated Values (*.csv)\0*.csv\0");
//     dialog.m_ofn.lpstrInitialDir = L".\\Logging\\";
//     if (dialog.DoModal(owner) == IDOK) Save(dialog.GetPath());
class CFileDialog {
public:
    explicit CFileDialog(BOOL open, LPCWSTR defaultExtension = nullptr, LPCWSTR fileName = nullptr,
                         DWORD flags = OFN_HIDEREADONLY | OFN_OVERWRITEPROMPT, LPCWSTR filter = nullptr);
    CFileDialog(const CFileDialog&) = delete;
    CFileDialog& operator=(const CFileDialog&) = delete;

    // IDOK or IDCANCEL; CommDlgExtendedError tells a failure from the user's cancelling.
    std::intptr_t DoModal(HWND owner);
    std::wstring GetPath() const { return path_.c_str(); }

    OPENFILENAMEW m_ofn;

private:
    const bool open_;
    std::wstring path_;  // as long as a path may be, with zeros at its end
};
