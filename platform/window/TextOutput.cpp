#include "platform/window/TextOutput.h"

#include <algorithm>
#include <numbers>

#include "platform/window/TextShaper.h"

namespace {

// A caller's text and length; nothing for a null text.
std::wstring_view ViewOf(LPCWSTR text, int length) {
    return text && length > 0 ? std::wstring_view(text, static_cast<std::size_t>(length))
                              : std::wstring_view();
}

void FillLine(cairo_t* cairo, int y, int width) {
    cairo_rectangle(cairo, 0, y, width, 1);
    cairo_fill(cairo);
}

}  // namespace

void DrawLine(DeviceContext& context, int x, int y, std::wstring_view text) {
    const CairoContext cairo = text.empty() ? nullptr : context.Cairo();
    if (!cairo) return;
    TextShaper& shaper = TextShaper::Current();
    const Font& font = context.Current<Font>();
    cairo_translate(cairo.get(), x, y);
    if (const LONG tenths = font.description.lfEscapement; tenths != 0) {
        cairo_rotate(cairo.get(), -tenths * std::numbers::pi / 1800);
    }
    const int width = shaper.Width(font, text);
    if (context.state.backMode == OPAQUE) {
        SetColor(cairo.get(), context.state.backColor);
        cairo_rectangle(cairo.get(), 0, 0, width, shaper.Height(font));
        cairo_fill(cairo.get());
    }
    SetColor(cairo.get(), context.state.textColor);
    shaper.Draw(cairo.get(), font, text);
    const int ascent = shaper.Ascent(font);
    if (font.description.lfUnderline) FillLine(cairo.get(), ascent + 1, width);
    if (font.description.lfStrikeOut) FillLine(cairo.get(), ascent * 2 / 3, width);
}

BOOL GetTextMetricsW(HDC dc, TEXTMETRICW* metrics) {
    const auto context = FindContext(dc);
    if (!context) return FALSE;
    constexpr std::wstring_view letters = L"ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz";
    TextShaper& shaper = TextShaper::Current();
    const Font& font = context->Current<Font>();
    metrics->tmHeight = shaper.Height(font);
    metrics->tmAscent = std::min(shaper.Ascent(font), metrics->tmHeight);
    metrics->tmDescent = metrics->tmHeight - metrics->tmAscent;
    metrics->tmAveCharWidth = (shaper.Width(font, letters) / 26 + 1) / 2;
    metrics->tmMaxCharWidth = shaper.Width(font, L"W");
    return TRUE;
}

BOOL GetTextExtentPoint32W(HDC dc, LPCWSTR text, int length, SIZE* size) {
    return GetTextExtentExPointW(dc, text, length, 0, nullptr, nullptr, size);
}

BOOL GetTextExtentExPointW(HDC dc, LPCWSTR text, int length, int width, int* fitting, int* reaches,
                           SIZE* size) {
    const auto context = FindContext(dc);
    if (!context) return FALSE;
    TextShaper& shaper = TextShaper::Current();
    const Font& font = context->Current<Font>();
    const std::wstring_view view = ViewOf(text, length);
    if (size) *size = {shaper.Width(font, view), shaper.Height(font)};
    if (!fitting && !reaches) return TRUE;
    const std::vector<int> all = shaper.Reaches(font, view);
    if (reaches) std::copy(all.begin(), all.end(), reaches);
    if (fitting) *fitting = static_cast<int>(std::upper_bound(all.begin(), all.end(), width) - all.begin());
    return TRUE;
}

BOOL TextOutW(HDC dc, int x, int y, LPCWSTR text, int length) {
    const auto context = FindContext(dc);
    if (!context) return FALSE;
    DrawLine(*context, x, y, ViewOf(text, length));
    return TRUE;
}
