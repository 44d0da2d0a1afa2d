#pragma once

#include <memory>

#include "DeviceModel/ExportServiceBase.h"
#include "DeviceModel/Profibus/ProfibusBMCPManager.h"
#include "DeviceModel/Profibus/ProfibusChannelManager.h"
#include "DeviceModel/Profibus/ProfibusModuleManager.h"
#include "DeviceModel/VirtualMemory.h"
#include "dtm/object/IPersistence.h"

class CGsdExtractor;
class ICommandBasedCommunication;
class IDeviceDescription;

inline constexpr LONG DATASET_USER_PARAMETERS = 10;

// What the bus side of the DTM is made of: the modules that are plugged in, the process channels that follow
// from them, the user parameters, and the busmaster configuration part with all of it. The user parameters
// are an item of the data set: <UserParameter> with their bytes as hexadecimal text.
//
// Before InitializeChannelsAndUserParameters there are no modules and no user parameters.
class CProfibusExportService : public CExportServiceBase, public IPersistence {
public:
    // Everything stays the caller's.
    CProfibusExportService(ICommonServices& commonServices, IParameters& parameters,
                           IAuditService* auditService, CDTMBase& dtm,
                           ICommandBasedCommunication& communication, IDeviceDescription& deviceDescription);

    // Once, after the GSD file has been read; only its values are taken.
    void InitializeChannelsAndUserParameters(const CGsdExtractor& gsd);
    void SetLumcorBlock(bool exists);  // and the commands behind it, among the user parameters

    // IPersistence. Loading throws.
    void LoadFromXML(const std::wstring& text) override;
    std::wstring WriteToXML() override;
    bool IsModified() override { return userParameters_.IsModified(); }
    void ClearModified() override { userParameters_.ClearModified(); }

    // A UILayoutDescription with a control for each user parameter that can be edited.
    std::wstring BuildUserParameterLayout();

    // For the device description.
    void AddUserParameter(LONG parameterId) { modules_.AddUserParameter(parameterId); }
    void AssignParameter(LONG module, LONG parameterId);

    bool SetSelectedModule(LONG slot, LONG module) { return modules_.SetSelectedModule(slot, module); }
    std::wstring GetDPV0Configuration() { return modules_.GetDPV0Configuration(); }
    bool ReadModuleConfiguration(const std::wstring& configuration) {
        return modules_.SetDPV0Configuration(configuration);
    }
    void FillExportDocument(IXMLDOMDocument2* document) { channels_.FillExportDocument(document); }
    bool RefreshChannels(bool restore) { return channels_.RefreshChannels(restore); }
    // These need the GSD file.
    std::wstring CreateBMCPBinHex() { return GetBMCPManager().CreateBMCPBinHex(); }
    bool UpdateBMCP(const std::wstring& text) { return GetBMCPManager().UpdateBMCP(text); }

    void Flush();  // the DTM's channels go

private:
    CProfibusBMCPManager& GetBMCPManager();  // throws NotInitialized

    CDTMBase& dtm_;
    IDeviceDescription& deviceDescription_;
    CVirtualMemory userParameters_;
    CProfibusModuleManager modules_;
    CProfibusChannelManager channels_;
    std::unique_ptr<CProfibusBMCPManager> bmcp_;
};
