#pragma once

#include <optional>
#include <string>

#include "ui/framework/model/ConsistencyUploaderProxy.h"
#include "ui/framework/model/EditModelBase.h"

inline constexpr LONG ACTION_CLOSE = 400;

// What the user interfaces that work on the connected actuator have in common: a layout of their own, the
// checks before it may be used, a button that closes them, and values that go to the device at once.
//
//     class CEditModel : public COnlineEditModel {
//         std::wstring GetBuiltInLayout() const override { return L"<UILayoutDescription>..."; }
//         bool OnViewRequest(CViewRequestEvent& event) override {
//             if (event.viewId != 1) return false;
//             AddView(1, MakeWindowPtr<CDataloggerPage>(GetParameterAccess()));
//             return true;
//         }
//         bool OnViewActivated(CViewActivatedEvent& event) override;  // calls the base, then starts the page
//     };
class COnlineEditModel : public CEditModelBase {
public:
    void Start() override;
    void ReleaseDtm() override;
    void OnUpdateUI(LONG kind, const std::wstring& payload) override;
    bool IsEditAllowed() override;  // only while the device is connected
    void RequestPrint();            // for WM_PRINT_REQUEST

protected:
    virtual std::wstring GetBuiltInLayout() const = 0;
    virtual void ShowFirstPage() {}  // where it is not that of the first entry
    // Builds everything but the pages anew, and shows them: at the start, in a new language, after the checks
    // and when a value has changed the layout.
    virtual void ApplyBuiltInLayout();
    // Whether the DTM has to check the device before the pages are used.
    virtual bool AreChecksNeeded();
    bool IsCheckNeeded(const std::wstring& item);  // also when the DTM does not say
    virtual bool IsOnlineState(const std::wstring& state) const { return state == L"Online"; }

    bool OnAction(CActionEvent& event) override;  // ACTION_CLOSE, and those of the toolbar
    // What the page before has asked of the device is not read any more.
    bool OnViewActivated(CViewActivatedEvent& event) override;
    bool OnValueSet(CValueEvent& event) override;

private:
    void CreateActions();
    void CancelReads();
    void UpdateOnlineState();
    void HandleDtmNotification(const std::wstring& info);

    CConsistencyUploaderProxy consistency_;
    bool online_ = false;
    std::optional<bool> navigationHidden_;  // as the user has left it
};
