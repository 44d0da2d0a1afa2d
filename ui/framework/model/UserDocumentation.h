#pragma once

#include <string>

#include "platform/system/Types.h"

// What the user has written about a function of the DTM, as the DTM takes it.
class CUserDocumentation {
public:
    void Set(LONG functionId, const std::wstring& documentation) {
        functionId_ = functionId;
        documentation_ = documentation;
    }
    void Clear() { documentation_.clear(); }
    std::wstring GetXml() const;

private:
    LONG functionId_ = 0;
    std::wstring documentation_;
};
