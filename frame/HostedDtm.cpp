#include "frame/HostedDtm.h"

#include "frame/FdtDocuments.h"
#include "frame/Host.h"
#include "platform/xml/Dom.h"

HostedDtm::HostedDtm(Host& host, std::wstring systemTag, std::wstring progId)
    : host_(host), systemTag_(std::move(systemTag)), progId_(std::move(progId)) {
    Create();
}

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
    return Ask(&IDtm::PrepareToReleaseCommunication) &&
           host_.RunUntil([this] { return preparedToReleaseCommunication; }) &&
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
    ReleaseCommunication();
    if (!Release()) {
        // Its start has stopped half-way, where no DTM can be released: it goes on first.
        if (!Enter()) EnterEnvironment();
        Configure();
        Release();
    }
    Drop();
}

std::wstring HostedDtm::OpenControl(const std::wstring& functionCall) {
    const std::wstring progId = Read(&IDtmActiveXInformation::GetActiveXProgId, functionCall);
    if (progId.empty()) return {};
    const IDtmActiveXControlPtr control = host_.Create(progId).GetInterfacePtr();
    if (!control) return {};

    const std::wstring invokeId = systemTag_ + L"#" + std::to_wstring(++lastControl_);
    controls_[invokeId] = control;  // before Init, in which the DTM may ask for it already
    VARIANT_BOOL accepted = VARIANT_FALSE;
    control->Init(_bstr_t(invokeId).GetBSTR(), _bstr_t(functionCall).GetBSTR(), As<IDtm>(), &accepted);
    if (accepted == VARIANT_TRUE) return invokeId;
    controls_.erase(invokeId);
    return {};
}

bool HostedDtm::CloseControl(const std::wstring& invokeId) {
    const IDtmActiveXControlPtr control = FindControl(invokeId);
    VARIANT_BOOL accepted = VARIANT_FALSE;
    if (control) control->PrepareToRelease(&accepted);
    if (accepted != VARIANT_TRUE) return false;
    controls_.erase(invokeId);
    return true;
}

IDtmActiveXControlPtr HostedDtm::FindControl(const std::wstring& invokeId) const {
    const auto found = controls_.find(invokeId);
    return found == controls_.end() ? nullptr : found->second;
}

bool HostedDtm::EnterEnvironment() {
    return Ask(&IDtm::Environment, systemTag_, host_.Container().GetInterfacePtr());
}

bool HostedDtm::Configure() {
    return Ask(&IDtm::Config, UserInformationDocument(host_.userLevel));
}
