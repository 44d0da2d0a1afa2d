#pragma once

#include <string>

#include "platform/com/Stream.h"

// A stream that ends early reports success and fewer bytes. Here everything arrives, or it is a failure.

HRESULT ReadBytes(IStream* stream, void* data, ULONG size);
HRESULT WriteBytes(IStream* stream, const void* data, ULONG size);

// Characters in UTF-16LE. The size comes from the stream itself, so no more memory is taken than bytes
// arrive.
HRESULT ReadCharacters(IStream* stream, ULONG size, std::wstring& text);
