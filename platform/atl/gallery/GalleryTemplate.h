#pragma once

#include "platform/atl/DialogRows.h"
#include "platform/window/ComboBoxMessages.h"
#include "platform/window/DateTimePickerMessages.h"
#include "platform/window/EditMessages.h"
#include "platform/window/ListBoxMessages.h"
#include "platform/window/ProgressBarMessages.h"
#include "platform/window/Resource.h"
#include "platform/window/TabControlMessages.h"
#include "platform/window/ToolbarMessages.h"
#include "platform/window/TrackBarMessages.h"

// What stands where in the gallery.

namespace gallery {

enum Id : int {
    NameEdit = 1001,
    NotesEdit,
    ApplyButton,
    PrintButton,
    PictureButton,
    EnabledCheck,
    ProfilingCheck,
    InformationIcon,
    WarningIcon,
    ErrorIcon,
    ValveBitmap,
    BusCombo,
    LockedCombo,
    FaultList,
    DatePicker,
    SpeedTrack,
    LockedTrack,
    LoadProgress,
    LevelProgress,
    PageTabs,
    SideTabs,
    TreePane,
    Toolbar,
    StatusBar,
    MenuButton,
    QuestionButton,
    FileButton,
    Spectrum,
    Chart,
};

inline constexpr LPCWSTR sevenSegment = L"{C5412E33-2E2F-11D3-85BF-00105AC8B715}";
inline constexpr LPCWSTR ledRound = L"{0A362353-2E5E-11D3-85BF-00105AC8B715}";
inline constexpr LPCWSTR switchToggle = L"{0A362397-2E5E-11D3-85BF-00105AC8B715}";
inline constexpr LPCWSTR linearGauge = L"{C5412DE7-2E2F-11D3-85BF-00105AC8B715}";
inline constexpr LPCWSTR spectrumDisplay = L"{62B89339-CB7D-4F5E-B22E-6D2CE7DE2791}";
inline constexpr LPCWSTR stripChart = L"{02BDF150-7BD7-4C18-9E23-0F73558C8E2A}";

using namespace rows;

inline constexpr DialogControl controls[] = {
    Group(L"Texts", 6, 4, 200, 118),
    Label(L"Name:", 14, 18),
    Field(NameEdit, L"EDIT", L"Gate valve 17", 56, 16, 142, 13, ES_AUTOHSCROLL),
    Label(L"Serial:", 14, 34, 42),
    Field(0, L"EDIT", L"QV-20931 (read only)", 56, 32, 142, 13, ES_READONLY),
    Label(L"Tag:", 14, 50),
    Field(0, L"EDIT", L"Disabled", 56, 48, 142, 13, WS_DISABLED),
    Field(NotesEdit, L"EDIT",
          L"Several lines, which wrap at words and scroll as soon as there are more of them than can be "
          L"seen.\r\n\r\nRepacked in May.\r\nNew seal ordered.\r\nTorque checked.",
          14, 65, 184, 51, ES_MULTILINE | ES_WANTRETURN | WS_VSCROLL),

    Group(L"Buttons", 6, 126, 200, 78),
    Control(ApplyButton, L"BUTTON", L"&Apply", 14, 138, 56, 14, BS_DEFPUSHBUTTON),
    Control(0, L"BUTTON", L"Cancel", 76, 138, 56, 14),
    Control(0, L"BUTTON", L"Disabled", 138, 138, 60, 14, WS_DISABLED),
    Control(PrintButton, L"BUTTON", L"Print", 14, 157, 56, 14),
    Control(PictureButton, L"BUTTON", L"Picture", 76, 157, 20, 14, BS_BITMAP),
    Control(EnabledCheck, L"BUTTON", L"Position enabled", 14, 176, 90, 10, BS_AUTOCHECKBOX),
    Control(0, L"BUTTON", L"Boost", 110, 176, 88, 10, BS_AUTOCHECKBOX),
    Control(ProfilingCheck, L"BUTTON", L"Profiling", 14, 189, 56, 10,
            BS_AUTOCHECKBOX | BS_LEFTTEXT | WS_DISABLED),

    Group(L"Labels", 6, 208, 200, 92),
    Label(L"Left", 14, 220, 60),
    Label(L"Centred", 76, 220, 60, SS_CENTER),
    Label(L"Right", 138, 220, 60, SS_RIGHT),
    Label(L"Too long for its place, so it ends with three dots", 14, 232, 120, SS_ENDELLIPSIS),
    Label(L"Disabled", 140, 232, 58, SS_RIGHT | WS_DISABLED),
    {.text = L"A label of several lines wraps at its words and begins at the top of its place.",
     .x = 14,
     .y = 245,
     .width = 184,
     .height = 18},
    {.id = InformationIcon, .x = 14, .y = 270, .width = 21, .height = 20, .style = SS_ICON},
    {.id = WarningIcon, .x = 44, .y = 270, .width = 21, .height = 20, .style = SS_ICON},
    {.id = ErrorIcon, .x = 74, .y = 270, .width = 21, .height = 20, .style = SS_ICON},
    {.id = ValveBitmap, .x = 140, .y = 270, .width = 21, .height = 20, .style = SS_BITMAP},

    Group(L"Choices", 212, 4, 200, 118),
    Label(L"Fieldbus:", 220, 18),
    Field(BusCombo, L"COMBOBOX", nullptr, 262, 16, 142, 13, CBS_DROPDOWNLIST),
    Label(L"Direction:", 220, 34),
    Field(LockedCombo, L"COMBOBOX", nullptr, 262, 32, 142, 13, CBS_DROPDOWNLIST | WS_DISABLED),
    Label(L"Serviced:", 220, 50),
    Field(DatePicker, L"SysDateTimePick32", nullptr, 262, 48, 142, 13),
    Field(FaultList, L"LISTBOX", nullptr, 220, 65, 184, 50, WS_VSCROLL),

    Group(L"Values", 212, 126, 200, 78),
    Control(SpeedTrack, L"msctls_trackbar32", nullptr, 220, 138, 156, 18),
    Control(LockedTrack, L"msctls_trackbar32", nullptr, 220, 160, 156, 18, WS_DISABLED),
    {.id = LoadProgress,
     .className = L"msctls_progress32",
     .x = 224,
     .y = 185,
     .width = 148,
     .height = 9,
     .style = PBS_SMOOTH},
    {.id = LevelProgress,
     .className = L"msctls_progress32",
     .x = 388,
     .y = 138,
     .width = 12,
     .height = 58,
     .style = PBS_SMOOTH | PBS_VERTICAL},

    Group(L"Tabs", 212, 208, 200, 92),
    Control(PageTabs, L"SysTabControl32", nullptr, 220, 220, 130, 72),
    Control(SideTabs, L"SysTabControl32", nullptr, 354, 220, 50, 72, TCS_VERTICAL | TCS_RIGHT),

    Group(L"Tree in a splitter", 418, 4, 200, 118),
    {.id = TreePane,
     .className = L"#32770",
     .x = 426,
     .y = 16,
     .width = 184,
     .height = 99,
     .exStyle = WS_EX_CONTROLPARENT},
    Group(L"Toolbar and status bar", 418, 126, 200, 78),
    {.id = Toolbar,
     .className = L"ToolbarWindow32",
     .x = 426,
     .y = 140,
     .width = 184,
     .height = 16,
     .style = TBSTYLE_TOOLTIPS},
    {.id = StatusBar, .className = L"msctls_statusbar32", .x = 426, .y = 180, .width = 184, .height = 14},
    Group(L"Menu and dialogs", 418, 208, 200, 32),
    Control(MenuButton, L"BUTTON", L"Menu...", 426, 220, 56, 14),
    Control(QuestionButton, L"BUTTON", L"Question...", 488, 220, 56, 14),
    Control(FileButton, L"BUTTON", L"Open file...", 550, 220, 60, 14),

    Group(L"Scroll bars", 418, 244, 200, 56),
    Field(0, L"EDIT",
          L"A text whose lines do not wrap is scrolled both ways as soon as it is wider than its place.\r\n"
          L"Second line\r\nThird line\r\nFourth line",
          426, 256, 184, 38, ES_MULTILINE | ES_AUTOHSCROLL | WS_HSCROLL | WS_VSCROLL),

    Group(L"Instruments", 6, 304, 612, 152),
    Label(L"Torque", 14, 320),
    Instrument(sevenSegment, "Value=42.5\nSegmentColor=0x2222AC", 56, 315, 45, 17),
    Label(L"Position", 14, 340),
    Instrument(sevenSegment, "Value=-7\nSegmentColor=0x00FF00", 56, 335, 45, 17),
    Label(L"Analogue", 14, 360),
    Instrument(sevenSegment, "SegmentColor=0", 56, 355, 45, 17),
    Label(L"Outputs", 14, 380),
    Instrument(ledRound, "On=1\nGlossy=1", 56, 379, 11, 10),
    Instrument(ledRound, "On=0\nGlossy=1", 70, 379, 11, 10),
    Instrument(ledRound, "On=1\nOnColor=0x0000FF\nGlossy=1", 84, 379, 11, 10),
    Label(L"Remote", 14, 396),
    Label(L"Yes", 56, 396, 14),
    Instrument(switchToggle, "On=0\nKnobWidth=20", 72, 395, 33, 9),
    Label(L"No", 109, 396, 14),
    Label(L"Jammed", 14, 409),
    Label(L"Yes", 56, 409, 14),
    Instrument(switchToggle, "On=1\nKnobWidth=20", 72, 408, 33, 9),
    Label(L"No", 109, 409, 14),
    Instrument(linearGauge, "Position=62\nColor=0x00C000", 132, 315, 150, 22),
    Instrument(linearGauge, "Position=85\nPositionMaximum=120\nLowerLimit=40\nColor=0x2222AC", 132, 343, 150,
               22),
    Instrument(linearGauge, "Position=85\nActive=0", 132, 371, 150, 22),
    Instrument(spectrumDisplay, "BarCount=11\nBarWidth=12\nBarSpacing=2\nBarColor=0x2222AC\nScaleMaximum=120",
               146, 399, 120, 50, Spectrum),
    Instrument(stripChart, "", 296, 315, 314, 134, Chart),
};

inline constexpr DialogTemplate dialogs[] = {
    {.id = 100,
     .caption = L"Gallery",
     .width = 624,
     .height = 462,
     .style = WS_CAPTION | WS_THICKFRAME,
     .controls = controls},
};

// On a grid of 16 x 16 (see platform/window/DrawnPicture.h).
inline constexpr std::string_view valvePicture =
    "area #2C6FAF 1 5 1 13 8 9\narea #2C6FAF 15 5 15 13 8 9\nbox #2C6FAF 7 3 9 9\nbox #6E6E6E 4 2 12 4\n";
inline constexpr std::string_view folderPicture =
    "area #E0A030 1 3 6 3 8 5 15 5 15 13 1 13\nbox #F2C45A 1 6 15 13\n";
inline constexpr std::string_view printerPicture =
    "box #FFFFFF 4 1 12 6\nbox #6E6E6E 1 6 15 12\nbox #FFFFFF 4 9 12 15\nline #6E6E6E 1 5 11 11 11\n"
    "line #6E6E6E 1 5 13 11 13\n";

enum Picture : int { ValvePicture = 1, FolderPicture, PrinterPicture };
inline constexpr PictureResource pictures[] = {
    {ValvePicture, IMAGE_ICON, valvePicture},
    {ValvePicture, IMAGE_BITMAP, valvePicture},
    {FolderPicture, IMAGE_ICON, folderPicture},
    {PrinterPicture, IMAGE_ICON, printerPicture},
};

}  // namespace gallery
