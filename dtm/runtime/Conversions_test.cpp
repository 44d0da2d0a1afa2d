/*
 * Compares what CConversions reads and writes with fixed values, and failures by their message or
 * their exception type. Try turns a result or an exception into one string, so that a table can
 * hold numbers and messages side by side. Where EXPECT_THROW is used, only the type of the
 * exception counts.
 */
#include "dtm/runtime/Conversions.h"

#include <functional>
#include <gtest/gtest.h>
#include <stdexcept>

namespace {

constexpr const char* empty = "Input is empty";
constexpr const char* format = "Input format is not valid";
constexpr const char* range = "Value is out of range";

// The value as text, or what the failure says.
template <class Convert>
std::string Try(Convert convert) {
    try {
        // Small integers are promoted to int here. A double would come out with six decimals, so
        // to_double goes through Try only where it is expected to fail.
        return std::to_string(convert());
    } catch (const std::exception& error) {
        return error.what();
    }
}

TEST(Conversions, ReadsNumbersOf32Bits) {
    // The rows lie around the limits: 2147483647 fits both types, 2147483648 only the unsigned
    // one, 4294967296 neither. Blanks are accepted in front but not behind, and "ff" is a number
    // in base 16 alone.
    const struct {
        const wchar_t* text;
        int base;
        const char* asLong;
        // A minus is an invalid format for the unsigned reader, even where the signed one reports
        // a range error, as for "-2147483649".
        const char* asUnsigned;
    } cases[] = {
        {L"", 10, empty, empty},
        {L" ", 10, format, format},
        {L"12abc", 10, format, format},
        {L"12 ", 10, format, format},
        {L"  12", 10, "12", "12"},
        {L"+12", 10, "12", "12"},
        {L"-1", 10, "-1", format},
        {L" -1", 10, "-1", format},
        {L"2147483647", 10, "2147483647", "2147483647"},
        {L"2147483648", 10, range, "2147483648"},
        {L"-2147483648", 10, "-2147483648", format},
        {L"-2147483649", 10, range, format},
        {L"4294967295", 10, range, "4294967295"},
        {L"4294967296", 10, range, range},
        {L"99999999999999999999999", 10, range, range},
        {L"ff", 16, "255", "255"},
        {L"0xFF", 16, "255", "255"},
        {L"ff", 10, format, format},
    };
    for (const auto& each : cases) {
        EXPECT_EQ(Try([&] { return CConversions::to_long(each.text, each.base); }), each.asLong) << each.text;
        EXPECT_EQ(Try([&] { return CConversions::to_unsigned_long(each.text, each.base); }), each.asUnsigned)
            << each.text;
    }
}

TEST(Conversions, ReadsSmallAndFloatingNumbers) {
    EXPECT_EQ(Try([] { return CConversions::to_byte(L"255"); }), "255");
    // 256 is read without trouble as a 32-bit number and fails only when it is narrowed to a BYTE.
    EXPECT_EQ(Try([] { return CConversions::to_byte(L"256"); }), range);
    EXPECT_EQ(Try([] { return CConversions::to_unsigned_short(L"65535"); }), "65535");
    EXPECT_EQ(Try([] { return CConversions::to_unsigned_short(L"65536"); }), range);

    EXPECT_EQ(CConversions::to_double(L" -1.25e2"), -125);
    EXPECT_EQ(Try([] { return CConversions::to_double(L""); }), empty);
    EXPECT_EQ(Try([] { return CConversions::to_double(L"1e999"); }), range);
    // Only plain decimal notation is taken: no comma, no names for special values, no hexadecimal
    // digits and no blank behind.
    for (const wchar_t* text : {L"1,5", L"nan", L"inf", L"0x1A", L"1.5 "}) {
        EXPECT_EQ(Try([&] { return CConversions::to_double(text); }), format) << text;
    }
}

TEST(Conversions, ReadsTruthValues) {
    for (const wchar_t* text : {L"1", L"true"}) EXPECT_TRUE(CConversions::to_bool(text));
    for (const wchar_t* text : {L"0", L"false", L""}) EXPECT_FALSE(CConversions::to_bool(text));
    for (const wchar_t* text : {L"TRUE", L"2", L" 1"}) {
        EXPECT_EQ(Try([&] { return CConversions::to_bool(text); }), format) << text;
    }
    // VARIANT_TRUE is -1, so 1 is not true here, although to_bool takes the text "1" for true.
    EXPECT_FALSE(IsVariantBoolTrue(1));
}

TEST(Conversions, ReadsNumbersOf64Bits) {
    EXPECT_EQ(CConversions::to_int64(L" -42\t"), -42);
    EXPECT_EQ(CConversions::to_int64(L"-"), 0);
    EXPECT_EQ(CConversions::to_uint64(L"9223372036854775807"), 9223372036854775807u);
    // Blanks alone are trimmed to an empty text, which is an invalid_argument; the malformed texts
    // below are runtime_errors.
    EXPECT_THROW(CConversions::to_int64(L"   "), std::invalid_argument);
    for (const wchar_t* text : {L"9223372036854775808", L"1x", L"1 2", L"--1"}) {
        EXPECT_THROW(CConversions::to_int64(text), std::runtime_error) << text;
        EXPECT_THROW(CConversions::to_uint64(text), std::runtime_error) << text;
    }
    // The minus is searched for in the whole text, so a blank in front does not hide it.
    EXPECT_THROW(CConversions::to_uint64(L" -1"), std::runtime_error);
}

TEST(Conversions, WritesEachType) {
    EXPECT_EQ(CConversions::to_string(true), L"1");
    EXPECT_EQ(CConversions::to_string(VARIANT_TRUE), L"VARIANT_TRUE");
    EXPECT_EQ(CConversions::to_string(VARIANT_BOOL{1}), L"VARIANT_FALSE");
    // E_FAIL is 0x80004005, which is negative as a signed 32-bit number.
    EXPECT_EQ(CConversions::to_string(E_FAIL), L"-2147467259");
    EXPECT_EQ(CConversions::to_string(4294967295u), L"4294967295");
    // This is -(2^53 + 1), which a double cannot hold, so a detour through floating point would
    // change the last digit.
    EXPECT_EQ(CConversions::to_string(LONGLONG{-9007199254740993}), L"-9007199254740993");
    // The same bits, 0xFF, are -1 as a char and 255 as a BYTE; the type of the argument picks the
    // overload.
    EXPECT_EQ(CConversions::to_string('\xFF'), L"-1");
    EXPECT_EQ(CConversions::to_string(BYTE{0xFF}), L"255");
    EXPECT_EQ(CConversions::to_string(12.0), L"12");
    // 0.1 has no exact binary form, so the two are equal only if enough digits were written.
    EXPECT_EQ(CConversions::to_double(CConversions::to_string(0.1)), 0.1);
}

TEST(Conversions, ReadsSmallNumbersAndFlags) {
    EXPECT_EQ(CConversions::to_short(L"-32768"), -32768);
    EXPECT_EQ(CConversions::to_char(L"-128"), -128);
    EXPECT_THROW(CConversions::to_short(L"-32769"), std::runtime_error);
    EXPECT_THROW(CConversions::to_char(L"128"), std::runtime_error);
    EXPECT_TRUE(CConversions::ParseFlag(L"TRUE"));
    EXPECT_FALSE(CConversions::ParseFlag(L""));
    // ParseFlag knows the upper case words alone, to_bool the lower case ones.
    EXPECT_THROW(CConversions::ParseFlag(L"true"), std::runtime_error);
}

TEST(Conversions, WritesDatesAndFixedNumbers) {
    // Parts with few digits show the padding: month 3 becomes "03", and 45 milliseconds become
    // "045".
    const SYSTEMTIME time{
        .wYear = 2009, .wMonth = 3, .wDay = 7, .wHour = 8, .wMinute = 5, .wSecond = 9, .wMilliseconds = 45};
    EXPECT_EQ(CConversions::to_date_time_string(time, true), L"2009-03-07T08:05:09.045");
    EXPECT_EQ(CConversions::to_date_time_string(time, false), L"2009-03-07");
    EXPECT_EQ(CConversions::to_fixed_string(2.5, 2), L"2.50");
}

TEST(Conversions, TurnsAddressesToTextAndBack) {
    EXPECT_EQ(CConversions::to_ip_address(L"192.168.0.1"), 0xC0A80001);
    EXPECT_EQ(CConversions::to_ip_address_string(0xC0A80001), L"192.168.0.1");
    EXPECT_EQ(CConversions::to_ip_address(L""), 0u);
    // 300 is a number but no byte, hence a runtime_error; missing numbers and leftover text below
    // give an invalid_argument.
    EXPECT_THROW(CConversions::to_ip_address(L"300.1.1.1"), std::runtime_error);
    for (const wchar_t* text : {L"1.2.3.4x", L"1.2.3", L"1.2.3."}) {
        EXPECT_THROW(CConversions::to_ip_address(text), std::invalid_argument) << text;
    }
}

TEST(Conversions, TurnsBytesToTextAndBack) {
    constexpr BYTE bytes[] = {0x0A, 0xFF};
    EXPECT_EQ(CConversions::to_hex_string(bytes, 2), L"0AFF");
    EXPECT_EQ(CConversions::to_hex_string(nullptr, 0), L"");
    EXPECT_THROW(CConversions::to_hex_string(bytes, 0), std::invalid_argument);
    EXPECT_THROW(CConversions::to_hex_string(nullptr, 1), std::invalid_argument);

    const std::vector<BYTE> expected(bytes, bytes + 2);
    EXPECT_EQ(CConversions::to_byte_array(L"0aFf"), expected);
    EXPECT_EQ(CConversions::to_byte_array(L"0A FF ", true), expected);
    EXPECT_EQ(CConversions::to_byte_array(L""), std::vector<BYTE>());
    EXPECT_THROW(CConversions::to_byte_array(L"0AF"), std::invalid_argument);
    // Each text has an even length, so it passes the length check and must be refused digit by
    // digit. A number parser would take "+A" and " 5" in base 16.
    for (const wchar_t* text : {L"0G", L"F 0A", L"0x", L"01-1", L"+A", L" 5", L"5 "}) {
        EXPECT_THROW(CConversions::to_byte_array(text), std::runtime_error) << text;
    }
}

}  // namespace
