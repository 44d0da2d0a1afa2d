// Reading and writing the device's records through the parent channel.

#include "dtm/runtime/FailureOf.h"
#include "frame/testing/TestDevice.h"

namespace {

using DeviceAccess = DeviceTest;

TEST_F(DeviceAccess, ReadsAndWritesRecords) {
    channel->actuator.SetRecord(0, 120, {0x01, 0xAB, 0x00});
    int reads = 0;
    channel->actuator.SetRecord(2, 7, {.read = [&] { return Actuator::Bytes{static_cast<BYTE>(++reads)}; }});
    for (const bool duringCall : {false, true}) {
        channel->onRequest = [&](DeviceRequest& request) { request.duringCall = duringCall; };
        OnDeviceThread([&] {
            access.Reconnect();
            EXPECT_EQ(access.Read(0, 120), L"01AB00");
            access.Write(0, 120, L"ff0010");
            EXPECT_EQ(access.Read(0, 120), L"FF0010");
            access.Write(0, 120, L"01AB00");
            EXPECT_EQ(access.Read(2, 7), duringCall ? L"02" : L"01");
        });
        ExpectConnected(true);
        EXPECT_EQ(channel->GetConnectionCount(), 1u);
        OnDeviceThread([&] { access.Disconnect(); });
        ExpectConnected(false);
        EXPECT_EQ(channel->GetConnectionCount(), 0u);
    }
}

TEST_F(DeviceAccess, ThrowsWhatTheDeviceRefuses) {
    OnDeviceThread([&] { access.Reconnect(); });
    channel->actuator.SetRecord(3, 1,
                                {.write = [](const Actuator::Bytes&) { throw DeviceError::WriteFailed; }});
    OnDeviceThread([&] {
        EXPECT_EQ(FailureOf([&] { access.Read(0, 19); }), L"564 00B0");
        EXPECT_EQ(FailureOf([&] { access.Read(9, 0); }), L"564 00B2");
        EXPECT_EQ(FailureOf([&] { access.Read(3, 1); }), L"564 00B6");
        EXPECT_EQ(FailureOf([&] { access.Write(3, 1, L"00"); }), L"564 00A1");
        EXPECT_EQ(FailureOf([&] { access.Write(0, 1, L"0000"); }), L"564 00B1");
    });
    ExpectConnected(true);
}

TEST_F(DeviceAccess, TellsErrorsFromData) {
    const std::wstring begin =
        L"<FDT xmlns:fdt='x-schema:FDTDataTypesSchema.xml' xmlns:other='x-schema:Other.xml'><ReadResponse ";
    const std::wstring data = L"<fdt:CommunicationData byteArray='0a'/></ReadResponse>";
    const std::wstring lost = begin + L"errorCode='0000'>" + data +
                              L"<fdt:CommunicationError communicationError='timeout' tag=''/></FDT>";
    const std::pair<std::wstring, std::wstring> answers[] = {
        {begin + L">" + data + L"</FDT>", L"0a"},
        {begin + L"errorCode='0000'>" + data + L"</FDT>", L"0a"},
        {begin + L"errorCode='00A0'>" + data + L"</FDT>", L"564 00A0"},
        {lost, L"563 " + lost},
        {begin + L">" + data + L"<other:CommunicationError/></FDT>", L"0a"},
        {begin + L"/></FDT>", L"545 //@byteArray"},
    };
    OnDeviceThread([&] { access.Reconnect(); });
    for (const auto& [answer, result] : answers) {
        channel->onRequest = [&](DeviceRequest& request) { request.document = answer; };
        OnDeviceThread([&] {
            std::wstring read;
            const std::wstring failure = FailureOf([&] { read = access.Read(0, 1); });
            EXPECT_EQ(read + failure, result);
        });
    }
    channel->onRequest = [&](DeviceRequest& request) { request.document = L"no document"; };
    OnDeviceThread([&] { EXPECT_TRUE(FailureOf([&] { access.Read(0, 1); }).starts_with(L"526")); });
    ExpectConnected(true);
}

TEST_F(DeviceAccess, ConnectsQuickly) {
    EXPECT_EQ(FailureOf([&] { utilities.QuickConnect(); }), L"528");  // to which address?
    utilities.SetConnectionParameters(channel->actuator.busAddress);
    std::vector<DeviceRequest::Kind> asked;
    channel->onRequest = [&](DeviceRequest& request) { asked.push_back(request.kind); };
    OnDeviceThread([&] {
        utilities.QuickConnect();
        utilities.QuickConnect();
        EXPECT_EQ(utilities.ReadFromDevice(0, 1), L"00");
    });
    using enum DeviceRequest::Kind;
    EXPECT_EQ(asked, (std::vector{Connect, Disconnect, DeviceRequest::Kind::Connect, Read}));
    ExpectConnected(true);

    // A connection that does not end is kept.
    channel->onRequest = [&](DeviceRequest& request) { request.communicationError = L"busy"; };
    OnDeviceThread([&] { EXPECT_TRUE(FailureOf([&] { utilities.QuickConnect(); }).starts_with(L"563")); });
    ExpectConnected(true);

    // One that the frame has lost is made anew.
    channel->onRequest = [&](DeviceRequest& request) { request.accepted = request.kind != Disconnect; };
    OnDeviceThread([&] { utilities.QuickConnect(); });
    ExpectConnected(true);
}

// The frame may have lost it without a word.
TEST_F(DeviceAccess, KeepsAConnectionAsLongAsTheDeviceAnswers) {
    const struct {
        void (*spoil)(DeviceRequest& request);
        bool isKept;
    } cases[] = {
        {[](DeviceRequest& request) { request.errorCode = L"00A0"; }, true},
        {[](DeviceRequest& request) { request.accepted = false; }, false},
        {[](DeviceRequest& request) { request.result = E_FAIL; }, false},
        {[](DeviceRequest& request) { request.communicationError = L"timeout"; }, false},
        {[](DeviceRequest& request) { request.document = L"no document"; }, false},
    };
    utilities.SetConnectionParameters(channel->actuator.busAddress);
    for (const auto& [spoil, isKept] : cases) {
        channel->onRequest = nullptr;
        OnDeviceThread([&] { utilities.QuickConnect(); });
        channel->onRequest = spoil;
        OnDeviceThread([&] {
            EXPECT_NE(FailureOf([&] { utilities.ReadFromDevice(0, 1); }), L"");
            EXPECT_EQ(utilities.IsConnected(), isKept);
        });
    }
}

TEST_F(DeviceAccess, LeavesNoConnectionThatCameWithAnError) {
    for (const wchar_t* error : {L" communicationError='busy'/>", L"/><fdt:CommunicationError/>"}) {
        channel->onRequest = [&](DeviceRequest& request) {
            request.document = std::wstring(L"<FDT xmlns:fdt='x-schema:FDTDataTypesSchema.xml'>") +
                               L"<ConnectResponse communicationReference='7'" + error + L"</FDT>";
        };
        OnDeviceThread([&] { EXPECT_TRUE(FailureOf([&] { access.Reconnect(); }).starts_with(L"563")); });
        ExpectConnected(false);
    }
    channel->onRequest = nullptr;
    OnDeviceThread([&] { access.Reconnect(); });
    ExpectConnected(true);
}

// --- Blocks of a PA device ---

class BlockDirectory : public DeviceTest {
protected:
    // Six words, of which the directory objects and the first list entry matter.
    void SetHeader(WORD objects, WORD firstListEntry) {
        const auto high = [](WORD word) { return static_cast<BYTE>(word >> 8); };
        const auto low = [](WORD word) { return static_cast<BYTE>(word); };
        channel->actuator.SetRecord(
            1, 0,
            {0, 0, 0, 1, high(objects), low(objects), 0, 8, high(firstListEntry), low(firstListEntry), 0, 3});
    }
    // "1 16", the slot and the index, or the failure.
    std::wstring Find(LONG type, BYTE number) {
        std::wstring result;
        OnDeviceThread([&] {
            if (!access.IsConnected()) access.Reconnect();
            const std::wstring failure = FailureOf([&] {
                const auto address = utilities.GetBlockAddressFromBlockTypeAndNumber(type, number);
                result = std::to_wstring(address.slot) + L" " + std::to_wstring(address.startIndex);
            });
            if (!failure.empty()) result = failure;
        });
        return result;
    }
};

TEST_F(BlockDirectory, LeadsToEachBlock) {
    channel->actuator.InstallPADirectory();
    EXPECT_EQ(Find(0, 1), L"1 16");
    EXPECT_EQ(Find(1, 0), L"1 40");  // counts as 1
    EXPECT_EQ(Find(2, 3), L"1 96");
    EXPECT_EQ(Find(2, 4), L"Cannot find block location of device.");
    EXPECT_EQ(Find(3, 1), L"Unknown Block Type.");
    SetHeader(0, 1);  // the first object is read all the same
    EXPECT_EQ(Find(2, 1), L"1 64");
}

TEST_F(BlockDirectory, EndsWhereTheDeviceTellsNonsense) {
    channel->actuator.InstallPADirectory();
    SetHeader(300, 1);
    EXPECT_EQ(Find(0, 1), L"Cannot find block location of device.");
    SetHeader(1, 0);
    EXPECT_EQ(Find(0, 1), L"513");
    SetHeader(1, 0xFFFF);
    EXPECT_EQ(Find(2, 1), L"513");

    // A type without blocks must not lead to another type's first one.
    SetHeader(1, 1);
    channel->actuator.SetRecord(1, 1, {1, 4, 0, 1, 1, 5, 0, 0, 1, 5, 0, 0, 1, 0x10, 0, 21});
    EXPECT_EQ(Find(1, 0), L"Cannot find block location of device.");
}

TEST_F(BlockDirectory, HasMoreEntriesThanAByteCounts) {
    Actuator::Bytes directory(300 * 4);
    const auto setEntry = [&](std::size_t entry, std::initializer_list<BYTE> bytes) {
        std::ranges::copy(bytes, directory.begin() + static_cast<std::ptrdiff_t>(entry * 4 - 4));
    };
    setEntry(3, {1, 250, 0, 51});
    setEntry(44, {9, 9, 0, 0});  // 300 in a byte
    setEntry(300, {1, 77, 0, 0});
    SetHeader(6, 1);
    for (int object = 0; object < 6; ++object) {
        channel->actuator.SetRecord(
            1, static_cast<BYTE>(object + 1),
            Actuator::Bytes(directory.begin() + object * 200, directory.begin() + object * 200 + 200));
    }
    EXPECT_EQ(Find(2, 51), L"1 77");
}

}  // namespace
