#pragma once

#include <string>

#include "platform/system/Types.h"

// The kinds of values. Those below Enum8 are numbers.
namespace ValueType {
enum : LONG {
    UInt8 = 10,
    UInt16 = 11,
    UInt24 = 12,
    UInt32 = 13,
    Int8 = 18,
    Int16 = 19,
    Int24 = 20,
    Int32 = 21,
    Index8 = 40,
    Index16 = 41,
    Index24 = 42,
    Index32 = 43,
    Float = 50,
    Double = 51,
    Enum8 = 60,
    Enum16 = 61,
    Enum24 = 62,
    Enum32 = 63,
    BitEnum8 = 70,
    BitEnum16 = 71,
    BitEnum24 = 72,
    BitEnum32 = 73,
    PackedAscii = 80,
    Ascii = 81,
    BitString = 82,
    OctetString = 83,
    Date = 90,
    Time = 91,
    CustomDate = 92,
    Boolean = 110,
};
}

// The name of a kind in the descriptions of the user interfaces, which know more kinds than there are
// parameters of.
std::wstring ValueTypeToText(LONG code);
