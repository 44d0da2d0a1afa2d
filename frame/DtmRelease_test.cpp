// The hard ends of a DTM's life: the frame releases it while something is still going on.

#include <gtest/gtest.h>

#include "dtm/communication/Channel.h"
#include "dtm/communication/ProtocolId.h"
#include "frame/FdtDocuments.h"
#include "frame/testing/GenericDtmHost.h"

namespace {

// Each test starts with a running DTM whose control is open and holds the data set lock. The weak
// pointer shows when the DTM object has really gone, whoever held it last. The order of the
// members matters: each one needs those before it.
class DtmRelease : public testing::Test {
protected:
    GenericDtmHost host;
    HostedDtm& hosted = host.AddRunningDtm();
    const std::wstring invokeId = host.OpenControl(hosted);
    const std::weak_ptr<void> lifetime = host.dtm->GetLifetime();

    void ExpectGone() {
        // Both the frame's reference and the control have to go before the lifetime can expire.
        // The wait runs the host's work meanwhile, as the end may depend on calls still in
        // progress. A lock that was not given back would show in the count.
        hosted.Drop();
        host.control = nullptr;  // which may still have its DTM
        EXPECT_TRUE(host.RunUntil([&] { return lifetime.expired(); }, 1000));
        EXPECT_EQ(hosted.lockCount, 0);
    }
};

}  // namespace

TEST_F(DtmRelease, ClosesItsOpenControls) {
    EXPECT_EQ(hosted.lockCount, 1);
    // The container answers the DTM's close request with yes and posts the closing itself, so
    // Release has to let that work run before the DTM can report that it is prepared.
    ASSERT_TRUE(hosted.Release());
    EXPECT_EQ(hosted.lockCount, 0);
    EXPECT_FALSE(hosted.FindControl(invokeId));
    EXPECT_EQ(host.CallsOf(L"OnApplicationClosed").size(), 1u);
}

TEST_F(DtmRelease, TakesAControlThatUnregistersTooLate) {
    // The frame declines to close the control, so it is still registered when the DTM reports that
    // it is prepared. The lock is back by then, and closing the control afterwards must still
    // work.
    host.OnCall(L"CloseActiveXControlRequest", [](FrameCall& call) { call.accepted = false; });
    host.dtm->first.SetString(L"edited");
    ASSERT_TRUE(hosted.Ask(&IDtm::PrepareToRelease));
    ASSERT_TRUE(host.RunUntil([&] { return hosted.preparedToRelease; }));
    EXPECT_EQ(hosted.lockCount, 0);
    EXPECT_TRUE(hosted.CloseControl(invokeId));
    ExpectGone();
    // The old object is gone, so the reloaded one can know the edited text just from what was
    // saved.
    ASSERT_TRUE(hosted.Load());
    EXPECT_EQ(host.dtm->first.GetString(), L"edited") << "saved although the control still had its lock";
    EXPECT_TRUE(hosted.Release());
}

TEST_F(DtmRelease, GivesTheLockBackToAFrameThatDoesNotSave) {
    // SaveRequest is still answered with yes, but no save is posted. The DTM must not wait for one
    // before it returns the lock.
    host.savesOnRequest = false;
    ASSERT_TRUE(hosted.Ask(&IDTMBaseServices::LockDataSet));  // nobody gives this one back
    ASSERT_TRUE(hosted.Release());
    EXPECT_EQ(hosted.lockCount, 0);
    // The open control and LockDataSet share one lock at the frame: a single UnlockDataSet takes
    // the count from 1 to 0.
    EXPECT_EQ(host.CallsOf(L"UnlockDataSet").size(), 1u);

    HostedDtm& deleted = host.AddRunningDtm();
    ASSERT_TRUE(deleted.Ask(&IDTMBaseServices::LockDataSet));
    // PrepareToDelete has to return the lock as well, and the count is read straight after it,
    // before Release.
    ASSERT_TRUE(deleted.Ask(&IDtm::PrepareToDelete));
    EXPECT_EQ(deleted.lockCount, 0);
    ASSERT_TRUE(deleted.Release());
}

