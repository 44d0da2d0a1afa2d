#include "dtm/Profibus/DPV1AccessSynchron.h"

#include "dtm/communication/ProtocolId.h"
#include "dtm/runtime/CatchLadder.h"
#include "dtm/runtime/CommunicationErrorXML.h"
#include "dtm/runtime/IdGenerator.h"
#include "dtm/runtime/StringUtilities.h"
#include "dtm/runtime/XMLLoader.h"
#include "dtm/runtime/XMLUtilities.h"

CCommunicationProvider& CDPV1AccessSynchron::GetProvider() const {
    if (!provider_) throw CBaseException(FormatSourceLocation(), ErrorCode::NotInitialized);
    return *provider_;
}

void CDPV1AccessSynchron::VerifyNotWaiting() const {
    if (waitingThread_ != GetCurrentThreadId()) return;
    throw CBaseException(FormatSourceLocation(), ErrorCode::NoResponse,
                         std::to_wstring(static_cast<int>(WaitResult::Busy)));
}

void CDPV1AccessSynchron::SetConnectionParameters(BYTE busAddress, BYTE api, const std::wstring& systemTag,
                                                  const SchemaVersion& schemaVersion) {
    busAddress_ = busAddress;
    api_ = api;
    systemTag_ = systemTag;
    schemaVersion_ = schemaVersion;
}

void CDPV1AccessSynchron::SetTimeouts(DWORD connect, DWORD transaction, DWORD disconnect) {
    connectTimeout_ = connect;
    transactionTimeout_ = transaction;
    disconnectTimeout_ = disconnect;
}

void CDPV1AccessSynchron::Connect(BYTE busAddress, BYTE api, const std::wstring& systemTag,
                                  const SchemaVersion& schemaVersion) {
    SetConnectionParameters(busAddress, api, systemTag, schemaVersion);
    ConvertFailures([&] { Reconnect(); });
}

void CDPV1AccessSynchron::Reconnect() {
    ConvertFailures([&] {
        VerifyNotWaiting();
        CCommunicationProvider& provider = GetProvider();
        provider.ClearPendingRequests();
        const bool mayFall = schemaVersion_.Compare({}) > 0;
        LimitSchemaVersion(mayFall ? DetermineSchemaVersion() : schemaVersion_);

        const _bstr_t invokeId = CIdGenerator::GetGuidId();
        provider.ConnectRequest(invokeId, ProtocolId::ProfibusDPV1,
                                builder_.BuildConnectRequest(busAddress_, api_, systemTag_));
        try {
            AwaitResponse(invokeId, connectTimeout_);
            if (!provider.GetCurrentCommunicationReference() ||
                provider.GetConnectionState() != ConnectionState::Connected) {
                throw CBaseException(FormatSourceLocation(), ErrorCode::NotConnected);
            }
            LimitSchemaVersion(provider.GetParentVersion());
        } catch (...) {
            // A failure may come with a connection, which the next connect would stumble over.
            if (provider.GetCurrentCommunicationReference().length() > 0) Abort();
            throw;
        }
    });
}

void CDPV1AccessSynchron::Disconnect() {
    ConvertFailures([&] {
        VerifyNotWaiting();
        CCommunicationProvider& provider = GetProvider();
        const _bstr_t invokeId = CIdGenerator::GetGuidId();
        provider.DisconnectRequest(
            invokeId,
            builder_.BuildDisconnectRequest(busAddress_, api_, provider.GetCurrentCommunicationReference()));
        AwaitResponse(invokeId, disconnectTimeout_);
    });
}

void CDPV1AccessSynchron::Abort() {
    LogFailures({}, [&] {
        CCommunicationProvider& provider = GetProvider();
        provider.Abort(builder_.BuildAbortRequest(provider.GetCurrentCommunicationReference()));
    });
}

std::wstring CDPV1AccessSynchron::Read(BYTE slot, BYTE index) {
    return ConvertFailures([&] {
        return Transact(
                   builder_.BuildReadRequest(slot, index, GetProvider().GetCurrentCommunicationReference()))
            .GetByteArray();
    });
}

void CDPV1AccessSynchron::Write(BYTE slot, BYTE index, const std::wstring& data) {
    ConvertFailures([&] {
        Transact(
            builder_.BuildWriteRequest(slot, index, GetProvider().GetCurrentCommunicationReference(), data));
    });
}

CDPV1XMLExtractor CDPV1AccessSynchron::Transact(const _bstr_t& request) {
    VerifyNotWaiting();
    const _bstr_t invokeId = CIdGenerator::GetGuidId();
    provider_->TransactionRequest(invokeId, request);
    return AwaitResponse(invokeId, transactionTimeout_);
}

CDPV1XMLExtractor CDPV1AccessSynchron::AwaitResponse(const _bstr_t& invokeId, DWORD milliseconds) {
    PendingRequest answer;
    const struct Waiting {
        std::atomic<DWORD>& thread;
        explicit Waiting(std::atomic<DWORD>& thread) : thread(thread) { thread = GetCurrentThreadId(); }
        ~Waiting() { thread = 0; }
    } waiting(waitingThread_);
    const WaitResult result = provider_->WaitForResponse(invokeId, answer, milliseconds);
    if (result != WaitResult::Answered || answer.failed) {
        throw CBaseException(FormatSourceLocation(), ErrorCode::NoResponse,
                             std::to_wstring(static_cast<int>(result)));
    }
    return ValidateResponseXML(answer.response);
}

CDPV1XMLExtractor CDPV1AccessSynchron::ValidateResponseXML(const _bstr_t& text) {
    CDPV1XMLExtractor response;
    response.LoadXML(text);
    if (HasCommunicationError(text)) {
        throw CBaseException(FormatSourceLocation(), ErrorCode::FdtCommunicationError, text.str());
    }
    const std::wstring errorCode = response.GetErrorCode();
    if (HasNonZeroCharacter(errorCode)) {
        throw CBaseException(FormatSourceLocation(), ErrorCode::DPV1Error, errorCode);
    }
    return response;
}

// The version that the frame's schemas declare; 0.0.0.0 when they do not tell.
SchemaVersion CDPV1AccessSynchron::DetermineSchemaVersion() const {
    SchemaVersion version;
    try {
        const IXMLDOMDocument2Ptr sample = GetXMLLoader().LoadFromString(
            builder_.BuildConnectRequest(0, 0, L"tag"), true, GetNullNamespaceManager());
        version.Parse(CXMLUtilities::GetAttributeValue(sample, L"//FDT", L"schemaVersion", true));
    } catch (...) {
        // A frame without these schemas speaks the oldest version.
    }
    return version;
}

void CDPV1AccessSynchron::LimitSchemaVersion(const SchemaVersion& highest) {
    if (highest.Compare(schemaVersion_) < 0) schemaVersion_ = highest;
    builder_.SetSchemaVersion(schemaVersion_);
}
