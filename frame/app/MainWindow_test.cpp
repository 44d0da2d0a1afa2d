#include "frame/app/MainWindow.h"

#include "frame/app/AppTest.h"
#include "frame/app/MainWindowTemplate.h"
#include "interfaces/ActuatorParameters.h"
#include "interfaces/PlendorSatellite.h"
#include "platform/window/Input.h"
#include "platform/window/MessageBox.h"
#include "platform/window/SystemValues.h"
#include "ui/framework/testing/FindWindows.h"

namespace {

class MainWindowTest : public AppTest {
protected:
    MainWindowTest() {
        SetMessageBoxProvider([this](const MessageBoxQuestion& question) {
            questions.push_back(question.text);
            lastType = question.type;
            return answer;
        });
        EXPECT_TRUE(session->StartNew());
        window.emplace(*session);
        EXPECT_TRUE(window->Create(nullptr));
    }
    ~MainWindowTest() override {
        window.reset();
        SetMessageBoxProvider(nullptr);
    }

    CWindow Item(int id) const { return window->GetDlgItem(id); }
    void Click(int id) { window->SendMessage(WM_COMMAND, MAKEWPARAM(id, BN_CLICKED), 0); }
    // The button of the function with this label.
    int Function(const std::wstring& label) const {
        int id = mainwindow::FirstFunction;
        while (Item(id) && Item(id).GetWindowText() != label) ++id;
        return id;
    }
    bool WaitUntilEnabled(int id) {
        return Wait([&] { return Item(id).IsWindowEnabled() != FALSE; });
    }

    std::optional<MainWindow> window;
    std::vector<std::wstring> questions;
    UINT lastType = 0;
    int answer = IDNO;
};

}  // namespace

TEST_F(MainWindowTest, OffersWhatIsPossible) {
    EXPECT_TRUE(Item(mainwindow::Connect).IsWindowEnabled());
    EXPECT_FALSE(Item(mainwindow::Upload).IsWindowEnabled());
    const int control = Function(L"Actuator Control");
    EXPECT_FALSE(Item(control).IsWindowEnabled());
    const int online = Function(L"Online Parameters");
    EXPECT_EQ(Item(online + mainwindow::FirstObstacle - mainwindow::FirstFunction).GetWindowText(),
              L"belongs to another product");

    Click(mainwindow::Connect);
    ASSERT_TRUE(WaitUntilEnabled(mainwindow::Upload));
    EXPECT_TRUE(WaitUntilEnabled(control));
    EXPECT_FALSE(Item(online).IsWindowEnabled());
    Click(mainwindow::Upload);
    EXPECT_TRUE(Wait([&] { return !Item(mainwindow::Disconnect).IsWindowEnabled(); }));
    EXPECT_TRUE(WaitUntilEnabled(mainwindow::Disconnect));
    EXPECT_TRUE(session->HasTransferSucceeded());
    Click(mainwindow::Disconnect);
    EXPECT_TRUE(WaitUntilEnabled(mainwindow::Connect));
}

TEST_F(MainWindowTest, OpensPagesAndClosesThemWithItself) {
    window->OpenWhenReady(2, 1001);
    Click(mainwindow::Connect);
    ASSERT_TRUE(Wait([&] { return session->GetDtm().GetControls().size() == 2; }));
    answer = IDCANCEL;
    window->SendMessage(WM_CLOSE);
    EXPECT_THAT(questions, testing::ElementsAre(testing::HasSubstr(L"not been applied")));
    EXPECT_EQ(lastType & MB_DEFMASK, MB_DEFBUTTON2) << "a hasty Return keeps the program open";
    EXPECT_TRUE(window->IsWindow());
    EXPECT_EQ(session->GetDtm().GetControls().size(), 2u);

    answer = IDOK;
    EXPECT_TRUE(Wait([&] {
        window->SendMessage(WM_CLOSE);  // a page may be at work
        return !window->IsWindow();
    }));
    EXPECT_TRUE(session->GetDtm().GetControls().empty());
}

// The DTM asks for a save when it has stored what was applied before, and once more when it is released.
TEST_F(MainWindowTest, SavesNothingAgainstTheUsersWill) {
    constexpr LONG offline = 1;
    constexpr LONG apply = 2;
    HostedDtm& dtm = session->GetDtm();
    SetMessageBoxProvider([&](const MessageBoxQuestion&) {
        dtm.Read(&IParameterAccess::SetEngineeringValue, offline, ActuatorParameter::deadband, L"4.1");
        EXPECT_TRUE(dtm.Ask(&IParameterAccess::ManageEditSession, offline, apply, L""));
        EXPECT_TRUE(host.WaitForCall(L"SaveRequest"));
        host.RunFor(20);
        return IDNO;
    });
    window->SendMessage(WM_CLOSE);
    EXPECT_FALSE(window->IsWindow());
    dtm.End();
    EXPECT_FALSE(session->HasDataSet());
}

