#include "frame/app/MainWindow.h"

#include <algorithm>

#include "frame/app/MainWindowTemplate.h"
#include "platform/system/Clock.h"
#include "platform/system/FormatText.h"
#include "platform/window/MessageBox.h"

using namespace mainwindow;

namespace {

const ModuleResources resources({.dialogs = dialogs, .pictures = pictures});

constexpr UINT refresh = WM_APP + 1;
constexpr UINT actuatorPeriod = 200;  // in milliseconds
constexpr std::size_t longestList = 500;
constexpr int titleBar = 40;           // that a window manager may add
constexpr LONG offlineParameters = 2;  // the function
constexpr BYTE outputsRecord = 29;
constexpr BYTE positionRecord = 33;

constexpr int rowHeight = 17;  // of functions, in dialog units

constexpr std::pair<Actuator::Selector, LPCWSTR> selectorPlaces[] = {
    {Actuator::Selector::Remote, L"Remote"},
    {Actuator::Selector::Local, L"Local"},
    {Actuator::Selector::Stop, L"Local stop"},
};

}  // namespace

MainWindow::MainWindow(ActuatorSession& session)
    : session_(session), actuator_(session.GetChannel().actuator) {
    session_.onMessage = [this](const std::wstring& text) { AddMessage(text); };
    session_.onProgress = [this](const ActuatorSession::Progress& progress) { ShowProgress(progress); };
    session_.onChange = [this] { AskForRefresh(); };
}

MainWindow::~MainWindow() {
    session_.onMessage = nullptr;
    session_.onProgress = nullptr;
    session_.onChange = nullptr;
    session_.GetDialogs().owner = nullptr;
    if (IsWindow()) DestroyWindow();
}

BOOL MainWindow::ProcessWindowMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam,
                                      LRESULT& result, DWORD) {
    const MessageRouter route(this, window, message, wParam, lParam, result);
    return route.Message(WM_INITDIALOG, &MainWindow::OnInitDialog) ||
           route.Message(WM_SIZE, &MainWindow::OnSize) ||
           route.Message(WM_GETMINMAXINFO, &MainWindow::OnSmallestSize) ||
           route.Message(WM_TIMER, &MainWindow::OnTimer) || route.Message(refresh, &MainWindow::OnRefresh) ||
           route.Message(WM_CLOSE, &MainWindow::OnClose) ||
           route.Command(Connect, BN_CLICKED, &MainWindow::OnConnect) ||
           route.Command(Disconnect, BN_CLICKED, &MainWindow::OnDisconnect) ||
           route.Command(Upload, BN_CLICKED, &MainWindow::OnTransfer) ||
           route.Command(Download, BN_CLICKED, &MainWindow::OnTransfer) ||
           route.Command(Save, BN_CLICKED, &MainWindow::OnSave) ||
           route.Command(Selector, CBN_SELCHANGE, &MainWindow::OnSelector) ||
           route.CommandIds(Jammed, FirstRelay + 3, &MainWindow::OnSwitch) ||
           route.CommandIds(FirstFunction, FirstObstacle - 1, &MainWindow::OnFunction);
}

// --- The window ---

LRESULT MainWindow::OnInitDialog(UINT, WPARAM, LPARAM, BOOL&) {
    SetWindowText((session_.GetTag() + L" - Actuator Host").c_str());
    icon_.reset(static_cast<HICON>(
        LoadImageW(AtlAxWinInit(), MAKEINTRESOURCEW(ValveIcon), IMAGE_ICON, 48, 48, LR_DEFAULTCOLOR)));
    SendMessage(WM_SETICON, ICON_BIG, reinterpret_cast<LPARAM>(icon_.get()));
    for (const auto& [selector, name] : selectorPlaces) {
        SendMessageW(GetDlgItem(Selector), CB_ADDSTRING, 0, reinterpret_cast<LPARAM>(name));
    }
    SendMessageW(GetDlgItem(Selector), CB_SETCURSEL, 0, 0);
    session_.GetDialogs().owner = m_hWnd;
    SetTimer(1, actuatorPeriod);
    ShowActuator();
    SendMessage(refresh);
    return TRUE;
}

