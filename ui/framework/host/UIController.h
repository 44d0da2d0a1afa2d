#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>

#include "platform/com/ComPtr.h"
#include "ui/framework/IUIController.h"

class IUIEditModel;
struct CFrameWindows;

// The control that a controller belongs to.
class IControllerOwner {
public:
    virtual IUnknown* GetControl() = 0;  // held while the controller is busy
    virtual void OnIdle() = 0;           // it is not any more; never throws

protected:
    ~IControllerOwner() = default;
};

class CUIController final : public IUIController {
public:
    explicit CUIController(IControllerOwner& owner) : owner_(owner) {}

    void SetFrameWindows(CFrameWindows* windows) { windows_ = windows; }  // once they are there
    void SetEditModel(IUIEditModel* model) { editModel_ = model; }        // null: there is none any more
    // What the DTM tells, to the areas, the edit model, the views and the popups. False when the edit model
    // has failed, which the user is told.
    bool OnDtmNotification(LONG kind, const std::wstring& payload);
    // Tells the user why something went wrong, until the next event or view.
    void ShowFailure(const std::wstring& reason);
    // Does the work while the controller is busy. What it throws is shown that way, and the answer false.
    bool Try(const std::function<void()>& work);
    int GetNavigationWidth(int width) const;  // of this width; -1 is the half
    // Ends views and popups, and forgets the edit model. The control's window is about to go.
    void CloseAll();

    // IUIController
    bool FireEvent(CUIEventBase& event) override;
    void ForwardToModel(LONG viewId, DWORD helpContextId) override;
    void ActivateNavigationEntry(LONG viewId) override;
    bool IsBusy() override { return depth_ > 0; }

    HWND GetHostWindow() override;
    bool RegisterView(LONG viewId, WindowPtr<IApplicationView> view) override;
    IApplicationView* FindView(LONG viewId) override;
    void RemoveView(LONG viewId) override;
    void RemoveAllViews() override;
    void ActivateView(LONG viewId) override;
    LONG GetActiveViewId() override { return activeViewId_; }
    void SetViewState(LONG viewId, const std::wstring& viewData) override;
    void RefreshAllViews() override;
    void SetNotifyAllViews(bool all) override { notifyAllViews_ = all; }
    bool RegisterPopup(LONG popupId, WindowPtr<IPopup> popup) override;
    IPopup* FindPopup(LONG popupId) override;

    void ApplyLayoutDescription(const std::wstring& layout) override;
    ICustomFdtControlFactory* GetCustomControlFactory() override { return controlFactory_; }
    void SetCustomControlFactory(ICustomFdtControlFactory* factory) override { controlFactory_ = factory; }
    ICustomValidatorFactory* GetCustomValidatorFactory() override { return validatorFactory_; }
    void SetCustomValidatorFactory(ICustomValidatorFactory* factory) override { validatorFactory_ = factory; }

    IIdentificationArea* GetIdentificationArea() override;
    IActionArea* GetActionArea() override;
    IStatusArea* GetStatusArea() override;
    IToolbarArea* GetToolbarArea() override;
    INavigationArea* GetNavigationArea() override;
    void SetActionAreaHidden(bool hidden) override;
    void SetToolbarHidden(bool hidden) override;
    void SetNavigationHidden(bool hidden) override;
    bool IsNavigationHidden() override;
    void SetNavigationRatio(double ratio) override { navigationRatio_ = ratio; }
    void SetIntegerOption(int width) override { navigationWidth_ = width; }

    bool IsEditAllowed() override;
    bool IsEditingEnabled() override { return editingEnabled_; }
    void SetEditingEnabled(bool enabled) override { editingEnabled_ = enabled; }
    std::wstring GetUserLevel() override { return userLevel_; }
    void SetUserLevel(const std::wstring& level) override;
    bool IsPrivateDialogEnabled() override { return privateDialogEnabled_; }
    void SetPrivateDialogEnabled(bool enabled) override { privateDialogEnabled_ = enabled; }
    std::wstring GetProgId() override { return progId_; }
    void SetProgId(const std::wstring& progId) override { progId_ = progId; }
    ITextResource* GetTextResource() override { return texts_; }
    void SetTextResource(ITextResource* texts) override { texts_ = texts; }

private:
    void EnterBusy() override;
    void LeaveBusy() override;

    bool Dispatch(CUIEventBase& event);
    void TakeBackFailure();
    void LeaveShownView(HWND next);
    void RequestArrange();

    IControllerOwner& owner_;
    IUnknownPtr control_;  // while busy
    int depth_ = 0;        // of the guards

    CFrameWindows* windows_ = nullptr;
    IUIEditModel* editModel_ = nullptr;
    ITextResource* texts_ = nullptr;
    ICustomFdtControlFactory* controlFactory_ = nullptr;
    ICustomValidatorFactory* validatorFactory_ = nullptr;

    std::map<LONG, WindowPtr<IApplicationView>> views_;
    std::map<LONG, WindowPtr<IPopup>> popups_;
    LONG activeViewId_ = -1;
    std::optional<HWND> focusAfterView_;  // where it went from a view that was removed
    bool notifyAllViews_ = false;
    std::wstring failure_;  // as it stands in the status bar

    double navigationRatio_ = 0;
    int navigationWidth_ = -1;

    bool editingEnabled_ = false;
    bool privateDialogEnabled_ = false;
    std::wstring userLevel_;
    std::wstring progId_;
};
