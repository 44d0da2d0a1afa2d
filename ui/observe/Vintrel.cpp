// The module of the observe user interface.

#include "platform/window/Resource.h"
#include "ui/framework/host/UICtrlImpl.h"
#include "ui/framework/host/UserInterfaceModule.h"
#include "ui/observe/EditModel.h"
#include "ui/observe/ObserveTemplate.h"
#include "ui/observe/ObserveValues.h"

namespace {

class CUICtrl : public CUICtrlImpl<CUICtrl, CEditModel, vintrelUI> {};

const std::vector<DialogControl> controls = BuildObserveTemplate();
const DialogTemplate dialogs[] = {
    {.id = observeDialog,
     .width = 638,
     .height = 351,
     .style = WS_CHILD,
     .exStyle = WS_EX_CONTROLPARENT,
     .controls = controls},
};
const ModuleResources resources({.dialogs = dialogs});

const UserInterfaceModule module(vintrelUI, com::CreateClassObject<CUICtrl>);

}  // namespace
