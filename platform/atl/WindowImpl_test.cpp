#include <thread>
#include <vector>

#include "platform/atl/WindowImplSafe.h"
#include "platform/system/Thread.h"
#include "platform/window/WindowTest.h"

namespace {

constexpr UINT WM_WORK = WM_APP + 100;
constexpr UINT WM_END = WM_APP + 99;

struct Log {
    std::vector<std::string> lines;
    bool deleted = false;
};

// Ends itself with its window, as the owners of hidden windows do.
class HiddenWindow : public CWindowImplSafe<HiddenWindow> {
public:
    explicit HiddenWindow(Log& log) : log_(log) {}
    ~HiddenWindow() override { log_.deleted = true; }

    BOOL ProcessWindowMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam, LRESULT& result,
                              DWORD) override {
        if (message == WM_NCDESTROY) log_.lines.push_back(m_hWnd ? "nc destroy with handle" : "nc destroy");
        const MessageRouter route(this, window, message, wParam, lParam, result);
        return route.Message(WM_END, &HiddenWindow::OnEnd) || route.Message(WM_WORK, &HiddenWindow::OnWork);
    }
    void OnFinalMessage(HWND window) override {
        log_.lines.push_back(IsWindow() || ::IsWindow(window) ? "final while alive" : "final");
        delete this;
    }

private:
    LRESULT OnEnd(UINT, WPARAM, LPARAM, BOOL&) {
        SendMessage(WM_CLOSE);
        log_.lines.push_back("end handled");
        return 1;
    }
    LRESULT OnWork(UINT, WPARAM wParam, LPARAM lParam, BOOL&) {
        log_.lines.push_back("work " + std::to_string(wParam) + " " + std::to_string(lParam));
        return 1;
    }

    Log& log_;
};

class WindowImplTest : public WindowTest {};

TEST_F(WindowImplTest, AHiddenWindowTakesPostsOfOtherThreadsAndEndsAfterItsOutermostMessage) {
    Log log;
    auto* object = new HiddenWindow(log);
    const HWND window = object->Create(nullptr);
    ASSERT_TRUE(IsWindow(window));
    EXPECT_EQ(object->m_hWnd, window);
    EXPECT_EQ(GetParent(window), nullptr);
    EXPECT_EQ(GetWindowLongPtrW(window, GWL_STYLE), 0);

    std::thread([window] {
        EXPECT_TRUE(PostMessageW(window, WM_WORK, 7, -8));
        EXPECT_TRUE(PostMessageW(window, WM_END, 0, 0));
        EXPECT_TRUE(PostMessageW(window, WM_WORK, 9, 9));  // pending when the window ends: dropped
    }).join();
    EXPECT_TRUE(log.lines.empty());
    PumpMessages();

    EXPECT_EQ(log.lines, (std::vector<std::string>{"work 7 -8", "nc destroy", "end handled", "final"}));
    EXPECT_TRUE(log.deleted);
    EXPECT_FALSE(PostMessageW(window, WM_WORK, 0, 0));
    EXPECT_FALSE(PostMessageW(nullptr, WM_WORK, 0, 0));
}

// Another thread's message is served while the owner waits for something else, and answers its sender.
TEST_F(WindowImplTest, ASentMessageOfAnotherThreadRunsOnTheOwnersThreadAndMayCallBack) {
    class Echo : public CWindowImpl<Echo, CWindow, CNullTraits> {
    public:
        BOOL ProcessWindowMessage(HWND, UINT message, WPARAM wParam, LPARAM lParam, LRESULT& result,
                                  DWORD) override {
            if (message != WM_WORK) return FALSE;
            EXPECT_EQ(GetCurrentThreadId(), owner);
            const HWND caller = reinterpret_cast<HWND>(lParam);
            result =
                caller ? 10 * SendMessageW(caller, WM_WORK, wParam, 0) : static_cast<LRESULT>(wParam) + 1;
            return TRUE;
        }
        const DWORD owner = GetCurrentThreadId();
    };
    Echo mine;
    const HWND window = mine.Create(nullptr);
    LRESULT answer = 0;
    const DWORD ownThread = GetCurrentThreadId();
    std::thread other([&] {
        Echo theirs;
        const HWND caller = theirs.Create(nullptr);
        answer = SendMessageW(window, WM_WORK, 4, reinterpret_cast<LPARAM>(caller));
        theirs.DestroyWindow();
        PostThreadMessageW(ownThread, WM_APP, 0, 0);
    });
    MSG message{};
    while (message.message != WM_APP) GetMessageW(&message, nullptr, 0, 0);  // others may be left from before
    other.join();
    EXPECT_EQ(answer, 50);
    EXPECT_TRUE(mine.DestroyWindow());
}

// A handler may end the object and the window that it runs for.
TEST_F(WindowImplTest, AnObjectMayEndInItsOwnHandler) {
    struct Button : CWindowImpl<Button, CWindow, CNullTraits> {
        BOOL ProcessWindowMessage(HWND, UINT message, WPARAM, LPARAM, LRESULT&, DWORD) override {
            if (message == WM_WORK) (*end)();
            return FALSE;
        }
        std::function<void()>* end = nullptr;
    };
    auto button = std::make_unique<Button>();
    const HWND window = button->Create(nullptr);
    std::function<void()> end = [&] {
        button->DestroyWindow();
        button.reset();
    };
    button->end = &end;
    SendMessageW(window, WM_WORK, 0, 0);
    EXPECT_FALSE(button);
    EXPECT_FALSE(IsWindow(window));
}

}  // namespace
