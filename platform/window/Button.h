/*
 * Declares a control that keeps only its press, its check mark and its image; type, text and focus
 * are asked for when needed, so a change of style takes effect without any copy to update.
 */
#pragma once

#include "platform/window/Control.h"
#include "platform/window/ControlImage.h"

// The class "BUTTON": push buttons, check boxes and group boxes.
class Button : public Control {
public:
    using Control::Control;

    LRESULT OnMessage(UINT message, WPARAM wParam, LPARAM lParam) override;

protected:
    void Paint(HDC dc) override;

private:
    // What holds it down.
    enum class Press { None, Mouse, MouseOutside, Space };

    DWORD Type() const;
    bool IsPushButton() const;
    bool IsPressedByReturn() const;
    void RepaintForFocus() const;
    LRESULT KeysItWants() const;
    void SetStyle(WORD style, bool redraw);
    void SetPress(Press press);
    void StartMousePress();
    void FollowMouse(WPARAM buttons, POINT point);
    void EndMousePress(POINT point);
    void Click();

    void PaintPushButton(HDC dc, const ControlState& state) const;
    void PaintFace(HDC dc, const RECT& rect, const ControlState& state) const;
    void PaintCheckBox(HDC dc, const ControlState& state) const;
    void PaintGroupBox(HDC dc) const;

    // Change it through SetPress, which repaints; both mouse values mean that the press began with
    // the capture.
    Press press_ = Press::None;
    bool checked_ = false;
    ControlImage image_;
};
