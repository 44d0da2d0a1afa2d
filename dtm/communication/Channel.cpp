#include "dtm/communication/Channel.h"

#include "dtm/communication/ChannelCallbackBase.h"
#include "dtm/communication/DTMProxy.h"
#include "dtm/communication/DtmDeviceList.h"
#include "dtm/communication/IChannelRequestHandler.h"
#include "dtm/documents/DTMParameterDocumentImpl.h"
#include "dtm/object/DTMBase.h"
#include "dtm/runtime/FdtEnumerations.h"
#include "dtm/runtime/StringUtilities.h"
#include "dtm/runtime/XMLLoader.h"
#include "dtm/runtime/XMLUtilities.h"

namespace {

constexpr wchar_t emptyFailSafeData[] =
    L"<?xml version='1.0'?><FDT xmlns='x-schema:FDTFailSafeDataSchema.xml' "
    L"xmlns:fdt='x-schema:FDTDataTypesSchema.xml'/>";

CBaseException NotInitialized(const std::source_location& place = std::source_location::current()) {
    return CBaseException(FormatSourceLocation(place), ErrorCode::NotInitialized);
}

}  // namespace

IFdtChannelPtr CChannel::Create(LONG kind, CDTMBase* owner, IChannelRequestHandler* handler,
                                CChannelCallbackBase* callback, ULONG cookie) {
    _com_ptr_t<CComObject<CChannel>> channel;
    if (FAILED(CComObject<CChannel>::CreateInstance(channel))) return nullptr;
    channel->kind_ = kind;
    channel->SetOwner(owner, callback);
    channel->handler_ = handler;
    channel->cookie_ = cookie;
    return static_cast<IFdtChannel*>(channel.GetInterfacePtr());
}

HRESULT CChannel::InternalQueryInterface(REFIID iid, void** object) {
    const bool isSubTopology = iid == IFdtChannelSubTopology::iid || iid == IFdtChannelSubTopology2::iid ||
                               iid == IFdtChannelScan::iid;
    const bool isCommunication = iid == IFdtCommunication::iid || iid == IFdtFunctionBlockData::iid;
    if ((isSubTopology && !(kind_ & SubTopology)) ||
        (isCommunication && !(kind_ & (SubTopology | Communication)))) {
        if (object) *object = nullptr;
        return object ? E_NOINTERFACE : E_POINTER;
    }
    return CComObjectRoot::InternalQueryInterface(iid, object);
}

IChannelRequestHandler& CChannel::GetHandler() const {
    GetOwner();
    if (!handler_) throw NotInitialized();
    return *handler_;
}

// --- Identity and protocols ---

HRESULT CChannel::GetChannelKind(LONG* kind) {
    if (!kind) return E_POINTER;
    *kind = kind_;
    return S_OK;
}

HRESULT CChannel::GetChannelPath(BSTR* path) {
    return AnswerText(path, [&](std::wstring& text) {
        GetOwner().VerifyCondition(DtmOperation::FdtChannel);
        text = GetOwner().GetSystemTag() + id_;
    });
}

HRESULT CChannel::GetSupportedProtocols(BSTR* protocols) {
    return AnswerText(protocols, [&](std::wstring& text) {
        GetOwner().VerifyCondition(DtmOperation::FdtCommunicationGetSupportedProtocols);
        _bstr_t own;
        GetSupportedProtocolsXML(own.GetAddress());
        text = own.str();
    });
}

// --- Communication ---

HRESULT CChannel::Abort(BSTR abort) {
    LogFailures([&] {
        GetOwner().VerifyCondition(DtmOperation::FdtCommunicationAbort);
        GetHandler().Abort(abort, cookie_);
    });
    return S_OK;
}

