#pragma once

#include <functional>
#include <string>

#include "interfaces/FdtDtm.h"
#include "platform/atl/AxWindow.h"
#include "platform/atl/WindowImpl.h"

// The window in which a host shows a page: a control that another module brings. It ends with this object, so
// never in the middle of the control's own calls.
class PageWindow : public CWindowImpl<PageWindow> {
public:
    static constexpr CWndClassInfo classInfo{.name = L"FramePage"};

    // `close` is called when a person closes the window, which stays as it is.
    explicit PageWindow(std::function<void()> close) : close_(std::move(close)) {}
    ~PageWindow() override;

    // The control, in a window that is not shown yet. Raises a _com_error.
    IDtmActiveXControlPtr CreateControl(const std::wstring& progId, const std::wstring& title);

    BOOL ProcessWindowMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam, LRESULT& result,
                              DWORD map) override;

private:
    LRESULT OnSize(UINT, WPARAM, LPARAM, BOOL&);
    LRESULT OnSetFocus(UINT, WPARAM, LPARAM, BOOL&);
    LRESULT OnSmallestSize(UINT, WPARAM, LPARAM lParam, BOOL&);
    LRESULT OnClose(UINT, WPARAM, LPARAM, BOOL&);

    std::function<void()> close_;
    bool isClosing_ = false;
    CAxWindow page_;
};
