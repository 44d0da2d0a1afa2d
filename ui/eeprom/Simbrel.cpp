// The module of the EEPROM user interface.

#include "platform/window/Resource.h"
#include "ui/eeprom/EditModel.h"
#include "ui/eeprom/EepromTemplates.h"
#include "ui/framework/host/UICtrlImpl.h"
#include "ui/framework/host/UserInterfaceModule.h"

namespace {

class CUICtrl : public CUICtrlImpl<CUICtrl, CEditModel, simbrelUI> {
public:
    HRESULT Init(BSTR invokeId, BSTR functionCall, IDtm* dtm, VARIANT_BOOL* result) override {
        SetProgId(CEditModel::GetControlId(std::wstring(BstrView(functionCall))));
        return CUICtrlImpl::Init(invokeId, functionCall, dtm, result);
    }
};

constexpr DialogTemplate dialogs[] = {
    {.id = extractDialog,
     .width = 312,
     .height = 112,
     .style = WS_CHILD,
     .exStyle = WS_EX_CONTROLPARENT,
     .controls = rows::extractControls},
    {.id = viewDialog,
     .width = 308,
     .height = 315,
     .style = WS_CHILD,
     .exStyle = WS_EX_CONTROLPARENT,
     .controls = rows::viewControls},
};
const ModuleResources resources({.dialogs = dialogs});

const UserInterfaceModule module(simbrelUI, com::CreateClassObject<CUICtrl>);

}  // namespace
