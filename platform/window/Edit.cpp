/*
 * Runs a text field: it turns messages, keys, mouse and menu commands into calls on text_, which
 * holds the text, selection and undo, and on view_, which lays out, scrolls and paints it. What
 * the user changes ends in TellChange, which updates the view and then tells the owner. Clipboard
 * and undo keys and the menu's commands are sent to the window itself as messages, so they take
 * the same path as a request from the program. The window style says whether the field is
 * read-only, and each change by the user checks it.
 */
#include "platform/window/Edit.h"

#include <algorithm>

#include "platform/system/Text.h"
#include "platform/window/Clipboard.h"
#include "platform/window/DialogKeys.h"
#include "platform/window/DialogTemplate.h"
#include "platform/window/EditMessages.h"
#include "platform/window/Input.h"
#include "platform/window/Menu.h"
#include "platform/window/Painting.h"
#include "platform/window/ScrollBar.h"
#include "platform/window/Theme.h"
#include "platform/window/WindowRecord.h"

namespace {

constexpr UINT caretBlinkTime = 530;

// What Control and a letter type.
constexpr wchar_t controlA = 1;
// Each is the letter's place in the alphabet: C is the third, Z the 26th.
constexpr wchar_t controlC = 3;
constexpr wchar_t controlV = 22;
constexpr wchar_t controlX = 24;
constexpr wchar_t controlZ = 26;
constexpr wchar_t controlBackspace = 127;

std::wstring TextFromClipboard(HWND window) {
    if (!OpenClipboard(window)) return {};
    // The text is copied before closing, since the memory belongs to the clipboard.
    const std::wstring text = TextInMemory(static_cast<HGLOBAL>(GetClipboardData(CF_UNICODETEXT)));
    CloseClipboard();
    return text;
}

void PutIntoClipboard(HWND window, const std::wstring& text) {
    if (!OpenClipboard(window)) return;
    EmptyClipboard();
    // From here on the clipboard owns the memory, so it is not freed here.
    SetClipboardData(CF_UNICODETEXT, MemoryOfText(text));
    CloseClipboard();
}

// Other programs' lines may end with a line feed alone.
std::wstring WithWholeLineBreaks(const std::wstring& text) {
    std::wstring whole;
    for (std::size_t i = 0; i < text.size(); ++i) {
        // "a\nb\r\nc" becomes "a\r\nb\r\nc": a line feed that already has its carriage return gets
        // no second one.
        if (text[i] == L'\n' && (i == 0 || text[i - 1] != L'\r')) whole += L'\r';
        whole += text[i];
    }
    return whole;
}

}  // namespace

