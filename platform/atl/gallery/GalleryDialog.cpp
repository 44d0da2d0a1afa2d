#include "platform/atl/gallery/GalleryDialog.h"

#include <cmath>

#include "platform/atl/gallery/GalleryTemplate.h"
#include "platform/com/ComError.h"
#include "platform/window/DialogKeys.h"
#include "platform/window/FileDialog.h"
#include "platform/window/Menu.h"
#include "platform/window/MessageBox.h"
#include "platform/window/StatusBarMessages.h"
#include "platform/window/ToolTipMessages.h"
#include "platform/window/ToolbarMessages.h"
#include "platform/window/TreeViewMessages.h"

using namespace gallery;

namespace {

const ModuleResources resources({.dialogs = dialogs, .pictures = pictures});

// As pages reach the methods of instruments that they know by name only.
IDispatchPtr Call(IDispatch* object, std::wstring name, std::vector<_variant_t> arguments) {
    std::ranges::reverse(arguments);
    LPWSTR names = name.data();
    DISPID id = 0;
    _com_util_CheckError(object->GetIDsOfNames(GUID_NULL, &names, 1, 0, &id));
    DISPPARAMS passed{.rgvarg = arguments.data(), .cArgs = static_cast<UINT>(arguments.size())};
    _variant_t result;
    _com_util_CheckError(
        object->Invoke(id, GUID_NULL, 0, DISPATCH_METHOD, &passed, result.GetAddress(), nullptr, nullptr));
    return result.vt == VT_DISPATCH ? IDispatchPtr(result.pdispVal) : nullptr;
}

HWND CreatePart(HWND parent, LPCWSTR className, DWORD style = 0) {
    const HWND part = CreateWindowExW(WS_EX_CLIENTEDGE, className, nullptr, WS_CHILD | WS_VISIBLE | style, 0,
                                      0, 0, 0, parent, nullptr, nullptr, nullptr);
    SendMessageW(part, WM_SETFONT, reinterpret_cast<WPARAM>(GetStockObject(DEFAULT_GUI_FONT)), FALSE);
    return part;
}

void Add(HWND window, UINT message, std::initializer_list<LPCWSTR> texts) {
    for (const LPCWSTR text : texts) SendMessageW(window, message, 0, reinterpret_cast<LPARAM>(text));
}

}  // namespace

CGalleryDialog::CGalleryDialog() : CScrollImpl(*static_cast<CWindow*>(this)) {}

CGalleryDialog::~CGalleryDialog() {
    if (IsWindow()) DestroyWindow();
}

BOOL CGalleryDialog::ProcessWindowMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam,
                                          LRESULT& result, DWORD map) {
    const MessageRouter route(this, window, message, wParam, lParam, result);
    return route.Message(WM_INITDIALOG, &CGalleryDialog::OnInitDialog) ||
           route.CommandId(MenuButton, &CGalleryDialog::OnMenu) ||
           route.CommandId(QuestionButton, &CGalleryDialog::OnQuestion) ||
           route.CommandId(FileButton, &CGalleryDialog::OnFile) ||
           route.CommandId(IDCANCEL, &CGalleryDialog::OnCancel) ||
           route.NotifyCode(TTN_GETDISPINFOW, &CGalleryDialog::OnTipText) ||
           CScrollImpl::ProcessWindowMessage(window, message, wParam, lParam, result, map);
}

LRESULT CGalleryDialog::OnInitDialog(UINT, WPARAM, LPARAM, BOOL&) {
    RECT client;
    GetClientRect(&client);
    SetScrollSize(client.right, client.bottom);
    images_.reset(ImageList_Create(16, 16, ILC_COLOR32 | ILC_MASK, 3, 1));
    for (const int picture : {ValvePicture, FolderPicture, PrinterPicture}) {
        ImageList_AddIcon(images_.get(), LoadIcon(picture));
    }
    FillButtonsAndLabels();
    FillChoices();
    FillValuesAndTabs();
    FillTree();
    FillBars();
    FillInstruments();
    return TRUE;
}

