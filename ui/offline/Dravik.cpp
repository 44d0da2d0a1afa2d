// The module of the user interface for the stored parameters.

#include "platform/window/Resource.h"
#include "ui/framework/host/UICtrlImpl.h"
#include "ui/framework/host/UserInterfaceModule.h"
#include "ui/offline/EditModel.h"
#include "ui/offline/Pictures.h"

namespace {

class CUICtrl : public CUICtrlImpl<CUICtrl, CEditModel, dravikUI> {};

constexpr PictureResource pictures[] = {{printerPicture, IMAGE_BITMAP, R"(
box #6E6E6E 4 1 12 7
box #FFFFFF 5 2 11 7
box #4A4A4A 1 6 15 12
box #6E6E6E 4 9 12 15
box #FFFFFF 5 10 11 14
line #6E6E6E 1 6 12 10 12
)"}};
const ModuleResources resources({.pictures = pictures});

const UserInterfaceModule module(dravikUI, com::CreateClassObject<CUICtrl>);

}  // namespace
