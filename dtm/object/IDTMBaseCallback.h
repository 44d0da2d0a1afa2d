#pragma once

#include <string>

#include "platform/com/Guid.h"
#include "platform/com/Variant.h"
#include "platform/xml/Dom.h"

class CDeviceType;
class CDTMInformationDocumentImpl;
class CDTMParameterDocumentImpl;

// Moments of reading and writing the data set.
enum class DataSetEvent : LONG { BeginImport = 2, EndImport = 3, BeginExport = 4, EndExport = 5 };

// Where a concrete DTM has its say. CDTMBase supplies a default for every operation.
//
// The operations run on the frame's thread, in the middle of one of its calls, and what they throw is logged.
// Only Callback_GetTag is asked on any thread, for each log record, and throws nothing.
class IDTMBaseCallback {
public:
    virtual ~IDTMBaseCallback() = default;

    virtual void Callback_SetLanguage(const std::wstring& languageId) = 0;  // a locale id in decimal
    virtual bool Callback_AcceptDeviceType(CDeviceType& deviceType) = 0;
    virtual std::wstring Callback_GetVersionInfo() = 0;
    virtual void Callback_GetDeviceIdentity(CDTMInformationDocumentImpl& information) = 0;
    virtual std::wstring Callback_GetInformationXML() = 0;  // empty: the document is built from the identity
    virtual CLSID Callback_GetClassId() = 0;
    virtual void Callback_GetLoggerConfiguration() = 0;  // configures the logger
    virtual void Callback_SetDeviceType(CDeviceType& deviceType) = 0;
    virtual std::wstring Callback_GetTag() = 0;
    virtual bool Callback_OnCommunicationSet() = 0;
    // Sets `signalsLater` when it will tell the frame itself that communication can be released.
    virtual bool Callback_PrepareToReleaseCommunication(bool& signalsLater) = 0;
    virtual bool Callback_ReleaseCommunication() = 0;
    virtual bool Callback_PrepareToRelease() = 0;
    virtual bool Callback_PrepareToDelete() = 0;
    // Sets `handled` when it will tell the frame itself that the function has finished.
    virtual bool Callback_ExecuteFunction(LONG functionId, const std::wstring& invokeId, std::wstring& result,
                                          bool& handled) = 0;
    virtual void Callback_FillExportDocument(CDTMParameterDocumentImpl& document) = 0;
    // True when it has changed the data.
    virtual bool Callback_ApplyParameterDocument(CDTMParameterDocumentImpl& document) = 0;
    virtual void Callback_OnDataSetEvent(DataSetEvent event) = 0;
    virtual void Callback_UpdateFunctionStatus(IXMLDOMDocument2* functions, LONG operationPhase) = 0;
    virtual void Callback_GetItem(const std::wstring& key, _variant_t& value) = 0;  // unknown: stays empty
    virtual bool Callback_SetItem(const std::wstring& key, const _variant_t& value) = 0;
    virtual void Callback_OnChildParameterChanged(const std::wstring& systemTag) = 0;
    virtual std::wstring Callback_GetDeviceIdentificationInformation(CDeviceType& deviceType,
                                                                     const std::wstring& protocolId) = 0;
};
