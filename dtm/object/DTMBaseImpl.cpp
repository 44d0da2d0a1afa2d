#include "dtm/object/DTMBaseImpl.h"

#include "dtm/object/DTMBase.h"
#include "dtm/runtime/CatchLadder.h"
#include "dtm/runtime/FdtEnumerations.h"
#include "dtm/runtime/GIT.h"
#include "dtm/runtime/LanguageSupport.h"
#include "dtm/runtime/Logger.h"
#include "dtm/runtime/MessageDecoupler.h"
#include "dtm/runtime/Paths.h"
#include "dtm/runtime/XMLLoader.h"
#include "platform/com/Apartment.h"
#include "platform/com/ClassObject.h"

namespace {

constexpr DWORD anyContext = 0x17;
constexpr wchar_t satelliteLibrary[] = L"NorvixSatellite_01.dll";

// DTM objects of the process; the last one takes the schemas and texts with it.
std::atomic<LONG> initializeCount = 0;

IChannelDictionaryPtr CreateChannelDictionary() {
    IUnknownPtr object;
    if (FAILED(object.CreateInstance(CLSID_ChannelDictionary, nullptr, anyContext))) return nullptr;
    if (FAILED(OleRun(object))) return nullptr;
    return object;
}

HRESULT RegisterSatellite(const std::wstring& folder) {
    return RegisterModule(CombinePath(folder, satelliteLibrary).c_str());
}

}  // namespace

CDTMBaseImpl::CDTMBaseImpl() = default;
CDTMBaseImpl::~CDTMBaseImpl() {
    GetLogger().Log(LogLevel::LibraryTrace, {}, FormatSourceLocation(), {});
}

bool CDTMBaseImpl::CreateHiddenWindow(std::function<void()> released) {
    decoupler_ = std::make_unique<CMessageDecoupler>();
    return decoupler_->CreateHiddenWindow(std::move(released));
}

bool CDTMBaseImpl::PostReleaseMessage() {
    return decoupler_ && decoupler_->PostReleaseMessage();
}

bool CDTMBaseImpl::PostWork(std::function<void()> work) {
    return decoupler_ && decoupler_->PostMessage(std::move(work));
}

void CDTMBaseImpl::CloseHiddenWindow() {
    decoupler_ = nullptr;
}

void CDTMBaseImpl::InitializeServices(CDTMBase* owner, HMODULE module) {
    ++initializeCount;
    initialized_ = true;
    linkedDTMs_.SetOwnerCallback(this);
    SelfRegistration(module);
    channels_ = OnCreateChannelCollection();
    persistenceManager_.SetCollaborators(this, this, this, owner, &persistenceAdapter_);
    parameterDocument_.Initialize(owner, {});
    functionManager_.CreateFunctionsDocument(this, this, &uiManager_, owner);
    uiManager_.Initialize(this, this, this);
    onlineStateObserver_.Subscribe(&stateMachine_.GetTracker(), this, this, &uiManager_, decoupler_.get());
    SetFdtVersion(FdtVersion::Fdt_1_2);
}

void CDTMBaseImpl::TerminateServices() {
    if (!initialized_ || terminated_.exchange(true)) return;
    GetLogger().Log(LogLevel::LibraryTrace, GetTag(), FormatSourceLocation(), {});
    uiManager_.Shutdown();
    onlineStateObserver_.Unsubscribe();
    SetCommunication(nullptr);
    SetContainer(nullptr);
    stateMachine_.GetTracker().Clear();
    if (--initializeCount == 0) {
        GetXMLLoader().Reset();
        GetLanguageSupport().Clear();
    }
    LogDtmImbalance();
    channels_ = nullptr;
}

void CDTMBaseImpl::LogFailure(const CBaseException& failure) {
    GetLogger().Log(LogLevel::Error, GetTag(), failure.GetLocation(), failure.GetErrorText(),
                    failure.GetDescription());
}

void CDTMBaseImpl::SelfRegistration(HMODULE module) {
    if (!module || CreateChannelDictionary()) return;
    HRESULT result = E_FAIL;
    LogFailures({}, [&] {
        result = RegisterSatellite(GetSystemDirectoryW());
        if (result == CO_E_DLLNOTFOUND) result = RegisterSatellite(GetModuleDirectory(module));
    });
    if (FAILED(result)) throw CBaseException(FormatSourceLocation(), ErrorCode::ComObjectNotCreated);
}

IChannelDictionaryPtr CDTMBaseImpl::OnCreateChannelCollection() {
    if (IChannelDictionaryPtr channels = CreateChannelDictionary()) return channels;
    throw CBaseException(FormatSourceLocation(), ErrorCode::ComObjectNotCreated, L"CChannelDictionary");
}

// --- What the frame gives ---

void CDTMBaseImpl::SetSystemTag(const std::wstring& systemTag) {
    std::lock_guard lock(lock_);
    systemTag_ = systemTag;
}

void CDTMBaseImpl::SetContainer(IFdtContainer* container) {
    GetGIT().RevokeInterface(containerCookie_.exchange(0));
    if (!container) return;
    containerCookie_ = GetGIT().RegisterInterface(container);
    _bstr_t path;
    container->GetXMLSchemaPath(path.GetAddress());
    std::lock_guard lock(lock_);
    schemaPath_ = path.str();
}

void CDTMBaseImpl::SetCommunication(IFdtCommunication* communication) {
    GetGIT().RevokeInterface(communicationCookie_.exchange(0));
    if (communication) communicationCookie_ = GetGIT().RegisterInterface(communication);
}

IFdtContainerPtr CDTMBaseImpl::GetContainer() {
    return GetGIT().GetInterface<IFdtContainer>(containerCookie_);
}

IFdtCommunicationPtr CDTMBaseImpl::GetCommunication() {
    return GetGIT().GetInterface<IFdtCommunication>(communicationCookie_);
}

std::wstring CDTMBaseImpl::GetSchemaPath() {
    std::lock_guard lock(lock_);
    return schemaPath_;
}

void CDTMBaseImpl::SetLanguage(const std::wstring& languageId) {
    std::lock_guard lock(lock_);
    language_ = languageId;
}

void CDTMBaseImpl::SetUserInfo(const std::wstring& userInformation) {
    ConvertFailures([&] { userInfo_.LoadFromXML(userInformation); });
}

void CDTMBaseImpl::SetDeviceType(CDeviceType& deviceType) {
    GetLogger().Log(LogLevel::LibraryTrace, GetTag(), FormatSourceLocation(), {});
    deviceType.CopyTo(deviceType_);
}

std::shared_ptr<CFdtVersionExtenderBase> CDTMBaseImpl::GetVersionExtender() {
    std::lock_guard lock(lock_);
    return versionExtender_;
}

void CDTMBaseImpl::SetFdtVersion(LONG version) {
    const std::shared_ptr<CFdtVersionExtenderBase> present = GetVersionExtender();
    if (present && present->GetFdtVersion() == version) return;
    if (version != FdtVersion::Fdt_1_2 && version != FdtVersion::Fdt_1_2_1) {
        GetLogger().Log(LogLevel::Warning, GetTag(), FormatSourceLocation(),
                        L"Unknown Fdt Version, fall back to 1.2");
    }
    const std::shared_ptr<CFdtVersionExtenderBase> extender = CreateFdtVersionExtender(version, this);
    {
        std::lock_guard lock(lock_);
        versionExtender_ = extender;
    }
    GetLogger().Log(LogLevel::LibraryTrace, GetTag(), FormatSourceLocation(),
                    L"Running in " + FdtVersionToText(extender->GetFdtVersion()));
}
