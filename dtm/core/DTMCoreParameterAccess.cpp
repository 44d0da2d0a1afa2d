// What the user interfaces show and let edit. The device model's service for user interfaces describes it.

#include "DeviceModel/IUIService.h"
#include "dtm/core/DTMCoreImpl.h"
#include "dtm/runtime/Conversions.h"
#include "dtm/runtime/XMLLoader.h"
#include "dtm/runtime/XMLUtilities.h"

namespace {

// The functions that edit a data set.
constexpr LONG OFFLINE_PARAMETERS = 2;
constexpr LONG ONLINE_PARAMETERS = 3;

}  // namespace

IUIService& CDTMCoreImpl::GetUIService() {
    IUIService* service = deviceModel_->GetUIService();
    if (!service) throw CBaseException(FormatSourceLocation(), ErrorCode::NotInitialized);
    return *service;
}

HRESULT CDTMCoreImpl::AnswerDescription(BSTR* description,
                                        const std::function<std::wstring(IUIService&)>& describe,
                                        const Place& place) {
    if (!description) return E_POINTER;
    return AnswerResult([&] { *description = _bstr_t(describe(GetUIService())).copy(); }, place);
}

HRESULT CDTMCoreImpl::GetLayoutDescription(BSTR progId, LONG dataSet, BSTR* layout) {
    return AnswerDescription(layout, [&](IUIService& service) {
        return service.GetLayoutDescription(*GetUserInfo(), ToText(progId), dataSet);
    });
}

HRESULT CDTMCoreImpl::GetLayoutDescriptionAlt(BSTR progId, LONG dataSet, LONG viewId, BSTR* layout) {
    return AnswerDescription(layout, [&](IUIService& service) {
        return service.GetViewLayoutDescription(*GetUserInfo(), ToText(progId), dataSet, viewId);
    });
}

HRESULT CDTMCoreImpl::GetViewDataForControls(BSTR progId, LONG dataSet, LONG viewId, BSTR* viewData) {
    return AnswerDescription(viewData, [&](IUIService& service) {
        return service.GetViewData(*GetUserInfo(), ToText(progId), dataSet, viewId);
    });
}

HRESULT CDTMCoreImpl::GetViewData(LONG dataSet, BSTR controls, BSTR* viewData) {
    return AnswerDescription(
        viewData, [&](IUIService& service) { return service.GetViewData(dataSet, ToText(controls)); });
}

HRESULT CDTMCoreImpl::GetParameterDescription(LONG dataSet, LONG parameterId, LONG* parameterType,
                                              BSTR* controlData) {
    if (!parameterType) return E_POINTER;
    return AnswerDescription(controlData, [&](IUIService& service) {
        return service.GetParameterDescription(dataSet, parameterId, *parameterType);
    });
}

HRESULT CDTMCoreImpl::SetEngineeringValue(LONG dataSet, LONG parameterId, BSTR value, BSTR* errorText) {
    return AnswerResult([&] {
        const std::wstring error = GetUIService().SetEngineeringValue(dataSet, parameterId, ToText(value));
        if (dataSet == DATASET_ONLINE && error.empty()) {
            onlineEdits_[std::to_wstring(parameterId)] = ToText(value);
        }
        if (errorText) *errorText = _bstr_t(error).copy();
    });
}

HRESULT CDTMCoreImpl::EvaluateFunctionXML(BSTR functionCall, LONG* dataSet) {
    if (!dataSet) return E_POINTER;
    return AnswerResult([&] {
        const IXMLDOMDocument2Ptr call =
            GetXMLLoader().LoadFromString(functionCall, false, GetFdtCommonNamespaceManager());
        const LONG function =
            CConversions::to_long(CXMLUtilities::GetNodeValue(call, L"//@func:functionId", false));
        if (function == ONLINE_PARAMETERS) *dataSet = DATASET_ONLINE;
        if (function == OFFLINE_PARAMETERS) *dataSet = DATASET_OFFLINE;
    });
}
