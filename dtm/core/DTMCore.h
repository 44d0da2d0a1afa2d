#pragma once

#include "dtm/core/DTMCoreImpl.h"
#include "dtm/object/DTMObject.h"
#include "interfaces/PlendorSatellite.h"
#include "interfaces/Quorvane.h"

// What a frame creates for each actuator. It has no behaviour of its own: CDTMCoreImpl answers.
class CDTMCore
    : public CDTMObject<CDTMCoreImpl, IDispatchImpl<IDTMCore>, IDispatchImpl<IDtmDocumentation>,
                        IDispatchImpl<IDtmOnlineParameter>, IDispatchImpl<IUserInteraction>,
                        IDispatchImpl<IParameterAccess>, IDispatchImpl<IMethodInteraction>,
                        IDispatchImpl<IPlendorProfibusDPV0Access>, IDispatchImpl<ITalvexActuatorDTMAccess>,
                        IDispatchImpl<IEnhancedDTMAccess>> {
public:
    // IDtmDocumentation
    HRESULT GetDocumentation(BSTR functionCall, BSTR* document) override {
        return dtm_._GetDocumentation(functionCall, document);
    }

    // IDtmOnlineParameter
    HRESULT CancelAction(BSTR invokeId, VARIANT_BOOL* result) override {
        return dtm_.CancelUpload(invokeId, result);
    }
    HRESULT DownloadRequest(BSTR invokeId, BSTR parameterPath, VARIANT_BOOL* result) override {
        return dtm_.DownloadRequest(invokeId, parameterPath, result);
    }
    HRESULT UploadRequest(BSTR invokeId, BSTR parameterPath, VARIANT_BOOL* result) override {
        return dtm_.UploadRequest(invokeId, parameterPath, result);
    }

    // IUserInteraction
    HRESULT ShowUserMessage(LONG messageType, BSTR title, BSTR text) override {
        return dtm_.ShowUserMessage(messageType, title, text);
    }
    HRESULT AskUserQuestion(LONG messageType, BSTR title, BSTR text, LONG buttons, LONG defaultButton,
                            LONG* answer) override {
        return dtm_.AskUserQuestion(messageType, title, text, buttons, defaultButton, answer);
    }

    // IParameterAccess
    HRESULT GetLayoutDescription(BSTR progId, LONG dataSet, BSTR* layout) override {
        return dtm_.GetLayoutDescription(progId, dataSet, layout);
    }
    HRESULT GetViewDataForControls(BSTR progId, LONG dataSet, LONG viewId, BSTR* viewData) override {
        return dtm_.GetViewDataForControls(progId, dataSet, viewId, viewData);
    }
    HRESULT GetViewData(LONG dataSet, BSTR controls, BSTR* viewData) override {
        return dtm_.GetViewData(dataSet, controls, viewData);
    }
    HRESULT GetParameterDescription(LONG dataSet, LONG parameterId, LONG* parameterType,
                                    BSTR* controlData) override {
        return dtm_.GetParameterDescription(dataSet, parameterId, parameterType, controlData);
    }
    HRESULT SetEngineeringValue(LONG dataSet, LONG parameterId, BSTR value, BSTR* errorText) override {
        return dtm_.SetEngineeringValue(dataSet, parameterId, value, errorText);
    }
    HRESULT RequestParameterRead(LONG dataSet, BSTR requester, LONG parameterId,
                                 VARIANT_BOOL front) override {
        return dtm_.QueueParameterRequest(dataSet, requester, parameterId, front);
    }
    HRESULT RequestParameterWrite(LONG dataSet, BSTR requester, LONG parameterId,
                                  VARIANT_BOOL front) override {
        return dtm_.QueueParameterRequestAlt(dataSet, requester, parameterId, front);
    }
    HRESULT CancelParameterReadRequests(BSTR requester, VARIANT_BOOL all, VARIANT_BOOL* result) override {
        return dtm_.CancelParameterReadRequests(requester, all, result);
    }
    HRESULT CancelParameterWriteRequests(BSTR requester, VARIANT_BOOL all, VARIANT_BOOL* result) override {
        return dtm_.CancelParameterWriteRequests(requester, all, result);
    }
    HRESULT ManageEditSession(LONG dataSet, LONG code, BSTR text, VARIANT_BOOL* result) override {
        return dtm_._ManageEditSession(dataSet, code, text, result);
    }
    HRESULT EvaluateFunctionXML(BSTR functionCall, LONG* dataSet) override {
        return dtm_.EvaluateFunctionXML(functionCall, dataSet);
    }
    HRESULT GetLayoutDescriptionAlt(BSTR progId, LONG dataSet, LONG viewId, BSTR* layout) override {
        return dtm_.GetLayoutDescriptionAlt(progId, dataSet, viewId, layout);
    }

    // IMethodInteraction
    HRESULT QueueMethodRequest(BSTR requester, BSTR method, VARIANT_BOOL* result) override {
        return dtm_.QueueMethodRequest(requester, method, result);
    }
    HRESULT CancelMethod(BSTR method, VARIANT_BOOL* result) override {
        return dtm_.CancelMethod(method, result);
    }
    HRESULT SendMethodAnswer(BSTR page, VARIANT_BOOL* result) override {
        return dtm_.SendMethodAnswer(page, result);
    }

    // IPlendorProfibusDPV0Access
    HRESULT GetDPV0ConfigurationXML(BSTR* document) override {
        return dtm_.GetDPV0ConfigurationXML(document);
    }
    HRESULT SetDPV0ConfigurationXML(BSTR document, VARIANT_BOOL* result) override {
        return dtm_.SetDPV0ConfigurationXML(document, result);
    }
    HRESULT GetSlotUserParameterLayout(BSTR slot, BSTR* layout) override {
        return dtm_.GetSlotUserParameterLayout(slot, layout);
    }

    // ITalvexActuatorDTMAccess
    HRESULT UploadDataloggerRequest(BSTR filename, VARIANT_BOOL* result) override {
        return dtm_.UploadDataloggerRequest(filename, result);
    }
    HRESULT ResetDataloggerRequest(VARIANT_BOOL* result) override {
        return dtm_.ResetDataloggerRequest(result);
    }
    HRESULT UploadEepromRequest(BSTR filename, VARIANT_BOOL* result) override {
        return dtm_.UploadEepromRequest(filename, result);
    }
    HRESULT ViewDataloggerFileRequest(BSTR filename, BSTR* fileContent, VARIANT_BOOL* result) override {
        return dtm_.ViewDataloggerFileRequest(filename, fileContent, result);
    }
    HRESULT ViewEepromFileRequest(BSTR filename, BSTR* fileContent, VARIANT_BOOL* result) override {
        return dtm_.ViewEepromFileRequest(filename, fileContent, result);
    }
    HRESULT RequestDefaultDataloggerFilename(VARIANT_BOOL* result) override {
        return dtm_.RequestDefaultDataloggerFilename(result);
    }
    HRESULT RequestDefaultEepromFilename(VARIANT_BOOL* result) override {
        return dtm_.RequestDefaultEepromFilename(result);
    }
    HRESULT CancelUploadDatalogger(VARIANT_BOOL* result) override {
        return dtm_.CancelUploadDatalogger(result);
    }
    HRESULT CancelUploadEeprom(VARIANT_BOOL* result) override { return dtm_.CancelUploadEeprom(result); }

    // IEnhancedDTMAccess
    HRESULT RequestReadParameterList(LONG, BSTR, BSTR, VARIANT_BOOL) override { return E_NOTIMPL; }
    HRESULT RequestWriteParameterList(LONG dataSet, BSTR requester, BSTR list, VARIANT_BOOL front) override {
        return dtm_.EnhancedAccessRequest(dataSet, requester, list, front);
    }

protected:
    ~CDTMCore() = default;
};
