#include "dtm/runtime/LogicalThreadLock.h"

#include <gtest/gtest.h>
#include <string>
#include <thread>
#include <vector>

#include "dtm/runtime/ComApartment.h"
#include "dtm/runtime/GIT.h"
#include "platform/com/Object.h"
#include "platform/com/Proxy.h"
#include "platform/system/Wait.h"

namespace {

struct IFrame : IUnknown {
    static constexpr GUID iid = "1B8E6A52-53D0-4E0B-8C43-6B2F2E6C1101"_guid;
    using Parent = IUnknown;

    virtual HRESULT LockDataSet() = 0;
};

class FrameProxy : public com::Proxy<IFrame> {
public:
    using Proxy::Proxy;
    HRESULT LockDataSet() override { return Call(&IFrame::LockDataSet); }
};

const com::ProxyRegistration<IFrame, FrameProxy> frameProxy;

class CFrame : public CComObjectRoot<IFrame> {
public:
    explicit CFrame(std::function<void()> onLock) : onLock_(std::move(onLock)) {}
    HRESULT LockDataSet() override { return onLock_(), S_OK; }

private:
    const std::function<void()> onLock_;
};

}  // namespace

// The frame's thread waits for the lock while its owner, on another thread, calls the frame, which calls
// back.
TEST(LogicalThreadLock, LetsItsOwnerInAgainOnTheThreadThatWaitsForIt) {
    const ComApartment apartment;
    Threading::CLogicalThreadLock lock;
    std::vector<std::string> log;  // guarded by the lock

    _com_ptr_t<CComObject<CFrame>> frame;
    CComObject<CFrame>::CreateInstance(frame, [&] {
        const Threading::CScopedLock again(&lock);
        log.push_back("the owner's call enters");
    });
    const DWORD cookie = GetGIT().RegisterInterface(static_cast<IFrame*>(frame.GetInterfacePtr()));

    const EventHandle held(EventHandle::ManualReset);
    std::thread owner([&] {
        const ComApartment apartment;
        lock.Lock();
        lock.Lock();
        held.Set();
        EXPECT_EQ(GetGIT().GetInterface<IFrame>(cookie)->LockDataSet(), S_OK);
        lock.Unlock();
        log.push_back("the owner leaves");
        lock.Unlock();
    });
    WaitForSingleObject(held.Get(), INFINITE);
    {
        const Threading::CScopedLock waited(&lock);
        log.push_back("the other one enters");
    }
    owner.join();
    GetGIT().RevokeInterface(cookie);
    EXPECT_EQ(log, (std::vector<std::string>{"the owner's call enters", "the owner leaves",
                                             "the other one enters"}));
}

TEST(LogicalThreadLock, IsHandedOverToEveryoneWhoWaits) {
    Threading::CLogicalThreadLock lock;
    int entries = 0;
    std::vector<std::thread> threads;
    for (int i = 0; i < 4; ++i) {
        threads.emplace_back([&] {
            for (int n = 0; n < 500; ++n) {
                const Threading::CScopedLock held(&lock);
                const Threading::CScopedLock heldTwice(&lock);
                ++entries;
            }
        });
    }
    for (std::thread& thread : threads) thread.join();
    EXPECT_EQ(entries, 4 * 500);
}
