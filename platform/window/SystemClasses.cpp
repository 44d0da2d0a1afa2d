/*
 * Lists the window classes that the system itself provides, each tying a class name to the
 * procedure of the C++ control behind it. Callers read the table through SystemClasses and do not
 * change it.
 */
#include "platform/window/SystemClasses.h"

#include "platform/window/Button.h"
#include "platform/window/ComboBox.h"
#include "platform/window/DateTimePicker.h"
#include "platform/window/Dialog.h"
#include "platform/window/DropDownList.h"
#include "platform/window/Edit.h"
#include "platform/window/FileDialogWindow.h"
#include "platform/window/MessageBoxDialog.h"
#include "platform/window/MonthCalendar.h"
#include "platform/window/PopupMenu.h"
#include "platform/window/ProgressBar.h"
#include "platform/window/StaticControl.h"
#include "platform/window/StatusBar.h"
#include "platform/window/TabControl.h"
#include "platform/window/ToolTip.h"
#include "platform/window/Toolbar.h"
#include "platform/window/TrackBar.h"
#include "platform/window/TreeView.h"

namespace {

// Each row instantiates ControlProcedure for one control type, so a new control needs its header
// above and a row here. CS_DBLCLKS is the style with which a window receives double-click
// messages; rows with 0 go without it. Only EDIT sets holdsText, the others keep its default of
// false.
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
    {L"SysDateTimePick32", &ControlProcedure<DateTimePicker>, 0},
    {monthCalendarClass, &ControlProcedure<MonthCalendar>, 0},
    {L"SysTabControl32", &ControlProcedure<TabControl>, 0},
    {L"msctls_progress32", &ControlProcedure<ProgressBar>, 0},
    {L"msctls_statusbar32", &ControlProcedure<StatusBar>, 0},
    {L"msctls_trackbar32", &ControlProcedure<TrackBar>, 0},
    {L"SysTreeView32", &ControlProcedure<TreeView>, CS_DBLCLKS},
    {L"ToolbarWindow32", &ControlProcedure<Toolbar>, 0},
    {L"tooltips_class32", &ControlProcedure<ToolTip>, 0},
};

}  // namespace

// The span refers to the constant table itself, which lasts as long as the program, so callers may
// keep it.
std::span<const SystemClass> SystemClasses() {
    return systemClasses;
}
