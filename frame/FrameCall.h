#pragma once

#include <string>
#include <vector>

#include "platform/com/Unknown.h"

// A call that a DTM makes to the frame, and what the frame answers.
struct FrameCall {
    FrameCall(std::wstring method, std::vector<std::wstring> arguments)
        : method(std::move(method)), arguments(std::move(arguments)) {}

    std::wstring method;                  // "OnErrorMessage"
    std::vector<std::wstring> arguments;  // in their order, a flag as "1" or "0"

    HRESULT result = S_OK;
    bool accepted = true;  // of the methods that answer with a flag
    std::wstring text;     // of the methods that answer with a text

    bool Refused() const { return FAILED(result) || !accepted; }
};
