#pragma once

#include <functional>
#include <optional>
#include <string>

#include "platform/window/DialogKeys.h"

// Questions and messages to the user, on any thread.

inline constexpr UINT MB_OK = 0x00;
inline constexpr UINT MB_OKCANCEL = 0x01;
inline constexpr UINT MB_ABORTRETRYIGNORE = 0x02;
inline constexpr UINT MB_YESNOCANCEL = 0x03;
inline constexpr UINT MB_YESNO = 0x04;
inline constexpr UINT MB_RETRYCANCEL = 0x05;
inline constexpr UINT MB_TYPEMASK = 0x0F;

inline constexpr UINT MB_ICONERROR = 0x10;
inline constexpr UINT MB_ICONQUESTION = 0x20;
inline constexpr UINT MB_ICONWARNING = 0x30;
inline constexpr UINT MB_ICONINFORMATION = 0x40;
inline constexpr UINT MB_ICONMASK = 0xF0;

inline constexpr UINT MB_DEFBUTTON1 = 0x000;
inline constexpr UINT MB_DEFBUTTON2 = 0x100;
inline constexpr UINT MB_DEFBUTTON3 = 0x200;
inline constexpr UINT MB_DEFMASK = 0xF00;

// Besides IDOK and IDCANCEL.
inline constexpr int IDABORT = 3;
inline constexpr int IDRETRY = 4;
inline constexpr int IDIGNORE = 5;
inline constexpr int IDYES = 6;
inline constexpr int IDNO = 7;

// The button that was pressed. The owner, which may be null, is disabled meanwhile. Where nobody can see the
// box, it is logged and answers at once: Cancel, No or Abort where it has one of them, else OK.
int MessageBoxW(HWND owner, LPCWSTR text, LPCWSTR caption, UINT type);

// Answers message boxes in the user's place, for tests. What it leaves open is shown, also in memory. Gives
// the one before back; null for none.
struct MessageBoxQuestion {
    HWND owner = nullptr;
    std::wstring text;
    std::wstring caption;
    UINT type = MB_OK;
};
using MessageBoxProvider = std::function<std::optional<int>(const MessageBoxQuestion& question)>;
MessageBoxProvider SetMessageBoxProvider(MessageBoxProvider provider);
