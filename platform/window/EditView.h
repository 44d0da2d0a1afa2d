#pragma once

#include <vector>

#include "platform/window/EditText.h"
#include "platform/window/GdiObject.h"

// Where the characters of an edit control stand, which part of them its window shows, and how they look.
class EditView {
public:
    EditView(HWND window, const EditText& text);

    void SetFont(HFONT font);
    void SetTabWidth(int width) { tabWidth_ = width; }  // 0: that of eight characters
    // After a change of the text, the font, the size or the style.
    void Update();

    void ScrollToCaret();
    // As WM_HSCROLL and WM_VSCROLL ask.
    void Scroll(int bar, int code);
    // False when everything fits.
    bool ScrollLines(int lines);

    std::size_t PositionAt(POINT point) const;
    std::size_t LineStart(std::size_t position) const;
    std::size_t LineEnd(std::size_t position) const;
    std::size_t LinesAway(std::size_t position, int lines) const;  // the place above or below
    int VisibleLines() const;                                      // whole ones; no other is drawn

    RECT CaretRect() const;
    // In the context's colours, on its background.
    void Paint(HDC dc, bool showSelection) const;

private:
    struct Line {
        std::size_t start = 0;
        std::size_t end = 0;  // without its line break
    };

    bool HasSeveralLines() const;
    std::wstring_view TextOf(const Line& line) const;
    // How far each character reaches from the line's start; tabs reach to the next stop.
    std::vector<int> Reaches(std::wstring_view text) const;
    int WidthUpTo(const Line& line, std::size_t position) const;
    std::size_t NearestIn(int line, int x) const;  // the nearest line, too
    std::size_t LineOf(std::size_t position) const;
    void BreakLines();
    void AddParagraph(Line paragraph, int width);
    RECT TextArea() const;
    int Top() const;
    void ScrollTo(int x, int line);
    void PaintLine(HDC dc, const Line& line, int y, EditText::Range selected) const;

    const HWND window_;
    const EditText& text_;
    GdiObjectPtr font_;
    std::vector<Line> lines_{Line()};  // never empty
    int lineHeight_ = 1;
    int tabWidth_ = 0;
    int widest_ = 0;
    int left_ = 0;       // pixels that are scrolled out
    int firstLine_ = 0;  // the first line that is seen
};
