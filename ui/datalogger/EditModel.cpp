#include "ui/datalogger/EditModel.h"

#include "ui/datalogger/DataloggerPage.h"

namespace {

constexpr LONG dataloggerView = 1;

}  // namespace

std::wstring CEditModel::GetBuiltInLayout() const {
    return L"<UILayoutDescription>   <NavigationArea hide='1'>\t<Entry label='Datalogger' "
           L"assignedApplicationViewId='1' />   </NavigationArea></UILayoutDescription>";
}

bool CEditModel::OnViewRequest(CViewRequestEvent& event) {
    if (event.viewId != dataloggerView) return false;
    AddView(dataloggerView, MakeWindowPtr<CDataloggerPage>(GetParameterAccess()));
    return true;
}

bool CEditModel::OnViewActivated(CViewActivatedEvent& event) {
    const bool handled = COnlineEditModel::OnViewActivated(event);
    if (event.viewId == dataloggerView) {
        auto* const page = dynamic_cast<CDataloggerPage*>(GetController()->FindView(dataloggerView));
        if (page) page->StartReading();
    }
    return handled;
}
