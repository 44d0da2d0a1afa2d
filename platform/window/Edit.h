/*
 * Joins a text with its selection and undo state to a view that lays it out, scrolls it and draws
 * it, behind the messages of a window. The view reads the text by reference and keeps a line table
 * of its own. After a change of the text, the view must therefore be updated before it is asked
 * for positions or painted.
 */
#pragma once

#include "platform/window/EditText.h"
#include "platform/window/EditView.h"
#include "platform/window/FieldControl.h"
#include "platform/window/Timer.h"

// The class "EDIT": a field for text of one line or of several.
class Edit : public FieldControl {
public:
    explicit Edit(HWND window) : FieldControl(window), view_(window, text_) {}

    LRESULT OnMessage(UINT message, WPARAM wParam, LPARAM lParam) override;

protected:
    void Paint(HDC dc) override;

private:
    bool HasStyle(DWORD style) const { return Style() & style; }

    void SetText(LPCWSTR text);
    LRESULT TellSelection(DWORD* start, DWORD* end) const;
    void Select(int start, int end);
    bool SetTabStops(std::size_t count, const int* distance);
    void SetReadOnly(bool readOnly);
    LRESULT KeysItWants(const MSG* message) const;

    bool OnKey(WPARAM key);
    bool OnClipboardKey(WPARAM key);
    void OnCharacter(wchar_t character);
    void OnMouse(UINT message, WPARAM buttons, POINT point);
    void MoveCaret(std::size_t position, bool extend);

    void Insert(std::wstring text, bool typed);
    void Copy() const;
    void Paste();
    void TellChange(bool changed);  // by the user

    void OnFocus(bool gained);
    void BlinkCaret();
    void ShowMenuAtCaret();
    void ShowMenu(POINT screen);

    // Stands ahead of view_, which keeps a reference to it: members are built in this order and
    // destroyed in reverse, so the text outlives the view.
    EditText text_;
    EditView view_;
    bool modified_ = false;
    bool selecting_ = false;  // the mouse is held
    bool caretShown_ = false;
    LayerTimer caretTimer_;
};
