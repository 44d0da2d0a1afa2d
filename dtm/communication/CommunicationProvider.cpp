#include "dtm/communication/CommunicationProvider.h"

#include "dtm/object/DTMStateMachine.h"
#include "dtm/runtime/AutoLock.h"
#include "dtm/runtime/CatchLadder.h"
#include "dtm/runtime/CommunicationErrorXML.h"
#include "dtm/runtime/Conversions.h"
#include "dtm/runtime/FdtEnumerations.h"
#include "dtm/runtime/PumpingWait.h"
#include "dtm/runtime/StringUtilities.h"
#include "dtm/runtime/XMLLoader.h"
#include "dtm/runtime/XMLUtilities.h"
#include "platform/system/Clock.h"

namespace {

constexpr ErrorCode alreadyConnected{2402};  // has no text

constexpr CNamespaceManager parentVersionNamespaces(L"xmlns:dtmInfo='x-schema:DTMInformationSchema.xml'");

// Parts that are not there count as 0, and so does a version that cannot be read: that is no reason to refuse
// a connection.
SchemaVersion ReadParentVersion(const _bstr_t& document) {
    SchemaVersion version;
    LogFailures({}, [&] {
        const IXMLDOMDocument2Ptr dom =
            GetXMLLoader().LoadFromString(document, false, parentVersionNamespaces);
        const auto part = [&](const wchar_t* name) {
            const std::wstring text =
                CXMLUtilities::GetAttributeValue(dom, L"//dtmInfo:FDTVersion", name, false);
            return text.empty() ? 0 : static_cast<LONG>(CConversions::to_unsigned_long(text));
        };
        version.Set(part(L"major"), part(L"minor"), part(L"release"), part(L"build"));
    });
    return version;
}

// Empty when the answer brings no connection.
_bstr_t GetCommunicationReference(const _bstr_t& response) {
    std::wstring reference;
    LogFailures({}, [&] {
        const auto document = GetXMLLoader().LoadFromString(response, false, GetNullNamespaceManager());
        reference = CXMLUtilities::GetNodeValue(document, L"//@communicationReference", false);
        if (reference.empty()) {
            reference = CXMLUtilities::GetNodeValue(document, L"//@fftypes:communicationReference", false);
        }
    });
    return reference == L"00000000-0000-0000-0000-000000000000" ? _bstr_t() : _bstr_t(reference);
}

_bstr_t BuildAbort(std::wstring_view reference) {
    return L"<?xml version='1.0' ?><FDT>\t<Abort communicationReference='" + EscapeXmlAttribute(reference) +
           L"' /></FDT>";
}

void CheckParentAnswer(HRESULT result, VARIANT_BOOL accepted) {
    if (FAILED(result)) {
        throw CBaseException(FormatSourceLocation(), ErrorCode::ComException, std::to_wstring(result));
    }
    if (!IsVariantBoolTrue(accepted)) throw CBaseException(FormatSourceLocation(), ErrorCode::RequestDenied);
}

}  // namespace

// --- Start and end ---

void CCommunicationProvider::Initialize(IDTMStatus* status, IFdtInterfaceAccess* access) {
    ConvertFailures([&] {
        if (!status) {
            throw CBaseException(FormatSourceLocation(), ErrorCode::InvalidArgument, L"poDTMStatus == NULL");
        }
        if (!access) access = dynamic_cast<IFdtInterfaceAccess*>(status);
        if (!access) throw CBaseException(FormatSourceLocation(), ErrorCode::InvalidArgument);
        thread_.Start();
        queue_.SetActive(true);
        const CAutoLock lock(lock_);
        status_ = status;
        access_ = access;
        overdueConnects_ = 0;
        initialized_ = true;
    });
}

void CCommunicationProvider::AwaitLateConnections(DWORD milliseconds) {
    PumpUntil(
        [&] {
            const CAutoLock lock(lock_);
            return overdueConnects_ == 0 || GetTickCount() - lastGivenUp_ >= milliseconds;
        },
        milliseconds);
}

