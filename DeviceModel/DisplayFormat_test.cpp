#include "DeviceModel/DisplayFormat.h"

#include <gtest/gtest.h>

namespace {

TEST(DisplayFormat, TellsWhatItMakesOfANumber) {
    const std::pair<const wchar_t*, wchar_t> cases[] = {
        {L"%3.1f", L'f'}, {L"%02X", L'x'},     {L"%u", L'u'}, {L"100%% full: %ld", L'd'},
        {L"%G", L'g'},    {L"off %.2f", L'f'}, {L"", 0},      {L"fixed", 0},
        {L"%s", 0},       {L"%n", 0},          {L"%p", 0},    {L"%s %d", 0},
        {L"%", 0},        {L"%5", 0},          {L"%*d", 0},
    };
    for (const auto& [format, letter] : cases) EXPECT_EQ(GetNumberConversion(format), letter) << format;
}

}  // namespace
