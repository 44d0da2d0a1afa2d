// The parameter document of a channel. The tag and the protection attributes in it are copies: their masters
// are properties in the repository of the DTM's data set, "ChannelProperty::<channel id>::<property>".

#include "dtm/communication/Channel.h"
#include "dtm/communication/ChannelCallbackBase.h"
#include "dtm/object/DTMBase.h"
#include "dtm/runtime/Conversions.h"
#include "dtm/runtime/StringUtilities.h"
#include "dtm/runtime/XMLUtilities.h"

// --- Properties ---

std::wstring CChannel::GetPropertyKey(const wchar_t* property) const {
    return L"ChannelProperty::" + id_ + L"::" + property;
}

void CChannel::StoreProperty(const wchar_t* property, const std::wstring& value) {
    GetRepository().SetItem(GetPropertyKey(property), _variant_t(_bstr_t(value)));
}

void CChannel::StoreChannelProperties(IXMLDOMDocument2* document) {
    StoreProperty(tag.name, CXMLUtilities::GetNodeValue(document, tag.path, false));
    if (!(kind_ & Protectable)) return;
    const std::wstring isProtected = CXMLUtilities::GetNodeValue(document, protection.path, false);
    if (!isProtected.empty()) {
        StoreProperty(protection.name, CConversions::to_string(CConversions::to_bool(isProtected)));
    }
    const std::wstring application = CXMLUtilities::GetNodeValue(document, frameTag.path, false);
    if (!application.empty()) StoreProperty(frameTag.name, application);
}

void CChannel::LoadChannelProperties(IXMLDOMDocument2* document) {
    const auto load = [&](const Property& property) {
        const _bstr_t value = GetRepository().GetItem(GetPropertyKey(property.name));
        CXMLUtilities::SetNodeValueByXPath(document, property.path, value);
    };
    load(tag);
    if (!(kind_ & Protectable)) return;
    for (const Property& property : {protection, frameTag}) {
        try {
            load(property);
        } catch (const std::exception&) {
            // The channel never had it.
        }
    }
}

bool CChannel::IsProtected() {
    if (!(kind_ & Protectable)) return false;
    return CConversions::to_bool(_bstr_t(GetRepository().GetItem(GetPropertyKey(protection.name))).view());
}

HRESULT CChannel::IsChannelProtected(VARIANT_BOOL* result) {
    return AnswerFlag(result, [&] { return IsProtected(); });
}

HRESULT CChannel::GetChannelTag(BSTR* channelTag) {
    return AnswerText(channelTag, [&](std::wstring& text) {
        text = _bstr_t(GetRepository().GetItem(GetPropertyKey(tag.name))).str();
    });
}

HRESULT CChannel::SetChannelTag(BSTR channelTag) {
    LogFailures([&] {
        StoreProperty(tag.name, ToText(channelTag));
        PublishProperties();
    });
    return S_OK;
}

HRESULT CChannel::SetChannelId(BSTR id) {
    LogFailures([&] {
        const std::wstring newId = ToText(id);
        if (newId == id_) return;
        if (!id_.empty()) {
            LogWarning(L"Channel ID ignored. Already set!");
            return;
        }
        CXMLUtilities::SetNodeValueByXPath(parameters_, idPath, newId);
        id_ = newId;
        // A stored data set may have the channel's properties already.
        try {
            GetRepository().GetItem(GetPropertyKey(tag.name));
        } catch (const std::exception&) {
            StoreChannelProperties(parameters_);
        }
    });
    return S_OK;
}

// --- The document ---

std::wstring CChannel::GetCurrentParameters() {
    CXMLUtilities::SetNodeValueByXPath(parameters_, idPath, id_);
    LoadChannelProperties(parameters_);
    return parameters_->Getxml().str();
}

HRESULT CChannel::SetParameterXML(BSTR document) {
    if (!HasProperties()) return ResultOf(ErrorCode::NotInitialized);
    VARIANT_BOOL isProtected = VARIANT_FALSE;
    IsChannelProtected(&isProtected);
    if (isProtected == VARIANT_TRUE) return ResultOf(ErrorCode::ChannelProtected);
    const bool done = LogFailures([&] {
        parameters_ = ValidateChannelParameters(ToText(document), false);
        StoreChannelProperties(parameters_);
        PublishProperties();
    });
    return done ? S_OK : ResultOf(ErrorCode::InvalidXmlFormat);
}

HRESULT CChannel::GetParameterXML(BSTR* document) {
    if (!document) return E_POINTER;
    if (!HasProperties()) return ResultOf(ErrorCode::NotInitialized);
    return AnswerText(document, [&](std::wstring& text) { text = GetCurrentParameters(); });
}

HRESULT CChannel::GetChannelParameters(BSTR, BSTR protocolId, BSTR* document) {
    return AnswerText(document, [&](std::wstring& text) {
        GetOwner().VerifyCondition(DtmOperation::FdtChannel);
        const std::wstring protocol = ToText(protocolId);
        std::wstring answer;
        if (GetCallback()) answer = GetCallback()->OnGetChannelParameters(id_, protocol);
        if (CStringUtilities::IsEqual(answer, L"UNSUPPORTED", true)) return;
        if (!answer.empty()) {
            text = answer;
        } else if (IsProtocolSupported(protocol)) {
            if (HasProperties()) text = GetCurrentParameters();
        } else {
            const IXMLDOMDocument2Ptr fresh = MakeParameters();
            LoadChannelProperties(fresh);
            CXMLUtilities::SetNodeValueByXPath(fresh, idPath, id_);
            LogWarning(L"Protocol is not supported. Did you forget to call AddSupportedProtocol()?");
            text = fresh->Getxml().str();
        }
    });
}

HRESULT CChannel::SetChannelParameters(BSTR, BSTR protocolId, BSTR document, VARIANT_BOOL* accepted) {
    return AcceptParameters(
        protocolId, document,
        CBaseException(FormatSourceLocation(), ErrorCode::ChannelParametersNotAccepted).GetErrorText(),
        accepted);
}

void CChannel::TakeParameters(const std::wstring&, const IXMLDOMDocument2Ptr& parameters) {
    StoreChannelProperties(parameters);
}
