#pragma once

#include <map>

#include "DeviceModel/ICommonServices.h"

// Names are case-sensitive.
class CLookupService : public INameLookup {
public:
    std::wstring GetNameForID(LONG id) override;
    LONG GetIDForName(const std::wstring& name) override;
    void AddName(LONG id, const std::wstring& name) override;
    bool HasName(const std::wstring& name) override { return idsByName_.contains(name); }
    bool HasID(LONG id) override { return namesById_.contains(id); }

private:
    std::map<LONG, std::wstring> namesById_;
    std::map<std::wstring, LONG> idsByName_;
};
