#include "dtm/DtmSpecific/ParameterTable.h"

#include <algorithm>

#include "DeviceModel/PrimitiveParameter.h"
#include "DeviceModel/ValueTypes.h"
#include "dtm/runtime/BaseException.h"

namespace {

using namespace ValueType;
using enum CPrimitiveParameter::Handling;
using enum EntryKeys;

constexpr bool shown = true;
constexpr bool hidden = false;

constexpr wchar_t noUnit[] = L"";
constexpr wchar_t percent[] = L"unit_1342";
constexpr wchar_t celsius[] = L"unit_1001";
constexpr wchar_t seconds[] = L"sec";

constexpr ParameterNotes refreshing{.refreshing = true};
constexpr ParameterNotes noHelp{.help = L""};

// An entry in braces has another number in its text key than its value.
// clang-format off
constexpr ParameterRow parameters[] = {
    // Configuration and identity
    //id name                                   type    default  range       scale  shown   access     entries             unit     notes
    { 4, L"var_Device_Type",                    Enum8,  0,       {},         1,     shown,  ReadWrite, {descr, {0, 1, 2}}, noUnit,  {.label = L"var_Device_Type_Label", .help = L""}},
    { 5, L"var_Limited_Range_Position_Minimum", UInt8,  0,       {0, 100},   1,     shown,  ReadWrite, {},                 percent},
    { 6, L"var_Limited_Range_Position_Maximum", UInt8,  100,     {0, 100},   1,     shown,  ReadWrite, {},                 percent},
    { 7, L"var_Deadband",                       UInt8,  50,      {0, 255},   0.1,   shown,  ReadWrite, {},                 percent, {.format = L"%3.1f"}},
    { 8, L"var_Hysteresis",                     UInt8,  20,      {0, 255},   0.1,   shown,  ReadWrite, {},                 percent, {.format = L"%3.1f"}},
    { 9, L"var_Slow_Mode_Range",                UInt8,  5,       {0, 100},   1,     hidden, ReadWrite, {},                 percent},
    {10, L"var_Motion_Inhibit_Time",            UInt8,  5,       {0, 255},   1,     shown,  ReadWrite, {},                 seconds},
    {11, L"var_Manual_Movement_Travel",         UInt8,  10,      {0, 100},   1,     shown,  ReadWrite, {},                 percent},
    {12, L"var_Valve_Jammed_Time",              UInt8,  5,       {0, 255},   1,     shown,  ReadWrite, {},                 seconds},
    {13, L"var_Watchdog_Timeout",               UInt8,  10,      {0, 255},   1,     shown,  ReadWrite, {},                 seconds},
    {14, L"var_Profibus_Fault_Mode",            Enum8,  0,       {},         1,     shown,  ReadWrite, {hex2, {0, 1, 3, 5, 7}}},
    {15, L"var_Communications_Lost_Position",   UInt8,  0,       {0, 100},   1,     shown,  ReadWrite, {},                 percent},
    {16, L"var_Communications_Fault_Timer",     UInt8,  255,     {0, 255},   1,     shown,  ReadWrite, {},                 seconds},
    {17, L"var_Auxiliary_Input_Mask",           UInt8,  15,      {0, 255},   1,     shown,  ReadWrite, {},                 noUnit,  {.format = L"%02X"}},
    {18, L"var_Datalogger_Disable",             Enum8,  0,       {},         1,     shown,  ReadWrite, {hex2, {0, 1}}},
    {19, L"var_ESD",                            Enum8,  0,       {},         1,     shown,  ReadWrite, {hex2, {0, 1}}},
    {20, L"var_Redundancy",                     Enum16, 0,       {},         1,     hidden, ReadWrite, {hex2, {0, 1, 2, 3}}},
    {21, L"var_Part_Stroke_position",           UInt8,  90,      {0, 100},   1,     shown,  ReadWrite, {},                 percent},
    {22, L"var_Part_Stroke_Limit",              Enum8,  1,       {},         1,     shown,  ReadWrite, {dec, {0, 1}}},
    {23, L"var_Part_Stroke_timeout",            UInt16, 300,     {0, 32767}, 1,     shown,  ReadWrite, {},                 seconds},
    {24, L"var_Actuator_Type",                  Enum8,  0,       {},         1,     shown,  ReadWrite, {dec, {0, 2, 5, 6, 8, 9, 10, 11, 12, 13, 14, 17, 18, 20, 21, 22, 23}}},
    {25, L"var_Actuator_Tag_data",              Ascii,  {},      {},         1,     shown,  ReadWrite, {},                 noUnit,  {.length = 12, .text = L"Talvex_label"}},
    {26, L"var_ZEB_software_version",           Ascii,  {},      {},         1,     shown,  Read,      {},                 noUnit,  {.length = 12, .text = L"var_ZEB_software_version_Default"}},
    {27, L"var_VORT_software_version",          Ascii,  {},      {},         1,     shown,  Read,      {},                 noUnit,  {.length = 12, .text = L"var_VORT_software_version_Default"}},
    {28, L"var_Field_Interface_type",           Enum16, 2,       {},         1,     shown,  Read,      {dec, {0, 1, 2, 3, 4, 21}}},
    {29, L"var_Unlock_data_for_FDT",            Enum16, 1,       {},         1,     shown,  ReadWrite, {dec, {0, 1}}},
    {30, L"var_ACTCON",                         Enum16, 1,       {},         1,     shown,  Write,     {hex4, {{0, 1}, 1, 2, 4, 8, 16, 32}}},
    {31, L"var_POS_DV",                         UInt16, {},      {0, 1000},  0.1,   shown,  Read,      {},                 percent, {.refreshing = true, .format = L"%3.1f"}},

    // Control flags and status bits
    //id name                                               type   default  range  scale  shown   access     entries                    unit    notes
    {32, L"var_Additional_Control_Flags_Reset_datalogger",  Enum8, {},      {},    1,     shown,  ReadWrite, {dec, {0, 1}},             noUnit, refreshing},
    {33, L"var_Additional_Control_Flags_Clear_close_start", Enum8, {},      {},    1,     shown,  ReadWrite, {dec, {0, 1}},             noUnit, refreshing},
    {34, L"var_Additional_Control_Flags_Clear_open_start",  Enum8, {},      {},    1,     shown,  ReadWrite, {dec, {0, 1}},             noUnit, refreshing},
    {35, L"var_Additional_Control_Flags_DO4",               Enum8, {},      {},    1,     hidden, ReadWrite, {dec, {0, 1}},             noUnit, refreshing},
    {36, L"var_Additional_Control_Flags_DO3",               Enum8, {},      {},    1,     hidden, ReadWrite, {dec, {0, 1}},             noUnit, refreshing},
    {37, L"var_Additional_Control_Flags_DO2",               Enum8, {},      {},    1,     hidden, ReadWrite, {dec, {0, 1}},             noUnit, refreshing},
    {38, L"var_Additional_Control_Flags_DO1",               Enum8, {},      {},    1,     hidden, ReadWrite, {dec, {0, 1}},             noUnit, refreshing},
    {39, L"var_IDATA1_Local_selected",                      Enum8, {},      {},    1,     shown,  Read,      {noYes, {0, 1}},           noUnit, refreshing},
    {40, L"var_IDATA1_Local_Stop_selected",                 Enum8, {},      {},    1,     shown,  Read,      {noYes, {0, 1}},           noUnit, refreshing},
    {41, L"var_IDATA1_Remote_selected",                     Enum8, {},      {},    1,     shown,  Read,      {noYes, {0, 1}},           noUnit, refreshing},
    {42, L"var_IDATA1_Running_Open",                        Enum8, {},      {},    1,     shown,  Read,      {noYes, {0, 1}},           noUnit, refreshing},
    {43, L"var_IDATA1_Running_Closed",                      Enum8, {},      {},    1,     shown,  Read,      {noYes, {0, 1}},           noUnit, refreshing},
    {44, L"var_IDATA1_Open_Limit",                          Enum8, {},      {},    1,     shown,  Read,      {noYes, {0, 1}},           noUnit, refreshing},
    {45, L"var_IDATA1_Close_Limit",                         Enum8, {},      {},    1,     shown,  Read,      {noYes, {0, 1}},           noUnit, refreshing},
    {46, L"var_IDATA1_Actuator_Moving",                     Enum8, {},      {},    1,     shown,  Read,      {noYes, {0, 1}},           noUnit, refreshing},
    {47, L"var_IDATA2_Watchdog_Recovery",                   Enum8, {},      {},    1,     shown,  Read,      {noYes, {{0, 1}, {1, 0}}}, noUnit, refreshing},
    {48, L"var_IDATA2_Positioner_Moving_actuator",          Enum8, {},      {},    1,     shown,  Read,      {noYes, {0, 1}},           noUnit, refreshing},
    {49, L"var_IDATA2_Moving_Inhibited",                    Enum8, {},      {},    1,     shown,  Read,      {noYes, {0, 1}},           noUnit, refreshing},
    {50, L"var_IDATA2_Valve_Moving_by_Hand",                Enum8, {},      {},    1,     shown,  Read,      {noYes, {0, 1}},           noUnit, refreshing},
    {51, L"var_IDATA2_Valve_Jammed",                        Enum8, {},      {},    1,     shown,  Read,      {noYes, {0, 1}},           noUnit, refreshing},
    {52, L"var_IDATA2_Valve_Obstructed",                    Enum8, {},      {},    1,     shown,  Read,      {noYes, {0, 1}},           noUnit, refreshing},
    {53, L"var_IDATA2_Monitor_Relay",                       Enum8, {},      {},    1,     shown,  Read,      {offOn, {0, 1}},           noUnit, refreshing},
    {54, L"var_IDATA2_Thermostat_Tripped",                  Enum8, {},      {},    1,     shown,  Read,      {noYes, {0, 1}},           noUnit, refreshing},
    {55, L"var_IDATA3_Slow_mode",                           Enum8, {},      {},    1,     hidden, Read,      {offOn, {0, 1}},           noUnit, refreshing},
    {56, L"var_IDATA3_DI_4",                                Enum8, {},      {},    1,     hidden, Read,      {offOn, {0, 1}},           noUnit, refreshing},
    {57, L"var_IDATA3_DI_3",                                Enum8, {},      {},    1,     hidden, Read,      {offOn, {0, 1}},           noUnit, refreshing},
    {58, L"var_IDATA3_DI_2",                                Enum8, {},      {},    1,     hidden, Read,      {offOn, {0, 1}},           noUnit, refreshing},
    {59, L"var_IDATA3_DI_1",                                Enum8, {},      {},    1,     hidden, Read,      {offOn, {0, 1}},           noUnit, refreshing},
    {60, L"var_IDATA3_Close_Interlock_input",               Enum8, {},      {},    1,     hidden, Read,      {},                        noUnit, refreshing},
    {61, L"var_IDATA3_Open_Interlock_input",                Enum8, {},      {},    1,     hidden, Read,      {dec, {0, 1}},             noUnit, refreshing},
    {62, L"var_IDATA3_Battery_Low",                         Enum8, {},      {},    1,     hidden, Read,      {noYes, {0, 1}},           noUnit, refreshing},
    {63, L"var_IDATA4_Common_Address",                      Enum8, {},      {},    1,     shown,  Read,      {dec, {0, 1}},             noUnit, refreshing},
    {64, L"var_IDATA4_Redundant_Module",                    Enum8, {},      {},    1,     shown,  Read,      {dec, {0, 1}},             noUnit, refreshing},
    {65, L"var_IDATA4_Future_use",                          Enum8, {},      {},    1,     hidden, Read,      {descr, {0, 1}},           noUnit, {.refreshing = true, .label = L"var_IDATA4_Future_LABEL", .help = L"var_IDATA4_Future_HELP"}},
    {66, L"var_IDATA4_Part_stroke_error",                   Enum8, {},      {},    1,     shown,  Read,      {noYes, {0, 1}},           noUnit, refreshing},
    {67, L"var_IDATA4_Partial_Stroking",                    Enum8, {},      {},    1,     shown,  Read,      {noYes, {0, 1}},           noUnit, refreshing},
    {68, L"var_IDATA4_Control_Contention",                  Enum8, {},      {},    1,     shown,  Read,      {noYes, {0, 1}},           noUnit, refreshing},
    {69, L"var_IDATA4_Channel_Mode",                        Enum8, {},      {},    1,     shown,  Read,      {dec, {0, 1}},             noUnit, refreshing},
    {70, L"var_IDATA4_Locked",                              Enum8, {},      {},    1,     shown,  Read,      {noYes, {0, 1}},           noUnit, refreshing},

    // Process values, torque settings and torque profile
    //id  name                                   type    default  range            scale  shown   access     entries        unit     notes
    { 71, L"var_TORQUE",                         UInt16, {},      {0, 120},        1,     hidden, Read,      {},            percent, {.refreshing = true, .format = L"%3.1f"}},
    { 72, L"var_POSITION",                       UInt16, {},      {0, 1000},       0.1,   shown,  Read,      {},            percent, {.refreshing = true, .format = L"%3.1f"}},
    { 73, L"var_TEMPER",                         Int16,  {},      {-100, 150},     1,     hidden, Read,      {},            celsius, refreshing},
    { 74, L"var_Analogue_Input_max",             UInt16, {},      {0, 1000},       1,     hidden, ReadWrite},
    { 75, L"var_ANALOG",                         UInt16, {},      {0, 1000},       0.1,   hidden, Read,      {},            percent, {.refreshing = true, .format = L"%3.1f", .help = L""}},
    { 76, L"var_Configure_Data_Exchange_Data",   Enum16, 0,       {},              1,     shown,  Read,      {dec, {0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10}}},
    { 77, L"var_Close_Torque_Profiling",         Enum16, {},      {},              1,     shown,  Read,      {dec, {0, 1}}, noUnit,  noHelp},
    { 78, L"var_Close_Torque_Set",               UInt16, 40,      {40, 120},       1,     shown,  Read,      {},            noUnit,  {.postRead = 20000}},
    { 79, L"var_Open_Torque_Profiling",          Enum16, {},      {},              1,     shown,  Read,      {dec, {0, 1}}, noUnit,  noHelp},
    { 80, L"var_Open_Torque_Set",                UInt16, 40,      {40, 120},       1,     shown,  Read,      {},            noUnit,  {.postRead = 20001}},
    { 81, L"var_Open_Torque_Boost_local",        Enum8,  {},      {},              1,     shown,  ReadWrite, {dec, {0, 1}}, noUnit,  noHelp},
    { 82, L"var_Close_Torque_Boost_local",       Enum8,  {},      {},              1,     shown,  ReadWrite, {dec, {0, 1}}, noUnit,  noHelp},
    { 83, L"var_Close_Torque_Set_local",         UInt16, {},      {40, 120},       1,     shown,  ReadWrite},
    { 84, L"var_Open_Torque_Set_local",          UInt16, {},      {40, 120},       1,     shown,  ReadWrite},
    { 85, L"var_Torque_at_0_open_direction",     UInt16, {},      {0, 120},        1,     shown,  Read,      {},            noUnit,  refreshing},
    { 86, L"var_Torque_at_10_open_direction",    UInt16, {},      {0, 120},        1,     shown,  Read,      {},            noUnit,  refreshing},
    { 87, L"var_Torque_at_20_open_direction",    UInt16, {},      {0, 120},        1,     shown,  Read,      {},            noUnit,  refreshing},
    { 88, L"var_Torque_at_30_open_direction",    UInt16, {},      {0, 120},        1,     shown,  Read,      {},            noUnit,  refreshing},
    { 89, L"var_Torque_at_40_open_direction",    UInt16, {},      {0, 120},        1,     shown,  Read,      {},            noUnit,  refreshing},
    { 90, L"var_Torque_at_50_open_direction",    UInt16, {},      {0, 120},        1,     shown,  Read,      {},            noUnit,  refreshing},
    { 91, L"var_Torque_at_60_open_direction",    UInt16, {},      {0, 120},        1,     shown,  Read,      {},            noUnit,  refreshing},
    { 92, L"var_Torque_at_70_open_direction",    UInt16, {},      {0, 120},        1,     shown,  Read,      {},            noUnit,  refreshing},
    { 93, L"var_Torque_at_80_open_direction",    UInt16, {},      {0, 120},        1,     shown,  Read,      {},            noUnit,  refreshing},
    { 94, L"var_Torque_at_90_open_direction",    UInt16, {},      {0, 120},        1,     shown,  Read,      {},            noUnit,  refreshing},
    { 95, L"var_Torque_at_100_open_direction",   UInt16, {},      {0, 120},        1,     shown,  Read,      {},            noUnit,  refreshing},
    { 96, L"var_Torque_at_0_close_direction",    UInt16, {},      {0, 120},        1,     shown,  Read,      {},            noUnit,  refreshing},
    { 97, L"var_Torque_at_10_close_direction",   UInt16, {},      {0, 120},        1,     shown,  Read,      {},            noUnit,  refreshing},
    { 98, L"var_Torque_at_20_close_direction",   UInt16, {},      {0, 120},        1,     shown,  Read,      {},            noUnit,  refreshing},
    { 99, L"var_Torque_at_30_close_direction",   UInt16, {},      {0, 120},        1,     shown,  Read,      {},            noUnit,  refreshing},
    {100, L"var_Torque_at_40_close_direction",   UInt16, {},      {0, 120},        1,     shown,  Read,      {},            noUnit,  refreshing},
    {101, L"var_Torque_at_50_close_direction",   UInt16, {},      {0, 120},        1,     shown,  Read,      {},            noUnit,  refreshing},
    {102, L"var_Torque_at_60_close_direction",   UInt16, {},      {0, 120},        1,     shown,  Read,      {},            noUnit,  refreshing},
    {103, L"var_Torque_at_70_close_direction",   UInt16, {},      {0, 120},        1,     shown,  Read,      {},            noUnit,  refreshing},
    {104, L"var_Torque_at_80_close_direction",   UInt16, {},      {0, 120},        1,     shown,  Read,      {},            noUnit,  refreshing},
    {105, L"var_Torque_at_90_close_direction",   UInt16, {},      {0, 120},        1,     shown,  Read,      {},            noUnit,  refreshing},
    {106, L"var_Torque_at_100_close_direction",  UInt16, {},      {0, 120},        1,     shown,  Read,      {},            noUnit,  refreshing},
    {107, L"var_Close_Contactor_counts",         UInt32, {},      {0, 4294967295}, 1,     shown,  Read,      {},            noUnit,  refreshing},
    {108, L"var_Open_Contactor_count",           UInt32, {},      {0, 4294967295}, 1,     shown,  Read,      {},            noUnit,  refreshing},
    {109, L"var_Parameterisation_Date",          Ascii,  {},      {},              1,     shown,  ReadWrite, {},            noUnit,  {.length = 8}},
    {110, L"var_Torq_Prof_open_quadratic",       Int16,  0,       {-128, 127},     1,     hidden, Read},
    {111, L"var_Torq_Prof_open_linear",          Int16,  1,       {-128, 127},     1,     hidden, Read},
    {112, L"var_Torq_Prof_open_constant",        Int16,  1,       {-128, 127},     1,     hidden, Read},
    {113, L"var_Torq_Prof_open_stall_position",  UInt16, 0,       {0, 100},        1,     hidden, Read,      {},            percent},
    {114, L"var_Torq_Prof_close_quadratic",      Int16,  0,       {-128, 127},     1,     hidden, Read},
    {115, L"var_Torq_Prof_close_linear",         Int16,  1,       {-128, 127},     1,     hidden, Read},
    {116, L"var_Torq_Prof_close_constant",       Int16,  1,       {-128, 127},     1,     hidden, Read},
    {117, L"var_Torq_Prof_close_stall_position", UInt16, 0,       {0, 100},        1,     hidden, Read,      {},            percent},

    // Relays
    //id  name                      type    default  range     scale  shown   access     entries  unit
    {118, L"var_Afun_relay_1",      Enum16, {},      {},       1,     hidden, ReadWrite},
    {119, L"var_NONC_Afun_relay_1", Enum8,  {},      {},       1,     shown,  ReadWrite, {dec, {0, 1}}},
    {120, L"var_Afun_relay_2",      Enum16, {},      {},       1,     hidden, ReadWrite},
    {121, L"var_NONC_Afun_relay_2", Enum8,  {},      {},       1,     shown,  ReadWrite, {dec, {0, 1}}},
    {122, L"var_Afun_relay_3",      Enum16, {},      {},       1,     hidden, ReadWrite},
    {123, L"var_NONC_Afun_relay_3", Enum8,  {},      {},       1,     shown,  ReadWrite, {dec, {0, 1}}},
    {124, L"var_Afun_relay_4",      Enum16, {},      {},       1,     hidden, ReadWrite},
    {125, L"var_NONC_Afun_relay_4", Enum8,  {},      {},       1,     shown,  ReadWrite, {dec, {0, 1}}},
    {126, L"var_position_relay_1",  UInt16, 0,       {0, 100}, 1,     hidden, ReadWrite, {},      percent},
    {127, L"var_position_relay_2",  UInt16, 0,       {0, 100}, 1,     hidden, ReadWrite, {},      percent},
    {128, L"var_position_relay_3",  UInt16, 0,       {0, 100}, 1,     hidden, ReadWrite, {},      percent},
    {129, L"var_position_relay_4",  UInt16, 0,       {0, 100}, 1,     hidden, ReadWrite, {},      percent},
    {130, L"var_Afun_relay_5",      Enum16, {},      {},       1,     hidden, ReadWrite},
    {131, L"var_NONC_Afun_relay_5", Enum8,  {},      {},       1,     hidden, ReadWrite, {dec, {0, 1}}},
    {132, L"var_Afun_relay_6",      Enum16, {},      {},       1,     hidden, ReadWrite},
    {133, L"var_NONC_Afun_relay_6", Enum8,  {},      {},       1,     hidden, ReadWrite, {dec, {0, 1}}},
    {134, L"var_Afun_relay_7",      Enum16, {},      {},       1,     hidden, ReadWrite},
    {135, L"var_NONC_Afun_relay_7", Enum8,  {},      {},       1,     hidden, ReadWrite, {dec, {0, 1}}},
    {136, L"var_Afun_relay_8",      Enum16, {},      {},       1,     hidden, ReadWrite},
    {137, L"var_NONC_Afun_relay_8", Enum8,  {},      {},       1,     hidden, ReadWrite, {dec, {0, 1}}},
    {138, L"var_position_relay_5",  UInt16, 0,       {0, 100}, 1,     hidden, ReadWrite, {},      percent},
    {139, L"var_position_relay_6",  UInt16, 0,       {0, 100}, 1,     hidden, ReadWrite, {},      percent},
    {140, L"var_position_relay_7",  UInt16, 0,       {0, 100}, 1,     hidden, ReadWrite, {},      percent},
    {141, L"var_position_relay_8",  UInt16, 0,       {0, 100}, 1,     hidden, ReadWrite, {},      percent},

    // Configuration words, emergency shut-down, limits and interrupter timer
    //id  name                                  type    default  range            scale  shown   access     entries                  unit    notes
    {142, L"var_KONFIG_0",                      Enum8,  0,       {},              1,     shown,  Read,      {descr, {0, 1}},         noUnit, {.label = L"var_KONFIG_0_Label", .help = L""}},
    {143, L"var_KONFIG_1",                      Enum8,  0,       {},              1,     shown,  Read,      {descr, {0, 1}},         noUnit, {.label = L"var_KONFIG_1_Label", .help = L""}},
    {144, L"var_KONFIG_4",                      Enum8,  0,       {},              1,     shown,  Read,      {descr, {0, 1}},         noUnit, {.label = L"var_KONFIG_4_Label", .help = L""}},
    {145, L"var_KONFIG_12",                     Enum8,  0,       {},              1,     shown,  Read,      {descr, {0, 1, 16, 17}}, noUnit, {.label = L"var_KONFIG_12_Label", .help = L""}},
    {146, L"var_XCONFIG_0",                     Enum8,  0,       {},              1,     shown,  Read,      {noYes, {0, 1}},         noUnit, {.label = L"var_XCONFIG_0_Label", .help = L""}},
    {147, L"var_XCONFIG_1",                     Enum8,  0,       {},              1,     shown,  Read,      {noYes, {0, 1}},         noUnit, {.label = L"var_XCONFIG_1_Label", .help = L""}},
    {148, L"var_CLCONFIG_0",                    Enum8,  0,       {},              1,     shown,  Read,      {descr, {0, 1}},         noUnit, {.label = L"var_CLCONFIG_0_Label", .help = L""}},
    {149, L"var_CLCONFIG_10",                   Enum8,  0,       {},              1,     shown,  Read,      {descr, {0, 1}},         noUnit, {.label = L"var_CLCONFIG_10_Label", .help = L""}},
    {150, L"var_CLCONFIG_11_12",                Enum8,  0,       {},              1,     shown,  Read,      {descr, {0, 1, 2, 3}},   noUnit, {.label = L"var_CLCONFIG_11_12_Label", .help = L""}},
    {151, L"var_CLCONFIG_15",                   Enum8,  0,       {},              1,     shown,  ReadWrite, {descr, {0, 1}},         noUnit, {.label = L"var_CLCONFIG_15_Label", .help = L""}},
    {152, L"var_ESD_Direction",                 Enum16, {},      {},              1,     shown,  ReadWrite, {dec, {0, 1, 2, 3}},     noUnit, noHelp},
    {153, L"var_ESD_Polarity",                  Enum16, {},      {},              1,     shown,  ReadWrite, {dec, {{0, 1}, {1, 0}}}, noUnit, noHelp},
    {154, L"var_ESD_interlock_bypass",          Enum16, {},      {},              1,     shown,  ReadWrite, {dec, {0, 1}},           noUnit, noHelp},
    {155, L"var_ESD_Thermostat_bypass",         Enum16, {},      {},              1,     shown,  ReadWrite, {dec, {0, 1}},           noUnit, noHelp},
    {156, L"var_2_wire_priority",               Enum16, {},      {},              1,     shown,  ReadWrite, {dec, {0, 1, 3}},        noUnit, noHelp},
    {157, L"var_Interlock_enable_disable",      Enum16, {},      {},              1,     shown,  Read,      {dec, {0, 1}},           noUnit, noHelp},
    {158, L"var_Open_limit_position",           UInt32, {},      {0, 4294967295}, 1,     shown,  Read,      {},                      noUnit, {.postRead = 20002}},
    {159, L"var_KX_turns",                      UInt32, {},      {0, 4294967295}, 1,     hidden, None,      {},                      noUnit, {.label = L"var_KX_turns_Label", .help = L"Number of complete turns of the actuator shaft", .transmittable = false}},
    {160, L"var_Interrupter_timer_start_limit", Enum8,  {},      {},              1,     hidden, Read,      {dec, {0, 1}},           noUnit, noHelp},
    {161, L"var_Int_timer_space",               UInt16, {},      {1, 99},         1,     hidden, ReadWrite, {},                      seconds},
    {162, L"var_Int_timer_mark",                UInt16, {},      {1, 99},         1,     hidden, ReadWrite, {},                      seconds},
    {163, L"var_Int_timer_act_opening_below",   UInt16, {},      {0, 100},        1,     hidden, ReadWrite, {},                      percent},
    {164, L"var_Int_timer_act_closeing_below",  UInt16, {},      {0, 100},        1,     hidden, ReadWrite, {},                      percent},
    {165, L"var_KXUBITS",                       Enum16, {},      {},              1,     shown,  Read,      {dec, {0, {16, 1}}},     noUnit, noHelp},

    // Texts that identify the actuator
    //id  name                                   type   default  range  scale  shown  access  entries  unit    notes
    {166, L"var_Actuator_ID_Main_data",          Ascii, {},      {},    1,     shown, Read,   {},      noUnit, {.length = 16, .text = L"var_Actuator_ID_Main_data_Default"}},
    {167, L"var_Actuator_ID_Local_data",         Ascii, {},      {},    1,     shown, Read,   {},      noUnit, {.length = 16, .text = L"var_Actuator_ID_Local_data_Default"}},
    {168, L"var_Actuator_ID_Resolver_data",      Ascii, {},      {},    1,     shown, Read,   {},      noUnit, {.length = 16, .text = L"var_Actuator_ID_Resolver_data_Default"}},
    {169, L"var_Actuator_ID_Power_data",         Ascii, {},      {},    1,     shown, Read,   {},      noUnit, {.length = 16, .text = L"var_Actuator_ID_Power_data_Default"}},
    {170, L"var_Actuator_ID_Option1_data",       Ascii, {},      {},    1,     shown, Read,   {},      noUnit, {.length = 16, .text = L"var_Actuator_ID_Option1_data_Default"}},
    {171, L"var_Actuator_ID_Option2_data",       Ascii, {},      {},    1,     shown, Read,   {},      noUnit, {.length = 16, .text = L"var_Actuator_ID_Option2_data_Default"}},
    {172, L"var_Actuator_ID_Option3_data",       Ascii, {},      {},    1,     shown, Read,   {},      noUnit, {.length = 16, .text = L"var_Actuator_ID_Option3_data_Default"}},
    {173, L"var_Actuator_ID_Option4_data",       Ascii, {},      {},    1,     shown, Read,   {},      noUnit, {.length = 16, .text = L"var_Actuator_ID_Option4_data_Default"}},
    {174, L"var_Actuator_ID_Manu_Notes_data",    Ascii, {},      {},    1,     shown, Read,   {},      noUnit, {.length = 48, .text = L"var_Actuator_ID_Manu_Notes_data_Default"}},
    {175, L"var_Actuator_ID_General_Notes_data", Ascii, {},      {},    1,     shown, Read,   {},      noUnit, {.length = 67, .text = L"var_Actuator_ID_General_Notes_data_Default"}},
};
// clang-format on

}  // namespace

std::span<const ParameterRow> GetParameterTable() {
    return parameters;
}

const wchar_t* GetParameterName(LONG id) {
    const auto row = std::ranges::find(parameters, id, &ParameterRow::id);
    if (row == std::end(parameters))
        throw CBaseException(FormatSourceLocation(), ErrorCode::UnknownParameter);
    return row->name;
}