HICON CGalleryDialog::LoadIcon(int picture) {
    icons_.emplace_back(static_cast<HICON>(
        LoadImageW(AtlAxWinInit(), MAKEINTRESOURCEW(picture), IMAGE_ICON, 16, 16, LR_DEFAULTCOLOR)));
    return icons_.back().get();
}

void CGalleryDialog::FillButtonsAndLabels() {
    valve_.reset(static_cast<HBITMAP>(
        LoadImageW(AtlAxWinInit(), MAKEINTRESOURCEW(ValvePicture), IMAGE_BITMAP, 32, 32, LR_DEFAULTCOLOR)));
    SendMessageW(GetDlgItem(PrintButton), BM_SETIMAGE, IMAGE_ICON,
                 reinterpret_cast<LPARAM>(LoadIcon(PrinterPicture)));
    SendMessageW(GetDlgItem(PictureButton), BM_SETIMAGE, IMAGE_ICON,
                 reinterpret_cast<LPARAM>(LoadIcon(ValvePicture)));
    for (const int check : {EnabledCheck, ProfilingCheck}) {
        SendMessageW(GetDlgItem(check), BM_SETCHECK, BST_CHECKED, 0);
    }
    const std::pair<int, LPCWSTR> signs[] = {
        {InformationIcon, IDI_INFORMATION}, {WarningIcon, IDI_WARNING}, {ErrorIcon, IDI_ERROR}};
    for (const auto& [label, icon] : signs) {
        SendMessageW(GetDlgItem(label), STM_SETICON, reinterpret_cast<WPARAM>(LoadIconW(nullptr, icon)), 0);
    }
    SendMessageW(GetDlgItem(ValveBitmap), STM_SETIMAGE, IMAGE_BITMAP, reinterpret_cast<LPARAM>(valve_.get()));
}

void CGalleryDialog::FillChoices() {
    Add(GetDlgItem(BusCombo), CB_ADDSTRING, {L"PROFIBUS DP", L"PROFIBUS PA", L"HART", L"None"});
    SendMessageW(GetDlgItem(BusCombo), CB_SETCURSEL, 0, 0);
    Add(GetDlgItem(LockedCombo), CB_ADDSTRING, {L"Clockwise closes"});
    SendMessageW(GetDlgItem(LockedCombo), CB_SETCURSEL, 0, 0);
    Add(GetDlgItem(FaultList), LB_ADDSTRING,
        {L"Valve jammed", L"Valve obstructed", L"Motor over temperature", L"Supply failed", L"Torque trip",
         L"Battery low", L"Moved by hand"});
    SendMessageW(GetDlgItem(FaultList), LB_SETCURSEL, 1, 0);
    const SYSTEMTIME serviced{.wYear = 2009, .wMonth = 3, .wDay = 17};
    SendMessageW(GetDlgItem(DatePicker), DTM_SETSYSTEMTIME, GDT_VALID, reinterpret_cast<LPARAM>(&serviced));
}

void CGalleryDialog::FillValuesAndTabs() {
    for (const int track : {SpeedTrack, LockedTrack}) {
        for (const int tick : {25, 50, 75}) SendMessageW(GetDlgItem(track), TBM_SETTIC, 0, tick);
        SendMessageW(GetDlgItem(track), TBM_SETPOS, TRUE, 60);
    }
    SendMessageW(GetDlgItem(LoadProgress), PBM_SETPOS, 35, 0);
    SendMessageW(GetDlgItem(LevelProgress), PBM_SETPOS, 70, 0);
    LOGFONTW description;
    GetObjectW(GetStockObject(DEFAULT_GUI_FONT), sizeof description, &description);
    description.lfEscapement = 2700;
    downwards_.reset(CreateFontIndirectW(&description));
    SendMessageW(GetDlgItem(SideTabs), WM_SETFONT, reinterpret_cast<WPARAM>(downwards_.get()), FALSE);
    const std::pair<int, std::vector<LPCWSTR>> strips[] = {{PageTabs, {L"Identity", L"Limits", L"Relays"}},
                                                           {SideTabs, {L"Open", L"Close"}}};
    for (const auto& [strip, captions] : strips) {
        for (const LPCWSTR caption : captions) {
            const TCITEMW tab{.mask = TCIF_TEXT, .pszText = caption};
            SendMessageW(GetDlgItem(strip), TCM_INSERTITEMW, 100, reinterpret_cast<LPARAM>(&tab));
        }
    }
}

