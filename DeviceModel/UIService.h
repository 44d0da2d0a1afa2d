#pragma once

#include "DeviceModel/LayoutBuilder.h"
#include "DeviceModel/UIServiceBase.h"

class IDTMNotification;

// Takes the layouts of the user interfaces from a file. It has no pages that can be asked for one by one.
class CUIService : public CUIServiceBase {
public:
    // A file that cannot be loaded is logged and told to the frame; all layouts are empty then.
    CUIService(IParameters& parameters, ICommonServices& commonServices, IAuditService& auditService,
               IOperations* operations, IDTMNotification& notification, const std::wstring& layoutFile);

    std::wstring GetLayoutDescription(const CUserInfo& user, const std::wstring& progId,
                                      LONG dataSet) override;
    std::wstring GetViewLayoutDescription(const CUserInfo&, const std::wstring&, LONG, LONG) override {
        return L"<UILayoutDescription />";
    }

private:
    CLayoutBuilder layouts_;
};
