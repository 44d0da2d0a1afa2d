#include "ui/framework/controls/LEDIndicator.h"

#include <algorithm>

#include "platform/com/ComError.h"

CLEDIndicator::CLEDIndicator(HWND parent, ULONG bit) : bit_(bit) {
    try {
        host_.Create(parent, {0, 0, size, size}, nullptr, WS_CHILD | WS_VISIBLE | WS_CLIPSIBLINGS);
        _com_util_CheckError(host_.CreateControl(ledRoundProgId));
        _com_util_CheckError(host_.QueryControl(&lamp_));
        _com_util_CheckError(lamp_->SetGlossy(VARIANT_TRUE));
    } catch (...) {
        host_.DestroyWindow();
        throw;
    }
    label_.Create(parent, {}, nullptr, WS_CHILD | WS_VISIBLE | WS_CLIPSIBLINGS | SS_NOTIFY | SS_NOPREFIX);
    label_.SendMessage(WM_SETFONT, reinterpret_cast<WPARAM>(GetStockObject(DEFAULT_GUI_FONT)));
}

CLEDIndicator::~CLEDIndicator() {
    label_.DestroyWindow();
    host_.DestroyWindow();
}

void CLEDIndicator::SetLabel(const std::wstring& text, SIZE textSize) {
    labelWidth_ = textSize.cx;
    labelHeight_ = std::min<int>(textSize.cy, size);
    label_.SetWindowPos(nullptr, 0, 0, labelWidth_, labelHeight_, SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE);
    label_.SetWindowText(text.c_str());
}

void CLEDIndicator::SetStatus(const std::wstring& status) {
    constexpr OLE_COLOR green = RGB(0, 255, 0);
    static constexpr struct {
        std::wstring_view status;
        OLE_COLOR color;
    } colors[] = {
        {L"warning", RGB(255, 255, 0)},
        {L"out_of_specification", RGB(255, 255, 0)},
        {L"error", RGB(255, 0, 0)},
        {L"failure", RGB(255, 0, 0)},
        {L"maintenance_required", RGB(0, 0, 255)},
        {L"function_check", RGB(255, 128, 0)},
    };
    const auto* found = std::ranges::find(colors, status, [](const auto& color) { return color.status; });
    _com_util_CheckError(lamp_->SetOnColor(found == std::end(colors) ? green : found->color));
}

void CLEDIndicator::SetOn(bool on) {
    _com_util_CheckError(lamp_->SetOn(ToVariantBool(on)));
}

// The label's line runs through the middle of the lamp.
void CLEDIndicator::MoveTo(int x, int y) {
    host_.MoveWindow(x, y, size, size);
    label_.MoveWindow(x + labelOffset, y + (size - labelHeight_) / 2, labelWidth_, labelHeight_);
}

void CLEDIndicator::Enable(bool enable) {
    host_.EnableWindow(enable);
    label_.EnableWindow(enable);
}
