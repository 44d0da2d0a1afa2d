#pragma once

#include "platform/com/ComPtr.h"
#include "platform/com/Variant.h"

// What the user interfaces of a device ask of its DTM. `dataSet` is 1 for the stored data set and 2 for the
// device's own; `requester` is the ProgID of the control that asks.

// Shows FDT user messages; the numbers are those of their enumerations.
struct IUserInteraction : IDispatch {
    static constexpr GUID iid = "7F363549-F3D4-4077-BEF5-E9BA36D886CA"_guid;
    using Parent = IDispatch;

    virtual HRESULT ShowUserMessage(LONG messageType, BSTR title, BSTR text) = 0;
    virtual HRESULT AskUserQuestion(LONG messageType, BSTR title, BSTR text, LONG buttons, LONG defaultButton,
                                    LONG* answer) = 0;
};

struct IParameterAccess : IDispatch {
    static constexpr GUID iid = "A805CC89-00A3-4BA8-9F9E-A616A93ECE27"_guid;
    using Parent = IDispatch;

    virtual HRESULT GetLayoutDescription(BSTR progId, LONG dataSet, BSTR* layout) = 0;
    virtual HRESULT GetViewDataForControls(BSTR progId, LONG dataSet, LONG viewId, BSTR* viewData) = 0;
    virtual HRESULT GetViewData(LONG dataSet, BSTR controls, BSTR* viewData) = 0;
    virtual HRESULT GetParameterDescription(LONG dataSet, LONG parameterId, LONG* parameterType,
                                            BSTR* controlData) = 0;
    // An empty error text when the value was taken.
    virtual HRESULT SetEngineeringValue(LONG dataSet, LONG parameterId, BSTR value, BSTR* errorText) = 0;
    // Requests wait in the DTM's queue, with `front` VARIANT_TRUE at its front.
    virtual HRESULT RequestParameterRead(LONG dataSet, BSTR requester, LONG parameterId,
                                         VARIANT_BOOL front) = 0;
    virtual HRESULT RequestParameterWrite(LONG dataSet, BSTR requester, LONG parameterId,
                                          VARIANT_BOOL front) = 0;
    virtual HRESULT CancelParameterReadRequests(BSTR requester, VARIANT_BOOL all, VARIANT_BOOL* result) = 0;
    virtual HRESULT CancelParameterWriteRequests(BSTR requester, VARIANT_BOOL all, VARIANT_BOOL* result) = 0;
    virtual HRESULT ManageEditSession(LONG dataSet, LONG code, BSTR text, VARIANT_BOOL* result) = 0;
    // Leaves `dataSet` alone when the function edits none.
    virtual HRESULT EvaluateFunctionXML(BSTR functionCall, LONG* dataSet) = 0;
    virtual HRESULT GetLayoutDescriptionAlt(BSTR progId, LONG dataSet, LONG viewId, BSTR* layout) = 0;
};

// Device methods, which talk to the user through pages.
struct IMethodInteraction : IDispatch {
    static constexpr GUID iid = "71B8780A-D658-4F0A-83BE-75AD9E8604EF"_guid;
    using Parent = IDispatch;

    virtual HRESULT QueueMethodRequest(BSTR requester, BSTR method, VARIANT_BOOL* result) = 0;
    virtual HRESULT CancelMethod(BSTR method, VARIANT_BOOL* result) = 0;
    virtual HRESULT SendMethodAnswer(BSTR page, VARIANT_BOOL* result) = 0;
};

// The module configuration of the device's cyclic data.
struct IPlendorProfibusDPV0Access : IDispatch {
    static constexpr GUID iid = "47390E81-9FA4-411A-8F7C-D521B2E2DFE3"_guid;
    using Parent = IDispatch;

    virtual HRESULT GetDPV0ConfigurationXML(BSTR* document) = 0;
    virtual HRESULT SetDPV0ConfigurationXML(BSTR document, VARIANT_BOOL* result) = 0;
    virtual HRESULT GetSlotUserParameterLayout(BSTR slot, BSTR* layout) = 0;
};

struct IEnhancedDTMAccess : IDispatch {
    static constexpr GUID iid = "6AA5901E-EF9C-4F13-B4A0-60C140C5F2B9"_guid;
    using Parent = IDispatch;

    virtual HRESULT RequestReadParameterList(LONG dataSet, BSTR requester, BSTR list, VARIANT_BOOL front) = 0;
    virtual HRESULT RequestWriteParameterList(LONG dataSet, BSTR requester, BSTR list,
                                              VARIANT_BOOL front) = 0;
};

using IUserInteractionPtr = _com_ptr_t<IUserInteraction>;
using IParameterAccessPtr = _com_ptr_t<IParameterAccess>;
using IMethodInteractionPtr = _com_ptr_t<IMethodInteraction>;
using IPlendorProfibusDPV0AccessPtr = _com_ptr_t<IPlendorProfibusDPV0Access>;
using IEnhancedDTMAccessPtr = _com_ptr_t<IEnhancedDTMAccess>;
