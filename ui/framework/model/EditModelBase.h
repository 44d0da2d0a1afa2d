#pragma once

#include <string>

#include "interfaces/NorvixSatellite.h"
#include "interfaces/PlendorSatellite.h"
#include "ui/framework/IUIController.h"
#include "ui/framework/IUIEditModel.h"
#include "ui/framework/UIEvents.h"

class CViewDialog;

// The base of every user interface's edit model. On its own it builds nothing, handles no event and lets the
// control close. Handlers catch nothing: the controller shows the user what they throw.
class CEditModelBase : public IUIEditModel, protected IUIEventCallback {
public:
    void Initialize(IUIController* controller, ITextResource* texts, IDtm* dtm, const std::wstring& invokeId,
                    const std::wstring& progId) override;
    void SetFunctionCall(const std::wstring& document) override { functionCall_ = document; }
    void Start() override {}
    void ReleaseDtm() override { dtmServices_ = nullptr; }

    void OnUpdateUI(LONG, const std::wstring&) override {}
    bool HandleEvent(CUIEventBase& event) override { return event.Accept(*this); }
    void OnHelpRequest(LONG, DWORD) override {}
    void OnViewStateChanged(LONG) override {}

    void SetSecondaryText(const std::wstring& userLevel) override { userLevel_ = userLevel; }
    bool IsEditAllowed() override;  // for all but observers, while the data set is locked for this control
    bool CanClose() override { return true; }

protected:
    // --- what a derived model handles ---

    bool OnAction(CActionEvent&) override { return false; }
    bool OnViewActivated(CViewActivatedEvent&) override { return false; }
    bool OnViewRequest(CViewRequestEvent&) override { return false; }  // AddView makes the view
    // A new value in one of the framework's controls, of whatever kind; it may be none that can be stored.
    virtual bool OnValueSet(CValueEvent&) { return false; }

    bool OnBitEnumSet(CBitEnumSetEvent& event) override { return OnValueSet(event); }
    bool OnComboBoxSet(CComboBoxSetEvent& event) override { return OnValueSet(event); }
    bool OnTextDataSet(CTextDataSetEvent& event) override { return OnValueSet(event); }
    bool OnGenericSet(CGenericSetEvent& event) override { return OnValueSet(event); }
    bool OnOptionSet(COptionSetEvent&) override { return false; }

    // --- what it may use ---

    IUIController* GetController() const { return controller_; }
    ITextResource* GetTextResource() const { return texts_; }
    std::wstring Translate(const std::wstring& key) const { return texts_->Translate(key); }
    const std::wstring& GetInvokeId() const { return invokeId_; }
    const std::wstring& GetProgId() const { return progId_; }
    const std::wstring& GetUserLevel() const { return userLevel_; }

    // The DTM, until it is released; its other interfaces are asked of this one. A call through an empty
    // pointer throws.
    const IDTMBaseServicesPtr& GetDtmServices() const { return dtmServices_; }
    IParameterAccessPtr GetParameterAccess() const { return dtmServices_; }
    std::wstring GetItem(const std::wstring& name) const;  // empty when the DTM has none of this name

    const std::wstring& GetFunctionCall() const { return functionCall_; }
    LONG GetFunctionId() const { return GetFunctionId(functionCall_); }  // that has opened the control
    static LONG GetFunctionId(const std::wstring& functionCall);         // 0 when the call does not tell

    // Puts the value into the DTM's data set. False when nothing is stored: the event then says why, or its
    // value is not valid.
    bool StoreValue(CValueEvent& event, LONG dataSet);

    // Makes the window of a page and registers it. Throws when it cannot be made.
    void AddView(LONG viewId, WindowPtr<CViewDialog> view);

    // The maker's logo, the device's category and maker, and its picture, whose file the item names.
    void ShowIdentification(const std::wstring& pictureItem);
    void ShowDeviceImage(const std::wstring& pictureItem);

private:
    IUIController* controller_ = nullptr;
    ITextResource* texts_ = nullptr;
    IDTMBaseServicesPtr dtmServices_;
    std::wstring invokeId_;
    std::wstring progId_;
    std::wstring functionCall_;
    std::wstring userLevel_;
};
