#include "DeviceModel/Operations.h"

#include "DeviceModel/BaseLibraryInterfaces.h"
#include "DeviceModel/ICommonServices.h"
#include "DeviceModel/MethodEnvironment.h"
#include "dtm/object/UIManager.h"
#include "dtm/runtime/AutoLock.h"

COperations::COperations(CMethodEnvironment& environment)
    : environment_(environment), store_(environment.GetCommonServices()) {
    environment_.SetMethodStore(&store_);
    environment_.SetOperations(this);
    environment_.GetBaseLibraryInterfaces().GetUIManager()->SetControlClosedHandler(
        [this](const std::wstring&) { CancelWithoutUserInterface(); });
}

COperations::~COperations() {
    environment_.GetBaseLibraryInterfaces().GetUIManager()->SetControlClosedHandler({});
}

// --- Running ---

bool COperations::Begin(IMethod& method, const std::wstring& userInterface) {
    const CAutoLock lock(lock_);
    if (running_) return false;
    method.ForgetEvents();
    running_ = &method;
    userInterface_ = userInterface;
    return true;
}

bool COperations::StartMethod(LONG methodId, const std::wstring& userInterface) {
    IMethod* method = store_.GetMethod(methodId);
    if (!method) return true;
    if (!Begin(*method, userInterface)) {
        IDeviceModelLogger& logger = *environment_.GetCommonServices().GetLogger();
        if (userInterface.empty()) {
            logger.Log(1, L"Possible endless recursion in Method Layer. The Method is not executed!",
                       L"There is a method call while another method is running. This is probably an Action "
                       L"which is calling another action");
        } else {
            logger.Log(
                0, L"Possible Corruption in Method Layer.",
                L"There is a method call while another method is running. The Method is not executed!");
        }
        return true;
    }
    struct End {
        COperations& operations;
        ~End() {
            const CAutoLock lock(operations.lock_);
            operations.running_ = nullptr;
        }
    } const end{*this};
    method->Execute({}, userInterface, nullptr);
    return true;
}

bool COperations::StartMethodByName(const std::wstring& name, const std::wstring& userInterface) {
    return StartMethod(environment_.GetCommonServices().GetNameLookup()->GetIDForName(name), userInterface);
}

IMethod* COperations::GetMethodByName(const std::wstring& name) {
    return GetMethod(environment_.GetCommonServices().GetNameLookup()->GetIDForName(name));
}

// --- What other threads ask of the running method ---

bool COperations::CancelMethod() {
    {
        const CAutoLock lock(lock_);
        if (running_) {
            running_->Abort();
            return true;
        }
    }
    environment_.GetCommonServices().GetLogger()->Log(1, L"Corruption in Method Layer",
                                                      L"There is a cancel but no method is running.");
    return false;
}

bool COperations::CanCancelMethod() {
    const CAutoLock lock(lock_);
    return !running_ || !running_->HasAbortMethods();
}

bool COperations::SetResponse(const std::wstring& response) {
    {
        const CAutoLock lock(lock_);
        if (running_) {
            running_->SetResponse(response);
            return true;
        }
    }
    environment_.GetCommonServices().GetLogger()->Log(
        0, L"There was a response for a method which is not running", response);
    return false;
}

bool COperations::IsMethodRunning() {
    const CAutoLock lock(lock_);
    return running_ != nullptr;
}

// A page that nobody can answer any more would keep the command worker for ever.
void COperations::CancelWithoutUserInterface() {
    CUIManager& controls = *environment_.GetBaseLibraryInterfaces().GetUIManager();
    const CAutoLock lock(lock_);
    if (!running_) return;
    const bool canAnswer =
        userInterface_.empty() ? controls.HasOpenControls() : controls.IsFunctionOpen(userInterface_, -1);
    if (!canAnswer) running_->Abort();
}
