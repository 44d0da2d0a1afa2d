/*
 * Lays out a text in a rectangle and measures or paints it. DrawTextW builds a TextBlock, whose
 * constructor takes out the key marks, breaks the text into lines and drops those that have no
 * room. With DT_CALCRECT the block's size goes back into the rectangle; otherwise the lines are
 * drawn downwards, cut with dots where asked for, and the marked character is underlined. The
 * lines are views into the text that the block keeps, so that text must stay unchanged once they
 * are made.
 */
#include <algorithm>
#include <cwchar>

#include "platform/window/TextLines.h"
#include "platform/window/TextOutput.h"
#include "platform/window/TextShaper.h"

namespace {

constexpr std::size_t none = std::wstring::npos;

// A text without the "&" that mark keys.
struct MarkedText {
    std::wstring text;
    std::size_t underlined = none;  // the character to underline
};

// "&File && more" becomes "File & more" with character 0 underlined. Of several marks the last one
// counts, and a single "&" at the very end stays in the text.
MarkedText TakeOutMarks(std::wstring_view marked) {
    MarkedText result;
    for (std::size_t i = 0; i < marked.size(); ++i) {
        if (marked[i] == L'&' && i + 1 < marked.size()) {
            ++i;
            if (marked[i] != L'&') result.underlined = result.text.size();
        }
        result.text += marked[i];
    }
    return result;
}

// A text that is too wide, or goes on below, ends with "...".
std::wstring Shorten(const Font& font, std::wstring_view text, int width, bool goesOn) {
    constexpr std::wstring_view ellipsis = L"...";
    TextShaper& shaper = TextShaper::Current();
    const std::vector<int> reaches = shaper.Reaches(font, text);
    // A line that goes on gets its dots even when it would fit.
    if (!goesOn && (reaches.empty() || reaches.back() <= width)) return std::wstring(text);
    const int left = width - shaper.Width(font, ellipsis);
    // Counts the characters that end within the space beside the dots. With reaches 6, 12, 18, 24,
    // a width of 20 and dots of 6, 14 is left and two characters stay. When `left` is negative
    // none do, and the dots stand alone.
    const auto fitting = std::upper_bound(reaches.begin(), reaches.end(), left) - reaches.begin();
    return std::wstring(text.substr(0, static_cast<std::size_t>(fitting))).append(ellipsis);
}

class TextBlock {
public:
    TextBlock(DeviceContext& context, std::wstring_view text, const RECT& rect, UINT flags)
        : context_(context), font_(context.Current<Font>()), rect_(rect), flags_(flags) {
        marked_ = flags & DT_NOPREFIX ? MarkedText{std::wstring(text), none} : TakeOutMarks(text);
        // The marks are still taken out, but nothing is underlined.
        if (flags & DT_HIDEPREFIX) marked_.underlined = none;
        if (flags & DT_SINGLELINE) {
            lines_ = {marked_.text};
        } else {
            // 0 is what is passed without word breaks, so an empty or inverted rectangle must give
            // at least 1.
            const int width = flags & DT_WORDBREAK ? std::max(rect.right - rect.left, 1) : 0;
            lines_ = BreakIntoLines(font_, marked_.text, width, flags & DT_EDITCONTROL);
        }
        // Measuring needs the full number of lines, so nothing is dropped then.
        if (flags & DT_END_ELLIPSIS && !(flags & DT_CALCRECT)) KeepLinesThatFit();
    }

    SIZE Size() const {
        SIZE size{0, static_cast<LONG>(lines_.size()) * LineHeight()};
        for (const std::wstring_view line : lines_) size.cx = std::max(size.cx, shaper_.Width(font_, line));
        return size;
    }

    // A copy's lines would still point into the text of the original.
    TextBlock(const TextBlock&) = delete;
    TextBlock& operator=(const TextBlock&) = delete;

    // From the rectangle's top to the text's.
    int Offset() const {
        const int free = rect_.bottom - rect_.top - LineHeight();
        if (!(flags_ & DT_SINGLELINE)) return 0;
        // Centring wins over the bottom and rounds down the page: with 7 pixels free the text
        // starts at 4. `free` is negative when the line is higher than the rectangle.
        return flags_ & DT_VCENTER ? (free + 1) / 2 : flags_ & DT_BOTTOM ? free : 0;
    }

