#include "platform/window/SystemClasses.h"

#include "platform/window/Button.h"
#include "platform/window/ComboBox.h"
#include "platform/window/Dialog.h"
#include "platform/window/DropDownList.h"
#include "platform/window/Edit.h"
#include "platform/window/FileDialogWindow.h"
#include "platform/window/MessageBoxDialog.h"
#include "platform/window/PopupMenu.h"
#include "platform/window/StaticControl.h"

namespace {

constexpr SystemClass systemClasses[] = {
    {L"#32770", &ControlProcedure<Dialog>, CS_DBLCLKS},
    {fileDialogClass, &ControlProcedure<FileDialogWindow>, 0},
    {messageBoxClass, &ControlProcedure<MessageBoxDialog>, 0},
    {L"BUTTON", &ControlProcedure<Button>, 0},
    {L"COMBOBOX", &ControlProcedure<ComboBox>, 0},
    {dropDownListClass, &ControlProcedure<DropDownList>, 0},
    {L"EDIT", &ControlProcedure<Edit>, CS_DBLCLKS, true},
    {L"LISTBOX", &ControlProcedure<ListBox>, CS_DBLCLKS},
    {popupMenuClass, &ControlProcedure<PopupMenu>, 0},
    {L"STATIC", &ControlProcedure<StaticControl>, 0},
};

}  // namespace

std::span<const SystemClass> SystemClasses() {
    return systemClasses;
}
