#include "ui/framework/views/ControlFactory.h"

#include "dtm/runtime/Conversions.h"
#include "ui/framework/GlobalUtilities.h"
#include "ui/framework/ICustomFdtControlFactory.h"
#include "ui/framework/controls/BitEnumeratedControl.h"
#include "ui/framework/controls/ButtonControl.h"
#include "ui/framework/controls/CaptionControl.h"
#include "ui/framework/controls/ComboBoxControl.h"
#include "ui/framework/controls/ImageControl.h"
#include "ui/framework/controls/PackedAsciiControl.h"
#include "ui/framework/controls/StaticTextControl.h"
#include "ui/framework/views/ControlElement.h"

using namespace ElementAttribute;

namespace {

void ReadTextLimit(CFdtTextControl& control, IXMLDOMNode* element) {
    const int limit =
        CConversions::to_int(CGlobalUtilities::GetNodeValue(element, L"./@stringLength", L"-1"));
    if (limit <= 0) return;
    control.SetTextLimit(limit);
    control.SetFitToLimit(CGlobalUtilities::GetNodeValue(element, L"./@autoSize") == L"1");
}

void ReadAction(CFdtButtonControl& control, IXMLDOMNode* element) {
    control.SetActionId(ReadNumber(element, L"./@actionId", L"-1"));
}

void ReadChoices(CFdtComboBoxControl& control, IXMLDOMNode* element) {
    control.SetChoices(CFdtChoiceControl::ReadChoices(element));
}

void ReadPicture(CFdtImageControl& control, IXMLDOMNode* element) {
    const std::wstring path = CGlobalUtilities::GetNodeValue(element, L"./@imagePath");
    if (path.empty()) {
        control.SetResourceId(ReadNumber(element, L"./@resourceId"));
    } else {
        control.SetImagePath(path);
    }
    control.SetSize(ReadNumber(element, L"./@width"), ReadNumber(element, L"./@height"));
    control.SetActionId(ReadNumber(element, L"./@actionId", L"-1"));
}

void ReadBits(CFdtBitEnumeratedControl& control, IXMLDOMNode* element) {
    control.SetBitEnumerators(CFdtBitEnumeratedControl::ReadBits(element));
}

constexpr unsigned text =
    Width | Height | NoSize | LabelLines | HelpContext | Enabled | Unit | Group | Validator;

// clang-format off
constexpr ControlElement elements[] = {
    {L"FdtTextControl", &MakeControl<CFdtTextControl, &ReadTextLimit>, text},
    {L"FdtPackedAsciiControl", &MakeControl<CFdtPackedAsciiControl, &ReadTextLimit>, text},
    {L"FdtButtonControl", &MakeControl<CFdtButtonControl, &ReadAction>, StartsEnabled | Group | Content},
    {L"FdtComboBoxControl", &MakeControl<CFdtComboBoxControl, &ReadChoices>, Width | LabelLines | Enabled | Unit | Group},
    {L"FdtImageControl", &MakeControl<CFdtImageControl, &ReadPicture>, Group},
    {L"FdtBitEnumeratedControl", &MakeControl<CFdtBitEnumeratedControl, &ReadBits>, LabelLines | Enabled | Group | Validator},
    {L"FdtCaptionControl", &MakeControl<CFdtCaptionControl>, Width | Height | Group},
    {L"FdtStaticTextControl", &MakeControl<CFdtStaticTextControl>, Width | Height | LabelLines | Group},
};
// clang-format on

}  // namespace

std::unique_ptr<IFdtControl> CFdtControlFactory::CreateControl(IXMLDOMNode* element, IApplicationView* view,
                                                               IUIController* controller) {
    if (!element || element->GetnodeType() != NODE_ELEMENT) return nullptr;
    if (auto control = CreateControlOf(elements, element, view, controller)) return control;
    ICustomFdtControlFactory* const customFactory = controller->GetCustomControlFactory();
    return customFactory ? customFactory->CreateCustomControl(element, view, controller) : nullptr;
}
