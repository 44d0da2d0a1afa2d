#pragma once

#include <string>

#include "dtm/runtime/BaseException.h"

// For tests: what the work throws, as "568 0", the code and the description, or as the text of an error that
// has its own. Empty when it succeeds.
template <class Work>
std::wstring FailureOf(const Work& work) {
    try {
        work();
        return {};
    } catch (const CBaseException& error) {
        if (error.GetErrorCode() == ErrorCode::NotSpecified) return error.GetErrorText();
        const std::wstring code = std::to_wstring(static_cast<int>(error.GetErrorCode()));
        return error.GetDescription().empty() ? code : code + L" " + error.GetDescription();
    }
}
