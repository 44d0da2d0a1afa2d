#include "DeviceModel/BuiltInLibraryBase.h"

#include "DeviceModel/BaseLibraryInterfaces.h"
#include "DeviceModel/BuiltInUIBase.h"
#include "DeviceModel/MethodEnvironment.h"
#include "dtm/object/UIManager.h"
#include "dtm/runtime/AutoLock.h"

void CBuiltInLibraryBase::PrepareRun(IVirtualMemory* memory, IVirtualMemory* target,
                                     ILocalVariableAccess* variables, const std::wstring& userInterface) {
    memory_ = memory;
    target_ = target;
    variables_ = variables;
    userInterface_ = userInterface;
}

// --- Pages ---

LONG CBuiltInLibraryBase::Acknowledge(const std::wstring& message, std::span<const LONG> parameterIds) {
    CBuiltInAcknowledge page(title_, environment_, variables_, message, parameterIds);
    ShowUIBuiltIn(page);
    return 0;
}

void CBuiltInLibraryBase::ShowUIBuiltIn(CBuiltInUIBase& builtIn) {
    const std::wstring page = builtIn.GetPageXml();  // an answer replaces the document
    SetCurrentUIBuiltIn(&builtIn);
    struct End {
        CBuiltInLibraryBase& library;
        ~End() { library.SetCurrentUIBuiltIn(nullptr); }
    } const end{*this};

    SendPage(page);
    if (builtIn.WaitsForResponse() && !WaitForResponse(builtIn)) throw cancel_exception();
    // From here on nobody else has the page.
    SetCurrentUIBuiltIn(nullptr);
    if (builtIn.GetResponseCode() == CBuiltInUIBase::Cancel) throw cancel_exception();
    builtIn.Execute();
}

void CBuiltInLibraryBase::SetCurrentUIBuiltIn(CBuiltInUIBase* builtIn) {
    const CAutoLock lock(lock_);
    current_ = builtIn;
    answered_.Reset();
}

void CBuiltInLibraryBase::SendPage(const std::wstring& page) {
    CUIManager& controls = *environment_.GetBaseLibraryInterfaces().GetUIManager();
    if (userInterface_.empty()) {
        controls.NotifyAll(UI_NOTIFY_METHOD_PAGE, page);
    } else {
        controls.NotifyControl(userInterface_, UI_NOTIFY_METHOD_PAGE, page);
    }
}

// One that closes from now on aborts the method.
bool CBuiltInLibraryBase::HasUserInterface() {
    CUIManager& controls = *environment_.GetBaseLibraryInterfaces().GetUIManager();
    return userInterface_.empty() ? controls.HasOpenControls() : controls.IsFunctionOpen(userInterface_, -1);
}

// False after an abort.
bool CBuiltInLibraryBase::WaitForResponse(CBuiltInUIBase& builtIn) {
    if (!HasUserInterface()) return false;
    const HANDLE events[] = {answered_.Get(), aborted_.Get()};
    for (;;) {
        const DWORD result = WaitForMultipleObjects(2, events, FALSE, builtIn.GetRefreshInterval());
        if (result != WAIT_TIMEOUT) return result == WAIT_OBJECT_0;
        const std::optional<std::wstring> message = builtIn.GetNextMessage();
        std::wstring page;
        {
            const CAutoLock lock(lock_);
            if (!current_) continue;  // answered meanwhile
            if (!message) return true;
            builtIn.SetMessage(*message);
            page = builtIn.GetPageXml();
        }
        SendPage(page);
    }
}

// --- From other threads ---

void CBuiltInLibraryBase::SetResponse(const std::wstring& response) {
    const CAutoLock lock(lock_);
    if (!current_) return;
    current_->SetResponse(response);
    current_ = nullptr;
    answered_.Set();
}

void CBuiltInLibraryBase::SignalAbort() {
    aborted_.Set();
}

void CBuiltInLibraryBase::ForgetEvents() {
    answered_.Reset();
    aborted_.Reset();
}
