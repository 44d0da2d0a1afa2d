#include "DeviceModel/Profibus/ProfibusProcessChannel.h"

#include "dtm/communication/ChannelCallbackBase.h"
#include "dtm/object/DTMBase.h"
#include "dtm/runtime/Conversions.h"
#include "dtm/runtime/Paths.h"
#include "dtm/runtime/StringUtilities.h"
#include "dtm/runtime/XMLLoader.h"
#include "dtm/runtime/XMLUtilities.h"
#include "platform/system/Text.h"

namespace {

constexpr wchar_t versionNamePath[] = L"//FDTChannelType/fdt:VersionInformation/@name";

std::wstring GetText(IXMLDOMNode* document, const wchar_t* path) {
    return CXMLUtilities::GetNodeValue(document, path, false);
}

}  // namespace

CProfibusProcessChannel::CProfibusProcessChannel() {
    static const ParameterDocument empty = MakeDocument(MakeParameters());
    documents_[defaultDocument] = empty;
}

HRESULT CProfibusProcessChannel::GetChannelKind(LONG* kind) {
    if (!kind) return E_POINTER;
    *kind = 4;  // a process value
    return S_OK;
}

HRESULT CProfibusProcessChannel::GetChannelPath(BSTR* path) {
    return AnswerText(path, [&](std::wstring& text) {
        GetOwner().VerifyCondition(DtmOperation::FdtChannel);
        text = CombineWithSlash(GetOwner().GetSystemTag(), id_);
    });
}

// --- Stored properties ---

std::wstring CProfibusProcessChannel::GetPropertyKey(const std::wstring& channelId,
                                                     const std::wstring& protocolId,
                                                     const Property& property) {
    return L"ChannelProperty::" + channelId + L"::" + protocolId + L"::" + property.name;
}

CProfibusProcessChannel::StoredProperties CProfibusProcessChannel::ReadStoredProperties(
    IRepository& repository, const std::wstring& channelId, const std::wstring& protocolId) {
    const auto read = [&](const Property& property) -> std::wstring {
        try {
            return _bstr_t(repository.GetItem(GetPropertyKey(channelId, protocolId, property))).str();
        } catch (const std::exception&) {
            return {};  // the data set never had it
        }
    };
    return {read(tag), read(protection), read(frameTag)};
}

void CProfibusProcessChannel::StoreChannelProperties(const std::wstring& protocolId) {
    if (id_.empty()) return;  // SetChannelId stores them
    const auto store = [&](const Property& property, const std::wstring& value) {
        GetRepository().SetItem(GetPropertyKey(id_, protocolId, property), _variant_t(_bstr_t(value)));
    };
    store(tag, documents_[protocolId].tag);
    store(protection, CConversions::to_string(protected_));
    store(frameTag, frameTag_);
}

HRESULT CProfibusProcessChannel::SetChannelId(BSTR id) {
    LogFailures([&] {
        const std::wstring newId = ToText(id);
        if (newId == id_) return;
        if (!id_.empty()) {
            LogWarning(L"Channel ID ignored. Already set!", newId);
            return;
        }
        id_ = newId;
        for (const auto& [protocolId, document] : documents_) StoreChannelProperties(protocolId);
    });
    return S_OK;
}

HRESULT CProfibusProcessChannel::IsChannelProtected(VARIANT_BOOL* result) {
    return AnswerFlag(result, [&] { return protected_; });
}

HRESULT CProfibusProcessChannel::GetChannelTag(BSTR* channelTag) {
    return AnswerText(channelTag, [&](std::wstring& text) {
        text = _bstr_t(GetRepository().GetItem(GetPropertyKey(id_, defaultDocument, tag))).str();
    });
}

HRESULT CProfibusProcessChannel::SetChannelTag(BSTR channelTag) {
    const std::wstring newTag = ToText(channelTag);
    if (CStringUtilities::Contains(newTag, L"/")) return ResultOf(ErrorCode::InvalidTagCharacter);
    LogFailures([&] {
        StoreDefaultTag(newTag);
        PublishProperties();
    });
    return S_OK;
}

void CProfibusProcessChannel::StoreDefaultTag(const std::wstring& newTag) {
    documents_[defaultDocument].tag = newTag;
    StoreChannelProperties(defaultDocument);
}

// --- Documents ---

IXMLDOMDocument2Ptr CProfibusProcessChannel::LoadParameters(const std::wstring& text, bool againstSchema) {
    const IXMLDOMDocument2Ptr parameters = ValidateChannelParameters(text, againstSchema);
    if (!parameters->selectSingleNode(L"/FDT/*[@fdt:id]")) {
        throw CBaseException(FormatSourceLocation(), ErrorCode::InvalidXmlFormat, text);
    }
    return parameters;
}

bool CProfibusProcessChannel::IsRefusedByProtection(IXMLDOMDocument2* parameters) const {
    return CConversions::to_bool(GetText(parameters, protection.path)) && protected_;
}

