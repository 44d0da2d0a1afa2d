// The open user interfaces of a DTM: what they are told, and how they are closed.

#include <chrono>
#include <future>
#include <gtest/gtest.h>
#include <thread>

#include "dtm/object/UIManager.h"
#include "frame/testing/GenericDtmHost.h"

namespace {

using Texts = std::vector<std::wstring>;

class UserInterfaces : public testing::Test {
protected:
    _com_ptr_t<CComObject<CTestControl>> Register(const wchar_t* controlId, const wchar_t* invokeId) {
        _com_ptr_t<CComObject<CTestControl>> control;
        CComObject<CTestControl>::CreateInstance(control);
        manager.RegisterControl(controlId, invokeId, control);
        return control;
    }

    GenericDtmHost host;
    HostedDtm& hosted = host.AddRunningDtm();
    CUIManager& manager = *host.dtm->GetUIManager();
};

}  // namespace

TEST_F(UserInterfaces, AreToldByTheirControlId) {
    const auto plain = Register(L"K", L"one");
    const auto ofFunction = Register(L"K.7=FunctionId", L"two");
    EXPECT_TRUE(manager.IsFunctionOpen(L"K", 8));
    EXPECT_FALSE(manager.IsFunctionOpen(L"k", 8));

    manager.NotifyControl(L"K", 1, L"to one");
    manager.NotifyControl(L"L", 1, L"to nobody");
    manager.NotifyAll(1, L"to all");
    ASSERT_TRUE(host.RunUntil([&] { return !ofFunction->updates.empty(); }));
    EXPECT_EQ(plain->updates, (Texts{L"to one", L"to all"}));
    EXPECT_EQ(ofFunction->updates, Texts{L"to all"});

    Texts closed;
    manager.SetControlClosedHandler([&](const std::wstring& controlId) { closed.push_back(controlId); });
    host.ForgetCalls();
    manager.NotifyAll(1, L"late");
    manager.UnregisterControl(L"ONE");
    manager.UnregisterControl(L"three");
    EXPECT_EQ(closed, Texts{L"K"});
    ASSERT_EQ(host.Calls().size(), 2u);
    EXPECT_EQ(host.Calls()[0].method + L" " + host.Calls()[0].arguments[0], L"OnApplicationClosed one");
    EXPECT_EQ(host.Calls()[1].method, L"OnFunctionChanged");
    EXPECT_TRUE(manager.IsFunctionOpen(L"K", 7));
    EXPECT_FALSE(manager.IsFunctionOpen(L"K", 8));
    EXPECT_TRUE(host.RunUntil([&] { return ofFunction->updates.size() == 2; })) << "the other one hears it";
    manager.UnregisterControl(L"two");
    EXPECT_FALSE(manager.HasOpenControls());
}

// A control that unregisters waits for what it is being told, and the frame's thread serves calls meanwhile.
TEST_F(UserInterfaces, HoldUpNobodyWhileOneUnregisters) {
    const std::wstring first = host.OpenControl(hosted);
    std::future<void> worker;
    bool finished = false;
    host.control->onUpdate = [&] {
        host.OpenControl(hosted);
        worker = std::async(std::launch::async, [&] {
            for (const wchar_t* text : {L"a", L"b", L"c"}) manager.NotifyAll(1, text);
        });
        finished = worker.wait_for(std::chrono::seconds(5)) == std::future_status::ready;
        std::this_thread::sleep_for(std::chrono::milliseconds(150));  // longer than the other one waits
    };
    manager.NotifyAll(1, L"begin");
    while (!manager.GetPresentNotification()) std::this_thread::yield();
    ASSERT_TRUE(hosted.CloseControl(first));
    EXPECT_TRUE(finished);
    host.RunUntil([&] { return host.control->updates.size() == 3; }, 1000);
    EXPECT_EQ(host.control->updates, (Texts{L"a", L"b", L"c"}));
}

TEST_F(UserInterfaces, AreClosedByTheFrameWhenTheyAsk) {
    const std::wstring invokeId = host.OpenControl(hosted);
    EXPECT_EQ(hosted.As<IDTMBaseServices>()->CloseRequest(_bstr_t(invokeId).GetBSTR()), S_OK);
    EXPECT_TRUE(host.CallsOf(L"CloseActiveXControlRequest").empty()) << "not in the middle of their call";
    EXPECT_TRUE(host.RunUntil([&] { return !hosted.FindControl(invokeId); }));

    const std::wstring other = host.OpenControl(hosted);
    EXPECT_TRUE(host.dtm->CloseActiveXRequest(other, true));
    EXPECT_TRUE(hosted.FindControl(other));
    EXPECT_TRUE(host.RunUntil([&] { return !hosted.FindControl(other); }));
}

// The thread that asks comes back from the frame's call when the DTM has gone, and has still something to
// log.
TEST_F(UserInterfaces, MayOutliveTheDtmWithTheirCloseRequest) {
    const std::wstring invokeId = host.OpenControl(hosted);
    const std::weak_ptr<void> lifetime = host.dtm->GetLifetime();
    const LONG locks = com::moduleLocks;
    bool gone = false;
    host.OnCall(L"CloseActiveXControlRequest", [&](FrameCall& call) {
        EXPECT_TRUE(hosted.CloseControl(invokeId));
        EXPECT_TRUE(hosted.Release());
        gone = lifetime.expired();
        call.result = E_FAIL;
    });
    hosted.As<IDTMBaseServices>()->CloseRequest(_bstr_t(invokeId).GetBSTR());
    EXPECT_GT(com::moduleLocks, locks) << "the thread keeps the module loaded";
    ASSERT_TRUE(host.WaitForCall(L"CloseActiveXControlRequest"));
    EXPECT_TRUE(gone);
    EXPECT_TRUE(host.RunUntil([&] { return com::moduleLocks < locks; }));
}
