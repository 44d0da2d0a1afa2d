/*
 * Keeps the list of open ActiveX controls of a DTM, passes notifications to them and has the frame
 * open and close them. NotifyControl and NotifyAll queue items that carry a control's cookie, and
 * Deliver turns the cookie back into an interface when the item's turn comes. The list and the
 * shutdown flag are guarded by controlsLock_, which is released before the frame or a handler is
 * called. Initialize must come before anything is to be delivered, and Shutdown ends delivery.
 */
#include "dtm/object/UIManager.h"

#include <algorithm>

#include "dtm/object/IContainerServices.h"
#include "dtm/object/IDTMStatus.h"
#include "dtm/runtime/AutoLock.h"
#include "dtm/runtime/CatchLadder.h"
#include "dtm/runtime/GIT.h"
#include "dtm/runtime/IDTMNotification.h"
#include "dtm/runtime/InvokeDecoupler.h"
#include "dtm/runtime/Logger.h"
#include "dtm/runtime/StringUtilities.h"
#include "dtm/runtime/XMLLoader.h"
#include "dtm/runtime/XMLUtilities.h"
#include "interfaces/NorvixSatellite.h"

namespace {

constexpr DWORD closingTime = 100;  // milliseconds that closing controls have to unregister
constexpr wchar_t functionIdSuffix[] = L"=FunctionId";

// The functionId of 0 is a placeholder that BuildFunctionCallDocument overwrites before the text
// goes to the frame.
constexpr wchar_t functionCallTemplate[] =
    L"<?xml version='1.0'?><FDT xmlns='x-schema:DTMFunctionCallSchema.xml' "
    L"xmlns:func='x-schema:DTMFunctionsSchema.xml' xmlns:appId='x-schema:FDTApplicationIdSchema.xml' "
    L"xmlns:ops='x-schema:FDTOperationPhaseSchema.xml' ><FDTFunctionCall func:functionId='0' /></FDT>";

// Asks the frame to close one control. It may outlive the DTM object, so it holds nothing of it.
class CloseActiveXRequestFunctionObject : public IDecoupledFunctionObject {
public:
    // Registers the container in the global interface table, so that Execute can fetch a pointer
    // valid for whichever thread runs it; the destructor gives the cookie back.
    CloseActiveXRequestFunctionObject(const IFdtContainerPtr& container, std::wstring invokeId,
                                      std::wstring tag)
        : container_(GetGIT().RegisterInterface(container)),
          invokeId_(std::move(invokeId)),
          tag_(std::move(tag)) {}
    ~CloseActiveXRequestFunctionObject() override { GetGIT().RevokeInterface(container_); }

    void Execute() override {
        const IFdtActiveXPtr frame = GetGIT().GetInterface<IFdtContainer>(container_);
        if (!frame) return;
        VARIANT_BOOL accepted = VARIANT_FALSE;
        const HRESULT result = frame->CloseActiveXControlRequest(invokeId_.GetBSTR(), &accepted);
        // A call that succeeds can still be a refusal, so the frame's answer is checked besides
        // the HRESULT.
        if (FAILED(result) || accepted != VARIANT_TRUE) {
            GetLogger().Log(LogLevel::Warning, tag_, FormatSourceLocation(),
                            L"IFdtActiveX::CloseActiveXControlRequest failed!", std::to_wstring(result));
        }
    }

private:
    DWORD container_;
    _bstr_t invokeId_;
    std::wstring tag_;
};

}  // namespace

CUIManager::~CUIManager() {
    // Controls that never unregistered still own a cookie, which is given back here.
    for (const RegisteredUserControl& control : controls_) GetGIT().RevokeInterface(control.cookie);
}

void CUIManager::Initialize(IContainerServices* containerServices, IDTMNotification* notification,
                            IDTMStatus* status) {
    containerServices_ = containerServices;
    notification_ = notification;
    status_ = status;
    notifications_.Start([this](Notification& item) { LogFailures({}, [&] { Deliver(item); }); });
}

