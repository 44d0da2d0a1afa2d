// What the user interfaces ask the DTM for besides parameters, the language, and the cancel of a transfer.

#include "DeviceModel/IDownloadService.h"
#include "DeviceModel/IOnlineConsistencyService.h"
#include "DeviceModel/IUploadService.h"
#include "dtm/core/DTMCoreImpl.h"
#include "dtm/object/UserDialog.h"
#include "dtm/runtime/CatchLadder.h"
#include "dtm/runtime/Conversions.h"
#include "dtm/runtime/FdtEnumerations.h"
#include "dtm/runtime/LanguageSupport.h"
#include "dtm/runtime/Paths.h"
#include "dtm/runtime/XMLLoader.h"
#include "dtm/runtime/XMLUtilities.h"

// --- Items ---

void CDTMCoreImpl::Callback_GetItem(const std::wstring& key, _variant_t& value) {
    if (key == L"CyclicTimeInterval") {
        value = settings_.cyclicTimeInterval;
        return;
    }
    static constexpr struct {
        const wchar_t* key;
        std::wstring (*get)(CDTMCoreImpl& dtm);
    } texts[] = {
        {L"CompanyLogoPath", [](CDTMCoreImpl& dtm) { return dtm.branding_.GetCompanyLogoPath(); }},
        {L"DeviceImagePathOnline",
         [](CDTMCoreImpl& dtm) { return dtm.deviceModel_->GetDeviceImagePathOnline(); }},
        {L"DeviceImagePathOffline",
         [](CDTMCoreImpl& dtm) { return dtm.deviceModel_->GetDeviceImagePathOffline(); }},
        {L"ABOUT_VIEW_URL", [](CDTMCoreImpl& dtm) { return dtm.branding_.GetAboutFilePath(); }},
        {L"DeviceName", [](CDTMCoreImpl& dtm) { return dtm.gsd_.GetValue(L"Model_Name"); }},
        {L"DeviceCategory", [](CDTMCoreImpl&) { return TranslateText(L"ID_CATEGORY_OF_DEVICE"); }},
        {L"Manufacturer", [](CDTMCoreImpl& dtm) { return dtm.GetDeviceType()->GetVerInfo_Vendor(); }},
        {L"DTMVersion", [](CDTMCoreImpl& dtm) { return dtm.GetBrandedVersion(); }},
        {L"IsIdentityCheckNeeded",
         [](CDTMCoreImpl& dtm) { return CConversions::to_string(dtm.IsIdentityCheckNeeded()); }},
        {L"IsConsistencyUploadNeeded",
         [](CDTMCoreImpl& dtm) {
             IOnlineConsistencyService* service = dtm.deviceModel_->GetOnlineConsistencyService();
             return service ? CConversions::to_string(!service->IsConsistent()) : L"";
         }},
        // What a user interface cannot know of the time before it was opened.
        {L"HasUnappliedEdits",
         [](CDTMCoreImpl& dtm) { return CConversions::to_string(dtm.HasUnappliedEdits()); }},
        {L"IsUploading",
         [](CDTMCoreImpl& dtm) { return CConversions::to_string(dtm.HasTransfer(CommandKind::Upload)); }},
        {L"IsDownloading",
         [](CDTMCoreImpl& dtm) { return CConversions::to_string(dtm.HasTransfer(CommandKind::Download)); }},
    };
    for (const auto& text : texts) {
        if (key == text.key) value = _bstr_t(text.get(*this));
    }
}

std::wstring CDTMCoreImpl::GetBrandedVersion() {
    const IXMLDOMDocument2Ptr information =
        GetXMLLoader().LoadFromString(branding_.GetDTMInformation(), false, GetFdtCommonNamespaceManager());
    return CXMLUtilities::GetAttributeValue(information, L"/FDT/DtmInfo/fdt:VersionInformation", L"version",
                                            true);
}

bool CDTMCoreImpl::Callback_SetItem(const std::wstring& key, const _variant_t& value) {
    const auto readNumber = [&] { return CConversions::to_unsigned_long(_bstr_t(value).view()); };
    if (key == L"MaxNumberOfWorkerQueueItems") {
        queueLimit_ = readNumber();
    } else if (key == L"PrintRequest") {
        RequestPrint(std::to_wstring(readNumber()));
    } else {
        throw CBaseException(FormatSourceLocation(), ErrorCode::ItemNotFound, key);
    }
    return true;
}

// --- Language ---

void CDTMCoreImpl::Callback_SetLanguage(const std::wstring& languageId) {
    const auto load = [this](const std::wstring& language) {
        GetLanguageSupport().SetLanguageFromFile(CombinePath(GetDtmDirectory(), L"NLS\\Language.xml"),
                                                 language, true);
        GetUIManager()->NotifyAll(UI_NOTIFY_DTMINFO, L"<DTMInfo languageChanged='1'/>");
    };
    try {
        load(languageId);
    } catch (...) {
        const CBaseException failure = GetCaughtException();
        if (failure.GetErrorCode() == ErrorCode::LanguageNotSupported) {
            constexpr wchar_t english[] = L"1033";
            load(english);
            SetLanguage(english);
            SignalFunctionChanged();
        }
        throw failure;
    }
}

// --- Messages of a user interface ---

HRESULT CDTMCoreImpl::ShowUserMessage(LONG messageType, BSTR title, BSTR text) {
    return Answer([&] { CUserDialog(this).ShowDialog(messageType, ToText(title), ToText(text)); });
}

HRESULT CDTMCoreImpl::AskUserQuestion(LONG messageType, BSTR title, BSTR text, LONG buttons,
                                      LONG defaultButton, LONG* answer) {
    if (!answer) return E_POINTER;
    *answer = MessageAnswer::None;
    return Answer([&] {
        *answer =
            CUserDialog(this).ShowDialog(messageType, ToText(title), ToText(text), buttons, defaultButton);
    });
}

// --- Transfers ---

HRESULT CDTMCoreImpl::CancelUpload(BSTR invokeId, VARIANT_BOOL* result) {
    return AnswerFlag(result, [&] {
        const std::wstring id = ToText(invokeId);
        const auto cancel = [&](std::optional<Transfer>& transfer) {
            const std::lock_guard guard(lock_);
            const bool isMeant = transfer && transfer->invokeId == id;
            if (isMeant) transfer->isCanceled = true;
            return isMeant;
        };
        // One that runs tells its end when it has stopped; one that waits ends here.
        if (cancel(upload_)) deviceModel_->GetUploadService()->Cancel(id);
        if (cancel(download_)) deviceModel_->GetDownloadService()->Cancel(id);
        worker_.RemoveIf(
            [&](const CommandRequest& request) { return request.IsTransfer() && request.invokeId == id; });
        return true;
    });
}
