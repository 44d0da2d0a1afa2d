#pragma once

#include <string>
#include <vector>

#include "DeviceModel/Profibus/IChannelProtection.h"
#include "DeviceModel/Profibus/ProfibusProcessChannel.h"

class CPrimitiveParameter;
class CProfibusModule;
class ICommandBasedCommunication;
class IParameters;
class IProfibusModuleManager;

// Makes the process channels of the DTM from the modules that are selected: one for each parameter of a
// module. The channels live in the DTM's channel collection. On the frame's thread only.
class CProfibusChannelManager : public IChannelProtection {
public:
    // All of them live as long as this object.
    CProfibusChannelManager(CDTMBase& owner, IProfibusModuleManager& modules, IParameters& parameters,
                            ICommandBasedCommunication& communication);

    void SetVendorName(const std::wstring& name) { vendor_ = name; }

    // Makes all channels anew. With `restore` they take their tags and assignments from the loaded data set,
    // which does not count as modified by it. False when any slot or channel failed.
    bool RefreshChannels(bool restore);
    bool IsAnyChannelProtected() override;

    // Puts the modules and the references to their channels into the parameter document.
    void FillExportDocument(IXMLDOMDocument2* document);

private:
    std::vector<IChannelConfigurationPtr> GetChannels();
    bool CreateProcessChannel(const CProfibusModule& module, LONG parameterId, LONG number, bool restore);
    // Without the properties, of which each protocol has its own.
    IXMLDOMDocument2Ptr BuildChannelDocument(const CProfibusModule& module, CPrimitiveParameter& parameter,
                                             LONG number);

    CDTMBase& owner_;
    IProfibusModuleManager& modules_;
    IParameters& parameters_;
    ICommandBasedCommunication& communication_;
    std::wstring vendor_;
};
