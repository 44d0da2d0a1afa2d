#pragma once

#include <deque>
#include <string>

#include "interfaces/FdtDtm.h"
#include "ui/framework/areas/TextProvider.h"
#include "ui/framework/host/FrameWindows.h"
#include "ui/framework/host/UIController.h"

class IUIEditModel;

// What the control of every user interface does: it registers itself with its DTM, builds the user interface,
// hands the DTM's notifications on in their order, and lets go of the DTM again. The control itself derives
// from CUICtrlImpl.
//
// Everything happens on the thread that created the control.
class CFdtActiveXImpl : private IControllerOwner {
public:
    void EnableNotificationQueue(bool enable) { queueEnabled_ = enable; }  // those that come while it is busy
    // Under which the control registers, and the DTM addresses it. A control may choose it in its Init,
    // before it calls this one's.
    void SetProgId(const std::wstring& progId) { progId_ = progId; }
    void SetEditModel(IUIEditModel* model) { editModel_ = model; }

    // IDtmActiveXControl. A start that fails is told in the status bar, and the control closes as usual.
    HRESULT Init(BSTR invokeId, BSTR functionCall, IDtm* dtm, VARIANT_BOOL* result);
    HRESULT PrepareToRelease(VARIANT_BOOL* result);  // no while it is busy, or the edit model refuses
    // IUpdateUI
    HRESULT UpdateUI(LONG kind, const VARIANT& payload);

    // The messages of the control's window come here first.
    BOOL ProcessWindowMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam, LRESULT& result);

protected:
    CFdtActiveXImpl() = default;
    ~CFdtActiveXImpl() = default;

    virtual void CreateUI();
    virtual void RefreshDeviceInfo();  // what the DTM tells of itself, in areas and controller
    IDtmActiveXControl* GetControl() override = 0;
    virtual HWND GetControlWindow() = 0;  // null while there is none

    CUIController controller_{*this};

private:
    struct Notification {
        LONG kind;
        std::wstring payload;
    };

    void OnIdle() override;
    LRESULT OnInitDialog(UINT message, WPARAM wParam, LPARAM lParam, BOOL& handled);
    LRESULT OnSize(UINT message, WPARAM wParam, LPARAM lParam, BOOL& handled);
    LRESULT OnDestroy(UINT message, WPARAM wParam, LPARAM lParam, BOOL& handled);
    LRESULT OnEraseBackground(UINT message, WPARAM wParam, LPARAM lParam, BOOL& handled);
    LRESULT OnToolTipRequest(int id, NMHDR* header, BOOL& handled);
    LRESULT OnDeliverNotification(UINT message, WPARAM wParam, LPARAM lParam, BOOL& handled);

    void Register();
    void Unregister();
    void Detach();  // does every step, whatever the one before did
    bool Deliver(const Notification& notification);
    void DeliverOldest();

    CFrameWindows windows_;
    CTextProvider texts_;
    IUIEditModel* editModel_ = nullptr;

    IDtmPtr dtm_;
    std::wstring invokeId_;
    std::wstring functionCall_;
    std::wstring progId_;
    bool isRegistered_ = false;
    bool editingGranted_ = false;

    std::deque<Notification> waiting_;
    bool queueEnabled_ = false;
    bool isWindowGone_ = false;  // and the DTM is still to be let go
};
