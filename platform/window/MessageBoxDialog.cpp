/*
 * Lays out a message box as a dialog template, runs it modally and turns its commands into the
 * answer. Ask measures the text in dialog units, places icon, text and buttons, and passes the box
 * type on as the creation parameter. OnMessage reads the type again from WM_INITDIALOG to pick the
 * default button and the icon. Both sides take the buttons from ButtonsOf, so that they agree on
 * the set.
 */
#include "platform/window/MessageBoxDialog.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "platform/window/ButtonMessages.h"
#include "platform/window/DialogTemplate.h"
#include "platform/window/Image.h"
#include "platform/window/Input.h"
#include "platform/window/ModalDialog.h"
#include "platform/window/StaticMessages.h"

namespace {

constexpr int okOnly[] = {IDOK};
constexpr int okCancel[] = {IDOK, IDCANCEL};
constexpr int abortRetryIgnore[] = {IDABORT, IDRETRY, IDIGNORE};
constexpr int yesNoCancel[] = {IDYES, IDNO, IDCANCEL};
constexpr int yesNo[] = {IDYES, IDNO};
constexpr int retryCancel[] = {IDRETRY, IDCANCEL};
// Indexed by the low four bits of the type, so the order must follow the MB_ constants from MB_OK
// = 0 to MB_RETRYCANCEL = 5.
constexpr std::span<const int> buttonSets[] = {okOnly,      okCancel, abortRetryIgnore,
                                               yesNoCancel, yesNo,    retryCancel};

// Indexed by button id, from IDOK = 1 to IDNO = 7; the entry at 0 only fills the place.
constexpr LPCWSTR buttonTexts[] = {L"", L"OK", L"Cancel", L"Abort", L"Retry", L"Ignore", L"Yes", L"No"};

constexpr int iconId = 100;
constexpr int textId = 101;

// Null means no icon, and Ask then leaves out both the control and the room for it.
LPCWSTR IconOf(UINT type) {
    switch (type & MB_ICONMASK) {
        case MB_ICONERROR: return IDI_ERROR;
        case MB_ICONQUESTION: return IDI_QUESTION;
        case MB_ICONWARNING: return IDI_WARNING;
        case MB_ICONINFORMATION: return IDI_INFORMATION;
        default: return nullptr;
    }
}

// In dialog units, rounded up.
SIZE MeasureText(const std::wstring& text) {
    constexpr int widest = 420;  // pixels
    RECT place{0, 0, widest, 0};
    const HDC dc = GetDC(nullptr);
    SelectObject(dc, GetStockObject(DEFAULT_GUI_FONT));
    // DT_CALCRECT draws nothing and only sets `place` to the size needed. DT_NOPREFIX matches the
    // SS_NOPREFIX of the text control, so that an ampersand is measured as it is shown.
    DrawTextW(dc, text.c_str(), -1, &place, DT_WORDBREAK | DT_NOPREFIX | DT_CALCRECT);
    ReleaseDC(nullptr, dc);
    // Four units are 6 pixels across and eight are 13 down. A text of 100 by 14 pixels gives 405 /
    // 6 + 1 = 68 by 124 / 13 = 9 units.
    return {(place.right * 4 + 5) / 6 + 1, (place.bottom * 8 + 12) / 13};
}

}  // namespace

std::span<const int> ButtonsOf(UINT type) {
    const UINT set = type & MB_TYPEMASK;
    return set < std::size(buttonSets) ? buttonSets[set] : std::span<const int>();
}