IXMLDOMDocument2Ptr CProfibusProcessChannel::CheckParameters(const std::wstring& text) {
    const IXMLDOMDocument2Ptr parameters = LoadParameters(text, true);
    if (IsRefusedByProtection(parameters)) {
        throw CBaseException(FormatSourceLocation(), ErrorCode::ChannelProtected);
    }
    return parameters;
}

void CProfibusProcessChannel::TakeParameters(const std::wstring& protocolId,
                                             const IXMLDOMDocument2Ptr& parameters) {
    // Documents of the basic schema usually have neither of the two.
    if (parameters->selectSingleNode(protection.path)) {
        protected_ = CConversions::to_bool(GetText(parameters, protection.path));
    }
    if (parameters->selectSingleNode(frameTag.path)) frameTag_ = GetText(parameters, frameTag.path);

    const ParameterDocument& document = documents_[protocolId] = MakeDocument(parameters);
    documents_[defaultDocument].tag = document.tag;
    versionName_ = GetText(parameters, versionNamePath);
    for (const auto& [key, document] : documents_) StoreChannelProperties(key);
}

CProfibusProcessChannel::ParameterDocument CProfibusProcessChannel::MakeDocument(
    IXMLDOMDocument2* parameters) {
    return {ToUtf8(parameters->Getxml().view()), GetText(parameters, tag.path)};
}

std::wstring CProfibusProcessChannel::GetDocument(const std::wstring& protocolId) const {
    const ParameterDocument& document = documents_.at(protocolId);
    const IXMLDOMDocument2Ptr parameters =
        GetXMLLoader().LoadFromString(FromUtf8(document.text), false, GetNullNamespaceManager());
    const auto set = [&](const wchar_t* path, const std::wstring& value) {
        CXMLUtilities::SetNodeValueByXPath(parameters, path, value);
    };
    set(idPath, id_);
    set(tag.path, document.tag);
    set(protection.path, CConversions::to_string(protected_));
    set(frameTag.path, frameTag_);
    if (protocolId == defaultDocument) set(versionNamePath, versionName_);
    return parameters->Getxml().str();
}

bool CProfibusProcessChannel::InternalSetChannelParameters(const std::wstring& protocolId,
                                                           const std::wstring& document) {
    bool accepted = false;
    LogFailures([&] {
        const IXMLDOMDocument2Ptr parameters = LoadParameters(document, true);
        accepted = IsProtocolSupported(protocolId);
        if (accepted) {
            TakeParameters(protocolId, parameters);
        } else {
            LogWarning(L"Protocol is not supported. Did you forget to call AddSupportedProtocol()?",
                       protocolId);
        }
    });
    return accepted;
}

HRESULT CProfibusProcessChannel::SetParameterXML(BSTR document) {
    if (!HasProperties()) return ResultOf(ErrorCode::NotInitialized);
    HRESULT result = ResultOf(ErrorCode::InvalidXmlFormat);
    LogFailures([&] {
        const IXMLDOMDocument2Ptr parameters = LoadParameters(ToText(document), false);
        if (IsRefusedByProtection(parameters)) {
            result = ResultOf(ErrorCode::ChannelProtected);
            return;
        }
        TakeParameters(defaultDocument, parameters);
        PublishProperties();
        result = S_OK;
    });
    return result;
}

HRESULT CProfibusProcessChannel::GetParameterXML(BSTR* document) {
    if (!document) return E_POINTER;
    if (!HasProperties()) return ResultOf(ErrorCode::NotInitialized);
    return AnswerText(document, [&](std::wstring& text) { text = GetDocument(defaultDocument); });
}

HRESULT CProfibusProcessChannel::GetChannelParameters(BSTR, BSTR protocolId, BSTR* document) {
    return AnswerText(document, [&](std::wstring& text) {
        GetOwner().VerifyCondition(DtmOperation::FdtChannel);
        const std::wstring protocol = ToText(protocolId);
        if (GetCallback()) text = GetCallback()->OnGetChannelParameters(id_, protocol);
        if (!text.empty()) return;
        if (!IsProtocolSupported(protocol)) {
            LogWarning(L"Protocol is not supported. Did you forget to call AddSupportedProtocol()?",
                       protocol);
            const IXMLDOMDocument2Ptr basic = MakeParameters();
            CXMLUtilities::SetNodeValueByXPath(basic, idPath, id_);
            CXMLUtilities::SetNodeValueByXPath(basic, tag.path, documents_[defaultDocument].tag);
            text = basic->Getxml().str();
            return;
        }
        const bool isThere = documents_.contains(protocol);
        if (!isThere) {
            LogWarning(
                L"Protocol specific parameter document not found. Use the default parameter document. Did "
                L"you "
                L"forget to call SetChannelParameters()?",
                protocol);
        }
        text = GetDocument(isThere ? protocol : defaultDocument);
    });
}

HRESULT CProfibusProcessChannel::SetChannelParameters(BSTR, BSTR protocolId, BSTR document,
                                                      VARIANT_BOOL* accepted) {
    return AcceptParameters(protocolId, document, L"SetChannelParameters failed!", accepted);
}
