#pragma once

#include <source_location>
#include <string>
#include <vector>

#include "dtm/object/IPersistence.h"
#include "platform/xml/Dom.h"

class IDTMStatus;

// One fdt:DtmDeviceType element, read and changed in place in the document that holds it. Copies share both.
//
// While no element is held every operation on it throws 528. Enumerations are those of
// dtm/runtime/FdtEnumerations.h.
class CDeviceType : public IPersistence {
public:
    CDeviceType() = default;
    CDeviceType(const std::wstring& xml, IDTMStatus* status);

    // Takes the first device type of any FDT document. Throws 526, and keeps the present one, when there is
    // none.
    void LoadFromXML(const std::wstring& text) override;
    std::wstring WriteToXML() override;  // the element alone
    bool IsModified() override { return modified_; }
    void ClearModified() override { modified_ = false; }

    void Attach(IXMLDOMDocument2* document, IXMLDOMElement* element, IDTMStatus* status);
    void CopyTo(CDeviceType& target) const { target = *this; }
    IXMLDOMDocument2Ptr GetDocument() const { return document_; }  // empty while there is no device type
    IXMLDOMNodePtr GetNode();                                      // a copy that stands nowhere yet
    bool IsEqual(const CDeviceType& other) const;
    bool HasSameName(CDeviceType& other);  // the same device type id and name, whatever else it holds

    void SetVersionInfo(const std::wstring& name, const std::wstring& vendor, const std::wstring& version,
                        const std::wstring& date);
    std::wstring GetVerInfo_Name();  // throws 558 when there is none
    std::wstring GetVerInfo_Vendor();
    std::wstring GetVerInfo_Version();
    std::wstring GetVerInfo_Date(bool formatted);  // as written, or as the user's short date

    std::wstring GetDtmDevTypeID();
    void SetDtmDevTypeID(const std::wstring& id);
    ULONG GetDtmDevTypeIDVersion();
    void SetDtmDevTypeIDVersion(LONG version);
    ULONG GetDeviceTypeId();
    void SetDeviceTypeId(ULONG id);
    ULONG GetManufacturerId();
    std::wstring GetSubDeviceType();
    void SetSubDeviceType(const std::wstring& subDeviceType);

    // The whole text of the device description file. A file that cannot be read is logged.
    std::wstring GetDeviceTypeInformation();
    void SetDeviceTypeInformationFromString(const std::wstring& text);
    void SetDeviceTypeInformationFromFile(const std::wstring& path);
    std::wstring GetDeviceTypeInformationPath();

    // The new category comes first. Type: 0 supported, 1 required, 2 both, else neither.
    void AddBusCategory(const std::wstring& protocolId, const std::wstring& name, LONG communicationType);
    bool HasProtocol(const std::wstring& protocolId);
    // Documents of the bus categories; they throw 536 when there is none. A category that does not say
    // whether it is supported or required counts as required, and from then on says so.
    std::wstring ExtractSupportedProtocols();
    std::wstring ExtractRequiredProtocols();

    static constexpr LONG anyGraphicState = 3;
    void AddDeviceIcon(LONG graphicState, const std::wstring& path);
    std::wstring GetDeviceIcon(LONG graphicState);
    void AddDeviceBitmap(LONG graphicState, const std::wstring& path);
    std::wstring GetDeviceBitmap(LONG graphicState);

    enum DocumentKind : LONG { File = 0, Url = 1, Executable = 2 };
    // Language 0 means any.
    void AddDtmDocument(LONG classification, ULONG languageId, LONG kind, const std::wstring& label,
                        const std::wstring& target, const std::wstring& parameters);
    bool GetDtmDocument(LONG classification, ULONG languageId, LONG& kind, std::wstring& label,
                        std::wstring& target, std::wstring& parameters);

    // The supported formats come after the current one, which has to be there.
    void AddCurrentDataSetFormat(const std::wstring& id, const std::wstring& description);
    void AddSupportedDataSetFormat(const std::wstring& id, LONG levelOfSupport,
                                   const std::wstring& description);
    std::wstring GetCurrentDataSetFormat();

private:
    using Place = std::source_location;

    IXMLDOMElement* RequireElement(const Place& place = Place::current());  // throws without one
    std::wstring GetValue(const wchar_t* query, const Place& place = Place::current());
    ULONG GetNumber(const wchar_t* query, const Place& place = Place::current());
    void SetAttribute(const wchar_t* name, const std::wstring& value);

    void InsertInOrder(IXMLDOMNode* child);
    IXMLDOMNodePtr RequireContainer(const wchar_t* name);
    std::wstring BuildProtocolDocument(const std::vector<IXMLDOMNodePtr>& categories);

    IDTMStatus* status_ = nullptr;
    IXMLDOMDocument2Ptr document_;
    IXMLDOMElementPtr element_;
    bool modified_ = true;
};
