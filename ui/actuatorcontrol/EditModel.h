#pragma once

#include "ui/framework/model/OnlineEditModel.h"

// One view, the actuator control page. It reads what it shows by itself, so a changed value builds nothing
// anew, and the actuator may be operated before its data set is complete.
class CEditModel : public COnlineEditModel {
public:
    void OnUpdateUI(LONG kind, const std::wstring& payload) override;

private:
    std::wstring GetBuiltInLayout() const override;
    bool AreChecksNeeded() override { return IsCheckNeeded(L"IsIdentityCheckNeeded"); }
    bool OnViewRequest(CViewRequestEvent& event) override;
    bool OnViewActivated(CViewActivatedEvent& event) override;
};
