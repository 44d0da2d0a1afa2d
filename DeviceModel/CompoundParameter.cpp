/*
 * Resolves parameters that lead to other parameters: index arrays, collections and paths through
 * them. A lookup finds the entry for an index or key, fetches its parameter by id from the virtual
 * memory and, when the entry has a step of its own, goes on through Follow, which calls the same
 * lookups again one level deeper. ResolveNestedParameter applies Follow to each step of a path in
 * turn. Operations on a value have no meaning here and throw.
 */
#include "DeviceModel/CompoundParameter.h"

#include <algorithm>
#include <stdexcept>

#include "DeviceModel/IVirtualMemory.h"
#include "DeviceModel/PrimitiveParameter.h"
#include "dtm/runtime/BaseException.h"
#include "dtm/runtime/LanguageSupport.h"
#include "platform/system/Text.h"

namespace {

// Lookups hand on a depth one higher each time, and Follow throws at this limit, so an element
// whose step names itself ends in an error instead of a stack overflow.
constexpr int deepest = 16;  // arrays may point at themselves

constexpr wchar_t notFound[] = L"COLLECTION_PARAMETER_NOT_FOUND";

[[noreturn]] void Throw(const wchar_t* errorKey) {
    throw std::runtime_error(ToUtf8(TranslateText(errorKey)));
}

[[noreturn]] void ThrowUnsupported() {
    Throw(L"DATATYPE_UNSUPPORTED_OPERATION");
}

[[noreturn]] void ThrowNoElement() {
    throw CBaseException(FormatSourceLocation(), TranslateText(notFound), std::wstring());
}

// One step on from a parameter; null when it leads nowhere.
CParameterBase* Follow(CParameterBase* parameter, LONG index, int depth) {
    if (depth >= deepest) ThrowNoElement();
    // The object's real type decides, not the kind stored in the reference. A primitive parameter
    // gives null, which the lookups turn into their error and ResolveNestedParameter takes as the
    // end of the path.
    if (auto* array = dynamic_cast<CHARTIndexArray*>(parameter)) {
        return array->GetParameterAtIndex(index, depth + 1);
    }
    if (auto* collection = dynamic_cast<CStandardCollectionParameter*>(parameter)) {
        return collection->GetMemberParameter(index, depth + 1);
    }
    return nullptr;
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
    // The first match wins if an index was added twice. A missing index gives parameter id 0, so
    // the caller reports it through its null check, provided that the memory has no parameter 0.
    const auto found = std::ranges::find(elements_, index, &ArrayElement::index);
    return found == elements_.end() ? ArrayElement{} : *found;
}

CParameterBase* CHARTIndexArray::GetParameterAtIndex(LONG index, int depth) {
    const ArrayElement element = FindElement(index);
    CParameterBase* parameter = memory_.GetParameter(element.parameterId);
    if (parameter && element.kind != Primitive) {
        const LONG next = GetIndexValue(memory_, element.step);
        // An open step, -1, returns the array or collection itself.
        if (next != -1) parameter = Follow(parameter, next, depth);
    }
    if (!parameter) ThrowNoElement();
    return parameter;
}

CParameterBase* CStandardCollectionParameter::GetMemberParameter(LONG key, int depth) {
    const auto found = members_.find(key);
    if (found == members_.end()) Throw(notFound);
    const Member& member = found->second;
    CParameterBase* parameter = memory_.GetParameter(member.parameterId);
    // A path replaces the step, which is then not read at all.
    if (parameter && member.kind == IndexArray && !member.indexPath.empty()) {
        return ResolveNestedParameter(memory_, member.parameterId, member.indexPath, depth);
    }
    if (parameter && member.kind != Primitive) {
        // An open step, -1, means a collection itself, but an array has no such element.
        const LONG next = GetIndexValue(memory_, member.step);
        if (next != -1 || member.kind == IndexArray) parameter = Follow(parameter, next, depth);
    }
    if (!parameter) Throw(notFound);
    return parameter;
}

BYTE* CStandardCollectionParameter::GetMemberRawData(LONG key) {
    CParameterBase* parameter = GetMemberParameter(key);
    // An open step can end at an array or collection, which has no value bytes to return.
    if (parameter->GetKind() != Primitive) Throw(L"DATATYPE_NOT_SUPPORTED");
    return parameter->GetValueData();
}

ULONG CImageParameter::GetSize() {
    ThrowUnsupported();
}
std::wstring CImageParameter::GetHelp() {
    ThrowUnsupported();
}
std::wstring CImageParameter::GetLabel() {
    ThrowUnsupported();
}

LONG GetIndexValue(IVirtualMemory& memory, const IndexStep& step) {
    // A step through a parameter is read anew at each call, and the cast drops any fraction: 1.9
    // gives 1. The id must belong to a primitive parameter.
    if (!step.isParameter || step.value == -1) return step.value;
    return static_cast<LONG>(memory.GetPrimitiveParameter(step.value)->GetValueWrapper()->GetDouble());
}

CParameterBase* ResolveNestedParameter(IVirtualMemory& memory, LONG id, const std::vector<IndexStep>& path,
                                       int depth) {
    CParameterBase* parameter = memory.GetParameter(id);
    for (const IndexStep& step : path) {
        // What is left of the path after a primitive parameter is ignored.
        if (!parameter || parameter->GetKind() == CParameterBase::Primitive) break;
        // Each step starts from the same depth, so the limit applies to the nesting within one
        // step, not to the length of the path. An index without an element throws from here.
        CParameterBase* next = Follow(parameter, GetIndexValue(memory, step), depth);
        if (!next) break;
        parameter = next;
    }
    return parameter;
}