// The list of messages gets what is left.
LRESULT MainWindow::OnSize(UINT, WPARAM, LPARAM, BOOL&) {
    const CWindow list = GetDlgItem(Messages);
    RECT client, place;
    GetClientRect(&client);
    list.GetWindowRect(&place);
    ScreenToClient(&place);
    const int margin = place.left;
    CWindow(list).MoveWindow(place.left, place.top, std::max(0, client.right - 2 * margin),
                             std::max(0, client.bottom - margin - place.top));
    return 0;
}

LRESULT MainWindow::OnSmallestSize(UINT, WPARAM, LPARAM lParam, BOOL&) {
    reinterpret_cast<MINMAXINFO*>(lParam)->ptMinTrackSize = {DialogUnitsToX(dialogs[0].width),
                                                             DialogUnitsToY(dialogs[0].height)};
    return 0;
}

LRESULT MainWindow::OnClose(UINT, WPARAM, LPARAM, BOOL&) {
    if (session_.GetTransfer() != ActuatorSession::Transfer::None) {  // the actuator would get a part of it
        if (!std::exchange(closesAfterTransfer_, true)) AddMessage(L"Closes when the transfer has ended.");
        awaited_.clear();
        return 0;
    }
    const auto ask = [this](LPCWSTR question, UINT type) {
        return MessageBoxW(m_hWnd, question, session_.GetTag().c_str(), type);
    };
    if (session_.GetDtm().IsOpen(offlineParameters) &&
        ask(L"Offline parameters that have not been applied are lost. Close all the same?",
            MB_OKCANCEL | MB_ICONWARNING | MB_DEFBUTTON2) != IDOK) {
        return 0;
    }
    session_.GetDialogs().asksOnly = true;  // the user has just agreed to what the pages would tell
    const bool areClosed = ClosePages();
    session_.GetDialogs().asksOnly = false;
    if (!areClosed) return 0;
    if (session_.IsModified()) {
        session_.savesOnRequest = false;  // the user decides
        const int answer = ask(L"Save the changed data set?", MB_YESNOCANCEL | MB_ICONQUESTION);
        session_.savesOnRequest = answer != IDNO;
        if (answer == IDCANCEL || (answer == IDYES && !session_.Save())) return 0;
    }
    DestroyWindow();
    return 0;
}

void MainWindow::CloseAfterTransfer() {
    const bool isIdle = session_.GetTransfer() == ActuatorSession::Transfer::None;
    // Not under an open question; and when the transfer has failed, somebody has to learn of that.
    if (!isIdle || !IsWindowEnabled() || !std::exchange(closesAfterTransfer_, false)) return;
    if (session_.HasTransferSucceeded()) PostMessage(WM_CLOSE);
}

bool MainWindow::ClosePages() {
    HostedDtm& dtm = session_.GetDtm();
    for (const std::wstring& page : dtm.GetControls()) {
        if (dtm.CloseControl(page)) continue;
        AddMessage(L"A page is still at work and could not be closed.");
        return false;
    }
    return true;
}

// --- What a person asks for ---

LRESULT MainWindow::OnConnect(WORD, WORD, HWND, BOOL&) {
    if (!session_.Connect()) AddMessage(L"The DTM has refused the connection.");
    return 0;
}

LRESULT MainWindow::OnDisconnect(WORD, WORD, HWND, BOOL&) {
    if (!session_.Disconnect()) AddMessage(L"The DTM needs the connection at the moment.");
    return 0;
}

LRESULT MainWindow::OnTransfer(WORD, WORD id, HWND, BOOL&) {
    const auto transfer =
        id == Upload ? ActuatorSession::Transfer::Upload : ActuatorSession::Transfer::Download;
    if (!session_.Request(transfer)) AddMessage(L"The transfer has not begun.");
    return 0;
}

LRESULT MainWindow::OnSave(WORD, WORD, HWND, BOOL&) {
    if (session_.Save()) AddMessage(L"Saved");
    return 0;
}

LRESULT MainWindow::OnFunction(WORD, WORD id, HWND, BOOL&) {
    awaited_.clear();  // they would open over it, or when it is closed again
    const DtmFunction function = functions_.at(static_cast<std::size_t>(id - FirstFunction));
    if (session_.Open(function.id).empty()) AddMessage(function.label + L" could not be opened.");
    return 0;
}

LRESULT MainWindow::OnSelector(WORD, WORD, HWND control, BOOL&) {
    const LRESULT choice = SendMessageW(control, CB_GETCURSEL, 0, 0);
    if (choice >= 0) actuator_.SetSelector(selectorPlaces[choice].first);
    return 0;
}

