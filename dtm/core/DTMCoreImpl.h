#pragma once

#include <atomic>
#include <functional>
#include <initializer_list>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <string>

#include "DeviceModel/BrandingManager.h"
#include "DeviceModel/Profibus/GsdExtractor.h"
#include "dtm/Profibus/MasterSlaveBusInfo.h"
#include "dtm/Profibus/ProfibusPAUtilities.h"
#include "dtm/actuator/TalvexDeviceModel.h"
#include "dtm/communication/ChannelCallbackBase.h"
#include "dtm/core/CommandRequest.h"
#include "dtm/core/DTMSettings.h"
#include "dtm/object/DTMBase.h"
#include "dtm/object/StringObject.h"
#include "dtm/runtime/WorkerQueue.h"

class CProfibusExportService;
class ICommunicationOptimizer;
class IOperations;
class IUIService;

// The DTM of the valve actuators. The frame's thread, on which the user interfaces call, too, only checks and
// queues; every job that needs the device, runs a method or waits for the user is done by the command worker,
// one at a time, and told by notifications.
//
// One source file for each of the sections below.
class CDTMCoreImpl : public CDTMBase, private IStateObserver, public CChannelCallbackBase {
public:
    CDTMCoreImpl();
    ~CDTMCoreImpl() override;

    // --- DTMCoreImpl.cpp: start and settings ---

    bool Initialize(HMODULE module, IUnknown* owner) override;

    // --- DTMCoreItems.cpp: messages for the user interfaces, and the cancel of a transfer ---

    HRESULT ShowUserMessage(LONG messageType, BSTR title, BSTR text);
    HRESULT AskUserQuestion(LONG messageType, BSTR title, BSTR text, LONG buttons, LONG defaultButton,
                            LONG* answer);
    HRESULT CancelUpload(BSTR invokeId, VARIANT_BOOL* result);

    // --- DTMCoreConfiguration.cpp: the device's cyclic data ---

    HRESULT GetDPV0ConfigurationXML(BSTR* document);
    HRESULT SetDPV0ConfigurationXML(BSTR document, VARIANT_BOOL* result);
    HRESULT GetSlotUserParameterLayout(BSTR slot, BSTR* layout);

    // --- DTMCoreDocumentation.cpp ---

    HRESULT _GetDocumentation(BSTR functionCall, BSTR* documentation);

    // --- DTMCoreTransfers.cpp ---

    // At most one of each kind waits or runs.
    HRESULT UploadRequest(BSTR invokeId, BSTR parameterPath, VARIANT_BOOL* result);
    HRESULT DownloadRequest(BSTR invokeId, BSTR parameterPath, VARIANT_BOOL* result);

    // --- DTMCoreParameterRequests.cpp: single parameters and lists of them, on the device ---

    HRESULT QueueParameterRequest(LONG context, BSTR requester, LONG parameterId, VARIANT_BOOL front);
    HRESULT QueueParameterRequestAlt(LONG context, BSTR requester, LONG parameterId, VARIANT_BOOL front);
    HRESULT CancelParameterReadRequests(BSTR requester, VARIANT_BOOL all, VARIANT_BOOL* result);
    HRESULT CancelParameterWriteRequests(BSTR requester, VARIANT_BOOL all, VARIANT_BOOL* result);
    HRESULT EnhancedAccessRequest(LONG context, BSTR requester, BSTR list, VARIANT_BOOL front);

    // --- DTMCoreEditSessions.cpp ---

    HRESULT _ManageEditSession(LONG context, LONG code, BSTR text, VARIANT_BOOL* accepted);

    // --- DTMCoreMethods.cpp ---

    HRESULT QueueMethodRequest(BSTR requester, BSTR method, VARIANT_BOOL* result);
    HRESULT CancelMethod(BSTR method, VARIANT_BOOL* result);
    HRESULT SendMethodAnswer(BSTR page, VARIANT_BOOL* result);

    // --- DTMCoreActuatorJobs.cpp: datalogger and EEPROM ---

    HRESULT UploadDataloggerRequest(BSTR filename, VARIANT_BOOL* result);
    HRESULT ResetDataloggerRequest(VARIANT_BOOL* result);
    HRESULT UploadEepromRequest(BSTR filename, VARIANT_BOOL* result);
    HRESULT ViewDataloggerFileRequest(BSTR filename, BSTR* fileContent, VARIANT_BOOL* result);
    HRESULT ViewEepromFileRequest(BSTR filename, BSTR* fileContent, VARIANT_BOOL* result);
    HRESULT RequestDefaultDataloggerFilename(VARIANT_BOOL* result);
    HRESULT RequestDefaultEepromFilename(VARIANT_BOOL* result);
    HRESULT CancelUploadDatalogger(VARIANT_BOOL* result);
    HRESULT CancelUploadEeprom(VARIANT_BOOL* result);

