#include "dtm/DtmSpecific/CardVersion.h"

#include <gtest/gtest.h>

#include "dtm/runtime/BaseException.h"
#include "platform/system/Text.h"

TEST(CardVersion, TellsOldCardsAndTheirFeatures) {
    const struct {
        const wchar_t* version;
        bool oldSingle;
        bool oldDual;
        bool newer;
        bool newest;
    } cases[] = {
        {L"VORT 1.22", true, true, false, false},    {L"VORT 1.23", false, true, true, false},
        {L"VORT 1.2", true, true, false, false},     {L"VORT 1.41", false, true, false, false},
        {L"VORT 1.42", false, false, true, false},   {L"VORT 1.30", false, true, false, false},
        {L"VORT 2.10", false, false, false, false},  {L"VORT", true, true, false, false},
        {L"v2.00", false, false, true, true},        {L"", true, true, false, false},
        {L"VORT 1.23   ", false, true, true, false},
    };
    for (const auto& [version, oldSingle, oldDual, newer, newest] : cases) {
        SCOPED_TRACE(ToUtf8(version));
        EXPECT_EQ(IsOldDevice(true, version), oldSingle);
        EXPECT_EQ(IsOldDevice(false, version), oldDual);
        EXPECT_EQ(GetCardFeatures(version).isNewer, newer);
        EXPECT_EQ(GetCardFeatures(version).isNewest, newest);
    }
    EXPECT_THROW(IsOldDevice(true, L"VORT 1.4X"), CBaseException);
    EXPECT_FALSE(GetCardFeatures(L"VORT 1.4X").isNewer);
}
