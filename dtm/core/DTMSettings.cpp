#include "dtm/core/DTMSettings.h"

#include "dtm/runtime/CatchLadder.h"
#include "dtm/runtime/Conversions.h"
#include "dtm/runtime/XMLLoader.h"
#include "dtm/runtime/XMLUtilities.h"

DTMSettings DTMSettings::Read(const std::wstring& path, std::wstring& problem) {
    DTMSettings settings;
    try {
        const IXMLDOMDocument2Ptr document =
            GetXMLLoader().LoadFromFile(path, false, GetNullNamespaceManager());
        const auto read = [](IXMLDOMNode* setting, const wchar_t* attribute) {
            return CXMLUtilities::GetAttributeValue(setting, L"", attribute, true);
        };
        if (const IXMLDOMNodePtr logger = document->selectSingleNode(L"//add[@key='Logger']")) {
            settings.logLevel = read(logger, L"LogLevel");
            settings.logFileName = read(logger, L"LogFilename");
            settings.truncateLog = read(logger, L"Truncate");
        }
        if (const IXMLDOMNodePtr reading =
                document->selectSingleNode(L"//add[@key='CyclicParameterReading']")) {
            settings.cyclicTimeInterval =
                static_cast<LONG>(CConversions::to_unsigned_long(read(reading, L"TimeInterval")));
        }
        if (const IXMLDOMNodePtr devices =
                document->selectSingleNode(L"//add[@key='InteractWithNewDevices']")) {
            settings.interactWithNewDevices = read(devices, L"Enabled") == L"true";
        }
    } catch (...) {
        problem = GetCaughtException().FormatMessage(L"%m %d");
    }
    return settings;
}