void CUIManager::Shutdown() {
    {
        CAutoLock lock(controlsLock_);
        // Set before the queue is emptied: PostNotification reads the flag under the same lock, so
        // nothing can be queued after the removal. A second call ends here.
        if (std::exchange(shutDown_, true)) return;
    }
    RemoveNotifications(std::nullopt);
    CloseAll();
    notifications_.Stop(true);
}

void CUIManager::RegisterControl(const std::wstring& controlId, const std::wstring& invokeId,
                                 IDtmActiveXControl* control) {
    // A null control is listed too, with cookie 0, and counts as open until it is unregistered.
    const DWORD cookie = control ? GetGIT().RegisterInterface(control) : 0;
    {
        CAutoLock lock(controlsLock_);
        controls_.push_back({cookie, invokeId, controlId});
    }
    if (notification_) notification_->SignalFunctionChanged();
}

// Takes the entry off the list first, under the lock, and then works on its own copy. A repeated
// call for the same id therefore finds nothing and does nothing, and the handler may call back
// into this object.
void CUIManager::UnregisterControl(const std::wstring& invokeId) {
    RegisteredUserControl control;
    std::function<void(const std::wstring&)> closed;
    bool shutDown = false;
    {
        CAutoLock lock(controlsLock_);
        const auto found = std::find_if(controls_.begin(), controls_.end(), [&](const auto& candidate) {
            return CStringUtilities::IsEqual(candidate.invokeId, invokeId, true);
        });
        if (found == controls_.end()) return;
        control = std::move(*found);
        controls_.erase(found);
        closed = controlClosed_;
        shutDown = shutDown_;
    }
    LogFailures({}, [&] {
        // Before the cookie is revoked, so that no queued notification is left that refers to it.
        RemoveNotifications(control.cookie);
        GetGIT().RevokeInterface(control.cookie);
        if (closed) closed(control.controlId);
        if (notification_) notification_->SingalApplicationClosed(control.invokeId);
        GetLogger().Log(LogLevel::LibraryTrace, {}, FormatSourceLocation(), L"ActiveX is released");
    });
    // Left out during shutdown, when CloseAll itself causes the controls to unregister.
    if (notification_ && !shutDown) notification_->SignalFunctionChanged();
}

void CUIManager::SetControlClosedHandler(std::function<void(const std::wstring&)> handler) {
    CAutoLock lock(controlsLock_);
    controlClosed_ = std::move(handler);
}

bool CUIManager::HasOpenControls() {
    CAutoLock lock(controlsLock_);
    return !controls_.empty();
}

bool CUIManager::IsFunctionOpen(const std::wstring& controlKey, LONG functionId) {
    CAutoLock lock(controlsLock_);
    return FindControl(controlKey, functionId) != nullptr;
}

// Under the controls lock.
const CUIManager::RegisteredUserControl* CUIManager::FindControl(const std::wstring& controlKey,
                                                                 LONG functionId) {
    // With key "Main" and function 7 this gives "Main.7=FunctionId". A control whose id ends in
    // the suffix must equal that text, while one registered simply as "Main" matches whatever the
    // function number is.
    const std::wstring ofFunction = controlKey + L"." + std::to_wstring(functionId) + functionIdSuffix;
    for (const RegisteredUserControl& control : controls_) {
        const bool servesOne = CStringUtilities::EndsWith(control.controlId, functionIdSuffix);
        if (control.controlId == (servesOne ? ofFunction : controlKey)) return &control;
    }
    return nullptr;
}

void CUIManager::NotifyControl(const std::wstring& controlKey, LONG kind, const std::wstring& payload) {
    // Held until the notification is posted, because the pointer from FindControl goes into
    // controls_ and would dangle once another thread adds or erases an entry.
    CAutoLock lock(controlsLock_);
    // The -1 stands for no particular function, so this finds the control registered under the
    // plain key; one registered for function 7 is not matched.
    const RegisteredUserControl* control = FindControl(controlKey, -1);
    if (control) PostNotification(*control, kind, payload);
}

