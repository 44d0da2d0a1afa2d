#include "ui/framework/areas/StatusArea.h"

#include <span>

#include "dtm/runtime/FdtEnumerations.h"
#include "ui/framework/GlobalUtilities.h"
#include "ui/framework/SharedIcons.h"

namespace {

enum Pane : int {
    ConnectionPane = 500,
    CommunicationPane,
    LockPane,
    DataSetPane,
    ModifiedInDevicePane,
    DirectModePane,
    DiagnosisPane,
    UnusedPane,
    MessagePane,
};
constexpr int widths[] = {120, 24, 140, 24, 24, 24, 24, 24};  // the message has the rest

constexpr std::uintptr_t communicationTimer = 65001;
constexpr UINT shortPause = 100;  // in the communication

constexpr LONG noText = -1;
struct Display {
    int icon = 0;  // none
    LONG text = noText;
};

// By the numbers of their states.
constexpr Display connections[] = {
    {SharedIcon::Connected, UIText::Connected},
    {SharedIcon::Disconnected, UIText::Disconnected},
    {SharedIcon::GoingOnline},
    {SharedIcon::GoingOffline},
    {SharedIcon::Aborted, UIText::Disconnected},
};
constexpr Display dataSets[] = {
    {0, UIText::Default},
    {SharedIcon::Modified, UIText::ValidModified},
    {SharedIcon::Invalid, UIText::InvalidModified},
    {0, UIText::AllDataLoaded},
};
constexpr Display locks[] = {
    {},
    {SharedIcon::DataSet, UIText::DataSet},
    {SharedIcon::DataSetLocked, UIText::DataSetLocked},
    {SharedIcon::Device, UIText::Device},
    {SharedIcon::DeviceLocked, UIText::DeviceLocked},
};
constexpr Display diagnoses[] = {
    {},
    {SharedIcon::Failure, UIText::Failure},
    {SharedIcon::FunctionalCheck, UIText::FunctionalCheck},
    {SharedIcon::OffSpecification, UIText::OffSpecification},
    {SharedIcon::MaintenanceRequired, UIText::MaintenanceRequired},
    {SharedIcon::Ok, UIText::Ok},
};

const Display& Find(std::span<const Display> displays, LONG state, LONG otherwise) {
    const bool isKnown = state >= 0 && state < std::ssize(displays);
    return displays[static_cast<std::size_t>(isKnown ? state : otherwise)];
}

}  // namespace

HWND CStatusArea::Create(HWND parent) {
    bar_.Create(parent, L"", WS_CHILD | WS_VISIBLE | WS_CLIPSIBLINGS | WS_CLIPCHILDREN | SBARS_TOOLTIPS);
    subclass_.SubclassWindow(bar_);
    RECT window;
    bar_.GetWindowRect(&window);
    height_ = window.bottom - window.top;

    std::vector<int> panes;
    std::vector<int> edges;
    int left = 0;
    for (const int width : widths) {
        panes.push_back(ConnectionPane + static_cast<int>(panes.size()));
        edges.push_back(left + width);
        left = edges.back() + bar_.GetGap();
    }
    panes.push_back(MessagePane);
    edges.push_back(-1);
    bar_.SetPanes(panes);
    bar_.SetParts(edges);
    return bar_;
}

BOOL CStatusArea::ProcessWindowMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam,
                                       LRESULT& result, DWORD) {
    const MessageRouter route(this, window, message, wParam, lParam, result);
    return route.Message(WM_TIMER, &CStatusArea::OnTimer);
}

// --- what the DTM tells ---

void CStatusArea::ShowState(const std::wstring& state) {
    SetConnectionState(state == L"Online"         ? ConnectionState::Connected
                       : state == L"GoingOnline"  ? ConnectionState::GoingOnline
                       : state == L"GoingOffline" ? ConnectionState::GoingOffline
                       : state == L"Aborted"      ? ConnectionState::Aborted
                                                  : ConnectionState::Disconnected);
}

void CStatusArea::ShowDataSetState(const std::wstring& state) {
    SetDataSetState(TextToDataSetState(state));
}

void CStatusArea::OnUpdateUI(LONG kind, const std::wstring& payload) {
    if (kind != UI_NOTIFY_DTMINFO) return;
    const IXMLDOMDocument2Ptr info = CGlobalUtilities::LoadXml(payload);
    if (!info) return;
    const auto ifTold = [&](const wchar_t* query, const auto& show) {
        const std::wstring value = CGlobalUtilities::GetNodeValue(info, query);
        if (!value.empty()) show(value);
    };
    ifTold(L"//@state", [&](const std::wstring& value) { ShowState(value); });
    ifTold(L"//@dataSetState", [&](const std::wstring& value) { ShowDataSetState(value); });
    ifTold(L"//@isCommunicating", [&](const std::wstring& value) { SetCommunicating(value == L"1"); });
    ifTold(L"//@modifiedInDevice",
           [&](const std::wstring& value) { SetModifiedInDevice(value == L"1" || value == L"true"); });
}

// --- the panes ---

void CStatusArea::SetMessageText(const std::wstring& text) {
    message_ = text;
    bar_.SetPaneText(MessagePane, text.c_str());
    bar_.SetPaneTipText(MessagePane, text.c_str());  // there may be no room for all of it
}

void CStatusArea::SetConnectionState(LONG state) {
    const Display& display = Find(connections, state, ConnectionState::Disconnected);
    ShowText(ConnectionPane, display.icon, display.text);
}

void CStatusArea::SetDataSetState(LONG state) {
    const Display& display = Find(dataSets, state, DataSetState::Default);
    ShowTip(DataSetPane, display.icon, display.text);
}

void CStatusArea::SetLockState(LONG state) {
    const Display& display = Find(locks, state, LockState::None);
    ShowText(LockPane, display.icon, display.text);
}

void CStatusArea::SetDiagnosisState(LONG state) {
    const Display& display = Find(diagnoses, state, DiagnosisState::None);
    ShowTip(DiagnosisPane, display.icon, display.text);
}

void CStatusArea::SetModifiedInDevice(bool modified) {
    ShowTip(ModifiedInDevicePane, modified ? SharedIcon::ModifiedInDevice : 0,
            modified ? UIText::ModifiedInDevice : noText);
}

void CStatusArea::SetDirectMode(bool direct) {
    ShowTip(DirectModePane, direct ? SharedIcon::DirectMode : 0, direct ? UIText::DirectMode : noText);
}

void CStatusArea::SetCommunicating(bool communicating) {
    if (communicating) {
        bar_.KillTimer(communicationTimer);
        ShowTip(CommunicationPane, SharedIcon::Communication, UIText::CommunicationInProgress);
    } else {
        bar_.SetTimer(communicationTimer, shortPause);
    }
}

LRESULT CStatusArea::OnTimer(UINT, WPARAM id, LPARAM, BOOL& handled) {
    handled = id == communicationTimer;
    if (!handled) return 0;
    bar_.KillTimer(communicationTimer);
    ShowTip(CommunicationPane, 0, noText);
    return 0;
}

void CStatusArea::ShowText(int pane, int icon, LONG textId) {
    bar_.SetPaneText(pane, GetText(textId).c_str());
    bar_.SetPaneIcon(pane, CSharedIcons::GetIcon(icon));
}

void CStatusArea::ShowTip(int pane, int icon, LONG textId) {
    bar_.SetPaneTipText(pane, GetText(textId).c_str());
    bar_.SetPaneIcon(pane, CSharedIcons::GetIcon(icon));
}

std::wstring CStatusArea::GetText(LONG id) const {
    return texts_ && id != noText ? texts_->GetText(id) : std::wstring();
}
