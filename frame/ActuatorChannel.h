#pragma once

#include <functional>
#include <map>
#include <string>

#include "frame/Actuator.h"
#include "frame/Host.h"
#include "interfaces/FdtCommunication.h"
#include "platform/com/Object.h"

// What a DTM asks of its device, and what becomes of it.
struct DeviceRequest {
    enum class Kind { Connect, Disconnect, Read, Write };

    Kind kind;
    std::wstring invokeId;
    std::wstring text;                       // as it came
    IFdtCommunicationEventsPtr events = {};  // takes the answers
    BYTE slot = 0;
    BYTE index = 0;
    Actuator::Bytes data = {};  // of a write

    // The call itself.
    HRESULT result = S_OK;
    bool accepted = true;

    // The answer to an accepted request.
    int count = 1;                         // 0 for never, 2 for twice
    bool duringCall = false;               // before the call returns; else from the host's message loop,
    DWORD delay = 0;                       // after so many milliseconds
    std::wstring errorCode = {};           // of the device: "00A0"
    std::wstring communicationError = {};  // on the way to the device, which does nothing: "timeout"
    std::wstring document = {};            // in place of the channel's own answer
    // What a channel of FDT 1.2.1 tells of its version when it connects.
    std::wstring parentVersion = L"major='1' minor='2' release='1' build='0'";
};

// The parent channel through which a DTM reaches the simulated actuator. It lives on the host's thread, whose
// message loop sends the answers. The documents are those of the schemas in frame/schemas.
class ActuatorChannel : public CComObjectRoot<IDispatchImpl<IFdtCommunication>> {
public:
    // A channel of FDT 1.2.1 tells its version with the connect answer.
    ActuatorChannel(Host& host, FrameVersion version) : host_(host), version_(version) {}

    Actuator actuator;
    // Sees each request first and may change what becomes of it.
    std::function<void(DeviceRequest&)> onRequest;

    // Ends every connection and tells the DTMs.
    void AbortConnections();
    // A cut bus has no connections and takes no new ones. The actuator goes on with what it was ordered.
    void SetBusCut(bool cut);
    std::size_t GetConnectionCount() const { return connections_.size(); }

    HRESULT Abort(BSTR abort) override;
    HRESULT ConnectRequest(IFdtCommunicationEvents* events, BSTR invokeId, BSTR protocolId, BSTR request,
                           VARIANT_BOOL* accepted) override;
    HRESULT DisconnectRequest(BSTR invokeId, BSTR request, VARIANT_BOOL* accepted) override;
    HRESULT TransactionRequest(BSTR invokeId, BSTR request, VARIANT_BOOL* accepted) override;
    HRESULT GetSupportedProtocols(BSTR* protocols) override;
    HRESULT SequenceBegin(BSTR, VARIANT_BOOL*) override { return E_NOTIMPL; }
    HRESULT SequenceStart(BSTR, VARIANT_BOOL*) override { return E_NOTIMPL; }
    HRESULT SequenceEnd(BSTR, VARIANT_BOOL*) override { return E_NOTIMPL; }

protected:
    ~ActuatorChannel() = default;

private:
    HRESULT TakeOnConnection(DeviceRequest request, const std::wstring& reference, VARIANT_BOOL* accepted);
    HRESULT Take(DeviceRequest& request, const std::wstring& reference, VARIANT_BOOL* accepted);
    // Does what was asked and returns the answer.
    std::wstring Serve(const DeviceRequest& request, const std::wstring& reference);

    Host& host_;
    const FrameVersion version_;
    bool isBusCut_ = false;
    std::map<std::wstring, IFdtCommunicationEventsPtr> connections_;  // by communication reference
};

using ActuatorChannelPtr = _com_ptr_t<CComObject<ActuatorChannel>>;
ActuatorChannelPtr MakeActuatorChannel(Host& host, FrameVersion version = FrameVersion::v1_2);
