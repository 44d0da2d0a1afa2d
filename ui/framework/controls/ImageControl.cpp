#include "ui/framework/controls/ImageControl.h"

#include "dtm/runtime/Conversions.h"
#include "dtm/runtime/Paths.h"
#include "platform/window/StaticMessages.h"
#include "ui/framework/Bitmaps.h"
#include "ui/framework/GlobalUtilities.h"

void CFdtImageControl::Create() {
    ShowPicture();
    if (!bitmap_) return;
    AddWindow(control_ = CWindowImpl::Create(view_->GetWindowHandle(), {}, nullptr,
                                             WS_CHILD | WS_VISIBLE | SS_NOTIFY | SS_BITMAP));
    SendMessage(STM_SETIMAGE, IMAGE_BITMAP, reinterpret_cast<LPARAM>(bitmap_.get()));
}

// --- the picture ---

void CFdtImageControl::SetImagePath(const std::wstring& path) {
    static const char inThisModule = 0;
    const bool isRelative = !path.empty() && path.find(L':') == path.npos;
    path_ = isRelative ? CombinePath(GetModuleDirectory(ModuleOfAddress(&inThisModule)), path) : path;
}

void CFdtImageControl::SetResourceId(int id) {
    resourceId_ = id;
    path_.clear();
}

void CFdtImageControl::SetSize(int width, int height) {
    size_ = width != 0 && height != 0 ? SIZE{width, height} : SIZE{};
}

void CFdtImageControl::ShowPicture() {
    GdiObjectPtr loaded =
        path_.empty() ? LoadBitmapResource(resourceId_, size_) : LoadBitmapFile(path_, size_);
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
