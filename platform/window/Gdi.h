#pragma once

#include <string>

#include "platform/window/SystemValues.h"
#include "platform/window/Window.h"

// Drawing: device contexts, what is selected into them, shapes, text and copies of pictures. Handles are
// looked up: a deleted one fails quietly, and what is selected stays good when its handle is deleted. A
// context is used by one thread at a time. A window is drawn into by its own thread; other threads may
// measure with its context.

using HDC = struct DeviceContextHandle*;
using HGDIOBJ = struct GdiHandle*;
using HPEN = HGDIOBJ;
using HFONT = HGDIOBJ;
using HBITMAP = HGDIOBJ;

// --- device contexts ---

// The client area; null is the screen, for measuring. BeginPaint is in Painting.h.
HDC GetDC(HWND window);
HDC GetWindowDC(HWND window);  // the whole window, from the corner of its frame
int ReleaseDC(HWND window, HDC dc);

// Draws into the bitmap that is selected, and measures without one.
HDC CreateCompatibleDC(HDC like);
BOOL DeleteDC(HDC dc);

// Everything but the picture; RestoreDC takes -1 for the last one.
int SaveDC(HDC dc);
BOOL RestoreDC(HDC dc, int saved);

int IntersectClipRect(HDC dc, int left, int top, int right, int bottom);  // 0 on failure
int GetClipBox(HDC dc, RECT* rect);

inline constexpr int LOGPIXELSX = 88;
inline constexpr int LOGPIXELSY = 90;
int GetDeviceCaps(HDC dc, int index);

// --- objects ---

// Gives back the one of that kind that was selected before; null when there is no such object or context.
HGDIOBJ SelectObject(HDC dc, HGDIOBJ object);
BOOL DeleteObject(HGDIOBJ object);  // TRUE without effect for stock objects and system brushes

inline constexpr int WHITE_BRUSH = 0;
inline constexpr int BLACK_BRUSH = 4;
inline constexpr int NULL_BRUSH = 5;
inline constexpr int WHITE_PEN = 6;
inline constexpr int BLACK_PEN = 7;
inline constexpr int NULL_PEN = 8;
inline constexpr int SYSTEM_FONT = 13;  // selected in every new context; wider than DEFAULT_GUI_FONT
inline constexpr int DEFAULT_GUI_FONT = 17;
HGDIOBJ GetStockObject(int index);

HBRUSH CreateSolidBrush(COLORREF color);
HBRUSH GetSysColorBrush(int index);  // the same as the number COLOR_... + 1

inline constexpr int PS_SOLID = 0;
inline constexpr int PS_NULL = 5;
HPEN CreatePen(int style, int width, COLORREF color);

inline constexpr LONG FW_NORMAL = 400;
inline constexpr LONG FW_BOLD = 700;

struct LOGFONTW {
    LONG lfHeight = 0;  // negative: the size of the letters; positive: the height of a line
    LONG lfWidth = 0;
    LONG lfEscapement = 0;  // the line's direction, in tenths of a degree, anticlockwise
    LONG lfOrientation = 0;
    LONG lfWeight = FW_NORMAL;
    BYTE lfItalic = FALSE;
    BYTE lfUnderline = FALSE;
    BYTE lfStrikeOut = FALSE;
    BYTE lfCharSet = 0;
    BYTE lfOutPrecision = 0;
    BYTE lfClipPrecision = 0;
    BYTE lfQuality = 0;
    BYTE lfPitchAndFamily = 0;
    std::wstring lfFaceName;
};
HFONT CreateFontIndirectW(const LOGFONTW* description);

// The system's fonts. SystemParametersInfoW takes any size of the structure.
inline constexpr UINT SPI_GETNONCLIENTMETRICS = 0x0029;
struct NONCLIENTMETRICSW {
    UINT cbSize = sizeof(NONCLIENTMETRICSW);
    LOGFONTW lfCaptionFont;
    LOGFONTW lfMenuFont;
    LOGFONTW lfStatusFont;
    LOGFONTW lfMessageFont;
};

struct BITMAP {
    LONG bmType = 0;
    LONG bmWidth = 0;
    LONG bmHeight = 0;
    LONG bmWidthBytes = 0;
    WORD bmPlanes = 1;
    WORD bmBitsPixel = 32;
    void* bmBits = nullptr;  // always null: pixels are read with GetPixel
};

// Fills the LOGFONTW of a font or the BITMAP of a bitmap; 0 for another size or object.
int GetObjectW(HGDIOBJ object, int size, void* description);

// --- shapes: rectangles fill whole pixels, everything else has smooth edges ---

BOOL Polyline(HDC dc, const POINT* points, int count);

