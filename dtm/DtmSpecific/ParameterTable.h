#pragma once

#include <initializer_list>
#include <optional>
#include <span>

#include "platform/system/Types.h"

struct ValueRange {
    double minimum = 0;
    double maximum = 0;
};

// How the text keys of an enumeration's entries are made of its name and a number.
enum class EntryKeys {
    dec,    // var_ESD_Direction_enum_3
    hex2,   // var_Profibus_Fault_Mode_enum_0x07
    hex4,   // var_ACTCON_enum_0x0010
    descr,  // var_KONFIG_12_16_EnumDescr
    noYes,  // 0 DTM_NO, 1 DTM_YES
    offOn,  // 0 DTM_OFF, 1 DTM_ON
};

struct ParameterEntry {
    constexpr ParameterEntry(ULONG entryValue) : ParameterEntry(entryValue, entryValue) {}
    constexpr ParameterEntry(ULONG entryValue, ULONG numberInKey) : value(entryValue), number(numberInKey) {}

    ULONG value;
    ULONG number;
};

struct ParameterEntries {
    EntryKeys keys = EntryKeys::dec;
    std::initializer_list<ParameterEntry> values = {};
};

// What most parameters lack. Without a key of its own a parameter has the label "..._LABEL" and the help text
// "..._HELP"; an empty key is no text.
struct ParameterNotes {
    bool refreshing = false;
    const wchar_t* format = nullptr;
    ULONG length = 0;               // characters of a text
    const wchar_t* text = nullptr;  // the key of a text's default
    const wchar_t* label = nullptr;
    const wchar_t* help = nullptr;
    LONG postRead = 0;  // a method
    bool transmittable = true;
};

// Default and range are raw values, as the device has them; users see them multiplied by the scale.
struct ParameterRow {
    LONG id;
    const wchar_t* name;
    LONG type;  // a ValueType
    std::optional<LONG> defaultValue;
    ValueRange range;
    double scale;
    bool visible;
    LONG handling;
    ParameterEntries entries = {};
    const wchar_t* unit = L"";  // a text key
    ParameterNotes notes = {};
};

// The parameters that the actuator keeps in its records, by ascending ids. Their order is the layout of
// stored data sets.
std::span<const ParameterRow> GetParameterTable();
const wchar_t* GetParameterName(LONG id);  // throws for an unknown id
