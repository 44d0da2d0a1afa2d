#pragma once

#include <atomic>
#include <string>

#include "dtm/Profibus/DPV1XMLBuilder.h"
#include "dtm/Profibus/DPV1XMLExtractor.h"
#include "dtm/communication/CommunicationProvider.h"

// The DP-V1 services of one device on PROFIBUS, each of which returns when the device has answered. Every
// failure is a CBaseException: NoResponse without an answer (described by the WaitResult),
// FdtCommunicationError for an error on the way, DPV1Error for an error of the device, NotConnected when
// there is no connection, NotInitialized before a provider is set.
//
// It serves one thread at a time: the one that owns the device.
class CDPV1AccessSynchron {
public:
    void SetCommunicationProvider(CCommunicationProvider* provider) { provider_ = provider; }
    // What Reconnect uses.
    void SetConnectionParameters(BYTE busAddress, BYTE api, const std::wstring& systemTag,
                                 const SchemaVersion& schemaVersion = {});
    // In milliseconds; without limit until they are set.
    void SetTimeouts(DWORD connect, DWORD transaction, DWORD disconnect);

    void Connect(BYTE busAddress, BYTE api, const std::wstring& systemTag,
                 const SchemaVersion& schemaVersion = {});
    void Reconnect();
    void Disconnect();
    void Abort();  // throws nothing
    bool IsConnected() const { return GetProvider().IsConnected(); }

    // Records as hexadecimal text, two digits a byte.
    std::wstring Read(BYTE slot, BYTE index);
    void Write(BYTE slot, BYTE index, const std::wstring& data);

    // False when the device was not to be had in this time.
    bool ObtainOwnership(DWORD milliseconds) const { return GetProvider().WaitForDeviceAccess(milliseconds); }
    bool ReleaseOwnership() const { return GetProvider().ReleaseDeviceAccess(); }

private:
    CCommunicationProvider& GetProvider() const;  // throws NotInitialized
    // Throws NoResponse in the middle of a wait: a message that the wait dispatches may ask for something,
    // too, and nobody could wait for its answer.
    void VerifyNotWaiting() const;
    // These return the device's answer, which tells of no error.
    CDPV1XMLExtractor Transact(const _bstr_t& request);
    CDPV1XMLExtractor AwaitResponse(const _bstr_t& invokeId, DWORD milliseconds);
    static CDPV1XMLExtractor ValidateResponseXML(const _bstr_t& text);
    SchemaVersion DetermineSchemaVersion() const;
    void LimitSchemaVersion(const SchemaVersion& highest);

    BYTE busAddress_ = 0;
    BYTE api_ = 0;
    std::wstring systemTag_;
    SchemaVersion schemaVersion_;

    DWORD connectTimeout_ = INFINITE;
    DWORD transactionTimeout_ = INFINITE;
    DWORD disconnectTimeout_ = INFINITE;

    std::atomic<DWORD> waitingThread_ = 0;
    CCommunicationProvider* provider_ = nullptr;
    CDPV1XMLBuilder builder_;
};
