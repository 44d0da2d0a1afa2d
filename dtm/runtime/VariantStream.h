#pragma once

#include "platform/com/Stream.h"
#include "platform/com/Variant.h"

// A VARIANT in a stream, little-endian:
//
//   2 bytes  its type
//   then     numbers, dates and booleans: the 1, 2, 4 or 8 bytes of the value
//            objects: the class id; only null objects (16 zero bytes) are written and read
//            texts: the number of bytes (4 bytes) with the terminator, the characters in UTF-16LE and a zero
//            character; or the number 0 alone
//            every other type: its value as such a text
//
// Arrays and references are refused.
HRESULT WriteVariantToStream(const VARIANT& value, IStream* stream);
// After a failure the value is empty and the stream stands where it stood before.
HRESULT ReadVariantFromStream(_variant_t& value, IStream* stream);