void CGalleryDialog::FillTree() {
    const CWindow pane = GetDlgItem(TreePane);
    RECT client;
    pane.GetClientRect(&client);
    splitter_.Create(pane, client, nullptr, 0, WS_EX_CONTROLPARENT);
    const HWND tree =
        CreatePart(splitter_, L"SysTreeView32",
                   WS_TABSTOP | TVS_HASBUTTONS | TVS_HASLINES | TVS_LINESATROOT | TVS_SHOWSELALWAYS);
    const HWND notes = CreatePart(splitter_, L"EDIT", WS_TABSTOP | ES_MULTILINE);
    SetWindowTextW(notes, L"Details of the valve that the tree has chosen.");
    splitter_.SetSplitterPane(SPLIT_PANE_LEFT, tree);
    splitter_.SetSplitterPane(SPLIT_PANE_RIGHT, notes);
    splitter_.SetSplitterPos(client.right * 3 / 5);

    SendMessageW(tree, TVM_SETIMAGELIST, 0, reinterpret_cast<LPARAM>(images_.get()));
    const auto insert = [tree](HTREEITEM parent, std::wstring text, int image) {
        const TVINSERTSTRUCTW insertion{parent,
                                        TVI_LAST,
                                        {.mask = TVIF_TEXT | TVIF_IMAGE | TVIF_SELECTEDIMAGE,
                                         .pszText = text.data(),
                                         .iImage = image,
                                         .iSelectedImage = image}};
        return reinterpret_cast<HTREEITEM>(
            SendMessageW(tree, TVM_INSERTITEMW, 0, reinterpret_cast<LPARAM>(&insertion)));
    };
    const HTREEITEM plant = insert(TVI_ROOT, L"Pump house", 1);
    const HTREEITEM inlet = insert(plant, L"Inlet", 0);
    insert(plant, L"Outlet", 0);
    const HTREEITEM store = insert(TVI_ROOT, L"Tank farm", 1);
    insert(store, L"Drain", 0);
    SendMessageW(tree, TVM_EXPAND, TVE_EXPAND, reinterpret_cast<LPARAM>(plant));
    SendMessageW(tree, TVM_SELECTITEM, TVGN_CARET, reinterpret_cast<LPARAM>(inlet));
}

void CGalleryDialog::FillBars() {
    // Both have placed themselves along the dialog's edges.
    const auto place = [this](int id) {
        const auto control = std::ranges::find(controls, id, &DialogControl::id);
        CWindow(GetDlgItem(id))
            .MoveWindow(DialogUnitsToX(control->x), DialogUnitsToY(control->y),
                        DialogUnitsToX(control->width), DialogUnitsToY(control->height));
        return GetDlgItem(id);
    };
    const HWND toolbar = place(Toolbar);
    SendMessageW(toolbar, TB_SETIMAGELIST, 0, reinterpret_cast<LPARAM>(images_.get()));
    const TBBUTTON buttons[] = {
        {.iBitmap = 0, .idCommand = 1, .fsState = TBSTATE_ENABLED},
        {.iBitmap = 1, .idCommand = 2, .fsState = TBSTATE_ENABLED | TBSTATE_CHECKED, .fsStyle = BTNS_CHECK},
        {.fsStyle = BTNS_SEP},
        {.iBitmap = 2, .idCommand = 3},
    };
    SendMessageW(toolbar, TB_ADDBUTTONSW, std::size(buttons), reinterpret_cast<LPARAM>(buttons));

    const HWND status = place(StatusBar);
    const int edges[] = {110, 190, -1};
    SendMessageW(status, SB_SETPARTS, std::size(edges), reinterpret_cast<LPARAM>(edges));
    const LPCWSTR texts[] = {L"Connected", L"Online", L"Data set locked"};
    for (std::size_t part = 0; part < std::size(texts); ++part) {
        SendMessageW(status, SB_SETTEXTW, part, reinterpret_cast<LPARAM>(texts[part]));
    }
    SendMessageW(status, SB_SETICON, 0, reinterpret_cast<LPARAM>(LoadIcon(ValvePicture)));
}

