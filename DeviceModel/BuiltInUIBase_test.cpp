#include "DeviceModel/BuiltInUIBase.h"

#include <atomic>
#include <thread>

#include "DeviceModel/BaseLibraryInterfaces.h"
#include "DeviceModel/BuiltInLibraryBase.h"
#include "DeviceModel/EnumParameter.h"
#include "DeviceModel/IDeviceDescription.h"
#include "DeviceModel/MethodEnvironment.h"
#include "DeviceModel/MethodVariableVM.h"
#include "DeviceModel/NumericParameter.h"
#include "DeviceModel/ServiceTest.h"
#include "dtm/object/DTMBase.h"
#include "dtm/runtime/ComApartment.h"

namespace {

using testing::HasSubstr;

// Only methods on a copy ask for one.
class NoDescription : public IDeviceDescription {
    using Made = std::unique_ptr<IInitializer>;

    Made CreateParameterInitializer(IVirtualMemory*, ICommonServices*, IOperations*) override { return {}; }
    Made CreateCommandInitializer(CCommandAssembler*, CCommandSelector*, CProfibusBlockStore*) override {
        return {};
    }
    Made CreateCommunicationServiceInitializer(IUploadService*, IDownloadService*) override { return {}; }
    Made CreateMethodInitializer(CMethodEnvironment*) override { return {}; }
    Made CreateMenuInitializer(IMenuBuilder*) override { return {}; }
    Made CreateChannelInitializer(CProfibusExportService*, INameLookup*) override { return {}; }
    Made CreateUserParameterInitializer(CProfibusExportService*, ICommonServices*, IVirtualMemory*) override {
        return {};
    }
};

class BuiltInUIBaseTest : public ModelTest {
protected:
    BuiltInUIBaseTest() {
        CNumericParameter* torque = factory.CreateNumericParameter(78, L"", ValueType::UInt8);
        EXPECT_TRUE(torque->SetFromEngineeringValue(L"50", error));
        factory.CreateEnumParameter(24, L"", ValueType::Enum8)->AddPossibleValue(0, L"Closed", L"");
        CParameterFactory(&variables, nullptr).CreateNumericParameter(1, L"count", ValueType::UInt8);
    }

    std::wstring Expand(const wchar_t* message) {
        return CBuiltInEmbedVarBase(environment, &variables, ids).ExpandMessage(message);
    }

    ComApartment apartment;
    CDTMBase dtm;
    CBaseLibraryInterfaces interfaces{dtm};
    ScriptedCommunication device;
    NoDescription description;
    CMethodEnvironment environment{interfaces, parameters, &device, services, nullptr, description};
    CMethodVariableVM variables{nullptr, &services, L"variables", false};
    const std::vector<LONG> ids{78, 24};
};

}  // namespace

TEST_F(BuiltInUIBaseTest, PutsValuesIntoMessages) {
    const std::pair<const wchar_t*, const wchar_t*> cases[] = {
        {L"Torque %{0} Nm", L"Torque 50 Nm"},
        {L"%5.1f{0}", L"50"},
        {L"100 %% %{0}", L"100 %% 50"},
        {L"is %{1}.", L"is ##Closed."},
        {L"%{count}x", L"0x"},
        {L"50 % {", L"50 % {"},
        {L"plain", L"plain"},
        {L"", L""},
    };
    for (const auto& [message, text] : cases) EXPECT_EQ(Expand(message), text);
    for (const wchar_t* message : {L"%{2}", L"%{4294967295}", L"%{unknown}", L"%{}"}) {
        EXPECT_THROW(Expand(message), invalid_message_exception) << message;
    }
}

TEST_F(BuiltInUIBaseTest, BuildsAPageAndTakesItsAnswer) {
    CBuiltInAcknowledge page(L"TITLE", environment, &variables, L"\none\n2\n3\n4\n5\n6\n7", {});
    EXPECT_THAT(page.GetPageXml(), HasSubstr(L"label=\"one&#10;2"));
    EXPECT_THAT(page.GetPageXml(), HasSubstr(L"controlHeight=\"112\""));
    EXPECT_ANY_THROW(page.SetResponse(L"nonsense"));
    EXPECT_EQ(page.GetResponseCode(), CBuiltInUIBase::Other);
    const std::pair<const wchar_t*, LONG> answers[] = {
        {L"cancel", CBuiltInUIBase::Cancel}, {L"ok", CBuiltInUIBase::Ok},    {L"yes", CBuiltInUIBase::Yes},
        {L"No", CBuiltInUIBase::No},         {L"no", CBuiltInUIBase::Other},
    };
    for (const auto& [clicked, code] : answers) {
        page.SetResponse(std::wstring(L"<MethodPage><Response clicked='") + clicked + L"'/></MethodPage>");
        EXPECT_EQ(page.GetResponseCode(), code);
    }

    CBuiltInInputValue input(L"TITLE", environment, &variables, L"How many?", {}, L"count");
    input.SetResponse(L"<MethodPage><Response clicked='ok'><Value value='7'/></Response></MethodPage>");
    input.Execute();
    EXPECT_EQ(input.GetStatus(), 0);
    EXPECT_EQ(Expand(L"%{count}"), L"7");
}

TEST_F(BuiltInUIBaseTest, CountsDown) {
    CBuiltInDelayMessage page(L"TITLE", environment, &variables, L"Wait", {}, 3);
    EXPECT_EQ(page.GetNextMessage(), L"Wait\nDelay for 2 s");
    EXPECT_EQ(page.GetNextMessage(), L"Wait\nDelay for 1 s");
    EXPECT_EQ(page.GetNextMessage(), std::nullopt);
}

TEST_F(BuiltInUIBaseTest, MayBeAnsweredBeforeItIsShown) {
    struct Page : CBuiltInUIBase {
        using CBuiltInUIBase::CBuiltInUIBase;
        bool WaitsForResponse() override { return false; }
    };
    CBuiltInLibraryBase library(L"TITLE", environment);
    std::atomic<bool> ended = false;
    std::jthread user([&] {
        const ComApartment apartment;
        while (!ended) library.SetResponse(L"<MethodPage><Response clicked='ok'/></MethodPage>");
    });
    for (int i = 0; i < 300; ++i) {
        Page page(L"TITLE");
        library.ShowUIBuiltIn(page);
    }
    ended = true;
}
