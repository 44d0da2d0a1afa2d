#include "ui/framework/controls/FloatBarControl.h"

#include <algorithm>

#include "dtm/runtime/Conversions.h"
#include "platform/window/ProgressBarMessages.h"
#include "platform/window/StaticMessages.h"
#include "ui/framework/GlobalUtilities.h"
#include "ui/framework/controls/BoldFont.h"

void CFdtFloatBarControl::Create() {
    constexpr int gap = 5;
    constexpr int markSize = 16;
    constexpr int endTextHeight = 32;
    const int width = kind_.labelWidth;
    const int height = kind_.labelHeight;
    const int left = gap + markSize;
    const auto placeAt = [](int x, int y, int cx, int cy) { return RECT{x, y, x + cx, y + cy}; };

    AddMark(0, 0);
    label_ = AddText(placeAt(left, 0, width, height), {}, SS_NOTIFY);
    valueText_ = vertical_ ? AddText(placeAt(left, height + gap, width, height), {})
                           : AddText(placeAt(left + width + gap, 0, width, height), {}, SS_RIGHT);
    boldFont_ = MakeBoldFont();
    SendMessageW(valueText_, WM_SETFONT, reinterpret_cast<WPARAM>(boldFont_.get()), TRUE);

    const RECT bar = vertical_ ? placeAt(left, 2 * (height + gap), height, width * 3 / 2)
                               : placeAt(left, height + gap, gap + 2 * width, height);
    control_ = CreateWindowExW(0, L"msctls_progress32", nullptr,
                               WS_CHILD | WS_VISIBLE | PBS_SMOOTH | (vertical_ ? PBS_VERTICAL : 0), bar.left,
                               bar.top, bar.right - bar.left, bar.bottom - bar.top, view_->GetWindowHandle(),
                               nullptr, nullptr, nullptr);
    AddWindow(control_);

    if (vertical_) {
        const int textLeft = bar.right + gap;
        const int line = MeasureText(L"(", GetStockObject(DEFAULT_GUI_FONT)).cy;
        minimumText_ = AddText(placeAt(textLeft, bar.bottom - line, width / 2, endTextHeight), {});
        maximumText_ = AddText(placeAt(textLeft, bar.top, width / 2, endTextHeight), {});
    } else {
        const int textTop = bar.bottom + gap;
        minimumText_ = AddText(placeAt(left, textTop, width / 2, endTextHeight), {});
        maximumText_ =
            AddText(placeAt(bar.right - width / 2, textTop, width / 2, endTextHeight), {}, SS_RIGHT);
    }
}

void CFdtFloatBarControl::ApplyValue(IXMLDOMNode* controlData) {
    const std::wstring unit = CGlobalUtilities::GetNodeValue(controlData, L"./@unit");
    const auto apply = [&](LPCWSTR query, std::wstring& text, HWND window) {
        const IXMLDOMNodePtr node = controlData->selectSingleNode(query);
        if (!node) return;
        text = node->Gettext().str();
        SetWindowTextW(window, (text + unit).c_str());
    };
    apply(L"./@value", value_, valueText_);
    apply(L"./@min", minimum_, minimumText_);
    apply(L"./@max", maximum_, maximumText_);
    if (const auto share = GetShare()) {
        SendMessageW(control_, PBM_SETPOS, static_cast<WPARAM>(std::clamp(*share, 0.0, 1.0) * 100), 0);
    }
}

std::optional<double> CFdtFloatBarControl::GetShare() const {
    try {
        const double minimum = CConversions::to_double(minimum_);
        const double maximum = CConversions::to_double(maximum_);
        const double value = CConversions::to_double(value_);
        if (value < minimum) return -1;
        if (value > maximum) return 2;
        return minimum == maximum ? 0 : (value - minimum) / (maximum - minimum);
    } catch (const std::exception&) {
        return std::nullopt;
    }
}

std::optional<std::wstring> CFdtFloatBarControl::Validate() {
    const auto share = GetShare();
    if (share && *share >= 0 && *share <= 1) return std::nullopt;
    ITextResource* const texts = controller_ ? controller_->GetTextResource() : nullptr;
    return texts ? texts->Translate(L"FdtFloatBarControl_Value_Out_Of_Range") : L"";
}
