#include "DeviceModel/Parameters.h"

#include <algorithm>
#include <stdexcept>

#include "dtm/runtime/LanguageSupport.h"
#include "platform/system/Text.h"

namespace {

[[noreturn]] void ThrowUnknown() {
    throw std::runtime_error(ToUtf8(TranslateText(L"UNKNOWN_VIRTUAL_MEMORY")));
}

}  // namespace

bool CParameters::AddVirtualMemory(IVirtualMemory* memory, LONG dataSet) {
    const std::lock_guard lock(lock_);
    if (!memories_.emplace(dataSet, memory).second) return false;
    memory->SetParameters(this);
    memory->SetDataSetNumber(dataSet);
    return true;
}

CParameters::Memories::iterator CParameters::FindByName(const std::wstring& name) {
    const auto found =
        std::ranges::find_if(memories_, [&](const auto& entry) { return entry.second->GetName() == name; });
    if (found == memories_.end()) ThrowUnknown();
    return found;
}

void CParameters::SelectVirtualMemory(LONG dataSet) {
    const std::lock_guard lock(lock_);
    selected_ = GetVirtualMemory(dataSet);
}

void CParameters::SelectMatchingVirtualMemory(IVirtualMemory* memory) {
    const std::lock_guard lock(lock_);
    selected_ = FindByName(memory->GetName())->second;
}

IVirtualMemory* CParameters::GetVirtualMemory(LONG dataSet) {
    const std::lock_guard lock(lock_);
    const auto found = memories_.find(dataSet);
    if (found == memories_.end()) ThrowUnknown();
    return found->second;
}

IVirtualMemory* CParameters::GetSelectedVirtualMemory() {
    const std::lock_guard lock(lock_);
    return selected_;
}

LONG CParameters::GetSelectedDataSetNumber() {
    const std::lock_guard lock(lock_);
    if (!selected_) ThrowUnknown();
    return FindByName(selected_->GetName())->first;
}

bool CParameters::IsDataSetModified(LONG dataSet) {
    const std::lock_guard lock(lock_);
    IParameterBufferAdministration* bytes = GetVirtualMemory(dataSet)->GetBufferAdministration();
    return bytes && bytes->IsModified();
}
