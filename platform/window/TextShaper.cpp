#include "platform/window/TextShaper.h"

#include <algorithm>
#include <cmath>
#include <cwctype>
#include <mutex>
#include <numeric>
#include <optional>
#include <pango/pangocairo.h>

#include "platform/system/Text.h"
#include "platform/window/TextMeasures.h"

namespace {

struct FixedTable {
    SIZE character;
    SIZE ofSystemFont;
};

// The lock guards the table; nothing is locked inside it.
std::mutex fixedTableLock;
std::optional<FixedTable> fixedTable;

// What the table says of a character of this font; nothing without a table.
std::optional<SIZE> FixedCharacter(const Font& font) {
    constexpr int sizeInTable = 11;
    std::lock_guard guard(fixedTableLock);
    if (!fixedTable) return {};
    if (font.isSystemFont) return fixedTable->ofSystemFont;
    const SIZE& character = fixedTable->character;
    return SIZE{character.cx * font.size / sizeInTable, character.cy * font.size / sizeInTable};
}

// Control characters have no picture and must not break the line.
std::string ToPlainUtf8(std::wstring_view text) {
    std::wstring plain(text);
    std::replace_if(
        plain.begin(), plain.end(), [](wchar_t c) { return c < L' ' || c == 0x2028 || c == 0x2029; }, L' ');
    return ToUtf8(plain);
}

int ToPixels(int pangoUnits) {
    return static_cast<int>(std::lround(static_cast<double>(pangoUnits) / PANGO_SCALE));
}

}  // namespace

FixedTextMeasures::FixedTextMeasures(SIZE character, SIZE ofSystemFont) {
    std::lock_guard guard(fixedTableLock);
    fixedTable = {character, ofSystemFont};
}

FixedTextMeasures::~FixedTextMeasures() {
    std::lock_guard guard(fixedTableLock);
    fixedTable.reset();
}

void TextShaper::Unref::operator()(void* object) const {
    g_object_unref(object);
}

TextShaper& TextShaper::Current() {
    thread_local TextShaper current;
    return current;
}

TextShaper::TextShaper() : context_(pango_font_map_create_context(pango_cairo_font_map_get_default())) {
    cairo_font_options_t* options = cairo_font_options_create();
    cairo_font_options_set_antialias(options, CAIRO_ANTIALIAS_GRAY);
    cairo_font_options_set_hint_style(options, CAIRO_HINT_STYLE_SLIGHT);
    cairo_font_options_set_hint_metrics(options, CAIRO_HINT_METRICS_OFF);  // heights are rounded here
    pango_cairo_context_set_font_options(context_.get(), options);
    cairo_font_options_destroy(options);
}

const TextShaper::Heights& TextShaper::HeightsOf(const Font& font) {
    const auto [found, isNew] = heights_.try_emplace(font.look);
    if (isNew) {
        PangoFontMetrics* metrics = pango_context_get_metrics(context_.get(), font.pango.get(), nullptr);
        found->second = {ToPixels(pango_font_metrics_get_ascent(metrics)),
                         ToPixels(pango_font_metrics_get_descent(metrics))};
        pango_font_metrics_unref(metrics);
    }
    return found->second;
}

int TextShaper::Ascent(const Font& font) {
    return HeightsOf(font).ascent;
}

int TextShaper::Height(const Font& font) {
    if (const auto fixed = FixedCharacter(font)) return fixed->cy;
    const Heights& heights = HeightsOf(font);
    return heights.ascent + heights.descent;
}

const TextShaper::Line& TextShaper::Shape(const Font& font, std::wstring_view text) {
    constexpr std::size_t mostLines = 1000;
    if (lines_.size() >= mostLines) lines_.clear();
    const auto [found, isNew] = lines_.try_emplace(std::wstring(font.look).append(1, L'\n').append(text));
    Line& line = found->second;
    if (!isNew) return line;

    PangoLayout* layout = pango_layout_new(context_.get());
    line.layout.reset(layout);
    PangoAttrList* attributes = pango_attr_list_new();
    pango_attr_list_insert(attributes, pango_attr_font_features_new("kern=0,liga=0,clig=0"));
    pango_layout_set_attributes(layout, attributes);
    pango_attr_list_unref(attributes);
    pango_layout_set_single_paragraph_mode(layout, TRUE);
    pango_layout_set_font_description(layout, font.pango.get());
    const std::string bytes = ToPlainUtf8(text);
    pango_layout_set_text(layout, bytes.data(), static_cast<int>(bytes.size()));
    PangoRectangle extent;
    pango_layout_get_extents(layout, nullptr, &extent);
    line.width = ToPixels(extent.width);
    return line;
}

int TextShaper::Width(const Font& font, std::wstring_view text) {
    if (text.empty()) return 0;
    if (const auto fixed = FixedCharacter(font)) return fixed->cx * static_cast<int>(text.size());
    return Shape(font, text).width;
}

std::vector<int> TextShaper::Reaches(const Font& font, std::wstring_view text) {
    std::vector<int> reaches(text.size());
    if (text.empty()) return reaches;
    if (const auto fixed = FixedCharacter(font)) {
        std::fill(reaches.begin(), reaches.end(), fixed->cx);
    } else {
        PangoLayout* layout = Shape(font, text).layout.get();
        const char* const start = pango_layout_get_text(layout);
        const char* last = start;
        std::size_t index = 0;
        PangoLayoutIter* place = pango_layout_get_iter(layout);
        do {
            const char* character = start + pango_layout_iter_get_index(place);
            index += static_cast<std::size_t>(g_utf8_pointer_to_offset(last, character));
            last = character;
            PangoRectangle extent;
            pango_layout_iter_get_char_extents(place, &extent);
            if (index < reaches.size()) reaches[index] = ToPixels(std::abs(extent.width));
        } while (pango_layout_iter_next_char(place));
        pango_layout_iter_free(place);
    }
    std::partial_sum(reaches.begin(), reaches.end(), reaches.begin());
    return reaches;
}

void TextShaper::Draw(cairo_t* cairo, const Font& font, std::wstring_view text) {
    cairo_move_to(cairo, 0, Ascent(font));
    pango_cairo_show_layout_line(cairo, pango_layout_get_line_readonly(Shape(font, text).layout.get(), 0));
}