    // --- DTMCoreParameterAccess.cpp: what the user interfaces show and let edit ---

    HRESULT GetLayoutDescription(BSTR progId, LONG dataSet, BSTR* layout);
    HRESULT GetViewDataForControls(BSTR progId, LONG dataSet, LONG viewId, BSTR* viewData);
    HRESULT GetViewData(LONG dataSet, BSTR controls, BSTR* viewData);
    HRESULT GetParameterDescription(LONG dataSet, LONG parameterId, LONG* parameterType, BSTR* controlData);
    HRESULT SetEngineeringValue(LONG dataSet, LONG parameterId, BSTR value, BSTR* errorText);
    HRESULT EvaluateFunctionXML(BSTR functionCall, LONG* dataSet);
    HRESULT GetLayoutDescriptionAlt(BSTR progId, LONG dataSet, LONG viewId, BSTR* layout);

private:
    enum class Identity : LONG { NotChecked = 0, Confirmed = 1, Failed = 2 };

    // --- DTMCoreImpl.cpp ---

    void Callback_GetLoggerConfiguration() override;

    // --- DTMCoreDeviceType.cpp: device types, set-up of the device model, identity ---

    bool Callback_AcceptDeviceType(CDeviceType& deviceType) override;
    void Callback_SetDeviceType(CDeviceType& deviceType) override;
    void Callback_GetDeviceIdentity(CDTMInformationDocumentImpl& information) override;
    std::wstring Callback_GetDeviceIdentificationInformation(CDeviceType& deviceType,
                                                             const std::wstring& protocolId) override;
    std::wstring Callback_GetTag() override { return tag_.GetString(); }
    CLSID Callback_GetClassId() override;
    void Callback_OnDataSetEvent(DataSetEvent event) override;
    void SetupDeviceModelUserInterfaces(CDeviceType& deviceType);
    void SetupDeviceModelForDeviceType(CDeviceType& deviceType);

    // --- DTMCoreFunctions.cpp ---

    void RegisterFunctions();
    void Callback_UpdateFunctionStatus(IXMLDOMDocument2* functions, LONG operationPhase) override;
    void NotifyUserInterfaces(LONG kind, const std::wstring& payload);  // the online ones
    void UpdateDeviceGeneration();

    // --- DTMCoreItems.cpp ---

    void Callback_SetLanguage(const std::wstring& languageId) override;
    void Callback_GetItem(const std::wstring& key, _variant_t& value) override;
    bool Callback_SetItem(const std::wstring& key, const _variant_t& value) override;
    std::wstring GetBrandedVersion();

    // --- DTMCoreCommunication.cpp: communication set, another address, both releases ---

    bool Callback_OnCommunicationSet() override;
    void LeaveOldAddress();
    // On the worker, before each request; and whether there is another address since then.
    void FollowAddress();
    bool HasOtherAddress() const { return addressNumber_ != workerAddressNumber_; }
    bool Callback_PrepareToReleaseCommunication(bool& signalsLater) override;
    // Not before the end of the shutdown: a connection that the worker still makes could not be closed.
    bool Callback_ReleaseCommunication() override { return !shutdownThread_.IsValid(); }
    bool Callback_PrepareToRelease() override;
    void ShutdownThreadProc();
    void FinishShutdown();
    // Throws DtmBusy when the frame's thread may not wait for the worker now: it serves a call of the worker,
    // a documentation is in the making, or the communication is being released.
    void VerifyWaitForWorker();
    // For a release: has the worker end what it is at, carry out what outlives the release, and stop. False
    // when that takes too long; the worker then goes on.
    bool StopWorker(DWORD milliseconds);
    void CancelPresentRequest();  // whatever the worker is at comes to its end soon, if it can

    // --- DTMCoreConfiguration.cpp ---

    void Callback_FillExportDocument(CDTMParameterDocumentImpl& document) override;
    bool Callback_ApplyParameterDocument(CDTMParameterDocumentImpl& document) override;
    void ReadBusInformation(CDTMParameterDocumentImpl& document);
    bool OnSetChannelParameters(const std::wstring& channelId, const std::wstring& protocolId,
                                const std::wstring& document) override;
    bool IsOtherChannelProtected(const std::wstring& channelId);
    void CheckExportService(CDeviceType& deviceType);
    // Null before the device type is taken, and without its GSD file.
    CProfibusExportService* GetExportService();
    std::wstring GetModuleConfigurationText();
    bool TakeModuleConfiguration(const std::wstring& configuration);  // all of it, or nothing
    // Tells the frame and the pages of them, too.
    void StoreAppliedEdits(LONG dataSet, bool hasChanged);
    void StoreChanges();
    // Brings what the data set holds into the export service, and what it lacks from there. In Config, when
    // the frame can be reached. False when the stored modules are damaged.
    bool CheckModuleConfigurationAgainstGsd();

