/*
 * Lays out the text of an edit control in lines, converts between text positions and pixels,
 * scrolls and draws. Update rebuilds lines_ and the widest width, on which positions, scrolling
 * and painting rely, so it must run first after anything that alters the layout, the tab width
 * included. Reaches measures from a line's start for clicks, the caret and drawing alike, which
 * keeps them in agreement. Scrolling ends in ScrollTo, which holds the offsets in range and has
 * the window redrawn.
 */
#include "platform/window/EditView.h"

#include <algorithm>

#include "platform/window/EditMessages.h"
#include "platform/window/Painting.h"
#include "platform/window/Rect.h"
#include "platform/window/ScrollBar.h"
#include "platform/window/TextShaper.h"

namespace {

constexpr int margin = 2;

DWORD StyleOf(HWND window) {
    return static_cast<DWORD>(GetWindowLongPtrW(window, GWL_STYLE));
}

}  // namespace

EditView::EditView(HWND window, const EditText& text) : window_(window), text_(text) {
    SetFont(nullptr);
}

void EditView::SetFont(HFONT font) {
    font_ = FindGdiObject(font);
    // A null handle, or one that is no font, gives the system font, so the rest of the class can
    // use font_ without a check.
    if (!Get<Font>(font_)) font_ = FindGdiObject(GetStockObject(SYSTEM_FONT));
    lineHeight_ = TextShaper::Current().Height(*Get<Font>(font_));
}

bool EditView::HasSeveralLines() const {
    return StyleOf(window_) & ES_MULTILINE;
}

std::wstring_view EditView::TextOf(const Line& line) const {
    return std::wstring_view(text_.Text()).substr(line.start, line.end - line.start);
}

std::vector<int> EditView::Reaches(std::wstring_view text) const {
    TextShaper& shaper = TextShaper::Current();
    const Font& font = *Get<Font>(font_);
    const int tab = tabWidth_ > 0 ? tabWidth_ : 8 * shaper.Width(font, L"x");
    std::vector<int> reaches;
    reaches.reserve(text.size());
    int x = 0;
    while (!text.empty()) {
        const std::size_t length = std::min(text.find(L'\t'), text.size());
        for (const int reach : shaper.Reaches(font, text.substr(0, length))) reaches.push_back(x + reach);
        // Between two tabs in a row the run is empty and x stays at the last stop. Each entry is
        // the right edge of the character with the same index.
        if (!reaches.empty()) x = reaches.back();
        text.remove_prefix(length);
        if (text.empty()) break;
        // A tab always advances: with stops 40 apart, 39 goes to 40, but 40 goes to 80.
        x = (x / tab + 1) * tab;
        reaches.push_back(x);
        text.remove_prefix(1);
    }
    return reaches;
}

int EditView::WidthUpTo(const Line& line, std::size_t position) const {
    // The position must not lie before the line's start, or the unsigned length would wrap round.
    const std::vector<int> reaches = Reaches(TextOf({line.start, position}));
    return reaches.empty() ? 0 : reaches.back();
}

std::size_t EditView::NearestIn(int line, int x) const {
    const int last = static_cast<int>(lines_.size()) - 1;
    const Line& nearest = lines_[static_cast<std::size_t>(std::clamp(line, 0, last))];
    int before = 0;
    std::size_t position = nearest.start;
    for (const int reach : Reaches(TextOf(nearest))) {
        // The middle of a character decides: for one from 10 to 20, 14 falls before it and 15
        // behind it.
        if (x < (before + reach) / 2) break;
        before = reach;
        ++position;
    }
    // The end of a wrapped line already counts as the next line, so the position is held one short
    // of it.
    return std::min(position, LineEnd(nearest.start));
}

// The one that begins last at or before the position.
std::size_t EditView::LineOf(std::size_t position) const {
    // Relies on lines_ being sorted by start with the first at 0, so there is a line to step back
    // to for every position.
    const auto next =
        std::upper_bound(lines_.begin(), lines_.end(), position,
                         [](std::size_t value, const Line& line) { return value < line.start; });
    return static_cast<std::size_t>(next - lines_.begin()) - 1;
}

