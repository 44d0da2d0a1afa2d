#include "platform/window/TextLines.h"

#include <algorithm>

#include "platform/window/TextShaper.h"

namespace {

// Where the first line of a paragraph ends that is wider than `width`. `reaches` begins at `start`.
std::size_t EndOfLine(std::wstring_view paragraph, std::size_t start, const std::vector<int>& reaches,
                      int width, bool breaksWords) {
    const int before = start == 0 ? 0 : reaches[start - 1];
    const auto tooFar =
        std::upper_bound(reaches.begin() + static_cast<std::ptrdiff_t>(start), reaches.end(), before + width);
    const auto fitting = static_cast<std::size_t>(tooFar - reaches.begin());
    if (fitting == paragraph.size() || paragraph[fitting] == L' ') return fitting;
    const std::size_t blank = paragraph.rfind(L' ', fitting);
    if (blank != std::wstring_view::npos && blank > start) return blank;
    if (breaksWords) return std::max(fitting, start + 1);
    return std::min(paragraph.find(L' ', fitting), paragraph.size());
}

void BreakParagraph(const Font& font, std::wstring_view paragraph, int width, bool breaksWords,
                    std::vector<std::wstring_view>& lines) {
    const std::vector<int> reaches = TextShaper::Current().Reaches(font, paragraph);
    for (std::size_t start = 0;;) {
        const std::size_t end = EndOfLine(paragraph, start, reaches, width, breaksWords);
        std::wstring_view line = paragraph.substr(start, end - start);
        const bool last = paragraph.find_first_not_of(L' ', end) == std::wstring_view::npos;
        if (!last) line = line.substr(0, line.find_last_not_of(L' ') + 1);
        lines.push_back(line);
        if (last) return;
        start = paragraph.find_first_not_of(L' ', end);
    }
}

}  // namespace

std::vector<std::wstring_view> BreakIntoLines(const Font& font, std::wstring_view text, int width,
                                              bool breaksWords) {
    std::vector<std::wstring_view> lines;
    for (;;) {
        const std::size_t end = text.find(L'\n');
        std::wstring_view paragraph = text.substr(0, end);
        if (paragraph.ends_with(L'\r')) paragraph.remove_suffix(1);
        if (width > 0) {
            BreakParagraph(font, paragraph, width, breaksWords, lines);
        } else {
            lines.push_back(paragraph);
        }
        if (end == std::wstring_view::npos) return lines;
        text.remove_prefix(end + 1);
    }
}