// Cases that return are finished here; those that break go on to FieldControl, which needs to see
// the focus, font and size as well.
LRESULT Edit::OnMessage(UINT message, WPARAM wParam, LPARAM lParam) {
    const POINT point{GET_X_LPARAM(lParam), GET_Y_LPARAM(lParam)};
    switch (message) {
        case WM_NCCREATE:
            if (const auto* text = reinterpret_cast<const CREATESTRUCTW*>(lParam)->lpszName)
                text_.SetText(text);
            // TRUE lets the creation go on. The lines are laid out later, with WM_CREATE.
            return TRUE;
        case WM_GETTEXTLENGTH: return static_cast<LRESULT>(text_.Text().size());
        case WM_GETTEXT: return CopyText(text_.Text(), wParam, reinterpret_cast<LPWSTR>(lParam));
        case WM_SETTEXT: SetText(reinterpret_cast<LPCWSTR>(lParam)); return TRUE;

        case EM_GETSEL:
            return TellSelection(reinterpret_cast<DWORD*>(wParam), reinterpret_cast<DWORD*>(lParam));
        case EM_SETSEL: Select(static_cast<int>(wParam), static_cast<int>(lParam)); return 0;
        case EM_SCROLLCARET: view_.ScrollToCaret(); return TRUE;
        case EM_GETMODIFY: return modified_;
        case EM_SETMODIFY: modified_ = wParam != FALSE; return 0;
        // A limit of 0 means none.
        case EM_LIMITTEXT: text_.SetLimit(wParam == 0 ? std::wstring::npos : wParam); return 0;
        case EM_SETTABSTOPS: return SetTabStops(wParam, reinterpret_cast<const int*>(lParam));
        case EM_SETREADONLY: SetReadOnly(wParam != FALSE); return TRUE;

        case EM_UNDO:
        // The style is asked first, so a read-only text is not touched at all.
        case WM_UNDO: TellChange(!HasStyle(ES_READONLY) && text_.Undo()); return TRUE;
        case WM_COPY: Copy(); return 0;
        // Copies and then deletes as WM_CLEAR does. In a read-only field just the copying remains.
        case WM_CUT: Copy(); [[fallthrough]];
        case WM_CLEAR: TellChange(!HasStyle(ES_READONLY) && text_.DeleteSelection()); return 0;
        case WM_PASTE: Paste(); return 0;

        case WM_GETDLGCODE: return KeysItWants(reinterpret_cast<const MSG*>(lParam));
        case WM_KEYDOWN:
            if (OnKey(wParam)) return 0;
            break;
        case WM_CHAR: OnCharacter(static_cast<wchar_t>(wParam)); return 0;
        case WM_LBUTTONDOWN:
        case WM_LBUTTONDBLCLK:
        case WM_MOUSEMOVE:
        case WM_LBUTTONUP: OnMouse(message, wParam, point); return 0;
        case WM_RBUTTONDOWN: SetFocus(window_); return 0;
        case WM_RBUTTONUP: {
            POINT screen = point;
            ClientToScreen(window_, &screen);
            ShowMenu(screen);
            return 0;
        }
        // Comes after the field's own ReleaseCapture, too, and is the place where selecting with
        // the mouse ends.
        case WM_CAPTURECHANGED: selecting_ = false; return 0;
        case WM_HSCROLL: view_.Scroll(SB_HORZ, LOWORD(wParam)); return 0;
        case WM_VSCROLL: view_.Scroll(SB_VERT, LOWORD(wParam)); return 0;
        case WM_MOUSEWHEEL:
            if (view_.ScrollLines(LinesOfWheel(wParam))) return 0;
            break;

        case WM_SETFOCUS: OnFocus(true); break;
        case WM_KILLFOCUS: OnFocus(false); break;
        case WM_SETFONT:
            view_.SetFont(reinterpret_cast<HFONT>(wParam));
            view_.Update();
            break;
        case WM_CREATE:
        case WM_SIZE:
        case WM_STYLECHANGED: view_.Update(); break;
        default: break;
    }
    return FieldControl::OnMessage(message, wParam, lParam);
}

// --- what a program asks for ---

void Edit::SetText(LPCWSTR text) {
    // A null text empties the field.
    text_.SetText(text ? text : L"");
    view_.Update();
    view_.ScrollToCaret();
    // A field of several lines does not report a text set by the program. modified_ stays as it is
    // in both cases.
    if (!HasStyle(ES_MULTILINE)) NotifyCommand(EN_CHANGE);
}

LRESULT Edit::TellSelection(DWORD* start, DWORD* end) const {
    const EditText::Range selected = text_.Selection();
    if (start) *start = static_cast<DWORD>(selected.start);
    if (end) *end = static_cast<DWORD>(selected.end);
    // Each half has 16 bits, so positions above 65535 come out whole only through the pointers. A
    // selection from 3 to 7 gives 0x00070003.
    return MAKELPARAM(static_cast<int>(selected.start), static_cast<int>(selected.end));
}

// A negative end is that of the text.
void Edit::Select(int start, int end) {
    const auto place = [](int value) {
        return value < 0 ? std::wstring::npos : static_cast<std::size_t>(value);
    };
    if (start < 0) {
        // A negative start takes the selection away and leaves the caret in its place.
        text_.MoveCaret(text_.Caret(), false);
    } else {
        text_.Select(place(start), place(end));
    }
    Repaint();
}