void CCommunicationProvider::Stop() {
    {
        const CAutoLock lock(lock_);
        if (!initialized_) return;
        initialized_ = false;  // what arrives from now on is dropped
    }
    AbortConnection();
    queue_.SetActive(false);
    ClearPendingRequests();
    ReleaseParentInterface();
    const CAutoLock lock(lock_);
    status_ = nullptr;
    access_ = nullptr;
}

void CCommunicationProvider::AbortConnection() {
    const std::wstring context = GetLogContext();
    LogFailures(context, [&] { AbortLateConnections(); });
    LogFailures(context, [&] {
        IFdtCommunicationPtr parent;
        _bstr_t abort;
        {
            const CAutoLock lock(lock_);
            if (!reference_) return;
            abort = BuildAbort(reference_.view());
            AbortAllRequests();
            parent = access_->GetCommunication();
        }
        if (parent) parent->Abort(abort.GetBSTR());
    });
    LogFailures(context, [&] {
        const CAutoLock lock(lock_);
        if (connectionState_ != ConnectionState::Closed) ResetConnection();
    });
}

// With no lock held, since the parent is called.
void CCommunicationProvider::AbortLateConnections() {
    std::set<std::wstring> late;
    IFdtCommunicationPtr parent;
    {
        const CAutoLock lock(lock_);
        lateConnections_.erase(reference_.str());  // the parent has used it again
        if (lateConnections_.empty() || !access_) return;
        std::swap(late, lateConnections_);
        parent = access_->GetCommunication();
    }
    if (!parent) return;
    for (const std::wstring& reference : late) parent->Abort(BuildAbort(reference).GetBSTR());
}

void CCommunicationProvider::CacheParentInterface() {
    IFdtCommunicationPtr parent;  // then the one before, released when the lock is free
    const CAutoLock lock(lock_);
    if (access_) parent = access_->GetCommunication();
    std::swap(parent, cachedParent_);
}

void CCommunicationProvider::ReleaseParentInterface() {
    IFdtCommunicationPtr released;  // when the lock is free
    const CAutoLock lock(lock_);
    std::swap(released, cachedParent_);
}

// --- Requests ---

IFdtCommunicationPtr CCommunicationProvider::CheckRequest(DtmOperation operation, Reference reference) {
    if (!initialized_) throw CBaseException(FormatSourceLocation(), ErrorCode::NotInitialized);
    status_->VerifyCondition(operation);
    if (reference == Reference::Absent && reference_.length() > 0) {
        throw CBaseException(FormatSourceLocation(), alreadyConnected);
    }
    if (reference == Reference::Present && !reference_) {
        throw CBaseException(FormatSourceLocation(), ErrorCode::InvalidCommunicationReference);
    }
    IFdtCommunicationPtr parent = access_->GetCommunication();
    if (!parent) throw CBaseException(FormatSourceLocation(), ErrorCode::InvalidCommunicationPointer);
    return parent;
}

void CCommunicationProvider::ConnectRequest(const _bstr_t& invokeId, const _bstr_t& protocolId,
                                            const _bstr_t& request) {
    ConvertFailures([&] {
        Send({.kind = PendingKind::Connect, .invokeId = invokeId},
             DtmOperation::FdtCommunicationConnectRequest,
             [&](IFdtCommunication& parent, VARIANT_BOOL* accepted) {
                 const IFdtCommunicationEventsPtr events = thread_.GetEventsSink();
                 if (!events) {
                     throw CBaseException(FormatSourceLocation(), ErrorCode::InvalidCommunicationPointer);
                 }
                 return parent.ConnectRequest(events, invokeId.GetBSTR(), protocolId.GetBSTR(),
                                              request.GetBSTR(), accepted);
             });
    });
}

void CCommunicationProvider::DisconnectRequest(const _bstr_t& invokeId, const _bstr_t& request) {
    ConvertFailures([&] {
        Send({.kind = PendingKind::Disconnect, .invokeId = invokeId},
             DtmOperation::FdtCommunicationDisconnectRequest,
             [&](IFdtCommunication& parent, VARIANT_BOOL* accepted) {
                 return parent.DisconnectRequest(invokeId.GetBSTR(), request.GetBSTR(), accepted);
             });
    });
}

