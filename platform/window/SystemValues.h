#pragma once

#include <optional>

#include "platform/system/Types.h"

// The values of the system that a layout or a look depends on, and its counts of handles.

inline constexpr int SM_CXSCREEN = 0;
inline constexpr int SM_CYSCREEN = 1;
inline constexpr int SM_CXVSCROLL = 2;
inline constexpr int SM_CYHSCROLL = 3;
inline constexpr int SM_CXBORDER = 5;
inline constexpr int SM_CXSIZEFRAME = 32;
inline constexpr int SM_CXEDGE = 45;
inline constexpr int SM_CYEDGE = 46;
inline constexpr int SM_CXSMICON = 49;
inline constexpr int SM_CYSMICON = 50;
int GetSystemMetrics(int index);  // 0 for an unknown one

inline constexpr SIZE memoryScreenSize{1280, 1024};  // without a display
void SetScreenSize(SIZE size);                       // for the screen

inline constexpr UINT SPI_GETDRAGFULLWINDOWS = 0x0026;   // a BOOL
inline constexpr UINT SPI_GETWORKAREA = 0x0030;          // a RECT
inline constexpr UINT SPI_GETWHEELSCROLLLINES = 0x0068;  // a UINT
BOOL SystemParametersInfoW(UINT action, UINT parameter, void* value, UINT winIni);

using COLORREF = DWORD;  // 0x00BBGGRR
constexpr COLORREF RGB(int red, int green, int blue) {
    return static_cast<COLORREF>(red | green << 8 | blue << 16);
}

inline constexpr int COLOR_ACTIVECAPTION = 2;
inline constexpr int COLOR_WINDOW = 5;
inline constexpr int COLOR_WINDOWTEXT = 8;
inline constexpr int COLOR_CAPTIONTEXT = 9;
inline constexpr int COLOR_HIGHLIGHT = 13;
inline constexpr int COLOR_HIGHLIGHTTEXT = 14;
inline constexpr int COLOR_BTNFACE = 15;
inline constexpr int COLOR_BTNSHADOW = 16;
inline constexpr int COLOR_GRAYTEXT = 17;
inline constexpr int COLOR_BTNTEXT = 18;
inline constexpr int COLOR_BTNHIGHLIGHT = 20;
inline constexpr int COLOR_INFOTEXT = 23;
inline constexpr int COLOR_INFOBK = 24;
COLORREF GetSysColor(int index);  // black for an unknown one

// How many handles of a kind the layer's tables hold.
enum class GuiHandleKind { Gdi = 0, User = 1 };
inline constexpr DWORD GR_GDIOBJECTS = 0;
inline constexpr DWORD GR_USEROBJECTS = 1;
inline HANDLE GetCurrentProcess() {
    return INVALID_HANDLE_VALUE;
}
DWORD GetGuiResources(HANDLE process, DWORD kind);

// For the tables.
void CountGuiHandle(GuiHandleKind kind, int change);
// For tests: answers this instead, until it is set to nothing.
void SetGuiResources(GuiHandleKind kind, std::optional<DWORD> count);
