#include "DeviceModel/PersistenceService.h"

#include "DeviceModel/BinaryBuffer.h"
#include "DeviceModel/ICommonServices.h"
#include "DeviceModel/IParameters.h"
#include "dtm/object/IDTMStatus.h"
#include "dtm/runtime/CatchLadder.h"
#include "dtm/runtime/Conversions.h"
#include "dtm/runtime/FdtEnumerations.h"
#include "dtm/runtime/IDTMNotification.h"
#include "dtm/runtime/LanguageSupport.h"
#include "dtm/runtime/XMLLoader.h"
#include "dtm/runtime/XMLUtilities.h"

namespace {

constexpr ULONG dataVersion = 1;

constexpr wchar_t onlineData[] = L"OnlineData";
constexpr wchar_t offlineData[] = L"OfflineData";

}  // namespace

void CPersistenceService::RegisterAdditionalData(IPersistence* item, const std::wstring& name) {
    additionalData_.try_emplace(name, item);
}

IPersistence* CPersistenceService::GetAdditionalData(const std::wstring& name) {
    const auto found = additionalData_.find(name);
    return found == additionalData_.end() ? nullptr : found->second;
}

bool CPersistenceService::IsModified() {
    return parameters_.GetVirtualMemory(DATASET_OFFLINE)->GetBufferAdministration()->IsModified();
}

void CPersistenceService::ClearModified() {
    parameters_.GetVirtualMemory(DATASET_OFFLINE)->GetBufferAdministration()->ClearModified();
}

// --- Writing ---

std::wstring CPersistenceService::WriteToXML() {
    try {
        const IXMLDOMDocument2Ptr document = GetXMLLoader().LoadFromString(
            L"<?xml version='1.0'?><DeviceModel version='" + std::to_wstring(dataVersion) +
                L"'><OnlineData/><OfflineData/><AdditionalData/></DeviceModel>",
            true, GetNullNamespaceManager());
        WriteParameterData(document);
        WriteAdditionalData(document);
        return document->Getxml().str();
    } catch (...) {
        const CBaseException failure = GetCaughtException();
        commonServices_.GetLogger()->Log(0, L"Error during saving Device Model data.",
                                         failure.FormatMessage(L"%s %m %d"));
        throw CBaseException(FormatSourceLocation(), TranslateText(L"PERSISTENCE_SERVICE_ERROR_SAVING_DATA"),
                             failure.GetDescription());
    }
}

void CPersistenceService::WriteParameterData(IXMLDOMDocument2* document) {
    const auto write = [&](LONG dataSet, const wchar_t* element) {
        IVirtualMemory& memory = *parameters_.GetVirtualMemory(dataSet);
        std::wstring bytes;
        {
            const CParametersLock lock(memory);
            bytes = memory.GetBuffer(false)->ToHexString();
        }
        document->selectSingleNode(std::wstring(L"//") + element)->Puttext(bytes);
    };
    write(DATASET_ONLINE, onlineData);
    write(DATASET_OFFLINE, offlineData);
}

void CPersistenceService::WriteAdditionalData(IXMLDOMDocument2* document) {
    for (const auto& [name, item] : additionalData_) {
        if (!item) continue;
        const IXMLDOMElementPtr element =
            CXMLUtilities::CreateElement(document, name, L"", {{name.c_str(), item->WriteToXML()}});
        document->selectSingleNode(L"//AdditionalData")->appendChild(element);
    }
}

// --- Reading ---

void CPersistenceService::LoadFromXML(const std::wstring& text) {
    const auto report = [&](const wchar_t* message, const std::wstring& details, const wchar_t* textKey) {
        commonServices_.GetLogger()->Log(0, message, details);
        notification_.SignalError(TranslateText(textKey));
        status_.SetDataSetState(DataSetState::InvalidModified);
    };
    try {
        const IXMLDOMDocument2Ptr document =
            GetXMLLoader().LoadFromString(text, true, GetNullNamespaceManager());
        const std::wstring version =
            CXMLUtilities::GetAttributeValue(document, L"/DeviceModel", L"version", false);
        if (CConversions::to_unsigned_long(version) != dataVersion) {
            report(L"Error during loading Device Model data: data version mismatch or invalid data!", version,
                   L"PERSISTENCE_SERVICE_ERROR_DATA_VERSION_MISMATCH");
            return;
        }
        ReadDocument(document);
        ClearModified();
    } catch (...) {
        report(L"Error during loading Device Model data.", GetCaughtException().FormatMessage(L"%s %m %d"),
               L"PERSISTENCE_SERVICE_ERROR_LOADING_DATA");
    }
}

// Reads whatever can be read; then the first failure is thrown on.
void CPersistenceService::ReadDocument(IXMLDOMDocument2* document) {
    CBaseException failure;
    const auto attempt = [&](auto read) {
        try {
            read();
        } catch (...) {
            if (!failure.IsSet()) failure = GetCaughtException();
        }
    };
    attempt([&] { ReadMemory(document, DATASET_ONLINE, onlineData); });
    attempt([&] { ReadMemory(document, DATASET_OFFLINE, offlineData); });
    attempt([&] { ReadAdditionalData(document); });
    if (failure.IsSet()) throw failure;
}

void CPersistenceService::ReadMemory(IXMLDOMDocument2* document, LONG dataSet, const wchar_t* element) {
    const IXMLDOMNodePtr node = document->selectSingleNode(std::wstring(L"//") + element);
    if (!node) throw CBaseException(FormatSourceLocation(), ErrorCode::InvalidXPath, element);
    const std::wstring text = node->Gettext().str();

    IVirtualMemory& memory = *parameters_.GetVirtualMemory(dataSet);
    {
        const CParametersLock lock(memory);
        memory.GetBuffer(true)->AssignFromHexString(text);
        memory.GetBufferAdministration()->CommitWorkingCopy();
    }
    memory.RunAllUpdaters();
    // What the updaters have corrected belongs to the loaded values, too.
    memory.GetBufferAdministration()->CommitWorkingCopy();
}

void CPersistenceService::ReadAdditionalData(IXMLDOMDocument2* document) {
    for (const auto& [name, item] : additionalData_) {
        if (!item) continue;
        const IXMLDOMNodePtr node = document->selectSingleNode(L"//" + name);
        if (node) item->LoadFromXML(CXMLUtilities::GetAttributeValue(node, L"", name, false));
    }
}