void CGalleryDialog::FillInstruments() {
    IDispatchPtr spectrum, chart;
    _com_util_CheckError(GetDlgControl(Spectrum, &spectrum));
    const int torques[] = {96, 60, 42, 40, 41, 43, 45, 48, 55, 70, 104};
    for (LONG bar = 0; bar < std::ssize(torques); ++bar) {
        Call(spectrum, L"SetBarValue", {bar, static_cast<double>(torques[bar])});
    }

    _com_util_CheckError(GetDlgControl(Chart, &chart));
    constexpr double begin = 39889.4375;  // 17 March 2009, 10:30
    constexpr double second = 1.0 / (24 * 60 * 60);
    const std::pair<LPCWSTR, double> waves[] = {{L"Channel 1", 25}, {L"Channel 2", 40}};
    for (const auto& [name, height] : waves) {
        Call(chart, L"AddChannel", {});
        const IDispatchPtr channel = Call(chart, L"GetChannelByName", {name});
        for (int i = 0; i <= 60; ++i) {
            Call(channel, L"AddXY", {begin + i * second, 50 + height * std::sin(i * 4 / height)});
        }
    }
}

LRESULT CGalleryDialog::OnMenu(WORD, WORD, HWND control, BOOL&) {
    const HMENU menu = CreatePopupMenu();
    AppendMenuW(menu, MF_STRING, 1, L"Read from device");
    AppendMenuW(menu, MF_STRING, 2, L"Write to device");
    AppendMenuW(menu, MF_SEPARATOR, 0, nullptr);
    AppendMenuW(menu, MF_STRING | MF_GRAYED, 3, L"Reset");
    RECT button;
    ::GetWindowRect(control, &button);
    TrackPopupMenu(menu, TPM_RIGHTBUTTON | TPM_RETURNCMD, button.left, button.bottom, 0, m_hWnd, nullptr);
    DestroyMenu(menu);
    return 0;
}

LRESULT CGalleryDialog::OnQuestion(WORD, WORD, HWND, BOOL&) {
    MessageBoxW(m_hWnd, L"Write the changed values to the device?", L"Gallery",
                MB_YESNOCANCEL | MB_ICONQUESTION);
    return 0;
}

LRESULT CGalleryDialog::OnFile(WORD, WORD, HWND, BOOL&) {
    std::wstring name(260, 0);
    OPENFILENAMEW dialog{.hwndOwner = m_hWnd,
                         .lpstrFilter = L"All files (*.*)\0*.*\0",
                         .lpstrFile = name.data(),
                         .nMaxFile = static_cast<DWORD>(name.size())};
    GetOpenFileNameW(&dialog);
    return 0;
}

LRESULT CGalleryDialog::OnCancel(WORD, WORD, HWND, BOOL&) {
    DestroyWindow();
    return 0;
}

LRESULT CGalleryDialog::OnTipText(int, NMHDR* header, BOOL&) {
    constexpr LPCWSTR tips[] = {L"Open the valve", L"Show the plant", L"Print"};
    if (header->idFrom >= 1 && header->idFrom <= std::size(tips)) {
        reinterpret_cast<NMTTDISPINFOW*>(header)->lpszText = tips[header->idFrom - 1];
    }
    return 0;
}
