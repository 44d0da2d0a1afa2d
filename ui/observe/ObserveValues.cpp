#include "ui/observe/ObserveValues.h"

#include <algorithm>

namespace {

constexpr ObserveValue Number(LONG parameter, const wchar_t* name, const wchar_t* caption, int label,
                              int display, int unitText, const wchar_t* unit) {
    return {DisplayKind::Number, parameter, name, caption, label, display, unitText, 0, unit};
}
constexpr ObserveValue Lamp(LONG parameter, const wchar_t* name, const wchar_t* caption, int label,
                            int display) {
    return {DisplayKind::Lamp, parameter, name, caption, label, display};
}
constexpr ObserveValue Toggle(LONG parameter, const wchar_t* name, const wchar_t* caption, int label,
                              int display, int first, int second, const wchar_t* firstKey,
                              const wchar_t* secondKey, wchar_t secondValue = L'0') {
    return {DisplayKind::Toggle, parameter,  name, caption, label, display, first, second, nullptr, firstKey,
            secondKey,           secondValue};
}
constexpr ObserveValue YesNo(LONG parameter, const wchar_t* name, const wchar_t* caption, int label,
                             int display, int first, int second, wchar_t secondValue = L'0') {
    return Toggle(parameter, name, caption, label, display, first, second, L"LABEL_YES", L"LABEL_NO",
                  secondValue);
}

// clang-format off
constexpr ObserveValue current[] = {
    Number(71, L"var_TORQUE", L"Torque feedback", 202, 353, 108, L"%"),
    Number(72, L"var_POSITION", L"Position feedback", 203, 352, 109, L"%"),
    Number(73, L"var_TEMPER", L"Temperature feedback", 204, 356, 110, L"°C"),
    Number(75, L"var_ANALOG", L"Analogue signal feedback", 205, 354, 111, L"%"),
};
constexpr ObserveValue inputs[] = {
    Lamp(59, L"var_IDATA3_DI_1", L"DI 1:", 209, 290),
    Lamp(58, L"var_IDATA3_DI_2", L"DI 2:", 210, 291),
    Lamp(57, L"var_IDATA3_DI_3", L"DI 3:", 211, 292),
    Lamp(56, L"var_IDATA3_DI_4", L"DI 4:", 212, 293),
};
constexpr ObserveValue outputs[] = {
    Lamp(38, L"var_Additional_Control_Flags_DO1", L"DO 1:", 214, 294),
    Lamp(37, L"var_Additional_Control_Flags_DO2", L"DO 2:", 215, 295),
    Lamp(36, L"var_Additional_Control_Flags_DO3", L"DO 3:", 216, 296),
    Lamp(35, L"var_Additional_Control_Flags_DO4", L"DO 4:", 217, 297),
};
constexpr ObserveValue movement[] = {
    YesNo(41, L"var_IDATA1_Remote_selected", L"Remote selected:", 227, 228, 300, 301),
    YesNo(40, L"var_IDATA1_Local_Stop_selected", L"Local stop selected:", 251, 255, 313, 338),
    YesNo(39, L"var_IDATA1_Local_selected", L"Local selected:", 252, 256, 314, 339),
    YesNo(45, L"var_IDATA1_Close_Limit", L"At close limit:", 249, 253, 311, 336),
    YesNo(44, L"var_IDATA1_Open_Limit", L"At open limit:", 250, 254, 312, 337),
    YesNo(46, L"var_IDATA1_Actuator_Moving", L"Actuator moving:", 243, 244, 308, 333),
    YesNo(43, L"var_IDATA1_Running_Closed", L"Actuator moving closed:", 245, 246, 309, 334),
    YesNo(42, L"var_IDATA1_Running_Open", L"Actuator moving open:", 247, 248, 310, 335),
    YesNo(50, L"var_IDATA2_Valve_Moving_by_Hand", L"Valve moving by hand:", 274, 275, 323, 348),
    YesNo(48, L"var_IDATA2_Positioner_Moving_actuator", L"Positioner moving actuator:", 259, 260, 316, 341),
    YesNo(49, L"var_IDATA2_Moving_Inhibited", L"Moving inhibited:", 257, 258, 315, 340),
    YesNo(61, L"var_IDATA3_Open_Interlock_input", L"Open interlock input:", 261, 263, 317, 342, L'1'),
    YesNo(60, L"var_IDATA3_Close_Interlock_input", L"Close interlock input:", 262, 264, 318, 343, L'1'),
    YesNo(67, L"var_IDATA4_Partial_Stroking", L"Partitial stroking:", 265, 266, 319, 344),
};
constexpr ObserveValue alarms[] = {
    YesNo(52, L"var_IDATA2_Valve_Obstructed", L"Valve obstructed:", 270, 271, 321, 346),
    YesNo(51, L"var_IDATA2_Valve_Jammed", L"Valve jammed:", 272, 273, 322, 347),
    YesNo(68, L"var_IDATA4_Control_Contention", L"Control contention:", 240, 241, 357, 332),
    YesNo(66, L"var_IDATA4_Part_stroke_error", L"Partial stroking error:", 267, 268, 320, 345),
    YesNo(54, L"var_IDATA2_Thermostat_Tripped", L"Thermostat trip:", 229, 230, 302, 327),
    Toggle(53, L"var_IDATA2_Monitor_Relay", L"Monitor relay:", 231, 232, 303, 328, L"DTM_ON", L"DTM_OFF"),
    YesNo(62, L"var_IDATA3_Battery_Low", L"Battery low:", 235, 237, 305, 330),
};
constexpr ObserveValue bus[] = {
    Toggle(69, L"var_IDATA4_Channel_Mode", L"Primary channel:", 278, 282, 324, 349, L"var_IDATA4_Channel_Mode_enum_0", L"var_IDATA4_Channel_Mode_enum_1", L'1'),
    Toggle(64, L"var_IDATA4_Redundant_Module", L"Redundant config:", 280, 283, 325, 350, L"var_IDATA4_Redundant_Module_enum_0", L"var_IDATA4_Redundant_Module_enum_1", L'1'),
    Toggle(63, L"var_IDATA4_Common_Address", L"Common address:", 281, 284, 304, 329, L"var_IDATA4_Common_Address_enum_0", L"var_IDATA4_Common_Address_enum_1", L'1'),
    YesNo(70, L"var_IDATA4_Locked", L"GSD parameterisation:", 236, 238, 355, 331),
};

constexpr ObserveGroup groups[] = {
    {201, L"Current", L"OBSERVE_GROUP_CURRENT", 7, 2, 311, 74, current},
    {chartGroup, L"Visualization", L"OBSERVE_GROUP_VISUALIZATION", 7, 76, 427, 195, {}},
    {208, L"Digital Input", L"OBSERVE_GROUP_INPUT", 324, 2, 53, 74, inputs},
    {213, L"Digital Output", L"OBSERVE_GROUP_OUTPUT", 381, 2, 53, 74, outputs},
    {242, L"Position and Movement Status", L"OBSERVE_GROUP_MOVEMENT", 440, 2, 188, 225, movement},
    {269, L"Alarm Status", L"OBSERVE_GROUP_VALVE", 440, 228, 188, 117, alarms},
    {277, L"Bus", L"OBSERVE_GROUP_BUS", 7, 272, 427, 73, bus},
};
// clang-format on

}  // namespace

std::span<const ObserveGroup> GetObserveGroups() {
    return groups;
}

const ObserveValue* FindObserveValue(LONG parameter) {
    for (const ObserveGroup& group : groups) {
        const auto found = std::ranges::find(group.values, parameter, &ObserveValue::parameter);
        if (found != group.values.end()) return &*found;
    }
    return nullptr;
}
