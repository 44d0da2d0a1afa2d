#pragma once

#include "platform/atl/DialogRows.h"
#include "platform/window/ComboBoxMessages.h"
#include "platform/window/ListBoxMessages.h"
#include "platform/window/ProgressBarMessages.h"
#include "platform/window/Resource.h"

// What stands where in the host's main window.
namespace mainwindow {

enum Id : int {
    Window = 100,
    Connect = 201,
    Disconnect,
    Upload,
    Download,
    Save,
    TransferBar,
    TransferText,
    PositionBar,
    PositionText,
    Selector,
    Jammed,
    BusCut,
    FirstRelay,  // and the next three
    Functions = FirstRelay + 4,
    MessagesTitle,
    Messages,
    FirstFunction = 300,  // the buttons; the rows are made for what the DTM offers
    FirstObstacle = 400,
    ValveIcon = 1,
};

using namespace rows;

constexpr DialogControl controls[] = {
    Group(L"Functions", 6, 4, 222, 206, Functions),

    Group(L"Connection", 234, 4, 160, 82),
    Control(Connect, L"BUTTON", L"&Connect", 242, 16, 69, 15),
    Control(Disconnect, L"BUTTON", L"&Disconnect", 317, 16, 69, 15),
    Control(Upload, L"BUTTON", L"&Upload", 242, 35, 69, 15),
    Control(Download, L"BUTTON", L"Do&wnload", 317, 35, 69, 15),
    Control(Save, L"BUTTON", L"&Save", 242, 54, 69, 15),
    {.id = TransferBar, .className = L"msctls_progress32", .x = 317, .y = 57, .width = 69, .height = 9},
    Label(L"", 242, 73, 144, SS_ENDELLIPSIS | SS_NOPREFIX, TransferText),

    Group(L"Simulated actuator", 234, 90, 160, 120),
    Label(L"Valve position", 242, 104, 60),
    Label(L"", 344, 104, 42, SS_RIGHT, PositionText),
    {.id = PositionBar, .className = L"msctls_progress32", .x = 242, .y = 115, .width = 144, .height = 9},
    Label(L"Selector", 242, 133, 40),
    Field(Selector, L"COMBOBOX", nullptr, 284, 130, 102, 14, CBS_DROPDOWNLIST),
    Control(Jammed, L"BUTTON", L"Valve jammed", 242, 150, 70, 11, BS_AUTOCHECKBOX),
    Control(BusCut, L"BUTTON", L"Bus cut", 317, 150, 69, 11, BS_AUTOCHECKBOX),
    Label(L"Outputs switched by the plant", 242, 170, 140),
    Control(FirstRelay, L"BUTTON", L"DO1", 242, 184, 32, 11, BS_AUTOCHECKBOX),
    Control(FirstRelay + 1, L"BUTTON", L"DO2", 278, 184, 32, 11, BS_AUTOCHECKBOX),
    Control(FirstRelay + 2, L"BUTTON", L"DO3", 314, 184, 32, 11, BS_AUTOCHECKBOX),
    Control(FirstRelay + 3, L"BUTTON", L"DO4", 350, 184, 32, 11, BS_AUTOCHECKBOX),

    Label(L"Messages", 8, 215, 100, SS_LEFT, MessagesTitle),
    Field(Messages, L"LISTBOX", nullptr, 6, 226, 388, 70, WS_VSCROLL),
};

constexpr DialogTemplate dialogs[] = {
    {.id = Window,
     .width = 400,
     .height = 302,
     .style = WS_CAPTION | WS_SYSMENU | WS_THICKFRAME | WS_CLIPCHILDREN,
     .controls = controls},
};

constexpr std::string_view valve =
    "area #2C6FAF 1 6 1 14 8 10\narea #2C6FAF 15 6 15 14 8 10\nbox #4A5560 7 4 9 10\nbox #4A5560 3 1 13 5\n"
    "box #9FD0F0 5 2 8 4\n";
constexpr PictureResource pictures[] = {{ValveIcon, IMAGE_ICON, valve}};

}  // namespace mainwindow
