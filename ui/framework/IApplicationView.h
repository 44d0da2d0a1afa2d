#pragma once

#include <memory>
#include <string>

#include "platform/window/Window.h"
#include "ui/framework/ILayoutManager.h"
#include "ui/framework/WindowPtr.h"

class IUIController;

// The state of a view, which its navigation entry shows: that of its worst control.
namespace ViewState {
enum : LONG { Normal, NotAvailable, Refreshing, Modified, Error };
}

inline constexpr LONG CONSISTENCY_VIEW_ID = 99999;
inline constexpr LONG METHOD_VIEW_ID = 999999;  // the page of a running device method

// A page of a user interface. The controller owns it and shows one at a time.
//
// A view ends when the controller removes it, also in the middle of an event that came from it.
class IApplicationView {
public:
    virtual LONG GetViewId() = 0;
    virtual HWND GetWindowHandle() = 0;
    virtual void SetController(IUIController* controller) = 0;

    virtual bool IsActive() = 0;
    virtual void OnActivate() = 0;  // nothing when it is active
    virtual void OnDeactivate() = 0;
    // What the DTM tells, in the active view only unless the controller is told otherwise.
    virtual void OnUpdateUI(LONG kind, const std::wstring& payload) = 0;

    // The request for the values of the view's controls, and the DTM's answer. Each control takes the
    // ControlData of its tag; one without stays as it is, as all do when the text is no XML.
    virtual std::wstring GetControlList() = 0;
    virtual void UpdateFromControlData(const std::wstring& document) = 0;
    // The user's rights may have changed.
    virtual void RefreshControls() = 0;

    // A control's state has changed.
    virtual void UpdateViewState(ULONG controlId) = 0;
    virtual LONG GetViewState() = 0;  // a ViewState

    // For a window in the view. Adding replaces the text; long ones are wrapped.
    virtual void AddToolTip(HWND window, const std::wstring& text) = 0;
    virtual void RemoveToolTip(HWND window) = 0;

    virtual bool GetScrollOffset(POINT* offset) = 0;  // false for a view that does not scroll
    virtual void SetScrollOffset(POINT offset) = 0;

    // Gives controls with a dialog of their own the host window, since the view's window is about to go.
    virtual void PropagateHostWindow() = 0;
    // Destroys the window, and the object with the last of its messages. For WindowPtr only.
    virtual void End() = 0;

protected:
    virtual ~IApplicationView() = default;
};

// The view as its layout manager sees it.
class IApplicationViewLayout {
public:
    virtual ILayoutManager* GetLayoutManager() = 0;  // may be null
    virtual void SetLayoutManager(std::unique_ptr<ILayoutManager> manager) = 0;
    // Of the whole content. Scrolls back to its beginning.
    virtual void SetScrollSize(SIZE size) = 0;

protected:
    virtual ~IApplicationViewLayout() = default;
};
