#pragma once

#include <string>
#include <vector>

// A line between the records of the DTM's log, with time and thread as they have them. It is written only
// while somebody debugs the process (platform/system/DebugOutput.h).
void Trace(const wchar_t* event, const std::wstring& what, const std::vector<std::wstring>& details = {});
