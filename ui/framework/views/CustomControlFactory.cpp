#include "ui/framework/views/CustomControlFactory.h"

#include "dtm/runtime/Conversions.h"
#include "ui/framework/GlobalUtilities.h"
#include "ui/framework/controls/CustomComboBoxControl.h"
#include "ui/framework/controls/DatePickerControl.h"
#include "ui/framework/controls/FloatBarControl.h"
#include "ui/framework/controls/LEDControl.h"
#include "ui/framework/controls/LabelButtonControl.h"
#include "ui/framework/controls/NumericControl.h"
#include "ui/framework/controls/StaticControl.h"
#include "ui/framework/views/ControlElement.h"
#include "ui/framework/views/CustomDialogControl.h"

using namespace ElementAttribute;

namespace {

void ReadEditFormat(CFdtNumericControl& control, IXMLDOMNode* element) {
    control.SetEditFormat(CGlobalUtilities::GetNodeValue(element, L"./@editFormat"));
}

void ReadChoices(CFdtCustomComboBoxControl& control, IXMLDOMNode* element) {
    control.SetChoices(CFdtChoiceControl::ReadChoices(element));
}

void ReadActionAndIcon(CFdtLabelButtonControl& control, IXMLDOMNode* element) {
    control.SetActionId(ReadNumber(element, L"./@actionId", L"-1"));
    control.SetButtonIcon(CGlobalUtilities::GetNodeValue(element, L"./@icon"));
}

void ReadDirection(CFdtFloatBarControl& control, IXMLDOMNode* element) {
    control.SetVertical(
        !CConversions::to_bool(CGlobalUtilities::GetNodeValue(element, L"./@horizontalBar", L"1")));
}

// clang-format off
constexpr ControlElement elements[] = {
    {L"FdtStaticControl", &MakeControl<CFdtStaticControl>, HelpContext},
    {L"FdtDatePickerControl", &MakeControl<CFdtDatePickerControl>, Width | Height | HelpContext | Enabled},
    {L"FdtLEDControl", &MakeControl<CFdtLEDControl>, Width | Height | Group | Content},
    {L"FdtNumericControl", &MakeControl<CFdtNumericControl, &ReadEditFormat>, HelpContext | Enabled | Validator},
    {L"FdtCustomComboBoxControl", &MakeControl<CFdtCustomComboBoxControl, &ReadChoices>,
     Width | Height | LabelLines | HelpContext | Enabled | Unit | Group},
    {L"FdtLabelButtonControl", &MakeControl<CFdtLabelButtonControl, &ReadActionAndIcon>, StartsEnabled | Group | Content},
    {L"FdtFloatBarControl", &MakeControl<CFdtFloatBarControl, &ReadDirection>, Enabled},
};
// clang-format on

}  // namespace

std::unique_ptr<IFdtControl> CCustomControlFactory::CreateCustomControl(IXMLDOMNode* element,
                                                                        IApplicationView* view,
                                                                        IUIController* controller) {
    if (element->GetnodeName() != L"FdtCustomDialogControl") {
        return CreateControlOf(elements, element, view, controller);
    }
    const ULONG id = CConversions::to_unsigned_long(CGlobalUtilities::GetNodeValue(element, L"./@tag"));
    auto control = std::make_unique<CFdtCustomDialogControl>(id, view, controller, static_cast<LONG>(id));
    control->Create();
    return control;
}
