#include "dtm/runtime/PumpingWait.h"

#include <optional>
#include <utility>

#include "platform/system/Clock.h"
#include "platform/window/Message.h"

namespace {

// Keeps the WM_QUIT that arrives while this thread pumps and posts it again when the outermost pump ends.
class QuitKeeper {
public:
    QuitKeeper() { ++depth; }
    ~QuitKeeper() {
        if (--depth == 0 && exitCode) PostQuitMessage(*std::exchange(exitCode, std::nullopt));
    }
    QuitKeeper(const QuitKeeper&) = delete;
    QuitKeeper& operator=(const QuitKeeper&) = delete;

    void Keep(const MSG& quit) { exitCode = static_cast<int>(quit.wParam); }

private:
    static thread_local int depth;
    static thread_local std::optional<int> exitCode;
};

thread_local int QuitKeeper::depth = 0;
thread_local std::optional<int> QuitKeeper::exitCode;

bool IsInput(UINT message) {
    return (message >= WM_KEYFIRST && message <= WM_KEYLAST) ||
           (message >= WM_MOUSEFIRST && message <= WM_MOUSELAST);
}

// False when no message is there.
bool PumpMessage(QuitKeeper& keeper) {
    MSG message;
    if (!PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE)) return false;
    if (message.message == WM_QUIT) {
        keeper.Keep(message);
    } else if (!IsInput(message.message)) {
        TranslateMessage(&message);
        DispatchMessageW(&message);
    }
    return true;
}

}  // namespace

void PumpMessages() {
    QuitKeeper keeper;
    while (PumpMessage(keeper)) {
    }
}

DWORD WaitForMultipleObjectsPumping(DWORD count, const HANDLE* handles, DWORD milliseconds) {
    const QuitKeeper keeper;
    const DWORD start = GetTickCount();
    DWORD remaining = milliseconds;
    for (;;) {
        const DWORD result = MsgWaitForMultipleObjects(count, handles, FALSE, remaining, QS_ALLINPUT);
        if (result != WAIT_OBJECT_0 + count) return result;
        PumpMessages();
        if (milliseconds == INFINITE) continue;
        const DWORD elapsed = GetTickCount() - start;
        if (elapsed >= milliseconds) {
            // What the messages did may have signalled a handle.
            return count == 0 ? WAIT_TIMEOUT : WaitForMultipleObjects(count, handles, FALSE, 0);
        }
        remaining = milliseconds - elapsed;
    }
}

bool WaitForSingleObjectPumping(HANDLE handle, DWORD milliseconds) {
    return WaitForMultipleObjectsPumping(1, &handle, milliseconds) == WAIT_OBJECT_0;
}

bool PumpUntil(const std::function<bool()>& condition, DWORD milliseconds) {
    constexpr DWORD step = 10;  // the condition may come true without a message
    QuitKeeper keeper;
    const DWORD start = GetTickCount();
    while (!condition()) {
        if (GetTickCount() - start >= milliseconds) return false;
        if (!PumpMessage(keeper)) MsgWaitForMultipleObjects(0, nullptr, FALSE, step, QS_ALLINPUT);
    }
    return true;
}
