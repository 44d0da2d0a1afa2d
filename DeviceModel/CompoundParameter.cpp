#include "DeviceModel/CompoundParameter.h"

#include <algorithm>
#include <stdexcept>

#include "DeviceModel/IVirtualMemory.h"
#include "DeviceModel/PrimitiveParameter.h"
#include "dtm/runtime/BaseException.h"
#include "dtm/runtime/LanguageSupport.h"
#include "platform/system/Text.h"

namespace {

constexpr int deepest = 16;  // arrays may point at themselves

[[noreturn]] void ThrowUnsupported() {
    throw std::runtime_error(ToUtf8(TranslateText(L"DATATYPE_UNSUPPORTED_OPERATION")));
}

[[noreturn]] void ThrowNotFound() {
    throw CBaseException(FormatSourceLocation(), TranslateText(L"COLLECTION_PARAMETER_NOT_FOUND"),
                         std::wstring());
}

// One step on from a parameter; null when it leads nowhere.
CParameterBase* Follow(CParameterBase* parameter, LONG index, int depth) {
    if (depth >= deepest) ThrowNotFound();
    if (auto* array = dynamic_cast<CHARTIndexArray*>(parameter)) {
        return array->GetParameterAtIndex(index, depth + 1);
    }
    if (auto* collection = dynamic_cast<CStandardCollectionParameter*>(parameter)) {
        return collection->GetMemberParameter(index, depth + 1);
    }
    return nullptr;
}

// The parameter itself, or where its step leads. An open step, -1, stays at the parameter.
CParameterBase* Resolve(IVirtualMemory& memory, const ParameterReference& reference, int depth) {
    CParameterBase* parameter = memory.GetParameter(reference.parameterId);
    if (!parameter) ThrowNotFound();
    if (reference.kind == CParameterBase::Primitive) return parameter;
    const LONG index = GetIndexValue(memory, reference.step);
    if (index == -1) return parameter;
    if (CParameterBase* next = Follow(parameter, index, depth)) return next;
    ThrowNotFound();
}

}  // namespace

void CCompoundParameter::SetRawData(const BYTE*) {
    ThrowUnsupported();
}
BYTE* CCompoundParameter::GetRawData() {
    ThrowUnsupported();
}
BYTE* CCompoundParameter::GetValueData() {
    ThrowUnsupported();
}
CValueWrapper* CCompoundParameter::GetValueWrapper() {
    ThrowUnsupported();
}
std::wstring CCompoundParameter::GetEngineeringValue() {
    ThrowUnsupported();
}
bool CCompoundParameter::SetFromEngineeringValue(const std::wstring&, std::wstring&) {
    ThrowUnsupported();
}
std::wstring CCompoundParameter::GetDisplayUnit() {
    ThrowUnsupported();
}

ArrayElement CHARTIndexArray::FindElement(LONG index) const {
    const auto found = std::ranges::find(elements_, index, &ArrayElement::index);
    return found == elements_.end() ? ArrayElement{} : *found;
}

CParameterBase* CHARTIndexArray::GetParameterAtIndex(LONG index, int depth) {
    return Resolve(memory_, FindElement(index), depth);
}

CParameterBase* CStandardCollectionParameter::GetMemberParameter(LONG key, int depth) {
    const auto found = members_.find(key);
    if (found == members_.end()) ThrowNotFound();
    const Member& member = found->second;
    if (member.indexPath.empty()) return Resolve(memory_, member, depth);
    return ResolveNestedParameter(memory_, member.parameterId, member.indexPath, depth);
}

BYTE* CStandardCollectionParameter::GetMemberRawData(LONG key) {
    CParameterBase* parameter = GetMemberParameter(key);
    if (parameter->GetKind() == Primitive) return parameter->GetValueData();
    throw std::runtime_error(ToUtf8(TranslateText(L"DATATYPE_NOT_SUPPORTED")));
}

LONG GetIndexValue(IVirtualMemory& memory, const IndexStep& step) {
    if (!step.isParameter || step.value == -1) return step.value;
    return static_cast<LONG>(memory.GetPrimitiveParameter(step.value)->GetValueWrapper()->GetDouble());
}

CParameterBase* ResolveNestedParameter(IVirtualMemory& memory, LONG id, const std::vector<IndexStep>& path,
                                       int depth) {
    CParameterBase* parameter = memory.GetParameter(id);
    for (const IndexStep& step : path) {
        if (!parameter || parameter->GetKind() == CParameterBase::Primitive) break;
        CParameterBase* next = Follow(parameter, GetIndexValue(memory, step), depth);
        if (!next) break;
        parameter = next;
    }
    return parameter;
}
