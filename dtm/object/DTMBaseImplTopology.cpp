// The DTMs below the channels of this one, as the frame's project has them.

#include "dtm/object/DTMBaseImpl.h"
#include "dtm/runtime/CatchLadder.h"
#include "dtm/runtime/Logger.h"
#include "dtm/runtime/StringUtilities.h"
#include "dtm/runtime/XMLLoader.h"
#include "interfaces/FdtDtm.h"

namespace {

// Appends the text of every selected node.
void AppendValues(IXMLDOMDocument2* document, const wchar_t* query, std::vector<std::wstring>& values) {
    const IXMLDOMNodeListPtr nodes = document->selectNodes(query);
    while (const IXMLDOMNodePtr node = nodes->nextNode()) values.push_back(node->Gettext().str());
}

constexpr wchar_t childTags[] = L"//DtmSystemTag/@systemTag";

CBaseException CallRefused(const wchar_t* call, HRESULT result,
                           const std::source_location& place = std::source_location::current()) {
    return CBaseException(FormatSourceLocation(place), ErrorCode::FrameCallFailed,
                          std::wstring(call) + L" hr=" + std::to_wstring(result));
}

}  // namespace

IFdtTopologyPtr CDTMBaseImpl::GetTopology() {
    VerifyOutgoingCondition(OutgoingCall::FdtTopology);
    return GetContainer();
}

IFdtTopologyPtr CDTMBaseImpl::RequireTopology() {
    if (IFdtTopologyPtr frame = GetTopology()) return frame;
    throw CBaseException(FormatSourceLocation(), ErrorCode::InterfaceNotSupported, L"IFdtTopology");
}

IFdtChannelPtr CDTMBaseImpl::FindChannelByName(const std::wstring& name) {
    const IChannelDictionaryPtr channels = channels_;
    const _variant_t key{_bstr_t(name)};
    IUnknownPtr channel;
    if (SUCCEEDED(channels->GetItem(key, &channel)) && channel) return channel;
    throw CBaseException(FormatSourceLocation(), ErrorCode::ChannelNotFound);
}

_bstr_t CDTMBaseImpl::GetOwnChannelPath(const std::wstring& channelName) {
    _bstr_t path;
    FindChannelByName(channelName)->GetChannelPath(path.GetAddress());
    return path;
}

bool CDTMBaseImpl::IsProtocolRequired(const std::wstring& childSystemTag, const std::wstring& protocolId) {
    const std::wstring tag = GetTag();
    const IUnknownPtr dtm = GetDTMForSystemTag(childSystemTag);
    bool required = false;
    LogFailures(tag, [&] {
        const IDtmParameterPtr child = dtm;
        _bstr_t parameters;
        if (!child || FAILED(child->GetParameters(_bstr_t(L"FDT").GetBSTR(), parameters.GetAddress())))
            return;
        const std::wstring protocols = CDeviceType(parameters.str(), this).ExtractRequiredProtocols();
        const IXMLDOMDocument2Ptr document =
            GetXMLLoader().LoadFromString(protocols, true, GetNullNamespaceManager());
        GetLogger().Log(LogLevel::LibraryTrace, tag, FormatSourceLocation(),
                        L"Required protocols of the child DTM", document->Getxml().view());
        std::vector<std::wstring> ids;
        AppendValues(document, L"//fdt:BusCategory/@busCategory", ids);
        for (const std::wstring& id : ids) required |= CStringUtilities::IsEqual(id, protocolId, true);
    });
    if (dtm) ReleaseDTMForSystemTag(childSystemTag);
    return required;
}

void CDTMBaseImpl::GetLinkedDTMs(const std::wstring& systemTag, const std::wstring& channelPath,
                                 std::vector<std::wstring>& systemTags) {
    const std::wstring tag = GetTag();
    LogFailures(tag, [&] {
        const IFdtTopologyPtr frame = GetTopology();
        if (!frame) {
            GetLogger().Log(LogLevel::Warning, tag, FormatSourceLocation(),
                            L"Container application does not suppoert IFdtTopology");
            return;
        }
        _bstr_t children;
        const HRESULT result = frame->GetChildNodes(_bstr_t(systemTag).GetBSTR(),
                                                    _bstr_t(channelPath).GetBSTR(), children.GetAddress());
        if (FAILED(result)) {
            GetLogger().Log(LogLevel::Warning, tag, FormatSourceLocation(),
                            L"IFdtContainer::GetChildNodes failed!", std::to_wstring(result));
            return;
        }
        AppendValues(GetXMLLoader().LoadFromString(children, true, GetFdtCommonNamespaceManager()), childTags,
                     systemTags);
    });
}

void CDTMBaseImpl::GetChildren(const std::wstring& channelName, std::vector<std::wstring>& systemTags) {
    ConvertFailures([&] {
        const IFdtTopologyPtr frame = RequireTopology();
        const _bstr_t path = GetOwnChannelPath(channelName);
        _bstr_t children;
        const HRESULT result =
            frame->GetChildNodes(_bstr_t(GetSystemTag()).GetBSTR(), path.GetBSTR(), children.GetAddress());
        if (FAILED(result)) throw CallRefused(L"IFdtTopology::GetChildren", result);
        AppendValues(GetXMLLoader().LoadFromString(children, false, GetNullNamespaceManager()), childTags,
                     systemTags);
    });
}

void CDTMBaseImpl::DeleteChild(const std::wstring& channelName, const std::wstring& childSystemTag) {
    ConvertFailures([&] {
        const IFdtTopologyPtr frame = RequireTopology();
        const _bstr_t path = GetOwnChannelPath(channelName);
        VARIANT_BOOL deleted = VARIANT_FALSE;
        const HRESULT result =
            frame->DeleteChild(_bstr_t(childSystemTag).GetBSTR(), path.GetBSTR(), &deleted);
        if (FAILED(result) || deleted != VARIANT_TRUE)
            throw CallRefused(L"IFdtTopology::DeleteChild", result);
    });
}

std::wstring CDTMBaseImpl::CreateChild(const std::wstring& channelName, const std::wstring& description) {
    return ConvertFailures([&] {
        const IFdtTopologyPtr frame = RequireTopology();
        const _bstr_t path = GetOwnChannelPath(channelName);
        _bstr_t systemTag;
        const HRESULT result =
            frame->CreateChild(_bstr_t(description).GetBSTR(), path.GetBSTR(), systemTag.GetAddress());
        if (FAILED(result) || !systemTag) throw CallRefused(L"IFdtTopology::CreateChild", result);
        return systemTag.str();
    });
}
