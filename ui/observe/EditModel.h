#pragma once

#include "ui/framework/model/OnlineEditModel.h"

class CObservePage;

// One view, the observe page.
class CEditModel : public COnlineEditModel {
private:
    std::wstring GetBuiltInLayout() const override;
    bool OnAction(CActionEvent& event) override;
    bool OnViewRequest(CViewRequestEvent& event) override;
    bool OnViewActivated(CViewActivatedEvent& event) override;

    CObservePage* FindPage() const;  // null while there is none
};
