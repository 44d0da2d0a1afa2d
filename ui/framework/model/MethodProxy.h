#pragma once

#include <optional>
#include <string>

#include "interfaces/PlendorSatellite.h"
#include "platform/xml/Dom.h"
#include "ui/framework/IInternalUpdateUI.h"
#include "ui/framework/IUIController.h"
#include "ui/framework/UIEvents.h"

// Runs the DTM's device methods for an edit model. A method talks to the user through pages, which take the
// place of the view; the rest of the user interface is locked until it ends.
//
// The edit model hands every notification and every event to it first, and leaves alone what it takes. The
// end of a run (UI_NOTIFY_METHOD_END) enables all actions: the model then disables again what does not fit.
class CMethodProxy {
public:
    // `owner` gets the notifications that the run has held back. Without IMethodInteraction nothing can be
    // started.
    void Init(IUIController* controller, const IMethodInteractionPtr& dtm, IInternalUpdateUI* owner);
    void SetRequesterText(const std::wstring& progId) { requester_ = progId; }
    void Release();  // cancels what runs, and forgets the DTM

    // False when one runs already, or the DTM refuses. The owner provides view 0, which is shown until the
    // first page comes.
    bool StartMethod(const std::wstring& method);
    // Locks the user interface for actions that the DTM runs on its own, until it tells their end.
    void BeginEditSession();
    void CancelMethod();  // runs until the DTM tells its end
    bool IsRunning() const { return running_; }

    bool OnUpdateUI(LONG kind, const std::wstring& payload);
    bool OnEvent(CUIEventBase& event);

    bool HasButtons() const;  // on the page
    void EnableOk(bool enable);

private:
    static void Cancel(const IMethodInteractionPtr& methods);
    void Lock();
    void End();
    void EnableFrame(bool enable);
    void ShowPage(const std::wstring& document);
    void FocusView(LONG viewId);
    void SetResponse(const std::wstring& tag, const std::wstring& value);
    void Answer(const std::wstring& clicked);

    IUIController* controller_ = nullptr;
    IMethodInteractionPtr methods_;
    IInternalUpdateUI* owner_ = nullptr;
    std::wstring requester_;

    bool running_ = false;
    bool editSession_ = false;
    IXMLDOMDocument2Ptr page_;  // with what the user has entered
    std::wstring layout_;       // of the page that waits for an answer
    // To be put back when the run ends.
    LONG savedViewId_ = -1;
    std::wstring savedUserLevel_;
    std::optional<LONG> pendingRefresh_;  // the notification that has come meanwhile
};
