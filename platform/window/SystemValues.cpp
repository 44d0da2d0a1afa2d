/*
 * Answers questions about metrics, colours, parameters and handle counts. Metrics and colours come
 * from constant tables; the screen size and the counts can change while the program runs and are
 * atomic.
 */
#include "platform/window/SystemValues.h"

#include <algorithm>
#include <atomic>
#include <iterator>

#include "platform/window/Gdi.h"

namespace {

struct Value {
    int index;
    int value;
};

constexpr Value metrics[] = {
    {SM_CXVSCROLL, 17}, {SM_CYHSCROLL, 17}, {SM_CXBORDER, 1},  {SM_CXSIZEFRAME, 4},
    {SM_CXEDGE, 2},     {SM_CYEDGE, 2},     {SM_CXSMICON, 16}, {SM_CYSMICON, 16},
};

constexpr Value colors[] = {
    {COLOR_ACTIVECAPTION, RGB(153, 180, 209)}, {COLOR_WINDOW, RGB(255, 255, 255)},
    {COLOR_WINDOWTEXT, RGB(0, 0, 0)},          {COLOR_CAPTIONTEXT, RGB(0, 0, 0)},
    {COLOR_HIGHLIGHT, RGB(0, 103, 192)},       {COLOR_HIGHLIGHTTEXT, RGB(255, 255, 255)},
    {COLOR_BTNFACE, RGB(240, 240, 240)},       {COLOR_BTNSHADOW, RGB(160, 160, 160)},
    {COLOR_GRAYTEXT, RGB(109, 109, 109)},      {COLOR_BTNTEXT, RGB(0, 0, 0)},
    {COLOR_BTNHIGHLIGHT, RGB(255, 255, 255)},  {COLOR_INFOTEXT, RGB(0, 0, 0)},
    {COLOR_INFOBK, RGB(255, 255, 225)},
};

template <std::size_t size>
int ValueOf(const Value (&values)[size], int index) {
    const auto found = std::find_if(std::begin(values), std::end(values),
                                    [index](const Value& value) { return value.index == index; });
    // 0 stands for an unknown index, which as a colour is black.
    return found == std::end(values) ? 0 : found->value;
}

// One atomic value, so that width and height are replaced together.
std::atomic<SIZE> screenSize{memoryScreenSize};

// The real count goes on in `held` while a test's answer stands in `set`. That one is 64 bits
// wide, so that -1 can mean "not set" beside every DWORD, 0 included.
struct HandleCount {
    std::atomic<DWORD> held{0};
    std::atomic<std::int64_t> set{-1};
};
// Indexed by GuiHandleKind, whose values equal GR_GDIOBJECTS and GR_USEROBJECTS.
HandleCount handleCounts[2];

}  // namespace

int GetSystemMetrics(int index) {
    const SIZE screen = screenSize;
    // The screen's sides can change, so they are answered before the constant table is searched.
    if (index == SM_CXSCREEN) return screen.cx;
    if (index == SM_CYSCREEN) return screen.cy;
    return ValueOf(metrics, index);
}

void SetScreenSize(SIZE size) {
    screenSize = size;
}

COLORREF GetSysColor(int index) {
    return static_cast<COLORREF>(ValueOf(colors, index));
}

// The action decides the type that `value` must point to; the two unnamed parameters are ignored.
// An unknown action gives FALSE and leaves `value` untouched.
BOOL SystemParametersInfoW(UINT action, UINT, void* value, UINT) {
    switch (action) {
        case SPI_GETDRAGFULLWINDOWS: *static_cast<BOOL*>(value) = TRUE; return TRUE;
        case SPI_GETWHEELSCROLLLINES: *static_cast<UINT*>(value) = 3; return TRUE;
        case SPI_GETWORKAREA:
            *static_cast<RECT*>(value) = {0, 0, GetSystemMetrics(SM_CXSCREEN), GetSystemMetrics(SM_CYSCREEN)};
            return TRUE;
        case SPI_GETNONCLIENTMETRICS: {
            auto& metrics = *static_cast<NONCLIENTMETRICSW*>(value);
            // Read from the stock font that dialogs use, then copied to captions, menus and status
            // bars, so that all of them match.
            GetObjectW(GetStockObject(DEFAULT_GUI_FONT), sizeof(LOGFONTW), &metrics.lfMessageFont);
            metrics.lfCaptionFont = metrics.lfMenuFont = metrics.lfStatusFont = metrics.lfMessageFont;
            return TRUE;
        }
        default: return FALSE;
    }
}

DWORD GetGuiResources(HANDLE, DWORD kind) {
    if (kind >= std::size(handleCounts)) return 0;
    const std::int64_t set = handleCounts[kind].set;
    return set >= 0 ? static_cast<DWORD>(set) : handleCounts[kind].held.load();
}

void CountGuiHandle(GuiHandleKind kind, int change) {
    // A negative change works through unsigned wrap-around: -1 becomes 4294967295, and 5 plus that
    // is 4 again.
    handleCounts[static_cast<int>(kind)].held += static_cast<DWORD>(change);
}

void SetGuiResources(GuiHandleKind kind, std::optional<DWORD> count) {
    handleCounts[static_cast<int>(kind)].set = count ? std::int64_t{*count} : -1;
}
