#pragma once

#include <memory>
#include <source_location>
#include <string>
#include <vector>

#include "dtm/object/IPersistence.h"
#include "dtm/runtime/AutoLock.h"
#include "platform/xml/Dom.h"

class IDTMStatus;

// One fdt:DtmDeviceType element, read and changed in place in the document that holds it. Copies share both,
// and several threads may use them at once.
//
// While no element is held every operation on it throws NotInitialized. Enumerations are those of
// dtm/runtime/FdtEnumerations.h.
class CDeviceType : public IPersistence {
public:
    CDeviceType() = default;
    CDeviceType(const std::wstring& xml, IDTMStatus* status);

    // Takes the first device type of any FDT document. Throws InvalidXmlFormat, and keeps the present one,
    // when there is none.
    void LoadFromXML(const std::wstring& text) override;
    std::wstring WriteToXML() override;  // the element alone
    bool IsModified() override;
    void ClearModified() override;

    // Only one thread may use the document from now on, unless nobody else does.
    void Attach(IXMLDOMDocument2* document, IXMLDOMElement* element, IDTMStatus* status);
    void CopyTo(CDeviceType& target) const { target = *this; }
    // Empty while there is no device type. Not to be worked on where another thread has a copy.
    IXMLDOMDocument2Ptr GetDocument() const { return content_->document; }
    IXMLDOMNodePtr GetNode();  // a copy in a document of its own
    bool IsEqual(const CDeviceType& other) const;
    bool HasSameName(CDeviceType& other);  // the same device type id and name, whatever else it holds

    void SetVersionInfo(const std::wstring& name, const std::wstring& vendor, const std::wstring& version,
                        const std::wstring& date);
    std::wstring GetVerInfo_Name();  // throws InvalidXPath when there is none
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
    // Documents of the bus categories; they throw NoProtocols when there is none. A category that does not
    // say whether it is supported or required counts as required, and from then on says so.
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

    // What the copies share.
    struct Content {
        // For the document, also for reading. Inside it only XML and the log are called.
        CRITICAL_SECTION lock;
        IXMLDOMDocument2Ptr document;
        IXMLDOMElementPtr element;
    };

    // The element, locked as long as this lives. Declared before all nodes that are taken from it.
    class LockedElement {
    public:
        explicit LockedElement(Content& content) : content_(content), lock_(content.lock) {}

        IXMLDOMElement* operator->() const { return content_.element; }
        operator IXMLDOMElement*() const { return content_.element; }
        IXMLDOMDocument2* GetDocument() const { return content_.document; }

    private:
        Content& content_;
        const CAutoLock lock_;
    };

    // Both throw without one.
    void RequireElement(const Place& place = Place::current()) const;
    [[nodiscard]] LockedElement LockElement(const Place& place = Place::current()) const;

    static void InsertInOrder(const LockedElement& element, IXMLDOMNode* child);
    // The child of that name, made when it is missing.
    static IXMLDOMNodePtr RequireContainer(const LockedElement& element, const wchar_t* name);

    std::wstring BuildRequiredProtocols();
    std::wstring GetValue(const wchar_t* query, const Place& place = Place::current());
    ULONG GetNumber(const wchar_t* query, const Place& place = Place::current());
    void SetAttribute(const wchar_t* name, const std::wstring& value, const Place& place = Place::current());

    IDTMStatus* status_ = nullptr;
    std::shared_ptr<Content> content_ = std::make_shared<Content>();
    bool modified_ = true;  // of this copy; under the lock of the content
};
