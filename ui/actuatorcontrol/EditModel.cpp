#include "ui/actuatorcontrol/EditModel.h"

#include "interfaces/UINotifications.h"
#include "ui/actuatorcontrol/ActuatorControlPage.h"

namespace {

constexpr LONG controlView = 1;

}  // namespace

std::wstring CEditModel::GetBuiltInLayout() const {
    return L"<UILayoutDescription>   <NavigationArea hide='1'>\t<Entry label='Observe' "
           L"assignedApplicationViewId='1' />   </NavigationArea></UILayoutDescription>";
}

void CEditModel::OnUpdateUI(LONG kind, const std::wstring& payload) {
    if (kind != UI_NOTIFY_VALUE_CHANGED) COnlineEditModel::OnUpdateUI(kind, payload);
}

bool CEditModel::OnViewRequest(CViewRequestEvent& event) {
    if (event.viewId != controlView) return false;
    AddView(controlView, MakeWindowPtr<CActuatorControlPage>(GetParameterAccess()));
    return true;
}

// What the page has asked for on its activation stays asked for.
bool CEditModel::OnViewActivated(CViewActivatedEvent& event) {
    if (IApplicationView* const view = GetController()->FindView(event.viewId)) view->RefreshControls();
    return true;
}
