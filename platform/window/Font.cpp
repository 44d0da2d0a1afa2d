#include "platform/window/Font.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <pango/pango-font.h>

#include "platform/system/Text.h"

namespace {

// Fontconfig finds the fonts that the machine has. For the rest, and for the system's own faces, one font
// stands in whose letters are as wide as theirs.
std::string FamilyFor(const std::wstring& face) {
    constexpr const char* usual = "DejaVu Sans Condensed";
    for (const LPCWSTR own :
         {L"", L"System", L"Tahoma", L"MS Sans Serif", L"MS Shell Dlg", L"MS Shell Dlg 2"}) {
        if (_wcsicmp(face.c_str(), own) == 0) return usual;
    }
    return ToUtf8(face) + "," + usual;
}

}  // namespace

Font MakeFont(const LOGFONTW& description) {
    constexpr double lineForSize = 1.164;
    constexpr int largest = 1000;
    constexpr int usual = 11;
    Font font{.description = description, .isSystemFont = false, .look = {}, .size = usual, .pango = nullptr};
    if (description.lfHeight < 0) font.size = std::abs(std::max(description.lfHeight, -largest));
    if (description.lfHeight > 0) {
        font.size = static_cast<int>(std::lround(std::min(description.lfHeight, largest) / lineForSize));
    }
    PangoFontDescription* pango = pango_font_description_new();
    font.pango = {pango, [](PangoFontDescription* ended) { pango_font_description_free(ended); }};
    pango_font_description_set_family(pango, FamilyFor(description.lfFaceName).c_str());
    pango_font_description_set_absolute_size(pango, std::max(font.size, 1) * PANGO_SCALE);
    pango_font_description_set_weight(pango,
                                      description.lfWeight > 500 ? PANGO_WEIGHT_BOLD : PANGO_WEIGHT_NORMAL);
    if (description.lfItalic) pango_font_description_set_style(pango, PANGO_STYLE_ITALIC);
    font.look = FromUtf8(
        std::unique_ptr<char, decltype(&g_free)>(pango_font_description_to_string(pango), &g_free).get());
    return font;
}

Font SystemFont() {
    LOGFONTW description;
    description.lfHeight = 16;
    description.lfFaceName = L"System";
    Font font = MakeFont(description);
    font.isSystemFont = true;
    return font;
}

Font GuiFont() {
    LOGFONTW description;
    description.lfHeight = -11;  // 8 points
    description.lfFaceName = L"MS Shell Dlg";
    return MakeFont(description);
}