LRESULT MainWindow::OnSwitch(WORD, WORD id, HWND, BOOL&) {
    const bool isOn = IsChecked(id);
    if (id == Jammed)
        actuator_.SetJammed(isOn);
    else if (id == BusCut)
        session_.GetChannel().SetBusCut(isOn);
    else
        actuator_.SetRelay(id - FirstRelay + 1, isOn);
    AskForRefresh();
    return 0;
}

// --- What is shown ---

// Changes come in the middle of the DTM's calls, often several together.
void MainWindow::AskForRefresh() {
    if (!std::exchange(willRefresh_, true)) PostMessage(refresh);
}

LRESULT MainWindow::OnRefresh(UINT, WPARAM, LPARAM, BOOL&) {
    willRefresh_ = false;
    ShowFunctions();
    ShowConnection();
    OpenAwaited();
    return 0;
}

void MainWindow::ShowFunctions() {
    for (const std::wstring& page : session_.GetDtm().GetControls()) {
        SendMessageW(session_.GetDtm().FindWindowOfControl(page), WM_SETICON, ICON_BIG,
                     reinterpret_cast<LPARAM>(icon_.get()));
    }
    functions_ = session_.GetFunctions();
    for (int row = 0; row < std::ssize(functions_); ++row) {
        if (!GetDlgItem(FirstFunction + row)) MakeFunctionRow(row);
        const ActuatorSession::Function& function = functions_[static_cast<std::size_t>(row)];
        CWindow button = GetDlgItem(FirstFunction + row);
        if (button.GetWindowText() != function.label) button.SetWindowText(function.label.c_str());
        button.EnableWindow(function.obstacle.empty());
        CWindow reason = GetDlgItem(FirstObstacle + row);
        if (reason.GetWindowText() != function.obstacle) reason.SetWindowText(function.obstacle.c_str());
    }
}

void MainWindow::MakeFunctionRow(int row) {
    const CWindow group = GetDlgItem(Functions);
    RECT frame;
    group.GetWindowRect(&frame);
    ScreenToClient(&frame);
    const int top = frame.top + DialogUnitsToY(12 + row * rowHeight);
    const auto make = [&](LPCWSTR className, int id, int x, int y, int width, int height, DWORD style) {
        const HWND control = CreateWindowExW(
            0, className, L"", WS_CHILD | WS_VISIBLE | style, frame.left + DialogUnitsToX(x),
            top + DialogUnitsToY(y), DialogUnitsToX(width), DialogUnitsToY(height), m_hWnd,
            reinterpret_cast<HMENU>(static_cast<std::uintptr_t>(id)), AtlAxWinInit(), nullptr);
        SendMessageW(control, WM_SETFONT, reinterpret_cast<WPARAM>(GetStockObject(DEFAULT_GUI_FONT)), FALSE);
    };
    make(L"BUTTON", FirstFunction + row, 8, 0, 104, 15, WS_TABSTOP);
    make(L"STATIC", FirstObstacle + row, 117, 3, 101, 10, WS_DISABLED | SS_ENDELLIPSIS | SS_NOPREFIX);
}

void MainWindow::ShowConnection() {
    const bool isConnected = session_.IsConnected();
    const bool isIdle = session_.GetTransfer() == ActuatorSession::Transfer::None;
    const std::pair<int, bool> buttons[] = {{Connect, !isConnected},
                                            {Disconnect, isConnected && isIdle},
                                            {Upload, isConnected && isIdle},
                                            {Download, isConnected && isIdle},
                                            {Save, isIdle}};
    for (const auto& [id, isEnabled] : buttons) CWindow(GetDlgItem(id)).EnableWindow(isEnabled);
    if (isIdle) {
        // The DTM keeps its connection and takes it up again by itself when the bus is back.
        std::wstring text = !isConnected        ? L"Not connected"
                            : IsChecked(BusCut) ? L"The bus is cut"
                                                : L"Connected";
        if (!session_.GetFailure().empty()) text += L". " + session_.GetFailure();
        CWindow(GetDlgItem(TransferText)).SetWindowText(text.c_str());
    }
}