void CCommunicationProvider::TransactionRequest(const _bstr_t& invokeId, const _bstr_t& request, bool keep) {
    ConvertFailures([&] {
        Send({.kind = PendingKind::Transaction, .invokeId = invokeId, .keep = keep},
             DtmOperation::FdtCommunicationTransactionRequest,
             [&](IFdtCommunication& parent, VARIANT_BOOL* accepted) {
                 return parent.TransactionRequest(invokeId.GetBSTR(), request.GetBSTR(), accepted);
             });
    });
}

void CCommunicationProvider::Send(const PendingRequest& request, DtmOperation operation,
                                  const ParentCall& call) {
    if (!request.invokeId) throw CBaseException(FormatSourceLocation(), ErrorCode::InvalidArgument);
    const bool connects = request.kind == PendingKind::Connect;
    const bool disconnects = request.kind == PendingKind::Disconnect;
    AbortLateConnections();
    IFdtCommunicationPtr parent;
    {
        const CAutoLock lock(lock_);
        parent = CheckRequest(operation, connects ? Reference::Absent : Reference::Present);
        // The answer may come before the call returns, so all stands ready for it.
        if (connects) {
            status_->SetState(DtmState::GoingOnline);
            connectionState_ = ConnectionState::Connecting;
        } else if (disconnects) {
            status_->SetState(DtmState::GoingOffline);
            connectionState_ = ConnectionState::Disconnecting;
        }
        requests_[CStringUtilities::ToLower(request.invokeId.view())] = request;
    }
    try {
        VARIANT_BOOL accepted = VARIANT_FALSE;
        const HRESULT result = call(*parent, &accepted);
        CheckParentAnswer(result, accepted);
    } catch (...) {
        LogFailures(GetLogContext(), [&] {
            const CAutoLock lock(lock_);
            if (!initialized_) return;  // Stop has tidied up
            RemoveRequest(request.invokeId);
            queue_.DiscardQueuedResponse(request.invokeId);
            if (connects) SetDisconnected({});
            if (disconnects && connectionState_ == ConnectionState::Disconnecting) SetOnline();
        });
        throw;
    }
}

void CCommunicationProvider::Abort(const _bstr_t& abort) {
    ConvertFailures([&] {
        IFdtCommunicationPtr parent;
        {
            const CAutoLock lock(lock_);
            parent = CheckRequest(DtmOperation::FdtCommunicationAbort, Reference::Any);
            AbortAllRequests();
        }
        parent->Abort(abort.GetBSTR());
        const CAutoLock lock(lock_);
        ResetConnection();
    });
}

_bstr_t CCommunicationProvider::GetSupportedProtocols() {
    return ConvertFailures([&] {
        IFdtCommunicationPtr parent;
        {
            const CAutoLock lock(lock_);
            parent = CheckRequest(DtmOperation::FdtCommunicationGetSupportedProtocols, Reference::Any);
        }
        _bstr_t protocols;
        CheckParentAnswer(parent->GetSupportedProtocols(protocols.GetAddress()), VARIANT_TRUE);
        return protocols;
    });
}

void CCommunicationProvider::CallSequence(const _bstr_t& sequence, DtmOperation operation,
                                          HRESULT (IFdtCommunication::*method)(BSTR, VARIANT_BOOL*)) {
    IFdtCommunicationPtr parent;
    {
        const CAutoLock lock(lock_);
        parent = CheckRequest(operation, Reference::Present);
    }
    VARIANT_BOOL accepted = VARIANT_FALSE;
    const HRESULT result = ((*parent).*method)(sequence.GetBSTR(), &accepted);
    CheckParentAnswer(result, accepted);
}

void CCommunicationProvider::SequenceBegin(const _bstr_t& sequence) {
    ConvertFailures([&] {
        CallSequence(sequence, DtmOperation::FdtCommunicationSequenceBegin,
                     &IFdtCommunication::SequenceBegin);
    });
}

