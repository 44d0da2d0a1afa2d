#include "frame/app/ActuatorSession.h"

#include "frame/FdtDocuments.h"
#include "platform/com/Registry.h"
#include "platform/system/File.h"
#include "platform/system/Text.h"

namespace {

constexpr const wchar_t* handledCalls[] = {
    L"OnErrorMessage",       L"OnProgress",
    L"OnFunctionChanged",    L"OnUploadFinished",
    L"OnDownloadFinished",   L"OnPreparedToReleaseCommunication",
    L"OnOnlineStateChanged", L"OnPrint",
    L"SaveRequest",
};

}  // namespace

ActuatorSession::ActuatorSession(Host& host, const std::wstring& progId, std::wstring tag,
                                 std::wstring folder)
    : host_(host),
      folder_(std::move(folder)),
      dtm_(host.AddDtm(progId, std::move(tag))),
      channel_(MakeActuatorChannel(host)),
      dialogs_(host, [this](const std::wstring& text) { Tell(text); }) {
    channel_->actuator.busAddress = 1;  // where a new DTM looks for its device
    channel_->actuator.SetTag(ToUtf8(GetTag()));
    SHCreateDirectoryExW(nullptr, folder_.c_str(), nullptr);
    host_.savesOnRequest = false;  // into memory; here it goes into a file
    host_.OnCall(L"OnErrorMessage", [this](FrameCall& call) { Tell(call.arguments[1]); });
    host_.OnCall(L"OnProgress", [this](FrameCall& call) {
        if (!onProgress) return;
        onProgress({.title = call.arguments[1],
                    .percent = static_cast<int>(std::stol(call.arguments[2])),
                    .isShown = call.arguments[3] == L"1"});
    });
    for (const wchar_t* method : {L"OnFunctionChanged", L"OnOnlineStateChanged"}) {
        host_.OnCall(method, [this](FrameCall&) { TellChange(); });
    }
    for (const wchar_t* method : {L"OnUploadFinished", L"OnDownloadFinished"}) {
        host_.OnCall(method, [this](FrameCall& call) { FinishTransfer(call); });
    }
    host_.OnCall(L"OnPreparedToReleaseCommunication",
                 [this](FrameCall&) { Later([this] { FinishDisconnecting(); }); });
    host_.OnCall(L"OnPrint", [this](FrameCall& call) {
        Later([this, functionCall = call.arguments[1]] { Print(functionCall); });
    });
    host_.OnCall(L"SaveRequest", [this](FrameCall& call) {
        call.accepted = savesOnRequest;
        Later([this] {
            if (savesOnRequest && IsModified()) Save();
        });
    });
}

ActuatorSession::~ActuatorSession() {
    for (const wchar_t* method : handledCalls) host_.OnCall(method, nullptr);
}

void ActuatorSession::Later(std::function<void()> work) {
    host_.Post([work = std::move(work), lifetime = std::weak_ptr(lifetime_)] {
        if (!lifetime.expired()) work();
    });
}

void ActuatorSession::Tell(const std::wstring& text) const {
    if (onMessage) onMessage(text);
}

void ActuatorSession::TellChange() const {
    if (onChange) onChange();
}

// --- The stored data set ---

bool ActuatorSession::StartNew(const std::wstring& deviceType) {
    connection_ = Connection::None;  // of the DTM before
    return dtm_.Enter() && dtm_.Start(dtm_.FindDeviceType(deviceType)) &&
           dtm_.Ask(&IDtm::PrivateDialogEnabled, VARIANT_TRUE);
}

bool ActuatorSession::HasDataSet() const {
    return GetFileAttributesW(GetPath(GetTag() + L".dataset").c_str()) != INVALID_FILE_ATTRIBUTES;
}

bool ActuatorSession::Load() {
    std::string bytes;
    if (ReadWholeFile(GetPath(GetTag() + L".dataset"), bytes) != 0) return false;
    dtm_.dataSet.assign(bytes.begin(), bytes.end());
    isFileOld_ = false;
    connection_ = Connection::None;
    return dtm_.Load() && dtm_.Ask(&IDtm::PrivateDialogEnabled, VARIANT_TRUE);
}

