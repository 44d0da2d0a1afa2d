#include "dtm/communication/CommunicationThread.h"

#include <atomic>
#include <mutex>

#include "dtm/runtime/CatchLadder.h"
#include "dtm/runtime/ComApartment.h"
#include "dtm/runtime/GIT.h"
#include "dtm/runtime/PumpingWait.h"
#include "platform/com/Object.h"
#include "platform/system/Wait.h"
#include "platform/window/Message.h"

// What the owner, the thread and the parent's object share; it lives as long as the last of them.
class CAnswerDelivery {
public:
    explicit CAnswerDelivery(_IFdtCommunicationEvents2& sink) : sink_(&sink) {}

    // Hands an answer to the sink unless that has gone.
    template <class Answer>
    HRESULT Deliver(const Answer& answer) {
        const Running running(*this);
        if (running.sink) answer(*running.sink);
        return S_OK;
    }

    // Takes the sink away and waits for the answers that are with it. Such an answer may call this thread.
    void Close() {
        {
            const std::lock_guard guard(lock_);
            sink_ = nullptr;
            if (running_ == 0) return;
        }
        const HANDLE idle = idle_.Get();
        WaitServing(1, &idle, INFINITE);
    }

    const EventHandle reported{EventHandle::ManualReset};  // the thread is ready, or has failed
    std::atomic<DWORD> cookie = 0;                         // of the parent's object; 0 after a failure
    std::atomic<bool> objectHasGone = false;

private:
    // One answer on its way; they nest when the sink serves calls.
    class Running {
    public:
        explicit Running(CAnswerDelivery& delivery) : delivery_(delivery) {
            const std::lock_guard guard(delivery_.lock_);
            sink = delivery_.sink_;
            ++delivery_.running_;
        }
        ~Running() {
            const std::lock_guard guard(delivery_.lock_);
            if (--delivery_.running_ == 0 && !delivery_.sink_) delivery_.idle_.Set();
        }
        Running(const Running&) = delete;
        Running& operator=(const Running&) = delete;

        _IFdtCommunicationEvents2* sink;

    private:
        CAnswerDelivery& delivery_;
    };

    const EventHandle idle_{EventHandle::ManualReset};
    std::mutex lock_;  // guards the two below; no answer is handed over inside it
    _IFdtCommunicationEvents2* sink_;
    int running_ = 0;
};

namespace {

constexpr DWORD patience = 10000;  // milliseconds, for the thread to begin and for the parent to let go

_bstr_t Copy(BSTR text) {
    return {text, true};
}

// The object that the parent calls with its answers.
class CCommunicationEventsProxy
    : public CComObjectRoot<IDispatchImpl<IFdtCommunicationEvents>, IDispatchImpl<IFdtCommunicationEvents2>> {
public:
    explicit CCommunicationEventsProxy(std::shared_ptr<CAnswerDelivery> delivery)
        : delivery_(std::move(delivery)) {}
    void FinalRelease() { delivery_->objectHasGone = true; }

    HRESULT OnAbort(BSTR reference) override {
        return delivery_->Deliver([&](auto& sink) { sink.OnAbort(Copy(reference)); });
    }
    HRESULT OnConnectResponse(BSTR invokeId, BSTR response) override {
        return delivery_->Deliver(
            [&](auto& sink) { sink.OnConnectResponse(Copy(invokeId), Copy(response)); });
    }
    HRESULT OnDisconnectResponse(BSTR invokeId, BSTR response) override {
        return delivery_->Deliver(
            [&](auto& sink) { sink.OnDisconnectResponse(Copy(invokeId), Copy(response)); });
    }
    HRESULT OnTransactionResponse(BSTR invokeId, BSTR response) override {
        return delivery_->Deliver(
            [&](auto& sink) { sink.OnTransactionResponse(Copy(invokeId), Copy(response)); });
    }
    HRESULT OnConnectResponse2(BSTR invokeId, BSTR parentVersion, BSTR response) override {
        return delivery_->Deliver([&](auto& sink) {
            sink.OnConnectResponse2(Copy(invokeId), Copy(parentVersion), Copy(response));
        });
    }

private:
    const std::shared_ptr<CAnswerDelivery> delivery_;
};

DWORD PublishEventsProxy(const std::shared_ptr<CAnswerDelivery>& delivery) {
    _com_ptr_t<CComObject<CCommunicationEventsProxy>> proxy;
    _com_util_CheckError(CComObject<CCommunicationEventsProxy>::CreateInstance(proxy, delivery));
    return GetGIT().RegisterInterface<IFdtCommunicationEvents>(proxy.GetInterfacePtr());
}

unsigned Run(const std::shared_ptr<CAnswerDelivery>& delivery) {
    const ComApartment apartment;
    const bool ready = LogFailures({}, [&] { delivery->cookie = PublishEventsProxy(delivery); });
    delivery->reported.Set();
    if (!ready) return 1;

    MSG message;
    while (GetMessageW(&message, nullptr, 0, 0)) {
        TranslateMessage(&message);
        DispatchMessageW(&message);
    }
    GetGIT().RevokeInterface(delivery->cookie);
    PumpUntil([&] { return delivery->objectHasGone.load(); }, patience);
    return 0;
}

}  // namespace

CCommunicationThread::~CCommunicationThread() {
    if (!delivery_) return;
    delivery_->Close();
    PostThreadMessageW(thread_.GetId(), WM_QUIT, 0, 0);
    // It ends at once when the parent has let go. Then no code of the module runs when the process ends.
    WaitForSingleObject(thread_.Get(), 100);
}

void CCommunicationThread::Start() {
    if (!delivery_) {
        const auto delivery = std::make_shared<CAnswerDelivery>(sink_);
        if (thread_.Begin([delivery] { return Run(delivery); })) delivery_ = delivery;
    }
    // A thread that was late the last time is waited for again.
    if (delivery_ && WaitForSingleObject(delivery_->reported.Get(), patience) == WAIT_OBJECT_0) {
        if (delivery_->cookie != 0) return;
        delivery_ = nullptr;  // it has ended
    }
    throw CBaseException(FormatSourceLocation(), ErrorCode::ThreadNotCreated);
}

IFdtCommunicationEventsPtr CCommunicationThread::GetEventsSink() const {
    return delivery_ ? GetGIT().GetInterface<IFdtCommunicationEvents>(delivery_->cookie) : nullptr;
}