bool Edit::SetTabStops(std::size_t count, const int* distance) {
    // One distance for all stops is supported. With a count of 0 the pointer is not read, so it
    // may be null.
    if (count > 1) return false;
    // A distance of 32 units becomes (32 * 6 + 2) / 4 = 48 pixels.
    view_.SetTabWidth(count == 0 ? 0 : DialogUnitsToX(*distance));
    view_.Update();
    Repaint();
    return true;
}

void Edit::SetReadOnly(bool readOnly) {
    // The style bit is the one record of this state; the other methods ask for it with HasStyle.
    const DWORD style = Style() & ~ES_READONLY;
    SetWindowLongPtrW(window_, GWL_STYLE, static_cast<std::intptr_t>(style | (readOnly ? ES_READONLY : 0)));
    Repaint();
}

// --- keys and mouse ---

LRESULT Edit::KeysItWants(const MSG* message) const {
    // Return is kept from the dialog's default button only in a field of several lines that has
    // ES_WANTRETURN. `message` may be null when the dialog asks in general.
    const bool isReturn = message && message->message == WM_KEYDOWN && message->wParam == VK_RETURN;
    const bool wantsIt = isReturn && HasStyle(ES_MULTILINE) && HasStyle(ES_WANTRETURN);
    return DLGC_WANTCHARS | DLGC_WANTARROWS | DLGC_HASSETSEL | (wantsIt ? DLGC_WANTALLKEYS : 0);
}

// The older keys of the clipboard go round through messages, too.
bool Edit::OnClipboardKey(WPARAM key) {
    const bool control = GetKeyState(VK_CONTROL) < 0;
    const bool shift = GetKeyState(VK_SHIFT) < 0;
    // Exactly one of the two keys must be held: Control+Insert copies, Shift+Insert pastes,
    // Shift+Delete cuts. Control+Delete is left to OnKey, which deletes forward.
    if (control == shift) return false;
    if (key == VK_INSERT) SendMessageW(window_, control ? WM_COPY : WM_PASTE, 0, 0);
    if (key == VK_DELETE && shift) SendMessageW(window_, WM_CUT, 0, 0);
    return key == VK_INSERT || (key == VK_DELETE && shift);
}

bool Edit::OnKey(WPARAM key) {
    // Has to come first, or Shift+Delete would reach VK_DELETE below and delete without copying.
    if (OnClipboardKey(key)) return true;
    const bool control = GetKeyState(VK_CONTROL) < 0;
    const bool extend = GetKeyState(VK_SHIFT) < 0;
    const std::size_t caret = text_.Caret();
    const EditText::Range selected = text_.Selection();
    const bool leaves = selected.start != selected.end && !extend && !control;  // to an edge of the selection
    const int page = view_.VisibleLines();
    switch (key) {
        case VK_LEFT:
            // With 3 to 7 selected, Left goes to 3 and Right to 7, wherever the caret is.
            MoveCaret(leaves    ? selected.start
                      : control ? text_.PreviousWord(caret)
                                : text_.Previous(caret),
                      extend);
            return true;
        case VK_RIGHT:
            MoveCaret(leaves ? selected.end : control ? text_.NextWord(caret) : text_.Next(caret), extend);
            return true;
        case VK_UP: MoveCaret(view_.LinesAway(caret, -1), extend); return true;
        case VK_DOWN: MoveCaret(view_.LinesAway(caret, 1), extend); return true;
        case VK_PRIOR: MoveCaret(view_.LinesAway(caret, -page), extend); return true;
        case VK_NEXT: MoveCaret(view_.LinesAway(caret, page), extend); return true;
        case VK_HOME: MoveCaret(control ? 0 : view_.LineStart(caret), extend); return true;
        case VK_END: MoveCaret(control ? text_.Text().size() : view_.LineEnd(caret), extend); return true;
        case VK_DELETE: TellChange(!HasStyle(ES_READONLY) && text_.DeleteForward()); return true;
        case VK_F10:
            // F10 without Shift is not the field's key and goes on to the base class.
            if (!extend) return false;
            [[fallthrough]];
        case VK_APPS: ShowMenuAtCaret(); return true;
        default: return false;
    }
}

