#include "dtm/runtime/TextFormat.h"

#include <gtest/gtest.h>
#include <limits>

namespace {

TEST(TextFormat, FindsWhatADisplayFormatMakesOfANumber) {
    const std::pair<const wchar_t*, wchar_t> cases[] = {
        {L"%3.1f", L'f'}, {L"%02X", L'x'},     {L"%u", L'u'}, {L"100%% full: %ld", L'd'},
        {L"%G", L'g'},    {L"off %.2f", L'f'}, {L"", 0},      {L"fixed", 0},
        {L"%s", 0},       {L"%n", 0},          {L"%p", 0},    {L"%s %d", 0},
        {L"%", 0},        {L"%5", 0},          {L"%*d", 0},
    };
    for (const auto& [format, letter] : cases) EXPECT_EQ(GetNumberConversion(format), letter) << format;
}

TEST(TextFormat, SurvivesWhatTranslatorsWrite) {
    const std::wstring name = L"P%n";
    EXPECT_EQ(FormatText(L"%s (%d) %n %s", name, 7), L"P%n (7) %n %s");
    EXPECT_EQ(FormatText(L"%d is %s", name, 7), L"P%n is 7");
    EXPECT_EQ(FormatText(L"%999999999d", 7).size(), 400u);
    EXPECT_EQ(FormatText(L"%f", std::numeric_limits<double>::max()).size(), 309u + 7u);
}

}  // namespace
