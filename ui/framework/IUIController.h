#pragma once

#include <string>

#include "ui/framework/IApplicationView.h"
#include "ui/framework/IPopup.h"
#include "ui/framework/ITextResource.h"

class CUIEventBase;
class IActionArea;
class ICustomFdtControlFactory;
class ICustomValidatorFactory;
class IIdentificationArea;
class INavigationArea;
class IStatusArea;
class IToolbarArea;

// The hub of a user interface, through which its areas, views, controls and edit model reach each other. Each
// control that a frame hosts has one.
class IUIController {
public:
    virtual ~IUIController() = default;

    // --- events ---

    // Hands the event to the edit model; true when that has handled it. Never throws: a failure of the model
    // stands in the event and in the status bar. Afterwards the sender and its view may have gone.
    virtual bool FireEvent(CUIEventBase& event) = 0;
    virtual void ForwardToModel(LONG viewId, DWORD helpContextId) = 0;  // a request for help
    // The state of a view has changed: its entry and the edit model hear of it. Selects nothing.
    virtual void ActivateNavigationEntry(LONG viewId) = 0;

    // While the controller is busy, the DTM's notifications wait and the frame cannot close the control. It
    // is during an event, a notification and the start; a page that shows a dialog on its own holds a
    // CBusyGuard.
    virtual bool IsBusy() = 0;

    // --- views and popups, which the controller owns ---

    virtual HWND GetHostWindow() = 0;  // the parent of every view; its own parent is the control's window
    // False when the id is taken; the new view has then ended.
    virtual bool RegisterView(LONG viewId, WindowPtr<IApplicationView> view) = 0;
    virtual IApplicationView* FindView(LONG viewId) = 0;  // null when there is none
    virtual void RemoveView(LONG viewId) = 0;
    virtual void RemoveAllViews() = 0;

    // Shows the view in the place of the present one, and gives it the focus if that one had it. The edit
    // model is asked for a view that is missing; without one the present view stays. Never throws: a page
    // that cannot be built is told in the status bar.
    virtual void ActivateView(LONG viewId) = 0;
    virtual LONG GetActiveViewId() = 0;                                        // -1: none
    virtual void SetViewState(LONG viewId, const std::wstring& viewData) = 0;  // the values of its controls
    virtual void RefreshAllViews() = 0;            // the user's rights have changed
    virtual void SetNotifyAllViews(bool all) = 0;  // else the active view alone hears the DTM's notifications

    virtual bool RegisterPopup(LONG popupId, WindowPtr<IPopup> popup) = 0;  // as RegisterView
    virtual IPopup* FindPopup(LONG popupId) = 0;

    // Builds the navigation tree and the views of a UILayoutDescription, where it has them.
    virtual void ApplyLayoutDescription(const std::wstring& layout) = 0;
    virtual ICustomFdtControlFactory* GetCustomControlFactory() = 0;  // may be null
    virtual void SetCustomControlFactory(ICustomFdtControlFactory* factory) = 0;
    virtual ICustomValidatorFactory* GetCustomValidatorFactory() = 0;  // may be null
    virtual void SetCustomValidatorFactory(ICustomValidatorFactory* factory) = 0;

    // --- the areas around the view; null before the control has a window ---

    virtual IIdentificationArea* GetIdentificationArea() = 0;
    virtual IActionArea* GetActionArea() = 0;
    virtual IStatusArea* GetStatusArea() = 0;
    virtual IToolbarArea* GetToolbarArea() = 0;
    virtual INavigationArea* GetNavigationArea() = 0;

    virtual void SetActionAreaHidden(bool hidden) = 0;
    virtual void SetToolbarHidden(bool hidden) = 0;
    virtual void SetNavigationHidden(bool hidden) = 0;  // only with an edit model
    virtual bool IsNavigationHidden() = 0;
    // How much of the width the navigation gets at first: a share, or pixels while that is 0. -1 is the half.
    virtual void SetNavigationRatio(double ratio) = 0;
    virtual void SetIntegerOption(int width) = 0;

    // --- rights and texts ---

    virtual bool IsEditAllowed() = 0;  // by the edit model; true without one
    virtual bool IsEditingEnabled() = 0;
    virtual void SetEditingEnabled(bool enabled) = 0;  // the DTM has locked the data set for this control
    virtual std::wstring GetUserLevel() = 0;           // as the DTM names it; "observer" edits nothing
    virtual void SetUserLevel(const std::wstring& level) = 0;
    virtual bool IsPrivateDialogEnabled() = 0;
    virtual void SetPrivateDialogEnabled(bool enabled) = 0;

    virtual std::wstring GetProgId() = 0;
    virtual void SetProgId(const std::wstring& progId) = 0;
    virtual ITextResource* GetTextResource() = 0;  // null before the control is initialised
    virtual void SetTextResource(ITextResource* texts) = 0;

private:
    friend class CBusyGuard;

    virtual void EnterBusy() = 0;
    // When the last guard goes, what waits is delivered. Never throws.
    virtual void LeaveBusy() = 0;
};

// Keeps the controller busy, and its control alive even when the frame drops it meanwhile.
class CBusyGuard {
public:
    explicit CBusyGuard(IUIController& controller) : controller_(controller) { controller_.EnterBusy(); }
    ~CBusyGuard() { controller_.LeaveBusy(); }
    CBusyGuard(const CBusyGuard&) = delete;
    CBusyGuard& operator=(const CBusyGuard&) = delete;

private:
    IUIController& controller_;
};
