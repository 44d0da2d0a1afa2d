// The EEPROM pages with the DTM and the simulated actuator.

#include <fstream>

#include "frame/app/AppTest.h"
#include "platform/window/ButtonMessages.h"
#include "platform/window/FileDialog.h"
#include "platform/window/MessageBox.h"
#include "ui/framework/testing/FindWindows.h"

namespace {

constexpr LONG extraction = 1004;

class EepromPagesTest : public AppTest {
protected:
    EepromPagesTest() {
        SetFileDialogProvider([this](const FileDialogQuestion&) { return FromNativePath(file); });
        SetMessageBoxProvider([](const MessageBoxQuestion&) { return IDYES; });  // replace the file
        EXPECT_TRUE(session->StartNew());
        EXPECT_TRUE(session->Connect());
        EXPECT_TRUE(Wait([this] { return !(page = session->Open(extraction)).empty(); }));
        Click(L"Browse...");
        std::ofstream(file) << "older";
    }
    ~EepromPagesTest() override {
        SetFileDialogProvider(nullptr);
        SetMessageBoxProvider(nullptr);
    }

    HWND Find(const std::wstring& text) {
        return FindText(session->GetDtm().FindWindowOfControl(page), text);
    }
    void Click(const std::wstring& text) {
        EXPECT_TRUE(Wait([&] { return IsWindowEnabled(Find(text)) != FALSE; })) << ToUtf8(text);
        const HWND button = Find(text);
        SendMessageW(GetParent(button), WM_COMMAND, MAKEWPARAM(GetDlgCtrlID(button), BN_CLICKED),
                     reinterpret_cast<LPARAM>(button));
    }
    std::string Content() const {
        std::ifstream stream(file);
        return {std::istreambuf_iterator<char>(stream), {}};
    }

    const std::string file = nativeFolder + "/V 12.ucf";
    std::wstring page;
};

}  // namespace

TEST_F(EepromPagesTest, ExtractTheEepromAndShowIt) {
    Click(L"Upload from device");
    EXPECT_TRUE(Wait([this] { return Find(L"Back") != nullptr; }));
    EXPECT_THAT(Content(), testing::StartsWith("DATIM\t"));
    EXPECT_TRUE(Wait([this] { return Find(FromUtf8(Content())) != nullptr; }));
}

TEST_F(EepromPagesTest, LeaveAnOlderFileWholeWhenTheyAreClosedMeanwhile) {
    const std::wstring closed = page;
    session->GetChannel().onRequest = [&](DeviceRequest& request) {
        if (request.kind != DeviceRequest::Kind::Read || request.slot != 1) return;
        request.delay = 50;
        if (!std::exchange(page, {}).empty())
            host.Post([&] { EXPECT_TRUE(session->GetDtm().CloseControl(closed)); });
    };
    Click(L"Upload from device");
    EXPECT_TRUE(
        Wait([this] { return std::ranges::count(messages, "The export of the EEPROM was cancelled.") > 0; }));
    EXPECT_TRUE(session->GetDtm().GetControls().empty());
    EXPECT_EQ(Content(), "older");
}

TEST_F(EepromPagesTest, TryAgainWhenTheBusIsBack) {
    ActuatorChannel& channel = session->GetChannel();
    channel.onRequest = [&](DeviceRequest& request) {
        if (request.kind == DeviceRequest::Kind::Read && request.slot == 1)
            host.Post([&] { channel.SetBusCut(true); });
    };
    Click(L"Upload from device");
    EXPECT_TRUE(Wait([this] { return !messages.empty(); }));
    EXPECT_EQ(Content(), "older");
    channel.onRequest = nullptr;
    channel.SetBusCut(false);
    Click(L"Upload from device");
    EXPECT_TRUE(Wait([this] { return Find(L"Back") != nullptr; }));
}
