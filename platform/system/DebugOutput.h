#pragma once

#include <functional>
#include <string>

#include "platform/system/Types.h"

// A text for whoever debugs the process. It goes to standard error unless a sink is set.
void OutputDebugStringW(LPCWSTR text);

// Whether somebody debugs the process, and wants to read all that it can tell: the environment variable
// DEBUG_OUTPUT is set.
bool IsDebuggerPresent();

// An empty sink: back to standard error. The sink is called by one thread at a time.
void SetDebugOutput(std::function<void(const std::wstring&)> sink);
