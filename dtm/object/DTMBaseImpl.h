#pragma once

#include <atomic>
#include <functional>
#include <memory>
#include <mutex>
#include <source_location>
#include <string>

#include "dtm/communication/LinkedDTMList.h"
#include "dtm/documents/DTMParameterDocumentImpl.h"
#include "dtm/documents/DeviceType.h"
#include "dtm/documents/FdtVersionExtender.h"
#include "dtm/documents/UserInfo.h"
#include "dtm/object/DTMStateMachine.h"
#include "dtm/object/FunctionManager.h"
#include "dtm/object/IContainerServices.h"
#include "dtm/object/IDTMStatus.h"
#include "dtm/object/IFdtInterfaceAccess.h"
#include "dtm/object/InternalPersistenceAdapter.h"
#include "dtm/object/OnlineStateObserver.h"
#include "dtm/object/PersistenceManager.h"
#include "dtm/object/UIManager.h"
#include "dtm/runtime/IDTMNotification.h"
#include "interfaces/NorvixSatellite.h"
#include "platform/system/Module.h"

class CBaseException;
class CDTMBase;
class CMessageDecoupler;

// The services of one DTM object: its state, its documents and managers, and everything that it asks of the
// frame or tells it. CDTMBase derives from it.
//
// The frame's interfaces are kept in the global interface table, so every service may be used on any thread.
// Once terminated the object refuses every operation and no longer reaches the frame.
class CDTMBaseImpl : public IDTMNotification,
                     public IContainerServices,
                     public IFdtInterfaceAccess,
                     public IDTMStatus {
public:
    CDTMBaseImpl();
    ~CDTMBaseImpl() override;

    CPersistenceManager* GetPersistenceManager() { return &persistenceManager_; }
    CFunctionManager* GetFunctionManager() { return &functionManager_; }
    CDTMParameterDocumentImpl* GetParameterDocument() { return &parameterDocument_; }
    CDTMStateMachine* GetStateMachine() { return &stateMachine_; }
    CUIManager* GetUIManager() { return &uiManager_; }
    CUserInfo* GetUserInfo() { return &userInfo_; }
    CLinkedDTMListImpl* GetLinkedDTMList() { return &linkedDTMs_; }
    CDeviceType* GetDeviceType() { return &deviceType_; }
    std::shared_ptr<CFdtVersionExtenderBase> GetVersionExtender();
    std::wstring GetSchemaPath();

    // Keeps this object alive, which the frame may release in the middle of any call. What the frame calls
    // holds it by itself.
    virtual IUnknownPtr GetOwner() const = 0;

    // Has the work done on the frame's thread, outside of whatever call asks for it. From any thread; false
    // when there is no hidden window, or no longer.
    bool PostWork(std::function<void()> work);

    // The DTM's own channel object of that name; throws ChannelNotFound when there is none.
    IFdtChannelPtr FindChannelByName(const std::wstring& name);

    // IDTMNotification
    void SignalParameterChanged() override;
    bool SignalSaveRequest() override;
    void SignalFunctionChanged() override;
    void SignalFunctionFinished(const std::wstring& invokeId, bool success) override;
    void SingalApplicationClosed(const std::wstring& invokeId) override;
    void SignalPreparedToRelease() override;
    void SignalScanResponse(const std::wstring& invokeId, const std::wstring& response) override;
    void SignalError(const std::wstring& message) override;
    void SignalOnlineStateChanged(bool online) override;
    void SignalPreparedToReleaseCommunication() override;
    void SignalProgress(const std::wstring& title, SHORT percentage, bool show) override;
    void SignalUploadFinished(const std::wstring& invokeId, bool success) override;
    void SignalDownloadFinished(const std::wstring& invokeId, bool success) override;
    void SignalPrint(LONG functionId, bool checkPrintable) override;
    bool SignalAuditTrailTransaction(bool start) override;
    void SignalAuditTrailEvent(const std::wstring& event) override;
    void SignalExplorerView1(const std::wstring& first, const std::wstring& second) override;
    void SignalExplorerView4(const std::wstring& first, const std::wstring& second) override;
    void SignalExplorerView3(const std::wstring& first, const std::wstring& second) override;

    // IContainerServices
    bool OpenActiveXRequest(const std::wstring& functionCall) override;
    bool CloseActiveXRequest(const std::wstring& invokeId, bool decoupled) override;
    bool LockDataSet() override;
    bool UnlockDataSet() override;
    IUnknownPtr GetDTMForSystemTag(const std::wstring& systemTag) override;
    bool ReleaseDTMForSystemTag(const std::wstring& systemTag) override;
    bool IsProtocolRequired(const std::wstring& childSystemTag, const std::wstring& protocolId) override;
    void GetLinkedDTMs(const std::wstring& systemTag, const std::wstring& channelPath,
                       std::vector<std::wstring>& systemTags) override;
    std::wstring UserDialog(const std::wstring& message) override;
    IFdtContainerPtr GetContainer() override;
    void GetChildren(const std::wstring& channelName, std::vector<std::wstring>& systemTags) override;
    void DeleteChild(const std::wstring& channelName, const std::wstring& childSystemTag) override;
    std::wstring CreateChild(const std::wstring& channelName, const std::wstring& description) override;

    // IFdtInterfaceAccess
    IFdtCommunicationPtr GetCommunication() override;
    IDtmEventsPtr GetDtmEvents() override { return GetContainer(); }
    IDtmEvents2Ptr GetDtmEvents2() override { return GetContainer(); }
    IDtmScanEventsPtr GetScanEvents() override { return GetContainer(); }
    IDtmAuditTrailEventsPtr GetAuditTrailEvents() override { return GetContainer(); }

    // IDTMStatus
    void SetState(DtmState state, StateChange change = StateChange::Checked,
                  const std::wstring& info = {}) override;
    void SetDataSetState(LONG state) override;
    void SetDataSetEdited();  // an invalid one stays so: edits bring back no lost values
    void SetIsCommunicating(bool communicating) override;
    DtmState GetState() override { return stateMachine_.GetState(); }
    LONG GetDataSetState() override { return dataSetState_; }
    bool VerifyOutgoingCondition(OutgoingCall call) override;
    bool VerifyCondition(DtmOperation operation) override;
    bool IsBusy() override { return busy_; }
    void SetBusy(bool busy) override { busy_ = busy; }
    std::wstring GetSystemTag() override;
    bool IsPrivateDialogEnabled() override { return privateDialogEnabled_; }
    void CanOpenPrivateDialog(bool enabled) override;
    LONG GetFdtVersion() override;
    std::wstring GetStatusText() override;
    void SetStatusText(const std::wstring& text) override;
    void SetIsModifiedInDevice(bool modified) override;
    bool GetIsModifiedInDevice() override { return modifiedInDevice_; }
    std::wstring GetLanguage() override;

protected:
    // The hidden window on the frame's thread that has work done outside of the frame's calls. `released` is
    // called when it has gone after PostReleaseMessage, which is false without a window.
    bool CreateHiddenWindow(std::function<void()> released);
    bool PostReleaseMessage();
    void CloseHiddenWindow();

    // Makes the object ready; throws when it cannot be.
    void InitializeServices(CDTMBase* owner, HMODULE module);
    // Closes what is open and gives everything of the frame back; calling it again does nothing.
    void TerminateServices();

    // The outside satellite's collection, which holds the DTM's channel objects. Throws ComObjectNotCreated.
    virtual IChannelDictionaryPtr OnCreateChannelCollection();
    IChannelDictionaryPtr GetChannels() const { return channels_; }

    void SetSystemTag(const std::wstring& systemTag);
    void SetContainer(IFdtContainer* container);  // null: none
    void SetCommunication(IFdtCommunication* communication);
    void SetLanguage(const std::wstring& languageId);
    void SetUserInfo(const std::wstring& userInformation);
    void SetDeviceType(CDeviceType& deviceType);
    void SetFdtVersion(LONG version);

    void LogFailure(const CBaseException& failure);

    std::atomic<bool> releasing_ = false;  // a release or a deletion runs

private:
    // Where the satellite component is not registered, its library registers itself.
    static void SelfRegistration(HMODULE module);

    void TellEvents(const wchar_t* failure, const std::function<HRESULT(IDtmEvents&, BSTR systemTag)>& call,
                    const std::source_location& place = std::source_location::current());
    void TellExplorer(const std::function<void(IFdtExplorer&)>& call, const std::wstring& payload);
    bool PublishLoadedData();  // false when it is not published; failures are logged and told
    bool AskForDataSet(OutgoingCall call, bool lock);
    // These throw when the frame may not be asked now; the second one also when it has no topology.
    IFdtTopologyPtr GetTopology();
    IFdtTopologyPtr RequireTopology();
    _bstr_t GetOwnChannelPath(const std::wstring& channelName);
    void LogDtmImbalance();
    void NotifyDtmInfo(const wchar_t* attribute, const std::wstring& value);

    std::unique_ptr<CMessageDecoupler> decoupler_;  // null without a hidden window
    std::atomic<bool> initialized_ = false;
    std::atomic<bool> terminated_ = false;

    std::atomic<DWORD> containerCookie_ = 0;
    std::atomic<DWORD> communicationCookie_ = 0;

    std::atomic<LONG> dataSetState_ = 0;
    std::atomic<bool> communicating_ = false;
    std::atomic<bool> modifiedInDevice_ = false;
    std::atomic<bool> privateDialogEnabled_ = false;
    std::atomic<bool> busy_ = false;

    std::mutex lock_;  // guards the members below up to the blank line; nothing is called or locked inside it
    std::wstring systemTag_;
    std::wstring schemaPath_;
    std::wstring language_;
    std::wstring statusText_;
    std::shared_ptr<CFdtVersionExtenderBase> versionExtender_;

    CDeviceType deviceType_;
    CInternalPersistenceAdapter persistenceAdapter_{*this, deviceType_, functionManager_};
    CPersistenceManager persistenceManager_;
    CDTMParameterDocumentImpl parameterDocument_;
    CFunctionManager functionManager_;
    CDTMStateMachine stateMachine_;
    CUIManager uiManager_;
    CUserInfo userInfo_;
    IChannelDictionaryPtr channels_;
    CLinkedDTMListImpl linkedDTMs_;
    COnlineStateObserver onlineStateObserver_;
};
