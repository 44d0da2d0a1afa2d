#include "DeviceModel/ExportServiceBase.h"

#include <algorithm>
#include <limits>

#include "DeviceModel/BitEnumParameter.h"
#include "DeviceModel/EnumParameter.h"
#include "DeviceModel/IAuditService.h"
#include "DeviceModel/ICommonServices.h"
#include "DeviceModel/IParameters.h"
#include "DeviceModel/NumericParameter.h"
#include "dtm/documents/AuditTrailEvent.h"
#include "dtm/documents/DTMParameterDocumentImpl.h"
#include "dtm/runtime/CatchLadder.h"
#include "dtm/runtime/Conversions.h"
#include "dtm/runtime/LanguageSupport.h"
#include "dtm/runtime/XMLNodeBuilder.h"
#include "dtm/runtime/XMLUtilities.h"

namespace {

enum class Shape { Number, Enumerator, BitEnumerator, String, Time };

// How the kinds of values are written and read. What has no data type is only read.
struct ExportedKind {
    LONG valueType;
    const wchar_t* dataType;
    Shape shape;
};
constexpr ExportedKind kinds[] = {
    {ValueType::UInt8, L"int", Shape::Number},
    {ValueType::UInt16, L"int", Shape::Number},
    {ValueType::UInt24, L"int", Shape::Number},
    {ValueType::UInt32, L"int", Shape::Number},
    {ValueType::Int8, L"int", Shape::Number},
    {ValueType::Int16, L"int", Shape::Number},
    {ValueType::Int24, L"int", Shape::Number},
    {ValueType::Int32, L"int", Shape::Number},
    {ValueType::Float, L"float", Shape::Number},
    {ValueType::Double, L"double", Shape::Number},
    {ValueType::Enum8, L"enumerator", Shape::Enumerator},
    {ValueType::BitEnum8, L"bitEnumerator", Shape::BitEnumerator},
    {ValueType::BitEnum16, nullptr, Shape::BitEnumerator},
    {ValueType::BitEnum32, L"bitEnumerator", Shape::BitEnumerator},
    {ValueType::PackedAscii, L"packedAscii", Shape::String},
    {ValueType::Ascii, L"ascii", Shape::String},
    {ValueType::Date, L"date", Shape::Time},
};

// Where a value stands below its fdt:DtmVariable, and what the log says when it is refused. In the order of
// the shapes.
constexpr struct {
    const wchar_t* path;
    const wchar_t* attribute;
    const wchar_t* refusal;
} places[] = {
    {L".//fdt:NumberData", L"number", L"Error setting numeric parameter"},
    {L".//fdt:Value/fdt:Variant/fdt:EnumeratorVariable/fdt:Variable/fdt:EnumeratorEntry", L"index",
     L"Error setting enum parameter"},
    {L".//fdt:Value/fdt:Variant/fdt:BitEnumeratorVariable/fdt:BitVariable/fdt:EnumeratorEntry", L"index",
     L"Error setting bit enum parameter"},
    {L".//fdt:Value/fdt:Variant/fdt:StringData", L"string", L"Error setting string parameter"},
    {L".//fdt:Value/fdt:Variant/fdt:TimeData", L"time", L"Error setting date parameter"},
};

const ExportedKind* FindKind(CPrimitiveParameter& parameter) {
    const LONG valueType = parameter.GetValueType();
    const auto* found =
        std::ranges::find_if(kinds, [&](const ExportedKind& kind) { return kind.valueType == valueType; });
    return found == std::end(kinds) ? nullptr : found;
}

// --- Writing ---

class VariableWriter {
public:
    VariableWriter(IXMLDOMDocument2* document, IXMLDOMNode* variables) : xml_(document, variables) {}

    void Write(CPrimitiveParameter& parameter, const ExportedKind& kind) {
        const bool isValid = IsValid(parameter);
        Open(L"fdt:DtmVariable", {{L"name", parameter.GetName()}});
        if (!isValid) xml_.SetAttribute(L"statusFlag", L"invalid");
        Open(L"fdt:Value");
        Open(L"fdt:Variant", {{L"dataType", kind.dataType}});
        if (parameter.GetSize() > 0) xml_.SetAttribute(L"byteLength", std::to_wstring(parameter.GetSize()));
        WriteValue(parameter, kind.shape, isValid);
        Close(2);
        WriteUnit(parameter.GetDisplayUnit());
        if (auto* numeric = dynamic_cast<CNumericParameter*>(&parameter)) WriteRanges(*numeric);
        Open(L"fdt:StatusInformation", {{L"readAccess", L"1"}, {L"writeAccess", L"0"}});
        WriteEntry(L"0", L"");
        Close(2);
    }

private:
    using Attributes = std::initializer_list<std::pair<const wchar_t*, std::wstring>>;

