#include "frame/HostedDtm.h"

#include <algorithm>

#include "frame/FdtDocuments.h"
#include "frame/Host.h"
#include "frame/PageWindow.h"
#include "platform/xml/Dom.h"

HostedDtm::HostedDtm(Host& host, std::wstring systemTag, std::wstring progId)
    : host_(host), systemTag_(std::move(systemTag)), progId_(std::move(progId)) {
    Create();
}

HostedDtm::~HostedDtm() = default;

void HostedDtm::Create() {
    if (object_) return;
    object_ = host_.Create(progId_);
    preparedToRelease = false;
}

bool HostedDtm::Enter() {
    Create();
    const auto persist = As<IPersistStreamInit>();
    return persist && persist->InitNew() == S_OK && EnterEnvironment();
}

std::wstring HostedDtm::FindDeviceType(const std::wstring& name) const {
    IXMLDOMDocument2Ptr document;
    document.CreateInstance(CLSID_DOMDocument30);
    if (!document->loadXML(Read(&IDtmInformation::GetInformation))) return {};
    document->setProperty(L"SelectionNamespaces", L"xmlns:fdt='x-schema:FDTDataTypesSchema.xml'");
    const IXMLDOMNodeListPtr types = document->selectNodes(L"//fdt:DtmDeviceType");
    while (const IXMLDOMNodePtr type = types->nextNode()) {
        const IXMLDOMNodePtr typeName = type->selectSingleNode(L"fdt:VersionInformation/@name");
        if (typeName && typeName->Gettext() == name.c_str()) return type->Getxml().str();
    }
    return {};
}

bool HostedDtm::Start(const std::wstring& deviceType) {
    return Ask(&IDtm::InitNew, deviceType) && Configure();
}

bool HostedDtm::Load() {
    Create();
    IStreamPtr stream;
    CreateStreamOnHGlobal(nullptr, TRUE, &stream);
    stream->Write(dataSet.data(), static_cast<ULONG>(dataSet.size()), nullptr);
    stream->Seek(0, STREAM_SEEK_SET, nullptr);
    const auto persist = As<IPersistStreamInit>();
    return persist && persist->Load(stream) == S_OK && EnterEnvironment() && Configure();
}

HRESULT HostedDtm::Save() {
    const auto persist = As<IPersistStreamInit>();
    if (!persist) return E_NOINTERFACE;
    const int number = ++lastSave_;
    IStreamPtr stream;
    CreateStreamOnHGlobal(nullptr, TRUE, &stream);
    const HRESULT result = persist->Save(stream, TRUE);
    if (result != S_OK || number < storedSave_) return result;  // one that ran inside this one is newer
    storedSave_ = number;

    ULONGLONG size = 0;
    stream->Seek(0, STREAM_SEEK_END, &size);
    stream->Seek(0, STREAM_SEEK_SET, nullptr);
    dataSet.resize(size);
    return stream->Read(dataSet.data(), static_cast<ULONG>(size), nullptr);
}

bool HostedDtm::SetCommunication(IFdtCommunication* channel) {
    return Ask(&IDtm::SetCommunication, channel);
}

bool HostedDtm::ReleaseCommunication() {
    preparedToReleaseCommunication = false;
    constexpr DWORD patience = 15000;  // the DTM may wait for late answers of the channel
    return Ask(&IDtm::PrepareToReleaseCommunication) &&
           host_.RunUntil([this] { return preparedToReleaseCommunication; }, patience) &&
           Ask(&IDtm::ReleaseCommunication);
}

bool HostedDtm::Release() {
    if (!Ask(&IDtm::PrepareToRelease) || !host_.RunUntil([this] { return preparedToRelease; })) return false;
    Drop();
    return true;
}

void HostedDtm::Drop() {
    object_.Release();
}

