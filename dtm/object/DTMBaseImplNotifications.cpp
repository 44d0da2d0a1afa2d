// What the DTM object tells the frame. The frame may release the DTM from inside any of these calls, so
// nothing of the object is touched after a call, unless the owner is held.

#include "dtm/object/DTMBaseImpl.h"
#include "dtm/runtime/CatchLadder.h"
#include "dtm/runtime/FdtEnumerations.h"
#include "dtm/runtime/Logger.h"
#include "dtm/runtime/XMLLoader.h"

namespace {

constexpr wchar_t emptyTopologyScan[] =
    L"<?xml version='1.0'?>\t\t\t\t\t\t\t\t<TopologyScan xmlns='x-schema:DTMTopologyScanSchema.xml' "
    L"xmlns:dtmInfo='x-schema:DTMInformationSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml' >"
    L"\t\t\t\t\t\t\t\t</TopologyScan>";

void LogFailedCall(const std::wstring& tag, const wchar_t* message, HRESULT result,
                   const std::source_location& place) {
    GetLogger().Log(LogLevel::Error, tag, FormatSourceLocation(place), message, std::to_wstring(result));
}

bool IsTopologyScan(const std::wstring& response) {
    try {
        const IXMLDOMDocument2Ptr document =
            GetXMLLoader().LoadFromString(response, false, GetNullNamespaceManager());
        GetXMLLoader().CheckNamespace(document, L"x-schema:DTMTopologyScanSchema.xml");
        return true;
    } catch (...) {
        return false;  // another kind of response, which is no failure
    }
}

}  // namespace

void CDTMBaseImpl::TellEvents(const wchar_t* failure,
                              const std::function<HRESULT(IDtmEvents&, BSTR systemTag)>& call,
                              const std::source_location& place) {
    const std::wstring tag = GetTag();
    const _bstr_t systemTag(GetSystemTag());
    LogFailures(
        tag,
        [&] {
            const IDtmEventsPtr frame = GetDtmEvents();
            if (!frame) return;
            const HRESULT result = call(*frame, systemTag.GetBSTR());
            if (FAILED(result)) LogFailedCall(tag, failure, result, place);
        },
        place);
}

void CDTMBaseImpl::SignalParameterChanged() {
    TellEvents(L"OnParameterChanged failed!", [](IDtmEvents& frame, BSTR systemTag) {
        return frame.OnParameterChanged(systemTag, _bstr_t().GetBSTR());
    });
}

void CDTMBaseImpl::SignalFunctionChanged() {
    TellEvents(L"OnFunctionChanged failed!",
               [](IDtmEvents& frame, BSTR systemTag) { return frame.OnFunctionChanged(systemTag); });
}

void CDTMBaseImpl::SignalFunctionFinished(const std::wstring& invokeId, bool success) {
    TellEvents(L"OnInvokedFunctionFinished failed!", [&](IDtmEvents& frame, BSTR) {
        return frame.OnInvokedFunctionFinished(_bstr_t(invokeId).GetBSTR(), ToVariantBool(success));
    });
}

void CDTMBaseImpl::SingalApplicationClosed(const std::wstring& invokeId) {
    TellEvents(L"OnApplicationClosed failed!", [&](IDtmEvents& frame, BSTR) {
        return frame.OnApplicationClosed(_bstr_t(invokeId).GetBSTR());
    });
}

void CDTMBaseImpl::SignalPreparedToRelease() {
    TellEvents(L"OnPreparedToRelease failed!",
               [](IDtmEvents& frame, BSTR systemTag) { return frame.OnPreparedToRelease(systemTag); });
}

void CDTMBaseImpl::SignalError(const std::wstring& message) {
    TellEvents(L"OnErrorMessage failed!", [&](IDtmEvents& frame, BSTR systemTag) {
        return frame.OnErrorMessage(systemTag, _bstr_t(message).GetBSTR());
    });
}

void CDTMBaseImpl::SignalOnlineStateChanged(bool online) {
    TellEvents(L"OnOnlineStateChanged failed!", [&](IDtmEvents& frame, BSTR systemTag) {
        return frame.OnOnlineStateChanged(systemTag, ToVariantBool(online));
    });
}

void CDTMBaseImpl::SignalPreparedToReleaseCommunication() {
    TellEvents(L"OnPreparedToReleaseCommunication failed!", [](IDtmEvents& frame, BSTR systemTag) {
        return frame.OnPreparedToReleaseCommunication(systemTag);
    });
}

void CDTMBaseImpl::SignalProgress(const std::wstring& title, SHORT percentage, bool show) {
    TellEvents(L"OnProgress failed!", [&](IDtmEvents& frame, BSTR systemTag) {
        return frame.OnProgress(systemTag, _bstr_t(title).GetBSTR(), percentage, ToVariantBool(show));
    });
}

void CDTMBaseImpl::SignalPrint(LONG functionId, bool checkPrintable) {
    TellEvents(L"OnPrint failed!", [&](IDtmEvents& frame, BSTR systemTag) {
        const _bstr_t call(functionManager_.GetPrintFunctionCall(functionId, checkPrintable, 0, 0));
        return frame.OnPrint(systemTag, call.GetBSTR());
    });
}

// After an upload or a download the data set equals the device's. The frame waits for the end of its request,
// so it hears of it whatever happens here.
bool CDTMBaseImpl::PublishLoadedData() {
    try {
        SetIsModifiedInDevice(false);
        SetDataSetState(DataSetState::AllDataLoaded);
        return persistenceManager_.Publish();
    } catch (...) {
        const CBaseException failure = GetCaughtException();
        LogFailure(failure);
        SignalError(failure.GetErrorText());
        return false;
    }
}

