#include "dtm/core/DTMCoreImpl.h"

CDTMCoreImpl::CDTMCoreImpl() : deviceModel_(std::make_unique<CTalvexDeviceModel>()) {
    access_.SetCommunicationProvider(&provider_);
    device_.SetDPV1Access(&access_);
}

CDTMCoreImpl::~CDTMCoreImpl() = default;
