#pragma once

#include "platform/atl/OwnedHandles.h"
#include "platform/atl/WindowImpl.h"
#include "ui/framework/controls/ControlBase.h"

// A picture from a file or from the resources of the user interface's module. With an action, a click on it
// starts that.
class CFdtImageControl : public CWindowImpl<CFdtImageControl>, public CFdtControlBase {
public:
    static constexpr CWndClassInfo classInfo{.superclass = L"STATIC"};

    CFdtImageControl(ULONG controlId, IApplicationView* view, IUIController* controller)
        : CFdtControlBase(L"FdtImageControl", controlId, view, controller) {}

    // No window without a picture.
    void Create() override;
    bool HasBitmap() const { return bitmap_ != nullptr; }

    // A path without a drive begins at the module's folder. Empty: the resource.
    void SetImagePath(const std::wstring& path);
    void SetResourceId(int id);
    void SetSize(int width, int height);           // its own size unless both are given
    void SetActionId(LONG id) { actionId_ = id; }  // -1: none

private:
    BOOL ProcessWindowMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam, LRESULT& result,
                              DWORD map) override;
    void ApplyValue(IXMLDOMNode* controlData) override;
    void ApplyEditable(bool editable) override;
    LRESULT OnClick(UINT message, WPARAM, LPARAM, BOOL& handled);

    void ShowPicture();  // what cannot be loaded leaves the one before

    std::wstring path_;
    int resourceId_ = 0;
    SIZE size_ = {};  // empty: that of the picture
    LONG actionId_ = -1;
    GdiObjectPtr bitmap_;
};