void CDTMBaseImpl::SignalUploadFinished(const std::wstring& invokeId, bool success) {
    const IUnknownPtr owner = GetOwner();
    if (success) success = PublishLoadedData();
    TellEvents(L"OnUploadFinished failed!", [&](IDtmEvents& frame, BSTR) {
        return frame.OnUploadFinished(_bstr_t(invokeId).GetBSTR(), ToVariantBool(success));
    });
}

void CDTMBaseImpl::SignalDownloadFinished(const std::wstring& invokeId, bool success) {
    const IUnknownPtr owner = GetOwner();
    if (success) PublishLoadedData();  // the device has its data, whatever this comes to
    TellEvents(L"OnDownloadFinished failed!", [&](IDtmEvents& frame, BSTR) {
        return frame.OnDownloadFinished(_bstr_t(invokeId).GetBSTR(), ToVariantBool(success));
    });
}

void CDTMBaseImpl::SignalScanResponse(const std::wstring& invokeId, const std::wstring& response) {
    if (IsTopologyScan(response)) {
        TellEvents(L"OnScanResponse failed!", [&](IDtmEvents& frame, BSTR) {
            return frame.OnScanResponse(_bstr_t(invokeId).GetBSTR(), _bstr_t(response).GetBSTR());
        });
        return;
    }
    const std::wstring tag = GetTag();
    bool answered = false;
    LogFailures(tag, [&] {
        const IDtmScanEventsPtr frame = GetScanEvents();
        if (!frame) return;
        answered = true;
        const HRESULT result =
            frame->OnDtmScanResponse(_bstr_t(invokeId).GetBSTR(), _bstr_t(response).GetBSTR());
        if (FAILED(result)) {
            LogFailedCall(tag, L"OnScanResponse failed!", result, std::source_location::current());
        }
    });
    if (answered || GetFdtVersion() != FdtVersion::Fdt_1_2) return;
    TellEvents(L"", [&](IDtmEvents& frame, BSTR) {
        frame.OnScanResponse(_bstr_t(invokeId).GetBSTR(), _bstr_t(emptyTopologyScan).GetBSTR());
        return S_OK;  // its answer does not matter
    });
}

bool CDTMBaseImpl::SignalSaveRequest() {
    const std::wstring tag = GetTag();
    bool accepted = false;
    LogFailures(tag, [&] {
        const IFdtContainerPtr frame = GetContainer();
        if (!frame) return;
        VARIANT_BOOL answer = VARIANT_FALSE;
        const HRESULT result = frame->SaveRequest(_bstr_t(GetSystemTag()).GetBSTR(), &answer);
        accepted = SUCCEEDED(result) && answer == VARIANT_TRUE;
        if (FAILED(result)) {
            LogFailedCall(tag, L"SaveRequest failed!", result, std::source_location::current());
        } else if (!accepted) {
            GetLogger().Log(LogLevel::Error, tag, FormatSourceLocation(), L"SaveRequest was not accepted!");
        }
    });
    return accepted;
}

bool CDTMBaseImpl::SignalAuditTrailTransaction(bool start) {
    const std::wstring tag = GetTag();
    bool accepted = false;
    LogFailures(tag, [&] {
        const IDtmAuditTrailEventsPtr frame = GetAuditTrailEvents();
        if (!frame) return;
        const _bstr_t systemTag(GetSystemTag());
        VARIANT_BOOL answer = VARIANT_FALSE;
        const HRESULT result = start ? frame->OnStartTransaction(systemTag.GetBSTR(), &answer)
                                     : frame->OnEndTransaction(systemTag.GetBSTR(), &answer);
        accepted = SUCCEEDED(result) && answer == VARIANT_TRUE;
        if (!accepted) {
            LogFailedCall(tag, start ? L"OnStartTransaction failed!" : L"OnEndTransaction failed!", result,
                          std::source_location::current());
        }
    });
    return accepted;
}

void CDTMBaseImpl::SignalAuditTrailEvent(const std::wstring& event) {
    LogFailures(GetTag(), [&] {
        GetXMLLoader().Validate(L"CDTMBaseImpl::SignalAuditTrailEvent", event, true);
        const IDtmAuditTrailEventsPtr frame = GetAuditTrailEvents();
        if (frame) frame->OnAuditTrailEvent(_bstr_t(GetSystemTag()).GetBSTR(), _bstr_t(event).GetBSTR());
    });
}

void CDTMBaseImpl::TellExplorer(const std::function<void(IFdtExplorer&)>& call, const std::wstring& payload) {
    const IUnknownPtr owner = GetOwner();
    LogFailures(GetTag(), [&] {
        const IFdtExplorerPtr frame = GetContainer();
        if (!frame) return;
        call(*frame);
        uiManager_.NotifyControl(L"Fentaro.ExplorerView", UI_NOTIFY_EXPLORER_VIEW, payload);
    });
}

void CDTMBaseImpl::SignalExplorerView1(const std::wstring& first, const std::wstring& second) {
    TellExplorer(
        [&](IFdtExplorer& frame) { frame.View1(_bstr_t(first).GetBSTR(), _bstr_t(second).GetBSTR()); },
        second);
}

void CDTMBaseImpl::SignalExplorerView4(const std::wstring& first, const std::wstring& second) {
    TellExplorer(
        [&](IFdtExplorer& frame) { frame.View4(_bstr_t(first).GetBSTR(), _bstr_t(second).GetBSTR()); },
        second);
}

void CDTMBaseImpl::SignalExplorerView3(const std::wstring& first, const std::wstring& second) {
    TellExplorer(
        [&](IFdtExplorer& frame) { frame.View3(_bstr_t(first).GetBSTR(), _bstr_t(second).GetBSTR()); },
        second);
}
