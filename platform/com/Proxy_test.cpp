/*
 * Tests calls through proxies between the test's thread and a second apartment. The fixture makes
 * a CStation on the other thread and opens it here, so each call on station_ goes through
 * StationProxy. CListener is the opposite case, made as a rule on the test's thread and called
 * back from the station. Both note or return the thread they run on, which is how the tests tell
 * where a call has been carried out.
 */
#include "platform/com/Proxy.h"

#include <gtest/gtest.h>

#include "platform/com/ErrorInfo.h"
#include "platform/com/Object.h"
#include "platform/com/TestApartment.h"
#include "platform/system/Thread.h"

namespace {

struct IListener : IUnknown {
    static constexpr GUID iid = "5D1C6B0E-2C52-4C0E-9C11-27B3A1F8D001"_guid;
    using Parent = IUnknown;

    virtual HRESULT OnAnswer(BSTR text) = 0;
};

// A dispatch interface with every kind of argument that crosses.
struct IStation : IDispatch {
    static constexpr GUID iid = "5D1C6B0E-2C52-4C0E-9C11-27B3A1F8D002"_guid;
    using Parent = IDispatch;

    virtual HRESULT Connect(IListener* listener, VARIANT_BOOL* accepted) = 0;
    virtual HRESULT GetListener(IListener** listener) = 0;
    virtual HRESULT Exchange(VARIANT value, VARIANT* answer) = 0;
    virtual HRESULT GetThread(DWORD* thread, GUID* logicalThread) = 0;
    virtual HRESULT Fail() = 0;
};

// Has no proxy.
struct IHidden : IUnknown {
    static constexpr GUID iid = "5D1C6B0E-2C52-4C0E-9C11-27B3A1F8D003"_guid;
    using Parent = IUnknown;
};

class ListenerProxy : public com::Proxy<IListener> {
public:
    using Proxy::Proxy;
    // The BSTR crosses as a bare pointer to the caller's memory, so the receiver has to copy what
    // it wants to keep.
    HRESULT OnAnswer(BSTR text) override { return Call(&IListener::OnAnswer, text); }
};

class StationProxy : public com::Proxy<IStation> {
public:
    using Proxy::Proxy;
    HRESULT Connect(IListener* listener, VARIANT_BOOL* accepted) override {
        return Call(&IStation::Connect, listener, accepted);
    }
    HRESULT GetListener(IListener** listener) override { return Call(&IStation::GetListener, listener); }
    HRESULT Exchange(VARIANT value, VARIANT* answer) override {
        return Call(&IStation::Exchange, value, answer);
    }
    HRESULT GetThread(DWORD* thread, GUID* logicalThread) override {
        return Call(&IStation::GetThread, thread, logicalThread);
    }
    HRESULT Fail() override { return Call(&IStation::Fail); }
};

// At namespace scope, so that both interfaces have their proxies before the first test runs.
const com::ProxyRegistration<IListener, ListenerProxy> listenerProxy;
const com::ProxyRegistration<IStation, StationProxy> stationProxy;

using IListenerPtr = _com_ptr_t<IListener>;
using IStationPtr = _com_ptr_t<IStation>;

// Notes the thread on which it ends.
class CListener : public CComObjectRoot<IListener> {
public:
    // The variable must outlive the object, which writes to it at its end.
    explicit CListener(DWORD* endedOn = nullptr) : endedOn_(endedOn) {}
    // Runs when the last reference is given up, on the thread where that happens.
    void FinalRelease() {
        if (endedOn_) *endedOn_ = GetCurrentThreadId();
    }

    HRESULT OnAnswer(BSTR text) override {
        // True makes a copy. The text belongs to a temporary in CStation::Connect that is gone
        // after the call.
        answer = _bstr_t(text, true);
        thread = GetCurrentThreadId();
        CoGetCurrentLogicalThreadId(&logicalThread);
        return S_OK;
    }

