#include "dtm/communication/ChannelBase.h"

#include <algorithm>

#include "dtm/communication/ChannelCallbackBase.h"
#include "dtm/object/DTMBase.h"
#include "dtm/runtime/FdtEnumerations.h"
#include "dtm/runtime/Logger.h"
#include "dtm/runtime/StringUtilities.h"
#include "dtm/runtime/XMLLoader.h"
#include "dtm/runtime/XMLUtilities.h"

namespace {

constexpr wchar_t protocolsTemplate[] =
    L"<?xml version='1.0'?><FDT xmlns='x-schema:DTMProtocolsSchema.xml' "
    L"xmlns:fdt='x-schema:FDTDataTypesSchema.xml'>"
    L"<fdt:BusCategories></fdt:BusCategories></FDT>";

constexpr wchar_t parametersTemplate[] =
    L"<?xml version='1.0'?><FDT xmlns='x-schema:FDTBasicChannelParameterSchema.xml' "
    L"xmlns:fdt='x-schema:FDTDataTypesSchema.xml'><FDTChannelType><fdt:VersionInformation name='' "
    L"/></FDTChannelType>"
    L"<FDTBasicChannel fdt:tag='CHANNEL_TAG' fdt:id='CHANNEL_ID' /></FDT>";

}  // namespace

HRESULT CChannelBase::ResultOf(ErrorCode code) {
    return static_cast<HRESULT>(0x80040000 | static_cast<WORD>(code));
}

// --- Owner and callback ---

void CChannelBase::SetOwner(CDTMBase* owner, CChannelCallbackBase* callback) {
    ownerLifetime_ = owner->GetLifetime();
    owner_ = owner;
    callback_ = callback;
}

CDTMBase& CChannelBase::GetOwner() const {
    if (!HasOwner()) throw CBaseException(FormatSourceLocation(), ErrorCode::NotInitialized);
    return *owner_;
}

CChannelCallbackBase* CChannelBase::GetCallback() const {
    GetOwner();
    return callback_;
}

IRepository& CChannelBase::GetRepository() const {
    return *GetOwner().GetPersistenceManager()->GetRepository();
}

void CChannelBase::PublishProperties() const {
    GetOwner().GetPersistenceManager()->Publish({.notifyFrame = false});
}

std::wstring CChannelBase::GetOwnerTag() const {
    return HasOwner() ? owner_->GetTag() : std::wstring();
}

IUnknownPtr CChannelBase::HoldOwner() const {
    return HasOwner() ? owner_->GetOwner() : nullptr;
}

void CChannelBase::LogWarning(const std::wstring& message, const std::wstring& details,
                              const Place& place) const {
    GetLogger().Log(LogLevel::Warning, GetOwnerTag(), FormatSourceLocation(place), message, details);
}

// --- Identity and protocols ---

HRESULT CChannelBase::GetChannelId(BSTR* id) {
    return AnswerText(id, [&](std::wstring& text) { text = id_; });
}

HRESULT CChannelBase::AddSupportedProtocol(BSTR protocolId, BSTR protocolName) {
    LogFailures([&] { protocols_.push_back({ToText(protocolId), ToText(protocolName)}); });
    return S_OK;
}

HRESULT CChannelBase::GetSupportedProtocolsXML(BSTR* document) {
    if (!document) return E_POINTER;
    if (protocols_.empty()) return ResultOf(ErrorCode::NotInitialized);
    return AnswerText(document, [&](std::wstring& text) {
        const IXMLDOMDocument2Ptr answer =
            GetXMLLoader().LoadFromString(protocolsTemplate, false, GetNullNamespaceManager());
        const IXMLDOMNodePtr categories = answer->selectSingleNode(L"//fdt:BusCategories");
        for (const auto& [id, name] : protocols_) {
            categories
                ->appendChild(
                    CXMLUtilities::CreateElement(answer, L"fdt:BusCategory", FDT_DATA_TYPES,
                                                 {{L"busCategory", id}, {L"busCategoryName", name}}))
                ->appendChild(CXMLUtilities::CreateElement(
                    answer, L"fdt:CommunicationTypeEntry", FDT_DATA_TYPES,
                    {{L"communicationType", CommunicationTypeToText(CommunicationType::Supported)}}));
        }
        text = answer->Getxml().str();
        GetXMLLoader().Validate(L"CChannelBase::GetSupportedProtocolsXML", text, true);
    });
}

bool CChannelBase::IsProtocolSupported(const std::wstring& protocolId) {
    return std::ranges::any_of(protocols_, [&](const Protocol& protocol) {
        return CStringUtilities::IsEqual(protocol.id, protocolId, true);
    });
}

// --- Parameters ---

IXMLDOMDocument2Ptr CChannelBase::MakeParameters() {
    return GetXMLLoader().LoadFromString(parametersTemplate, false, GetNullNamespaceManager());
}

IXMLDOMDocument2Ptr CChannelBase::ValidateChannelParameters(const std::wstring& text, bool againstSchema) {
    const IXMLDOMDocument2Ptr document =
        GetXMLLoader().LoadFromString(text, againstSchema, GetNullNamespaceManager());
    const std::wstring channelTag = CXMLUtilities::GetNodeValue(document, tag.path, false);
    if (CStringUtilities::Contains(channelTag, L"/")) {
        throw CBaseException(FormatSourceLocation(), ErrorCode::InvalidTagCharacter, channelTag);
    }
    return document;
}

IXMLDOMDocument2Ptr CChannelBase::CheckParameters(const std::wstring& text) {
    return ValidateChannelParameters(text, true);
}

HRESULT CChannelBase::AcceptParameters(BSTR protocolId, BSTR document, const std::wstring& refusal,
                                       VARIANT_BOOL* accepted, const Place& place) {
    const IUnknownPtr dtm = HoldOwner();
    bool locked = false;
    const HRESULT result = AnswerFlag(
        accepted,
        [&] {
            CDTMBase& owner = GetOwner();
            owner.VerifyCondition(DtmOperation::FdtChannel);
            locked = owner.GetPersistenceManager()->LockForChange();
            if (!locked) throw CBaseException(FormatSourceLocation(), ErrorCode::DataSetNotLocked);
            const std::wstring text = ToText(document);
            const std::wstring protocol = ToText(protocolId);
            const IXMLDOMDocument2Ptr parameters = CheckParameters(text);
            if (CXMLUtilities::GetNodeValue(parameters, idPath, false) != id_) {
                throw CBaseException(FormatSourceLocation(), ErrorCode::InvalidXmlFormat, text);
            }
            if (GetCallback() && !GetCallback()->OnSetChannelParameters(id_, protocol, text)) {
                throw CBaseException(FormatSourceLocation(), ErrorCode::ChannelParametersNotAccepted, id_);
            }
            if (!IsProtocolSupported(protocol)) {
                throw CBaseException(FormatSourceLocation(), ErrorCode::ProtocolNotSupported, protocol);
            }
            TakeParameters(protocol, parameters);
            owner.LockPublishUnlockSequence();
            return true;
        },
        place);
    if (!accepted || !HasOwner()) return result;
    if (locked) LogFailures([&] { owner_->GetPersistenceManager()->Unlock(); });
    if (*accepted != VARIANT_TRUE) owner_->SignalError(refusal);
    return result;
}
