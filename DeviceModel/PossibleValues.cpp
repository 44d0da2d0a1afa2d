#include "DeviceModel/PossibleValues.h"

#include <algorithm>

#include "DeviceModel/IVirtualMemory.h"

void CPossibleValues::Add(CPossibleEnumValue value) {
    const CParametersLock lock(memory_);
    values_.push_back(value);
}

void CPossibleValues::Clear() {
    const CParametersLock lock(memory_);
    values_.clear();
}

bool CPossibleValues::Replace(std::vector<CPossibleEnumValue> values) {
    const CParametersLock lock(memory_);
    if (values == values_) return false;
    values_ = std::move(values);
    return true;
}

ULONG CPossibleValues::GetCount() {
    const CParametersLock lock(memory_);
    return static_cast<ULONG>(values_.size());
}

std::optional<CPossibleEnumValue> CPossibleValues::GetAt(ULONG position) {
    const CParametersLock lock(memory_);
    if (position >= values_.size()) return std::nullopt;
    return values_[position];
}

std::optional<CPossibleEnumValue> CPossibleValues::Find(ULONG value) {
    const CParametersLock lock(memory_);
    const auto found = std::ranges::find(values_, value, &CPossibleEnumValue::value);
    if (found == values_.end()) return std::nullopt;
    return *found;
}

ULONG CPossibleValues::GetPosition(ULONG value) {
    const CParametersLock lock(memory_);
    const auto found = std::ranges::find(values_, value, &CPossibleEnumValue::value);
    return found == values_.end() ? 0 : static_cast<ULONG>(found - values_.begin());
}
