#include "frame/app/ActuatorSession.h"

#include <fstream>

#include "frame/app/AppTest.h"
#include "interfaces/ActuatorParameters.h"
#include "interfaces/PlendorSatellite.h"
#include "platform/system/File.h"

using testing::Contains;
using testing::HasSubstr;

namespace {

class ActuatorSessionTest : public AppTest {
protected:
    std::wstring Obstacle(LONG functionId) {
        for (const auto& function : session->GetFunctions()) {
            if (function.id == functionId) return function.obstacle;
        }
        return L"no such function";
    }
};

}  // namespace

TEST_F(ActuatorSessionTest, TellsWhichFunctionsCanBeOpened) {
    ASSERT_TRUE(session->StartNew());
    constexpr LONG otherProducts[] = {3, 10, 50, 1002, 1005};
    for (const LONG id : otherProducts) EXPECT_EQ(Obstacle(id), L"belongs to another product") << id;
    EXPECT_EQ(Obstacle(1001), L"needs a connection");
    ASSERT_TRUE(session->Connect());
    ASSERT_TRUE(session->Request(Transfer::Upload));
    EXPECT_EQ(Obstacle(1003), L"known after the upload");
    EXPECT_TRUE(Wait([&] { return Obstacle(1001).empty() && Obstacle(1003).empty(); }));
    EXPECT_TRUE(session->IsConnected());
    EXPECT_FALSE(session->Connect());
}

TEST_F(ActuatorSessionTest, KnowsWhatAnActuatorHasWhenATransferHasSucceeded) {
    constexpr LONG torque = 1003;
    Actuator& actuator = session->GetChannel().actuator;
    actuator.SetType(5);  // measures none
    ASSERT_TRUE(session->StartNew());
    ASSERT_TRUE(session->Connect());
    EXPECT_EQ(Obstacle(torque), L"known after the upload");
    ASSERT_TRUE(Run(Transfer::Upload));
    EXPECT_EQ(Obstacle(torque), L"not for this actuator");
    session->GetChannel().onRequest = [](DeviceRequest& request) { request.errorCode = L"00A0"; };
    EXPECT_FALSE(Run(Transfer::Upload));
    EXPECT_EQ(Obstacle(torque), L"not for this actuator");
}

TEST_F(ActuatorSessionTest, TransfersOneThingAtATime) {
    ASSERT_TRUE(session->StartNew());
    EXPECT_FALSE(session->Request(Transfer::Upload)) << "there is no connection";
    ASSERT_TRUE(session->Connect());
    int changes = 0;
    session->onChange = [&] { ++changes; };
    ASSERT_TRUE(session->Request(Transfer::Upload));
    EXPECT_FALSE(session->Request(Transfer::Download));
    EXPECT_TRUE(Wait([&] { return session->GetTransfer() == Transfer::None; }));
    EXPECT_TRUE(session->HasTransferSucceeded());
    EXPECT_GE(changes, 2);
    EXPECT_TRUE(Run(Transfer::Download));

    session->GetChannel().onRequest = [](DeviceRequest& request) {
        if (request.kind == DeviceRequest::Kind::Read && request.index == 5) request.errorCode = L"00A0";
    };
    EXPECT_FALSE(Run(Transfer::Upload));
    EXPECT_THAT(messages, Contains("Upload failed"));
    session->GetChannel().onRequest = nullptr;
    EXPECT_TRUE(Run(Transfer::Upload));

    ASSERT_TRUE(session->Disconnect());
    EXPECT_TRUE(Wait([&] { return !session->IsConnected(); }));
    EXPECT_TRUE(session->Connect());
}

