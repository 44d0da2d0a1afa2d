#pragma once

#include "platform/system/Types.h"

// What the DTM tells its open user interfaces through IUpdateUI::UpdateUI: a kind and a text, which is empty
// where nothing else is said. Results are "Success", "Canceled" or "Error".

// All controls.
inline constexpr LONG UI_NOTIFY_DTMINFO = 1;  // a DTMInfo element with the one attribute that has changed
inline constexpr LONG UI_NOTIFY_CONSISTENCY_PROGRESS = 140;  // percent
inline constexpr LONG UI_NOTIFY_CONSISTENCY_START = 141;
inline constexpr LONG UI_NOTIFY_CONSISTENCY_RESULT = 142;  // "success", "canceled" or "error"
inline constexpr LONG UI_NOTIFY_DOWNLOAD_STARTED = 500;
inline constexpr LONG UI_NOTIFY_UPLOAD_STARTED = 501;
inline constexpr LONG UI_NOTIFY_DOWNLOAD_FINISHED = 502;   // result
inline constexpr LONG UI_NOTIFY_UPLOAD_FINISHED = 503;     // result
inline constexpr LONG UI_NOTIFY_EDIT_ACTION = 1600;        // the MethodPage of the running edit action
inline constexpr LONG UI_NOTIFY_DISCONNECT_ACTION = 1601;  // the edit action has ended
inline constexpr LONG UI_NOTIFY_OBSERVE_LIST_CHANGED = 1700;

// The controls registered with the memory of a parameter; the text is the parameter's id.
inline constexpr LONG UI_NOTIFY_VALUE_STORED = 100;
inline constexpr LONG UI_NOTIFY_DESCRIPTION_CHANGED =
    110;                                              // label, help, unit, range, visibility or handling
inline constexpr LONG UI_NOTIFY_REFRESH = 120;        // no id: edits have been applied
inline constexpr LONG UI_NOTIFY_VALUE_CHANGED = 130;  // as the parameter's change handling has reported it

// The controls registered with the offline or the online memory.
inline constexpr LONG UI_NOTIFY_DEVICE_IMAGE_OFFLINE = 1000;
inline constexpr LONG UI_NOTIFY_DEVICE_IMAGE_ONLINE = 1001;

// The online user interfaces.
inline constexpr LONG UI_NOTIFY_IDENTITY_CHECK_START = 150;
inline constexpr LONG UI_NOTIFY_IDENTITY_CHECK_END = 151;  // "1" confirmed, "2" failed
inline constexpr LONG UI_NOTIFY_WRITE_LIST_FAILED = 552;   // who has asked; it stopped at the first failure
inline constexpr LONG UI_NOTIFY_WRITE_LIST_DONE = 553;     // who has asked

// The control that runs the method, or all.
inline constexpr LONG UI_NOTIFY_METHOD_PAGE = 5000;  // the MethodPage to show
inline constexpr LONG UI_NOTIFY_METHOD_END = 5001;

// "PemrithExtract.UICtrl.Upload"; the text is the file's name.
inline constexpr LONG UI_NOTIFY_DATALOGGER_UPLOAD_DONE = 3100;
inline constexpr LONG UI_NOTIFY_DATALOGGER_UPLOAD_FAILED = 3101;
inline constexpr LONG UI_NOTIFY_DATALOGGER_RESET_DONE = 3102;    // no text
inline constexpr LONG UI_NOTIFY_DATALOGGER_RESET_FAILED = 3103;  // no text
inline constexpr LONG UI_NOTIFY_DATALOGGER_DEFAULT_NAME = 3104;
inline constexpr LONG UI_NOTIFY_DATALOGGER_UPLOAD_CANCELLED = 3105;
inline constexpr LONG UI_NOTIFY_DATALOGGER_PROGRESS = 3106;        // the progress value
inline constexpr LONG UI_NOTIFY_DATALOGGER_BUILD_STARTED = 3107;   // "0"
inline constexpr LONG UI_NOTIFY_DATALOGGER_BUILD_FINISHED = 3108;  // "0"
inline constexpr LONG UI_NOTIFY_DATALOGGER_READ_FINISHED = 3109;   // "0"

// "Simbrel.UICtrl.Upload"; the text is the file's name.
inline constexpr LONG UI_NOTIFY_EEPROM_UPLOAD_DONE = 3200;
inline constexpr LONG UI_NOTIFY_EEPROM_UPLOAD_FAILED = 3201;
inline constexpr LONG UI_NOTIFY_EEPROM_DEFAULT_NAME = 3202;
inline constexpr LONG UI_NOTIFY_EEPROM_UPLOAD_CANCELLED = 3203;

// User interfaces that come from elsewhere.
inline constexpr LONG UI_NOTIFY_EXPLORER_VIEW = 3;  // "Fentaro.ExplorerView"
inline constexpr LONG UI_NOTIFY_CHANNEL_PROTECTION =
    600;  // "TalvexDPV0Config.UICtrl": "0" when protected, or "1"
