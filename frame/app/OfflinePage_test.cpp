// The offline page with the DTM and the simulated actuator.

#include "frame/app/AppTest.h"
#include "platform/window/Input.h"
#include "platform/window/MessageBox.h"
#include "ui/framework/testing/FindWindows.h"

namespace {

constexpr LONG offlineParameters = 2;

class OfflinePageTest : public AppTest {
protected:
    // Opens it at the entry that stands so far below the first one.
    void Open(int entry) {
        const std::wstring page = session->Open(offlineParameters);
        ASSERT_NE(page, L"");
        window = session->GetDtm().FindWindowOfControl(page);
        SetFocus(FindTree(window));
        for (int i = 0; i < entry; ++i) Press(VK_DOWN);
    }
    void Press(UINT key, wchar_t character = 0) {
        InjectKey({key, true, character});
        InjectKey({key, false, 0});
        host.RunFor(5);
    }
    void CloseByItsCross() {
        SendMessageW(window, WM_CLOSE, 0, 0);
        EXPECT_TRUE(Wait([&] { return !session->GetDtm().IsOpen(offlineParameters); }));
    }
    HWND Field(const wchar_t* label) const {
        return GetWindow(GetWindow(FindText(window, label), GW_HWNDNEXT), GW_HWNDNEXT);
    }
    // The mark of the page's entry in the tree.
    int GetMark() const {
        const HWND tree = FindTree(window);
        TVITEMW item;
        item.mask = TVIF_IMAGE;
        item.hItem = reinterpret_cast<HTREEITEM>(SendMessageW(tree, TVM_GETNEXTITEM, TVGN_CARET, 0));
        SendMessageW(tree, TVM_GETITEMW, 0, reinterpret_cast<LPARAM>(&item));
        return item.iImage;
    }

    HWND window = nullptr;
};

}  // namespace

TEST_F(OfflinePageTest, AppliesAtOnceHoweverLongTheDtmIsBusy) {
    ASSERT_TRUE(session->StartNew());
    Open(1);
    const int plain = GetMark();
    SetFocus(Field(L"Motion inhibit time"));
    Press(VK_HOME);
    Press('1', L'1');
    Press(VK_RETURN, L'\r');
    const int edited = GetMark();
    EXPECT_NE(edited, plain);

    // The DTM waits for the device meanwhile.
    bool isWaiting = false;
    session->GetChannel().onRequest = [&](DeviceRequest& request) {
        if (!std::exchange(isWaiting, true)) request.delay = 500;
    };
    ASSERT_TRUE(session->Connect());
    EXPECT_TRUE(Wait([&] { return isWaiting; }));
    session->GetChannel().onRequest = nullptr;
    const HWND apply = FindText(window, L"Apply");
    SetFocus(apply);
    Press(VK_SPACE, L' ');
    EXPECT_FALSE(IsWindowEnabled(apply));
    EXPECT_EQ(GetMark(), plain);
    EXPECT_EQ(CWindow(Field(L"Motion inhibit time")).GetWindowText(), L"15");
}

TEST_F(OfflinePageTest, GoesOnInTheSameFieldWhenTheActuatorsTypeChangesThePages) {
    ASSERT_TRUE(session->StartNew());
    Open(5);
    const HWND type = Field(L"Actuator type");
    SetFocus(type);
    Press(VK_DOWN);
    Press(VK_TAB, L'\t');
    ASSERT_TRUE(Wait([&] { return !IsWindow(type); }));
    EXPECT_EQ(GetFocus(), Field(L"Actuator tag"));
    EXPECT_TRUE(IsWindowEnabled(FindText(window, L"Apply")));
}

// What is typed meanwhile would become part of the data set unasked.
TEST_F(OfflinePageTest, IsLockedUntilTheEndOfATransferThatHasBegunBefore) {
    const auto isLocked = [this] { return !IsWindowEnabled(FindText(window, L"OK")); };
    ASSERT_TRUE(session->StartNew());
    ASSERT_TRUE(session->Connect());
    ASSERT_TRUE(Run(Transfer::Upload));
    session->GetChannel().onRequest = [](DeviceRequest& request) { request.delay = 5; };
    ASSERT_TRUE(session->Request(Transfer::Upload));
    Open(1);
    CloseByItsCross();
    EXPECT_THAT(host.CallsOf(L"UserDialog"), testing::IsEmpty()) << "nobody has edited anything";
    Open(1);
    EXPECT_TRUE(isLocked());
    const std::wstring before = CWindow(Field(L"Motion inhibit time")).GetWindowText();
    SetFocus(Field(L"Motion inhibit time"));
    Press('1', L'1');
    Press(VK_RETURN, L'\r');
    ASSERT_TRUE(Wait([&] { return !isLocked() && session->HasTransferSucceeded(); }));
    EXPECT_EQ(CWindow(Field(L"Motion inhibit time")).GetWindowText(), before);

    // The DTM asks what shall become of an edit, and the user opens the page to look.
    SetFocus(Field(L"Motion inhibit time"));
    Press('1', L'1');
    CloseByItsCross();
    host.OnCall(L"UserDialog", [this](FrameCall&) { Open(1); });  // no answer is a refusal
    EXPECT_FALSE(session->Request(Transfer::Download));
    host.OnCall(L"UserDialog", nullptr);
    EXPECT_TRUE(Wait([&] { return !isLocked(); }));
}

TEST_F(OfflinePageTest, HasGoneWhenTheMessageAboutItsEditsComes) {
    bool isShown = false;
    SetMessageBoxProvider([&](const MessageBoxQuestion&) {
        EXPECT_FALSE(IsWindow(window));
        isShown = true;
        return IDOK;
    });
    ASSERT_TRUE(session->StartNew());
    Open(1);
    SetFocus(Field(L"Motion inhibit time"));
    Press('1', L'1');
    // The DTM waits at the frame's thread, which serves other work meanwhile.
    for (const wchar_t* call : {L"SaveRequest", L"UnlockDataSet"}) {
        host.OnCall(call, [this](FrameCall&) { host.RunFor(20); });
    }
    CloseByItsCross();
    EXPECT_TRUE(Wait([&] { return isShown; }));
    SetMessageBoxProvider(nullptr);
}

// "Open this window again to apply them", says the message about them.
TEST_F(OfflinePageTest, TakesUpTheEditsThatAClosedWindowHasLeft) {
    ASSERT_TRUE(session->StartNew());
    Open(1);
    const int plain = GetMark();
    EXPECT_FALSE(IsWindowEnabled(FindText(window, L"Apply")));
    SetFocus(Field(L"Motion inhibit time"));
    Press(VK_HOME);
    Press('1', L'1');
    CloseByItsCross();

    Open(0);
    EXPECT_TRUE(IsWindowEnabled(FindText(window, L"Apply")));
    SetFocus(FindText(window, L"OK"));
    Press(VK_SPACE, L' ');
    ASSERT_TRUE(Wait([&] { return !session->GetDtm().IsOpen(offlineParameters); }));
    Open(1);
    EXPECT_EQ(CWindow(Field(L"Motion inhibit time")).GetWindowText(), L"15");
    EXPECT_EQ(GetMark(), plain) << "it is applied";
}
