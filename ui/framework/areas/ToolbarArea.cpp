/*
 * Runs a toolbar whose buttons each have a picture, a kind and a tip. The ways to add a button
 * first put the picture into the image list and then meet in AddButton, which adds the button and
 * stores its tip by command. A click comes back as a reflected command and leaves as an action
 * event to the controller. Create has to come before any button, since it makes the window and the
 * image list.
 */
#include "ui/framework/areas/ToolbarArea.h"

#include <algorithm>

#include "ui/framework/Bitmaps.h"
#include "ui/framework/IUIController.h"
#include "ui/framework/UIEvents.h"

namespace {

constexpr SIZE imageSize{16, 16};
// Characters kept of a longer tip; the three dots come on top, so 300 characters end as 258.
constexpr std::size_t longestTip = 255;

// Indexed by the kind of a button, so the rows must stay in the order of the ToolbarButton values,
// with Disabled last.
constexpr struct {
    BYTE state;
    BYTE style;
} kinds[] = {
    {TBSTATE_ENABLED | TBSTATE_CHECKED, BTNS_CHECK},  // ToolbarButton::PressedToggle
    {TBSTATE_ENABLED, BTNS_CHECK},                    // Toggle
    {TBSTATE_ENABLED, BTNS_BUTTON},                   // Command
    {0, BTNS_BUTTON},                                 // Disabled, and any other
};

}  // namespace

HWND CToolbarArea::Create(HWND parent) {
    CWindowImpl::Create(parent, {}, nullptr,
                        WS_CHILD | WS_VISIBLE | WS_CLIPSIBLINGS | WS_CLIPCHILDREN | TBSTYLE_TOOLTIPS);
    // The control needs the size of the structure before the first button is added, as it tells
    // its version by it.
    SendMessage(TB_BUTTONSTRUCTSIZE, sizeof(TBBUTTON));
    RECT window;
    GetWindowRect(&window);
    // Read before the frame places the window, so later moves do not change the height that is
    // reported.
    height_ = window.bottom - window.top;
    images_.reset(ImageList_Create(imageSize.cx, imageSize.cy, ILC_COLOR32 | ILC_MASK, 4, 4));
    SendMessage(TB_SETIMAGELIST, 0, reinterpret_cast<LPARAM>(images_.get()));
    return m_hWnd;
}

BOOL CToolbarArea::ProcessWindowMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam,
                                        LRESULT& result, DWORD) {
    const MessageRouter route(this, window, message, wParam, lParam, result);
    return route.Message(WM_SIZE, &CToolbarArea::OnSize) ||
           route.ReflectedCommandCode(0, &CToolbarArea::OnClick);
}

// --- the buttons ---

void CToolbarArea::AddButtonIcon(LONG commandId, HICON icon, LONG kind, const std::wstring& text) {
    AddButton(commandId, ImageList_AddIcon(images_.get(), icon), kind, text);
}

void CToolbarArea::AddButtonResourceBitmap(LONG commandId, int resourceId, LONG kind,
                                           const std::wstring& text) {
    // The loaded bitmap is a temporary that lives until AddBitmap has returned. That is long
    // enough, because the image list makes its own copy.
    AddBitmap(commandId, LoadBitmapResource(resourceId, imageSize).get(), kind, text);
}

void CToolbarArea::AddButtonFileBitmap(LONG commandId, const std::wstring& path, LONG kind,
                                       const std::wstring& text) {
    AddBitmap(commandId, LoadBitmapFile(path, imageSize).get(), kind, text);
}

void CToolbarArea::AddBitmap(LONG commandId, HBITMAP bitmap, LONG kind, const std::wstring& text) {
    // Black pixels become transparent.
    AddButton(commandId, ImageList_AddMasked(images_.get(), bitmap, RGB(0, 0, 0)), kind, text);
}

void CToolbarArea::AddButton(LONG commandId, int image, LONG kind, const std::wstring& text) {
    // The image list gives -1 for a picture it could not add. Such a button is left out
    // altogether, with no tip either.
    if (image < 0) return;
    // Values outside the known range, such as -1 or 5, take the row of Disabled instead of reading
    // beyond the table.
    const auto& [state, style] =
        kinds[kind >= 0 && kind < ToolbarButton::Disabled ? kind : ToolbarButton::Disabled];
    const TBBUTTON button{.iBitmap = image, .idCommand = commandId, .fsState = state, .fsStyle = style};
    SendMessage(TB_ADDBUTTONSW, 1, reinterpret_cast<LPARAM>(&button));
    tips_[commandId] = text.size() > longestTip ? text.substr(0, longestTip) + L"..." : text;
}

void CToolbarArea::AddSeparator() {
    const TBBUTTON separator{.iBitmap = -1, .fsStyle = BTNS_SEP};
    SendMessage(TB_ADDBUTTONSW, 1, reinterpret_cast<LPARAM>(&separator));
}

void CToolbarArea::RemoveButton(LONG commandId) {
    // The picture stays in the image list, so the image numbers of the other buttons remain right.
    // For an unknown command the index is -1, which deletes nothing.
    SendMessage(TB_DELETEBUTTON, static_cast<WPARAM>(SendMessage(TB_COMMANDTOINDEX, commandId)));
    tips_.erase(commandId);
}

void CToolbarArea::EnableButton(LONG commandId, bool enable) {
    SendMessage(TB_ENABLEBUTTON, commandId, enable);
}

bool CToolbarArea::GetButtonToolTip(LONG commandId, NMTTDISPINFOW* request) {
    const auto found = tips_.find(commandId);
    // The request is left as it was for a command without a button.
    if (found == tips_.end()) return false;
    if (SendMessage(TB_ISBUTTONENABLED, commandId)) {
        // Copied into a member because the request gets only a pointer, which must still be good
        // after the return.
        shownTip_ = found->second;
    } else {
        shownTip_ = texts_ ? texts_->GetText(UIText::ButtonDisabled) : L"";
    }
    request->lpszText = shownTip_.c_str();
    // Without a module the pointer is read as a text and not as the number of a string resource.
    request->hinst = nullptr;
    return true;
}

// --- messages ---

// The frame places the toolbar, which else would do so by itself.
LRESULT CToolbarArea::OnSize(UINT, WPARAM, LPARAM, BOOL&) {
    return 0;
}

// The event may end the area.
LRESULT CToolbarArea::OnClick(WORD, WORD id, HWND, BOOL&) {
    if (!controller_) return 0;
    CActionEvent event(id);
    TBBUTTON button;
    const auto index = static_cast<WPARAM>(SendMessage(TB_COMMANDTOINDEX, id));
    SendMessage(TB_GETBUTTON, index, reinterpret_cast<LPARAM>(&button));
    // The control has already switched the button when the click arrives, so this is the new
    // state: 0 for pressed, 1 for released. A plain command keeps the status that the event starts
    // with.
    if (button.fsStyle & BTNS_CHECK) event.status = button.fsState & TBSTATE_CHECKED ? 0 : 1;
    // Nothing of this object may be used after this call, which is why the event and the button
    // are locals.
    controller_->FireEvent(event);
    return 0;
}