// The frame hears of the save, and may ask for everything in the middle of the release.
TEST_F(DtmRelease, StartsNothingWhileItRuns) {
    host.dtm->first.SetString(L"edited");
    bool asked = false;
    host.OnCall(L"SaveRequest", [&](FrameCall&) {
        // The release may send further save requests; the checks run in the first one alone.
        if (std::exchange(asked, true)) return;
        // In the middle of a release the DTM refuses new communication, deletion, a second release
        // and new controls, whose invoke id is then empty. Reading the parameters still works,
        // because the frame needs them to save.
        EXPECT_FALSE(hosted.SetCommunication(nullptr));
        EXPECT_FALSE(hosted.Ask(&IDtm::PrepareToDelete));
        EXPECT_FALSE(hosted.Ask(&IDtm::PrepareToRelease));
        EXPECT_EQ(hosted.OpenControl(FunctionCallDocument(CGenericDtm::controlFunction)), L"");
        EXPECT_NE(hosted.Read(&IDtmParameter::GetParameters, L""), L"");
    });
    EXPECT_TRUE(hosted.Release());
    EXPECT_TRUE(asked);
    // The nested request was refused, so it adds no second notification.
    EXPECT_EQ(host.CallsOf(L"OnPreparedToRelease").size(), 1u);

    ASSERT_TRUE(hosted.Load());
    // A busy DTM refuses the release at once and must keep no trace of it, or the communication
    // below would be refused too.
    host.dtm->SetBusy(true);
    EXPECT_FALSE(hosted.Ask(&IDtm::PrepareToRelease));
    host.dtm->SetBusy(false);
    EXPECT_TRUE(hosted.SetCommunication(nullptr)) << "a refused release hinders nothing";
}

TEST_F(DtmRelease, RefusesWhileAControlIsBeingTold) {
    // It starts as true, so false proves that the update ran and that the request inside it was
    // refused. Once the update is over, the same release succeeds.
    bool released = true;
    host.control->onUpdate = [&] { released = hosted.Ask(&IDtm::PrepareToRelease); };
    host.dtm->SetIsCommunicating(true);
    ASSERT_TRUE(host.RunUntil([&] { return !host.control->updates.empty(); }));
    EXPECT_FALSE(released);
    EXPECT_TRUE(hosted.Release());
}

TEST_F(DtmRelease, SurvivesTheFrameLettingGoInAnUpdate) {
    // The frame drops its reference without a release while the DTM is still calling the control.
    // The control can be closed as usual afterwards.
    host.control->onUpdate = [&] { hosted.Drop(); };
    host.dtm->SetIsCommunicating(true);
    ASSERT_TRUE(host.RunUntil([&] { return !host.control->updates.empty(); }));
    EXPECT_TRUE(hosted.CloseControl(invokeId));

    // It lives until it is released as it should be.
    VARIANT_BOOL released = VARIANT_FALSE;
    // The host has dropped its own reference, so the DTM is asked directly instead of through
    // hosted.
    EXPECT_EQ(host.dtm->_PrepareToRelease(&released), S_OK);
    EXPECT_EQ(released, VARIANT_TRUE);
    ExpectGone();
}

TEST_F(DtmRelease, SurvivesTheFrameLettingGoWhileItClosesControls) {
    // The reference goes while the DTM is in its own call to the frame. It still has to finish the
    // release and report it.
    host.OnCall(L"CloseActiveXControlRequest", [&](FrameCall&) { hosted.Drop(); });
    EXPECT_TRUE(hosted.Ask(&IDtm::PrepareToRelease));
    ASSERT_TRUE(host.WaitForCall(L"OnPreparedToRelease"));
    ExpectGone();
}

TEST_F(DtmRelease, SurvivesTheFrameLettingGoWhenCommunicationIsReleased) {
    ASSERT_TRUE(hosted.CloseControl(invokeId));
    ASSERT_TRUE(hosted.SetCommunication(nullptr));
    // Everything is nested in this one notification: communication is released, the release
    // requested and the reference dropped. Running the host for a while then lets posted work
    // execute while the DTM's call is still on the stack.
    host.OnCall(L"OnPreparedToReleaseCommunication", [&](FrameCall&) {
        hosted.Ask(&IDtm::ReleaseCommunication);
        hosted.Ask(&IDtm::PrepareToRelease);
        hosted.Drop();
        host.RunFor(50);
    });
    hosted.Ask(&IDtm::PrepareToReleaseCommunication);
    EXPECT_EQ(host.CallsOf(L"OnPreparedToRelease").size(), 1u);
    ExpectGone();
}

