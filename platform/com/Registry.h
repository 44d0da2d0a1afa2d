#pragma once

#include <string>

#include "platform/com/Bstr.h"
#include "platform/com/Unknown.h"

// The class registry: a tree of keys and values in the memory of the process, filled by the modules' own
// registration. A test starts with an empty one.

HRESULT CLSIDFromProgID(LPCWSTR progId, CLSID* classId);
// The texts of these two are freed by the caller with CoTaskMemFree.
HRESULT ProgIDFromCLSID(REFCLSID classId, LPWSTR* progId);
HRESULT StringFromCLSID(REFCLSID classId, LPWSTR* text);  // braces, upper-case digits
void CoTaskMemFree(void* memory);
