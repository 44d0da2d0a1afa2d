#pragma once

#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "platform/window/CairoCanvas.h"
#include "platform/window/Font.h"

// Lines of text over Pango. Each thread has its own, with its own map of fonts. Characters stand on whole
// pixels and without regard to their neighbours, so the width of a text is the sum of its characters' widths.
// For the files of this folder only.
class TextShaper {
public:
    static TextShaper& Current();

    TextShaper();
    TextShaper(const TextShaper&) = delete;
    TextShaper& operator=(const TextShaper&) = delete;

    int Ascent(const Font& font);
    int Height(const Font& font);
    int Width(const Font& font, std::wstring_view text);
    // How far each character reaches from the start.
    std::vector<int> Reaches(const Font& font, std::wstring_view text);

    // With the upper left corner at (0, 0) and the colour that is set.
    void Draw(cairo_t* cairo, const Font& font, std::wstring_view text);

private:
    struct Unref {
        void operator()(void* object) const;
    };
    struct Heights {
        int ascent = 0;
        int descent = 0;
    };
    struct Line {
        std::unique_ptr<struct _PangoLayout, Unref> layout;
        int width = 0;
    };

    const Heights& HeightsOf(const Font& font);
    const Line& Shape(const Font& font, std::wstring_view text);

    std::unique_ptr<struct _PangoContext, Unref> context_;
    // What was needed before is mostly needed again: a window is drawn with the texts that it had.
    std::unordered_map<std::wstring, Heights> heights_;
    std::unordered_map<std::wstring, Line> lines_;
};
