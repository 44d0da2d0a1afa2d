#pragma once

#include <map>
#include <string>
#include <vector>

#include "platform/system/Types.h"

// The parameters that stand under one heading.
struct CDocumentSection {
    std::wstring name;
    std::vector<LONG> parameterIds = {};
};

// The documentation of one function as sections of parameters. It begins with section 0.
class CDMDocumentation {
public:
    CDMDocumentation(const std::wstring& title, const std::wstring& defaultSection) : title_(title) {
        AddSection(0, defaultSection);
    }

    const std::wstring& GetTitle() const { return title_; }
    const std::vector<LONG>& GetSectionOrder() const { return order_; }
    CDocumentSection* FindSection(LONG id) {  // null for an unknown id
        const auto found = sections_.find(id);
        return found == sections_.end() ? nullptr : &found->second;
    }

    bool AddSection(LONG id, const std::wstring& name) {  // false when it is there already
        if (!sections_.try_emplace(id, CDocumentSection{name}).second) return false;
        order_.push_back(id);
        return true;
    }
    bool RemoveSection(LONG id) {
        std::erase(order_, id);
        return sections_.erase(id) > 0;
    }
    void RenameDefaultSection(const std::wstring& name) {
        if (CDocumentSection* section = FindSection(0)) section->name = name;
    }

private:
    std::wstring title_;
    std::map<LONG, CDocumentSection> sections_;
    std::vector<LONG> order_;
};