TEST_F(ActuatorSessionTest, KeepsTheDataSetInAFile) {
    EXPECT_FALSE(session->HasDataSet());
    EXPECT_FALSE(session->Load());
    ASSERT_TRUE(session->StartNew());
    ASSERT_TRUE(session->Connect());
    ASSERT_TRUE(Run(Transfer::Upload));
    ASSERT_TRUE(session->Save());
    EXPECT_FALSE(session->IsModified());
    EXPECT_TRUE(session->HasDataSet());
    const std::vector<BYTE> saved = session->GetDtm().dataSet;
    session->GetDtm().End();
    session->GetDtm().dataSet.clear();
    ASSERT_TRUE(session->Load());
    EXPECT_EQ(session->GetDtm().dataSet, saved);
    EXPECT_FALSE(session->IsConnected());
    EXPECT_TRUE(session->Connect());

    const std::wstring path = session->GetPath(L"Valve 12.dataset");
    std::filesystem::create_symlink("/dev/full", ToNativePath(path + L".new"));
    std::string stored;
    EXPECT_FALSE(session->Save());
    EXPECT_EQ(ReadWholeFile(path, stored), 0u);
    EXPECT_EQ(std::vector<BYTE>(stored.begin(), stored.end()), saved);
    EXPECT_TRUE(session->IsModified()) << "whoever closes the program is asked";
    EXPECT_TRUE(session->Save());
    EXPECT_FALSE(session->IsModified());

    std::filesystem::remove_all(nativeFolder);
    std::ofstream(nativeFolder) << "a file in the folder's place";
    EXPECT_FALSE(session->Save());
    EXPECT_THAT(messages.back(), HasSubstr("could not be saved"));
}

TEST_F(ActuatorSessionTest, AsksBeforeItWritesDefaultsForLostSettings) {
    ASSERT_TRUE(session->StartNew());
    ASSERT_TRUE(session->Connect());
    ASSERT_TRUE(Run(Transfer::Upload));
    ASSERT_TRUE(session->Save());
    session->GetDtm().End();

    const std::wstring path = session->GetPath(L"Valve 12.dataset");
    const std::string settings = ToUtf16Le(L"<OfflineData>");
    std::string stored;
    ASSERT_EQ(ReadWholeFile(path, stored), 0u);
    stored.at(stored.find(settings) + settings.size()) = 'x';
    ASSERT_EQ(WriteWholeFile(path, stored), 0u);
    host.ForgetCalls();
    ASSERT_TRUE(session->Load());
    session->GetDtm().End();
    EXPECT_TRUE(host.CallsOf(L"SaveRequest").empty()) << "the file stays as it is";

    host.OnCall(L"UserDialog", [](FrameCall&) {});  // no answer is a refusal
    // An edit brings nothing back, nor does a save.
    for (const bool isSaved : {false, true}) {
        messages.clear();
        ASSERT_TRUE(session->Load());
        EXPECT_THAT(messages, Contains("The stored parameters could not all be loaded."));
        ASSERT_TRUE(session->Connect());
        EXPECT_FALSE(session->Request(Transfer::Download));
        if (isSaved) break;
        constexpr LONG offline = 1;
        constexpr LONG apply = 2;
        using ActuatorParameter::deadband;
        HostedDtm& dtm = session->GetDtm();
        EXPECT_EQ(dtm.Read(&IParameterAccess::SetEngineeringValue, offline, deadband, L"4.1"), L"");
        EXPECT_TRUE(dtm.Ask(&IParameterAccess::ManageEditSession, offline, apply, L""));
        EXPECT_TRUE(Wait([&] { return !host.CallsOf(L"SaveRequest").empty(); }));
        EXPECT_FALSE(session->Request(Transfer::Download));
        ASSERT_TRUE(session->Save());
        dtm.End();
    }
    EXPECT_TRUE(Run(Transfer::Upload));
    EXPECT_TRUE(Run(Transfer::Download));
}

TEST_F(ActuatorSessionTest, SavesTheDocumentationWhenTheDtmWantsItPrinted) {
    constexpr LONG offlineDataSet = 1;
    constexpr LONG print = 8;
    ASSERT_TRUE(session->StartNew());
    EXPECT_TRUE(session->GetDtm().Ask(&IParameterAccess::ManageEditSession, offlineDataSet, print, L"2"));
    EXPECT_TRUE(Wait([&] { return !messages.empty(); }));
    EXPECT_THAT(messages.back(), HasSubstr("Documentation saved as"));
    std::string document;
    ASSERT_EQ(ReadWholeFile(session->GetPath(L"Valve 12 documentation 2.xml"), document), 0u);
    EXPECT_THAT(document, HasSubstr("Deadband"));
}