    // --- DTMCoreDocumentation.cpp ---

    void AwaitDocumentation(const DocumentationJob& job);
    void HandlePrintRequest(DocumentationJob& job);
    void RequestPrint(const std::wstring& functionId);  // asks the frame, outside of whatever call this is

    // --- DTMCoreWorker.cpp: the command worker and what only it does ---

    void StartWorkerQueue();  // unless it runs; throws when it cannot start, or the DTM is being released
    // The one way into the queue. A refused request ends here, and with it the wait for its outcome. What
    // stops the valve goes first, and a new command takes the place of the movements that still wait.
    bool Enqueue(std::unique_ptr<CommandRequest> request, bool front);
    std::unique_ptr<CommandRequest> MakeRequest(CommandKind kind);  // whose end tells that it was not served
    // Removes waiting requests for whoever has made them, and so needs not be told of their end. What stops
    // the valve stays: the movement that follows it may come too late.
    void WithdrawRequests(const std::function<bool(const CommandRequest&)>& matches);
    void TellUnserved(const CommandRequest& request);
    void ProcessCommandRequest(CommandRequest& request);
    void Serve(CommandRequest& request);
    void CloseConnection();
    void OnStateChanged(DtmState oldState, DtmState newState, const std::wstring& info) override;
    bool IsCommunicating() { return GetStateMachine()->IsCommunicating(); }

    // --- DTMCoreTransfers.cpp ---

    // `prepare` may ask the user.
    bool RequestTransfer(CommandKind kind, const std::wstring& invokeId,
                         const std::function<bool()>& prepare);
    bool HasTransfer(CommandKind kind);  // that waits or runs; not while it asks the user
    bool IsOtherTransferWaiting(CommandKind kind);
    void TellUnservedTransfer(const CommandRequest& request);
    // Before anybody hears of its end. True when the frame has cancelled it, and so hears nothing of that.
    bool ForgetTransfer(const CommandRequest& request);
    void UploadParameters(const CommandRequest& request);
    void DownloadParameters(const CommandRequest& request);

    // --- DTMCoreParameterRequests.cpp ---

    // A write takes the page's edit with it, in place of a write of the same parameter that still waits.
    std::unique_ptr<CommandRequest> MakeEditRequest(LONG context, LONG code, const std::wstring& text,
                                                    const std::wstring& requester = {});
    // False when nobody will read it: a read that waits already does for both.
    bool QueueRead(LONG context, const std::wstring& requester, LONG parameterId, bool front);
    // The requests of edit sessions with these codes. Who takes back his own hears nothing more of them.
    void RemoveRequests(std::initializer_list<LONG> codes, const std::wstring& requester, bool all);
    ICommunicationOptimizer* GetOptimizer();  // may be null

    // On the worker.
    void HandleCommunicationRequest(LONG parameterId, bool write);  // throws when the device refuses
    // As the request carries it, else as the online data set has it. Throws when that is not possible now, or
    // too late.
    void WriteValue(const CommandRequest& request, LONG parameterId);
    // <Parameter id="2" engineeringValue="5.5"/> for each one; ends at the first that fails.
    void HandleWriteSeveralParameterToDevice(const CommandRequest& request);

    // --- DTMCoreEditSessions.cpp ---

    bool QueueEditRequest(LONG context, LONG code, const std::wstring& text);
    bool HasEditAction(LONG context, LONG code, const std::wstring& text);
    bool MustWaitForTransfer();  // or for the end of other edits that does
    bool HasUnappliedEdits();    // of the stored data set; those whose end waits are none any more
    void TakeEffect(CommandRequest& request);

    // On the worker.
    void ExecuteFunctionCall(CommandRequest& request);
    void ExecuteManageEditSessionFromOnlineView(CommandRequest& request);
    void PreEditActionDeviceDisconnect(LONG context, const std::wstring& listOfControls);
    void PostEditActionDeviceDisconnect(LONG context, LONG parameterId);
    void RunEditActions(const wchar_t* disconnected, const std::function<void()>& run);
    void WriteAuditEntry(const std::wstring& text);
    void StoreUserDocumentation(const std::wstring& text);

    // --- DTMCoreParameterAccess.cpp ---

    IUIService& GetUIService();  // throws before the device type is taken
    // Hands out what the service tells; after a failure E_FAIL, and the argument is left alone.
    HRESULT AnswerDescription(BSTR* description, const std::function<std::wstring(IUIService&)>& describe,
                              const Place& place = Place::current());

    // --- DTMCoreMethods.cpp ---

