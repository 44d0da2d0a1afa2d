#include "platform/atl/MessageMap.h"

#include "platform/atl/WindowImpl.h"
#include "platform/window/Gdi.h"
#include "platform/window/WindowTest.h"

namespace {

constexpr UINT someCode = 7;

// A control class of the module over one of the system's, which handles its own notifications.
class Field : public CWindowImpl<Field> {
public:
    static constexpr CWndClassInfo classInfo{.name = L"TestField", .superclass = L"#32770"};

    explicit Field(std::string& log) : log_(log) {}

    BOOL ProcessWindowMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam, LRESULT& result,
                              DWORD) override {
        const MessageRouter route(this, window, message, wParam, lParam, result);
        return route.ReflectedCommandCode(someCode, &Field::OnOwnCommand) ||
               route.ReflectedNotifyCode(someCode, &Field::OnOwnNotification) ||
               route.Message(OCM_CTLCOLORSTATIC, &Field::OnOwnColor);
    }

private:
    LRESULT OnOwnCommand(WORD, WORD id, HWND control, BOOL&) {
        log_ += control == m_hWnd ? "command " + std::to_string(id) + ";" : "stranger;";
        return 11;
    }
    LRESULT OnOwnNotification(int id, NMHDR*, BOOL&) {
        log_ += "notification " + std::to_string(id) + ";";
        return 12;
    }
    LRESULT OnOwnColor(UINT, WPARAM, LPARAM, BOOL&) { return 13; }

    std::string& log_;
};

class PageBase : public CWindowImpl<PageBase, CWindow, CNullTraits> {
public:
    BOOL ProcessWindowMessage(HWND, UINT message, WPARAM wParam, LPARAM, LRESULT& result, DWORD) override {
        log += "base;";
        result = static_cast<LRESULT>(wParam) + 100;
        return message == WM_APP || message == WM_COMMAND;
    }
    std::string log;
};

class Page : public PageBase {
public:
    BOOL ProcessWindowMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam, LRESULT& result,
                              DWORD map) override {
        const MessageRouter route(this, window, message, wParam, lParam, result);
        if (map == 1) return route.Message(WM_TIMER, &Page::OnContainedTimer);
        return route.Message(WM_APP, &Page::OnApp) || route.Command(3, 0, &Page::OnThree) ||
               route.Reflect() ||
               PageBase::ProcessWindowMessage(window, message, wParam, lParam, result, map);
    }

private:
    LRESULT OnContainedTimer(UINT, WPARAM, LPARAM, BOOL&) {
        log += "contained;";
        return 1;
    }
    LRESULT OnApp(UINT, WPARAM wParam, LPARAM, BOOL& handled) {
        handled = wParam != 0;
        return 5;
    }
    LRESULT OnThree(WORD, WORD, HWND, BOOL&) { return 3; }
};

class MessageMapTest : public WindowTest {
protected:
    Page page;
    Field field{page.log};

    void SetUp() override {
        page.Create(nullptr);
        field.Create(page, {}, nullptr, 0, 0, 42);
        ASSERT_TRUE(field.IsWindow());
        page.log.clear();
    }
    void TearDown() override { page.DestroyWindow(); }
};

TEST_F(MessageMapTest, AMessageWalksUntilAnEntryHandlesIt) {
    EXPECT_EQ(page.SendMessage(WM_APP, 1), 5);
    EXPECT_EQ(page.log, "");
    EXPECT_EQ(page.SendMessage(WM_APP, 0), 100);
    EXPECT_EQ(page.log, "base;");
    EXPECT_EQ(page.SendMessage(WM_COMMAND, MAKEWPARAM(3, 0)), 3);
    EXPECT_EQ(page.SendMessage(WM_COMMAND, MAKEWPARAM(4, 0)), 104);  // a command without window stays here
}

TEST_F(MessageMapTest, NotificationsComeBackToTheirSender) {
    const auto self = reinterpret_cast<LPARAM>(field.m_hWnd);
    EXPECT_EQ(page.SendMessage(WM_COMMAND, MAKEWPARAM(42, someCode), self), 11);
    NMHDR header{field, 42, someCode};
    EXPECT_EQ(page.SendMessage(WM_NOTIFY, 42, reinterpret_cast<LPARAM>(&header)), 12);
    EXPECT_EQ(page.SendMessage(WM_CTLCOLORSTATIC, 0, self), 13);
    const auto usual = reinterpret_cast<LRESULT>(GetSysColorBrush(COLOR_WINDOW));
    EXPECT_EQ(page.SendMessage(WM_CTLCOLOREDIT, 0, self), usual);
    EXPECT_EQ(page.log, "command 42;notification 42;");
}

TEST_F(MessageMapTest, AContainedWindowHasAMapOfItsOwner) {
    TestWindow inner({.parent = page});
    CContainedWindow contained(&page, 1);
    ASSERT_TRUE(contained.SubclassWindow(inner));
    page.log.clear();
    EXPECT_EQ(SendMessageW(inner, WM_TIMER, 1, 0), 1);
    EXPECT_EQ(page.log, "contained;");
    EXPECT_EQ(contained.UnsubclassWindow(), inner);
    EXPECT_EQ(SendMessageW(inner, WM_TIMER, 1, 0), 0);
}

}  // namespace
