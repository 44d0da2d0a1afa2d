#pragma once

#include <string>

#include "interfaces/PlendorSatellite.h"
#include "platform/xml/Dom.h"
#include "ui/framework/model/ParameterDescription.h"

// The code of a kind of values by the name that a ControlData gives it, in any case; 0 for those that user
// interfaces do not know.
LONG ValueTypeFromText(const std::wstring& name);

// What all kinds of parameters have in common. It keeps what it has read last.
class CParameterDescriptor : public IParameterDescription {
public:
    CParameterDescriptor(IParameterAccess* access, LONG parameterId)
        : access_(access), parameterId_(parameterId) {}

    const std::wstring& GetLabel() const override { return label_; }
    const std::wstring& GetTooltip() const override { return tooltip_; }
    const std::wstring& GetValue() const override { return value_; }
    bool IsValuePresent() const override { return isValuePresent_; }
    const std::wstring& GetUnit() const override { return unit_; }
    const std::wstring& GetName() const override { return name_; }
    LONG GetValueType() const override { return valueType_; }

    void Refresh(LONG dataSet) override;
    // Of the first ControlData in the text. Without one everything stays as it is.
    void ReadControlData(const std::wstring& text);

protected:
    virtual void ReadOwnPart(IXMLDOMNode* controlData) = 0;

    const IParameterAccessPtr access_;
    const LONG parameterId_;

private:
    std::wstring label_;
    std::wstring tooltip_;
    std::wstring value_;
    bool isValuePresent_ = true;
    std::wstring unit_;
    std::wstring name_;
    LONG valueType_ = 0;
};
