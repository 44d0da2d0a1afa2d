#include "platform/system/Wait.h"

#include <atomic>
#include <functional>
#include <gtest/gtest.h>
#include <thread>
#include <vector>

#include "platform/system/Thread.h"
#include "platform/system/ThreadQueue.h"

namespace {

HANDLE AutoEvent(bool signalled = false) {
    return CreateEventW(nullptr, FALSE, signalled, nullptr);
}
HANDLE ManualEvent(bool signalled = false) {
    return CreateEventW(nullptr, TRUE, signalled, nullptr);
}

// Runs `work` on a thread of the layer and gives its handle.
HANDLE Start(std::function<void()> work, unsigned* id = nullptr) {
    auto* argument = new std::function<void()>(std::move(work));
    const auto run = [](void* own) -> unsigned {
        const std::unique_ptr<std::function<void()>> function(static_cast<std::function<void()>*>(own));
        (*function)();
        return 7;
    };
    return reinterpret_cast<HANDLE>(_beginthreadex(nullptr, 0, run, argument, 0, id));
}

TEST(Wait, LowestSignalledHandleWins) {
    const HANDLE handles[] = {AutoEvent(), ManualEvent(true), AutoEvent(true)};
    EXPECT_EQ(WAIT_OBJECT_0 + 1, WaitForMultipleObjects(3, handles, FALSE, INFINITE));
    ResetEvent(handles[1]);
    EXPECT_EQ(WAIT_OBJECT_0 + 2, WaitForMultipleObjects(3, handles, FALSE, 0));
    EXPECT_EQ(WAIT_TIMEOUT, WaitForMultipleObjects(3, handles, FALSE, 5));
    for (const HANDLE handle : handles) CloseHandle(handle);
    EXPECT_EQ(WAIT_FAILED, WaitForSingleObject(handles[0], 0));
    EXPECT_EQ(ERROR_INVALID_HANDLE, GetLastError());
}

TEST(Wait, ThreadHandleIsSignalledAtItsEnd) {
    const HANDLE go = AutoEvent();
    const HANDLE thread = Start([go] { WaitForSingleObject(go, INFINITE); });
    EXPECT_EQ(WAIT_TIMEOUT, WaitForSingleObject(thread, 5));
    DWORD code = 0;
    EXPECT_TRUE(GetExitCodeThread(thread, &code));
    EXPECT_EQ(STILL_ACTIVE, code);
    SetEvent(go);
    EXPECT_EQ(WAIT_OBJECT_0, WaitForSingleObject(thread, INFINITE));
    EXPECT_TRUE(GetExitCodeThread(thread, &code));
    EXPECT_EQ(7U, code);
    CloseHandle(thread);
    CloseHandle(go);
}

}  // namespace