    // E_FAIL before there are methods.
    HRESULT AnswerMethodLayer(VARIANT_BOOL* result, const std::function<void(IOperations&)>& work,
                              const Place& place = Place::current());
    void RunDeviceModelRequest(CommandRequest& request);

    // --- DTMCoreActuatorCheck.cpp: whether the connected actuator is the right one ---

    void ForgetActuator();  // whatever is there next is checked anew
    void ForgetValues();    // that it has told; nobody takes them for present ones any more
    bool IsIdentityCheckNeeded();

    // On the worker. What is not silent is told to the pages, and a failure to the user.
    bool IsChecked();           // over this connection
    bool IsCheckOutstanding();  // of the actuator, or of the online data set
    bool IsRightActuator(bool silent = true);
    bool EnsureIdentityAndConsistency(bool silent = true);   // and the online data set agrees with it
    void SignalError(const std::wstring& message) override;  // but of a check that fails again
    bool CheckDeviceIdentity(bool silent);
    void RefuseActuator();
    void CheckActuatorTypeForFunctionXML();
    void CheckAfterTransfer();  // that has succeeded

    // --- DTMCoreActuatorJobs.cpp ---

    // Who hears how a job goes.
    static constexpr wchar_t dataloggerControl[] = L"PemrithExtract.UICtrl.Upload";
    static constexpr wchar_t eepromControl[] = L"Simbrel.UICtrl.Upload";

    struct FileUpload;
    static const FileUpload dataloggerUpload;
    static const FileUpload eepromUpload;
    using FileViewer = bool(const std::wstring& path, std::wstring& content, std::wstring& error);

    bool RequestFileUpload(const FileUpload& upload, const std::wstring& fileName);
    HRESULT ViewFile(BSTR filename, BSTR* fileContent, VARIANT_BOOL* result, FileViewer* view,
                     const wchar_t* errorKey, const wchar_t* titleKey, const Place& place = Place::current());
    // To the frame, and to the user in a message box.
    void TellFailure(const wchar_t* titleKey, const std::wstring& text);
    bool RunJob(const std::function<bool()>& job);
    void UploadFile(const FileUpload& upload, const std::wstring& fileName);
    void ResetDatalogger();
    void TellDefaultFileName(CommandKind kind);

    DTMSettings settings_;
    CBrandingManager branding_;

    // What the data set holds of this DTM itself.
    CStringObject tag_;
    CMasterSlaveBusInfo busInformation_;
    CStringObject moduleConfiguration_;

    CGsdExtractor gsd_;                              // of the device type
    std::optional<std::wstring> unreadableGsdFile_;  // its path, when it cannot be read

    CCommunicationProvider provider_;
    CDPV1AccessSynchron access_;
    CProfibusPAUtilities device_;
    std::unique_ptr<CTalvexDeviceModel> deviceModel_;

    std::atomic<Identity> identity_ = Identity::NotChecked;
    ULONG checkedConnection_ = 0;  // over which it was confirmed; this and the next one are the worker's
    DWORD lastFailure_ = 0;        // to connect or to confirm it, in the time of GetTickCount
    std::atomic<DWORD> repeatingThread_ = 0;  // the worker's, while it makes a failed check again
    std::atomic<bool> isOldDevice_ = true;
    std::atomic<bool> cancelDatalogger_ = false;
    std::atomic<bool> cancelEeprom_ = false;

    std::atomic<ULONG> queueLimit_ = 100;  // of waiting requests, for edit sessions
    std::atomic<bool> shuttingDown_ = false;
    std::atomic<bool> drainsQueue_ = false;  // a release runs: the queue takes only what it will carry out
    std::atomic<CommandKind> present_ = CommandKind::None;  // what the worker is at
    std::atomic<ULONG> addressNumber_ = 0;  // how often the bus address has changed during a communication
    ULONG workerAddressNumber_ = 0;         // of the address that the worker, whose it is, connects to

    std::mutex lock_;  // for the members below up to the blank line; nothing is called inside it
    GUID workerLogicalThread_ = GUID_NULL;  // under which the worker calls the frame
    struct Transfer {
        std::wstring invokeId;
        bool isPrepared = false;  // the user may be asked before
        bool isCanceled = false;  // by the frame
    };
    std::optional<Transfer> upload_;  // from the request to the end
    std::optional<Transfer> download_;

    // What pages have edited in the online data set, by parameter, until they ask for its write. Of the
    // frame's thread alone: a read may bring the old value back at any moment.
    std::map<std::wstring, std::wstring> onlineEdits_;
    ThreadHandle shutdownThread_;  // of the frame's thread alone; runs from a release of the communication on
    Threading::CWorkerQueue<CommandRequest> worker_;  // ends first
};
