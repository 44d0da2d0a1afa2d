#pragma once

#include "ui/framework/model/OnlineEditModel.h"

// One view, the datalogger page.
class CEditModel : public COnlineEditModel {
private:
    std::wstring GetBuiltInLayout() const override;
    bool OnViewRequest(CViewRequestEvent& event) override;
    bool OnViewActivated(CViewActivatedEvent& event) override;
};
