#include "frame/app/Tour.h"

#include <algorithm>

#include "interfaces/ActuatorParameters.h"
#include "interfaces/PlendorSatellite.h"
#include "interfaces/Quorvane.h"
#include "interfaces/UINotifications.h"
#include "platform/system/File.h"
#include "platform/window/Picture.h"
#include "platform/xml/Dom.h"

namespace {

constexpr DWORD patience = 120000;  // for a step, in milliseconds
constexpr DWORD lastWords = 200;
constexpr LONG offlineDataSet = 1;
using ActuatorParameter::deadband;
constexpr BYTE deadbandRecord = 3;
constexpr BYTE commandRecord = 26;
constexpr DWORD exposure = 10000;  // of the pictures, in milliseconds
constexpr LONG applyEdits = 2;
constexpr wchar_t invokeId[] = L"tour";

std::wstring Count(std::size_t count, const wchar_t* things) {
    return std::to_wstring(count) + L" " + things;
}

}  // namespace

Tour::Tour(ActuatorSession& session, StepReport& report)
    : session_(session), report_(report), dtm_(session.GetDtm()) {
    session_.onMessage = [this](const std::wstring& text) { report_.Note(text); };
    session_.onProgress = [this](const ActuatorSession::Progress& progress) {
        if (progress.isShown) report_.ShowProgress(progress.percent);
    };
    session_.GetChannel().onRequest = [this](DeviceRequest& request) {
        if (request.kind == DeviceRequest::Kind::Read) read_.insert(request.index);
        if (request.kind == DeviceRequest::Kind::Write) written_.insert(request.index);
    };
}

Tour::~Tour() {
    StopListening();
    session_.onMessage = nullptr;
    session_.onProgress = nullptr;
    session_.GetChannel().onRequest = nullptr;
}

bool Tour::Run() {
    return Do(L"connect", [this] { return Connect(); }) && Do(L"upload", [this] { return Upload(); }) &&
           Do(L"change", [this] { return ChangeDeadband(); }) &&
           Do(L"download", [this] { return Download(); }) &&
           Do(L"datalog", [this] { return SaveDatalogger(); }) &&
           Do(L"EEPROM", [this] { return SaveEeprom(); }) && Do(L"save", [this] { return SaveAndReopen(); });
}

bool Tour::Do(const wchar_t* step, const std::function<Outcome()>& work) {
    read_.clear();
    written_.clear();
    report_.Begin(step);
    const Outcome outcome = work();
    // The DTM tells its user interfaces of a failure first, and then the frame why.
    if (!outcome.success) session_.GetHost().RunFor(lastWords);
    report_.End(outcome.success, outcome.text);
    return outcome.success;
}

// --- The steps ---

Tour::Outcome Tour::Connect() {
    Listen(L"PemrithExtract.UICtrl.Upload");
    const bool isConnected = session_.Connect() && WaitForNotice({UI_NOTIFY_IDENTITY_CHECK_END}) &&
                             notices_[UI_NOTIFY_IDENTITY_CHECK_END] == L"1";
    StopListening();
    return {isConnected, isConnected ? L"identity confirmed" : L"the actuator was not confirmed"};
}

bool Tour::RunTransfer(ActuatorSession::Transfer transfer) {
    return session_.Request(transfer) &&
           session_.GetHost().RunUntil(
               [this] { return session_.GetTransfer() == ActuatorSession::Transfer::None; }, patience) &&
           session_.HasTransferSucceeded();
}

Tour::Outcome Tour::Upload() {
    const bool isDone = RunTransfer(ActuatorSession::Transfer::Upload);
    return {isDone, isDone ? Count(read_.size(), L"records read") : L"failed"};
}

Tour::Outcome Tour::ChangeDeadband() {
    const std::wstring before = ReadDeadband();
    const std::wstring value = before == L"6.5 %" ? L"5.0" : L"6.5";
    const std::wstring refusal =
        dtm_.Read(&IParameterAccess::SetEngineeringValue, offlineDataSet, deadband, value);
    if (!refusal.empty()) return {false, refusal};
    const bool isApplied = dtm_.Ask(&IParameterAccess::ManageEditSession, offlineDataSet, applyEdits, L"") &&
                           session_.GetHost().RunUntil(
                               [this] { return ReadAttribute(deadband, L"modified") == L"0"; }, patience);
    return {isApplied, isApplied ? L"Deadband " + before + L" -> " + ReadDeadband() : L"not applied"};
}

Tour::Outcome Tour::Download() {
    const Actuator& actuator = session_.GetChannel().actuator;
    const ULONG before = ToNumber(actuator.Read(0, deadbandRecord));
    const bool isDone = RunTransfer(ActuatorSession::Transfer::Download);
    const ULONG after = ToNumber(actuator.Read(0, deadbandRecord));
    return {isDone, isDone ? Count(written_.size(), L"written, record 3: ") + std::to_wstring(before) +
                                 L" -> " + std::to_wstring(after)
                           : L"failed"};
}

Tour::Outcome Tour::SaveDatalogger() {
    return SaveFile(L"PemrithExtract.UICtrl.Upload", L".dfg", UI_NOTIFY_DATALOGGER_UPLOAD_DONE,
                    UI_NOTIFY_DATALOGGER_UPLOAD_FAILED, UI_NOTIFY_DATALOGGER_UPLOAD_CANCELLED,
                    &ITalvexActuatorDTMAccess::UploadDataloggerRequest);
}

