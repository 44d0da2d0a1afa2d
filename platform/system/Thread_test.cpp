/*
 * Checks what a thread's handle reports while the thread runs and after it ends, and in which
 * order a thread clears up on its way out. The clean-up case runs one shared function twice: on a
 * std::thread, which is joined, and on a thread from _beginthreadex, whose end is seen through its
 * handle.
 */
#include "platform/system/Thread.h"

#include <gtest/gtest.h>
#include <string>
#include <thread>

#include "platform/system/ThreadQueue.h"
#include "platform/system/Wait.h"

namespace {

TEST(Thread, IsSignalledWithItsExitCodeAtItsEnd) {
    // The event holds the thread back, so the time-out and STILL_ACTIVE below do not depend on
    // speed.
    const HANDLE go = CreateEventW(nullptr, FALSE, FALSE, nullptr);
    const auto run = [](void* event) -> unsigned {
        WaitForSingleObject(event, INFINITE);
        return GetCurrentThreadId();
    };
    unsigned id = 0;
    const auto thread = reinterpret_cast<HANDLE>(_beginthreadex(nullptr, 0, run, go, 0, &id));
    EXPECT_EQ(WAIT_TIMEOUT, WaitForSingleObject(thread, 5));
    DWORD code = 0;
    EXPECT_TRUE(GetExitCodeThread(thread, &code));
    EXPECT_EQ(STILL_ACTIVE, code);
    SetEvent(go);
    EXPECT_EQ(WAIT_OBJECT_0, WaitForSingleObject(thread, INFINITE));
    EXPECT_EQ(WAIT_OBJECT_0, WaitForSingleObject(thread, 0)) << "it stays signalled";
    EXPECT_TRUE(GetExitCodeThread(thread, &code));
    EXPECT_EQ(id, code);
    EXPECT_NE(GetCurrentThreadId(), id);
    CloseHandle(thread);
    CloseHandle(go);
    EXPECT_EQ(0U, _beginthreadex(nullptr, 0, nullptr, nullptr, 0, &id));
}

struct Noting {
    std::string* notes = nullptr;
    ~Noting() {
        if (notes) *notes += "object ";
    }
};

// The layer above keeps its state in thread-local objects, which its clean-up must find alive.
void NoteTheEnd(std::string& notes, std::string* notesOfObject) {
    thread_local Noting object;
    // Work runs last in, first out, and before the destructor of `object`, which was made earlier.
    // So "second" comes first and lets the queued call run, then "first" adds "late", which still
    // gets its turn.
    AtThreadEnd([&notes] {
        notes += "first ";
        AtThreadEnd([&notes] { notes += "late "; });
    });
    object.notes = notesOfObject;
    AtThreadEnd([&notes] {
        notes += "second ";
        ThreadQueue::Current().ServeCalls();
    });
    ThreadQueue::Current().Submit([&notes] { notes += "call "; }, nullptr);
}

TEST(Thread, RunsItsLastWorkInReverseWhileAllStillWorks) {
    std::string notes;
    std::thread([&] { NoteTheEnd(notes, &notes); }).join();
    EXPECT_EQ("second call first late object ", notes);

    notes.clear();
    const auto run = [](void* text) -> unsigned {
        // The object leaves no note here, because this test waits for the handle and does not join
        // the thread.
        NoteTheEnd(*static_cast<std::string*>(text), nullptr);
        return 0;
    };
    const auto thread = reinterpret_cast<HANDLE>(_beginthreadex(nullptr, 0, run, &notes, 0, nullptr));
    WaitForSingleObject(thread, INFINITE);
    EXPECT_EQ("second call first late ", notes) << "all of it before the handle is signalled";
    CloseHandle(thread);
}

// Nobody ever joins or ends this thread: no sanitizer may mind at the end of the process.
TEST(Thread, MayRunOnWhenTheProcessEnds) {
    const auto run = [](void*) -> unsigned {
        // With no handles and no time limit the wait has nothing to return for; calls are served
        // inside it.
        for (;;) WaitServing(0, nullptr, INFINITE);
    };
    const auto thread = reinterpret_cast<HANDLE>(_beginthreadex(nullptr, 0, run, nullptr, 0, nullptr));
    EXPECT_EQ(WAIT_TIMEOUT, WaitForSingleObject(thread, 5));
    CloseHandle(thread);
}

}  // namespace
