#include "DeviceModel/UIServiceBase.h"

#include "DeviceModel/IAuditService.h"
#include "DeviceModel/ICommonServices.h"
#include "DeviceModel/IParameters.h"
#include "DeviceModel/PrimitiveParameter.h"
#include "DeviceModel/ViewBuilder.h"
#include "dtm/documents/AuditTrailEvent.h"
#include "dtm/runtime/CatchLadder.h"
#include "dtm/runtime/Conversions.h"
#include "dtm/runtime/LanguageSupport.h"
#include "dtm/runtime/StringUtilities.h"
#include "dtm/runtime/XMLUtilities.h"

CUIServiceBase::CUIServiceBase(IParameters& parameters, ICommonServices& commonServices,
                               IAuditService& auditService, IOperations* operations)
    : parameters_(parameters),
      commonServices_(commonServices),
      operations_(operations),
      auditService_(auditService) {}

// --- Descriptions ---

std::wstring CUIServiceBase::GetViewData(LONG dataSet, const std::wstring& listOfControls) {
    return CViewBuilder(*parameters_.GetVirtualMemory(dataSet),
                        *parameters_.GetVirtualMemory(DATASET_OFFLINE), operations_, maxValueAge_)
        .GetViewData(listOfControls);
}

std::wstring CUIServiceBase::GetViewData(const CUserInfo& user, const std::wstring& progId, LONG dataSet,
                                         LONG viewId) {
    return CViewBuilder(*parameters_.GetVirtualMemory(dataSet),
                        *parameters_.GetVirtualMemory(DATASET_OFFLINE), operations_, maxValueAge_)
        .GetViewData(GetViewLayoutDescription(user, progId, dataSet, viewId), viewId);
}

std::wstring CUIServiceBase::GetParameterDescription(LONG dataSet, LONG parameterId, LONG& parameterType) {
    CParameterDescriptionBuilder builder(*parameters_.GetVirtualMemory(dataSet), maxValueAge_);
    parameterType = builder.GetParameterType(parameterId);
    return builder.GetParameterDescription(parameterId, true);
}

std::wstring CUIServiceBase::GetParameterDescription(LONG dataSet, LONG parameterId) {
    return CParameterDescriptionBuilder(*parameters_.GetVirtualMemory(dataSet), maxValueAge_)
        .GetParameterDescription(parameterId, true);
}

// --- Editing ---

std::wstring CUIServiceBase::SetEngineeringValue(LONG dataSet, LONG parameterId, const std::wstring& value) {
    try {
        return EditValue(*parameters_.GetVirtualMemory(dataSet), parameterId, value);
    } catch (...) {
        const std::wstring error = TranslateText(L"UISERVICE_UNKNOWN_ERROR");
        const CBaseException failure = GetCaughtException();
        commonServices_.GetLogger()->Log(0, error, failure.GetErrorText() + L" " + failure.GetDescription());
        return error;
    }
}

std::wstring CUIServiceBase::EditValue(IVirtualMemory& memory, LONG parameterId, const std::wstring& value) {
    const CParametersLock lock(memory);
    CParameterBase* parameter = memory.FindParameter(parameterId);
    if (!parameter) {
        const std::wstring error = TranslateText(L"UISERVICE_NONEXISTENT_PARAM");
        commonServices_.GetLogger()->Log(0, error, L"ParameterID: " + std::to_wstring(parameterId));
        return error;
    }
    const std::wstring oldValue = parameter->GetEngineeringValue();
    std::wstring error;
    if (!parameter->SetFromEngineeringValue(value, error)) {
        return error.empty() ? TranslateText(L"UISERVICE_UNKNOWN_FAIL") : error;
    }
    // The value is stored, whatever becomes of its record.
    LogFailures({}, [&] {
        CAuditTrailEvent event;
        event.Create(CAuditTrailEvent::VariableEvent);
        event.InitVariableEvent(parameter->GetName(), oldValue, parameter->GetEngineeringValue());
        auditService_.CacheEvent(event.GetXML(), memory.IsOnline() ? 0 : memory.GetDataSetNumber());
    });
    return {};
}

// --- Methods around editing ---

void CUIServiceBase::ExecutePreEditActions(LONG dataSet, const std::wstring& layout, LONG viewId) {
    LogFailures({}, [&] { ExecutePreEditActions(dataSet, CViewBuilder::SelectControls(layout, viewId)); });
}

void CUIServiceBase::ExecutePreEditActions(LONG dataSet, const std::wstring& listOfControls) {
    LogFailures({}, [&] { ExecutePreEditActions(dataSet, CViewBuilder::SelectControls(listOfControls)); });
}

void CUIServiceBase::ExecutePreEditActions(LONG dataSet, IXMLDOMNodeList* controls) {
    IVirtualMemory& memory = *parameters_.GetVirtualMemory(dataSet);
    while (const IXMLDOMNodePtr control = controls->nextNode()) {
        const std::wstring tag = CXMLUtilities::GetAttributeValue(control, L"", L"tag", false);
        if (!HasOnlyDigits(tag)) continue;
        LogFailures({}, [&] {
            const auto id = static_cast<LONG>(CConversions::to_unsigned_long(tag));
            auto* parameter = dynamic_cast<CPrimitiveParameter*>(memory.FindParameter(id));
            if (parameter) parameter->ExecutePreEditAction();
        });
    }
}

bool CUIServiceBase::ExecutePostEditAction(LONG dataSet, LONG parameterId) {
    auto* parameter =
        dynamic_cast<CPrimitiveParameter*>(parameters_.GetVirtualMemory(dataSet)->FindParameter(parameterId));
    return parameter && parameter->ExecutePostEditAction();
}