void MainWindow::ShowProgress(const ActuatorSession::Progress& progress) {
    SendMessageW(GetDlgItem(TransferBar), PBM_SETPOS,
                 static_cast<WPARAM>(progress.isShown ? progress.percent : 0), 0);
    if (progress.isShown) CWindow(GetDlgItem(TransferText)).SetWindowText(progress.title.c_str());
    if (!progress.isShown) AskForRefresh();
}

LRESULT MainWindow::OnTimer(UINT, WPARAM, LPARAM, BOOL&) {
    ShowActuator();
    session_.GetHost().ForgetCalls();  // which it keeps for tests
    CloseAfterTransfer();
    return 0;
}

void MainWindow::ShowActuator() {
    const ULONG position = ToNumber(actuator_.Read(0, positionRecord));  // in 0.1 %
    SendMessageW(GetDlgItem(PositionBar), PBM_SETPOS, position / 10, 0);
    const std::wstring text = std::to_wstring(position / 10) + L" %";
    CWindow label = GetDlgItem(PositionText);
    if (label.GetWindowText() != text) label.SetWindowText(text.c_str());
    const ULONG outputs = ToNumber(actuator_.Read(0, outputsRecord));  // pages switch them, too
    for (int relay = 0; relay < 4; ++relay) SetChecked(FirstRelay + relay, outputs >> relay & 1);
}

void MainWindow::AddMessage(const std::wstring& text) {
    SYSTEMTIME now;
    GetLocalTime(&now);
    std::wstring line = FormatDate(L"%H:%M:%S   ", now) + text;
    std::ranges::replace(line, L'\n', L' ');
    messages_.push_back(line);

    const HWND list = GetDlgItem(Messages);
    const auto add = [list](const std::wstring& added) {
        return SendMessageW(list, LB_ADDSTRING, 0, reinterpret_cast<LPARAM>(added.c_str()));
    };
    if (messages_.size() <= longestList) {
        SendMessageW(list, LB_SETCURSEL, static_cast<WPARAM>(add(line)), 0);
        return;
    }
    messages_.erase(messages_.begin(), messages_.begin() + longestList / 2);
    SendMessageW(list, LB_RESETCONTENT, 0, 0);
    for (const std::wstring& kept : messages_) add(kept);
    SendMessageW(list, LB_SETCURSEL, messages_.size() - 1, 0);
}

void MainWindow::OpenAwaited() {
    const auto isReady = [this](LONG id) {
        const auto function = std::ranges::find(functions_, id, &DtmFunction::id);
        return function != functions_.end() && function->obstacle.empty();
    };
    if (awaited_.empty() || session_.GetTransfer() != ActuatorSession::Transfer::None ||
        !std::ranges::all_of(awaited_, isReady)) {
        return;
    }
    const std::vector<LONG> ids = std::exchange(awaited_, {});
    // On a small screen they overlap: this window stands above the right one, and nothing covers the buttons
    // of the left one.
    const HWND right = session_.GetDtm().FindWindowOfControl(session_.Open(ids[1]));
    SetActiveWindow(m_hWnd);
    const HWND left = session_.GetDtm().FindWindowOfControl(session_.Open(ids[0]));
    const int screenWidth = GetSystemMetrics(SM_CXSCREEN);
    const int screenHeight = GetSystemMetrics(SM_CYSCREEN);
    const auto getSize = [](HWND window) -> SIZE {
        RECT place{};
        ::GetWindowRect(window, &place);
        return {place.right - place.left, place.bottom - place.top};
    };
    const auto put = [](HWND window, int x, int y) {
        ::SetWindowPos(window, nullptr, std::max(0, x), std::max(0, y), 0, 0,
                       SWP_NOSIZE | SWP_NOZORDER | SWP_NOACTIVATE);
    };
    put(left, 0, 0);
    const int middle = screenWidth - getSize(right).cx;
    put(right, middle, 0);
    const SIZE own = getSize(m_hWnd);
    const bool overlap = middle < getSize(left).cx;
    put(m_hWnd, overlap ? screenWidth - own.cx : middle, screenHeight - own.cy - titleBar);
}

bool MainWindow::IsChecked(int id) const {
    return SendMessageW(GetDlgItem(id), BM_GETCHECK, 0, 0) == BST_CHECKED;
}

void MainWindow::SetChecked(int id, bool checked) {
    if (IsChecked(id) != checked)
        SendMessageW(GetDlgItem(id), BM_SETCHECK, checked ? BST_CHECKED : BST_UNCHECKED, 0);
}
