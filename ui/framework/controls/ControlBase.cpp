#include "ui/framework/controls/ControlBase.h"

#include <algorithm>
#include <utility>

#include "dtm/runtime/Conversions.h"
#include "platform/atl/Static.h"
#include "ui/framework/FailureText.h"
#include "ui/framework/GlobalUtilities.h"
#include "ui/framework/SharedIcons.h"
#include "ui/framework/controls/ValidatorFactory.h"

namespace {

constexpr int markSize = 16;

enum : unsigned {
    Label = 0x001,
    Unit = 0x002,
    ToolTip = 0x004,
    Enabled = 0x008,  // the control's window is disabled while nobody may use it
    Visible = 0x010,
    HelpContext = 0x020,
    Mark = 0x040,  // whether the value is available, and the control's state
    Refreshing = 0x080,
    Changed = 0x100,            // "modified"
    SemanticErrors = 0x200,     // "semanticError"
    InconsistentFlags = 0x400,  // "inconsistentFlag" in its place
    Validator = 0x800,          // each ControlData brings a new one, or none
};
constexpr unsigned value = Label | ToolTip | Enabled | Mark;
constexpr unsigned text =
    value | Unit | Visible | HelpContext | Refreshing | Changed | SemanticErrors | Validator;
constexpr unsigned choice = value | Unit | Visible | Refreshing | Changed | SemanticErrors;
constexpr unsigned date = value | Changed | SemanticErrors | Validator;
constexpr unsigned bits = value | Refreshing | Changed | InconsistentFlags | Validator;
constexpr unsigned leds = Label | ToolTip | Mark | Refreshing | InconsistentFlags;
constexpr unsigned bar = Label | ToolTip | Mark | Visible | Refreshing | SemanticErrors;
constexpr unsigned button = Label | ToolTip | Enabled;

// clang-format off
constexpr ControlKind kinds[] = {
    //                                label    to    to     control  to    unit
    // name                        width  high mark control w    h  unit  w   h  attributes
    {L"FdtTextControl",              -1,  32,  0,  10,  150, 24,  10,  40, 24,  text},
    {L"FdtNumericControl",           -1,  32,  0,  10,  150, 24,  10,  40, 24,  text},
    {L"FdtPackedAsciiControl",       -1,  32,  0,  10,  150, 24,  10,  40, 24,  text},
    {L"FdtComboBoxControl",          -1,  32,  0,  10,  150, 24,  10,  70, 24,  choice},
    {L"FdtCustomComboBoxControl",    -1,  32,  0,  10,  150, 24,  10,  70, 24,  choice},
    {L"FdtDatePickerControl",       160,  32,  0,  10,  150, 28,   0,   0,  0,  date},
    {L"FdtLabelButtonControl",       -1,  32,  0,  10,  150, 24,   0,   0,  0,  button},
    {L"FdtBitEnumeratedControl",     -1,  32,  0,  10,    0, 16,   0,   0,  0,  bits},
    {L"FdtLEDControl",               -1,  32,  0,  10,   20, 20,   0,   0,  0,  leds},
    {L"FdtFloatBarControl",          -1,  24,  0,   0,    0,  0,   0,   0,  0,  bar},
    {L"FdtButtonControl",             0,   0,  0,   0,  180, 24,   0,   0,  0,  button},
    {L"FdtImageControl",              0,   0,  0,   0,    0,  0,   0,   0,  0,  Enabled},
    {L"FdtCaptionControl",            0,   0,  0,   0,  400, 20,   0,   0,  0,  Label},
    {L"FdtStaticTextControl",         0,   0,  0,   0,  400, 24,   0,   0,  0,  Label},
    {L"FdtStaticControl",             0,   0,  0,   0,  400, 20,   0,   0,  0,  Enabled},
};
// clang-format on

const ControlKind& FindKind(std::wstring_view typeName) {
    return *std::ranges::find(kinds, typeName, [](const ControlKind& kind) { return kind.typeName; });
}

HFONT Font() {
    return GetStockObject(DEFAULT_GUI_FONT);
}

constexpr int iconOfState[] = {SharedIcon::Normal, SharedIcon::Modified, SharedIcon::Communication,
                               SharedIcon::NotAvailable, SharedIcon::Invalid};

}  // namespace

