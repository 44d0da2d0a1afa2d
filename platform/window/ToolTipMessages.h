#pragma once

#include "platform/window/Message.h"

// What a program and a tool tip ("tooltips_class32") say to each other.

inline constexpr DWORD TTS_BALLOON = 0x40;

inline constexpr UINT TTF_IDISHWND = 0x0001;  // the tool is the window uId; every tool is
struct TTTOOLINFOW {
    UINT cbSize = sizeof(TTTOOLINFOW);  // any size is taken
    UINT uFlags = 0;
    HWND hwnd = nullptr;  // whom a text is asked of
    std::uintptr_t uId = 0;
    RECT rect;
    HINSTANCE hinst = nullptr;
    LPCWSTR lpszText = nullptr;
    LPARAM lParam = 0;
};
inline const LPCWSTR LPSTR_TEXTCALLBACKW = reinterpret_cast<LPCWSTR>(~std::uintptr_t{0});

inline constexpr UINT TTM_ACTIVATE = 0x0401;
inline constexpr UINT TTM_RELAYEVENT = 0x0407;  // MSG*: a tool's mouse message; without them no tip appears
inline constexpr UINT TTM_SETMAXTIPWIDTH = 0x0418;  // wraps the text; -1: one line
inline constexpr UINT TTM_POP = 0x041C;             // hides the tip until the mouse rests again
inline constexpr UINT TTM_ADDTOOLW = 0x0432;
inline constexpr UINT TTM_DELTOOLW = 0x0433;

// For the text of a tool with LPSTR_TEXTCALLBACKW. The text must stay until the tip has gone.
inline constexpr UINT TTN_GETDISPINFOW = static_cast<UINT>(-530);
struct NMTTDISPINFOW {
    NMHDR hdr;  // idFrom is the tool
    LPCWSTR lpszText = nullptr;
    HINSTANCE hinst = nullptr;
    UINT uFlags = 0;
    LPARAM lParam = 0;
};
