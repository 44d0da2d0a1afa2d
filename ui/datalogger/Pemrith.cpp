// The module of the datalogger user interface.

#include "platform/window/Resource.h"
#include "ui/datalogger/DataloggerTemplate.h"
#include "ui/datalogger/EditModel.h"
#include "ui/framework/host/UICtrlImpl.h"
#include "ui/framework/host/UserInterfaceModule.h"

namespace {

class CUICtrl : public CUICtrlImpl<CUICtrl, CEditModel, pemrithUI> {};

const std::vector<DialogControl> controls = BuildDataloggerTemplate();
const DialogTemplate dialogs[] = {
    {.id = dataloggerDialog,
     .width = 443,
     .height = 331,
     .style = WS_CHILD,
     .exStyle = WS_EX_CONTROLPARENT,
     .controls = controls},
};
const ModuleResources resources({.dialogs = dialogs});

const UserInterfaceModule module(pemrithUI, com::CreateClassObject<CUICtrl>);

}  // namespace
