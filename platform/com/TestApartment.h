#pragma once

#include <functional>
#include <thread>

#include "platform/com/Apartment.h"
#include "platform/system/ThreadQueue.h"
#include "platform/system/Wait.h"

// A thread of a test that stands in an apartment of its own and serves calls, as a thread with a message
// loop.
class TestApartment {
public:
    TestApartment() {
        const HANDLE started = CreateEventW(nullptr, TRUE, FALSE, nullptr);
        thread_ = std::thread([this, started] {
            CoInitialize(nullptr);
            queue_ = &ThreadQueue::Current();
            SetEvent(started);
            WaitServing(1, &stop_, INFINITE);
            CoUninitialize();
        });
        WaitForSingleObject(started, INFINITE);
        CloseHandle(started);
    }
    ~TestApartment() {
        End();
        CloseHandle(stop_);
    }

    // Runs `work` on the thread; waits for it, serving calls to the caller.
    void Run(const std::function<void()>& work) {
        const HANDLE done = CreateEventW(nullptr, TRUE, FALSE, nullptr);
        queue_->Submit(
            [&] {
                work();
                SetEvent(done);
            },
            nullptr);
        WaitServing(1, &done, INFINITE);
        CloseHandle(done);
    }

    // Leaves the apartment and ends the thread.
    void End() {
        SetEvent(stop_);
        if (thread_.joinable()) thread_.join();
    }

private:
    const HANDLE stop_ = CreateEventW(nullptr, TRUE, FALSE, nullptr);
    ThreadQueue* queue_ = nullptr;
    std::thread thread_;
};
