/*
 * Takes a DTM's XML requests, has the simulated actuator carry them out and sends XML answers to
 * the DTM's events interface. A connect request stores that interface under a new communication
 * reference, and later requests must name the reference to find it. All requests meet in Take,
 * which lets onRequest change them, then has Serve do the work and sends the answer during the
 * call or through the host's message loop. The call's own result tells only whether a request was
 * taken; errors of the bus or the device travel inside the answer.
 */
#include "frame/ActuatorChannel.h"

#include "frame/Trace.h"
#include "platform/com/ComError.h"
#include "platform/system/Number.h"
#include "platform/xml/Dom.h"

namespace {

// Has to match the bus category in GetSupportedProtocols. The comparison is by text, so case
// counts and braces would not match.
constexpr wchar_t profibusDPV1[] = L"036D1499-387B-11D4-86E1-00E0987270B9";

// The attributes go in as they are, without escaping, so they must already be well-formed XML.
std::wstring ParentVersion(const std::wstring& attributes) {
    return L"<FDT xmlns='x-schema:FDTConnectResponseSchema.xml'"
           L" xmlns:dtmInfo='x-schema:DTMInformationSchema.xml'><ParentVersion><dtmInfo:FDTVersion " +
           attributes + L"/></ParentVersion></FDT>";
}

std::wstring Document(const std::wstring& content) {
    return L"<?xml version='1.0'?><FDT xmlns='x-schema:FDTProfibusDPV1CommunicationSchema.xml'"
           L" xmlns:fdt='x-schema:FDTDataTypesSchema.xml'>" +
           content + L"</FDT>";
}

std::wstring ToHex(const Actuator::Bytes& bytes) {
    constexpr wchar_t digits[] = L"0123456789ABCDEF";
    std::wstring text;
    for (const BYTE byte : bytes) {
        text += digits[byte >> 4];
        text += digits[byte & 0xF];
    }
    return text;
}

// Reads two digits at a time, so "0A1F" gives 0x0A and 0x1F. A single digit left at the end is
// dropped.
Actuator::Bytes FromHex(std::wstring_view text) {
    Actuator::Bytes bytes;
    for (std::size_t i = 0; i + 2 <= text.size(); i += 2) {
        bytes.push_back(static_cast<BYTE>(ParseUnsignedLong(text.substr(i, 2), 16).value));
    }
    return bytes;
}

// Escaping is essential here: the value stands in single quotes, and the references made by
// ConnectRequest contain quotes, & and <.
std::wstring Attribute(const wchar_t* name, const std::wstring& value) {
    return std::wstring(L" ") + name + L"='" + EscapeXmlAttribute(value) + L"'";
}

std::wstring FormatErrorCode(DeviceError error) {
    return FormatText(L"%04X", static_cast<unsigned>(error));
}

// An empty code and "0000" both mean success, "00A0" does not.
bool MeansError(const std::wstring& errorCode) {
    return errorCode.find_first_not_of(L'0') != errorCode.npos;
}

// The element of a request; its attributes raise a _com_error when they are missing or wrong.
class RequestElement {
public:
    explicit RequestElement(BSTR text) {
        document_.CreateInstance(CLSID_DOMDocument30);
        // The text belongs to the caller, so it is copied; a _bstr_t that took it over would free
        // it.
        if (!document_->loadXML(_bstr_t(text, true))) _com_raise_error(E_INVALIDARG);
        // The request is the first child of the FDT root. If the root is empty the pointer is
        // null, and its first use raises a _com_error.
        element_ = document_->GetdocumentElement()->GetfirstChild();
    }

