#pragma once

#include <string>

#include "platform/window/Window.h"
#include "platform/xml/Dom.h"
#include "ui/framework/ILayoutItem.h"

class IApplicationView;

namespace ControlState {
enum : LONG { Normal, Modified, Refreshing, NotAvailable, Error };
}

// One element of a view, which owns it: a value, a caption, a picture or a button.
//
// Whatever sends an event may end the view and with it the control, even in one of the control's own
// handlers. After an event a control touches nothing of its own unless its window still lives.
class IFdtControl : public ILayoutItem {
public:
    // Makes the windows in the view's window.
    virtual void Create() = 0;
    // Ends them. For a control that its view refuses or whose element fails half-way; else they go with the
    // view.
    virtual void Destroy() = 0;

    virtual void SetLabel(const std::wstring& text) = 0;
    virtual std::wstring GetTypeName() = 0;  // of its elements in the layout
    virtual ULONG GetControlId() = 0;        // one control of a view has it
    virtual std::wstring GetTag() = 0;       // under which the DTM sends its ControlData
    virtual void SetViewId(LONG id) = 0;

    // Shows a ControlData. Never throws: what cannot be read is shown as the control's error.
    virtual void UpdateFromXml(IXMLDOMNode* controlData) = 0;
    virtual LONG GetState() = 0;  // a ControlState
    // An error in what the user has put there. Nothing can be applied before it is corrected.
    virtual bool HasWrongInput() { return false; }
    // Looks again whether the user may edit.
    virtual void UpdateReadOnly() = 0;

    // For a control with a dialog of its own, which alone gets the calls below: the first two whenever the
    // view is activated, the last one before the view's window goes.
    virtual bool NeedsViewBinding() { return false; }
    virtual void SetView(IApplicationView*) {}
    virtual void Initialize() {}
    virtual void SetHostWindow(HWND) {}
};