void EditView::BreakLines() {
    lines_.clear();
    const std::wstring& text = text_.Text();
    if (!HasSeveralLines()) {
        lines_.push_back({0, text.size()});
        return;
    }
    // A horizontal scroll bar turns wrapping off as well.
    const bool wraps = !(StyleOf(window_) & (ES_AUTOHSCROLL | WS_HSCROLL));
    const RECT area = TextArea();
    std::size_t start = 0;
    for (;;) {
        const std::size_t lineFeed = text.find(L'\n', start);
        // A text that ends with a break gets an empty last line where the caret can stand: "a\r\n"
        // gives 0 to 1 and 3 to 3.
        const bool last = lineFeed == std::wstring::npos;
        std::size_t end = last ? text.size() : lineFeed;
        if (!last && end > start && text[end - 1] == L'\r') --end;
        // A width of 0 means no wrapping, so a window too narrow for text passes 1 instead.
        AddParagraph({start, end}, wraps ? std::max(area.right - area.left, 1) : 0);
        if (last) return;
        start = lineFeed + 1;
    }
}

// Wraps behind the last blank that fits, or inside a word that is too long.
void EditView::AddParagraph(Line paragraph, int width) {
    while (width > 0) {
        const std::wstring_view text = TextOf(paragraph);
        const std::vector<int> reaches = Reaches(text);
        if (reaches.empty() || reaches.back() <= width) break;
        // The count of characters that fit, and so also the index of the first that does not. The
        // search for a blank includes that one, as a blank may hang over the edge: "ab cd" with 10
        // pixels each and a width of 25 breaks behind the blank, into "ab " and "cd".
        const auto over = std::upper_bound(reaches.begin(), reaches.end(), width) - reaches.begin();
        std::size_t length = text.find_last_of(L" \t", static_cast<std::size_t>(over)) + 1;
        // Takes at least one character, or the loop would not end when not even one fits.
        if (length == 0) length = std::max<std::size_t>(static_cast<std::size_t>(over), 1);
        // Only a blank at the very end sticks out; breaking there would add an empty line.
        if (length >= text.size()) break;
        lines_.push_back({paragraph.start, paragraph.start + length});
        paragraph.start += length;
    }
    lines_.push_back(paragraph);
}

void EditView::Update() {
    BreakLines();
    widest_ = 0;
    for (const Line& line : lines_) widest_ = std::max(widest_, WidthUpTo(line, line.end));
    // Offsets that were valid may lie beyond a text that has become shorter, so they are passed
    // through the limits again.
    ScrollTo(left_, firstLine_);
}

// The caret may stand in the right margin, so a text that fits exactly does not scroll.
RECT EditView::TextArea() const {
    RECT client;
    GetClientRect(window_, &client);
    client.left += margin;
    client.right -= margin;
    return client;
}

int EditView::Top() const {
    const RECT area = TextArea();
    return HasSeveralLines() ? 1 : std::max((area.bottom - lineHeight_) / 2, 0);
}

int EditView::VisibleLines() const {
    return HasSeveralLines() ? std::max((TextArea().bottom - Top()) / lineHeight_, 1) : 1;
}

void EditView::ScrollTo(int x, int line) {
    const RECT area = TextArea();
    const int width = std::max(area.right - area.left, 0);
    const int lines = static_cast<int>(lines_.size());
    // The inner maximum keeps the upper bound from falling below 0 when everything fits, as
    // std::clamp requires.
    left_ = std::clamp(x, 0, std::max(widest_ - width, 0));
    firstLine_ = std::clamp(line, 0, std::max(lines - VisibleLines(), 0));
    InvalidateRect(window_, nullptr, TRUE);

    const DWORD style = StyleOf(window_);
    if (style & WS_VSCROLL)
        FitScrollBar(window_, SB_VERT, lines, VisibleLines(), firstLine_, SIF_DISABLENOSCROLL);
    if (style & WS_HSCROLL) FitScrollBar(window_, SB_HORZ, widest_, width, left_, SIF_DISABLENOSCROLL);
}

void EditView::ScrollToCaret() {
    const std::size_t index = LineOf(text_.Caret());
    const int line = static_cast<int>(index);
    const int x = WidthUpTo(lines_[index], text_.Caret());
    const RECT area = TextArea();
    const int width = std::max(area.right - area.left, 1);
    // Moves no farther than needed. With a width of 100 and the caret at 250, any offset from 150
    // to 250 shows it: 0 becomes 150, 200 stays and 300 becomes 250.
    ScrollTo(std::clamp(left_, std::max(x - width, 0), x),
             std::clamp(firstLine_, std::max(line - VisibleLines() + 1, 0), line));
}

void EditView::Scroll(int bar, int code) {
    constexpr int step = 20;
    if (bar == SB_VERT) {
        // Vertical positions count lines, horizontal ones pixels, hence the step for the latter.
        ScrollTo(left_, PositionAfterScroll(window_, bar, code));
    } else {
        ScrollTo(PositionAfterScroll(window_, bar, code, step), firstLine_);
    }
}