HRESULT CChannel::ConnectRequest(IFdtCommunicationEvents* events, BSTR invokeId, BSTR protocolId,
                                 BSTR request, VARIANT_BOOL* accepted) {
    return AnswerFlag(accepted, [&] {
        GetOwner().VerifyCondition(DtmOperation::FdtCommunicationConnectRequest);
        IChannelRequestHandler& handler = GetHandler();
        if (!IsProtocolSupported(ToText(protocolId))) {
            throw CBaseException(FormatSourceLocation(), ErrorCode::ProtocolNotSupported, ToText(protocolId));
        }
        handler.ConnectRequest(events, invokeId, protocolId, request, accepted, cookie_);
        return *accepted == VARIANT_TRUE;
    });
}

HRESULT CChannel::DisconnectRequest(BSTR invokeId, BSTR request, VARIANT_BOOL* accepted) {
    return AnswerFlag(accepted, [&] {
        GetOwner().VerifyCondition(DtmOperation::FdtCommunicationDisconnectRequest);
        GetHandler().DisconnectRequest(invokeId, request, accepted, cookie_);
        return *accepted == VARIANT_TRUE;
    });
}

HRESULT CChannel::TransactionRequest(BSTR invokeId, BSTR request, VARIANT_BOOL* accepted) {
    return AnswerFlag(accepted, [&] {
        GetOwner().VerifyCondition(DtmOperation::FdtCommunicationTransactionRequest);
        GetHandler().TransactionRequest(invokeId, request, accepted, cookie_);
        return *accepted == VARIANT_TRUE;
    });
}

HRESULT CChannel::SequenceBegin(BSTR sequence, VARIANT_BOOL* accepted) {
    return AnswerFlag(accepted, [&] {
        GetOwner().VerifyCondition(DtmOperation::FdtCommunicationSequenceBegin);
        GetHandler().SequenceBegin(sequence, accepted, cookie_);
        return *accepted == VARIANT_TRUE;
    });
}

HRESULT CChannel::SequenceStart(BSTR sequence, VARIANT_BOOL* accepted) {
    return AnswerFlag(accepted, [&] {
        GetOwner().VerifyCondition(DtmOperation::FdtCommunicationSequenceStart);
        GetHandler().SequenceStart(sequence, accepted, cookie_);
        return *accepted == VARIANT_TRUE;
    });
}

HRESULT CChannel::SequenceEnd(BSTR sequence, VARIANT_BOOL* accepted) {
    return AnswerFlag(accepted, [&] {
        GetOwner().VerifyCondition(DtmOperation::FdtCommunicationSequenceEnd);
        GetHandler().SequenceEnd(sequence, accepted, cookie_);
        return *accepted == VARIANT_TRUE;
    });
}

// --- Scans ---

HRESULT CChannel::ScanRequest(BSTR invokeId, VARIANT_BOOL* accepted) {
    return AnswerFlag(accepted, [&] {
        GetOwner().VerifyCondition(DtmOperation::FdtChannelSubTopologyScanRequest);
        GetHandler().SubTopologyScanRequest(invokeId, accepted, cookie_);
        return *accepted == VARIANT_TRUE;
    });
}

HRESULT CChannel::ScanRequest(BSTR invokeId, BSTR request, VARIANT_BOOL* accepted) {
    return AnswerFlag(accepted, [&] {
        GetOwner().VerifyCondition(DtmOperation::FdtChannelScanScanRequest);
        GetHandler().ChannelScanRequest(invokeId, request, accepted, cookie_);
        return *accepted == VARIANT_TRUE;
    });
}

HRESULT CChannel::CancelAction(BSTR invokeId, VARIANT_BOOL* accepted) {
    return AnswerFlag(accepted, [&] {
        GetOwner().VerifyCondition(DtmOperation::FdtChannelScanCancelAction);
        GetHandler().CancelAction(invokeId, accepted, cookie_);
        return *accepted == VARIANT_TRUE;
    });
}

// --- Children ---

