#pragma once

#include <array>
#include <memory>
#include <mutex>
#include <string>

#include "DeviceModel/Profibus/BMCPParts.h"

class IDTMNotification;

// Makes the busmaster configuration part, and takes over the one that the frame hands back. Usable from any
// thread.
class CProfibusBMCPManager {
public:
    // All but the GSD file, of which only values are taken, live as long as this object.
    CProfibusBMCPManager(const CGsdExtractor& gsd, IVirtualMemory& userParameters,
                         IProfibusModuleManager& modules, IDTMNotification& notification);

    // In upper case. Throws when it gets too long for its lengths.
    std::wstring CreateBMCPBinHex();
    // False for a text that is refused; nothing has changed then. The selected modules stay in any case.
    bool UpdateBMCP(const std::wstring& text);

private:
    using Sections = std::array<std::wstring, 4>;

    bool SplitBinHex(const std::wstring& text, Sections& sections);

    IDTMNotification& notification_;

    // For the parts. The parameters' lock may be taken inside it; the frame is never called there.
    std::mutex lock_;
    std::array<std::unique_ptr<IBMCPPart>, 4> parts_;
};