CFdtControlBase::CFdtControlBase(LPCWSTR typeName, ULONG controlId, IApplicationView* view,
                                 IUIController* controller, bool stateToolTips)
    : view_(view),
      controller_(controller),
      kind_(FindKind(typeName)),
      controlId_(controlId),
      stateToolTips_(stateToolTips) {
    if (kind_.labelWidth < 0) kind_.labelWidth = DefaultLabelWidth;
}

// --- the row ---

void CFdtControlBase::CreateRow(const std::function<HWND(HWND parent, const RECT& place)>& create) {
    const RECT place = GetControlPlace();
    // The first line of the texts and the mark stand in the middle of the control's height.
    const int textTop =
        std::max(0, (kind_.controlHeight - static_cast<int>(MeasureText(L"(", Font()).cy)) / 2);
    if (kind_.labelWidth > 0) {
        label_ = AddText({0, textTop, kind_.labelWidth, kind_.labelHeight}, {}, SS_NOTIFY);
    }
    if (Heeds(Mark)) {
        AddMark(kind_.labelWidth + kind_.labelToMark, std::max(0, (kind_.controlHeight - markSize) / 2));
    }
    if (create) {
        AddWindow(control_ = create(view_->GetWindowHandle(), place));
        SendMessageW(control_, WM_SETFONT, reinterpret_cast<WPARAM>(Font()), TRUE);
        SetWindowContextHelpId(control_, helpContextId_);
    }
    if (kind_.unitWidth > 0) {
        const int left = place.right + kind_.controlToUnit;
        unit_ = AddText({left, textTop, left + kind_.unitWidth, kind_.unitHeight}, {});
    }
}

RECT CFdtControlBase::GetControlPlace() const {
    const int left =
        kind_.labelWidth > 0 ? kind_.labelWidth + kind_.labelToMark + markSize + kind_.markToControl : 0;
    return {left, 0, left + kind_.controlWidth, kind_.controlHeight};
}

void CFdtControlBase::AddWindow(HWND window) {
    if (window) windows_.push_back(window);
}

HWND CFdtControlBase::AddText(const RECT& place, const std::wstring& text, DWORD style) {
    CStatic window;
    window.Create(view_->GetWindowHandle(), place, text.c_str(),
                  WS_CHILD | WS_VISIBLE | WS_CLIPSIBLINGS | SS_NOPREFIX | style);
    window.SendMessage(WM_SETFONT, reinterpret_cast<WPARAM>(Font()), TRUE);
    AddWindow(window);
    return window;
}

void CFdtControlBase::AddMark(int x, int y) {
    CStatic window;
    window.Create(view_->GetWindowHandle(), {x, y, x + markSize, y + markSize}, nullptr,
                  WS_CHILD | WS_VISIBLE | SS_ICON | SS_NOTIFY);
    window.SetIcon(CSharedIcons::GetIcon(SharedIcon::Normal));
    AddWindow(mark_ = window);
}

SIZE CFdtControlBase::MeasureText(const std::wstring& text, HFONT font) const {
    const HWND window = view_->GetWindowHandle();
    const HDC dc = GetDC(window);
    const HGDIOBJ before = font ? SelectObject(dc, font) : nullptr;
    SIZE size;
    GetTextExtentPoint32W(dc, text.c_str(), static_cast<int>(text.size()), &size);
    if (before) SelectObject(dc, before);
    ReleaseDC(window, dc);
    return size;
}

RECT CFdtControlBase::GetBounds() const {
    RECT bounds;
    bool isFirst = true;
    for (const HWND window : windows_) {
        RECT rect;
        if (!GetWindowRect(window, &rect)) continue;
        if (std::exchange(isFirst, false)) bounds = rect;
        bounds = {std::min(bounds.left, rect.left), std::min(bounds.top, rect.top),
                  std::max(bounds.right, rect.right), std::max(bounds.bottom, rect.bottom)};
    }
    if (!isFirst) CWindow(view_->GetWindowHandle()).ScreenToClient(&bounds);
    return bounds;
}

