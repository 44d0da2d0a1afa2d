#pragma once

#include <functional>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "frame/FrameCall.h"
#include "frame/HostedDtm.h"
#include "frame/MessageLoop.h"
#include "interfaces/FdtFrame.h"

class FrameContainer;
template <class Base>
class CComObject;

enum class FrameVersion { v1_2, v1_2_1 };

// A small host application: a project of DTMs on one thread, with its message loop. It does what a frame does
// by itself, records every call that it gets, and lets a test or a program have its say in each of them.
class Host {
public:
    // Enters the thread's apartment. The version decides about the schemas and about IDtmEvents2.
    explicit Host(FrameVersion version = FrameVersion::v1_2);
    // Ends every DTM that is still there.
    ~Host();
    Host(const Host&) = delete;
    Host& operator=(const Host&) = delete;

    // --- message loop ---

    // False when `done` did not come true in time.
    bool RunUntil(const std::function<bool()>& done, DWORD milliseconds = 5000);
    void RunFor(DWORD milliseconds);
    void Post(std::function<void()> work, DWORD delay = 0) { loop_.Post(std::move(work), delay); }
    // Posted work may run in the middle of a page's end. This waits until the page's window has gone.
    void PostBehindClosingPages(std::function<void()> work);
    void BeginClosingPage() { ++closingPages_; }
    void EndClosingPage();

    // --- calls of the DTMs ---

    const std::vector<FrameCall>& Calls() const { return calls_; }
    std::vector<FrameCall> CallsOf(const std::wstring& method) const;
    void ForgetCalls() { calls_.clear(); }
    bool WaitForCall(const std::wstring& method, std::size_t count = 1, DWORD milliseconds = 5000);

    // Runs in the middle of each call of the method, before the frame does its own part, which it leaves out
    // when the handler has refused or failed the call. Null takes the handler away.
    void OnCall(const std::wstring& method, std::function<void(FrameCall&)> handler);
    // A call came while its DTM held a lock. The frame may call back before it answers, and then everything
    // can come to a standstill.
    std::function<void(const FrameCall&)> onCallWithLock;
    // The container no longer answers a query for this interface.
    void Withhold(REFIID iid) { withheld_.insert(iid); }

    // An accepted save request is carried out later, from the message loop.
    bool savesOnRequest = true;
    std::wstring userLevel = L"planningEngineer";

    // --- the project ---

    // Stands in for a class that is registered under the ProgID.
    void Offer(const std::wstring& progId, std::function<IUnknownPtr()> create);
    bool Offers(const std::wstring& progId) const { return factories_.contains(progId); }
    // Raises a _com_error when the class cannot be created.
    IUnknownPtr Create(const std::wstring& progId);

    // A new DTM with a system tag of its own, or with the given one, which must be new.
    HostedDtm& AddDtm(const std::wstring& progId, std::wstring systemTag = {});
    HostedDtm* FindDtm(const std::wstring& systemTag);
    HostedDtm* FindDtmOfControl(const std::wstring& invokeId);

    // The system tags of the DTMs below each channel path.
    std::map<std::wstring, std::vector<std::wstring>> children;

    IFdtContainerPtr Container() const;

private:
    friend class FrameContainer;

    // Records the call and asks the handler; false when the call was refused.
    bool Take(FrameCall& call);
    bool Withholds(REFIID iid) const { return withheld_.contains(iid); }

    struct Apartment {
        Apartment();
        ~Apartment();
    };

    Apartment apartment_;
    MessageLoop loop_;
    int closingPages_ = 0;
    std::vector<std::function<void()>> behindClosingPages_;
    std::vector<FrameCall> calls_;
    std::map<std::wstring, std::function<void(FrameCall&)>> handlers_;
    std::set<IID> withheld_;
    std::map<std::wstring, std::function<IUnknownPtr()>> factories_;
    std::map<std::wstring, HostedDtm> dtms_;  // by system tag
    _com_ptr_t<CComObject<FrameContainer>> container_;
};
