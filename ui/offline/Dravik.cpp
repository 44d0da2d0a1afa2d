// The module of the user interface for the stored parameters.

#include "platform/window/Resource.h"
#include "ui/framework/host/UICtrlImpl.h"
#include "ui/framework/host/UserInterfaceModule.h"
#include "ui/offline/EditModel.h"
#include "ui/offline/Pictures.h"

namespace {

class CUICtrl : public CUICtrlImpl<CUICtrl, CEditModel, dravikUI> {};

constexpr PictureResource pictures[] = {{printerPicture, IMAGE_BITMAP, R"(
box #F4F4F4 4 1 12 6
box #6E6E6E 1 6 15 12
box #F4F4F4 4 9 12 15
line #6E6E6E 1 5 11 11 11
line #6E6E6E 1 5 13 11 13
)"}};
const ModuleResources resources({.pictures = pictures});

const UserInterfaceModule module(dravikUI, com::CreateClassObject<CUICtrl>);

}  // namespace