void CFdtControlBase::Show(bool visible) {
    for (const HWND window : windows_) ShowWindow(window, visible ? SW_SHOW : SW_HIDE);
}

void CFdtControlBase::Destroy() {
    for (const HWND window : std::exchange(windows_, {})) DestroyWindow(window);
}

SIZE CFdtControlBase::GetSize() {
    const RECT bounds = GetBounds();
    return {bounds.right - bounds.left, bounds.bottom - bounds.top};
}

POINT CFdtControlBase::GetPosition() {
    const RECT bounds = GetBounds();
    return {bounds.left, bounds.top};
}

void CFdtControlBase::MoveTo(int x, int y) {
    const POINT before = GetPosition();
    for (CWindow window : windows_) {
        RECT rect;
        if (!window.GetWindowRect(&rect)) continue;
        CWindow(view_->GetWindowHandle()).ScreenToClient(&rect);
        window.SetWindowPos(nullptr, rect.left + x - before.x, rect.top + y - before.y, 0, 0,
                            SWP_NOSIZE | SWP_NOZORDER | SWP_NOACTIVATE);
    }
}

// --- what the layout says ---

void CFdtControlBase::SetLabel(const std::wstring& text) {
    SetWindowTextW(label_ ? label_ : control_, text.c_str());
}

void CFdtControlBase::SetUnitText(const std::wstring& text) {
    SetWindowTextW(unit_, text.c_str());
}

void CFdtControlBase::SetLabelLines(int lines) {
    if (lines >= 2) kind_.labelHeight = lines * static_cast<int>(MeasureText(L"(").cy);
}

void CFdtControlBase::SetHelpContextId(DWORD id) {
    helpContextId_ = id;
    SetWindowContextHelpId(control_, id);
}

// --- a ControlData ---

void CFdtControlBase::UpdateFromXml(IXMLDOMNode* controlData) {
    const CBlockEvents block(eventsBlocked_);
    // What cannot be read in one step leaves the others as they are.
    const auto apply = [&](auto step) {
        try {
            (this->*step)(controlData);
        } catch (...) {
            SetSemanticError(GetFailureText());
        }
    };
    apply(&CFdtControlBase::ApplyAttributes);
    apply(&CFdtControlBase::ApplyValue);
    apply(&CFdtControlBase::ApplyFlags);
    UpdateState();
}

void CFdtControlBase::ApplyAttributes(IXMLDOMNode* controlData) {
    const auto find = [&](unsigned attribute, LPCWSTR query) -> std::optional<std::wstring> {
        const IXMLDOMNodePtr node = Heeds(attribute) ? controlData->selectSingleNode(query) : nullptr;
        return node ? std::optional(node->Gettext().str()) : std::nullopt;
    };
    available_ = find(Mark, L"./@available") != L"0";
    refreshing_ = find(Refreshing, L"./@refreshing") == L"1";
    modified_ = find(Changed, L"./@modified") == L"1";
    ClearSemanticError();
    if (const auto error = find(SemanticErrors, L"./@semanticError")) SetSemanticError(*error);
    if (const auto error = find(InconsistentFlags, L"./@inconsistentFlag")) SetSemanticError(*error);
    if (const auto text = find(Label, L"./@label")) SetLabel(*text);
    if (const auto text = find(Unit, L"./@unit")) SetUnitText(*text);
    if (const auto text = find(ToolTip, L"./@tooltip")) SetToolTip(GetToolTipWindow(), *text);
    if (Heeds(Validator)) {
        SetValidator(CValidatorFactory::CreateValidator(
            controlData, controller_ ? controller_->GetTextResource() : nullptr,
            controller_ ? controller_->GetCustomValidatorFactory() : nullptr));
    }
}

