#pragma once

#include <string>

#include "platform/com/ComError.h"

namespace xml {

// Raises _com_error with this description.
[[noreturn]] void Fail(HRESULT code, const std::wstring& description);

}  // namespace xml
