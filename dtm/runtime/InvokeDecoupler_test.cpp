/*
 * Runs a piece of work twice, once returning and once throwing, and checks that it ran on another
 * thread and was destroyed inside that thread's apartment.
 */
#include "dtm/runtime/InvokeDecoupler.h"

#include <gtest/gtest.h>
#include <stdexcept>

#include "dtm/runtime/Handles.h"
#include "platform/com/Apartment.h"
#include "platform/system/Thread.h"
#include "platform/system/Wait.h"

namespace {

class Work : public IDecoupledFunctionObject {
public:
    Work(const EventHandle& ended, DWORD& thread, bool fails)
        : ended_(ended), thread_(thread), fails_(fails) {}
    ~Work() override {
        // S_FALSE means that COM was already initialised on this thread. That call counts too and
        // needs its own CoUninitialize.
        EXPECT_EQ(CoInitialize(nullptr), S_FALSE) << "ends in its apartment";
        CoUninitialize();
        ended_.Set();
    }
    void Execute() override {
        thread_ = GetCurrentThreadId();
        if (fails_) throw std::runtime_error("refused");
    }

private:
    const EventHandle& ended_;
    DWORD& thread_;
    const bool fails_;
};

}  // namespace

TEST(InvokeDecoupler, DoesTheWorkOnAThreadOfItsOwn) {
    EXPECT_FALSE(CInvokeDecoupler::Invoke(nullptr));
    for (const bool fails : {false, true}) {
        const EventHandle ended(EventHandle::AutoReset);
        DWORD thread = 0;
        EXPECT_TRUE(CInvokeDecoupler::Invoke(std::make_unique<Work>(ended, thread, fails)));
        // The work refers to both locals of this round, so the round must not end before the
        // destructor signals.
        WaitForSingleObject(ended.Get(), INFINITE);
        EXPECT_NE(thread, 0u);
        EXPECT_NE(thread, GetCurrentThreadId());
    }
}
