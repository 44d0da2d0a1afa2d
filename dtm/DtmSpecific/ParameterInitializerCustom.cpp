#include "dtm/DtmSpecific/ParameterInitializerCustom.h"

#include "DeviceModel/BitEnumParameter.h"
#include "DeviceModel/IVirtualMemory.h"
#include "DeviceModel/NumericParameter.h"
#include "DeviceModel/ParameterFactory.h"
#include "DeviceModel/StringParameter.h"
#include "dtm/DtmSpecific/NumberRow.h"
#include "dtm/runtime/CatchLadder.h"

namespace {

using namespace ValueType;
using enum CPrimitiveParameter::Handling;

constexpr wchar_t tenths[] = L"%3.1f";

// clang-format off
// What the master sends to the actuator in each cycle ...
constexpr NumberRow outputs[] = {
    //id    name                   type    range       scale value handling   label                      help                      unit  format  edit format
    {1028, L"Param_ACTCON",        UInt16, {},         1,    0,    ReadWrite, L"Act_ACTCON_Label",       L"Act_ACTCON_Help"},
    {1020, L"Param_PosDemand",     UInt16, {0, 1000},  0.1,  0,    ReadWrite, L"Act_PosDemand_Label",    L"Act_PosDemand_Help",    L"%", tenths, tenths},
    {1021, L"Param_AddConFlags",   UInt16, {},         1,    0,    ReadWrite, L"Act_AddConFlags_Label",  L"Act_AddConFlags_Help"},
};

// ... and what it gets back.
constexpr NumberRow inputs[] = {
    {1022, L"Param_IDATA1_2",      UInt16, {},         1,    0,    Read,      L"Act_var_IDATA1_2_Label", L"Act_var_IDATA1_2_Help"},
    {1023, L"Param_IDATA3_4",      UInt16, {},         1,    0,    Read,      L"Act_var_IDATA3_4_Label", L"Act_var_IDATA3_4_Help"},
    {1024, L"Param_Act_Torque",    UInt16, {0, 120},   1,    0,    Read,      L"Act_Torque_Label",       L"Act_Torque_Help",       L"%"},
    {1025, L"Param_Act_Position",  UInt16, {0, 1000},  0.1,  500,  Read,      L"Act_Position_Label",     L"Act_Position_Help",     L"%", tenths},
    {1026, L"Param_Temp",          Int16,  {-40, 100}, 1,    0,    Read,      L"Act_Temperature_Label",  L"Act_Temperature_Help",  L"degC"},
    {1027, L"Param_Aux_Analog",    UInt16, {0, 65535}, 1,    0,    Read,      L"Act_AnalogInMax_Label",  L"Act_AnalogInMax_Help"},
};
// clang-format on

enum ProcessDataDirection : LONG { Input = 1, Output = 2 };

void AddChannelDescriptions(CParameterFactory& factory) {
    CBitEnumParameter& status =
        *factory.CreateBitEnumParameter(1029, L"PARAMETER_ChannelParam_100", BitEnum16);
    status.AddPossibleValue(64, L"PARAMETER_100_EnumBit64", L"");
    status.AddPossibleValue(128, L"PARAMETER_100_EnumBit128", L"");
    status.AddPossibleValue(256, L"PARAMETER_100_EnumBit256", L"");
    status.SetLabel(L"PARAMETER_100");
    status.SetHelp(L"PARAMETER_100_ToolTip");
    status.SetHandling(Read);
    status.SetDisplayStyle(CBitEnumParameter::LED);

    CStringParameter& tag = *factory.CreateStringParameter(1030, L"PARAMETER_ChannelParam_111", Ascii, 16);
    tag.SetLabel(L"PARAMETER_111");
    tag.SetHelp(L"PARAMETER_111_ToolTip");

    CStringParameter& notes = *factory.CreateStringParameter(1031, L"PARAMETER_ChannelParam_120", Ascii, 67);
    notes.SetLabel(L"PARAMETER_120");
    notes.SetHelp(L"PARAMETER_120_ToolTip");
}

}  // namespace

void CParameterInitializerCustom::Initialize() {
    LogFailures({}, [&] {
        CParameterInitializer::Initialize();
        CParameterFactory factory(memory_, commonServices_);
        for (const NumberRow& row : outputs) AddNumber(factory, row).SetProcessDataDirection(Output);
        for (const NumberRow& row : inputs) AddNumber(factory, row).SetProcessDataDirection(Input);
        AddChannelDescriptions(factory);
        memory_->RunAllUpdaters();
    });
}