    _bstr_t answer;
    DWORD thread = 0;
    GUID logicalThread;

private:
    DWORD* const endedOn_;
};

// Implements IHidden too, so that a failed query for it shows the lack of a proxy and not of the
// interface.
class CStation : public CComObjectRoot<IDispatchImpl<IStation>, IHidden> {
public:
    HRESULT Connect(IListener* listener, VARIANT_BOOL* accepted) override {
        *accepted = VARIANT_TRUE;
        listener_ = listener;
        // Calls back before Connect returns, while the caller is still waiting. The listener's
        // result becomes that of Connect.
        return listener ? listener->OnAnswer(_bstr_t(L"connected").GetBSTR()) : S_OK;
    }
    // The temporary pointer adds a reference and Detach passes it to the caller, so listener_
    // keeps its own. With no listener the answer is null.
    HRESULT GetListener(IListener** listener) override {
        *listener = IListenerPtr(listener_).Detach();
        return S_OK;
    }
    // The copy gives the answer its own text or reference, since the value is freed when the call
    // is over.
    HRESULT Exchange(VARIANT value, VARIANT* answer) override { return VariantCopy(answer, &value); }
    HRESULT GetThread(DWORD* thread, GUID* logicalThread) override {
        *thread = GetCurrentThreadId();
        return CoGetCurrentLogicalThreadId(logicalThread);
    }
    // Leaves a description on the object's thread, as a COM method does when it fails; the caller
    // has to find it on its own thread.
    HRESULT Fail() override {
        ICreateErrorInfoPtr info;
        CreateErrorInfo(&info);
        info->SetDescription(_bstr_t(L"no power").GetBSTR());
        SetErrorInfo(0, IErrorInfoPtr(info));
        return E_ACCESSDENIED;
    }

private:
    IListenerPtr listener_;
};

// The object belongs to the thread that calls this, so a test that wants it elsewhere calls it
// inside other_.Run.
template <class Class, class... Arguments>
_com_ptr_t<CComObject<Class>> Make(Arguments&&... arguments) {
    _com_ptr_t<CComObject<Class>> object;
    EXPECT_EQ(CComObject<Class>::CreateInstance(object, std::forward<Arguments>(arguments)...), S_OK);
    return object;
}

// Two pointers mean the same object when their IUnknown pointers are equal; pointers to its other
// interfaces may differ. Null gives null.
IUnknownPtr IdentityOf(IUnknown* object) {
    IUnknownPtr identity;
    if (object) object->QueryInterface(IUnknown::iid, reinterpret_cast<void**>(&identity));
    return identity;
}

// The test's own thread uses a station that lives on another one.
class ProxyTest : public testing::Test {
protected:
    // The station is made and marshalled on the other thread and opened on this one, which makes
    // station_ a proxy that belongs to the test's thread. The local reference from Make ends
    // inside Run; from there on `sent`, and then station_, keeps the station alive.
    ProxyTest() {
        CoInitialize(nullptr);
        com::MarshalledInterface sent;
        other_.Run([&] {
            sent = com::MarshalledInterface(Make<CStation>()->GetUnknown(), IStation::iid);
            otherThread_ = GetCurrentThreadId();
        });
        station_ = sent.Open<IStation>();
    }
    ~ProxyTest() override {
        // Members are destroyed after this body, which would be after CoUninitialize, so the proxy
        // is let go by hand first.
        station_.Release();
        CoUninitialize();
    }

