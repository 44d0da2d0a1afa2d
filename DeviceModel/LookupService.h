#pragma once

#include <map>
#include <string_view>

#include "DeviceModel/ICommonServices.h"
#include "DeviceModel/SharedText.h"

// Names are case-sensitive.
class CLookupService : public INameLookup {
public:
    std::wstring GetNameForID(LONG id) override;
    LONG GetIDForName(const std::wstring& name) override;
    void AddName(LONG id, const std::wstring& name) override;
    bool HasName(const std::wstring& name) override { return idsByName_.contains(name); }
    bool HasID(LONG id) override { return namesById_.contains(id); }

private:
    std::map<LONG, CSharedText> namesById_;
    std::map<std::wstring_view, LONG> idsByName_;  // with views of shared texts
};
