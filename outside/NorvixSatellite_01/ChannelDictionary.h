#pragma once

#include <mutex>
#include <string>
#include <vector>

#include "interfaces/NorvixSatellite.h"
#include "platform/com/Object.h"

// The collection that a DTM keeps its channel objects in. Two items may have the same name: the first one is
// found by it.
class CChannelDictionary : public CComObjectRoot<IDispatchImpl<IChannelDictionary>> {
public:
    HRESULT GetCount(LONG* count) override;
    HRESULT GetItem(VARIANT index, IUnknown** item) override;  // E_INVALIDARG when there is none
    HRESULT Add(BSTR name, IUnknown* item) override;
    HRESULT RemoveAll() override;

private:
    struct Entry {
        std::wstring name;
        IUnknownPtr item;
    };

    // The entry that `index` names, or null. The lock is held.
    const Entry* Find(const VARIANT& index) const;

    std::mutex lock_;  // guards entries_; nothing but AddRef of an item is called while it is held
    std::vector<Entry> entries_;
};
