/*
 * Collects the debug output while a hosted DTM locks and unlocks its data set, and checks that the
 * expected pieces of calls and log records appear in order.
 */
#include <cstdlib>
#include <gtest/gtest.h>

#include "dtm/runtime/Logger.h"
#include "frame/testing/GenericDtmHost.h"
#include "interfaces/NorvixSatellite.h"
#include "platform/system/DebugOutput.h"

namespace {

TEST(Trace, TellsEachCallAsItComesAndReturnsWithTheLogBetween) {
    std::wstring output;
    SetDebugOutput([&](const std::wstring& text) { output += text; });
    setenv("DEBUG_OUTPUT", "1", true);
    {
        GenericDtmHost host;
        HostedDtm& dtm = host.AddRunningDtm();
        output.clear();
        EXPECT_TRUE(dtm.Ask(&IDTMBaseServices::LockDataSet));
        EXPECT_TRUE(dtm.Ask(&IDTMBaseServices::UnlockDataSet));
    }
    unsetenv("DEBUG_OUTPUT");
    GetLogger().Close();
    // The sink refers to the local string, so it is taken away before the string ends.
    SetDebugOutput({});

    std::size_t position = 0;
    for (const wchar_t* part : {L"CDTMBase::_LockDataSet", L"comes in state Configured", L"[TID=",
                                L"The frame is called: LockDataSet, DTM1", L"The frame answers: LockDataSet",
                                L"DataSet was successfully locked", L"CDTMBase::_LockDataSet",
                                L"returns in state Configured", L"CDTMBase::_UnlockDataSet"}) {
        // Searching on from the last hit checks the order and lets the second _LockDataSet, that
        // of the return, be found after the first.
        position = output.find(part, position);
        ASSERT_NE(position, output.npos) << part << L" is missing in\n" << output;
    }
}

}  // namespace
