#pragma once

#include <string>

#include "interfaces/UINotifications.h"

// Hears what the DTM tells its user interfaces.
class IInternalUpdateUI {
public:
    virtual ~IInternalUpdateUI() = default;

    // `kind` is one of UINotifications.h.
    virtual void OnUpdateUI(LONG kind, const std::wstring& payload) = 0;
};
