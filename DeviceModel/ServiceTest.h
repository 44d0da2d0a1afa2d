#pragma once

#include <functional>

#include "DeviceModel/ICommunication.h"
#include "DeviceModel/ModelTest.h"
#include "dtm/runtime/IDTMNotification.h"

// Notes what the DTM object tells the frame.
class NotedFrame : public IDTMNotification {
public:
    void SignalParameterChanged() override {}
    bool SignalSaveRequest() override { return true; }
    void SignalFunctionChanged() override {}
    void SignalFunctionFinished(const std::wstring&, bool) override {}
    void SingalApplicationClosed(const std::wstring&) override {}
    void SignalPreparedToRelease() override {}
    void SignalScanResponse(const std::wstring&, const std::wstring&) override {}
    void SignalError(const std::wstring& message) override { errors.push_back(message); }
    void SignalOnlineStateChanged(bool) override {}
    void SignalPreparedToReleaseCommunication() override {}
    void SignalProgress(const std::wstring&, SHORT percentage, bool show) override {
        progress.push_back(std::to_wstring(percentage) + (show ? L"" : L" hidden"));
    }
    void SignalUploadFinished(const std::wstring&, bool) override {}
    void SignalDownloadFinished(const std::wstring&, bool) override {}
    void SignalPrint(LONG, bool) override {}
    bool SignalAuditTrailTransaction(bool start) override {
        if (keepsAuditTrail) events.push_back(start ? L"begin" : L"end");
        return keepsAuditTrail;
    }
    void SignalAuditTrailEvent(const std::wstring& event) override { events.push_back(event); }
    void SignalExplorerView1(const std::wstring&, const std::wstring&) override {}
    void SignalExplorerView4(const std::wstring&, const std::wstring&) override {}
    void SignalExplorerView3(const std::wstring&, const std::wstring&) override {}

    std::vector<std::wstring> errors;
    std::vector<std::wstring> progress;
    std::vector<std::wstring> events;  // of the audit trail
    bool keepsAuditTrail = true;
};

// A device for single parameters: notes what is read ("7") and written ("7!"), and does what it is told.
class ScriptedCommunication : public ICommunication {
public:
    void ReadParameter(LONG id) override {
        log.push_back(std::to_wstring(id));
        if (onRead) onRead(id);
    }
    void WriteParameter(LONG id, bool) override {
        log.push_back(std::to_wstring(id) + L"!");
        if (onWrite) onWrite(id);
    }
    void HandleCommunicationRequest(const CommunicationRequest&) override {}
    ICommunicationOptimizer* GetCommunicationOptimizer() override { return nullptr; }
    void AddDeviceCommunication(CBaseLibraryInterfaces&) override {}
    void SetOperations(IOperations*) override {}

    std::vector<std::wstring> log;
    std::function<void(LONG)> onRead;
    std::function<void(LONG)> onWrite;
};
