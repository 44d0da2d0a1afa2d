#include "ui/framework/controls/ImageControl.h"

#include "dtm/runtime/Conversions.h"
#include "dtm/runtime/Paths.h"
#include "platform/window/Resource.h"
#include "platform/window/StaticMessages.h"
#include "ui/framework/GlobalUtilities.h"

namespace {

HMODULE GetOwnModule() {
    static const char inThisModule = 0;
    return ModuleOfAddress(&inThisModule);
}

}  // namespace

void CFdtImageControl::Create() {
    ShowPicture();
    if (!bitmap_) return;
    AddWindow(control_ = CWindowImpl::Create(view_->GetWindowHandle(), {}, nullptr,
                                             WS_CHILD | WS_VISIBLE | SS_NOTIFY | SS_BITMAP));
    SendMessage(STM_SETIMAGE, IMAGE_BITMAP, reinterpret_cast<LPARAM>(bitmap_.get()));
}

// --- the picture ---

void CFdtImageControl::SetImagePath(const std::wstring& path) {
    const bool isRelative = !path.empty() && path.find(L':') == path.npos;
    path_ = isRelative ? CombinePath(GetModuleDirectory(GetOwnModule()), path) : path;
}

void CFdtImageControl::SetResourceId(int id) {
    resourceId_ = id;
    path_.clear();
}

void CFdtImageControl::SetSize(int width, int height) {
    size_ = width != 0 && height != 0 ? SIZE{width, height} : SIZE{};
}

void CFdtImageControl::ShowPicture() {
    const UINT flags = LR_CREATEDIBSECTION | (size_.cx == 0 ? LR_DEFAULTSIZE : 0);
    GdiObjectPtr loaded(static_cast<HBITMAP>(
        path_.empty()
            ? LoadImageW(GetOwnModule(), MAKEINTRESOURCEW(resourceId_), IMAGE_BITMAP, size_.cx, size_.cy,
                         flags)
            : LoadImageW(nullptr, path_.c_str(), IMAGE_BITMAP, size_.cx, size_.cy, flags | LR_LOADFROMFILE)));
    if (!loaded) return;
    SendMessage(STM_SETIMAGE, IMAGE_BITMAP, reinterpret_cast<LPARAM>(loaded.get()));
    bitmap_ = std::move(loaded);  // the one before is the window's no more
}

void CFdtImageControl::ApplyValue(IXMLDOMNode* controlData) {
    const IXMLDOMNodePtr path = controlData->selectSingleNode(L"./@imagePath");
    const IXMLDOMNodePtr resourceId = controlData->selectSingleNode(L"./@resourceId");
    if (!path && !resourceId) return;
    const auto readNumber = [&](LPCWSTR query) {
        return CConversions::to_int(CGlobalUtilities::GetNodeValue(controlData, query, L"0"));
    };
    SetSize(readNumber(L"./@width"), readNumber(L"./@height"));
    if (path) {
        SetImagePath(path->Gettext().str());
    } else {
        SetResourceId(readNumber(L"./@resourceId"));
    }
    ShowPicture();
}

// --- the action ---

BOOL CFdtImageControl::ProcessWindowMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam,
                                            LRESULT& result, DWORD) {
    const MessageRouter route(this, window, message, wParam, lParam, result);
    return route.Message(WM_LBUTTONUP, &CFdtImageControl::OnClick);
}

// A picture that only shows something does not turn pale for those who may not edit.
void CFdtImageControl::ApplyEditable(bool editable) {
    EnableWindow(editable || actionId_ == -1);
}

LRESULT CFdtImageControl::OnClick(UINT, WPARAM, LPARAM, BOOL& handled) {
    handled = actionId_ != -1;
    if (handled) static_cast<void>(SendAction(actionId_));
    return 0;
}
