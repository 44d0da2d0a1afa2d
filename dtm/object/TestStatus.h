/*
 * Stands in for a real status in tests by keeping plain values that the setters write and the
 * getters return. The fields are public, so a test can prepare or inspect them without going
 * through the interface. Checks are answered with true whatever the state is, and the texts for
 * tag, version and language are fixed.
 */
#pragma once

#include "dtm/object/IDTMStatus.h"

// A DTM object's status for tests: holds what is set and refuses nothing.
class TestStatus : public IDTMStatus {
public:
    // Keeps just the new state; the kind of change and the text are dropped, and nobody is
    // notified.
    void SetState(DtmState newState, StateChange, const std::wstring&) override { state = newState; }
    void SetDataSetState(LONG newState) override { dataSetState = newState; }
    void SetIsCommunicating(bool) override {}
    DtmState GetState() override { return state; }
    LONG GetDataSetState() override { return dataSetState; }
    bool VerifyOutgoingCondition(OutgoingCall) override { return true; }
    bool VerifyCondition(DtmOperation) override { return true; }
    bool IsBusy() override { return busy; }
    void SetBusy(bool isBusy) override { busy = isBusy; }
    std::wstring GetTag() override { return L"tag"; }
    std::wstring GetSystemTag() override { return L"system tag"; }
    std::wstring GetVersionInfo() override { return L"1.0"; }
    bool IsPrivateDialogEnabled() override { return privateDialogEnabled; }
    void CanOpenPrivateDialog(bool enabled) override { privateDialogEnabled = enabled; }
    LONG GetFdtVersion() override { return fdtVersion; }
    std::wstring GetStatusText() override { return statusText; }
    void SetStatusText(const std::wstring& text) override { statusText = text; }
    void SetIsModifiedInDevice(bool modified) override { modifiedInDevice = modified; }
    bool GetIsModifiedInDevice() override { return modifiedInDevice; }
    std::wstring GetLanguage() override { return L"1033"; }

    // A test that needs another starting state must set it first.
    DtmState state = DtmState::Configured;
    LONG dataSetState = 0;
    LONG fdtVersion = 1;  // FDT 1.2.1
    bool busy = false;
    bool privateDialogEnabled = true;
    bool modifiedInDevice = false;
    std::wstring statusText;
};
