/*
 * Implements the controller interface with plain members that a test sets and reads. An event
 * enters through FireEvent, which passes the controller to it as the callback; the private handler
 * for that kind of event then turns it into one line of text for events and runs onEvent. Views
 * and popups are owned in maps by id, while areas and factories are bare pointers that are handed
 * back and not deleted here. Setters with an empty body drop their argument.
 */
#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "ui/framework/IUIController.h"
#include "ui/framework/UIEvents.h"

// A controller without edit model, areas and views, for tests of single controls, areas and views: it notes
// the events that it gets and answers them as the test wants. Texts are their own keys and numbers.
class TestController : public IUIController, public ITextResource, private IUIEventCallback {
public:
    // Each event as "text 12=5.0", with the control's tag; "(invalid)" behind a value that is not valid.
    std::vector<std::wstring> events;
    // NoteValue sets it as the error of value events only; a refused value is still noted in
    // events.
    std::wstring refusal;           // of values; empty: they are taken
    std::function<void()> onEvent;  // in the middle of each event and activation

    bool editAllowed = true;
    std::wstring activated;  // the views, as "3 5 "
    LONG activeViewId = -1;  // stays, whatever is activated
    std::wstring refreshed;  // the views whose state has changed
    HWND hostWindow = nullptr;
    IActionArea* actionArea = nullptr;
    IIdentificationArea* identificationArea = nullptr;
    INavigationArea* navigationArea = nullptr;
    IStatusArea* statusArea = nullptr;
    IToolbarArea* toolbarArea = nullptr;

    // The callback base is private, so only a member can pass *this as one; code outside cannot
    // reach the handlers directly.
    bool FireEvent(CUIEventBase& event) override { return event.Accept(*this); }
    bool IsBusy() override { return busy_ > 0; }
    void ForwardToModel(LONG viewId, DWORD helpContextId) override {
        events.push_back(L"help " + std::to_wstring(viewId) + L" " + std::to_wstring(helpContextId));
    }
    // Adds to refreshed and not to activated, so a test can tell this call from ActivateView.
    void ActivateNavigationEntry(LONG viewId) override { refreshed += std::to_wstring(viewId) + L" "; }

    HWND GetHostWindow() override { return hostWindow; }
    // emplace does not overwrite: a second view with a known id is not kept, and the result is
    // false.
    bool RegisterView(LONG viewId, WindowPtr<IApplicationView> view) override {
        return views_.emplace(viewId, std::move(view)).second;
    }
    IApplicationView* FindView(LONG viewId) override {
        const auto found = views_.find(viewId);
        return found == views_.end() ? nullptr : found->second.get();
    }
    // extract takes the entry out of the map before the view is destroyed, so a view that calls
    // back while it ends finds the map whole and itself gone.
    void RemoveView(LONG viewId) override { views_.extract(viewId); }
    // Same order for all of them: the map is already empty when the old views are destroyed.
    void RemoveAllViews() override { std::exchange(views_, {}); }
    void ActivateView(LONG viewId) override {
        // Noted before onEvent runs, so the callback finds this id in activated.
        activated += std::to_wstring(viewId) + L" ";
        if (onEvent) onEvent();
    }
    LONG GetActiveViewId() override { return activeViewId; }
    void SetViewState(LONG viewId, const std::wstring& viewData) override {
        if (IApplicationView* const view = FindView(viewId)) view->UpdateFromControlData(viewData);
    }
    void RefreshAllViews() override {}
    void SetNotifyAllViews(bool) override {}
    bool RegisterPopup(LONG popupId, WindowPtr<IPopup> popup) override {
        return popups_.emplace(popupId, std::move(popup)).second;
    }
    IPopup* FindPopup(LONG popupId) override {
        const auto found = popups_.find(popupId);
        return found == popups_.end() ? nullptr : found->second.get();
    }
    void ApplyLayoutDescription(const std::wstring&) override {}
    ICustomFdtControlFactory* GetCustomControlFactory() override { return controlFactory_; }
    void SetCustomControlFactory(ICustomFdtControlFactory* factory) override { controlFactory_ = factory; }
    ICustomValidatorFactory* GetCustomValidatorFactory() override { return validatorFactory_; }
    void SetCustomValidatorFactory(ICustomValidatorFactory* factory) override { validatorFactory_ = factory; }