    // The base name leaves out a namespace prefix, so the DTM may choose its own.
    bool Is(const wchar_t* name) const { return element_->GetbaseName() == name; }
    _bstr_t Text(const wchar_t* attribute) const { return element_->getAttribute(attribute); }
    BYTE Byte(const wchar_t* attribute) const {
        _variant_t value = element_->getAttribute(attribute);
        // Turns the attribute's text into a number and raises an error when it does not fit, as
        // with "300".
        value.ChangeType(VT_UI1);
        return value.bVal;
    }
    // For a write request only, whose first child carries the bytes.
    Actuator::Bytes Data() const {
        const IXMLDOMElementPtr data = element_->GetfirstChild();
        return FromHex(_bstr_t(data->getAttribute(L"byteArray")).view());
    }

private:
    IXMLDOMDocument2Ptr document_;
    IXMLDOMElementPtr element_;
};

std::wstring ReferenceOf(const RequestElement& element) {
    return element.Text(L"communicationReference").str();
}

std::wstring ToText(BSTR text) {
    return std::wstring(BstrView(text));
}

void Answer(IFdtCommunicationEvents* events, FrameVersion version, DeviceRequest::Kind kind,
            const _bstr_t& invokeId, const _bstr_t& parentVersion, const _bstr_t& document) {
    Trace(L"The device answers:", document.str(), {invokeId.str()});
    if (kind == DeviceRequest::Kind::Disconnect) {
        events->OnDisconnectResponse(invokeId.GetBSTR(), document.GetBSTR());
    } else if (kind != DeviceRequest::Kind::Connect) {
        events->OnTransactionResponse(invokeId.GetBSTR(), document.GetBSTR());
    } else if (const IFdtCommunicationEvents2Ptr events2 = version == FrameVersion::v1_2 ? nullptr : events) {
        events2->OnConnectResponse2(invokeId.GetBSTR(), parentVersion.GetBSTR(), document.GetBSTR());
    } else {
        events->OnConnectResponse(invokeId.GetBSTR(), document.GetBSTR());
    }
}

// Calls that cannot be read or carried out fail with their error's code.
template <class Work>
HRESULT Guard(const Work& work) {
    try {
        return work();
    } catch (const _com_error& error) {
        return error.Error();
    }
}

}  // namespace

ActuatorChannelPtr MakeActuatorChannel(Host& host, FrameVersion version) {
    ActuatorChannelPtr channel;
    _com_util_CheckError(CComObject<ActuatorChannel>::CreateInstance(channel, host, version));
    return channel;
}

void ActuatorChannel::AbortConnections() {
    // The map is emptied before the first DTM hears of it. One that connects or disconnects from
    // within OnAbort then changes the new map and not the one being walked.
    for (const auto& [reference, events] : std::exchange(connections_, {})) {
        events->OnAbort(_bstr_t(reference).GetBSTR());
    }
}

void ActuatorChannel::SetBusCut(bool cut) {
    // Set before the connections end, so a DTM that connects again from within OnAbort already
    // finds the bus cut. Mending the bus does not bring old connections back.
    isBusCut_ = cut;
    if (cut) AbortConnections();
}

// Ends one connection at the DTM's own wish, without calling OnAbort. An unknown reference gives
// S_FALSE.
HRESULT ActuatorChannel::Abort(BSTR abort) {
    return Guard([&] {
        const auto ended = connections_.extract(ReferenceOf(RequestElement(abort)));
        return ended ? S_OK : S_FALSE;
    });
}

HRESULT ActuatorChannel::ConnectRequest(IFdtCommunicationEvents* events, BSTR invokeId, BSTR protocolId,
                                        BSTR text, VARIANT_BOOL* accepted) {
    return Guard([&] {
        const RequestElement element(text);
        DeviceRequest request{.kind = DeviceRequest::Kind::Connect,
                              .invokeId = ToText(invokeId),
                              .text = ToText(text),
                              .events = events};
        // These faults refuse the call itself, and no answer follows.
        request.accepted = events && ToText(protocolId) == profibusDPV1 && element.Is(L"ConnectRequest");
        // A cut bus or a wrong address is no reason to refuse: the request is accepted and the
        // answer carries the communication error. Serve then stores no connection.
        if (isBusCut_ || element.Byte(L"busAddress") != actuator.busAddress) {
            request.communicationError = L"noConnection";
        }
        GUID id;
        _com_util_CheckError(CoCreateGuid(&id));
        // A reference may be any text.
        return Take(request, L"'" + GuidToText(id) + L"' & <co>", accepted);
    });
}

HRESULT ActuatorChannel::DisconnectRequest(BSTR invokeId, BSTR text, VARIANT_BOOL* accepted) {
    return Guard([&] {
        const RequestElement element(text);
        return TakeOnConnection({.kind = DeviceRequest::Kind::Disconnect,
                                 .invokeId = ToText(invokeId),
                                 .text = ToText(text),
                                 .accepted = element.Is(L"DisconnectRequest")},
                                ReferenceOf(element), accepted);
    });
}

// Anything but a WriteRequest is treated as a read, and accepted only if it is a ReadRequest. A
// missing slot, index or reference fails the call before onRequest sees it.
HRESULT ActuatorChannel::TransactionRequest(BSTR invokeId, BSTR text, VARIANT_BOOL* accepted) {
    return Guard([&] {
        const RequestElement element(text);
        const bool writes = element.Is(L"WriteRequest");
        return TakeOnConnection({.kind = writes ? DeviceRequest::Kind::Write : DeviceRequest::Kind::Read,
                                 .invokeId = ToText(invokeId),
                                 .text = ToText(text),
                                 .slot = element.Byte(L"slot"),
                                 .index = element.Byte(L"index"),
                                 .data = writes ? element.Data() : Actuator::Bytes(),
                                 .accepted = writes || element.Is(L"ReadRequest")},
                                ReferenceOf(element), accepted);
    });
}

