#pragma once

#include <atomic>
#include <vector>

#include "DeviceModel/IAuditService.h"
#include "dtm/runtime/IDTMNotification.h"
#include "platform/system/Thread.h"

class ICommonServices;

class CAuditService : public IAuditService {
public:
    CAuditService(ICommonServices& commonServices, IDTMNotification& notification)
        : commonServices_(commonServices), notification_(notification) {}

    void Start() override { started_ = true; }
    void Stop() override { started_ = false; }
    bool IsStarted() override { return started_; }
    bool BeginTransaction() override;
    bool EndTransaction() override;
    void LogEvent(const std::wstring& event) override { Send(event, L"Fail to log audit event."); }
    void LogStandardEvent(const std::wstring& event) override;
    void CacheEvent(const std::wstring& event, LONG dataSet) override;
    void AcceptCachedEvents(LONG dataSet) override;
    void DiscardCachedEvents(LONG dataSet) override { TakeCachedEvents(dataSet); }
    void CommitCachedEvents() override;

private:
    struct CachedEvent {
        std::wstring event;
        LONG dataSet;
    };

    bool SwitchTransaction(bool begin, const wchar_t* failure);
    void Send(const std::wstring& event, const wchar_t* failure);
    void EnsureAuditTransactionStarted();
    std::vector<CachedEvent> TakeCachedEvents(LONG dataSet);
    // Does the work; a failure is logged with this message. Answers whether there was none.
    template <class Work>
    bool ReportFailure(const wchar_t* message, Work work);

    ICommonServices& commonServices_;
    IDTMNotification& notification_;
    std::atomic<bool> started_ = false;

    // Guards the two below; innermost, since edits log events while they hold the parameters' lock. The frame
    // is never called inside it.
    CRITICAL_SECTION lock_;
    bool inTransaction_ = false;
    std::vector<CachedEvent> cachedEvents_;
};
