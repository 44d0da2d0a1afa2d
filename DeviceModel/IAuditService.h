#pragma once

#include <string>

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

    // An event is a DTMAuditTrailSchema document. A cached one waits for CommitCachedEvents.
    virtual void LogEvent(const std::wstring& event, bool cache) = 0;
    virtual void LogStandardEvent(const std::wstring& event) = 0;
    virtual void CommitCachedEvents() = 0;
    virtual void DiscardCachedEvents() = 0;
};
