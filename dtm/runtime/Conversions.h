#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/com/Variant.h"
#include "platform/system/Clock.h"
#include "platform/system/Types.h"

// Values to text and back. A text that is no such value throws a standard exception: "Input is empty",
// "Input format is not valid", "Value is out of range" or "Input values are inconsistent". Numbers may have
// blanks in front and nothing behind them.
class CConversions {
public:
    static std::wstring to_string(bool value);          // "1", "0"
    static std::wstring to_string(VARIANT_BOOL value);  // "VARIANT_TRUE", "VARIANT_FALSE"
    static std::wstring to_string(int value);
    static std::wstring to_string(unsigned value);
    static std::wstring to_string(LONGLONG value);
    static std::wstring to_string(ULONGLONG value);
    static std::wstring to_string(double value);  // 18 digits at most
    static std::wstring to_string(char value);    // as a signed number
    static std::wstring to_string(unsigned char value);
    static std::wstring to_fixed_string(double value, int decimals);
    static std::wstring to_date_time_string(const SYSTEMTIME& time,
                                            bool withTime);  // "2009-03-07T08:05:09.045"
    static std::wstring to_string(const void*) = delete;     // else a text would become "1"

    // "1", "true", "0", "false" or nothing, which is false.
    static bool to_bool(std::wstring_view text);
    static bool ParseFlag(std::wstring_view text);  // the same with "TRUE" and "FALSE"
    static LONG to_long(std::wstring_view text, int base = 10);
    static int to_int(std::wstring_view text, int base = 10) { return to_long(text, base); }
    static ULONG to_unsigned_long(std::wstring_view text, int base = 10);  // no "-"
    static unsigned to_unsigned(std::wstring_view text, int base = 10) {
        return to_unsigned_long(text, base);
    }
    static SHORT to_short(std::wstring_view text, int base = 10);
    static signed char to_char(std::wstring_view text, int base = 10);
    static USHORT to_unsigned_short(std::wstring_view text, int base = 10);
    static BYTE to_unsigned_char(std::wstring_view text, int base = 10);
    static BYTE to_byte(std::wstring_view text, int base = 10) { return to_unsigned_char(text, base); }
    static double to_double(std::wstring_view text);
    // Blanks around the number are allowed, and 9223372036854775807 is the largest one for both. What does
    // not fit has no valid format.
    static LONGLONG to_int64(std::wstring_view text);
    static ULONGLONG to_uint64(std::wstring_view text);  // no "-"

    // "192.168.0.1", the first number in the highest byte. No text is 0.
    static std::wstring to_ip_address_string(ULONG address);
    static ULONG to_ip_address(std::wstring_view text);

    // Two digits a byte; written in upper case.
    static std::wstring to_hex_string(const BYTE* bytes, ULONG n);
    static std::vector<BYTE> to_byte_array(std::wstring_view text, bool ignoreBlanks = false);
};

constexpr bool IsVariantBoolTrue(VARIANT_BOOL value) {
    return value == VARIANT_TRUE;
}
