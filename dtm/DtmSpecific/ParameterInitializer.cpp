#include "dtm/DtmSpecific/ParameterInitializer.h"

#include "DeviceModel/EnumParameter.h"
#include "DeviceModel/IVirtualMemory.h"
#include "DeviceModel/NumericParameter.h"
#include "DeviceModel/ParameterFactory.h"
#include "DeviceModel/StringParameter.h"
#include "dtm/DtmSpecific/ParameterTable.h"
#include "dtm/DtmSpecific/Updaters.h"
#include "dtm/runtime/CatchLadder.h"
#include "dtm/runtime/LanguageSupport.h"
#include "platform/system/FormatText.h"

namespace {

std::wstring GetEntryKey(const std::wstring& name, EntryKeys keys, ULONG number) {
    switch (keys) {
        case EntryKeys::dec: return name + L"_enum_" + std::to_wstring(number);
        case EntryKeys::hex2: return FormatText(L"%s_enum_0x%02X", name, number);
        case EntryKeys::hex4: return FormatText(L"%s_enum_0x%04X", name, number);
        case EntryKeys::descr: return name + L"_" + std::to_wstring(number) + L"_EnumDescr";
        case EntryKeys::noYes: return number ? L"DTM_YES" : L"DTM_NO";
        case EntryKeys::offOn: return number ? L"DTM_ON" : L"DTM_OFF";
    }
    return {};
}

CPrimitiveParameter& CreateEnumeration(CParameterFactory& factory, const ParameterRow& row) {
    CEnumParameter& parameter = *factory.CreateEnumParameter(row.id, row.name, row.type);
    for (const ParameterEntry& entry : row.entries.values) {
        parameter.AddPossibleValue(entry.value, GetEntryKey(row.name, row.entries.keys, entry.number), L"");
    }
    if (row.defaultValue) parameter.SetDefaultValue(*row.defaultValue);
    parameter.ApplyDefaultValue();
    return parameter;
}

CPrimitiveParameter& CreateText(CParameterFactory& factory, const ParameterRow& row) {
    CStringParameter& parameter =
        *factory.CreateStringParameter(row.id, row.name, row.type, row.notes.length);
    if (row.notes.text) parameter.SetInitialValue(TranslateText(row.notes.text));
    parameter.ApplyDefaultValue();
    return parameter;
}

CPrimitiveParameter& CreateNumber(CParameterFactory& factory, const ParameterRow& row) {
    CNumericParameter& parameter = *factory.CreateNumericParameter(row.id, row.name, row.type);
    if (row.notes.format) parameter.GetOptions().SetDisplayFormat(row.notes.format);
    // The default is a raw value, and some defaults lie outside the range: it goes in before range and scale.
    if (row.defaultValue) parameter.SetDefaultValue(*row.defaultValue);
    parameter.ApplyDefaultValue();
    parameter.SetUnit(row.unit);
    parameter.SetMinValue(row.range.minimum, 0);
    parameter.SetMaxValue(row.range.maximum, 0);
    parameter.SetScalingFactor(row.scale);
    return parameter;
}

CPrimitiveParameter& CreateParameter(CParameterFactory& factory, const ParameterRow& row) {
    switch (row.type) {
        case ValueType::Ascii: return CreateText(factory, row);
        case ValueType::Enum8:
        case ValueType::Enum16: return CreateEnumeration(factory, row);
        default: return CreateNumber(factory, row);
    }
}

void AddParameter(CParameterFactory& factory, const ParameterRow& row) {
    const std::wstring name = row.name;
    const ParameterNotes& notes = row.notes;
    CPrimitiveParameter& parameter = CreateParameter(factory, row);
    parameter.SetLabel(notes.label ? notes.label : name + L"_LABEL");
    parameter.SetHelp(notes.help ? notes.help : name + L"_HELP");
    parameter.SetOptionAndNotify(notes.refreshing);
    parameter.SetVisible(row.visible);
    parameter.SetHandling(row.handling);
    parameter.SetTransmittable(notes.transmittable);
    parameter.SetPostReadAction(notes.postRead);
}

}  // namespace

void CParameterInitializer::Initialize() {
    LogFailures({}, [&] {
        CParameterFactory factory(memory_, commonServices_);
        for (const ParameterRow& row : GetParameterTable()) AddParameter(factory, row);
        AttachUpdaters(*memory_, operations_);
    });
    ConvertFailures([&] {
        for (const ParameterRow& row : GetParameterTable()) {
            memory_->GetPrimitiveParameter(row.id)->EnableNotifications(true);
        }
    });
}