int MessageBoxDialog::Ask(const MessageBoxQuestion& question) {
    constexpr int margin = 8;
    constexpr int iconSize = 22;
    constexpr int buttonWidth = 50;
    constexpr int buttonHeight = 14;
    constexpr int gap = 4;
    constexpr int closeButtonWidth = 40;  // with the icon at the other end, as frames have them

    const std::span<const int> buttons = ButtonsOf(question.type);
    const SIZE text = MeasureText(question.text);
    const bool hasIcon = IconOf(question.type) != nullptr;
    const int textLeft = hasIcon ? margin + iconSize + margin : margin;
    // There is no gap after the last button: three take 3 * 54 - 4 = 158. The set must not be
    // empty, which MessageBoxW checks beforehand.
    const int buttonsWidth = static_cast<int>(buttons.size()) * (buttonWidth + gap) - gap;
    const int captionWidth = MeasureText(question.caption).cx + closeButtonWidth;
    // With an icon, a text 100 wide, two buttons and a short caption, this is max(38 + 100, 8 +
    // 104) + 8 = 146.
    const int width = std::max({textLeft + text.cx, margin + buttonsWidth, captionWidth}) + margin;
    // The lower of icon and text is centred on the higher. A text 8 high beside the icon gets y =
    // 8 + (22 - 8) / 2 = 15, and the buttons start at 38.
    const int contentHeight = std::max<int>(text.cy, hasIcon ? iconSize : 0);
    const int buttonTop = margin + contentHeight + margin;

    std::vector<DialogControl> controls;
    if (hasIcon) {
        controls.push_back({.id = iconId,
                            .x = margin,
                            .y = margin,
                            .width = iconSize,
                            .height = iconSize,
                            .style = SS_ICON});
    }
    controls.push_back({.id = textId,
                        .text = question.text.c_str(),
                        .x = textLeft,
                        .y = margin + (contentHeight - text.cy) / 2,
                        .width = text.cx,
                        .height = text.cy,
                        .style = SS_NOPREFIX});
    // The buttons end at the right margin: in a box 146 wide, two start at 34 and 88, and the
    // second ends at 138.
    int left = width - margin - buttonsWidth;
    for (const int button : buttons) {
        controls.push_back({.id = button,
                            .className = L"BUTTON",
                            .text = buttonTexts[button],
                            .x = left,
                            .y = buttonTop,
                            .width = buttonWidth,
                            .height = buttonHeight,
                            .style = WS_TABSTOP});
        left += buttonWidth + gap;
    }
    // The template holds pointers into `question` and `controls`, which have to live until the
    // dialog is created.
    const DialogTemplate box{.caption = question.caption.c_str(),
                             .width = width,
                             .height = buttonTop + buttonHeight + margin,
                             .style = WS_POPUP | WS_CAPTION | WS_SYSMENU,
                             .controls = controls,
                             .className = messageBoxClass};
    // An owner that has died in the meantime counts as none, so the question is still asked.
    const HWND owner = IsWindow(question.owner) ? question.owner : nullptr;
    return static_cast<int>(
        RunModalDialog(CreateDialogIndirectParamW(nullptr, box, owner, static_cast<LPARAM>(question.type))));
}

LRESULT MessageBoxDialog::OnMessage(UINT message, WPARAM wParam, LPARAM lParam) {
    switch (message) {
        case WM_INITDIALOG: {
            const auto type = static_cast<UINT>(lParam);
            const std::span<const int> buttons = ButtonsOf(type);
            // MB_DEFBUTTON2 gives index 1. An index past the end falls back to the last button:
            // MB_DEFBUTTON3 on Retry/Cancel gives min(2, 1) = 1, Cancel.
            const std::size_t chosen = std::min<std::size_t>((type & MB_DEFMASK) >> 8, buttons.size() - 1);
            firstFocus_ = GetDlgItem(window_, buttons[chosen]);
            const HICON icon = LoadIconW(nullptr, IconOf(type));
            SendMessageW(GetDlgItem(window_, iconId), STM_SETICON, reinterpret_cast<WPARAM>(icon), 0);
            return FALSE;
        }
        case WM_SETFOCUS:
            if (!firstFocus_) break;
            // Cleared before the focus moves on, so that later focus messages go to the base
            // class.
            SetFocus(std::exchange(firstFocus_, nullptr));
            return 0;
        case WM_COMMAND: Answer(LOWORD(wParam)); return 0;
        default: break;
    }
    return Dialog::OnMessage(message, wParam, lParam);
}

// Escape and the closing of the window mean Cancel, or OK where that is all there is.
void MessageBoxDialog::Answer(int button) {
    // Only a button that the box has can end it. In a Yes/No box Escape finds neither Cancel nor
    // OK, and the box stays open.
    if (GetDlgItem(window_, button)) {
        EndDialog(window_, button);
    } else if (button == IDCANCEL && GetDlgItem(window_, IDOK)) {
        EndDialog(window_, IDOK);
    }
}
