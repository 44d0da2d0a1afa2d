#pragma once

#include <string>

#include "dtm/object/DtmState.h"

class IStateObserver {
public:
    virtual ~IStateObserver() = default;

    // The info text is the one that came with the change: empty, or a document that holds an
    // fdt:CommunicationError. Whoever changed the state may hold locks of its own: never wait here.
    virtual void OnStateChanged(DtmState oldState, DtmState newState, const std::wstring& info) = 0;
};