TEST_F(MainWindowTest, OpensNoPagesOverThoseThatTheUserOpens) {
    window->OpenWhenReady(2, 1001);
    Click(Function(L"Offline Parameters"));
    Click(mainwindow::Connect);
    ASSERT_TRUE(WaitUntilEnabled(Function(L"Actuator Control")));
    const std::vector<std::wstring> pages = session->GetDtm().GetControls();
    ASSERT_EQ(pages.size(), 1u);
    ASSERT_TRUE(Wait([&] { return session->GetDtm().CloseControl(pages[0]); }));
    ASSERT_TRUE(WaitUntilEnabled(Function(L"Offline Parameters")));
    host.RunFor(20);
    EXPECT_TRUE(session->GetDtm().GetControls().empty());
}

// The actuator would get a part of a download.
TEST_F(MainWindowTest, ClosesWhenTheTransferHasSucceeded) {
    const auto tells = [&](const wchar_t* text) {
        return Wait([&] { return Item(mainwindow::TransferText).GetWindowText() == text; });
    };
    Click(mainwindow::Connect);
    ASSERT_TRUE(WaitUntilEnabled(mainwindow::Upload));
    ASSERT_TRUE(Run(Transfer::Upload));
    session->GetChannel().onRequest = [](DeviceRequest& request) {
        if (request.kind == DeviceRequest::Kind::Write) request.errorCode = L"00A0";
    };
    for (const bool succeeds : {false, true}) {
        ASSERT_TRUE(WaitUntilEnabled(mainwindow::Download));
        Click(mainwindow::Download);
        window->SendMessage(WM_CLOSE);
        EXPECT_TRUE(window->IsWindow());
        EXPECT_TRUE(questions.empty());
        if (succeeds) break;
        EXPECT_TRUE(tells(L"Connected. Download failed"));
        host.RunFor(300);
        EXPECT_TRUE(window->IsWindow()) << "somebody has to learn of that";
        session->GetChannel().onRequest = nullptr;
    }
    EXPECT_TRUE(Wait([&] { return !window->IsWindow(); }));
    EXPECT_TRUE(session->HasTransferSucceeded());
}

TEST_F(MainWindowTest, LeavesTheOperatingButtonsInSightOnASmallScreen) {
    constexpr LONG control = 1001;
    constexpr LONG observe = 1000;
    const SIZE usual{GetSystemMetrics(SM_CXSCREEN), GetSystemMetrics(SM_CYSCREEN)};
    SetScreenSize({1024, 768});
    window->ShowWindow(SW_SHOW);
    window->OpenWhenReady(control, observe);
    Click(mainwindow::Connect);
    EXPECT_TRUE(Wait([&] { return session->GetDtm().GetControls().size() == 2; }));
    HWND page = nullptr;
    for (const std::wstring& id : session->GetDtm().GetControls()) {
        const HWND each = session->GetDtm().FindWindowOfControl(id);
        if (FindText(each, L"Stop")) page = each;
    }
    const auto isInSight = [](HWND button) {
        RECT place{};
        GetWindowRect(button, &place);
        return WindowFromPoint({place.right - 1, place.top}) == button;
    };
    for (const wchar_t* button : {L"Open", L"Close", L"Stop", L"Go to:", L"DO4"}) {
        EXPECT_TRUE(isInSight(FindText(page, button))) << ToUtf8(button);
    }
    for (const int button : {mainwindow::Disconnect, mainwindow::Download}) {
        EXPECT_TRUE(isInSight(Item(button))) << "the main window is above the observe page";
    }
    SetScreenSize(usual);
}

TEST_F(MainWindowTest, SwitchesTheSimulatedActuator) {
    Actuator& actuator = session->GetChannel().actuator;
    const CWindow second = Item(mainwindow::FirstRelay + 1);
    second.SendMessage(BM_SETCHECK, BST_CHECKED);
    Click(mainwindow::FirstRelay + 1);
    EXPECT_EQ(actuator.Read(0, 29), (Actuator::Bytes{0, 2}));
    actuator.SetRelay(2, false);
    EXPECT_TRUE(Wait([&] { return second.SendMessage(BM_GETCHECK) == BST_UNCHECKED; }));
}

TEST_F(MainWindowTest, TellsThatTheBusIsCut) {
    const auto tells = [&](const wchar_t* text) {
        return Wait([&] { return Item(mainwindow::TransferText).GetWindowText() == text; });
    };
    Click(mainwindow::Connect);
    ASSERT_TRUE(tells(L"Connected"));
    for (const bool isCut : {true, false}) {
        Item(mainwindow::BusCut).SendMessage(BM_SETCHECK, isCut ? BST_CHECKED : BST_UNCHECKED);
        Click(mainwindow::BusCut);
        EXPECT_TRUE(tells(isCut ? L"The bus is cut" : L"Connected"));
    }
}
