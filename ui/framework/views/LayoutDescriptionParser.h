#pragma once

#include <string>

#include "platform/window/TreeViewMessages.h"
#include "platform/xml/Dom.h"
#include "ui/framework/IUIController.h"

class CGenericApplicationView;

// Builds what a UILayoutDescription describes: the entries of the navigation area, and a view for each
// GenericView.
//
//     <UILayoutDescription>
//       <NavigationArea><Entry label="Speed" assignedApplicationViewId="7"/></NavigationArea>
//       <ApplicationArea>
//         <GenericView viewId="7" layoutManager="SingleColumnLayout"><FdtNumericControl
//         tag="12"/></GenericView>
//       </ApplicationArea>
//     </UILayoutDescription>
//
// What cannot be read costs the one control or view only; a text that is no XML changes nothing.
class CLayoutDescriptionParser {
public:
    explicit CLayoutDescriptionParser(IUIController& controller) : controller_(controller) {}

    // New entries take the place of all old ones; the view that was selected is selected again, else the
    // first. Without entries the tree stays. A new view takes the place of the one with its id.
    void Parse(const std::wstring& layout);

private:
    bool ParseNavigationArea(IXMLDOMNode* document);  // whether there are new entries
    void ParseEntry(IXMLDOMNode* entry, HTREEITEM parent);
    void SelectEntry(HWND tree, HTREEITEM item);
    void ParseApplicationArea(IXMLDOMNode* document);
    WindowPtr<CGenericApplicationView> CreateGenericView(IXMLDOMNode* element, LONG viewId);

    IUIController& controller_;
};
