#include "DeviceModel/AuditService.h"

#include "DeviceModel/ICommonServices.h"
#include "dtm/runtime/AutoLock.h"
#include "dtm/runtime/CatchLadder.h"
#include "dtm/runtime/LanguageSupport.h"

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

void CAuditService::LogEvent(const std::wstring& event, bool cache) {
    if (cache) {
        const CAutoLock lock(lock_);
        cachedEvents_.push_back(event);
    } else {
        Send(event, L"Fail to log audit event.");
    }
}

void CAuditService::LogStandardEvent(const std::wstring& event) {
    Send(event, L"Fail to log standard audit event.");
}

void CAuditService::Send(const std::wstring& event, const wchar_t* failure) {
    if (!started_) {
        commonServices_.GetLogger()->Log(0, L"Fail to log audit trail event: service not started yet.",
                                         event);
        return;
    }
    ReportFailure(failure, [&] {
        EnsureAuditTransactionStarted();
        notification_.SignalAuditTrailEvent(event);
    });
}

std::vector<std::wstring> CAuditService::TakeCachedEvents() {
    const CAutoLock lock(lock_);
    return std::exchange(cachedEvents_, {});
}

void CAuditService::CommitCachedEvents() {
    constexpr wchar_t failure[] =
        L"Fail to commit cached audit trail event: service not started yet. They are discarded.";
    const std::vector<std::wstring> events = TakeCachedEvents();
    if (!started_) {
        commonServices_.GetLogger()->Log(0, failure, {});
        return;
    }
    ReportFailure(failure, [&] {
        EnsureAuditTransactionStarted();
        for (const std::wstring& event : events) notification_.SignalAuditTrailEvent(event);
    });
}
