#pragma once

#include "interfaces/Instruments.h"
#include "platform/atl/AxWindow.h"
#include "platform/atl/Static.h"

// A lamp with its label, for one bit.
class CLEDIndicator {
public:
    static constexpr int size = 20;
    static constexpr int labelOffset = 25;

    CLEDIndicator(HWND parent, ULONG bit);  // throws when there is no lamp to be had
    ~CLEDIndicator();
    CLEDIndicator(const CLEDIndicator&) = delete;
    CLEDIndicator& operator=(const CLEDIndicator&) = delete;

    ULONG GetBit() const { return bit_; }
    int GetWidth() const { return labelOffset + labelWidth_; }
    HWND GetLamp() const { return host_.GetControlWindow(); }
    HWND GetLabel() const { return label_; }

    void SetLabel(const std::wstring& text, SIZE textSize);
    void SetStatus(const std::wstring& status);  // its colour
    void SetOn(bool on);
    void MoveTo(int x, int y);
    void Enable(bool enable);

private:
    const ULONG bit_;
    CAxWindow host_;
    CStatic label_;
    ILedRoundPtr lamp_;
    int labelWidth_ = 60;
    int labelHeight_ = size;
};