void HostedDtm::End() {
    if (!object_) return;
    for (const std::wstring& invokeId : GetControls()) CloseControl(invokeId);
    ReleaseCommunication();
    if (!Release()) {
        // Its start has stopped half-way, where no DTM can be released: it goes on first.
        if (!Enter()) EnterEnvironment();
        Configure();
        Release();
    }
    Drop();
}

std::vector<DtmFunction> HostedDtm::GetFunctions() const {
    return ReadDtmFunctions(Read(&IDtm::GetFunctions, OperationPhaseDocument(L"runtime")));
}

std::wstring HostedDtm::OpenControl(const std::wstring& functionCall) {
    const std::wstring progId = Read(&IDtmActiveXInformation::GetActiveXProgId, functionCall);
    if (progId.empty()) return {};
    const std::wstring invokeId = systemTag_ + L"#" + std::to_wstring(++lastControl_);
    const Page page = CreatePage(progId, functionCall, invokeId);
    if (!page.control) return {};

    pages_[invokeId] = page;  // before Init, in which the DTM may ask for it already
    VARIANT_BOOL accepted = VARIANT_FALSE;
    page.control->Init(_bstr_t(invokeId).GetBSTR(), _bstr_t(functionCall).GetBSTR(), As<IDtm>(), &accepted);
    if (accepted != VARIANT_TRUE) {
        pages_.erase(invokeId);
        return {};
    }
    if (page.window) page.window->ShowWindow(SW_SHOW);
    return invokeId;
}

HostedDtm::Page HostedDtm::CreatePage(const std::wstring& progId, const std::wstring& functionCall,
                                      const std::wstring& invokeId) {
    Page page{.control = nullptr, .window = nullptr, .functionId = ReadFunctionId(functionCall)};
    if (host_.Offers(progId)) {
        page.control = host_.Create(progId).GetInterfacePtr();
        return page;
    }
    const auto functions = GetFunctions();
    const auto function = std::ranges::find(functions, page.functionId, &DtmFunction::id);
    const std::wstring title =
        function == functions.end() ? systemTag_ : function->label + L" - " + systemTag_;
    page.window = std::make_shared<PageWindow>([this, invokeId] { CloseControl(invokeId); });
    page.control = page.window->CreateControl(progId, title);
    return page;
}

bool HostedDtm::CloseControl(const std::wstring& invokeId) {
    const IDtmActiveXControlPtr control = FindControl(invokeId);
    VARIANT_BOOL accepted = VARIANT_FALSE;
    host_.BeginClosingPage();
    if (control) control->PrepareToRelease(&accepted);
    if (accepted == VARIANT_TRUE) {
        const auto page = pages_.extract(invokeId);
        // The control may have asked for this itself, in the middle of a message to its window.
        if (page) host_.Post([window = page.mapped().window] {});
    }
    host_.EndClosingPage();
    return accepted == VARIANT_TRUE;
}

IDtmActiveXControlPtr HostedDtm::FindControl(const std::wstring& invokeId) const {
    const auto found = pages_.find(invokeId);
    return found == pages_.end() ? nullptr : found->second.control;
}

bool HostedDtm::IsOpen(LONG functionId) const {
    return std::ranges::any_of(pages_,
                               [&](const auto& page) { return page.second.functionId == functionId; });
}

std::vector<std::wstring> HostedDtm::GetControls() const {
    std::vector<std::wstring> invokeIds;
    for (const auto& [invokeId, page] : pages_) invokeIds.push_back(invokeId);
    return invokeIds;
}

HWND HostedDtm::FindWindowOfControl(const std::wstring& invokeId) const {
    const auto found = pages_.find(invokeId);
    return found == pages_.end() || !found->second.window ? nullptr : found->second.window->m_hWnd;
}

bool HostedDtm::EnterEnvironment() {
    return Ask(&IDtm::Environment, systemTag_, host_.Container().GetInterfacePtr());
}

bool HostedDtm::Configure() {
    return Ask(&IDtm::Config, UserInformationDocument(host_.userLevel));
}
