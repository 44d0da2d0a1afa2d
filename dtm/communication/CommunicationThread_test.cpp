#include "dtm/communication/CommunicationThread.h"

#include <gtest/gtest.h>

#include "dtm/runtime/ComApartment.h"
#include "dtm/runtime/GIT.h"
#include "platform/com/TestApartment.h"
#include "platform/com/TestObject.h"
#include "platform/system/ThreadQueue.h"

namespace {

// Counts the answers; in the middle of each it does what a test wants.
class TestSink : public _IFdtCommunicationEvents2 {
public:
    void OnAbort(const _bstr_t&) override {}
    void OnConnectResponse(const _bstr_t&, const _bstr_t&) override {}
    void OnDisconnectResponse(const _bstr_t&, const _bstr_t&) override {}
    void OnTransactionResponse(const _bstr_t&, const _bstr_t& response) override {
        work();
        answers += response.str();
    }
    void OnConnectResponse2(const _bstr_t&, const _bstr_t&, const _bstr_t&) override {}

    std::function<void()> work;
    std::wstring answers;
};

TEST(CommunicationThread, EndsAfterTheAnswerThatIsBeingDelivered) {
    const ComApartment apartment;
    const ITestObjectPtr ours = CTestObject::Make();
    const DWORD cookie = GetGIT().RegisterInterface(ours);

    TestSink sink;
    auto thread = std::make_unique<CCommunicationThread>(sink);
    EXPECT_FALSE(thread->GetEventsSink());
    thread->Start();
    thread->Start();
    const DWORD events = GetGIT().RegisterInterface(thread->GetEventsSink());

    // The answer calls this thread, which by then waits for the answer to end.
    const EventHandle delivering(EventHandle::ManualReset);
    DWORD threadId = 0;
    sink.work = [&] {
        threadId = GetCurrentThreadId();
        delivering.Set();
        Sleep(20);
        EXPECT_EQ(GetGIT().GetInterface<ITestObject>(cookie)->DoNothing(), S_OK);
    };
    std::thread parent([&] {
        const ComApartment itsApartment;
        const auto object = GetGIT().GetInterface<IFdtCommunicationEvents>(events);
        EXPECT_EQ(object->OnTransactionResponse(nullptr, _bstr_t(L"first").GetBSTR()), S_OK);
        EXPECT_EQ(object->OnTransactionResponse(nullptr, _bstr_t(L"second").GetBSTR()), S_OK);
    });
    WaitForSingleObject(delivering.Get(), INFINITE);
    thread = nullptr;
    EXPECT_EQ(sink.answers, L"first");
    parent.join();
    EXPECT_EQ(sink.answers, L"first");  // the second one found nobody

    EXPECT_TRUE(ThreadQueue::Of(threadId));  // the parent still has its object
    GetGIT().RevokeInterface(events);
    for (int i = 0; i < 500 && ThreadQueue::Of(threadId); ++i) Sleep(10);
    EXPECT_FALSE(ThreadQueue::Of(threadId));
    GetGIT().RevokeInterface(cookie);
}

}  // namespace
