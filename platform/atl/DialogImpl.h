#pragma once

#include "platform/atl/AxWindow.h"
#include "platform/atl/WindowImpl.h"
#include "platform/window/ModalDialog.h"

// Bases of objects that handle a dialog's messages. The dialog is a resource of the object's module:
//
//     class CActionArea : public CDialogImpl<CActionArea> {
//     public:
//         static constexpr int IDD = 105;
//         BOOL ProcessWindowMessage(...) override;  // see MessageMap.h
//     };

// The dialog of this number in this module (Resource.h), which may hold ActiveX controls. Null on failure,
// and then GetLastError is the code of a control that could not be created.
HWND CreateModuleDialog(int id, HWND parent, LPARAM parameter);

template <class T, class TBase = CWindow>
class CDialogImpl : public CWindowImplRoot<TBase> {
public:
    // In its parent, or owned by it; hidden unless the template says WS_VISIBLE.
    HWND Create(HWND parent, LPARAM parameter = 0) {
        return this->CreateOwnWindow([&] { return CreateModuleDialog(T::IDD, parent, parameter); });
    }
    // At this place in its parent.
    HWND Create(HWND parent, const RECT& place) {
        const HWND window = Create(parent);
        ::MoveWindow(window, place.left, place.top, place.right - place.left, place.bottom - place.top, TRUE);
        return window;
    }

    // Until one of its handlers calls EndDialog; gives what that was told, -1 when there is no dialog.
    std::intptr_t DoModal(HWND owner, LPARAM parameter = 0) {
        const HWND dialog = Create(owner, parameter);
        return dialog ? RunModalDialog(dialog) : -1;
    }
    BOOL EndDialog(std::intptr_t result) { return ::EndDialog(this->m_hWnd, result); }
};

// A dialog with ActiveX controls, which its template names by class id.
template <class T, class TBase = CWindow>
class CAxDialogImpl : public CDialogImpl<T, TBase> {
public:
    template <class Interface>
    HRESULT GetDlgControl(int id, Interface** object) const {
        return CAxWindow(this->GetDlgItem(id)).QueryControl(object);
    }
};
