#include "DeviceModel/EnumParameter.h"

#include "dtm/runtime/LanguageSupport.h"
#include "dtm/runtime/Logger.h"

namespace {

// Unit codes of the PROFIBUS PA profile.
enum TemperatureUnit : ULONG { Kelvin = 1000, Celsius = 1001, Fahrenheit = 1002 };

bool IsTemperatureUnit(ULONG unit) {
    return unit >= Kelvin && unit <= Fahrenheit;
}

double ToCelsius(double value, ULONG unit) {
    if (unit == Kelvin) return value - 273.15;
    return unit == Fahrenheit ? (value - 32) / 1.8 : value;
}

double FromCelsius(double value, ULONG unit) {
    if (unit == Kelvin) return value + 273.15;
    return unit == Fahrenheit ? value * 1.8 + 32 : value;
}

}  // namespace

bool CEnumParameter::SetFromEngineeringValue(const std::wstring& text, std::wstring& error) {
    previousValue_ = GetValue();
    if (!CEnumeratedParameter::SetFromEngineeringValue(text, error)) return false;
    if (GetSize() == 1) SetValueStatus(Edited);
    return true;
}

bool CEnumParameter::AcceptsNumber(ULONG number, std::wstring& error) {
    if (GetValueDescription(number) != CPossibleValues::unknown) return true;
    error = TranslateText(L"ENUMPARAMETER_VALUE_NOT_DEFINED");
    return false;
}

void CEnumParameter::ApplyDefaultValue() {
    if (defaultValue_) {
        SetValue(*defaultValue_);
    } else if (const auto first = possibleValues_.GetAt(0)) {
        SetValue(first->value);
    }
}

void CEnumParameter::OnDependentsInvalidated() {
    const ULONG unit = GetValue();
    if (!isTemperatureUnit_ || unit == previousValue_ || !IsTemperatureUnit(unit) ||
        !IsTemperatureUnit(previousValue_)) {
        return;
    }
    for (CPrimitiveParameter* dependent : GetDependentParameters()) {
        if (!dependent || dependent->GetValueType() != ValueType::Float ||
            !dependent->HasAssociatedParameter()) {
            continue;
        }
        CValueWrapper* value = dependent->GetValueWrapper();
        value->SetFloat(static_cast<float>(FromCelsius(ToCelsius(value->GetDouble(), previousValue_), unit)));
    }
}

void CEnumParameter::OnValueRefused(const std::wstring& message) {
    GetLogger().WriteText(message);
}
