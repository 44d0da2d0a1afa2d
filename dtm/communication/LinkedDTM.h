#pragma once

#include <memory>
#include <string>

class CBusInformation;
class IContainerServices;

// What the DTM knows of one child DTM below its channels.
class CLinkedDTM {
public:
    CLinkedDTM(IContainerServices* containerServices, std::wstring systemTag,
               std::unique_ptr<CBusInformation> busInformation);
    ~CLinkedDTM();

    bool Initialize();  // reads the child; a failure is logged
    // Writes a BusInformation document into the child. Throws when the child does not take it.
    void SetBusInformation(const std::wstring& xml);
    std::wstring GetBusInformation();
    const std::wstring& GetTag() const { return tag_; }
    const std::wstring& GetDeviceTypeName() const { return deviceTypeName_; }

private:
    IContainerServices* containerServices_;
    std::wstring systemTag_;
    std::unique_ptr<CBusInformation> busInformation_;
    std::wstring tag_;
    std::wstring deviceTypeName_;
};
