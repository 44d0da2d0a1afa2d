#pragma once

#include <string>

#include "interfaces/FdtDtm.h"
#include "ui/framework/IInternalUpdateUI.h"

class CUIEventBase;
class ITextResource;
class IUIController;

// The part of a user interface that talks to the DTM: it builds the pages, writes what the user enters and
// hears the notifications. What it throws ends in the controller and is shown to the user.
class IUIEditModel : public IInternalUpdateUI {
public:
    // `invokeId` names the control towards the DTM, `progId` the user interface.
    virtual void Initialize(IUIController* controller, ITextResource* texts, IDtm* dtm,
                            const std::wstring& invokeId, const std::wstring& progId) = 0;
    virtual void SetFunctionCall(const std::wstring& document) = 0;  // that has opened the control
    // Builds the views and the layout.
    virtual void Start() = 0;
    // Ends what runs for this control, and drops every reference to the DTM. Does each step, whatever the one
    // before did.
    virtual void ReleaseDtm() = 0;

    virtual bool HandleEvent(CUIEventBase& event) = 0;  // true when it was handled
    virtual void OnHelpRequest(LONG viewId, DWORD helpContextId) = 0;
    // The state of a view has changed.
    virtual void OnViewStateChanged(LONG viewId) = 0;

    virtual void SetSecondaryText(const std::wstring& userLevel) = 0;
    virtual bool IsEditAllowed() = 0;
    virtual bool CanClose() = 0;  // may ask the user
};