// The clipboard's keys go round through messages, which the owner may filter.
void Edit::OnCharacter(wchar_t character) {
    switch (character) {
        case VK_BACK: TellChange(!HasStyle(ES_READONLY) && text_.DeleteBack()); return;
        case VK_RETURN:
            // A field of one line swallows Return.
            if (HasStyle(ES_MULTILINE)) Insert(L"\r\n", true);
            return;
        case controlA: SendMessageW(window_, EM_SETSEL, 0, -1); return;
        case controlC: SendMessageW(window_, WM_COPY, 0, 0); return;
        case controlV: SendMessageW(window_, WM_PASTE, 0, 0); return;
        case controlX: SendMessageW(window_, WM_CUT, 0, 0); return;
        case controlZ: SendMessageW(window_, EM_UNDO, 0, 0); return;
        default: break;
    }
    // Leaves out the other control characters, such as Tab and what Control+Backspace types.
    if (character >= L' ' && character != controlBackspace) Insert(std::wstring(1, character), true);
}

void Edit::OnMouse(UINT message, WPARAM buttons, POINT point) {
    if (message == WM_LBUTTONDOWN || message == WM_LBUTTONDBLCLK) {
        SetFocus(window_);
        // Others hear of the change of focus and may take it back; then the click must not start a
        // selection.
        if (GetFocus() != window_) return;
        const std::size_t position = view_.PositionAt(point);
        if (message == WM_LBUTTONDBLCLK) {
            // Steps one character on before looking back, because from a word's first letter
            // PreviousWord would go to the word before.
            text_.Select(text_.PreviousWord(text_.Next(position)), text_.NextWord(position));
            Repaint();
            return;
        }
        // With the capture, moves and the release arrive even when the mouse has left the window.
        SetCapture(window_);
        selecting_ = true;
        MoveCaret(position, (buttons & MK_SHIFT) != 0);
        return;
    }
    if (!selecting_) return;
    const bool held = buttons & MK_LBUTTON;
    // The place of the release still counts. A move without the button means that the release was
    // missed, and the selection stays as it was.
    if (held || message == WM_LBUTTONUP) MoveCaret(view_.PositionAt(point), true);
    if (!held) ReleaseCapture();  // also when a pump has taken the release
}

void Edit::MoveCaret(std::size_t position, bool extend) {
    text_.MoveCaret(position, extend);
    // A caret that moves is shown at once, even in the dark half of its blinking.
    caretShown_ = true;
    view_.ScrollToCaret();
}

// --- changes by the user ---

void Edit::Insert(std::wstring text, bool typed) {
    // Typing and pasting both come through here, so this check covers the two.
    if (HasStyle(ES_READONLY)) return;
    if (HasStyle(ES_UPPERCASE)) text = ToUpper(text);
    // EditText is told which of the two it was. The owner hears of it only if the text has
    // changed.
    TellChange(typed ? text_.Type(text) : text_.Paste(text));
}

void Edit::Copy() const {
    // Without a selection the clipboard keeps what it has.
    if (const std::wstring text = text_.SelectedText(); !text.empty()) PutIntoClipboard(window_, text);
}

// A field of one line takes the first one.
void Edit::Paste() {
    const std::wstring text = TextFromClipboard(window_);
    // Without a line break find_first_of gives npos, and substr then takes the whole text.
    // "one\r\ntwo" gives "one".
    Insert(HasStyle(ES_MULTILINE) ? WithWholeLineBreaks(text) : text.substr(0, text.find_first_of(L"\r\n")),
           false);
}

