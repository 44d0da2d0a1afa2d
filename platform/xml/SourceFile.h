#pragma once

#include <string>

#include "platform/system/Types.h"

namespace xml {

// The bytes of a document's or schema's file. 0, or the system's error code.
DWORD ReadSourceFile(const std::wstring& path, std::string& bytes);

}  // namespace xml
