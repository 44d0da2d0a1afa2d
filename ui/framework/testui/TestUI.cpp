// The module of the tests' user interface.

#include "ui/framework/testui/TestUI.h"

#include "platform/atl/DialogRows.h"
#include "platform/window/Resource.h"
#include "ui/framework/host/UICtrlImpl.h"
#include "ui/framework/host/UserInterfaceModule.h"
#include "ui/framework/testui/EditModel.h"
#include "ui/framework/testui/TestPopup.h"

namespace {

class CUICtrl : public CUICtrlImpl<CUICtrl, CEditModel, testUI> {};

constexpr DialogControl popupControls[] = {rows::Label(L"A dialog in the page", 6, 6, 90)};
constexpr DialogTemplate dialogs[] = {{.id = CTestPopup::IDD,
                                       .width = 110,
                                       .height = 22,
                                       .style = WS_POPUP | WS_BORDER,
                                       .exStyle = WS_EX_NOACTIVATE,
                                       .controls = popupControls}};
// A valve.
constexpr PictureResource pictures[] = {{300, IMAGE_BITMAP, R"(grid 48 24
area #3C6E91 2 3 24 12 2 21
area #3C6E91 46 3 24 12 46 21
line #333333 2 24 12 24 2
box #333333 16 0 32 3
)"}};
const ModuleResources resources({.dialogs = dialogs, .pictures = pictures});

const UserInterfaceModule module(testUI, com::CreateClassObject<CUICtrl>);

}  // namespace
