/*
 * Supplies the apartment tests with an interface, its proxy and an object that checks on which
 * thread it is called. The object remembers the thread that constructed it and answers
 * E_UNEXPECTED on another, so a call that was not carried over to its apartment shows as a
 * failure. Including the header also registers the proxy.
 */
#pragma once

#include "platform/com/Apartment.h"
#include "platform/com/Object.h"
#include "platform/com/Proxy.h"
#include "platform/system/Thread.h"

// An object for tests of apartments.
struct ITestObject : IUnknown {
    static constexpr GUID iid = "9A0C52D7-3E4A-4B52-8C1E-5D7F0A6B9001"_guid;
    using Parent = IUnknown;

    virtual HRESULT DoNothing() = 0;
    // Counts down to 0, each time on the other side, and fails when the logical thread changes on the way.
    virtual HRESULT CountDown(ITestObject* other, LONG count, GUID logicalThread) = 0;
};

// Each method hands the interface's method and its arguments on to Call and returns the result.
class TestObjectProxy : public com::Proxy<ITestObject> {
public:
    using Proxy::Proxy;
    HRESULT DoNothing() override { return Call(&ITestObject::DoNothing); }
    HRESULT CountDown(ITestObject* other, LONG count, GUID logicalThread) override {
        return Call(&ITestObject::CountDown, other, count, logicalThread);
    }
};
// Inline, so all sources that include the header share one registration in the program.
inline const com::ProxyRegistration<ITestObject, TestObjectProxy> testObjectProxy;

using ITestObjectPtr = _com_ptr_t<ITestObject>;

class CTestObject : public CComObjectRoot<ITestObject> {
public:
    // Notes the thread on which the object ends.
    explicit CTestObject(DWORD* endedOn = nullptr) : thread_(GetCurrentThreadId()), endedOn_(endedOn) {}
    void FinalRelease() {
        // Written only when a place was given, which has to outlive the object.
        if (endedOn_) *endedOn_ = GetCurrentThreadId();
    }

    static ITestObjectPtr Make(DWORD* endedOn = nullptr) {
        _com_ptr_t<CComObject<CTestObject>> object;
        CComObject<CTestObject>::CreateInstance(object, endedOn);
        return ITestObjectPtr(object.GetInterfacePtr());
    }

    HRESULT DoNothing() override { return GetCurrentThreadId() == thread_ ? S_OK : E_UNEXPECTED; }
    HRESULT CountDown(ITestObject* other, LONG count, GUID logicalThread) override {
        GUID current;
        CoGetCurrentLogicalThreadId(&current);
        if (current != logicalThread || GetCurrentThreadId() != thread_) return E_UNEXPECTED;
        // With a count of 2, this object calls the other with 1, which calls back here with 0. The
        // first call is still waiting then, so its thread must serve the one coming in. A failure
        // at any depth is returned through all the calls above it.
        return count == 0 ? S_OK : other->CountDown(this, count - 1, logicalThread);
    }

private:
    const DWORD thread_;
    DWORD* const endedOn_;
};