void CCommunicationProvider::SequenceStart(const _bstr_t& sequence) {
    ConvertFailures([&] {
        CallSequence(sequence, DtmOperation::FdtCommunicationSequenceStart,
                     &IFdtCommunication::SequenceStart);
    });
}

void CCommunicationProvider::SequenceEnd(const _bstr_t& sequence) {
    ConvertFailures([&] {
        CallSequence(sequence, DtmOperation::FdtCommunicationSequenceEnd, &IFdtCommunication::SequenceEnd);
    });
}

// --- Answers ---

WaitResult CCommunicationProvider::WaitForResponse(const _bstr_t& invokeId, PendingRequest& record,
                                                   DWORD milliseconds) {
    record = {.invokeId = invokeId};
    {
        const CAutoLock lock(lock_);
        // Once the communication has stopped, nobody would answer any more.
        if (invokeId.length() > 0 && !requests_.contains(CStringUtilities::ToLower(invokeId.view())))
            return queue_.TakeQueuedResponse(record) ? WaitResult::Answered : WaitResult::Stopped;
        if (const auto known = queue_.BeginWait(record)) return *known;
    }
    const WaitResult result = queue_.FinishWait(milliseconds);
    if (result != WaitResult::Timeout || !invokeId) return result;

    const CAutoLock lock(lock_);
    const auto found = requests_.find(CStringUtilities::ToLower(invokeId.view()));
    if (found != requests_.end()) {
        if (found->second.kind == PendingKind::Connect) {
            ++overdueConnects_;
            lastGivenUp_ = GetTickCount();
        }
        if (!found->second.keep) RemoveRequest(invokeId);
        return WaitResult::Timeout;
    }
    // The answer came at the last moment.
    return queue_.TakeQueuedResponse(record) ? WaitResult::Answered : WaitResult::Timeout;
}

template <class Work>
void CCommunicationProvider::HandleAnswer(const Work& work, const std::source_location& place) {
    try {
        work();
    } catch (...) {
        LogCaughtException(GetLogContext(), place);  // whoever waits for the answer gives up in time
    }
}

void CCommunicationProvider::OnAbort(const _bstr_t& communicationReference) {
    HandleAnswer([&] {
        const CAutoLock lock(lock_);
        // Both are empty when the parent gives up a connection that it is still making.
        if (!initialized_ || communicationReference != reference_) return;
        SetDisconnected(
            CreateCommunicationErrorXML(CommunicationError::Abort, status_->GetTag(), {}, {}, {}));
        AbortAllRequests();
    });
}

void CCommunicationProvider::OnConnectResponse(const _bstr_t& invokeId, const _bstr_t& response) {
    HandleAnswer([&] { HandleConnectResponse(invokeId, {}, response); });
}

void CCommunicationProvider::OnConnectResponse2(const _bstr_t& invokeId, const _bstr_t& parentVersion,
                                                const _bstr_t& response) {
    HandleAnswer([&] { HandleConnectResponse(invokeId, ReadParentVersion(parentVersion), response); });
}

void CCommunicationProvider::HandleConnectResponse(const _bstr_t& invokeId,
                                                   const SchemaVersion& parentVersion,
                                                   const _bstr_t& response) {
    const _bstr_t reference = GetCommunicationReference(response);
    const CAutoLock lock(lock_);
    if (!initialized_) return;
    parentVersion_ = parentVersion;
    if (!requests_.contains(CStringUtilities::ToLower(invokeId.view()))) {
        if (reference.length() > 0 && reference != reference_) lateConnections_.insert(reference.str());
        if (overdueConnects_ > 0) --overdueConnects_;
    }
    Answer(PendingKind::Connect, invokeId, response, [&] {
        if (!reference) return SetDisconnected(response.str());
        reference_ = reference;
        SetOnline();
    });
}

void CCommunicationProvider::OnDisconnectResponse(const _bstr_t& invokeId, const _bstr_t& response) {
    HandleAnswer([&] {
        bool hasError = true;  // also in an answer that cannot be read
        LogFailures({}, [&] { hasError = HasCommunicationError(response); });
        const CAutoLock lock(lock_);
        Answer(PendingKind::Disconnect, invokeId, response, [&] {
            if (!hasError) return ResetConnection();
            if (connectionState_ == ConnectionState::Disconnecting) SetOnline();
        });
    });
}

