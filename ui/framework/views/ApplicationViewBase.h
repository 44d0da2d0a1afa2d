#pragma once

#include <map>
#include <memory>

#include "platform/atl/ScrollImpl.h"
#include "ui/framework/IFdtControl.h"
#include "ui/framework/ToolTips.h"
#include "ui/framework/views/ViewDialog.h"

// The base of pages: a dialog that scrolls, shows tool tips and holds controls of the framework. A page of a
// user interface brings its dialog and its handlers:
//
//     class CEepromPage : public CApplicationViewBase {
//     public:
//         CEepromPage() : CApplicationViewBase(211) {}
//         void OnActivate() override;    // calls the base, and starts its timers
//         void OnDeactivate() override;  // the other way round
//         void OnUpdateUI(LONG kind, const std::wstring& payload) override;
//     private:
//         BOOL ProcessWindowMessage(...) override;  // ends with that of the base
//         void OnInitDialog(LPARAM) override;
//     };
//
// and its edit model makes it when the controller asks for the view:
//
//     auto page = MakeWindowPtr<CEepromPage>();
//     page->SetController(controller);
//     page->SetViewId(viewId);
//     if (page->CreateView(controller->GetHostWindow())) controller->RegisterView(viewId, std::move(page));
//
// Other makers' controls in the dialog are reached with CAxWindow(GetDlgItem(id)).QueryControl(&control).
class CApplicationViewBase : public CViewDialog, public IApplicationViewLayout, private CScrollImpl {
public:
    void AddControl(std::unique_ptr<IFdtControl> control);  // ends one whose id another control has

    void OnActivate() override;
    void OnDeactivate() override;
    void OnUpdateUI(LONG, const std::wstring&) override {}

    std::wstring GetControlList() override;
    void UpdateFromControlData(const std::wstring& document) override;
    void RefreshControls() override;
    void UpdateViewState(ULONG controlId) override;
    LONG GetViewState() override { return viewState_; }

    void AddToolTip(HWND window, const std::wstring& text) override { toolTips_.Add(window, text); }
    void RemoveToolTip(HWND window) override { toolTips_.Remove(window); }

    bool GetScrollOffset(POINT* offset) override;
    void SetScrollOffset(POINT offset) override;
    void PropagateHostWindow() override;
    void End() override;

    ILayoutManager* GetLayoutManager() override { return layoutManager_.get(); }
    void SetLayoutManager(std::unique_ptr<ILayoutManager> manager) override;
    void SetScrollSize(SIZE size) override;

protected:
    explicit CApplicationViewBase(int dialogId);
    ~CApplicationViewBase() override;

    BOOL ProcessWindowMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam, LRESULT& result,
                              DWORD map) override;
    // The dialog has its controls. The parameter is that of CreateView.
    virtual void OnInitDialog(LPARAM) {}

    // For OnInitDialog: where there is less room than the dialog has now, the page scrolls.
    void KeepRoomForDialog();
    void SetCaption(int id, const wchar_t* key);  // the text of that key, on a control of the dialog

private:
    LRESULT OnInitDialogMessage(UINT message, WPARAM, LPARAM parameter, BOOL& handled);
    LRESULT OnScrollIntoView(UINT message, WPARAM child, LPARAM, BOOL& handled);

    std::unique_ptr<ILayoutManager> layoutManager_;
    std::map<ULONG, std::unique_ptr<IFdtControl>> controls_;
    CToolTips toolTips_;
    LONG viewState_ = ViewState::Normal;
};
