#pragma once

#include <string>

#include "platform/atl/WindowImpl.h"

// A push button that looks like the default one while it has the focus. Return presses it when it is
// released, as long as it was pressed here too: the key that closes a question must not ask it again.
class CAtlButtonBase : public CWindowImpl<CAtlButtonBase> {
public:
    static constexpr CWndClassInfo classInfo{.superclass = L"BUTTON"};

    void SetCaption(const std::wstring& text);  // shown as it is, with each "&"

protected:
    BOOL ProcessWindowMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam, LRESULT& result,
                              DWORD map) override;

private:
    LRESULT OnFocus(UINT message, WPARAM, LPARAM, BOOL& handled);
    LRESULT OnKeyDown(UINT message, WPARAM key, LPARAM, BOOL& handled);
    LRESULT OnKeyUp(UINT message, WPARAM key, LPARAM, BOOL& handled);
    LRESULT OnGetDlgCode(UINT message, WPARAM, LPARAM asked, BOOL& handled);

    bool returnIsDown_ = false;
};
