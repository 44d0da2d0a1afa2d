#pragma once

#include "ui/framework/views/ApplicationViewBase.h"

// A page that the DTM describes: the layout parser puts the controls into it.
class CGenericApplicationView : public CApplicationViewBase {
public:
    CGenericApplicationView() : CApplicationViewBase(emptyViewDialog) {}
};