    void Draw() const {
        int y = rect_.top + Offset();
        for (const std::wstring_view line : lines_) {
            DrawOne(line, y);
            y += LineHeight();
        }
    }

private:
    int LineHeight() const { return shaper_.Height(font_); }

    // One counts when its letters are seen; below them may be no room.
    void KeepLinesThatFit() {
        // The part below the last baseline may be missing. With lines of 13, an ascent of 11 and a
        // rectangle of 24, room is 26 and two lines stay, as the second one's letters end at 13 +
        // 11 = 24. One line is kept in any case.
        const int room = rect_.bottom - rect_.top + LineHeight() - shaper_.Ascent(font_);
        const auto fitting = static_cast<std::size_t>(std::max(room / LineHeight(), 1));
        goesOn_ = lines_.size() > fitting;
        if (goesOn_) lines_.resize(fitting);
    }

    void DrawOne(std::wstring_view line, int y) const {
        const int room = rect_.right - rect_.left;
        // The last kept line is recognised by where it begins in marked_.
        const bool goesOn = goesOn_ && line.data() == lines_.back().data();
        const std::wstring text =
            flags_ & DT_END_ELLIPSIS ? Shorten(font_, line, room, goesOn) : std::wstring(line);
        // A text at the left needs no measuring: its width is taken as the whole room, which
        // leaves 0 free.
        const int free = room - (flags_ & (DT_CENTER | DT_RIGHT) ? shaper_.Width(font_, text) : room);
        const int x = rect_.left + (flags_ & DT_CENTER ? free / 2 : free);
        DrawLine(context_, x, y, text);

        // The mark is an index into the whole text, so the line's own start has to be subtracted.
        const auto start = static_cast<std::size_t>(line.data() - marked_.text.data());
        // The marked character is on an earlier line or beyond the end of what was drawn here.
        if (marked_.underlined == none || marked_.underlined < start ||
            marked_.underlined - start >= text.size())
            return;
        const std::wstring_view before = std::wstring_view(text).substr(0, marked_.underlined - start);
        const int left = x + shaper_.Width(font_, before);
        const int width = shaper_.Width(font_, std::wstring_view(text).substr(before.size(), 1));
        // One row is left free under the baseline, then comes the underline, one pixel high.
        const int bottom = y + shaper_.Ascent(font_) + 1;
        context_.Fill({left, bottom, left + width, bottom + 1}, context_.state.textColor);
    }

    DeviceContext& context_;
    const Font& font_;
    const RECT rect_;
    const UINT flags_;
    TextShaper& shaper_ = TextShaper::Current();
    MarkedText marked_;
    std::vector<std::wstring_view> lines_;  // in marked_
    bool goesOn_ = false;                   // there are more, which do not fit
};

}  // namespace

int DrawTextW(HDC dc, LPCWSTR text, int length, RECT* rect, UINT flags) {
    const auto context = FindContext(dc);
    if (!context || !text || !rect) return 0;
    // A negative length means that the text ends with a null character.
    const std::size_t size = length < 0 ? std::wcslen(text) : static_cast<std::size_t>(length);
    const TextBlock block(*context, {text, size}, *rect, flags);
    if (flags & DT_CALCRECT) {
        const SIZE needed = block.Size();
        rect->right = rect->left + needed.cx;
        rect->bottom = rect->top + needed.cy;
        return needed.cy;
    }
    // A text at an angle leaves its rectangle and would be cut off by it.
    const bool clips = !(flags & DT_NOCLIP) && context->Current<Font>().description.lfEscapement == 0;
    // The caller's clipping comes back with RestoreDC.
    if (clips) SaveDC(dc);
    if (clips) IntersectClipRect(dc, rect->left, rect->top, rect->right, rect->bottom);
    block.Draw();
    if (clips) RestoreDC(dc, -1);
    // The height counts from the rectangle's top, so the free space above a centred or bottom line
    // is included.
    return block.Offset() + block.Size().cy;
}
