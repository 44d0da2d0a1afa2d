#pragma once

#include <string>

#include "platform/system/Types.h"

// Hands the record of changes to the frame's audit trail. Usable from any thread; the frame is called with no
// lock held.
class IAuditService {
public:
    virtual ~IAuditService() = default;

    virtual void Start() = 0;
    virtual void Stop() = 0;
    virtual bool IsStarted() = 0;

    // Both answer whether the frame did it.
    virtual bool BeginTransaction() = 0;
    virtual bool EndTransaction() = 0;

    // An event is a DTMAuditTrailSchema document.
    virtual void LogEvent(const std::wstring& event) = 0;
    virtual void LogStandardEvent(const std::wstring& event) = 0;

    // A cached event waits for CommitCachedEvents. While its edit may still be dropped it has the edit's data
    // set, and waits for AcceptCachedEvents first; 0 for an edit that holds at once.
    virtual void CacheEvent(const std::wstring& event, LONG dataSet) = 0;
    virtual void AcceptCachedEvents(LONG dataSet) = 0;
    virtual void DiscardCachedEvents(LONG dataSet) = 0;
    virtual void CommitCachedEvents() = 0;
};
