#include "dtm/DtmSpecific/ProfibusUserParameterInitializer.h"

#include <span>

#include "DeviceModel/BitEnumParameter.h"
#include "DeviceModel/NumericParameter.h"
#include "DeviceModel/ParameterFactory.h"
#include "DeviceModel/Profibus/ProfibusExportService.h"
#include "dtm/DtmSpecific/NumberRow.h"
#include "dtm/DtmSpecific/Updaters.h"

namespace {

using namespace ValueType;
using enum CPrimitiveParameter::Handling;

struct FlagRow {
    LONG id;
    const wchar_t* name;
    const wchar_t* label;
    const wchar_t* help;
    const wchar_t* entry;
};

// The parameters are made in the order of the bytes.
// clang-format off
constexpr FlagRow lumcorFlag =
    {1032, L"PARAMETER_lumcor_flag", L"PARAMETER_lumcor_flag_Label", L"PARAMETER_lumcor_flag_ToolTip", L"lumcor_flag_enum_0"};

constexpr NumberRow lumcorBlock[] = {
    //id    name                            type   range     scale value handling
    {1120, L"PARAMETER_UserParam_Lumcor1", UInt8, {0, 255}, 1,    24,   Read},
    {1121, L"PARAMETER_UserParam_Lumcor2", UInt8, {0, 255}, 1,    129,  Read},
    {1122, L"PARAMETER_UserParam_Lumcor3", UInt8, {0, 255}, 1,    0,    Read},
    {1123, L"PARAMETER_UserParam_Lumcor4", UInt8, {0, 255}, 1,    0,    Read},
};

constexpr NumberRow settings[] = {
    //id    name                                             type    range       scale value  handling   label                                  help                                  unit      format   edit format
    {1001, L"PARAMETER_UserParam_MinPos",                   UInt8,  {0, 100},   1,    0,     ReadWrite, L"Act_MinPos_Label",                  L"Act_MinPos_Help",                  L"%"},
    {1002, L"PARAMETER_UserParam_MaxPos",                   UInt8,  {0, 100},   1,    100,   ReadWrite, L"Act_MaxPos_Label",                  L"Act_MaxPos_Help",                  L"%"},
    {1003, L"PARAMETER_UserParam_DeadBand",                 UInt8,  {1, 255},   0.1,  50,    ReadWrite, L"Act_Deadband_Label",                L"Act_Deadband_Help",                L"%",     L"%2.1f", L"%2.1f"},
    {1004, L"PARAMETER_UserParam_Hysteresis",               UInt8,  {1, 255},   0.1,  20,    ReadWrite, L"Act_Hysteresis_Label",              L"Act_Hysteresis_Help",              L"%",     L"%2.1f", L"%2.1f"},
    {1005, L"PARAMETER_UserParam_SlowMode",                 UInt8,  {0, 100},   1,    5,     ReadWrite, L"Act_SlowMode_Label",                L"Act_SlowMode_Help",                L"%"},
    {1006, L"PARAMETER_UserParam_MIT",                      UInt8,  {1, 255},   1,    5,     ReadWrite, L"Act_MIT_Label",                     L"Act_MIT_Help",                     L"Secs"},
    {1007, L"PARAMETER_UserParam_ManMove",                  UInt8,  {1, 100},   1,    10,    ReadWrite, L"Act_ManMove_Label",                 L"Act_ManMove_Help",                 L"%"},
    {1008, L"PARAMETER_UserParam_ValveJam",                 UInt8,  {1, 30},    1,    5,     ReadWrite, L"Act_ValveJam_Label",                L"Act_ValveJam_Help",                L"Secs"},
    {1009, L"PARAMETER_UserParam_WatchDog",                 UInt8,  {0, 255},   1,    10,    Read,      L"Act_WatchDog_Label",                L"Act_WatchDog_Help",                L"Count"},
    {1010, L"PARAMETER_UserParam_Aolos",                    UInt8,  {},         1,    0,     ReadWrite, L"Act_Aolos_Label",                   L"Act_Aolos_Help"},
    {1011, L"PARAMETER_UserParam_CommsPosition",            UInt8,  {0, 100},   1,    0,     ReadWrite, L"Act_CommsPosition_Label",           L"Act_CommsPosition_Help",           L"%"},
    {1012, L"PARAMETER_UserParam_CommsFaultTime",           UInt8,  {1, 255},   1,    255,   ReadWrite, L"Act_CommsFaultTime_Label",          L"Act_CommsFaultTime_Help",          L"Secs"},
    {1013, L"PARAMETER_UserParam_AuxIPMask",                UInt8,  {},         1,    15,    Read,      L"Act_AuxIPMask_Label",               L"Act_AuxIPMask_Help"},
    {1014, L"PARAMETER_UserParam_ESD_Netdisable",           UInt8,  {},         1,    0,     ReadWrite, L"Act_ESD_Netdisable_Label",          L"Act_ESD_Netdisable_Help"},
    {1015, L"PARAMETER_UserParam_RedundancyMode",           UInt8,  {},         1,    0,     ReadWrite, L"Act_RedundancyMode_Label",          L"Act_RedundancyMode_Help"},
    {1016, L"PARAMETER_UserParam_PartStrokePos",            UInt8,  {0, 100},   1,    90,    ReadWrite, L"Act_PartStrokePos_Label",           L"Act_PartStrokePos_Help",           L"%"},
    {1017, L"PARAMETER_UserParam_PartStrokeLimit_Timeout",  UInt16, {0, 65535}, 1,    33068, ReadWrite, L"Act_PartStrokeLimit_Timeout_Label", L"Act_PartStrokeLimit_Timeout_Help", L"hex",   L"%04X",  L"%04X"},
    {1018, L"PARAMETER_UserParam_Actuator_Type",            UInt8,  {},         1,    0,     ReadWrite, L"Act_Type_Label",                    L"Act_Type_Help"},
    {1019, L"PARAMETER_UserParam_Dummy",                    UInt8,  {0, 255},   1,    0,     Read},
};

constexpr FlagRow commandFlag =
    {1040, L"PARAMETER_prmcmd_flag", L"PARAMETER_prmcmd_flag_Label", L"PARAMETER_prmcmd_flag_ToolTip", L"prmcmd_flag_enum_0"};

constexpr NumberRow commandBlock[] = {
    //id    name                                 type    range       scale value handling   label
    {1033, L"PARAMETER_UserParam_var_prmcmd_1", UInt8,  {0, 255},   1,    8,    ReadWrite, L"prmcmd_1_label"},
    {1034, L"PARAMETER_UserParam_var_prmcmd_2", UInt8,  {0, 255},   1,    2,    ReadWrite, L"prmcmd_2_label"},
    {1035, L"PARAMETER_UserParam_var_prmcmd_3", UInt8,  {0, 255},   1,    0,    ReadWrite, L"prmcmd_3_label"},
    {1036, L"PARAMETER_UserParam_var_prmcmd_4", UInt8,  {0, 255},   1,    0,    ReadWrite, L"prmcmd_4_label"},
    {1037, L"PARAMETER_UserParam_var_prmcmd_5", UInt8,  {0, 255},   1,    16,   ReadWrite, L"prmcmd_5_label"},
    {1038, L"PARAMETER_UserParam_var_prmcmd_6", UInt8,  {0, 255},   1,    13,   ReadWrite, L"prmcmd_6_label"},
    {1039, L"PARAMETER_UserParam_var_prmcmd_7", UInt16, {0, 65535}, 1,    5,    ReadWrite, L"prmcmd_7_label"},
};
// clang-format on

void AddFlag(CParameterFactory& factory, const FlagRow& row) {
    CBitEnumParameter& flag = *factory.CreateBitEnumParameter(row.id, row.name, BitEnum8);
    flag.AddPossibleValue(1, row.entry, L"");
    flag.SetLabel(row.label);
    flag.SetHelp(row.help);
    flag.SetTransmittable(false);
}

}  // namespace

void CProfibusUserParameterInitializer::Initialize() {
    CParameterFactory factory(memory_, commonServices_);
    const auto addNumbers = [&](std::span<const NumberRow> rows) {
        for (const NumberRow& row : rows) AddNumber(factory, row);
    };
    AddFlag(factory, lumcorFlag);
    addNumbers(lumcorBlock);
    addNumbers(settings);
    AddFlag(factory, commandFlag);
    addNumbers(commandBlock);
    memory_->GetPrimitiveParameter(lumcorFlag.id)
        ->AddUpdater(std::make_unique<CUpdaterLumcorFlag>(memory_, nullptr, nullptr));
    memory_->GetPrimitiveParameter(commandFlag.id)
        ->AddUpdater(std::make_unique<CUpdaterPrmcmdFlag>(memory_, nullptr, nullptr));
    for (const LONG id : memory_->GetParameterIds()) exportService_->AddUserParameter(id);
}
