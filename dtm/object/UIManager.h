#pragma once

#include <functional>
#include <string>

#include "interfaces/FdtDtm.h"
#include "platform/system/Types.h"

class IContainerServices;
class IDTMNotification;
class IFunction;

// The DTM's open user-interface controls, which it tells of every change on a thread of its own.
//
// A control is found by its control id, which is its ProgID or begins with it; the frame knows it by its
// invoke id.
class CUIManager {
public:
    CUIManager();
    virtual ~CUIManager();

    void Initialize(IContainerServices* containerServices, IDTMNotification* notification);
    void Shutdown();

    void RegisterControl(const std::wstring& controlId, const std::wstring& invokeId,
                         IDtmActiveXControl* control);
    void UnregisterControl(const std::wstring& invokeId);
    // Called with the control id of each control that goes, without a lock held.
    void SetControlClosedHandler(std::function<void(const std::wstring& controlId)> handler);

    bool HasOpenControls();
    bool IsFunctionOpen(const std::wstring& controlKey, LONG functionId);

    // Queued; the caller does not wait.
    void NotifyControl(const std::wstring& controlKey, LONG kind, const std::wstring& payload);
    void NotifyAll(LONG kind, const std::wstring& payload);

    void CloseAll();
    // Asks the frame to open the function's user interface.
    bool BuildFunctionCallDocument(IFunction& function);
    // Asks the frame, from a thread of its own, to close one user interface.
    bool PostCloseRequest(const std::wstring& invokeId);
};