bool ActuatorSession::Save() {
    const std::wstring path = GetPath(GetTag() + L".dataset");
    const std::wstring newPath = path + L".new";  // a full disk leaves what was saved before
    const bool isSaved =
        dtm_.Save() == S_OK &&
        WriteWholeFile(newPath, std::string(dtm_.dataSet.begin(), dtm_.dataSet.end())) == 0 &&
        MoveFileExW(newPath.c_str(), path.c_str(), MOVEFILE_REPLACE_EXISTING);
    isFileOld_ = !isSaved;
    if (!isSaved) {
        DeleteFileW(newPath.c_str());
        Tell(L"The data set could not be saved as " + path);
    }
    TellChange();
    return isSaved;
}

bool ActuatorSession::IsModified() const {
    const auto persist = dtm_.As<IPersistStreamInit>();
    return isFileOld_ || (persist && persist->IsDirty() == S_OK);
}

// --- The device ---

bool ActuatorSession::Connect() {
    if (connection_ != Connection::None || !dtm_.SetCommunication(channel_)) return false;
    connection_ = Connection::Connected;
    isActuatorKnown_ = false;
    TellChange();
    return true;
}

bool ActuatorSession::Disconnect() {
    if (connection_ != Connection::Connected) return false;
    connection_ = Connection::Releasing;  // before the DTM answers, which may be in its call
    if (!dtm_.Ask(&IDtm::PrepareToReleaseCommunication)) connection_ = Connection::Connected;
    TellChange();
    return connection_ == Connection::Releasing;
}

void ActuatorSession::FinishDisconnecting() {
    if (connection_ != Connection::Releasing) return;
    dtm_.Ask(&IDtm::ReleaseCommunication);
    connection_ = Connection::None;
    TellChange();
}

bool ActuatorSession::Request(Transfer transfer) {
    if (transfer_ != Transfer::None) return false;
    transfer_ = transfer;
    hasTransferSucceeded_ = false;
    const auto method = transfer == Transfer::Upload ? &IDtmOnlineParameter::UploadRequest
                                                     : &IDtmOnlineParameter::DownloadRequest;
    const std::wstring invokeId = L"transfer" + std::to_wstring(++lastInvoke_);
    const bool isAccepted = dtm_.Ask(method, invokeId, L"FDT");
    if (!isAccepted) transfer_ = Transfer::None;
    TellChange();
    return isAccepted;
}

void ActuatorSession::FinishTransfer(const FrameCall& call) {
    hasTransferSucceeded_ = call.arguments[1] == L"1";
    isActuatorKnown_ = isActuatorKnown_ || hasTransferSucceeded_;
    const std::wstring name = transfer_ == Transfer::Download ? L"Download" : L"Upload";
    transfer_ = Transfer::None;
    failure_ = hasTransferSucceeded_ ? L"" : name + L" failed";
    Tell(hasTransferSucceeded_ ? name + L" finished" : failure_);
    TellChange();
}

// --- The functions ---

std::vector<ActuatorSession::Function> ActuatorSession::GetFunctions() const {
    std::vector<Function> functions;
    for (const DtmFunction& function : dtm_.GetFunctions()) {
        const std::wstring progId =
            dtm_.Read(&IDtmActiveXInformation::GetActiveXProgId, FunctionCallDocument(function.id));
        CLSID classId;
        const bool isInstalled = host_.Offers(progId) || SUCCEEDED(CLSIDFromProgID(progId.c_str(), &classId));
        functions.push_back({function, !isInstalled               ? L"belongs to another product"
                                       : function.isEnabled       ? L""
                                       : dtm_.IsOpen(function.id) ? L"is open"
                                       : !IsConnected()           ? L"needs a connection"
                                       : !isActuatorKnown_        ? L"known after the upload"
                                                                  : L"not for this actuator"});
    }
    return functions;
}

std::wstring ActuatorSession::Open(LONG functionId) {
    const std::wstring page = dtm_.OpenControl(FunctionCallDocument(functionId));
    TellChange();
    return page;
}

void ActuatorSession::Print(const std::wstring& functionCall) {
    const std::wstring path =
        GetPath(GetTag() + L" documentation " + std::to_wstring(ReadFunctionId(functionCall)) + L".xml");
    const std::wstring document = dtm_.Read(&IDtmDocumentation::GetDocumentation, functionCall);
    const bool isSaved = !document.empty() && WriteWholeFile(path, ToUtf8(document)) == 0;
    Tell(isSaved ? L"Documentation saved as " + path : L"The documentation could not be saved.");
}
