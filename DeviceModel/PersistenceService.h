#pragma once

#include <map>

#include "DeviceModel/IPersistenceService.h"
#include "dtm/object/IPersistence.h"
#include "platform/xml/Dom.h"

class ICommonServices;
class IDTMNotification;
class IDTMStatus;
class IParameters;

// Stores the parameters' bytes, two hexadecimal digits each, in the order of the memories:
//   <DeviceModel version="1">
//     <OnlineData>...</OnlineData>
//     <OfflineData>...</OfflineData>                           applied values only
//     <AdditionalData><Name Name="..."/></AdditionalData>      the additional items' own texts
//   </DeviceModel>
class CPersistenceService : public IPersistenceService, public IPersistence {
public:
    // Everything stays the caller's.
    CPersistenceService(ICommonServices& commonServices, IParameters& parameters,
                        IDTMNotification& notification, IDTMStatus& status)
        : commonServices_(commonServices),
          parameters_(parameters),
          notification_(notification),
          status_(status) {}

    IPersistence* GetPersistence() override { return this; }
    void RegisterAdditionalData(IPersistence* item, const std::wstring& name) override;
    IPersistence* GetAdditionalData(const std::wstring& name) override;

    // A failure is told to the frame, makes the data set invalid and goes no further. What can be read is
    // read: each memory has its own text.
    void LoadFromXML(const std::wstring& text) override;
    // Throws with the text for the user, and calls nobody: the data set is locked meanwhile.
    std::wstring WriteToXML() override;
    bool IsModified() override;
    void ClearModified() override;

private:
    void WriteParameterData(IXMLDOMDocument2* document);
    void WriteAdditionalData(IXMLDOMDocument2* document);
    void ReadDocument(IXMLDOMDocument2* document);
    void ReadMemory(IXMLDOMDocument2* document, LONG dataSet, const wchar_t* element);
    void ReadAdditionalData(IXMLDOMDocument2* document);

    ICommonServices& commonServices_;
    IParameters& parameters_;
    IDTMNotification& notification_;
    IDTMStatus& status_;
    std::map<std::wstring, IPersistence*> additionalData_;
};
