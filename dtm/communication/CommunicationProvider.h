#pragma once

#include <functional>
#include <map>
#include <set>
#include <source_location>
#include <string>

#include "dtm/communication/CommunicationThread.h"
#include "dtm/communication/IOptimizable.h"
#include "dtm/communication/PendingRequestQueue.h"
#include "dtm/object/IDTMStatus.h"
#include "dtm/object/IFdtInterfaceAccess.h"
#include "dtm/runtime/SchemaVersion.h"
#include "platform/system/Thread.h"

enum class ConnectionState {
    Failed = 0,  // ended by the parent or an error
    Connected = 1,
    Closed = 2,  // ended by the DTM, which may have waited in vain; or there was none yet
    Connecting = 3,
    Disconnecting = 4,
};

// The DTM's one client of the frame's parent channel. It sends requests from the thread that asks, and takes
// the answers on a thread of its own, where each ends the wait of the one who asked. The state of the DTM
// follows the connection. Requests and answers are opaque to it, but for errors and communication references.
//
// Usable from any thread that stands in an apartment. What it throws is a CBaseException.
class CCommunicationProvider : public IOptimizable, private _IFdtCommunicationEvents2 {
public:
    // --- for the DTM object ---

    // Starts the communication, also after Stop. Without `access` it is the status object's own.
    void Initialize(IDTMStatus* status, IFdtInterfaceAccess* access = nullptr);
    // Waits for the answers to connects that have taken too long, but not longer than that after the last of
    // them was given up. One that comes after Stop leaves its connection open for good. To be called from a
    // thread that the parent does not need.
    void AwaitLateConnections(DWORD milliseconds);
    // Aborts the connection and ends every wait. Throws nothing.
    void Stop();
    CPendingRequestQueue& GetPendingQueue() { return queue_; }

    // Keep the calling thread's way to the parent between its requests.
    void CacheParentInterface() override;
    void ReleaseParentInterface() override;

    // --- for the thread that works with the device ---

    // Each returns when the parent has accepted the request. After a failure the request counts as never
    // sent.
    void ConnectRequest(const _bstr_t& invokeId, const _bstr_t& protocolId, const _bstr_t& request);
    void DisconnectRequest(const _bstr_t& invokeId, const _bstr_t& request);
    // With `keep` it stays registered and takes any number of answers.
    void TransactionRequest(const _bstr_t& invokeId, const _bstr_t& request, bool keep = false);
    void Abort(const _bstr_t& abort);

    // Fills the record with the answer to the request. After a time-out the request counts as never sent.
    WaitResult WaitForResponse(const _bstr_t& invokeId, PendingRequest& record, DWORD milliseconds);
    // Forgets every request that was sent and every answer that nobody has taken.
    void ClearPendingRequests();

    _bstr_t GetSupportedProtocols();
    void SequenceBegin(const _bstr_t& sequence);
    void SequenceStart(const _bstr_t& sequence);
    void SequenceEnd(const _bstr_t& sequence);

    bool IsConnected();
    ConnectionState GetConnectionState();
    _bstr_t GetCurrentCommunicationReference();  // empty without a connection
    SchemaVersion GetParentVersion();            // 0.0.0.0 for a parent of FDT 1.2

    // The device belongs to one thread at a time, which may obtain it again.
    bool WaitForDeviceAccess(DWORD milliseconds) { return deviceAccess_.Wait(milliseconds); }
    bool ReleaseDeviceAccess() { return deviceAccess_.Release(); }

private:
    using ParentCall = std::function<HRESULT(IFdtCommunication& parent, VARIANT_BOOL* accepted)>;
    enum class Reference { Absent, Present, Any };

    void OnAbort(const _bstr_t& communicationReference) override;
    void OnConnectResponse(const _bstr_t& invokeId, const _bstr_t& response) override;
    void OnDisconnectResponse(const _bstr_t& invokeId, const _bstr_t& response) override;
    void OnTransactionResponse(const _bstr_t& invokeId, const _bstr_t& response) override;
    void OnConnectResponse2(const _bstr_t& invokeId, const _bstr_t& parentVersion,
                            const _bstr_t& response) override;

    void Send(const PendingRequest& request, DtmOperation operation, const ParentCall& call);
    void CallSequence(const _bstr_t& sequence, DtmOperation operation,
                      HRESULT (IFdtCommunication::*method)(BSTR, VARIANT_BOOL*));
    void AbortConnection();
    void AbortLateConnections();
    template <class Work>
    void HandleAnswer(const Work& work, const std::source_location& place = std::source_location::current());
    void HandleConnectResponse(const _bstr_t& invokeId, const SchemaVersion& parentVersion,
                               const _bstr_t& response);
    std::wstring GetLogContext();

    // These are called with the lock held.
    IFdtCommunicationPtr CheckRequest(DtmOperation operation, Reference reference);
    // An answer of another kind than the request ends that without what it was sent for.
    void Answer(PendingKind kind, const _bstr_t& invokeId, const _bstr_t& response,
                const std::function<void()>& changeStates);
    void GiveUp(PendingKind kind);  // the state is again what it was before such a request
    void RemoveRequest(const _bstr_t& invokeId);
    void AbortAllRequests();
    void SetOnline();
    void ResetConnection();
    void SetDisconnected(const std::wstring& info);
    void EndConnection(ConnectionState state, const std::wstring& info);

    const MutexHandle deviceAccess_;
    CPendingRequestQueue queue_;

    // Guards all below but the thread, and every change of the DTM's state by this object. The locks of the
    // DTM's state and of the queue may be taken inside it. The parent is never called while it is held, since
    // its answers need it.
    CRITICAL_SECTION lock_;
    bool initialized_ = false;
    IDTMStatus* status_ = nullptr;  // both null after Stop
    IFdtInterfaceAccess* access_ = nullptr;
    ConnectionState connectionState_ = ConnectionState::Closed;
    _bstr_t reference_;
    // References of those that came up when nobody waited for them any more. An actuator has few connections,
    // so they are given back before the next request, and at the end.
    std::set<std::wstring> lateConnections_;
    int overdueConnects_ = 0;  // whose answers may still bring one
    DWORD lastGivenUp_ = 0;    // when the last of them was
    SchemaVersion parentVersion_;
    std::map<std::wstring, PendingRequest> requests_;  // sent and not answered, by invoke id in lower case
    IFdtCommunicationPtr cachedParent_;                // only held, never called

    CCommunicationThread thread_{*this};  // ends first, so no answer meets half an object
};