// The caller owns the returned string and frees it.
HRESULT ActuatorChannel::GetSupportedProtocols(BSTR* protocols) {
    *protocols = SysAllocString(
        L"<FDT xmlns='x-schema:DTMProtocolsSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml'>"
        L"<fdt:BusCategories><fdt:BusCategory busCategory='036D1499-387B-11D4-86E1-00E0987270B9'/>"
        L"</fdt:BusCategories></FDT>");
    return S_OK;
}

HRESULT ActuatorChannel::TakeOnConnection(DeviceRequest request, const std::wstring& reference,
                                          VARIANT_BOOL* accepted) {
    const auto connection = connections_.find(reference);
    // An unknown or ended connection is a plain refusal with S_OK, and onRequest does not see it.
    if (connection == connections_.end()) {
        *accepted = VARIANT_FALSE;
        return S_OK;
    }
    // Answers go to the interface given at connect. This copy keeps it alive when a disconnect
    // erases the map's own.
    request.events = connection->second;
    return Take(request, reference, accepted);
}

HRESULT ActuatorChannel::Take(DeviceRequest& request, const std::wstring& reference, VARIANT_BOOL* accepted) {
    Trace(L"The device is asked:", request.text, {request.invokeId});
    // Comes before anything is decided, so that a change to the result, the acceptance or the
    // answer takes effect below.
    if (onRequest) onRequest(request);
    *accepted = ToVariantBool(request.accepted);
    if (FAILED(request.result) || !request.accepted) {
        Trace(L"The channel refuses:", request.invokeId);
        return request.result;
    }

    // Done once and before any answer, whatever the count: with 0 a write still reaches the
    // actuator, with 2 it is written once and answered twice. It is also done when a document of
    // the request's own replaces the answer.
    const std::wstring served = Serve(request, reference);
    // Holds copies of all it needs, because a posted answer runs after the request is gone.
    const auto answer = [events = request.events, version = version_, kind = request.kind,
                         invokeId = _bstr_t(request.invokeId),
                         parentVersion = _bstr_t(ParentVersion(request.parentVersion)),
                         document = _bstr_t(request.document.empty() ? served : request.document)] {
        Answer(events, version, kind, invokeId, parentVersion, document);
    };
    for (int i = 0; i < request.count; ++i) {
        // An answer during the call may make the DTM send its next request from within it. By then
        // the connection is already stored or erased.
        request.duringCall ? answer() : host_.Post(answer, request.delay);
    }
    return S_OK;
}

std::wstring ActuatorChannel::Serve(const DeviceRequest& request, const std::wstring& reference) {
    using Kind = DeviceRequest::Kind;
    // Returns before anything has changed: no record is touched, a connect stores nothing and a
    // disconnect leaves the connection open.
    if (!request.communicationError.empty()) {
        return Document(L"<fdt:CommunicationError tag=''" +
                        Attribute(L"communicationError", request.communicationError) + L"/>");
    }
    const std::wstring referenceAttribute = Attribute(L"communicationReference", reference);
    if (request.kind == Kind::Connect) {
        connections_[reference] = request.events;
        return Document(L"<ConnectResponse api='0'" +
                        Attribute(L"busAddress", std::to_wstring(actuator.busAddress)) + referenceAttribute +
                        L"/>");
    }
    if (request.kind == Kind::Disconnect) {
        connections_.erase(reference);
        return Document(L"<DisconnectResponse" + referenceAttribute + L"/>");
    }

    std::wstring errorCode = request.errorCode;
    std::wstring data;
    // An error code preset by onRequest keeps the request from the actuator, so a write changes
    // nothing. "0000" lets it through and still appears in the answer.
    if (!MeansError(errorCode)) {
        try {
            if (request.kind == Kind::Write) {
                actuator.Write(request.slot, request.index, request.data);
            } else {
                data = L"<fdt:CommunicationData" +
                       Attribute(L"byteArray", ToHex(actuator.Read(request.slot, request.index))) + L"/>";
            }
        } catch (DeviceError error) {
            // A refusal by the actuator becomes part of a normal answer, with four hex digits and
            // no data.
            errorCode = FormatErrorCode(error);
        }
    }
    const std::wstring name = request.kind == Kind::Write ? L"WriteResponse" : L"ReadResponse";
    return Document(L"<" + name + Attribute(L"slot", std::to_wstring(request.slot)) +
                    Attribute(L"index", std::to_wstring(request.index)) + referenceAttribute +
                    (errorCode.empty() ? L"" : Attribute(L"errorCode", errorCode)) + L">" + data + L"</" +
                    name + L">");
}