bool EditView::ScrollLines(int lines) {
    if (static_cast<int>(lines_.size()) <= VisibleLines()) return false;
    ScrollTo(left_, firstLine_ + lines);
    return true;
}

std::size_t EditView::PositionAt(POINT point) const {
    // Division rounds towards zero, so a point just above the text would otherwise count as the
    // first row. Row -1 leads to the line above the first one seen, if there is one.
    const int row = point.y < Top() ? -1 : (point.y - Top()) / lineHeight_;
    return NearestIn(firstLine_ + row, point.x - TextArea().left + left_);
}

std::size_t EditView::LineStart(std::size_t position) const {
    return lines_[LineOf(position)].start;
}

// Behind a line that wraps the next one begins already.
std::size_t EditView::LineEnd(std::size_t position) const {
    const std::size_t line = LineOf(position);
    // A real break leaves its characters between one line's end and the next one's start; where
    // the two are equal the line was wrapped. A wrapped line holds at least one character, so the
    // result does not fall before its start.
    const bool wraps = line + 1 < lines_.size() && lines_[line + 1].start == lines_[line].end;
    return lines_[line].end - (wraps ? 1 : 0);
}

std::size_t EditView::LinesAway(std::size_t position, int lines) const {
    const std::size_t from = LineOf(position);
    // Keeps the distance in pixels, not the count of characters. Beyond the first or last line
    // NearestIn stays on that line.
    return NearestIn(static_cast<int>(from) + lines, WidthUpTo(lines_[from], position));
}

RECT EditView::CaretRect() const {
    const std::size_t line = LineOf(text_.Caret());
    const RECT area = TextArea();
    const int x = std::min<int>(area.left + WidthUpTo(lines_[line], text_.Caret()) - left_, area.right);
    const int y = Top() + (static_cast<int>(line) - firstLine_) * lineHeight_;
    return {x, y, x + 1, y + lineHeight_};
}

void EditView::Paint(HDC dc, bool showSelection) const {
    RECT invalid;
    GetClipBox(dc, &invalid);
    const EditText::Range selected = showSelection ? text_.Selection() : EditText::Range();
    int y = Top();
    const auto first = static_cast<std::size_t>(firstLine_);
    const std::size_t end = std::min(first + static_cast<std::size_t>(VisibleLines()), lines_.size());
    for (std::size_t line = first; line < end && y < invalid.bottom; ++line, y += lineHeight_) {
        if (y + lineHeight_ > invalid.top) PaintLine(dc, lines_[line], y, selected);
    }
}

// In pieces that end at tabs and at the edges of the selection.
void EditView::PaintLine(HDC dc, const Line& line, int y, EditText::Range selected) const {
    const std::wstring_view text = TextOf(line);
    const std::vector<int> reaches = Reaches(text);
    const int left = TextArea().left - left_;
    // The left edge of a character is the right edge of the one before it; an index equal to the
    // length gives the end of the line.
    const auto x = [&](std::size_t index) { return left + (index == 0 ? 0 : reaches[index - 1]); };
    const auto clamped = [&](std::size_t position) {
        // A selection outside this line shrinks to nothing: for a line from 10 to 20, 5 to 14
        // becomes 0 to 4, but 25 to 30 becomes 10 to 10.
        return std::clamp(position, line.start, line.end) - line.start;
    };
    const std::size_t selectionStart = clamped(selected.start);
    const std::size_t selectionEnd = clamped(selected.end);

    const COLORREF textColor = GetTextColor(dc);
    if (selectionStart < selectionEnd) {
        const RECT marked{x(selectionStart), y, x(selectionEnd), y + lineHeight_};
        // Comes before the text, which is drawn over it, and also marks selected tabs, which the
        // loop skips.
        FillRect(dc, &marked, GetSysColorBrush(COLOR_HIGHLIGHT));
    }
    for (std::size_t start = 0; start < text.size();) {
        if (text[start] == L'\t') {
            ++start;
            continue;
        }
        const bool marked = start >= selectionStart && start < selectionEnd;
        // Each piece has one colour: "abcdef" with 2 to 4 selected is drawn as "ab", "cd" and
        // "ef".
        std::size_t end = std::min(text.find(L'\t', start), text.size());
        if (marked) end = std::min(end, selectionEnd);
        if (start < selectionStart) end = std::min(end, selectionStart);
        SetTextColor(dc, marked ? GetSysColor(COLOR_HIGHLIGHTTEXT) : textColor);
        TextOutW(dc, x(start), y, text.data() + start, static_cast<int>(end - start));
        start = end;
    }
    // The next line takes its plain colour from the context, so the highlight colour must not
    // remain there.
    SetTextColor(dc, textColor);
}