void CCommunicationProvider::OnTransactionResponse(const _bstr_t& invokeId, const _bstr_t& response) {
    HandleAnswer([&] {
        const CAutoLock lock(lock_);
        Answer(PendingKind::Transaction, invokeId, response, [] {});
    });
}

void CCommunicationProvider::Answer(PendingKind kind, const _bstr_t& invokeId, const _bstr_t& response,
                                    const std::function<void()>& changeStates) {
    if (!initialized_) return;
    const auto found = requests_.find(CStringUtilities::ToLower(invokeId.view()));
    if (found == requests_.end()) return;  // nobody waits for it any more
    PendingRequest request = found->second;
    if (!request.keep) requests_.erase(found);
    try {
        request.kind == kind ? changeStates() : GiveUp(request.kind);
    } catch (...) {
        // The DTM does not take the new state: there is no connection, whatever the parent says.
        reference_ = {};
        connectionState_ = ConnectionState::Failed;
        request.MarkFailed();
        queue_.Signal(request);
        throw;
    }
    request.SetResponse(response);
    queue_.Signal(request);
}

// --- The requests that await an answer, and the states ---

void CCommunicationProvider::RemoveRequest(const _bstr_t& invokeId) {
    const auto removed = requests_.extract(CStringUtilities::ToLower(invokeId.view()));
    LogFailures(GetLogContext(), [&] {
        if (removed && status_) GiveUp(removed.mapped().kind);
    });
}

void CCommunicationProvider::GiveUp(PendingKind kind) {
    const DtmState state = status_->GetState();
    if (kind == PendingKind::Connect && state == DtmState::GoingOnline) ResetConnection();
    if (kind == PendingKind::Disconnect && state == DtmState::GoingOffline) SetOnline();
}

void CCommunicationProvider::AbortAllRequests() {
    for (auto& [key, request] : requests_) {
        request.MarkFailed();
        queue_.Signal(request);
    }
    requests_.clear();
}

void CCommunicationProvider::ClearPendingRequests() {
    const CAutoLock lock(lock_);
    requests_.clear();
    queue_.ClearResponses();
}

void CCommunicationProvider::SetOnline() {
    status_->SetState(DtmState::Online);
    connectionState_ = ConnectionState::Connected;
}

void CCommunicationProvider::ResetConnection() {
    EndConnection(ConnectionState::Closed, {});
}

void CCommunicationProvider::SetDisconnected(const std::wstring& info) {
    EndConnection(ConnectionState::Failed, !info.empty()
                                               ? info
                                               : CreateCommunicationErrorXML(CommunicationError::NoConnection,
                                                                             status_->GetTag(), {}, {}, {}));
}

void CCommunicationProvider::EndConnection(ConnectionState state, const std::wstring& info) {
    reference_ = {};
    connectionState_ = state;
    // A DTM that has given its communication back already stays as it is.
    if (status_ && CDTMStateMachine::IsCommunicatingState(status_->GetState())) {
        status_->SetState(DtmState::CommunicationSet, StateChange::Checked, info);
    }
}

// --- Questions ---

bool CCommunicationProvider::IsConnected() {
    const CAutoLock lock(lock_);
    return initialized_ && status_->GetState() == DtmState::Online;
}

ConnectionState CCommunicationProvider::GetConnectionState() {
    const CAutoLock lock(lock_);
    return connectionState_;
}

_bstr_t CCommunicationProvider::GetCurrentCommunicationReference() {
    const CAutoLock lock(lock_);
    return reference_;
}

SchemaVersion CCommunicationProvider::GetParentVersion() {
    const CAutoLock lock(lock_);
    return parentVersion_;
}

std::wstring CCommunicationProvider::GetLogContext() {
    const CAutoLock lock(lock_);
    return status_ ? status_->GetTag() : std::wstring();
}