Tour::Outcome Tour::SaveEeprom() {
    return SaveFile(L"Simbrel.UICtrl.Upload", L".ucf", UI_NOTIFY_EEPROM_UPLOAD_DONE,
                    UI_NOTIFY_EEPROM_UPLOAD_FAILED, UI_NOTIFY_EEPROM_UPLOAD_CANCELLED,
                    &ITalvexActuatorDTMAccess::UploadEepromRequest);
}

Tour::Outcome Tour::SaveFile(const std::wstring& controlId, const wchar_t* extension, LONG done, LONG failed,
                             LONG cancelled,
                             HRESULT (ITalvexActuatorDTMAccess::*request)(BSTR, VARIANT_BOOL*)) {
    const std::wstring name = session_.GetTag() + extension;
    const std::wstring path = session_.GetPath(name);
    Listen(controlId);
    const bool isDone =
        dtm_.Ask(request, path) && WaitForNotice({done, failed, cancelled}) && notices_.contains(done);
    StopListening();
    std::string bytes;
    if (!isDone || ReadWholeFile(path, bytes) != 0) return {false, name + L" was not saved"};
    return {true, name + L", " + Count(bytes.size(), L"bytes")};
}

Tour::Outcome Tour::SaveAndReopen() {
    const std::wstring before = ReadDeadband();
    if (!session_.Save()) return {false, L"the data set could not be saved"};
    if (!Disconnect() || !dtm_.Release()) return {false, L"the DTM could not be released"};
    if (!session_.Load()) return {false, L"the data set could not be opened again"};
    const std::wstring after = ReadDeadband();
    return {before == after, Count(dtm_.dataSet.size(), L"bytes, opened again: Deadband ") + after};
}

bool Tour::Disconnect() {
    return session_.Disconnect() &&
           session_.GetHost().RunUntil([this] { return !session_.IsConnected(); }, patience);
}

// --- Pictures ---

bool Tour::SavePictures() {
    if (!Do(L"connect", [this] { return Connect(); })) return false;
    const bool areOpen = Do(L"pages", [this] { return OpenPages(); });
    // The control system opens the valve, so that there is something to see.
    session_.GetChannel().actuator.Write(0, commandRecord, ToBytes(ActuatorCommand::open, 2));
    session_.GetHost().RunFor(exposure);
    bool areSaved = true;
    for (const Page& page : pages_) {
        areSaved = Do(L"picture", [&] { return SavePicture(page); }) && areSaved;
    }
    pages_.clear();
    return areOpen && areSaved;
}

Tour::Outcome Tour::OpenPages() {
    for (const ActuatorSession::Function& function : session_.GetFunctions()) {
        if (!function.obstacle.empty()) continue;
        const std::wstring invokeId = session_.Open(function.id);
        if (invokeId.empty()) return {false, function.label + L" could not be opened"};
        pages_.push_back({function.label, invokeId});
    }
    return {true, Count(pages_.size(), L"open")};
}

Tour::Outcome Tour::SavePicture(const Page& page) {
    const std::wstring name = page.label + L".png";
    const bool isSaved = SaveWindowAsPng(dtm_.FindWindowOfControl(page.invokeId), session_.GetPath(name));
    const bool isClosed = dtm_.CloseControl(page.invokeId);
    return {isSaved && isClosed, !isSaved   ? name + L" was not saved"
                                 : isClosed ? name
                                            : page.label + L" could not be closed"};
}

// --- What the DTM tells ---

void Tour::Listen(const std::wstring& controlId) {
    notices_.clear();
    CComObject<NotificationControl>::CreateInstance(control_);
    control_->onUpdate = [this](LONG kind, const std::wstring& text) {
        notices_[kind] = text;
        if (kind == UI_NOTIFY_DATALOGGER_PROGRESS) report_.ShowProgress(static_cast<int>(std::stol(text)));
    };
    dtm_.Ask(&IDTMBaseServices::RegisterActiveXControl, controlId, invokeId,
             static_cast<IDtmActiveXControl*>(control_.GetInterfacePtr()), VARIANT_FALSE);
}

void Tour::StopListening() {
    if (!control_) return;
    dtm_.Ask(&IDTMBaseServices::UnregisterActiveXControl, invokeId, VARIANT_FALSE);
    control_->onUpdate = nullptr;
    control_.Release();
}

bool Tour::WaitForNotice(std::initializer_list<LONG> kinds) {
    return session_.GetHost().RunUntil(
        [&] { return std::ranges::any_of(kinds, [this](LONG kind) { return notices_.contains(kind); }); },
        patience);
}

// --- The stored data set ---

std::wstring Tour::ReadAttribute(LONG parameterId, const wchar_t* attribute) const {
    LONG type = 0;
    IXMLDOMDocument2Ptr description;
    description.CreateInstance(CLSID_DOMDocument30);
    description->loadXML(
        _bstr_t(dtm_.Read(&IParameterAccess::GetParameterDescription, offlineDataSet, parameterId, &type)));
    const IXMLDOMNodePtr found = description->selectSingleNode(_bstr_t(std::wstring(L"//@") + attribute));
    return found ? found->Gettext().str() : std::wstring();
}

std::wstring Tour::ReadDeadband() const {
    return ReadAttribute(deadband, L"value") + L" " + ReadAttribute(deadband, L"unit");
}
