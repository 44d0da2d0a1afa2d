#pragma once

#include <memory>
#include <span>
#include <type_traits>

#include "ui/framework/controls/ControlBase.h"

// The element of a control in a layout. A factory is a table of the elements that it knows:
//
//     constexpr ControlElement elements[] = {
//         {L"FdtCaptionControl", &MakeControl<CFdtCaptionControl>, Width | Height | Group},
//         {L"FdtFloatBarControl", &MakeControl<CFdtFloatBarControl, &ReadDirection>, Enabled},
//     };

// What it may say beside "controlId", "label", "tag" and its Location, which every element may have.
namespace ElementAttribute {
enum : unsigned {
    Width = 0x001,  // of its OverwriteSize, as the height
    Height = 0x002,
    NoSize = 0x004,  // a size of 0 counts, too
    LabelLines = 0x008,
    HelpContext = 0x010,
    Enabled = 0x020,        // "0": never to be edited
    StartsEnabled = 0x040,  // "0": until the control gets a ControlData
    Unit = 0x080,
    Group = 0x100,
    Validator = 0x200,
    Content = 0x400,  // the element is the first ControlData, too
};
}

struct ControlElement {
    LPCWSTR name;
    std::unique_ptr<CFdtControlBase> (*make)(IXMLDOMNode* element, IApplicationView* view,
                                             IUIController* controller);
    unsigned attributes;
};

// The control of an element, with its windows; null when the table does not have the element, or the control
// has nothing to show. Throws for an attribute that cannot be read, before there is any window.
std::unique_ptr<IFdtControl> CreateControlOf(std::span<const ControlElement> elements, IXMLDOMNode* element,
                                             IApplicationView* view, IUIController* controller);

// --- for the tables ---

ULONG ReadControlId(IXMLDOMNode* element);  // a new one when it has none
bool HasStateToolTips(IXMLDOMNode* element);
// What is no number is 0.
int ReadNumber(IXMLDOMNode* element, LPCWSTR query, LPCWSTR otherwise = L"0");

// `readOwn` reads what only this kind of control has.
template <class T, auto readOwn = nullptr>
std::unique_ptr<CFdtControlBase> MakeControl(IXMLDOMNode* element, IApplicationView* view,
                                             IUIController* controller) {
    std::unique_ptr<T> control;
    if constexpr (std::is_constructible_v<T, ULONG, IApplicationView*, IUIController*, bool>) {
        control = std::make_unique<T>(ReadControlId(element), view, controller, HasStateToolTips(element));
    } else {
        control = std::make_unique<T>(ReadControlId(element), view, controller);
    }
    if constexpr (!std::is_null_pointer_v<decltype(readOwn)>) readOwn(*control, element);
    return control;
}
