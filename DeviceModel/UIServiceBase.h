#pragma once

#include <atomic>

#include "DeviceModel/IUIService.h"

class IAuditService;
class ICommonServices;
class IOperations;
class IParameters;
class IVirtualMemory;
struct IXMLDOMNodeList;

// Describes and edits values for the user interfaces; where their layouts come from is left to the derived
// class. What belongs to a request is made for it, so no request needs to wait for another one.
class CUIServiceBase : public IUIService {
public:
    // Without operations there are no methods.
    CUIServiceBase(IParameters& parameters, ICommonServices& commonServices, IAuditService& auditService,
                   IOperations* operations);

    std::wstring GetViewData(LONG dataSet, const std::wstring& listOfControls) override;
    std::wstring GetViewData(const CUserInfo& user, const std::wstring& progId, LONG dataSet,
                             LONG viewId) override;
    std::wstring GetParameterDescription(LONG dataSet, LONG parameterId, LONG& parameterType) override;
    std::wstring GetParameterDescription(LONG dataSet, LONG parameterId) override;
    std::wstring SetEngineeringValue(LONG dataSet, LONG parameterId, const std::wstring& value) override;
    void ExecutePreEditActions(LONG dataSet, const std::wstring& layout, LONG viewId) override;
    void ExecutePreEditActions(LONG dataSet, const std::wstring& listOfControls) override;
    bool ExecutePostEditAction(LONG dataSet, LONG parameterId) override;
    void SetBrandingManager(CBrandingManager* brandingManager) override {
        brandingManager_ = brandingManager;
    }
    void SetMaxValueAge(LONG seconds) override { maxValueAge_ = seconds; }

protected:
    IParameters& parameters_;
    ICommonServices& commonServices_;
    IOperations* const operations_;
    std::atomic<CBrandingManager*> brandingManager_ = nullptr;

private:
    std::wstring EditValue(IVirtualMemory& memory, LONG parameterId, const std::wstring& value);
    void ExecutePreEditActions(LONG dataSet, IXMLDOMNodeList* controls);

    IAuditService& auditService_;
    std::atomic<LONG> maxValueAge_ = 10;
};
