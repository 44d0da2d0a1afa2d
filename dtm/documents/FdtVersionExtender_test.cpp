/*
 * Checks the complete table of calls and DTM states against an independent copy written as
 * strings. One extender for each FDT version is created on the same status object; the loops then
 * set the state there and ask both. A change to the table, to the order of OutgoingCall or to that
 * of DtmState shows up here.
 */
#include "dtm/documents/FdtVersionExtender.h"

#include <gtest/gtest.h>

#include "dtm/object/TestStatus.h"
#include "dtm/runtime/FdtEnumerations.h"

TEST(FdtVersionExtender, AllowsCallsByTheStateOfTheDtm) {
    // Up, NewCreated, NewEnabled, ExistingCreated, Running, Configured, GoingOffline, Online, GoingOnline,
    // Destroyed, CommunicationSet, Zombie
    const struct {
        const wchar_t* name;
        // One character for each state, in the order listed above, with x for allowed. For
        // OnPreparedToRelease the only x is at position 11, which is Zombie.
        const char* allowed;
    } calls[] = {
        {L"IFdtContainer::GetXMLSchemaPath", "..xxxxxxx.x."},
        {L"IFdtContainer::LockDataSet", "....xxxxx.x."},
        {L"IFdtContainer::SaveRequest", "....xxxxx.x."},
        {L"IFdtContainer::UnlockDataSet", "....xxxxx.x."},
        {L"IDtmEvents::OnApplicationClosed", "....xxxxx.x."},
        {L"IDtmEvents::OnDownloadFinished", ".......x...."},
        {L"IDtmEvents::OnErrorMessage", "..xxxxxxx.x."},
        {L"IDtmEvents::OnFunctionChanged", "....xxxxx.x."},
        {L"IDtmEvents::OnChannelFunctionChanged", "....xxxxx.x."},
        {L"IDtmEvents::OnInvokedFunctionFinished", "....xxxxx.x."},
        {L"IDtmEvents::OnNavigation", ".....xxxx.x."},
        {L"IDtmEvents::OnOnlineStateChanged", "......xxx.x."},
        {L"IDtmEvents::OnParameterChanged", "....xxxxx.x."},
        {L"IDtmEvents::OnPreparedToRelease", "...........x"},
        {L"IDtmEvents::OnPreparedToReleaseCommunication", "......xxx.x."},
        {L"IDtmEvents::OnPrint", "....xxxxx.x."},
        {L"IDtmEvents::OnProgress", ".....xxxx.x."},
        {L"IDtmEvents::OnScanResponse", ".......x...."},
        {L"IDtmEvents::OnUploadFinished", ".......x...."},
        {L"IDtmAuditTrailEvents", ".....xxxx.x."},
        {L"IFdtActiveX", "....xxxxx.x."},
        {L"IFdtActiveX2", "....xxxxx.x."},
        {L"IFdtBulkData", "..x.xxxxx.x."},
        {L"IFdtDialog", "....xxxxx.x."},
        {L"IFdtTopology", ".....xxxx.x."},
        {L"IDtmSingleDeviceDataAccessEvents::OnItemListResponse", ".....xxxx.x."},
        {L"IDtmSingleDeviceDataAccessEvents::OnDeviceItemListChanged", ".....xxxx.x."},
        {L"IDtmSingleDeviceDataAccessEvents::OnReadResponse", ".......xx.x."},
        {L"IDtmSingleDeviceDataAccessEvents::OnWriteResponse", ".......xx.x."},
        {L"IDtmSingleInstanceDataAccessEvents", ".....xxxx.x."},
    };
    TestStatus status;
    const auto later = CreateFdtVersionExtender(FdtVersion::Fdt_1_2_1, &status);
    const auto earlier = CreateFdtVersionExtender(FdtVersion::Fdt_1_2, &status);
    // Runs one step beyond both ends: with 30 rows from -1 to 30, so that unknown calls are
    // covered too.
    for (LONG call = -1; call <= static_cast<LONG>(std::size(calls)); ++call) {
        const auto id = static_cast<OutgoingCall>(call);
        // Has to be tested before each access to calls, because the first and the last number lie
        // outside the array.
        const bool known = call >= 0 && call < static_cast<LONG>(std::size(calls));
        EXPECT_EQ(later->GetConditionName(id), known ? calls[call].name : L"? Unknown Condition ?");
        for (LONG state = 0; state < 12; ++state) {
            // Both extenders keep a pointer to this object, so they see the new state without
            // being created again.
            status.state = static_cast<DtmState>(state);
            EXPECT_EQ(later->IsOutgoingCallAllowed(id), known && calls[call].allowed[state] == 'x')
                << call << " in " << state;
            // Expected for the unknown numbers as well.
            EXPECT_TRUE(earlier->IsOutgoingCallAllowed(id));
        }
    }
}
