/*
 * Hands documents and channels to the frame. A call from the frame runs inside one of the Answer
 * helpers, which keep the object alive through a RunningMethod and log exceptions; the work checks
 * the DTM's state before it asks the concrete DTM through its callbacks. The information document
 * is validated before it is returned, and adapted to the frame's FDT version if it fails. Channels
 * live in the dictionary from GetChannels, which the last methods fill, hand out and clear.
 */
#include "dtm/object/DTMBase.h"

#include "dtm/communication/Channel.h"
#include "dtm/documents/DTMInformationDocumentImpl.h"
#include "dtm/documents/DeviceType.h"
#include "dtm/documents/XMLTagFilter.h"
#include "dtm/runtime/Logger.h"
#include "dtm/runtime/Paths.h"
#include "dtm/runtime/XMLLoader.h"

namespace {

// A protocol id names a file of the frame's schema folder, never one outside of it.
bool IsFileName(const std::wstring& name) {
    return name.find_first_of(L"\\/") == std::wstring::npos && name.find(L"..") == std::wstring::npos;
}

}  // namespace

// The owner is held even when nothing is logged, since that keeps the object alive. The early
// return leaves location_ empty, which silences the record on return too. The destructor writes
// that record before owner_ is released, so dtm_ still exists then.
CDTMBase::RunningMethod::RunningMethod(CDTMBase& dtm, std::wstring_view name, const Place& place)
    : dtm_(dtm), owner_(dtm.owner_) {
    if (!GetLogger().Writes(LogLevel::LibraryTrace)) return;
    location_ = name.empty() ? FormatSourceLocation(place) : FormatSourceLocation(name, place);
    Record(L"comes");
}

void CDTMBase::RunningMethod::Record(std::wstring_view event) const {
    if (location_.empty()) return;
    GetLogger().Log(LogLevel::LibraryTrace, dtm_.GetTag(), location_,
                    std::wstring(event) + L" in state " + CDTMStateMachine::GetStateName(dtm_.GetState()));
}

// --- Documents for the frame ---

void CDTMBase::FitToFrame(std::wstring& text, void (CXMLTagFilter::*filter)(std::wstring&),
                          const Place& place) {
    // The first failure just leads to the filter. A second one goes to the caller, with the
    // filtered text left in place.
    try {
        GetXMLLoader().Validate({}, text, true);
    } catch (const CBaseException&) {
        (GetVersionExtender()->GetTagFilter()->*filter)(text);
        GetXMLLoader().Validate(FormatSourceLocation(place), text, true);
    }
}

std::wstring CDTMBase::BuildInformationXML() {
    std::wstring text = Callback_GetInformationXML();
    if (!text.empty()) return text;
    CDTMInformationDocumentImpl document;
    document.SetDTMStatus(this);
    Callback_GetDeviceIdentity(document);
    return document.GetXML();
}

HRESULT CDTMBase::_GetInformation(BSTR* document) {
    return AnswerText(document, [&](std::wstring& text) {
        // Failures are caught here as well, so that the trace below is still written. A text that
        // fails its last validation is returned all the same.
        LogFailures(GetTag(), [&] {
            VerifyCondition(DtmOperation::DtmInformation);
            text = BuildInformationXML();
            FitToFrame(text, &CXMLTagFilter::InformationDocument);
        });
        GetLogger().Log(LogLevel::LibraryTrace, GetTag(), FormatSourceLocation(), L"Returned information XML",
                        text);
    });
}

HRESULT CDTMBase::_GetDeviceIdentificationInformation(BSTR deviceType, BSTR protocolId, BSTR* document) {
    return AnswerText(document, [&](std::wstring& text) {
        VerifyCondition(DtmOperation::DtmInformation2);
        const auto tellFrame = [&](ErrorCode code) {
            SignalError(CBaseException(FormatSourceLocation(), code).GetErrorText());
        };
        const std::wstring protocol = ToText(protocolId);
        CDeviceType type(ToText(deviceType), this);
        if (!type.HasProtocol(protocol)) return tellFrame(ErrorCode::ProtocolNotSupported);
        if (!Callback_AcceptDeviceType(type)) return tellFrame(ErrorCode::DeviceTypeNotSupported);
        text = Callback_GetDeviceIdentificationInformation(type, protocol);
        // The text is already set, so a missing schema is told to the frame but the document is
        // still returned; the two refusals above leave it empty. IsFileName comes first, so that
        // no path is built from a name it refuses.
        if (!IsFileName(protocol) || !FileExists(CombinePath(GetSchemaPath(), protocol))) {
            tellFrame(ErrorCode::ProtocolSchemaNotFound);
        }
    });
}

void CDTMBase::LoadSchemas() {
    const std::wstring path = GetSchemaPath();
    if (!path.empty()) GetXMLLoader().AddSchemasFromDirectory(path, true);
}

// --- Channels ---

HRESULT CDTMBase::_GetChannels(IFdtChannelCollection** channels) {
    // Null is what the frame finds after a failure. The work tests the argument again, so that a
    // call without one is still recorded before E_POINTER is returned.
    if (channels) *channels = nullptr;
    const HRESULT result = Answer([&] {
        if (!channels) return;
        VerifyCondition(DtmOperation::DtmChannel);
        *channels = GetChannels().Detach();
    });
    return channels ? result : E_POINTER;
}

void CDTMBase::AddChannel(const std::wstring& name, IUnknown* channel) {
    const IChannelDictionaryPtr channels = GetChannels();
    if (!channels) return;
    const _bstr_t id(name);
    // The channel learns its id before it enters the dictionary. One without this interface is
    // added all the same.
    if (const IChannelConfigurationPtr configuration = channel) configuration->SetChannelId(id.GetBSTR());
    channels->Add(id.GetBSTR(), channel);
}

IFdtChannelPtr CDTMBase::CreateChannel(LONG kind, CDTMBase* owner, IChannelRequestHandler* handler,
                                       CChannelCallbackBase* callback, ULONG cookie) {
    return CChannel::Create(kind, owner, handler, callback, cookie);
}

IUnknownPtr CDTMBase::GetChannelCollection() {
    return GetChannels();
}

void CDTMBase::ClearChannels() {
    if (const IChannelDictionaryPtr channels = GetChannels()) channels->RemoveAll();
}
