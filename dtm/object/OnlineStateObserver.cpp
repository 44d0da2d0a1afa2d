#include "dtm/object/OnlineStateObserver.h"

#include <functional>
#include <optional>

#include "dtm/object/DTMStateMachine.h"
#include "dtm/object/IContainerServices.h"
#include "dtm/object/IDTMStatus.h"
#include "dtm/object/StateTracker.h"
#include "dtm/object/UIManager.h"
#include "dtm/runtime/CatchLadder.h"
#include "dtm/runtime/FdtEnumerations.h"
#include "dtm/runtime/Logger.h"
#include "dtm/runtime/MessageDecoupler.h"
#include "dtm/runtime/XMLLoader.h"
#include "dtm/runtime/XMLUtilities.h"

namespace {

constexpr wchar_t transitionTemplate[] =
    L"<FDT xmlns='x-schema:DTMStateSchema.xml' "
    L"xmlns:fdt='x-schema:FDTDataTypesSchema.xml'><DtmStateTransition>"
    L"<PreviousState fdt:dtmStateMachine=''/><CurrentState "
    L"fdt:dtmStateMachine=''/></DtmStateTransition></FDT>";

// The names of the online states in the frame's documents.
std::wstring OnlineStateToText(DtmState state) {
    switch (state) {
        case DtmState::GoingOffline: return L"goingOffline";
        case DtmState::Online: return L"online";
        case DtmState::GoingOnline: return L"goingOnline";
        case DtmState::CommunicationSet: return L"communicationSet";
        default: return {};
    }
}

std::optional<bool> GetOnlineChange(DtmState oldState, DtmState newState) {
    if (oldState == DtmState::GoingOnline && newState == DtmState::Online) return true;
    const bool wasOnline = oldState == DtmState::GoingOffline || oldState == DtmState::Online;
    if (wasOnline && newState == DtmState::CommunicationSet) return false;
    return std::nullopt;
}

}  // namespace

void COnlineStateObserver::Subscribe(CStateTracker* tracker, IContainerServices* containerServices,
                                     IDTMStatus* status, CUIManager* userInterfaces,
                                     CMessageDecoupler* decoupler) {
    tracker_ = tracker;
    containerServices_ = containerServices;
    status_ = status;
    userInterfaces_ = userInterfaces;
    decoupler_ = decoupler;
    for (const DtmState state : {DtmState::Online, DtmState::CommunicationSet, DtmState::GoingOffline,
                                 DtmState::GoingOnline, DtmState::Configured}) {
        cookies_.push_back(tracker->SubscribeState(state, this));
    }
}

void COnlineStateObserver::Unsubscribe() {
    for (const ULONG cookie : cookies_) tracker_->Unsubscribe(cookie);
    cookies_.clear();
}

void COnlineStateObserver::OnStateChanged(DtmState oldState, DtmState newState, const std::wstring& info) {
    std::function<void()> tellFrame;
    if (oldState != DtmState::Configured && newState != DtmState::Configured) {
        const LONG version = status_->GetFdtVersion();
        if (version == FdtVersion::Fdt_1_2_1) {
            tellFrame = [this, document = MakeTransitionDocument(oldState, newState, info)] {
                TellTransition(document);
            };
        } else if (const std::optional<bool> online = GetOnlineChange(oldState, newState)) {
            tellFrame = [this, online = *online] { TellOnline(online); };
        }
    }
    if (tellFrame) decoupler_ ? void(decoupler_->PostMessage(tellFrame)) : tellFrame();

    const bool aborted = newState == DtmState::CommunicationSet && !info.empty();
    const std::wstring name = aborted ? L"Aborted" : CDTMStateMachine::GetStateName(newState);
    userInterfaces_->NotifyAll(UI_NOTIFY_DTMINFO, L"<DTMInfo state='" + name + L"' />");
}

void COnlineStateObserver::TellOnline(bool online) {
    const std::wstring tag = status_->GetTag();
    LogFailures(tag, [&] {
        const IDtmEventsPtr frame = containerServices_->GetContainer();
        const HRESULT result = frame ? frame->OnOnlineStateChanged(_bstr_t(status_->GetSystemTag()).GetBSTR(),
                                                                   ToVariantBool(online))
                                     : E_FAIL;
        if (FAILED(result)) {
            GetLogger().Log(LogLevel::Error, tag, FormatSourceLocation(), L"Failed!",
                            std::to_wstring(result));
        }
    });
}

void COnlineStateObserver::TellTransition(const std::wstring& document) {
    const std::wstring tag = status_->GetTag();
    LogFailures(tag, [&] {
        const IDtmEvents2Ptr frame = containerServices_->GetContainer();
        const HRESULT result = frame ? frame->OnStateChanged(_bstr_t(status_->GetSystemTag()).GetBSTR(),
                                                             _bstr_t(document).GetBSTR())
                                     : E_FAIL;
        if (FAILED(result)) {
            GetLogger().Log(LogLevel::Error, tag, FormatSourceLocation(), L"Failed!",
                            std::to_wstring(result));
        }
    });
}

std::wstring COnlineStateObserver::MakeTransitionDocument(DtmState oldState, DtmState newState,
                                                          const std::wstring& info) {
    const std::wstring tag = status_->GetTag();
    IXMLDOMNodePtr error;
    if (!info.empty()) {
        LogFailures(tag, [&] {
            error = GetXMLLoader()
                        .LoadFromString(info, false, GetFdtCommonNamespaceManager())
                        ->selectSingleNode(L"//fdt:CommunicationError");
        });
    }
    const IXMLDOMDocument2Ptr document =
        GetXMLLoader().LoadFromString(transitionTemplate, false, GetNullNamespaceManager());
    if (error) document->selectSingleNode(L"//DtmStateTransition")->appendChild(error->cloneNode(true));
    CXMLUtilities::SetNodeValueByXPath(document, L"//PreviousState/@fdt:dtmStateMachine",
                                       OnlineStateToText(oldState));
    CXMLUtilities::SetNodeValueByXPath(document, L"//CurrentState/@fdt:dtmStateMachine",
                                       OnlineStateToText(newState));
    const std::wstring text = document->Getxml().str();
    GetLogger().Log(LogLevel::LibraryTrace, tag, FormatSourceLocation(), text);
    return text;
}
