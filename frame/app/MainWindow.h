#pragma once

#include <deque>
#include <vector>

#include "frame/app/ActuatorSession.h"
#include "platform/atl/DialogImpl.h"
#include "platform/atl/OwnedHandles.h"

// The host's main window: the functions of an actuator's DTM, its connection, the switches of the simulated
// actuator, and what the DTM has said.
class MainWindow : public CDialogImpl<MainWindow> {
public:
    static constexpr int IDD = 100;

    explicit MainWindow(ActuatorSession& session);
    ~MainWindow() override;

    // The pages of these functions are opened side by side as soon as the DTM offers both.
    void OpenWhenReady(LONG leftFunction, LONG rightFunction) { awaited_ = {leftFunction, rightFunction}; }

    BOOL ProcessWindowMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam, LRESULT& result,
                              DWORD map) override;

private:
    LRESULT OnInitDialog(UINT, WPARAM, LPARAM, BOOL&);
    LRESULT OnSize(UINT, WPARAM, LPARAM, BOOL&);
    LRESULT OnSmallestSize(UINT, WPARAM, LPARAM lParam, BOOL&);
    LRESULT OnTimer(UINT, WPARAM, LPARAM, BOOL&);
    LRESULT OnRefresh(UINT, WPARAM, LPARAM, BOOL&);
    LRESULT OnClose(UINT, WPARAM, LPARAM, BOOL&);

    LRESULT OnConnect(WORD, WORD, HWND, BOOL&);
    LRESULT OnDisconnect(WORD, WORD, HWND, BOOL&);
    LRESULT OnTransfer(WORD, WORD id, HWND, BOOL&);
    LRESULT OnSave(WORD, WORD, HWND, BOOL&);
    LRESULT OnFunction(WORD, WORD id, HWND, BOOL&);
    LRESULT OnSelector(WORD, WORD, HWND, BOOL&);
    LRESULT OnSwitch(WORD, WORD id, HWND, BOOL&);

    void AskForRefresh();
    void ShowFunctions();
    void ShowConnection();
    void ShowActuator();
    void ShowProgress(const ActuatorSession::Progress& progress);
    void AddMessage(const std::wstring& text);
    void OpenAwaited();
    void CloseAfterTransfer();
    bool ClosePages();
    void MakeFunctionRow(int row);
    bool IsChecked(int id) const;
    void SetChecked(int id, bool checked);

    ActuatorSession& session_;
    Actuator& actuator_;
    IconPtr icon_;
    bool willRefresh_ = false;
    bool closesAfterTransfer_ = false;
    std::vector<ActuatorSession::Function> functions_;  // a row for each
    std::vector<LONG> awaited_;
    std::deque<std::wstring> messages_;
};
