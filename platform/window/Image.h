#pragma once

#include <string_view>

#include "platform/window/Gdi.h"

// Bitmaps and icons: made, loaded from BMP and ICO files, copied and scaled.

// Black at first; null when the size is not sensible.
HBITMAP CreateCompatibleBitmap(HDC like, int width, int height);

inline constexpr UINT IMAGE_BITMAP = 0;
inline constexpr UINT IMAGE_ICON = 1;

inline constexpr UINT LR_DEFAULTCOLOR = 0x0000;
inline constexpr UINT LR_LOADFROMFILE = 0x0010;
inline constexpr UINT LR_DEFAULTSIZE = 0x0040;  // a size of 0 is an icon's usual one, for bitmaps their own
inline constexpr UINT LR_CREATEDIBSECTION = 0x2000;

// `name` is a path with LR_LOADFROMFILE, else a resource of the module. A new HBITMAP or HICON, scaled to the
// size asked for (0 is its own), which the caller deletes; null when there is none or it cannot be read.
HANDLE LoadImageW(HINSTANCE instance, LPCWSTR name, UINT type, int width, int height, UINT flags);
// The same from the bytes of a BMP or ICO file.
HANDLE LoadImageFromBytes(std::string_view bytes, UINT type, int width, int height, UINT flags);
HANDLE CopyImage(HANDLE image, UINT type, int width, int height, UINT flags);

// --- icons ---

struct ICONINFO {
    BOOL fIcon = TRUE;
    DWORD xHotspot = 0;
    DWORD yHotspot = 0;
    HBITMAP hbmMask = nullptr;   // white where the icon is transparent
    HBITMAP hbmColor = nullptr;  // with the icon's transparency
};
BOOL GetIconInfo(HICON icon, ICONINFO* info);  // two new bitmaps, which the caller deletes
BOOL DestroyIcon(HICON icon);

inline constexpr UINT DI_NORMAL = 0x0003;
// A size of 0 is the icon's own.
BOOL DrawIconEx(HDC dc, int x, int y, HICON icon, int width, int height, UINT step, HBRUSH background,
                UINT flags);

inline const LPCWSTR IDI_ERROR = reinterpret_cast<LPCWSTR>(std::uintptr_t{32513});
inline const LPCWSTR IDI_QUESTION = reinterpret_cast<LPCWSTR>(std::uintptr_t{32514});
inline const LPCWSTR IDI_WARNING = reinterpret_cast<LPCWSTR>(std::uintptr_t{32515});
inline const LPCWSTR IDI_INFORMATION = reinterpret_cast<LPCWSTR>(std::uintptr_t{32516});
// With a null `instance` one of the system's, 32 x 32 and never destroyed.
HICON LoadIconW(HINSTANCE instance, LPCWSTR name);
