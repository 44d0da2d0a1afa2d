/*
 * Keeps named COM objects in the order they were added and finds them by name or by position,
 * counted from 1. Each public method takes the lock itself, so several threads may share one
 * collection; Find relies on its caller for that.
 */
#include "outside/NorvixSatellite_01/ChannelDictionary.h"

#include <algorithm>

HRESULT CChannelDictionary::GetCount(LONG* count) {
    if (!count) return E_POINTER;
    const std::lock_guard guard(lock_);
    *count = static_cast<LONG>(entries_.size());
    return S_OK;
}

HRESULT CChannelDictionary::GetItem(VARIANT index, IUnknown** item) {
    if (!item) return E_POINTER;
    *item = nullptr;
    const std::lock_guard guard(lock_);
    // Points into entries_, so the caller's reference must be taken before the lock is let go.
    const Entry* entry = Find(index);
    if (!entry) return E_INVALIDARG;
    *item = IUnknownPtr(entry->item).Detach();
    return S_OK;
}

HRESULT CChannelDictionary::Add(BSTR name, IUnknown* item) {
    if (!item) return E_POINTER;
    // Copies the name and takes the reference before locking, which keeps the locked part short.
    Entry entry{std::wstring(BstrView(name)), item};
    const std::lock_guard guard(lock_);
    entries_.push_back(std::move(entry));
    return S_OK;
}

HRESULT CChannelDictionary::RemoveAll() {
    // Must stay declared before the guard: locals are destroyed in reverse order.
    std::vector<Entry> removed;  // released after the lock, since a last release runs the item's own code
    const std::lock_guard guard(lock_);
    removed.swap(entries_);
    return S_OK;
}

const CChannelDictionary::Entry* CChannelDictionary::Find(const VARIANT& index) const {
    // A string is always a name, even "1", and must match exactly, case included.
    if (index.vt == VT_BSTR) {
        const auto found = std::ranges::find(entries_, BstrView(index.bstrVal), [](const Entry& entry) {
            return std::wstring_view(entry.name);
        });
        return found == entries_.end() ? nullptr : &*found;
    }
    VARIANT position;
    if (index.vt == VT_EMPTY || FAILED(VariantChangeType(&position, &index, 0, VT_I4))) return nullptr;
    // With three entries, 1 gives entries_[0] and 3 gives entries_[2], while 0 and 4 give null.
    const bool exists = position.lVal >= 1 && static_cast<std::size_t>(position.lVal) <= entries_.size();
    return exists ? &entries_[position.lVal - 1] : nullptr;
}
