/*
 * Passes audit events to the frame, either at once or from a cache that holds an edit's events
 * until it is known whether the edit holds. Events go out only after Start and inside a
 * transaction that the frame has confirmed. A cached event carries the number of its data set:
 * accepting changes it to 0, discarding removes the event, and committing sends those numbered 0.
 * Failures of the frame end in the log, not at the caller.
 */
#include "DeviceModel/AuditService.h"

#include "DeviceModel/ICommonServices.h"
#include "dtm/runtime/AutoLock.h"
#include "dtm/runtime/CatchLadder.h"
#include "dtm/runtime/LanguageSupport.h"

namespace {

constexpr LONG accepted = 0;  // in place of a data set

}  // namespace

template <class Work>
bool CAuditService::ReportFailure(const wchar_t* message, Work work) {
    try {
        work();
        return true;
    } catch (...) {
        commonServices_.GetLogger()->Log(0, message, GetCaughtException().FormatMessage(L"%s %m %d"));
        return false;
    }
}

// --- Transactions ---

bool CAuditService::BeginTransaction() {
    return SwitchTransaction(true, L"Fail to start audit transaction.");
}

bool CAuditService::EndTransaction() {
    return SwitchTransaction(false, L"Fail to stop audit transaction.");
}

bool CAuditService::SwitchTransaction(bool begin, const wchar_t* failure) {
    if (!started_) return false;
    bool confirmed = false;
    // The result of ReportFailure is not needed: when the frame throws, confirmed stays false,
    // just as when it refuses, and inTransaction_ keeps its old state.
    ReportFailure(failure, [&] { confirmed = notification_.SignalAuditTrailTransaction(begin); });
    if (!confirmed) return false;
    const CAutoLock lock(lock_);
    inTransaction_ = begin;
    return true;
}

void CAuditService::EnsureAuditTransactionStarted() {
    const CAutoLock lock(lock_);
    if (inTransaction_) return;
    throw CBaseException(FormatSourceLocation(), ErrorCode::NotSpecified,
                         TranslateText(L"AUDIT_TRAIL_NOT_STARTED"));
}

// --- Events ---

void CAuditService::LogStandardEvent(const std::wstring& event) {
    Send(event, L"Fail to log standard audit event.");
}

void CAuditService::Send(const std::wstring& event, const wchar_t* failure) {
    if (!started_) {
        commonServices_.GetLogger()->Log(0, L"Fail to log audit trail event: service not started yet.",
                                         event);
        return;
    }
    // The check stands inside the work, so a missing transaction is logged like a failure of the
    // frame instead of being thrown at the caller.
    ReportFailure(failure, [&] {
        EnsureAuditTransactionStarted();
        notification_.SignalAuditTrailEvent(event);
    });
}

// --- Edits ---

void CAuditService::CacheEvent(const std::wstring& event, LONG dataSet) {
    const CAutoLock lock(lock_);
    cachedEvents_.push_back({event, dataSet});
}

void CAuditService::AcceptCachedEvents(LONG dataSet) {
    const CAutoLock lock(lock_);
    for (CachedEvent& cached : cachedEvents_) {
        // Events keep their place in the cache, so a commit sends them in the order in which they
        // were cached, not accepted.
        if (cached.dataSet == dataSet) cached.dataSet = accepted;
    }
}

std::vector<CAuditService::CachedEvent> CAuditService::TakeCachedEvents(LONG dataSet) {
    std::vector<CachedEvent> taken;
    const CAutoLock lock(lock_);
    std::erase_if(cachedEvents_, [&](const CachedEvent& cached) {
        if (cached.dataSet != dataSet) return false;
        taken.push_back(cached);
        return true;
    });
    return taken;
}

void CAuditService::CommitCachedEvents() {
    constexpr wchar_t failure[] =
        L"Fail to commit cached audit trail event: service not started yet. They are discarded.";
    // Taken before the checks: whatever fails below, the cache no longer holds these events, and a
    // second commit does not send them again.
    const std::vector<CachedEvent> events = TakeCachedEvents(accepted);
    if (!started_) {
        commonServices_.GetLogger()->Log(0, failure, {});
        return;
    }
    ReportFailure(failure, [&] {
        EnsureAuditTransactionStarted();
        for (const CachedEvent& cached : events) notification_.SignalAuditTrailEvent(cached.event);
    });
}
