#include "ui/framework/views/ControlElement.h"

#include <algorithm>

#include "dtm/runtime/Conversions.h"
#include "ui/framework/GlobalUtilities.h"
#include "ui/framework/controls/ValidatorFactory.h"

using namespace ElementAttribute;

namespace {

std::wstring Read(IXMLDOMNode* element, LPCWSTR query, LPCWSTR otherwise = L"") {
    return CGlobalUtilities::GetNodeValue(element, query, otherwise);
}

// Before there are windows, which take the sizes. What no window can be is out of range.
void ReadNumbers(CFdtControlBase& control, IXMLDOMNode* element, unsigned attributes) {
    const auto read = [&](LPCWSTR query) { return CConversions::to_short(Read(element, query, L"-1")); };
    const int smallest = attributes & NoSize ? 0 : 1;
    if (attributes & Width) {
        const int width = read(L"./OverwriteSize/@controlWidth");
        if (width >= smallest) control.SetControlWidth(width);
    }
    if (attributes & Height) {
        const int height = read(L"./OverwriteSize/@controlHeight");
        if (height >= smallest) control.SetControlHeight(height);
    }
    if (attributes & LabelLines) control.SetLabelLines(read(L"./OverwriteLabelLines/@labelLines"));
    if (attributes & HelpContext) {
        control.SetHelpContextId(CConversions::to_unsigned_long(Read(element, L"./@helpContextID", L"0")));
    }
    if (attributes & Group) control.SetGroupType(CConversions::to_int(Read(element, L"./@groupType", L"0")));
}

void ReadContent(CFdtControlBase& control, IXMLDOMNode* element, unsigned attributes,
                 IUIController* controller) {
    const bool enabled = Read(element, L"./@enabled", L"1") == L"1";
    if (attributes & Enabled) control.SetFixedReadOnly(!enabled);
    if (attributes & StartsEnabled) control.SetEnabled(enabled);
    control.SetLabel(Read(element, L"./@label"));
    control.SetTag(Read(element, L"./@tag"));
    if (attributes & Unit) control.SetUnitText(Read(element, L"./@unit"));
    if (attributes & Validator) {
        control.SetValidator(CValidatorFactory::CreateValidator(element, controller->GetTextResource(),
                                                                controller->GetCustomValidatorFactory()));
    }
    const int x = ReadNumber(element, L".//Location/@x");
    const int y = ReadNumber(element, L".//Location/@y");
    if (x != 0 || y != 0) control.MoveTo(x, y);
    if (attributes & Content) control.UpdateFromXml(element);
    control.UpdateReadOnly();
}

}  // namespace

std::unique_ptr<IFdtControl> CreateControlOf(std::span<const ControlElement> elements, IXMLDOMNode* element,
                                             IApplicationView* view, IUIController* controller) {
    const std::wstring name = element->GetnodeName().str();
    const auto found = std::ranges::find(elements, name, &ControlElement::name);
    if (found == elements.end()) return nullptr;
    std::unique_ptr<CFdtControlBase> control = found->make(element, view, controller);
    ReadNumbers(*control, element, found->attributes);
    control->Create();
    if (control->GetSize().cx == 0) return nullptr;  // a picture that cannot be loaded
    ReadContent(*control, element, found->attributes, controller);
    return control;
}

ULONG ReadControlId(IXMLDOMNode* element) {
    static ULONG nextId = 20000;
    const auto id = static_cast<ULONG>(ReadNumber(element, L"./@controlId"));
    return id != 0 ? id : nextId++;
}

bool HasStateToolTips(IXMLDOMNode* element) {
    return Read(element, L"//ApplicationArea/@enableIconTooltip") == L"1";
}

int ReadNumber(IXMLDOMNode* element, LPCWSTR query, LPCWSTR otherwise) {
    return static_cast<int>(CGlobalUtilities::ToULong(Read(element, query, otherwise)));
}
