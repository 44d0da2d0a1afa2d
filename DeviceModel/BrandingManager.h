#pragma once

#include <optional>
#include <source_location>
#include <string>
#include <vector>

#include "platform/xml/Dom.h"

// What makes the DTM its maker's: texts, pictures and the device types that it supports, from the branding
// file. Usable from any thread once it is loaded. A value that the file lacks is logged and answered with an
// empty text; without a file all answers are empty.
//
// The file, whose paths are relative to the DTM's library:
//   <DTMBrandingData>
//     <DTMInformationXML><FDT>...</FDT></DTMInformationXML>     a DTM information document
//     <AboutFile path="..."/>
//     <CompanyLogo path="..."/>
//     <SupportedDeviceTypes>
//       <DeviceType name="...">
//         <DeviceTypeInfoXML><fdt:DtmDeviceType>...</fdt:DtmDeviceType></DeviceTypeInfoXML>
//         <GSDFile path="..." overwriteFromGSD="1"/>            or pathInNLS, the key of a text with the path
//         <DeviceIcon path="..."/>
//         <LargeDevicePicture path="..."/>
//         <DTMDeviceIdentInfoXML protocolId="..."><FDT>...</FDT></DTMDeviceIdentInfoXML>
class CBrandingManager {
public:
    // True when branding is there afterwards, be it from an earlier file.
    bool Initialize(const std::wstring& path);
    bool IsLoaded() const { return isLoaded_; }

    // The text of the DTM information document with all device types.
    std::wstring GetDTMInformation() const { return information_; }
    std::wstring GetAboutFilePath() const;
    std::wstring GetCompanyLogoPath() const;
    std::wstring GetGSDFilePath(const std::wstring& deviceType) const;
    // "1" when the GSD file's vendor, model and revision replace those of the device type.
    std::wstring GetOverwriteFromGSDFlag(const std::wstring& deviceType) const;
    std::wstring GetDeviceIconPath(const std::wstring& deviceType) const;
    // Without a device type the first picture of the file.
    std::wstring GetLargeDevicePicturePath(const std::wstring& deviceType) const;
    // The text of the device identification document; empty, without a record, when there is none.
    std::wstring GetDeviceIdentInformation(const std::wstring& deviceType,
                                           const std::wstring& protocolId) const;

private:
    using Value = std::optional<std::wstring>;  // none where the file has no such attribute

    struct Identification {
        std::wstring protocolId;
        std::wstring document;
    };
    struct DeviceType {
        std::wstring name;
        Value gsdPath;
        Value gsdPathKey;
        Value overwriteFromGSD;
        Value iconPath;
        Value picturePath;
        std::vector<Identification> identifications;
    };

    static Value ReadAttribute(IXMLDOMNode* node, const wchar_t* query, const wchar_t* name);
    static std::wstring BuildInformation(IXMLDOMDocument2* document);
    static DeviceType ReadDeviceType(IXMLDOMNode* node);
    const DeviceType& GetDeviceType(const std::wstring& name) const;  // throws for an unknown one
    template <class Get>
    std::wstring Answer(Get get, const std::source_location& place = std::source_location::current()) const;

    bool isLoaded_ = false;
    std::wstring information_;
    Value aboutPath_;
    Value logoPath_;
    std::vector<DeviceType> deviceTypes_;
};
