#pragma once

#include "platform/atl/Window.h"

// A base of windows and dialogs whose content is larger than they are. The windows in them move with the
// content. The message map chains to this one:
//
//     class CView : public CAxDialogImpl<CView>, public CScrollImpl {
//     public:
//         CView() : CScrollImpl(*static_cast<CWindow*>(this)) {}
//
// Scroll bars, wheel and the commands ID_SCROLL_... scroll; WM_HSCROLL and WM_VSCROLL of a control do not.

inline constexpr WORD ID_SCROLL_UP = 0xE170;
inline constexpr WORD ID_SCROLL_DOWN = 0xE171;
inline constexpr WORD ID_SCROLL_PAGE_UP = 0xE172;
inline constexpr WORD ID_SCROLL_PAGE_DOWN = 0xE173;
inline constexpr WORD ID_SCROLL_TOP = 0xE174;
inline constexpr WORD ID_SCROLL_BOTTOM = 0xE175;
inline constexpr WORD ID_SCROLL_LEFT = 0xE176;
inline constexpr WORD ID_SCROLL_RIGHT = 0xE177;
inline constexpr WORD ID_SCROLL_PAGE_LEFT = 0xE178;
inline constexpr WORD ID_SCROLL_PAGE_RIGHT = 0xE179;
inline constexpr WORD ID_SCROLL_ALL_LEFT = 0xE17A;
inline constexpr WORD ID_SCROLL_ALL_RIGHT = 0xE17B;

class CScrollImpl {
public:
    // Of the whole content. Scrolls back to its beginning.
    void SetScrollSize(int width, int height);

    // Which point of the content is in the upper left corner, as far as the content reaches.
    void SetScrollOffset(int x, int y);
    POINT GetScrollOffset() const { return offset_; }

protected:
    explicit CScrollImpl(const CWindow& window) : window_(window) {}
    ~CScrollImpl() = default;
    CScrollImpl(const CScrollImpl&) = delete;
    CScrollImpl& operator=(const CScrollImpl&) = delete;

    BOOL ProcessWindowMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam, LRESULT& result,
                              DWORD map);

private:
    SIZE Visible() const;
    void FitBars();
    void Scroll(int bar, int code);
    bool ScrollByWheel(int bar, int lines);

    const CWindow& window_;
    SIZE total_;
    POINT offset_;
};