void Edit::TellChange(bool changed) {
    // False comes from a read-only field or when there was nothing to do; modified_ then stays as
    // it is.
    if (!changed) return;
    modified_ = true;
    caretShown_ = true;
    // The lines must be laid out anew before the caret's place in them can be scrolled to. The
    // owner is told last and finds the field up to date.
    view_.Update();
    view_.ScrollToCaret();
    NotifyCommand(EN_CHANGE);
}

void Edit::ShowMenuAtCaret() {
    // Scrolls first, so that the menu opens beside a caret that can be seen.
    view_.ScrollToCaret();
    const RECT caret = view_.CaretRect();
    POINT below{caret.left, caret.bottom};
    ClientToScreen(window_, &below);
    ShowMenu(below);
}

// Each command goes round through its message, which the owner may filter.
void Edit::ShowMenu(POINT screen) {
    const EditText::Range selected = text_.Selection();
    const bool editable = !HasStyle(ES_READONLY);
    const bool hasSelection = selected.start != selected.end;
    // The order matters: an item's command id is its index plus 1, separators included. Cut has id
    // 3 and is found again as items[2].
    const struct {
        LPCWSTR text;
        bool enabled;
        UINT message;
        LPARAM parameter = 0;
    } items[] = {
        {L"Undo", editable && text_.CanUndo(), EM_UNDO},
        {nullptr, false, 0},
        {L"Cut", editable && hasSelection, WM_CUT},
        {L"Copy", hasSelection, WM_COPY},
        {L"Paste", editable && IsClipboardFormatAvailable(CF_UNICODETEXT), WM_PASTE},
        {L"Delete", editable && hasSelection, WM_CLEAR},
        {nullptr, false, 0},
        {L"Select all", !text_.Text().empty(), EM_SETSEL, -1},
    };
    const HMENU menu = CreatePopupMenu();
    // Ids start at 1, because TrackPopupMenu answers 0 when nothing was chosen.
    int id = 0;
    for (const auto& item : items) {
        const UINT flags = item.text ? (item.enabled ? MF_STRING : MF_GRAYED) : MF_SEPARATOR;
        AppendMenuW(menu, flags, static_cast<std::uintptr_t>(++id), item.text);
    }
    const int chosen =
        TrackPopupMenu(menu, TPM_RIGHTBUTTON | TPM_RETURNCMD, screen.x, screen.y, 0, window_, nullptr);
    DestroyMenu(menu);
    if (chosen > 0) SendMessageW(window_, items[chosen - 1].message, 0, items[chosen - 1].parameter);
}

// --- looks ---

void Edit::OnFocus(bool gained) {
    caretShown_ = gained;
    if (gained) {
        caretTimer_.Start(caretBlinkTime, [this] { BlinkCaret(); });
    } else {
        caretTimer_.Stop();
        // Ends a selection in progress; selecting_ is cleared by the WM_CAPTURECHANGED that
        // follows.
        if (selecting_) ReleaseCapture();
    }
}

void Edit::BlinkCaret() {
    caretShown_ = !caretShown_;
    const RECT caret = view_.CaretRect();
    // Just the caret's rectangle is painted again, with the background erased, so that Paint can
    // leave the caret out.
    InvalidateRect(window_, &caret, TRUE);
}

void Edit::Paint(HDC dc) {
    const ControlState state = StateOf(window_);
    const bool editable = state.enabled && !HasStyle(ES_READONLY);
    const RECT client = ClientRect();
    // A read-only field gets the colours of a static text, as a disabled one does.
    FillRect(dc, &client, AskColors(editable ? WM_CTLCOLOREDIT : WM_CTLCOLORSTATIC, dc));
    // After AskColors, so that the disabled colour replaces what was set there.
    if (!state.enabled) SetTextColor(dc, TextColor(state));
    SetBkMode(dc, TRANSPARENT);
    view_.Paint(dc, state.focused);
    // Drawn last, over the text and in its colour.
    if (state.focused && caretShown_) FillWith(dc, view_.CaretRect(), GetTextColor(dc));
}
