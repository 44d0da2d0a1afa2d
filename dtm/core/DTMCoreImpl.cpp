#include "dtm/core/DTMCoreImpl.h"

CDTMCoreImpl::CDTMCoreImpl() : deviceModel_(std::make_unique<CTalvexDeviceModel>()) {}

CDTMCoreImpl::~CDTMCoreImpl() = default;
