#pragma once

#include <memory>
#include <source_location>
#include <string>

#include "DeviceModel/BaseLibraryInterfaces.h"
#include "DeviceModel/CommonServices.h"
#include "DeviceModel/IDeviceModel.h"
#include "DeviceModel/Parameters.h"
#include "DeviceModel/ServiceEnvironments.h"
#include "DeviceModel/VirtualMemory.h"

class CMethodEnvironment;
class IMenuBuilder;

// Owns everything that models one device, and starts it in its order. The bus's model derives from it and
// creates what depends on the bus in the callbacks.
class CDeviceModelBase : public IDeviceModel {
public:
    enum UIKind : LONG { LayoutFile = 0, GeneratedMenus = 1 };  // any other: no user interfaces

    CDeviceModelBase();
    ~CDeviceModelBase() override;

    // Once, after the bus's model has stored the library interfaces. The ids are the ProgIDs of the user
    // interfaces that show the offline and the online data. Throws after having told the frame; the model is
    // then good for nothing but its destruction.
    virtual void Initialize(CDTMBase* dtmBase, LONG uiKind, const std::wstring& offlineUI,
                            const std::wstring& onlineUI);

    IParameters* GetParameters() override { return &parameters_; }
    ICommunication* GetCommunicationService() override { return communicationService_.get(); }
    IUIService* GetUIService() override { return uiService_.get(); }
    IUploadService* GetUploadService() override { return uploadService_.get(); }
    IObserveService* GetObserveService() override { return observeService_.get(); }
    IDownloadService* GetDownloadService() override { return downloadService_.get(); }
    CSynchroniseService* GetSynchroniseService() override { return synchroniseService_.get(); }
    IDocumentationService* GetDocumentationService() override { return documentationService_.get(); }
    IAuditService* GetAuditService() override { return auditService_.get(); }
    IIdentificationService* GetIdentificationService() override { return identificationService_.get(); }
    IPersistenceService* GetPersistenceService() override { return persistenceService_.get(); }
    IExportService* GetExportService() override { return exportService_.get(); }
    IOperations* GetOperations() override { return operations_.get(); }
    IOnlineConsistencyService* GetOnlineConsistencyService() override {
        return onlineConsistencyService_.get();
    }
    ICommonServices* GetCommonServices() override { return commonServices_.get(); }

protected:
    // In the order of the start-up. Each stores what it creates in the member of that name.
    virtual void Callback_CreateCommunicationLayer() = 0;
    virtual void Callback_CreateIdentificationService() = 0;
    virtual void Callback_CreateUpDownloadServices(const CUpDownLoadEnvironment& environment);
    virtual void Callback_CreateObserveService(const CObserveEnvironment& environment);
    virtual void Callback_CreateMethodLayer() {}
    virtual void Callback_CreateExportService(CDTMBase* dtmBase) = 0;
    virtual void Callback_UIServiceCreated() {}
    virtual void Callback_RunInitializers(CDeviceType* deviceType) {}

    std::unique_ptr<CBaseLibraryInterfaces> baseLibraryInterfaces_;
    std::unique_ptr<ICommunication> communicationService_;
    std::unique_ptr<IIdentificationService> identificationService_;
    std::unique_ptr<IUploadService> uploadService_;
    std::unique_ptr<IDownloadService> downloadService_;
    std::unique_ptr<CSynchroniseService> synchroniseService_;
    std::unique_ptr<IObserveService> observeService_;
    std::unique_ptr<CMethodEnvironment> methodEnvironment_;
    std::unique_ptr<IOperations> operations_;
    std::unique_ptr<IExportService> exportService_;
    IMenuBuilder* menuBuilder_ = nullptr;  // the UI service's, if it has one
    std::wstring layoutFileName_;          // for UIKind::LayoutFile

private:
    using Place = std::source_location;

    std::unique_ptr<CVirtualMemory> CreateMemory(CBinaryBuffer& buffer, const wchar_t* name, bool online,
                                                 const std::wstring& userInterface);
    // The steps of the start-up; a failure names the step in its trace.
    void CreateCore(const std::wstring& offlineUI, const std::wstring& onlineUI);
    void CreateCommunicationService();
    void CreateIdentificationService();
    void CreateFDTServices();
    void CreateOperations();
    void CreateExportService(CDTMBase* dtmBase);
    void CreateUIService(LONG uiKind);
    void CreateOnlineConsistencyService();

    void LogInfo(const std::wstring& message);
    // Does the work; a failure is logged, told to the frame and thrown on.
    template <class Work>
    void ReportFailure(const wchar_t* message, const wchar_t* errorKey, Work work,
                       const Place& place = Place::current());

    std::unique_ptr<CCommonServices> commonServices_ = std::make_unique<CCommonServices>();
    CBinaryBuffer offlineBuffer_;
    CBinaryBuffer onlineBuffer_;
    CParameters parameters_;
    std::unique_ptr<CVirtualMemory> offlineMemory_;
    std::unique_ptr<CVirtualMemory> onlineMemory_;
    std::unique_ptr<IUIService> uiService_;
    std::unique_ptr<IDocumentationService> documentationService_;
    std::unique_ptr<IPersistenceService> persistenceService_;
    std::unique_ptr<IAuditService> auditService_;
    std::unique_ptr<IOnlineConsistencyService> onlineConsistencyService_;
};