    IIdentificationArea* GetIdentificationArea() override { return identificationArea; }
    IActionArea* GetActionArea() override { return actionArea; }
    IStatusArea* GetStatusArea() override { return statusArea; }
    IToolbarArea* GetToolbarArea() override { return toolbarArea; }
    INavigationArea* GetNavigationArea() override { return navigationArea; }
    void SetActionAreaHidden(bool) override {}
    void SetToolbarHidden(bool) override {}
    void SetNavigationHidden(bool hidden) override { navigationHidden_ = hidden; }
    bool IsNavigationHidden() override { return navigationHidden_; }
    void SetNavigationRatio(double) override {}
    void SetIntegerOption(int) override {}

    bool IsEditAllowed() override { return editAllowed; }
    bool IsEditingEnabled() override { return editAllowed; }
    // One flag serves both queries, so this also changes what IsEditAllowed answers.
    void SetEditingEnabled(bool enabled) override { editAllowed = enabled; }
    std::wstring GetUserLevel() override { return userLevel_; }
    void SetUserLevel(const std::wstring& level) override { userLevel_ = level; }
    bool IsPrivateDialogEnabled() override { return true; }
    void SetPrivateDialogEnabled(bool) override {}
    std::wstring GetProgId() override { return L"Test.UICtrl"; }
    void SetProgId(const std::wstring&) override {}
    ITextResource* GetTextResource() override { return this; }
    void SetTextResource(ITextResource*) override {}

    std::wstring Translate(const std::wstring& key) override { return key; }
    std::wstring GetText(LONG id) override { return L"Text " + std::to_wstring(id); }

private:
    // Counted, so calls may nest: after two EnterBusy and one LeaveBusy, busy_ is 1 and IsBusy is
    // still true.
    void EnterBusy() override { ++busy_; }
    void LeaveBusy() override { --busy_; }

    // The event is stored before onEvent runs, so the callback sees it as the last entry. The
    // result is true even for a refused value.
    bool Note(const std::wstring& event) {
        events.push_back(event);
        if (onEvent) onEvent();
        return true;
    }
    bool NoteValue(CValueEvent& event, const wchar_t* kind, const std::wstring& value, bool valid = true) {
        if (!refusal.empty()) event.SetError(refusal);
        // The parentheses build a string first, as kind + L" " would add two pointers. Kind
        // "bits", tag "7" and value "3", not valid, give "bits 7=3 (invalid)".
        return Note(kind + (L" " + event.tag) + L"=" + value + (valid ? L"" : L" (invalid)"));
    }
    bool OnAction(CActionEvent& event) override {
        return Note(L"action " + std::to_wstring(event.actionId) + L" " + event.tag + L" status " +
                    std::to_wstring(event.status));
    }
    bool OnViewActivated(CViewActivatedEvent& event) override {
        return Note(L"view activated " + std::to_wstring(event.viewId));
    }
    bool OnViewRequest(CViewRequestEvent& event) override {
        return Note(L"view request " + std::to_wstring(event.viewId));
    }
    bool OnBitEnumSet(CBitEnumSetEvent& event) override {
        return NoteValue(event, L"bits", std::to_wstring(event.value), event.valid);
    }
    bool OnComboBoxSet(CComboBoxSetEvent& event) override {
        // An empty choice is noted as "none" without asking it for a tag. No validity is passed
        // on, so "(invalid)" is not added here.
        return NoteValue(event, L"choice", event.choice.IsEmpty() ? L"none" : event.choice.GetTag());
    }
    bool OnTextDataSet(CTextDataSetEvent& event) override {
        return NoteValue(event, L"text", event.text, event.valid);
    }
    bool OnGenericSet(CGenericSetEvent& event) override {
        return NoteValue(event, L"generic", event.text, event.valid);
    }
    bool OnOptionSet(COptionSetEvent& event) override {
        return NoteValue(event, L"option", event.choice.GetTag());
    }

    int busy_ = 0;
    bool navigationHidden_ = false;
    std::wstring userLevel_;
    ICustomFdtControlFactory* controlFactory_ = nullptr;
    ICustomValidatorFactory* validatorFactory_ = nullptr;
    // Declared after the other data, so at the end popups_ and then views_ are destroyed while
    // events and refusal still exist.
    std::map<LONG, WindowPtr<IApplicationView>> views_;
    std::map<LONG, WindowPtr<IPopup>> popups_;
};
