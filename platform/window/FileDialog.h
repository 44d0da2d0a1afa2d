#pragma once

#include <functional>
#include <optional>
#include <string>

#include "platform/window/Window.h"

// The dialogs in which the user names a file. Names are Windows path texts; the process's working directory
// never changes.

inline constexpr DWORD OFN_OVERWRITEPROMPT = 0x00000002;  // asks before an existing file is taken
inline constexpr DWORD OFN_HIDEREADONLY = 0x00000004;     // always so, as are the next three
inline constexpr DWORD OFN_ENABLEHOOK = 0x00000020;
inline constexpr DWORD OFN_EXPLORER = 0x00080000;
inline constexpr DWORD OFN_ENABLESIZING = 0x00800000;
inline constexpr DWORD OFN_CREATEPROMPT = 0x00002000;  // asks before a new file is taken

struct OPENFILENAMEW {
    DWORD lStructSize = sizeof(OPENFILENAMEW);
    HWND hwndOwner = nullptr;
    HINSTANCE hInstance = nullptr;
    LPCWSTR lpstrFilter = nullptr;      // pairs of a name and its pattern, "*.csv"; two zeros end it
    DWORD nFilterIndex = 0;             // from 1; afterwards the chosen one
    LPWSTR lpstrFile = nullptr;         // the name at first, afterwards the whole path
    DWORD nMaxFile = 0;                 // how much fits there, with the terminating zero
    LPCWSTR lpstrInitialDir = nullptr;  // a missing folder stands for the nearest one that exists
    LPCWSTR lpstrTitle = nullptr;
    DWORD Flags = 0;
    // Without a dot, for names that are typed without one. Null: none; empty: that of the chosen filter.
    LPCWSTR lpstrDefExt = nullptr;
};

// False when the user has cancelled or the call has failed: CommDlgExtendedError tells. Where nobody can see
// the dialog, it is logged and cancelled.
BOOL GetOpenFileNameW(OPENFILENAMEW* dialog);
BOOL GetSaveFileNameW(OPENFILENAMEW* dialog);

inline constexpr DWORD FNERR_INVALIDFILENAME = 0x3002;  // the name at the start is none
inline constexpr DWORD FNERR_BUFFERTOOSMALL = 0x3003;
DWORD CommDlgExtendedError();  // of the thread's last dialog; 0 after cancelling

// Answers file dialogs in the user's place, for tests: with what the user would type, empty to cancel. What
// it leaves open is shown, also in memory. Gives the one before back; null for none.
struct FileDialogQuestion {
    bool save = false;
    std::wstring folder;
    std::wstring name;
    const OPENFILENAMEW& dialog;
};
using FileDialogProvider = std::function<std::optional<std::wstring>(const FileDialogQuestion& question)>;
FileDialogProvider SetFileDialogProvider(FileDialogProvider provider);
