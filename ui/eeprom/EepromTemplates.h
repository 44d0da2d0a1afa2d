#pragma once

#include "platform/atl/DialogRows.h"
#include "platform/window/EditMessages.h"

// What stands where on the two EEPROM pages.

inline constexpr int extractDialog = 211;
inline constexpr int viewDialog = 215;

enum ExtractControlId : int {
    TargetLabel = 213,
    TargetBox = 214,
    TargetBrowseButton = 216,
    UploadButton = 217,
    CancelButton = 218,
};

enum ViewControlId : int {
    FileBox = 205,
    FileBrowseButton = 207,
    FileLabel = 210,
    BackButton = 212,
    ContentBox = 219,
};

namespace rows {

inline constexpr DWORD readOnly = ES_READONLY | ES_AUTOHSCROLL | WS_BORDER;

inline constexpr DialogControl extractControls[] = {
    Label(L"Save to file:", 11, 17, 79, SS_LEFT, TargetLabel),
    Control(TargetBox, L"EDIT", nullptr, 11, 33, 200, 14, readOnly),
    Control(TargetBrowseButton, L"BUTTON", L"Browse...", 220, 33, 85, 14),
    Control(UploadButton, L"BUTTON", L"Upload from device", 11, 61, 85, 14),
    Control(CancelButton, L"BUTTON", L"Cancel upload", 125, 61, 85, 14),
};

inline constexpr DialogControl viewControls[] = {
    Label(L"File:", 7, 15, 79, SS_LEFT, FileLabel),
    Control(FileBox, L"EDIT", nullptr, 7, 31, 199, 14, readOnly),
    Control(FileBrowseButton, L"BUTTON", L"Browse...", 216, 31, 85, 14),
    Control(ContentBox, L"EDIT", nullptr, 7, 52, 293, 235,
            readOnly | ES_MULTILINE | ES_AUTOVSCROLL | WS_VSCROLL | WS_HSCROLL),
    Control(BackButton, L"BUTTON", L"Back", 7, 294, 85, 14),
};

}  // namespace rows