    void Open(const wchar_t* name, Attributes attributes = {}) {
        xml_.AddElement(name, FDT_DATA_TYPES);
        for (const auto& [attribute, value] : attributes) xml_.SetAttribute(attribute, value);
    }
    void Close(int levels = 1) {
        while (levels-- > 0) xml_.MoveToParent();
    }
    void WriteLeaf(const wchar_t* name, Attributes attributes) {
        Open(name, attributes);
        Close();
    }
    void WriteEntry(const std::wstring& index, const std::wstring& name) {
        WriteLeaf(L"fdt:EnumeratorEntry", {{L"index", index}, {L"name", name}});
    }

    static bool IsValid(CPrimitiveParameter& parameter) {
        auto* numeric = dynamic_cast<CNumericParameter*>(&parameter);
        std::wstring error;
        return !numeric || numeric->CheckValue(error);
    }

    void WriteValue(CPrimitiveParameter& parameter, Shape shape, bool isValid) {
        const std::wstring value = parameter.GetEngineeringValue();
        switch (shape) {
            case Shape::Number: WriteLeaf(L"fdt:NumberData", {{L"number", isValid ? value : L"0"}}); break;
            case Shape::String: WriteLeaf(L"fdt:StringData", {{L"string", value}}); break;
            case Shape::Time: WriteLeaf(L"fdt:TimeData", {{L"time", value}}); break;
            case Shape::Enumerator:
                WriteEnumeration(parameter, L"fdt:EnumeratorVariable", L"fdt:Variable", value);
                break;
            case Shape::BitEnumerator:
                WriteEnumeration(parameter, L"fdt:BitEnumeratorVariable", L"fdt:BitVariable", value);
                break;
        }
    }

    // The present value, then all entries; the names are text keys.
    void WriteEnumeration(CPrimitiveParameter& parameter, const wchar_t* element, const wchar_t* current,
                          const std::wstring& value) {
        auto& enumeration = dynamic_cast<CEnumeratedParameter&>(parameter);
        Open(element);
        Open(current);
        WriteEntry(value, enumeration.GetValueDescription(enumeration.GetValue()));
        Close();
        Open(L"fdt:EnumeratorEntries");
        ULONG entry = 0;
        for (ULONG i = 0; enumeration.TryGetPossibleValueAt(i, entry); ++i) {
            WriteEntry(FormatMask(parameter, entry), enumeration.GetValueDescription(entry));
        }
        Close(2);
    }
    // The mask of a bit enumeration of 8 bits is written as a signed number.
    static std::wstring FormatMask(CPrimitiveParameter& parameter, ULONG value) {
        return parameter.GetValueType() == ValueType::BitEnum8
                   ? std::to_wstring(static_cast<std::int8_t>(value))
                   : std::to_wstring(value);
    }

    void WriteUnit(const std::wstring& unit) {
        if (unit.empty()) return;
        Open(L"fdt:Unit");
        Open(L"fdt:EnumeratorVariable");
        Open(L"fdt:Variable");
        WriteEntry(L"1", unit);
        Close(3);
    }

    void WriteRanges(const CNumericParameter& parameter) {
        constexpr double unlimited = std::numeric_limits<double>::max();
        bool isOpen = false;
        for (const CNumericRange& range : parameter.GetRanges()) {
            if (range.GetMin() == -unlimited && range.GetMax() == unlimited) continue;
            if (!std::exchange(isOpen, true)) Open(L"fdt:Ranges");
            Open(L"fdt:Range");
            WriteLimit(L"fdt:LowerRange", parameter.GetMinimumText(range));
            WriteLimit(L"fdt:UpperRange", parameter.GetMaximumText(range));
            Close();
        }
        if (isOpen) Close();
    }
    void WriteLimit(const wchar_t* element, const std::wstring& limit) {
        Open(element);
        WriteLeaf(L"fdt:NumberData", {{L"number", limit}});
        Close();
    }

    XMLNodeBuilder xml_;
};

}  // namespace

bool CExportServiceBase::AddExportedParameter(ULONG parameterId) {
    if (std::ranges::count(exportedIds_, parameterId)) return false;
    exportedIds_.push_back(parameterId);
    return true;
}

void CExportServiceBase::WriteExportedVariables(CDTMParameterDocumentImpl& document) {
    try {
        if (const IXMLDOMDocument2Ptr xml = document.GetDocument()) WriteVariables(xml);
    } catch (...) {
        commonServices_.GetLogger()->Log(0, L"Error during export variables in parameter document.",
                                         GetCaughtException().GetDescription());
    }
}

