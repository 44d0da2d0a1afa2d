#pragma once

#include <string>

#include "platform/system/Types.h"

// Windows path texts and what they mean here: "C:\" is "/", both separators are accepted, "." and ".." are
// resolved in the text, relative paths begin at the process's working directory, and a name is matched as
// written first and then without regard to case.

// The absolute path text with "\" only. A "\" at the end stays.
std::wstring GetFullPathNameW(const std::wstring& path);

// The two translations, for the layer's own use.
std::string ToNativePath(const std::wstring& path);
std::wstring FromNativePath(const std::string& path);
