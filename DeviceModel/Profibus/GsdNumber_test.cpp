#include "DeviceModel/Profibus/GsdNumber.h"

#include <gtest/gtest.h>

TEST(GsdNumberTest, ReadsWholeNumbersOnly) {
    EXPECT_EQ(ParseWholeNumber(L" 12", 10), 12);
    EXPECT_EQ(ParseWholeNumber(L"12a", 10), 0);
    EXPECT_EQ(ParseWholeNumber(L"", 10), 0);
    EXPECT_EQ(ParseWholeNumber(L"0x0AB3", 16), 0xAB3);
    EXPECT_EQ(ParseWholeNumber(L"99999999999", 10), 2147483647);
}

TEST(GsdNumberTest, KeepsTheLastDigitsWithoutPrefix) {
    EXPECT_EQ(FormatNumber(5, 0, 10, true), L"5");
    EXPECT_EQ(FormatNumber(17, 2, 16, true), L"0x11");
    EXPECT_EQ(FormatNumber(300, 2, 16, true), L"0x12c");
    EXPECT_EQ(FormatNumber(300, 2, 16, false), L"2c");
    EXPECT_EQ(FormatNumber(-1, 4, 16, false), L"ffff");
}

TEST(GsdNumberTest, NormalizesConfigurations) {
    const std::pair<const wchar_t*, const wchar_t*> cases[] = {
        {L" 0x13", L"13"},
        {L"0x21, 0x22", L"2122"},
        {L"17", L"11"},
        {L"", L"00"},
        {L"0x1", L"1"},
        {L"0x11,18,", L"1112"},
        {L",", L"00"},
        {L"x", L"00"},
        {L"255", L"ff"},
        {L"256", L"0100"},
        {L"512", L"0200"},
        {L"3584", L"0e00"},
        {L"2147483647", L"7fffffff"},
        {L"-1", L"ffffffff"},
        {L"0x", L""},
    };
    for (const auto& [configuration, digits] : cases) {
        EXPECT_EQ(NormalizeConfiguration(configuration), digits) << configuration;
    }
}
