#include "DeviceModel/ParameterDescriptionBuilder.h"

#include <iterator>

#include "DeviceModel/BitEnumParameter.h"
#include "DeviceModel/CompoundParameter.h"
#include "DeviceModel/DirectoryHelper.h"
#include "DeviceModel/EnumParameter.h"
#include "DeviceModel/IndexParameter.h"
#include "DeviceModel/StringParameter.h"
#include "DeviceModel/UILayoutDescriptionWriter.h"
#include "dtm/runtime/CatchLadder.h"
#include "dtm/runtime/Conversions.h"
#include "dtm/runtime/LanguageSupport.h"
#include "dtm/runtime/XMLLoader.h"
#include "dtm/runtime/XMLUtilities.h"

namespace {

void Set(IXMLDOMElement* element, const wchar_t* name, const std::wstring& value) {
    element->setAttribute(name, _bstr_t(value));
}

const wchar_t* GetHandlingName(LONG handling) {
    switch (handling) {
        case CPrimitiveParameter::Read: return L"ParameterHandlingRead";
        case CPrimitiveParameter::Write: return L"ParameterHandlingWrite";
        case CPrimitiveParameter::ReadWrite: return L"ParameterHandlingBoth";
        default: return L"ParameterHandlingNone";
    }
}

const wchar_t* GetBitStatusName(LONG status) {
    constexpr const wchar_t* names[] = {L"ok",
                                        L"warning",
                                        L"error",
                                        L"normal",
                                        L"maintenance_required",
                                        L"out_of_specification",
                                        L"function_check",
                                        L"failure"};
    return status > 0 && status < std::ssize(names) ? names[status] : names[0];
}

void DescribeNumber(IXMLDOMElement* control, CNumericParameter& parameter) {
    const std::wstring minimum = parameter.GetMinValueText();
    const std::wstring maximum = parameter.GetMaxValueText();
    Set(control, L"min", minimum);
    Set(control, L"max", maximum);
    const std::wstring& displayFormat = parameter.GetOptions().GetDisplayFormat();
    const std::wstring& editFormat = parameter.GetOptions().GetEditFormat();
    const std::wstring& format = editFormat.empty() ? displayFormat : editFormat;
    if (!format.empty()) Set(control, L"editFormat", format);
    // Scaled integers are shown with decimals.
    const bool hasDecimals = parameter.GetValueType() == ValueType::Float ||
                             parameter.GetValueType() == ValueType::Double ||
                             displayFormat.find(L'f') != std::wstring::npos;
    AppendValidatorElement(control, hasDecimals, minimum, maximum);
}

void DescribeChoices(IXMLDOMElement* control, CEnumParameter& parameter) {
    ULONG value = 0;
    for (ULONG i = 0; parameter.GetPossibleValueAt(i, value); ++i) {
        AppendChoiceCollection(control, TranslateText(parameter.GetValueDescription(value)),
                               std::to_wstring(value));
    }
    Set(control, L"selectedIndex", std::to_wstring(parameter.GetCurrentValueIndex()));
}

void DescribeBits(IXMLDOMElement* control, CBitEnumParameter& parameter) {
    ULONG mask = 0;
    for (ULONG i = 0; parameter.TryGetPossibleValueAt(i, mask); ++i) {
        const std::wstring help = parameter.GetValueHelp(mask);
        AppendBitEnumeratorList(control, TranslateText(parameter.GetValueDescription(mask)),
                                std::to_wstring(mask), help.empty() ? L"" : TranslateText(help),
                                GetBitStatusName(parameter.GetStatusOfValue(mask)));
    }
}

}  // namespace

std::wstring CParameterDescriptionBuilder::GetParameterDescription(LONG id, bool enabled) {
    std::wstring text = L"<ControlData />";
    LogFailures({}, [&] {
        const IXMLDOMDocument2Ptr document =
            GetXMLLoader().LoadFromString(L"<ControlData />", false, GetNullNamespaceManager());
        text = CreateDescription(document, id, enabled)->Getxml().str();
    });
    return text;
}

IXMLDOMElementPtr CParameterDescriptionBuilder::CreateDescription(IXMLDOMDocument2* document, LONG id,
                                                                  bool enabled) {
    IXMLDOMElementPtr control;
    LogFailures({}, [&] {
        CParameterBase* parameter = memory_.GetParameter(id);
        if (!parameter) return;
        const IXMLDOMElementPtr described = Describe(document, *parameter);
        if (!enabled) Set(described, L"enabled", L"0");
        control = described;
    });
    return control ? control : CXMLUtilities::CreateElement(document, L"ControlData", L"");
}

