#pragma once

#include "DeviceModel/Initializers.h"

class IMenuBuilder;

// The pages of the two parametrization user interfaces. A failure is logged and cuts the trees short.
class CMenuInitializer : public IInitializer {
public:
    explicit CMenuInitializer(IMenuBuilder* menus) : menus_(menus) {}
    void Initialize() override;

private:
    IMenuBuilder* menus_;
};
