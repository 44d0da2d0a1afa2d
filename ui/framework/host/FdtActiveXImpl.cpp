/*
 * Carries a control through its life with a DTM. Init registers it and builds the user interface,
 * UpdateUI passes on notifications, and Detach lets go of the DTM, after PrepareToRelease or once
 * the window is gone. The busy state of the controller ties these together: CBusyGuard marks work
 * in progress, during which release is refused and notifications can be queued, and OnIdle does
 * what had to wait. Most steps run inside LogFailures, so that one failing does not stop the next.
 */
#include "ui/framework/host/FdtActiveXImpl.h"

#include "dtm/runtime/CatchLadder.h"
#include "platform/com/ComError.h"
#include "platform/com/Variant.h"
#include "platform/window/Input.h"
#include "platform/window/Resource.h"
#include "platform/window/ToolTipMessages.h"
#include "ui/framework/FailureText.h"
#include "ui/framework/GlobalUtilities.h"
#include "ui/framework/IUIEditModel.h"
#include "ui/framework/UIMessages.h"

namespace {

constexpr DialogTemplate surface[] = {
    {.id = 104, .width = 473, .height = 459, .style = WS_CHILD, .exStyle = WS_EX_CONTROLPARENT}};
const ModuleResources resources({.dialogs = surface});

// Calls the wider services where the DTM offers them. False when it has neither.
template <class Call>
bool CallServices(const IDtmPtr& dtm, const Call& call) {
    // The generic call is compiled for both interfaces, so it may use just those methods that both
    // have with the same parameters.
    if (const IDtmUIServicesExPtr wider(dtm); wider) {
        _com_util_CheckError(call(*wider));
        return true;
    }
    const IDTMBaseServicesPtr services(dtm);
    if (services) _com_util_CheckError(call(*services));
    return services != nullptr;
}

}  // namespace

// --- the calls of the frame ---

HRESULT CFdtActiveXImpl::Init(BSTR invokeId, BSTR functionCall, IDtm* dtm, VARIANT_BOOL* result) {
    if (!result) return E_POINTER;
    *result = VARIANT_FALSE;
    const std::wstring call(BstrView(functionCall));
    const bool isCall = call.find(L"x-schema:DTMFunctionCallSchema.xml") != std::wstring::npos;
    // Without a DTM, with one already held, or with a document that is no function call, nothing
    // starts: the caller gets S_OK and a false result.
    if (!dtm || dtm_ || !isCall) return S_OK;

    // Held to the end of Init, so PrepareToRelease refuses meanwhile and, with the queue enabled,
    // notifications wait until the user interface stands.
    const CBusyGuard busy(controller_);
    dtm_ = dtm;
    invokeId_ = BstrView(invokeId);
    functionCall_ = call;
    // A failed registration is logged and the user interface is built all the same. The result
    // tells of the registration alone, not of CreateUI.
    LogFailures(progId_, [this] { Register(); });
    controller_.SetTextResource(&texts_);
    controller_.SetProgId(progId_);
    LogFailures(progId_, [this] { CreateUI(); });
    *result = ToVariantBool(isRegistered_);
    return S_OK;
}

void CFdtActiveXImpl::Register() {
    const IDtmUIServicesExPtr wider(dtm_);
    texts_.SetFirstSource(wider);
    if (!wider) texts_.SetSecondSource(IDTMBaseServicesPtr(dtm_));
    VARIANT_BOOL granted = VARIANT_FALSE;
    // Registration and the right to edit are separate. A DTM that takes the call but leaves
    // granted false gives a registered control with editing disabled; if the call throws, both
    // flags keep their old values.
    isRegistered_ = CallServices(dtm_, [&](auto& services) {
        return services.RegisterActiveXControl(_bstr_t(progId_).GetBSTR(), _bstr_t(invokeId_).GetBSTR(),
                                               GetControl(), VARIANT_TRUE, &granted);
    });
    editingGranted_ = granted == VARIANT_TRUE;
    controller_.SetEditingEnabled(editingGranted_);
}

void CFdtActiveXImpl::Unregister() {
    // The flag falls before the call, so a second Unregister does nothing, even when the first one
    // failed.
    if (!std::exchange(isRegistered_, false)) return;
    VARIANT_BOOL result = VARIANT_FALSE;
    CallServices(dtm_, [&](auto& services) {
        return services.UnregisterActiveXControl(_bstr_t(invokeId_).GetBSTR(), ToVariantBool(editingGranted_),
                                                 &result);
    });
}