void CUIManager::NotifyAll(LONG kind, const std::wstring& payload) {
    CAutoLock lock(controlsLock_);
    for (const RegisteredUserControl& control : controls_) PostNotification(control, kind, payload);
}

void CUIManager::PostNotification(const RegisteredUserControl& control, LONG kind,
                                  const std::wstring& payload) {
    // Both callers hold controlsLock_, which guards this flag.
    if (shutDown_) return;
    notifications_.PushBack(std::make_unique<Notification>(Notification{control.cookie, kind, payload}));
}

// Runs for each queued item through the handler given in Initialize. An item whose cookie yields
// no IUpdateUI is dropped silently.
void CUIManager::Deliver(const Notification& notification) {
    const IUpdateUIPtr control = GetGIT().GetInterface<IDtmActiveXControl>(notification.cookie);
    if (!control) return;
    if (GetLogger().Writes(LogLevel::LibraryTrace)) {
        GetLogger().Log(LogLevel::LibraryTrace, {}, FormatSourceLocation(),
                        L"A user interface is told " + std::to_wstring(notification.kind),
                        notification.payload);
    }
    const _variant_t payload(_bstr_t(notification.payload));
    // present_ holds this notification's number while the control handles it, and 0 once the call
    // has returned.
    present_ = ++lastNumber_;
    control->UpdateUI(notification.kind, payload);  // its answer does not matter
    present_ = 0;
}

// Those of one control, or of all of them.
void CUIManager::RemoveNotifications(std::optional<DWORD> cookie) {
    // The queue stands still while items are taken out and goes on with the rest afterwards.
    notifications_.Pause(true);
    notifications_.RemoveIf([&](const Notification& item) { return !cookie || item.cookie == *cookie; });
    notifications_.Resume();
}

void CUIManager::CloseAll() {
    std::vector<std::wstring> invokeIds;
    {
        CAutoLock lock(controlsLock_);
        // The ids are copied because closing leads to UnregisterControl, which needs the lock and
        // erases from the list being walked.
        for (const RegisteredUserControl& control : controls_) invokeIds.push_back(control.invokeId);
    }
    if (invokeIds.empty()) {
        GetLogger().Log(LogLevel::LibraryTrace, {}, FormatSourceLocation(),
                        L"No ActiveX control is left open!");
        return;
    }
    for (const std::wstring& invokeId : invokeIds) containerServices_->CloseActiveXRequest(invokeId, false);
    // Messages are pumped meanwhile so that the controls can close and unregister on this thread.
    // The wait ends as soon as the list is empty, or after closingTime with the remaining controls
    // still listed.
    PumpUntil([&] { return !HasOpenControls(); }, closingTime);
}

bool CUIManager::BuildFunctionCallDocument(LONG functionId) {
    // Stays false when there are no container services or when a step inside throws.
    bool accepted = false;
    LogFailures({}, [&] {
        const IXMLDOMDocument2Ptr call =
            GetXMLLoader().LoadFromString(functionCallTemplate, false, GetNullNamespaceManager());
        CXMLUtilities::SetNodeValueByXPath(call, L"//@func:functionId", std::to_wstring(functionId));
        accepted = containerServices_ && containerServices_->OpenActiveXRequest(call->Getxml().str());
    });
    return accepted;
}

bool CUIManager::PostCloseRequest(const std::wstring& invokeId) {
    if (!containerServices_) return false;
    status_->VerifyOutgoingCondition(OutgoingCall::FdtActiveX);
    const IFdtContainerPtr container = containerServices_->GetContainer();
    if (!container) return false;
    // The result is that of handing over the request, not the frame's answer, which Execute merely
    // logs. Tag and container are fetched now, since the request may run when this object is gone.
    return CInvokeDecoupler::Invoke(
        std::make_unique<CloseActiveXRequestFunctionObject>(container, invokeId, status_->GetTag()));
}