// With the selected brush inside and the selected pen around.
BOOL Rectangle(HDC dc, int left, int top, int right, int bottom);
BOOL RoundRect(HDC dc, int left, int top, int right, int bottom, int cornerWidth, int cornerHeight);
BOOL Ellipse(HDC dc, int left, int top, int right, int bottom);
BOOL Polygon(HDC dc, const POINT* points, int count);

int FillRect(HDC dc, const RECT* rect, HBRUSH brush);
int FrameRect(HDC dc, const RECT* rect, HBRUSH brush);  // one pixel wide, inside
BOOL DrawFocusRect(HDC dc, const RECT* rect);

inline constexpr COLORREF CLR_INVALID = 0xFFFFFFFF;
COLORREF GetPixel(HDC dc, int x, int y);  // CLR_INVALID outside the picture

// --- text ---

COLORREF SetTextColor(HDC dc, COLORREF color);
COLORREF GetTextColor(HDC dc);
COLORREF SetBkColor(HDC dc, COLORREF color);
inline constexpr int TRANSPARENT = 1;
inline constexpr int OPAQUE = 2;  // text fills its rectangle with the background colour; so at first
int SetBkMode(HDC dc, int mode);

struct TEXTMETRICW {
    LONG tmHeight = 0;
    LONG tmAscent = 0;
    LONG tmDescent = 0;
    LONG tmAveCharWidth = 0;
    LONG tmMaxCharWidth = 0;
};
BOOL GetTextMetricsW(HDC dc, TEXTMETRICW* metrics);

// Of one line, whatever the font's direction. The width of a text is the sum of its characters' widths.
BOOL GetTextExtentPoint32W(HDC dc, LPCWSTR text, int length, SIZE* size);
// Also how many characters fit into `width`, and how far each reaches from the start; both may be null.
BOOL GetTextExtentExPointW(HDC dc, LPCWSTR text, int length, int width, int* fitting, int* reaches,
                           SIZE* size);

// From the upper left corner of the first character.
BOOL TextOutW(HDC dc, int x, int y, LPCWSTR text, int length);

inline constexpr UINT DT_LEFT = 0x0000;
inline constexpr UINT DT_CENTER = 0x0001;
inline constexpr UINT DT_RIGHT = 0x0002;
inline constexpr UINT DT_VCENTER = 0x0004;  // VCENTER and BOTTOM with DT_SINGLELINE only
inline constexpr UINT DT_BOTTOM = 0x0008;
inline constexpr UINT DT_WORDBREAK = 0x0010;
inline constexpr UINT DT_SINGLELINE = 0x0020;
inline constexpr UINT DT_NOCLIP = 0x0100;
inline constexpr UINT DT_CALCRECT = 0x0400;      // draws nothing and gives `rect` the text's size
inline constexpr UINT DT_NOPREFIX = 0x0800;      // else "&" underlines the next character, "&&" is an "&"
inline constexpr UINT DT_EDITCONTROL = 0x2000;   // breaks words that are wider than the rectangle
inline constexpr UINT DT_END_ELLIPSIS = 0x8000;  // "..." in place of what does not fit
inline constexpr UINT DT_HIDEPREFIX = 0x100000;
// Length -1 is up to the zero. Gives the height from the rectangle's top to the text's end.
int DrawTextW(HDC dc, LPCWSTR text, int length, RECT* rect, UINT flags);

// --- copies of pictures: a bitmap with transparent pixels leaves what is there ---

inline constexpr DWORD SRCCOPY = 0x00CC0020;  // the only operation
BOOL BitBlt(HDC target, int x, int y, int width, int height, HDC source, int sourceX, int sourceY,
            DWORD operation);

inline constexpr int COLORONCOLOR = 3;
inline constexpr int HALFTONE = 4;  // smooth
int SetStretchBltMode(HDC dc, int mode);
BOOL StretchBlt(HDC target, int x, int y, int width, int height, HDC source, int sourceX, int sourceY,
                int sourceWidth, int sourceHeight, DWORD operation);
// Leaves out every pixel of one colour.
BOOL TransparentBlt(HDC target, int x, int y, int width, int height, HDC source, int sourceX, int sourceY,
                    int sourceWidth, int sourceHeight, UINT transparentColor);

inline constexpr BYTE AC_SRC_OVER = 0;
inline constexpr BYTE AC_SRC_ALPHA = 1;
struct BLENDFUNCTION {
    BYTE BlendOp = AC_SRC_OVER;
    BYTE BlendFlags = 0;
    BYTE SourceConstantAlpha = 255;  // 128: half transparent, as disabled pictures are
    BYTE AlphaFormat = AC_SRC_ALPHA;
};
BOOL AlphaBlend(HDC target, int x, int y, int width, int height, HDC source, int sourceX, int sourceY,
                int sourceWidth, int sourceHeight, BLENDFUNCTION blend);