IXMLDOMElementPtr CParameterDescriptionBuilder::Describe(IXMLDOMDocument2* document,
                                                         CParameterBase& parameter) {
    const CParametersLock lock(memory_);  // else a value could stand beside the entries of another one
    const IXMLDOMElementPtr control = CXMLUtilities::CreateElement(document, L"ControlData", L"",
                                                                   {{L"tag", L""},
                                                                    {L"name", L""},
                                                                    {L"label", L""},
                                                                    {L"value", L""},
                                                                    {L"unit", L""},
                                                                    {L"dynamic", L"0"},
                                                                    {L"available", L"1"},
                                                                    {L"enabled", L"1"},
                                                                    {L"modified", L"0"}});
    if (memory_.IsOnline() && parameter.IsTransmittable() &&
        GetParameterTime() - parameter.GetTimeStamp() > maxValueAge_) {
        Set(control, L"available", L"0");
    }
    if (auto* primitive = dynamic_cast<CPrimitiveParameter*>(&parameter)) {
        DescribePrimitive(control, *primitive);
    } else if (auto* image = dynamic_cast<CImageParameter*>(&parameter)) {
        Set(control, L"tag", std::to_wstring(image->GetID()));
        Set(control, L"imagePath", CDirectoryHelper::MakeAbsolutePath(TranslateText(image->GetImagePath())));
    }
    return control;
}

void CParameterDescriptionBuilder::DescribePrimitive(IXMLDOMElement* control,
                                                     CPrimitiveParameter& parameter) {
    const LONG handling = parameter.GetHandling();
    const std::wstring id = std::to_wstring(parameter.GetID());
    Set(control, L"tag", id);
    Set(control, L"parameterID", id);
    Set(control, L"name", parameter.GetName());
    Set(control, L"label", TranslateText(parameter.GetLabel()));
    Set(control, L"value", parameter.GetEngineeringValue());
    Set(control, L"unit", parameter.GetDisplayUnit());
    if (!parameter.GetHelp().empty()) Set(control, L"tooltip", TranslateText(parameter.GetHelp()));
    Set(control, L"modified",
        CConversions::to_string(!parameter.GetValueWrapper()->IsUnchangedInWorkingCopy()));
    if (memory_.IsOnline()) {
        if (parameter.IsRefreshing()) Set(control, L"refreshing", L"1");
        if (!parameter.IsValueValid()) Set(control, L"available", L"0");
    }
    Set(control, L"readOnly", CConversions::to_string(parameter.IsReadOnly()));
    std::wstring error;
    if (!parameter.ValidateValue(error) && !error.empty()) Set(control, L"semanticError", error);
    Set(control, L"handling", GetHandlingName(handling));
    if (handling == CPrimitiveParameter::Read) Set(control, L"enabled", L"0");
    Set(control, L"visible", CConversions::to_string(parameter.IsVisible()));
    Set(control, L"valueType", ValueTypeToText(parameter.GetValueType()));
    DescribeValue(control, parameter);
    if (handling == CPrimitiveParameter::Write) {  // there is nothing to show, but something to write
        Set(control, L"available", L"1");
        Set(control, L"value", L"");
    }
}

void CParameterDescriptionBuilder::DescribeValue(IXMLDOMElement* control, CPrimitiveParameter& parameter) {
    if (auto* index = dynamic_cast<IIndexParameter*>(&parameter)) {
        auto* array = dynamic_cast<CHARTIndexArray*>(memory_.FindParameter(index->GetIndexedArrayId()));
        if (array) {
            for (const ArrayElement& element : array->GetElements()) {
                AppendChoiceCollection(control, TranslateText(element.description),
                                       std::to_wstring(element.index));
            }
        }
        Set(control, L"selectedIndex", std::to_wstring(parameter.GetValueWrapper()->GetUInt32()));
    } else if (auto* number = dynamic_cast<CNumericParameter*>(&parameter)) {
        DescribeNumber(control, *number);
    } else if (auto* enumeration = dynamic_cast<CEnumParameter*>(&parameter)) {
        DescribeChoices(control, *enumeration);
    } else if (auto* bits = dynamic_cast<CBitEnumParameter*>(&parameter)) {
        DescribeBits(control, *bits);
    } else if (auto* text = dynamic_cast<CStringParameter*>(&parameter)) {
        const ULONG charactersPerUnit = text->GetValueType() == ValueType::OctetString ? 2 : 1;
        Set(control, L"stringLength", std::to_wstring(text->GetStringLength() * charactersPerUnit));
    }
}

LONG CParameterDescriptionBuilder::GetParameterType(LONG id) {
    CParameterBase* parameter = memory_.FindParameter(id);
    if (!parameter || parameter->GetKind() > CParameterBase::Collection) return Unknown;
    auto* primitive = dynamic_cast<CPrimitiveParameter*>(parameter);
    if (!primitive) return NotPrimitive;
    if (dynamic_cast<IIndexParameter*>(primitive) || dynamic_cast<CEnumParameter*>(primitive)) {
        return Enumerated;
    }
    if (dynamic_cast<CNumericParameter*>(primitive)) return Numeric;
    if (dynamic_cast<CBitEnumParameter*>(primitive)) return BitEnumerated;
    if (dynamic_cast<CStringParameter*>(primitive)) return Text;
    const LONG type = primitive->GetValueType();
    return type >= ValueType::Date && type <= ValueType::CustomDate ? DateAndTime : Unknown;
}
