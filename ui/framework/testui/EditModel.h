#pragma once

#include "ui/framework/model/EditModelBase.h"
#include "ui/framework/model/MethodProxy.h"
#include "ui/framework/views/CustomControlFactory.h"

class CEditModel : public CEditModelBase {
public:
    void Start() override;
    void ReleaseDtm() override;
    void OnUpdateUI(LONG kind, const std::wstring& payload) override;
    bool HandleEvent(CUIEventBase& event) override;
    bool CanClose() override { return !methods_.IsRunning(); }

private:
    bool OnAction(CActionEvent& event) override;
    bool OnViewRequest(CViewRequestEvent& event) override;
    bool OnViewActivated(CViewActivatedEvent&) override { return true; }
    bool OnValueSet(CValueEvent& event) override;

    void Build();
    void RefreshActiveView();

    CMethodProxy methods_;
    CCustomControlFactory controls_;
};
