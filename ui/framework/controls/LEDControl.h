#pragma once

#include "ui/framework/controls/ControlBase.h"

class CLEDIndicator;

// A value whose bits have names: a column of lamps, lit where the bit is set. Each ControlData brings the
// bits with their labels and colours.
class CFdtLEDControl : public CFdtControlBase {
public:
    CFdtLEDControl(ULONG controlId, IApplicationView* view, IUIController* controller, bool stateToolTips);
    ~CFdtLEDControl() override;

    void Create() override { CreateRow(nullptr); }
    void Destroy() override;
    SIZE GetSize() override;
    POINT GetPosition() override;
    void MoveTo(int x, int y) override;

private:
    void ApplyValue(IXMLDOMNode* controlData) override;
    void ApplyEditable(bool editable) override;

    void RemoveAll();
    CLEDIndicator* Find(ULONG bit) const;  // null when there is none
    void Arrange();

    std::vector<std::unique_ptr<CLEDIndicator>> leds_;
};