TEST_F(DtmRelease, SurvivesTheFrameLettingGoWhileAControlUnregisters) {
    host.control->onUpdate = [&] { host.RunFor(30); };  // keeps the notifications busy
    host.dtm->SetIsCommunicating(true);
    // The request is posted so that it arrives while an update or the unregistering is in
    // progress. It may be refused there, and the reference is dropped just when it was accepted.
    host.Post([&] {
        if (hosted.Ask(&IDtm::PrepareToRelease)) hosted.Drop();
    });
    hosted.CloseControl(invokeId);
    host.RunFor(200);
    // Without a notification the posted request was refused, so the DTM is still held and is
    // released in the ordinary way.
    if (host.CallsOf(L"OnPreparedToRelease").empty()) {
        EXPECT_TRUE(hosted.Release());
    }
    ExpectGone();
}

TEST_F(DtmRelease, SurvivesTheFrameLettingGoWhileAChannelIsSet) {
    ASSERT_TRUE(hosted.CloseControl(invokeId));
    const IFdtChannelPtr channel =
        host.dtm->CreateChannel(CChannel::SubTopology, host.dtm, nullptr, nullptr, 0);
    const _bstr_t protocol = ProtocolId::ProfibusDPV1;
    IChannelConfigurationPtr(channel)->AddSupportedProtocol(protocol.GetBSTR(), protocol.GetBSTR());
    host.dtm->AddChannel(L"c", channel);
    _bstr_t document;
    // The channel's own document is read first, so that setting it below is accepted and leads to
    // a save request.
    channel->GetChannelParameters(nullptr, protocol.GetBSTR(), document.GetAddress());
    host.OnCall(L"SaveRequest", [&](FrameCall&) {
        // The handler removes itself first: a save request during the release would otherwise
        // start another release.
        host.OnCall(L"SaveRequest", nullptr);
        EXPECT_TRUE(hosted.Release());
    });
    VARIANT_BOOL accepted = VARIANT_FALSE;
    EXPECT_EQ(channel->SetChannelParameters(nullptr, protocol.GetBSTR(), document.GetBSTR(), &accepted),
              S_OK);
    EXPECT_EQ(host.CallsOf(L"OnPreparedToRelease").size(), 1u);
    // The local channel pointer is still held here, and the lifetime of the DTM must expire in
    // spite of it.
    ExpectGone();
}

// Nobody else holds the DTM then: the notification is no answer to a call of the frame.
TEST_F(DtmRelease, SurvivesTheFrameLettingGoInANotification) {
    host.OnCall(L"View1", [&](FrameCall&) { EXPECT_TRUE(hosted.Release()); });
    host.dtm->SignalExplorerView1(L"a", L"b");
    EXPECT_EQ(host.CallsOf(L"View1").size(), 1u);

    HostedDtm& loading = host.AddRunningDtm();
    // With the data set locked, the finished upload leads to a save request, in which the frame
    // releases this second DTM. Together with the first one that makes two notifications.
    ASSERT_TRUE(loading.Ask(&IDTMBaseServices::LockDataSet));
    host.OnCall(L"SaveRequest", [&](FrameCall&) {
        host.OnCall(L"SaveRequest", nullptr);
        EXPECT_TRUE(loading.Release());
    });
    host.dtm->SignalUploadFinished(L"up", true);
    EXPECT_EQ(host.CallsOf(L"OnPreparedToRelease").size(), 2u);
}

TEST_F(DtmRelease, LeavesOtherDtmsAlone) {
    HostedDtm& other = host.AddRunningDtm();
    ASSERT_TRUE(hosted.Release());
    EXPECT_NE(other.Read(&IDtmParameter::GetParameters, L""), L"");
    EXPECT_TRUE(other.Release());
}
