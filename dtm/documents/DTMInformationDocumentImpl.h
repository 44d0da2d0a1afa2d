#pragma once

#include <string>

#include "platform/xml/Dom.h"

class CDeviceType;
class IDTMStatus;

// The document in which the DTM describes itself and its device types to the frame. It is loaded from a
// template, whose attribute values may be text keys in braces, and then filled in place. Every failure is a
// CBaseException.
class CDTMInformationDocumentImpl {
public:
    virtual ~CDTMInformationDocumentImpl() = default;

    void SetDTMStatus(IDTMStatus* status) { status_ = status; }  // for the frame's FDT version

    void LoadTemplate(const std::wstring& text);
    void LoadTemplateFromFile(const std::wstring& path);
    std::wstring GetXML();
    IXMLDOMDocument2Ptr GetDocument() const { return document_; }

    // Release and build belong to FDT 1.2.1: towards other frames they are not written and read as 0.
    void SetFdtVersion(ULONG major, ULONG minor, ULONG release, ULONG build);
    void GetFdtVersion(ULONG& major, ULONG& minor, ULONG& release, ULONG& build);
    void SetVersionInformation(const std::wstring& name, const std::wstring& vendor,
                               const std::wstring& version, const std::wstring& date);
    void AddSchemaPath(const std::wstring& protocolId, const std::wstring& path);  // the newest comes first

    void AddDeviceType(CDeviceType* deviceType);  // a copy of its element
    LONG GetDeviceTypeCount();
    bool GetDeviceType(LONG index, CDeviceType& deviceType);  // which then shares this document
    bool ContainsDeviceType(CDeviceType& deviceType);         // by device type id and name

private:
    void TakeTemplate(const IXMLDOMDocument2Ptr& document);
    void SetValue(const wchar_t* query, const wchar_t* attribute, const std::wstring& value);
    ULONG GetNumber(const wchar_t* query);
    bool IsForFdt_1_2_1();

    IXMLDOMDocument2Ptr document_;
    IDTMStatus* status_ = nullptr;
};