void CExportServiceBase::WriteVariables(IXMLDOMDocument2* document) {
    if (const IXMLDOMNodePtr old = document->selectSingleNode(L"//ExportedVariables")) {
        CXMLUtilities::RemoveXMLElement(old);
    }
    if (exportedIds_.empty()) return;

    const IXMLDOMNodePtr root = document->selectSingleNode(L"/FDT");
    XMLNodeBuilder xml(document, document->selectSingleNode(L"/FDT/DtmDevice"));
    xml.AddElement(L"ExportedVariables", root->GetnamespaceURI());
    xml.AddElement(L"fdt:DtmVariables", FDT_DATA_TYPES);
    xml.SetAttribute(L"name", L"DTM Variables");

    IVirtualMemory& memory = *parameters_.GetVirtualMemory(DATASET_OFFLINE);
    const IXMLDOMNodePtr variables = document->selectSingleNode(L"//ExportedVariables/fdt:DtmVariables");
    for (const ULONG id : exportedIds_) {
        auto* parameter = dynamic_cast<CPrimitiveParameter*>(memory.GetParameter(static_cast<LONG>(id)));
        const ExportedKind* kind = parameter ? FindKind(*parameter) : nullptr;
        if (kind && kind->dataType) VariableWriter(document, variables).Write(*parameter, *kind);
    }
}

// --- Reading ---

void CExportServiceBase::ReadExportedParameters(CDTMParameterDocumentImpl& document) {
    ConvertFailures([&] {
        const IXMLDOMNodePtr exported = document.GetDocument()->selectSingleNode(L"//ExportedVariables");
        if (!exported) return;
        const IXMLDOMNodeListPtr variables = exported->selectNodes(L".//fdt:DtmVariable");
        while (const IXMLDOMNodePtr variable = variables->nextNode()) ReadExportedVariable(variable);
    });
}

void CExportServiceBase::ReadExportedVariable(IXMLDOMNode* variable) {
    const bool saysAccess = variable->selectSingleNode(L"./fdt:StatusInformation/@writeAccess") != nullptr;
    if (saysAccess && !CConversions::to_bool(CXMLUtilities::GetAttributeValue(
                          variable, L"./fdt:StatusInformation", L"writeAccess", false))) {
        return;
    }
    const std::wstring name = CXMLUtilities::GetAttributeValue(variable, L"", L"name", true);
    if (!commonServices_.GetNameLookup()->HasName(name)) {
        throw CBaseException(FormatSourceLocation(),
                             TranslateText(L"EXPORT_SERVICE_UNKNOWN_PARAM") + L" " + name, L"");
    }
    CPrimitiveParameter& parameter = *parameters_.GetSelectedVirtualMemory()->GetPrimitiveParameter(
        commonServices_.GetNameLookup()->GetIDForName(name));
    const LONG handling = parameter.GetHandling();
    if (saysAccess || handling == CPrimitiveParameter::Write || handling == CPrimitiveParameter::ReadWrite) {
        ApplyValue(variable, parameter, name);
    }
}

void CExportServiceBase::ApplyValue(IXMLDOMNode* variable, CPrimitiveParameter& parameter,
                                    const std::wstring& name) {
    std::wstring error = TranslateText(L"EXPORT_SERVICE_ERROR_SETTING_PARAM_UNKNOWN_REASON");
    const std::wstring before = parameter.GetEngineeringValue();
    try {
        if (const ExportedKind* kind = FindKind(parameter)) {
            const auto& place = places[static_cast<int>(kind->shape)];
            const std::wstring value = CXMLUtilities::GetAttributeValue(variable, place.path, place.attribute,
                                                                        kind->shape != Shape::Number);
            if (parameter.SetFromEngineeringValue(value, error)) {
                LogChange(name, before, parameter.GetEngineeringValue());
                return;
            }
            commonServices_.GetLogger()->Log(0, place.refusal, error);
        }
    } catch (const CBaseException& failure) {
        error = TranslateText(L"EXPORT_SERVICE_ERROR_SETTING_PARAM") + L" " + failure.GetDescription();
    } catch (...) {
        LogCaughtException({});
    }
    throw CBaseException(FormatSourceLocation(), error, L"");
}

void CExportServiceBase::LogChange(const std::wstring& name, const std::wstring& before,
                                   const std::wstring& after) {
    if (!auditService_ || !auditService_->BeginTransaction()) return;
    LogFailures({}, [&] {
        CAuditTrailEvent event;
        event.InitVariableEvent(name, before, after);
        auditService_->LogEvent(event.GetXML());
    });
    auditService_->EndTransaction();
}
