#include "ui/observe/EditModel.h"

#include "ui/observe/ObservePage.h"

namespace {

constexpr LONG observeView = 1;

}  // namespace

std::wstring CEditModel::GetBuiltInLayout() const {
    return L"<UILayoutDescription>   <NavigationArea hide='1'>\t<Entry label='Observe' "
           L"assignedApplicationViewId='1' />   </NavigationArea></UILayoutDescription>";
}

CObservePage* CEditModel::FindPage() const {
    return dynamic_cast<CObservePage*>(GetController()->FindView(observeView));
}

bool CEditModel::OnViewRequest(CViewRequestEvent& event) {
    if (event.viewId != observeView) return false;
    AddView(observeView, MakeWindowPtr<CObservePage>(GetParameterAccess()));
    return true;
}

bool CEditModel::OnViewActivated(CViewActivatedEvent& event) {
    const bool handled = COnlineEditModel::OnViewActivated(event);
    if (CObservePage* page = event.viewId == observeView ? FindPage() : nullptr) page->StartObserving();
    return handled;
}

bool CEditModel::OnAction(CActionEvent& event) {
    if (CObservePage* page = event.actionId == ACTION_CLOSE ? FindPage() : nullptr) page->StopObserving();
    return COnlineEditModel::OnAction(event);
}
