#include "DeviceModel/OnlineConsistencyService.h"

#include "DeviceModel/CommunicationOptimizer.h"
#include "DeviceModel/ICommunication.h"
#include "DeviceModel/IVirtualMemory.h"
#include "DeviceModel/PrimitiveParameter.h"
#include "dtm/object/UIManager.h"
#include "dtm/runtime/CatchLadder.h"
#include "dtm/runtime/IDTMNotification.h"
#include "dtm/runtime/LanguageSupport.h"
#include "interfaces/UINotifications.h"

bool COnlineConsistencyService::CreateConsistentOnlineDataSet(bool silent) {
    const bool success = LogFailures({}, [&] {
        ThrowIfCanceled();
        if (!silent) SignalStart();
        ReadParameters(ChooseParameters(), silent);
        memory_.RunAllUpdaters();
        memory_.GetBufferAdministration()->CommitWorkingCopy();
    });
    if (!success) {
        if (ICommunicationOptimizer* optimizer = communication_.GetCommunicationOptimizer()) {
            optimizer->Clear();
        }
    }
    consistent_ = success;
    wasCanceled_ = !success && canceled_;
    if (!silent) SignalEnd(success);
    canceled_ = false;
    return success;
}

void COnlineConsistencyService::ThrowIfCanceled() {
    if (!canceled_) return;
    throw CBaseException(FormatSourceLocation(), L"Online Consistency Aborted", L"");
}

void COnlineConsistencyService::SignalStart() {
    notification_.SignalProgress(L"", 0, true);
    uiManager_.NotifyAll(UI_NOTIFY_CONSISTENCY_START, L"");
    NotifyPercentage(0);
}

void COnlineConsistencyService::SignalEnd(bool success) {
    NotifyPercentage(100);
    notification_.SignalProgress(L"", 100, true);
    uiManager_.NotifyAll(UI_NOTIFY_CONSISTENCY_RESULT, success        ? L"success"
                                                       : wasCanceled_ ? L"canceled"
                                                                      : L"error");
    notification_.SignalProgress(L"", 100, false);
}

void COnlineConsistencyService::NotifyPercentage(int percentage) {
    uiManager_.NotifyAll(UI_NOTIFY_CONSISTENCY_PROGRESS, std::to_wstring(percentage));
}

// Of the parameters that one command brings only the first; what would not be read may not mark the others.
std::vector<LONG> COnlineConsistencyService::ChooseParameters() {
    std::vector<LONG> ids =
        readMode_ == 0 ? memory_.GetParametersWithUpdaters() : memory_.GetReadableParameters();
    if (ICommunicationOptimizer* optimizer = communication_.GetCommunicationOptimizer()) {
        std::erase_if(ids, [&](LONG id) {
            return !memory_.GetPrimitiveParameter(id)->CanBeRead() ||
                   !optimizer->MarkReadCommandParameters(id);
        });
    }
    return ids;
}

void COnlineConsistencyService::ReadParameters(const std::vector<LONG>& ids, bool silent) {
    const std::wstring title = TranslateText(L"ONLINE_CONSISTENCY_LOADING");
    std::size_t count = 0;
    for (const LONG id : ids) {
        ThrowIfCanceled();
        communication_.ReadParameter(id);
        if (silent) continue;
        const int percentage = static_cast<int>(++count * 100 / ids.size());
        notification_.SignalProgress(title, static_cast<SHORT>(percentage), true);
        NotifyPercentage(percentage);
    }
}
