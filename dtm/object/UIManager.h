#pragma once

#include <atomic>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "dtm/runtime/WorkerQueue.h"
#include "interfaces/FdtDtm.h"
#include "interfaces/UINotifications.h"
#include "platform/system/Thread.h"

class IContainerServices;
class IDTMNotification;
class IDTMStatus;

// The DTM's open user-interface controls, which it tells of every change on a thread of its own.
//
// A control is found by its control id: its ProgID, or ProgID.N=FunctionId when it serves one function only.
// The frame knows it by its invoke id.
class CUIManager {
public:
    virtual ~CUIManager();

    // All of the same DTM object.
    void Initialize(IContainerServices* containerServices, IDTMNotification* notification,
                    IDTMStatus* status);
    // Ends the notifications and asks the frame to close what is open; runs once.
    void Shutdown();

    void RegisterControl(const std::wstring& controlId, const std::wstring& invokeId,
                         IDtmActiveXControl* control);
    // What the control is being told may end first: messages are pumped meanwhile, for 100 ms at most.
    void UnregisterControl(const std::wstring& invokeId);
    // Called with the control id of each control that goes, without a lock held.
    void SetControlClosedHandler(std::function<void(const std::wstring& controlId)> handler);

    bool HasOpenControls();
    bool IsFunctionOpen(const std::wstring& controlKey, LONG functionId);

    // From any thread. Queued; the caller does not wait.
    virtual void NotifyControl(const std::wstring& controlKey, LONG kind, const std::wstring& payload);
    void NotifyAll(LONG kind, const std::wstring& payload);
    // The number of the notification that a control is being told at this moment, which is a call into the
    // frame's thread; 0 between them.
    ULONG GetPresentNotification() const { return present_; }

    // Asks the frame to close all controls and waits a moment for them to go.
    void CloseAll();
    // Asks the frame to open the function's user interface.
    bool BuildFunctionCallDocument(LONG functionId);
    // Asks the frame, from a thread of its own, to close one user interface.
    bool PostCloseRequest(const std::wstring& invokeId);

private:
    struct RegisteredUserControl {
        DWORD cookie;
        std::wstring invokeId;
        std::wstring controlId;
    };
    struct Notification {
        DWORD cookie;
        LONG kind;
        std::wstring payload;
    };

    const RegisteredUserControl* FindControl(const std::wstring& controlKey, LONG functionId);
    void PostNotification(const RegisteredUserControl& control, LONG kind, const std::wstring& payload);
    void Deliver(const Notification& notification);
    void RemoveNotifications(std::optional<DWORD> cookie);

    IContainerServices* containerServices_ = nullptr;
    IDTMNotification* notification_ = nullptr;
    IDTMStatus* status_ = nullptr;

    // Guards the three below. The notification queue's lock may be taken inside it; it is left before
    // anything waits, pumps messages or calls out.
    CRITICAL_SECTION controlsLock_;
    std::vector<RegisteredUserControl> controls_;  // in the order of registration
    bool shutDown_ = false;
    std::function<void(const std::wstring&)> controlClosed_;

    std::atomic<ULONG> present_ = 0;
    ULONG lastNumber_ = 0;  // of the notifications' thread alone
    Threading::CWorkerQueue<Notification> notifications_;
};
