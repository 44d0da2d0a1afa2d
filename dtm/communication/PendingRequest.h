#pragma once

#include "platform/com/Bstr.h"

enum class PendingKind { Connect, Disconnect, Transaction, None };

// A request that was sent to the parent channel, and its answer once that has come. Whoever waits tells with
// such a record for what, and finds the answer in it.
struct PendingRequest {
    PendingKind kind = PendingKind::None;
    _bstr_t invokeId = {};
    bool keep = false;    // stays registered after its answers
    bool failed = false;  // ended without an answer: aborted, or the communication was stopped
    _bstr_t response = {};

    void SetResponse(const _bstr_t& text) {
        response = text;
        failed = false;
    }
    void MarkFailed() {
        response = {};
        failed = true;
    }
    // An awaited record names an invoke id; or a kind; or nothing, which every answer matches.
    bool Matches(const PendingRequest& awaited) const {
        if (!awaited.invokeId) return awaited.kind == PendingKind::None || awaited.kind == kind;
        return awaited.invokeId == invokeId;
    }
};
