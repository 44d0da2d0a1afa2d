#include "ui/framework/testui/EditModel.h"

#include "platform/com/ComError.h"
#include "platform/window/MessageBox.h"
#include "ui/framework/GlobalUtilities.h"
#include "ui/framework/IActionArea.h"
#include "ui/framework/INavigationArea.h"
#include "ui/framework/IToolbarArea.h"
#include "ui/framework/SharedIcons.h"
#include "ui/framework/testui/TestPopup.h"
#include "ui/framework/testui/TestUI.h"
#include "ui/framework/views/GenericApplicationView.h"

namespace {

constexpr LONG offlineDataSet = 1;
constexpr LONG popupId = 50;

}  // namespace

void CEditModel::Start() {
    IUIController* const controller = GetController();
    methods_.Init(controller, GetDtmServices(), this);
    methods_.SetRequesterText(GetProgId());
    controller->SetCustomControlFactory(&controls_);
    controller->SetNavigationRatio(0.25);
    if (INavigationArea* const navigation = controller->GetNavigationArea()) {
        navigation->SetStateIconMode(StateIconMode::FromViews);
    }
    auto popup = MakeWindowPtr<CTestPopup>();
    if (popup->Create(controller->GetHostWindow())) controller->RegisterPopup(popupId, std::move(popup));
    if (IToolbarArea* const toolbar = controller->GetToolbarArea()) {
        toolbar->AddButtonIcon(ACTION_NAVIGATION, CSharedIcons::GetIcon(SharedIcon::NavigationTree),
                               ToolbarButton::PressedToggle, L"Navigation tree");
    }
    Build();
}

void CEditModel::Build() {
    IUIController* const controller = GetController();
    if (IActionArea* const actions = controller->GetActionArea()) {
        actions->RemoveAction(ACTION_CLOSE_TEST);
        actions->AddAction(ACTION_CLOSE_TEST, Translate(L"BUTTON_LABEL_CLOSE"), false);
    }
    _bstr_t layout;
    _com_util_CheckError(GetParameterAccess()->GetLayoutDescription(_bstr_t(GetProgId()).GetBSTR(),
                                                                    offlineDataSet, layout.GetAddress()));
    controller->ApplyLayoutDescription(layout.str());
    if (INavigationArea* const navigation = controller->GetNavigationArea()) navigation->ExpandAll();
    RefreshActiveView();
}

void CEditModel::ReleaseDtm() {
    methods_.Release();
    CEditModelBase::ReleaseDtm();
}

void CEditModel::RefreshActiveView() {
    IUIController* const controller = GetController();
    const LONG viewId = controller->GetActiveViewId();
    IApplicationView* const view = controller->FindView(viewId);
    if (!view || viewId == METHOD_VIEW_ID) return;
    _bstr_t values;
    _com_util_CheckError(GetParameterAccess()->GetViewData(
        offlineDataSet, _bstr_t(view->GetControlList()).GetBSTR(), values.GetAddress()));
    controller->SetViewState(viewId, values.str());
}

// --- what the DTM tells ---

void CEditModel::OnUpdateUI(LONG kind, const std::wstring& payload) {
    if (methods_.OnUpdateUI(kind, payload)) return;
    const IXMLDOMDocument2Ptr info = kind == UI_NOTIFY_DTMINFO ? CGlobalUtilities::LoadXml(payload) : nullptr;
    const bool hasNewLanguage =
        info && CGlobalUtilities::GetNodeValue(info, L"/DTMInfo/@languageChanged") == L"1";
    if (!hasNewLanguage && kind != UI_NOTIFY_VALUE_CHANGED) return;
    GetController()->RemoveAllViews();
    Build();
}

// --- events ---

bool CEditModel::HandleEvent(CUIEventBase& event) {
    if (methods_.OnEvent(event)) return true;
    const bool isHandled = CEditModelBase::HandleEvent(event);
    if (isHandled && !dynamic_cast<CViewRequestEvent*>(&event)) RefreshActiveView();
    return isHandled;
}

bool CEditModel::OnValueSet(CValueEvent& event) {
    StoreValue(event, offlineDataSet);
    return true;
}

bool CEditModel::OnAction(CActionEvent& event) {
    switch (event.actionId) {
        case ACTION_CLOSE_TEST:
            _com_util_CheckError(GetDtmServices()->CloseRequest(_bstr_t(GetInvokeId()).GetBSTR()));
            break;
        case ACTION_NAVIGATION: GetController()->SetNavigationHidden(event.status != 0); break;
        case ACTION_METHOD: methods_.StartMethod(event.tag); break;
        case ACTION_ASK: MessageBoxW(GetController()->GetHostWindow(), L"Open it?", L"Test", MB_YESNO); break;
    }
    return true;
}

bool CEditModel::OnViewRequest(CViewRequestEvent& event) {
    if (event.viewId == 0) {  // stands there until the first page of a method comes
        AddView(0, MakeWindowPtr<CGenericApplicationView>());
        return true;
    }
    _bstr_t layout;
    _com_util_CheckError(GetParameterAccess()->GetLayoutDescriptionAlt(
        _bstr_t(GetProgId()).GetBSTR(), offlineDataSet, event.viewId, layout.GetAddress()));
    GetController()->ApplyLayoutDescription(layout.str());
    return true;
}
