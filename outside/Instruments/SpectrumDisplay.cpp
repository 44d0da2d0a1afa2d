#include "outside/Instruments/SpectrumDisplay.h"

#include <algorithm>

#include "outside/Instruments/Drawing.h"

HRESULT CSpectrumDisplay::SetBarCount(LONG count) {
    constexpr LONG mostBars = 1000;
    if (count < 0 || count > mostBars) return E_INVALIDARG;
    bars_.resize(static_cast<std::size_t>(count), minimum_);
    Invalidate();
    return S_OK;
}

HRESULT CSpectrumDisplay::Load(IStream* stream) {
    const HRESULT result = CInstrument::Load(stream);
    return FAILED(result) ? result : SetBarCount(storedCount_);
}

HRESULT CSpectrumDisplay::GetBarValue(LONG bar, double* value) {
    if (bar < 0 || bar >= std::ssize(bars_)) return E_INVALIDARG;
    return Get(bars_[static_cast<std::size_t>(bar)], value);
}

HRESULT CSpectrumDisplay::SetBarValue(LONG bar, double value) {
    if (bar < 0 || bar >= std::ssize(bars_)) return E_INVALIDARG;
    return Set(bars_[static_cast<std::size_t>(bar)], value);
}

std::vector<CSpectrumDisplay::Method> CSpectrumDisplay::Methods() {
    return {{L"SetBarValue", {VT_I4, VT_R8}, [this](Arguments& arguments, _variant_t&) {
                 return SetBarValue(arguments[0].lVal, arguments[1].dblVal);
             }}};
}

HRESULT CSpectrumDisplay::Refresh() {
    Invalidate();
    UpdateWindow();
    return S_OK;
}

// The bars stand in the middle, before lines at round values.
void CSpectrumDisplay::Paint(HDC dc, const RECT& area) const {
    Fill(dc, area, backColor_);
    const Scale scale{minimum_, maximum_};
    const COLORREF line = Mix(RGB(128, 128, 128), backColor_, 30);
    for (const double tick : scale.Ticks(6)) {
        const int y = area.bottom - 1 - scale.ToPixels(tick, area.bottom - 1);
        Fill(dc, {0, y, area.right, y + 1}, line);
    }
    const int width = std::clamp<int>(width_, 1, area.right);
    const int pitch = width + std::clamp<int>(spacing_, 0, area.right);
    int left = std::max((area.right - static_cast<int>(bars_.size()) * pitch + pitch - width) / 2, 0);
    for (const double value : bars_) {
        Fill(dc, {left, area.bottom - scale.ToPixels(value, area.bottom), left + width, area.bottom},
             barColor_);
        left += pitch;
    }
}