void CFdtActiveXImpl::CreateUI() {
    RefreshDeviceInfo();

    std::wstring failure;
    if (editModel_) {
        try {
            editModel_->Initialize(&controller_, &texts_, dtm_, invokeId_, progId_);
            editModel_->SetFunctionCall(functionCall_);
            controller_.SetEditModel(editModel_);
            editModel_->Start();
        } catch (...) {
            // Kept for the end: the windows are still arranged and a view selected, and then the
            // failure is shown.
            failure = GetFailureText();
        }
    }

    windows_.Arrange();
    RECT client = {};
    GetClientRect(GetControlWindow(), &client);
    windows_.splitter.SetSplitterPos(controller_.GetNavigationWidth(client.right));

    // Selecting an entry shows its view.
    const HWND tree = windows_.navigationArea;
    // Zero for an empty tree, in which case nothing is selected.
    const LRESULT first = SendMessageW(tree, TVM_GETNEXTITEM, TVGN_ROOT, 0);
    if (first) SendMessageW(tree, TVM_SELECTITEM, TVGN_CARET, first);
    if (!controller_.IsNavigationHidden()) {
        SetFocus(tree);
    } else if (IApplicationView* const view = controller_.FindView(controller_.GetActiveViewId())) {
        SetFocus(view->GetWindowHandle());
    }
    if (!failure.empty()) controller_.ShowFailure(failure);
}

void CFdtActiveXImpl::RefreshDeviceInfo() {
    LogFailures(progId_, [this] {
        _bstr_t text;
        CallServices(dtm_, [&](auto& services) { return services.GetDTMInfo(text.GetAddress()); });
        const IXMLDOMDocument2Ptr info = CGlobalUtilities::LoadXml(text.str());
        // Unreadable information leaves the areas and the controller as they were.
        if (!info) return;
        const auto read = [&](LPCWSTR query) { return CGlobalUtilities::GetNodeValue(info, query); };

        windows_.identificationArea.SetLine1(texts_.TranslateName(read(L"//@name")));
        const std::wstring description = read(L"//@deviceDescription");
        if (!description.empty()) windows_.identificationArea.SetLine2(texts_.TranslateName(description));
        windows_.statusArea.OnUpdateUI(UI_NOTIFY_DTMINFO, text.str());
        controller_.SetUserLevel(read(L"//@userLevel"));
        if (editModel_) editModel_->SetSecondaryText(read(L"//@userLevel"));
        // Anything but "1" disables the private dialogs.
        controller_.SetPrivateDialogEnabled(read(L"//@isPrivateDialogEnabled") == L"1");
    });
}

HRESULT CFdtActiveXImpl::PrepareToRelease(VARIANT_BOOL* result) {
    if (!result) return E_POINTER;
    *result = VARIANT_FALSE;
    // Refusing is no error: the caller gets S_OK with a false result and may ask again.
    if (controller_.IsBusy()) return S_OK;

    const CBusyGuard busy(controller_);
    // Stays true if CanClose throws, so a failing edit model does not keep the control open.
    bool canClose = true;
    LogFailures(progId_, [&] { canClose = !editModel_ || editModel_->CanClose(); });
    if (!canClose) return S_OK;

    Detach();
    *result = VARIANT_TRUE;
    return S_OK;
}

void CFdtActiveXImpl::Detach() {
    // The pages first: what is typed in them goes to the DTM. Nobody who keeps the control keeps the DTM.
    controller_.CloseAll();
    // The model lets go while the control is still registered and dtm_ is still set. Unregister
    // needs dtm_ as well, so the pointer is cleared after both.
    if (IUIEditModel* const model = std::exchange(editModel_, nullptr)) {
        LogFailures(progId_, [&] { model->ReleaseDtm(); });
    }
    LogFailures(progId_, [this] { Unregister(); });
    texts_.SetFirstSource(nullptr);
    texts_.SetSecondSource(nullptr);
    dtm_ = nullptr;
    waiting_.clear();
}

// --- notifications ---

HRESULT CFdtActiveXImpl::UpdateUI(LONG kind, const VARIANT& payload) {
    bool isDone = true;
    const bool isRead = LogFailures(progId_, [&] {
        // A payload that cannot be turned into text throws here, and the caller gets E_FAIL.
        Notification notification{kind, _bstr_t(_variant_t(payload)).str()};
        // The second condition keeps the order: if A still waits when B arrives at an idle
        // controller, B must queue behind it. With the queue disabled, B is delivered at once,
        // busy or not.
        if (queueEnabled_ && (controller_.IsBusy() || !waiting_.empty())) {
            waiting_.push_back(std::move(notification));
        } else {
            isDone = Deliver(notification);
        }
    });
    // A queued notification counts as done, since its outcome is not known yet.
    return isRead && isDone ? S_OK : E_FAIL;
}

