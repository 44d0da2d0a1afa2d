// The module of the actuator control user interface.

#include "platform/window/Resource.h"
#include "ui/actuatorcontrol/ControlTemplate.h"
#include "ui/actuatorcontrol/EditModel.h"
#include "ui/framework/host/UICtrlImpl.h"
#include "ui/framework/host/UserInterfaceModule.h"

namespace {

class CUICtrl : public CUICtrlImpl<CUICtrl, CEditModel, harnothUI> {};

constexpr DialogTemplate dialogs[] = {
    {.id = controlDialog,
     .width = 443,
     .height = 339,
     .style = WS_CHILD,
     .exStyle = WS_EX_CONTROLPARENT,
     .controls = rows::controls},
};
const ModuleResources resources({.dialogs = dialogs});

const UserInterfaceModule module(harnothUI, com::CreateClassObject<CUICtrl>);

}  // namespace
