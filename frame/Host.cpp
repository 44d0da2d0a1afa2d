/*
 * Runs a small frame on one thread: it creates DTMs, keeps them by system tag and pumps messages
 * for them. A call of a DTM passes through Take, which logs it, lets the handler change it and
 * reports whether the frame may go on with its own part. Work that has to wait for a closing page
 * is held back and then posted to the loop.
 */
#include "frame/Host.h"

#include <algorithm>
#include <stdexcept>

#include "frame/FrameContainer.h"
#include "platform/com/Apartment.h"
#include "platform/com/ComError.h"
#include "platform/com/HeldLocks.h"
#include "platform/com/Registry.h"

// As the first member of the host this is constructed before, and destroyed after, the members
// that hold COM pointers.
Host::Apartment::Apartment() {
    CoInitialize(nullptr);
}
Host::Apartment::~Apartment() {
    CoUninitialize();
}

Host::Host(FrameVersion version) {
    const bool isFdt12 = version == FrameVersion::v1_2;
    if (isFdt12) Withhold(IDtmEvents2::iid);
    CComObject<FrameContainer>::CreateInstance(
        container_, *this, std::wstring(FRAME_SCHEMAS) + (isFdt12 ? L"/fdt1.2" : L"/fdt1.2.1"));
}

Host::~Host() {
    // The container is still attached here, so the last calls of the DTMs reach the host.
    for (auto& [tag, dtm] : dtms_) dtm.End();
    RunFor(0);  // what they have posted to end themselves
    container_->Detach();
}

bool Host::RunUntil(const std::function<bool()>& done, DWORD milliseconds) {
    return loop_.RunUntil(done, milliseconds);
}

void Host::RunFor(DWORD milliseconds) {
    loop_.RunUntil([] { return false; }, milliseconds);
}

void Host::PostBehindClosingPages(std::function<void()> work) {
    closingPages_ > 0 ? behindClosingPages_.push_back(std::move(work)) : Post(std::move(work));
}

void Host::EndClosingPage() {
    // With two pages closing, the first end takes the count from 2 to 1 and posts nothing; the
    // second posts the waiting work in its order.
    if (--closingPages_ > 0) return;
    for (auto& work : std::exchange(behindClosingPages_, {})) Post(std::move(work));
}

std::vector<FrameCall> Host::CallsOf(const std::wstring& method) const {
    std::vector<FrameCall> calls;
    std::ranges::copy_if(calls_, std::back_inserter(calls),
                         [&](const FrameCall& call) { return call.method == method; });
    return calls;
}

bool Host::WaitForCall(const std::wstring& method, std::size_t count, DWORD milliseconds) {
    // Calls already in the log count too, so use ForgetCalls first to wait for a new one.
    return RunUntil([&] { return CallsOf(method).size() >= count; }, milliseconds);
}

void Host::OnCall(const std::wstring& method, std::function<void(FrameCall&)> handler) {
    if (handler)
        handlers_[method] = std::move(handler);
    else
        handlers_.erase(method);
}

bool Host::Take(FrameCall& call) {
    // A copy is logged before the handler runs: refused calls are in the log, but not what the
    // handler changes in `call`.
    calls_.push_back(call);
    if (GetHeldLocks() > 0 && onCallWithLock) onCallWithLock(call);
    const auto found = handlers_.find(call.method);
    if (found != handlers_.end()) {
        const auto handler = found->second;  // it may replace itself
        handler(call);
    }
    return !call.Refused();
}

void Host::Offer(const std::wstring& progId, std::function<IUnknownPtr()> create) {
    factories_[progId] = std::move(create);
}

IUnknownPtr Host::Create(const std::wstring& progId) {
    const auto found = factories_.find(progId);
    if (found != factories_.end()) return found->second();
    CLSID classId;
    _com_util_CheckError(CLSIDFromProgID(progId.c_str(), &classId));
    IUnknownPtr object;
    _com_util_CheckError(object.CreateInstance(classId));
    return object;
}

HostedDtm& Host::AddDtm(const std::wstring& progId, std::wstring systemTag) {
    if (systemTag.empty()) systemTag = L"DTM" + std::to_wstring(dtms_.size() + 1);
    // A map does not move its elements, so the returned reference stays good while others are
    // added.
    const auto [added, isNew] = dtms_.try_emplace(systemTag, *this, systemTag, progId);
    if (!isNew) throw std::invalid_argument("the project has a DTM of this system tag");
    return added->second;
}

HostedDtm* Host::FindDtm(const std::wstring& systemTag) {
    const auto found = dtms_.find(systemTag);
    return found == dtms_.end() ? nullptr : &found->second;
}

HostedDtm* Host::FindDtmOfControl(const std::wstring& invokeId) {
    // Cuts at the last #, so a#b#1 belongs to the DTM a#b.
    HostedDtm* dtm = FindDtm(invokeId.substr(0, invokeId.rfind(L'#')));
    return dtm && dtm->FindControl(invokeId) ? dtm : nullptr;
}

IFdtContainerPtr Host::Container() const {
    return static_cast<IFdtContainer*>(container_.GetInterfacePtr());
}
