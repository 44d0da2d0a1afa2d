#pragma once

#include <map>
#include <memory>

#include "interfaces/PlendorSatellite.h"
#include "ui/framework/model/ParameterDescription.h"

// Makes the descriptions of parameters and owns them. A page that reads parameters has one, so that both end
// together.
class CParameterDescriptionFactory : public IDirectParameterAccess {
public:
    explicit CParameterDescriptionFactory(IParameterAccess* access) : access_(access) {}

    IParameterDescription* GetDescription(LONG dataSet, LONG parameterId) override;

private:
    IParameterAccessPtr access_;
    std::map<LONG, std::unique_ptr<IParameterDescription>> descriptions_;  // by parameter id
};
