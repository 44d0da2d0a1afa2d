#pragma once

#include <string>

#include "platform/system/Types.h"

class CBrandingManager;
class CUserInfo;

// Describes the user interfaces and their values. Every text is an XML document unless it says otherwise. An
// unknown data set throws, except while values are edited. Usable from the frame's thread and the command
// worker at once.
class IUIService {
public:
    virtual ~IUIService() = default;

    // The values of the controls in a ListOfControls, or of one page of a user interface.
    virtual std::wstring GetViewData(LONG dataSet, const std::wstring& listOfControls) = 0;
    virtual std::wstring GetViewData(const CUserInfo& user, const std::wstring& progId, LONG dataSet,
                                     LONG viewId) = 0;

    // The layout of a whole user interface, or with one page only.
    virtual std::wstring GetLayoutDescription(const CUserInfo& user, const std::wstring& progId,
                                              LONG dataSet) = 0;
    virtual std::wstring GetViewLayoutDescription(const CUserInfo& user, const std::wstring& progId,
                                                  LONG dataSet, LONG viewId) = 0;

    // The type is one of CParameterDescriptionBuilder.
    virtual std::wstring GetParameterDescription(LONG dataSet, LONG parameterId, LONG& parameterType) = 0;
    virtual std::wstring GetParameterDescription(LONG dataSet, LONG parameterId) = 0;

    // Why the value was refused, for the user; empty when it was taken.
    virtual std::wstring SetEngineeringValue(LONG dataSet, LONG parameterId, const std::wstring& value) = 0;

    // Run the methods that belong to the editing of parameters. A control without such
    // a method is passed over; the last one is true when the parameter's method has run, or it has none.
    virtual void ExecutePreEditActions(LONG dataSet, const std::wstring& layout, LONG viewId) = 0;
    virtual void ExecutePreEditActions(LONG dataSet, const std::wstring& listOfControls) = 0;
    virtual bool ExecutePostEditAction(LONG dataSet, LONG parameterId) = 0;

    virtual void SetBrandingManager(CBrandingManager* brandingManager) = 0;  // stays the caller's
    virtual void SetMaxValueAge(LONG seconds) = 0;
};