bool CFdtActiveXImpl::Deliver(const Notification& notification) {
    // Whatever arrives during the delivery sees a busy controller and, with the queue enabled,
    // waits its turn.
    const CBusyGuard busy(controller_);
    if (notification.kind == UI_NOTIFY_DTMINFO) {
        const IXMLDOMDocument2Ptr info = CGlobalUtilities::LoadXml(notification.payload);
        // Everything that the DTM has told is in another language now.
        if (info && CGlobalUtilities::GetNodeValue(info, L"/DTMInfo/@languageChanged") == L"1")
            RefreshDeviceInfo();
    }
    return controller_.OnDtmNotification(notification.kind, notification.payload);
}

void CFdtActiveXImpl::DeliverOldest() {
    if (waiting_.empty()) return;
    // Taken off the queue before the delivery, which may add to the queue. One that fails is
    // logged and not tried again.
    const Notification oldest = std::move(waiting_.front());
    waiting_.pop_front();
    LogFailures(progId_, [&] { Deliver(oldest); });
}

void CFdtActiveXImpl::OnIdle() {
    // Does the release that OnDestroy left over. Detach also empties the queue, so nothing is
    // delivered after it.
    if (std::exchange(isWindowGone_, false)) Detach();
    if (waiting_.empty()) return;
    if (const HWND window = GetControlWindow()) {
        // One message delivers one notification. The guard in Deliver then ends, and the next idle
        // call posts for the one after it, so other window messages get their turn in between.
        PostMessageW(window, WM_DELIVER_NOTIFICATION, 0, 0);
        return;
    }
    // Without a window there is nothing to post to, so the queue is emptied here. What arrives
    // meanwhile joins it and goes out in the same loop.
    const CBusyGuard busy(controller_);
    while (!waiting_.empty()) DeliverOldest();
}

// --- the messages of the control's window ---

BOOL CFdtActiveXImpl::ProcessWindowMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam,
                                           LRESULT& result) {
    const MessageRouter route(this, window, message, wParam, lParam, result);
    // The first route that handles the message ends the chain.
    return route.Message(WM_SIZE, &CFdtActiveXImpl::OnSize) ||
           route.Message(WM_INITDIALOG, &CFdtActiveXImpl::OnInitDialog) ||
           route.Message(WM_DESTROY, &CFdtActiveXImpl::OnDestroy) ||
           route.Message(WM_ERASEBKGND, &CFdtActiveXImpl::OnEraseBackground) ||
           route.NotifyCode(TTN_GETDISPINFOW, &CFdtActiveXImpl::OnToolTipRequest) ||
           route.Message(WM_DELIVER_NOTIFICATION, &CFdtActiveXImpl::OnDeliverNotification);
}

LRESULT CFdtActiveXImpl::OnInitDialog(UINT, WPARAM, LPARAM, BOOL&) {
    windows_.Create(GetControlWindow(), controller_, texts_);
    controller_.SetFrameWindows(&windows_);
    // Posted, so that the windows are arranged after this message is done. OnSize ignores the
    // parameters, so zeros will do.
    PostMessageW(GetControlWindow(), WM_SIZE, 0, 0);
    return TRUE;
}

LRESULT CFdtActiveXImpl::OnSize(UINT, WPARAM, LPARAM, BOOL&) {
    windows_.Arrange();
    return 0;
}

// A frame that has not asked before does not keep the data set locked either. What still runs may use the DTM
// until it ends.
LRESULT CFdtActiveXImpl::OnDestroy(UINT, WPARAM, LPARAM, BOOL& handled) {
    // The flag below must be set before this guard ends, because the idle call that follows reads
    // it. If other work is still running, Detach waits for that to end. After a PrepareToRelease
    // that succeeded, it finds no model and no registration left.
    const CBusyGuard busy(controller_);
    controller_.CloseAll();
    windows_.Release();
    isWindowGone_ = true;
    handled = FALSE;
    return 0;
}

LRESULT CFdtActiveXImpl::OnEraseBackground(UINT, WPARAM, LPARAM, BOOL&) {
    return TRUE;  // its windows cover all of it
}

LRESULT CFdtActiveXImpl::OnToolTipRequest(int id, NMHDR* header, BOOL& handled) {
    // An id that the toolbar does not know stays unhandled, so others can answer it.
    handled = windows_.toolbarArea.GetButtonToolTip(id, reinterpret_cast<NMTTDISPINFOW*>(header));
    return 0;
}

LRESULT CFdtActiveXImpl::OnDeliverNotification(UINT, WPARAM, LPARAM, BOOL&) {
    if (!controller_.IsBusy()) DeliverOldest();  // else LeaveBusy asks again
    return 0;
}