// A child fits when it needs one of the channel's protocols, or does not say whether it needs one of them.
bool CChannel::RequiresSupportedProtocol(const std::wstring& childSystemTag) {
    CDTMProxy child(&GetOwner(), childSystemTag);
    CDTMParameterDocumentImpl document;
    child.GetBusInformation(document);
    const IXMLDOMNodeListPtr categories =
        document.GetDocument()->selectNodes(L"//fdt:DtmDeviceType/fdt:BusCategories/fdt:BusCategory");
    while (const IXMLDOMNodePtr category = categories->nextNode()) {
        const std::wstring type =
            CXMLUtilities::GetNodeValue(category, L"./fdt:CommunicationTypeEntry/@communicationType", false);
        if (!type.empty() && type != CommunicationTypeToText(CommunicationType::Required)) continue;
        if (IsProtocolSupported(CXMLUtilities::GetNodeValue(category, L"./@busCategory", false))) return true;
    }
    return false;
}

HRESULT CChannel::ValidateAddChild(BSTR childSystemTag, VARIANT_BOOL* allowed) {
    return AnswerFlag(allowed, [&] {
        GetOwner().VerifyCondition(DtmOperation::FdtChannelSubTopologyValidateAddChild);
        const std::wstring systemTag = ToText(childSystemTag);
        if (!RequiresSupportedProtocol(systemTag)) {
            throw CBaseException(FormatSourceLocation(), ErrorCode::ProtocolNotSupported);
        }
        CDTMProxy child(&GetOwner(), systemTag);
        return GetCallback() && GetCallback()->OnValidateChild(id_, child, true);
    });
}

HRESULT CChannel::ValidateRemoveChild(BSTR childSystemTag, VARIANT_BOOL* allowed) {
    return AnswerFlag(allowed, [&] {
        GetOwner().VerifyCondition(DtmOperation::FdtChannelSubTopologyValidateRemoveChild);
        CDTMProxy child(&GetOwner(), ToText(childSystemTag));
        return GetCallback() && GetCallback()->OnValidateChild(id_, child, false);
    });
}

void CChannel::TellChildChanged(BSTR childSystemTag, bool added) {
    CDTMProxy child(&GetOwner(), ToText(childSystemTag));
    if (GetCallback()) GetCallback()->OnChildChanged(id_, child, added);
}

HRESULT CChannel::OnAddChild(BSTR childSystemTag) {
    LogFailures([&] {
        GetOwner().VerifyCondition(DtmOperation::FdtChannelSubTopologyOnAddChild);
        TellChildChanged(childSystemTag, true);
    });
    return S_OK;
}

HRESULT CChannel::OnRemoveChild(BSTR childSystemTag) {
    LogFailures([&] {
        GetOwner().VerifyCondition(DtmOperation::FdtChannelSubTopologyOnRemoveChild);
        TellChildChanged(childSystemTag, false);
    });
    return S_OK;
}

HRESULT CChannel::SetChildrenAddresses(BSTR devices, BSTR* changedDevices) {
    return AnswerText(changedDevices, [&](std::wstring& text) {
        GetOwner().VerifyCondition(DtmOperation::FdtChannelSubTopology2SetChildrenAddresses);
        if (!GetCallback()) throw NotInitialized();
        CDtmDeviceList list;
        list.SetXML(ToText(devices));
        GetCallback()->OnSetChildrenAddresses(id_, list);
        const std::wstring changed = list.GetXML();
        GetXMLLoader().Validate(L"CChannel::SetChildrenAddresses", changed, true);
        text = changed;
    });
}

// --- Fail-safe data, which the channel does not have ---

HRESULT CChannel::SetFailSafeData(BSTR, VARIANT_BOOL* accepted) {
    return AnswerFlag(accepted, [&] {
        GetOwner().VerifyCondition(DtmOperation::FdtFunctionBlockData);
        return false;
    });
}

HRESULT CChannel::GetFailSafeData(BSTR, BSTR* document) {
    return AnswerText(document, [&](std::wstring& text) {
        GetOwner().VerifyCondition(DtmOperation::FdtFunctionBlockData);
        text = emptyFailSafeData;
    });
}
