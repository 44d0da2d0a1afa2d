/*
 * Keeps the values in a map under a lock and moves them to and from a stream. Save writes a copy
 * taken by GetItems and Load stores through SetItem, so the lock is free while the stream works.
 */
#include "dtm/runtime/Repository.h"

#include <stdexcept>

void CRepository::SetItem(const std::wstring& name, const VARIANT& value) {
    {
        std::lock_guard lock(lock_);
        items_[name] = value;
    }
    isModified_ = true;
}

_variant_t CRepository::GetItem(const std::wstring& name) {
    std::lock_guard lock(lock_);
    const auto item = items_.find(name);
    if (item == items_.end()) throw std::runtime_error("CRepository: Item not found");
    return item->second;
}

CRepository::Items CRepository::GetItems() {
    std::lock_guard lock(lock_);
    return items_;
}

void CRepository::Save(CStreamWrapper& stream) {
    const Items items = GetItems();
    stream.WriteDWORD(static_cast<DWORD>(items.size()));
    for (const auto& [name, value] : items) {
        stream.WriteString(name);
        stream.WriteVariant(value);
    }
}

void CRepository::Load(CStreamWrapper& stream) {
    // Set before the first read, so that a failure leaves the flag true even when no item was
    // stored.
    isModified_ = true;
    // A damaged count does no harm: the first item that is not there ends the loop with an exception.
    for (DWORD count = stream.ReadDWORD(); count > 0; --count) {
        // At the end of the stream this gives an empty name without failing. ReadVariant then
        // throws before SetItem is entered.
        const std::wstring name = stream.ReadString();
        SetItem(name, stream.ReadVariant());
    }
    isModified_ = false;
}