void CFdtControlBase::ApplyFlags(IXMLDOMNode* controlData) {
    const auto read = [&](LPCWSTR query, LPCWSTR otherwise) {
        return CGlobalUtilities::GetNodeValue(controlData, query, otherwise);
    };
    if (Heeds(HelpContext)) {
        const std::wstring id = read(L"./@helpContextID", L"-1");
        if (id != L"-1") SetHelpContextId(CConversions::to_unsigned_long(id));
    }
    enabled_ = !Heeds(Enabled) || CConversions::to_bool(read(L"./@enabled", L"1"));
    UpdateReadOnly();
    if (Heeds(Visible)) Show(CConversions::to_bool(read(L"./@visible", L"1")));
}

void CFdtControlBase::SetToolTip(HWND window, const std::wstring& text) {
    if (text.empty()) {
        view_->RemoveToolTip(window);
    } else {
        view_->AddToolTip(window, text);
    }
}

bool CFdtControlBase::IsEditable() const {
    return !fixedReadOnly_ && enabled_ && (!controller_ || controller_->IsEditAllowed());
}

void CFdtControlBase::UpdateReadOnly() {
    // A window that is disabled loses the focus, and what is typed in it may not be sent any more.
    const CBlockEvents block(eventsBlocked_);
    ApplyEditable(IsEditable());
}

void CFdtControlBase::ApplyEditable(bool editable) {
    if (Heeds(Enabled)) EnableWindow(control_, editable);
}

// --- the state ---

std::optional<std::wstring> CFdtControlBase::Check(const _variant_t& value) {
    if (!validator_ || validator_->Validate(value)) return std::nullopt;
    return validator_->GetMessage();
}

void CFdtControlBase::SetSemanticError(const std::wstring& text) {
    hasSemanticError_ = true;
    semanticError_ = text;
}

void CFdtControlBase::ClearSemanticError() {
    hasSemanticError_ = false;
    semanticError_.clear();
}

void CFdtControlBase::UpdateState() {
    if (!mark_) return;
    LONG state = ControlState::Normal;
    std::wstring reason;
    if (!available_) {
        state = ControlState::NotAvailable;
    } else if (refreshing_) {
        state = ControlState::Refreshing;
    } else if (const auto invalid = Validate()) {
        state = ControlState::Error;
        reason = *invalid;
    } else if (hasSemanticError_) {
        state = ControlState::Error;
        reason = semanticError_;
    } else if (IsModified()) {
        state = ControlState::Modified;
    }
    CStatic(mark_).SetIcon(CSharedIcons::GetIcon(iconOfState[state]));
    SetToolTip(mark_, state == ControlState::Error ? reason : GetStateToolTip(state));
    const bool hasWrongInput = state == ControlState::Error && HasInput();
    if (state == state_ && hasWrongInput == hasWrongInput_) return;
    state_ = state;
    hasWrongInput_ = hasWrongInput;
    view_->UpdateViewState(controlId_);
}

std::wstring CFdtControlBase::GetStateToolTip(LONG state) {
    ITextResource* const texts = controller_ ? controller_->GetTextResource() : nullptr;
    if (!stateToolTips_ || !texts) return {};
    switch (state) {
        case ControlState::Modified: return texts->GetText(UIText::ValueModified);
        case ControlState::Refreshing: return texts->GetText(UIText::ValueRefreshing);
        case ControlState::NotAvailable: return texts->GetText(UIText::ValueNotAvailable);
        default: return {};
    }
}

// --- sending ---

bool CFdtControlBase::SendEvent(CValueEvent& event) {
    event.viewId = viewId_;
    event.controlId = controlId_;
    event.tag = tag_;
    if (isSending_) return true;
    isSending_ = true;
    if (!Fire(event)) return false;
    isSending_ = false;
    if (event.failed) SetSemanticError(event.message);
    UpdateState();
    return true;
}

bool CFdtControlBase::SendAction(LONG actionId, const std::wstring& tag) {
    CActionEvent event(actionId, tag);
    return Fire(event);
}

bool CFdtControlBase::Fire(CUIEventBase& event) {
    if (!controller_ || eventsBlocked_ || windows_.empty()) return true;
    const HWND window = windows_.front();
    controller_->FireEvent(event);
    return IsWindow(window);
}
