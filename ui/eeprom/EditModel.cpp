#include "ui/eeprom/EditModel.h"

#include <algorithm>
#include <iterator>

#include "ui/eeprom/EepromExtractPage.h"
#include "ui/eeprom/EepromViewPage.h"

namespace {

constexpr LONG extractionFunction = 1004;

}  // namespace

const wchar_t* CEditModel::GetControlId(const std::wstring& functionCall) {
    const LONG function = GetFunctionId(functionCall);
    return function == extractionFunction || function == 0 ? L"Simbrel.UICtrl.Upload"
                                                           : L"Simbrel.UICtrl.View";
}

bool CEditModel::IsExtraction() const {
    return GetFunctionId() == extractionFunction;
}

// Without the checks of the others: their progress view would take the extract page's place, and the page
// would not hear of the end of its extraction.
void CEditModel::Start() {
    GetController()->SetNavigationRatio(0.25);
    // The extract page follows the connection also while the file is shown.
    GetController()->SetNotifyAllViews(IsExtraction());
    const ITalvexActuatorDTMAccessPtr dtm = GetDtmServices();
    auto viewPage = MakeWindowPtr<CEepromViewPage>(dtm, IsExtraction());
    auto extractPage = MakeWindowPtr<CEepromExtractPage>(dtm, *viewPage);
    AddView(CEepromViewPage::viewId, std::move(viewPage));
    AddView(CEepromExtractPage::viewId, std::move(extractPage));
    ApplyBuiltInLayout();
}

std::wstring CEditModel::GetBuiltInLayout() const {
    return L"<UILayoutDescription>   <NavigationArea hide='1'>"
           L"\t\t<Entry label='Default' assignedApplicationViewId='0' />"
           L"\t\t<Entry label='Extract' assignedApplicationViewId='1' />"
           L"\t\t<Entry label='View' assignedApplicationViewId='2' />   "
           L"</NavigationArea></UILayoutDescription>";
}

// One that is shown already keeps what the user has chosen there.
void CEditModel::ShowFirstPage() {
    const LONG first = IsExtraction() ? CEepromExtractPage::viewId : CEepromViewPage::viewId;
    if (GetController()->GetActiveViewId() != first) GetController()->ActivateView(first);
}

// All in which the DTM can reach the device. Nobody but the next extraction makes a lost connection anew.
bool CEditModel::IsOnlineState(const std::wstring& state) const {
    constexpr std::wstring_view states[] = {L"Online", L"GoingOnline", L"GoingOffline", L"CommunicationSet",
                                            L"Aborted"};
    return std::ranges::count(states, state) > 0;
}

bool CEditModel::OnAction(CActionEvent& event) {
    if (event.actionId == ACTION_CLOSE) CanClose();
    return COnlineEditModel::OnAction(event);
}

// The extraction that runs is cancelled.
bool CEditModel::CanClose() {
    IApplicationView* const view = GetController()->FindView(CEepromExtractPage::viewId);
    if (const auto page = dynamic_cast<CEepromExtractPage*>(view)) page->CancelOnClose();
    return true;
}