    TestApartment other_;
    DWORD otherThread_ = 0;
    IStationPtr station_;
};

// The physical thread changes with the call while the logical thread id goes along with it.
TEST_F(ProxyTest, RunsTheCallOnTheObjectsThreadForTheSameLogicalThread) {
    DWORD thread = 0;
    GUID mine;
    GUID there;
    CoGetCurrentLogicalThreadId(&mine);
    ASSERT_EQ(station_->GetThread(&thread, &there), S_OK);
    EXPECT_EQ(thread, otherThread_);
    EXPECT_EQ(there, mine);
    // Without this, two ids that were both left null would pass as equal.
    EXPECT_NE(there, GUID_NULL);
}

// The test's thread is blocked in Connect when the station calls OnAnswer, so the proxy call has
// to run incoming work while it waits, or both threads would wait for each other.
TEST_F(ProxyTest, ServesACallBackWhileTheCallerWaits) {
    const auto listener = Make<CListener>();
    // Starts as the opposite of what the station writes, which shows that the other thread reaches
    // this variable.
    VARIANT_BOOL accepted = VARIANT_FALSE;
    ASSERT_EQ(station_->Connect(listener, &accepted), S_OK);
    EXPECT_EQ(accepted, VARIANT_TRUE);
    EXPECT_EQ(listener->answer, L"connected");
    EXPECT_EQ(listener->thread, GetCurrentThreadId());
    GUID mine;
    CoGetCurrentLogicalThreadId(&mine);
    EXPECT_EQ(listener->logicalThread, mine);
}

// The station holds a proxy for the listener. Sent back home, it has to become the original
// pointer again, not a proxy for a proxy.
TEST_F(ProxyTest, GivesTheVeryObjectBackToItsOwnThread) {
    const auto listener = Make<CListener>();
    VARIANT_BOOL accepted = VARIANT_FALSE;
    ASSERT_EQ(station_->Connect(listener, &accepted), S_OK);
    IListenerPtr returned;
    ASSERT_EQ(station_->GetListener(&returned), S_OK);
    // Compares the plain pointers, since a proxy would have another address.
    EXPECT_EQ(returned.GetInterfacePtr(), static_cast<IListener*>(listener.GetInterfacePtr()));

    // Null has to cross as null in both directions, as an argument here and as a result in the
    // next call.
    ASSERT_EQ(station_->Connect(nullptr, &accepted), S_OK);
    ASSERT_EQ(station_->GetListener(&returned), S_OK);
    EXPECT_FALSE(returned);
}

// Each value goes to the station and back, so it is converted twice. The station's own proxy is
// among them: it reaches the station as the object itself and returns as a proxy.
TEST_F(ProxyTest, ConvertsObjectsInsideVariants) {
    const auto listener = Make<CListener>();
    const _variant_t values[] = {
        _variant_t(L"text"),
        _variant_t(LONG{7}),
        _variant_t(listener->GetUnknown()),
        _variant_t(static_cast<IDispatch*>(station_.GetInterfacePtr())),
        _variant_t(static_cast<IUnknown*>(nullptr)),
    };
    for (const _variant_t& value : values) {
        _variant_t answer;
        ASSERT_EQ(station_->Exchange(value, answer.GetAddress()), S_OK);
        ASSERT_EQ(answer.vt, value.vt);
        // Texts and numbers are compared by content. Objects are compared by identity, which also
        // covers the null object: both sides give null.
        if (value.vt == VT_BSTR)
            EXPECT_EQ(_bstr_t(answer), _bstr_t(value));
        else if (value.vt == VT_I4)
            EXPECT_EQ(answer.lVal, value.lVal);
        else
            EXPECT_EQ(IdentityOf(answer.punkVal), IdentityOf(value.punkVal));
    }
}

// A query on a proxy succeeds only if the object has the interface and the interface has a proxy;
// the two failures below lack one each.
TEST_F(ProxyTest, AnswersQueriesAsTheObjectDoes) {
    const IUnknownPtr unknown(station_);
    const IDispatchPtr dispatch(station_);
    ASSERT_TRUE(dispatch);
    EXPECT_EQ(IUnknownPtr(dispatch), unknown) << "all proxies of an object are one object";
    EXPECT_EQ(IStationPtr(unknown), station_);
    EXPECT_FALSE(IListenerPtr(station_)) << "the object does not have it";
    EXPECT_FALSE(_com_ptr_t<IHidden>(station_)) << "it cannot cross";

    DISPID id = 0;
    wchar_t name[] = L"Connect";
    LPWSTR names[] = {name};
    // DispatchProxy passes the question on, so this is the station's own answer, brought back
    // unchanged.
    EXPECT_EQ(dispatch->GetIDsOfNames(GUID_NULL, names, 1, 0, &id), DISP_E_UNKNOWNNAME);
}

// The description set on the station's thread has to arrive with the failed result, and must be
// left on neither thread afterwards.
TEST_F(ProxyTest, BringsErrorInfoBack) {
    IErrorInfoPtr info;
    try {
        _com_util_CheckError(station_->Fail());
        FAIL() << "no exception";
    } catch (const _com_error& error) {
        EXPECT_EQ(error.Error(), E_ACCESSDENIED);
        EXPECT_EQ(error.Description(), L"no power");
        // S_FALSE means that no error object is set.
        EXPECT_EQ(GetErrorInfo(0, &info), S_FALSE) << "the exception has taken it";
    }
    other_.Run([&] { EXPECT_EQ(GetErrorInfo(0, &info), S_FALSE) << "it does not stay there"; });
}

// Giving up the last reference here must end the listener over there, where it was made.
TEST_F(ProxyTest, EndsAnObjectOnItsOwnThread) {
    DWORD endedOn = 0;
    com::MarshalledInterface sent;
    other_.Run(
        [&] { sent = com::MarshalledInterface(Make<CListener>(&endedOn)->GetUnknown(), IListener::iid); });
    IListenerPtr listener = sent.Open<IListener>();
    // From here on only the proxy keeps the listener alive, so the next check shows that a proxy
    // is enough.
    sent = com::MarshalledInterface();
    other_.Run([&] { EXPECT_EQ(endedOn, 0u); });
    listener.Release();
    // Read on the thread that writes it, after the release has been carried out there.
    other_.Run([&] { EXPECT_EQ(endedOn, otherThread_); });
}

// The station lives on that very thread, yet the call is refused: what counts is the thread that
// opened the proxy, here the test's.
TEST_F(ProxyTest, RefusesCallsFromAnotherThread) {
    DWORD thread = 0;
    GUID logicalThread;
    other_.Run([&] { EXPECT_EQ(station_->GetThread(&thread, &logicalThread), RPC_E_WRONG_THREAD); });
}

}  // namespace
