#pragma once

#include "platform/window/Window.h"

// Message maps. A class handles its messages in one function, entry after entry; the first entry that handles
// the message ends the walk, and one that no entry handles goes on to the window's default processing:
//
//     BOOL CTorqueView::ProcessWindowMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam,
//                                            LRESULT& result, DWORD map) {
//         const MessageRouter route(this, window, message, wParam, lParam, result);
//         if (map == 1) return route.Message(WM_TIMER, &CTorqueView::OnStatusBarTimer);
//         return route.Message(WM_SIZE, &CTorqueView::OnSize) ||
//                route.CommandId(IDOK, &CTorqueView::OnOk) ||
//                route.NotifyCode(TVN_SELCHANGEDW, &CTorqueView::OnSelectionChanged) ||
//                toolbar_.ProcessWindowMessage(window, message, wParam, lParam, result, 0) ||
//                route.Reflect() ||
//                CViewBase::ProcessWindowMessage(window, message, wParam, lParam, result, map);
//     }
//
// A handler gets `handled` as TRUE and clears it to let the message go on. Map 0 is the window's own; others
// are for windows that are contained in the object (CContainedWindow).

class CMessageMap {
public:
    virtual BOOL ProcessWindowMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam,
                                      LRESULT& result, DWORD map) = 0;

protected:
    ~CMessageMap() = default;
};

// A notification that the parent hands back to the child that sent it has this added to its number. What the
// child does not handle is answered as the original message would be by default.
inline constexpr UINT OCM__BASE = 0x2000;
inline constexpr UINT OCM_COMMAND = OCM__BASE + WM_COMMAND;
inline constexpr UINT OCM_NOTIFY = OCM__BASE + WM_NOTIFY;
inline constexpr UINT OCM_HSCROLL = OCM__BASE + WM_HSCROLL;
inline constexpr UINT OCM_VSCROLL = OCM__BASE + WM_VSCROLL;
inline constexpr UINT OCM_CTLCOLOREDIT = OCM__BASE + WM_CTLCOLOREDIT;
inline constexpr UINT OCM_CTLCOLORSTATIC = OCM__BASE + WM_CTLCOLORSTATIC;

// Hands a notification back to its sender; false when the message is none or names no window.
bool ReflectNotification(HWND window, UINT message, WPARAM wParam, LPARAM lParam, LRESULT& result);
// Hands a notification of a child, or a command of a menu, on to the window's own parent; false for others.
bool ForwardNotification(HWND window, UINT message, WPARAM wParam, LPARAM lParam, LRESULT& result);

template <class T>
class MessageRouter {
public:
    using MessageHandler = LRESULT (T::*)(UINT message, WPARAM wParam, LPARAM lParam, BOOL& handled);
    using CommandHandler = LRESULT (T::*)(WORD code, WORD id, HWND control, BOOL& handled);
    using NotifyHandler = LRESULT (T::*)(int id, NMHDR* header, BOOL& handled);

    MessageRouter(T* object, HWND window, UINT message, WPARAM wParam, LPARAM lParam, LRESULT& result)
        : object_(object),
          window_(window),
          message_(message),
          wParam_(wParam),
          lParam_(lParam),
          result_(result) {}

    bool Message(UINT number, MessageHandler handler) const { return Messages(number, number, handler); }
    bool Messages(UINT first, UINT last, MessageHandler handler) const {
        return message_ >= first && message_ <= last && Call(handler, message_, wParam_, lParam_);
    }

    // WM_COMMAND of a control or a menu; BN_CLICKED and a menu's choice have code 0.
    bool Command(WORD id, WORD code, CommandHandler handler) const {
        return LOWORD(wParam_) == id && CommandCode(code, handler);
    }
    bool CommandId(WORD id, CommandHandler handler) const {
        return LOWORD(wParam_) == id && CallCommand(WM_COMMAND, handler);
    }
    bool CommandIds(WORD first, WORD last, CommandHandler handler) const {
        return LOWORD(wParam_) >= first && LOWORD(wParam_) <= last && CallCommand(WM_COMMAND, handler);
    }
    bool CommandCode(WORD code, CommandHandler handler) const {
        return HIWORD(wParam_) == code && CallCommand(WM_COMMAND, handler);
    }

    bool Notify(int id, UINT code, NotifyHandler handler) const {
        return static_cast<int>(wParam_) == id && NotifyCode(code, handler);
    }
    bool NotifyCode(UINT code, NotifyHandler handler) const { return CallNotify(WM_NOTIFY, code, handler); }

    // The window's own commands and notifications as its parent hands them back.
    bool ReflectedCommandCode(WORD code, CommandHandler handler) const {
        return HIWORD(wParam_) == code && CallCommand(OCM_COMMAND, handler);
    }
    bool ReflectedNotifyCode(UINT code, NotifyHandler handler) const {
        return CallNotify(OCM_NOTIFY, code, handler);
    }

    // Hands notifications back to the children that sent them.
    bool Reflect() const { return ReflectNotification(window_, message_, wParam_, lParam_, result_); }

private:
    template <class Handler, class... Arguments>
    bool Call(Handler handler, Arguments... arguments) const {
        BOOL handled = TRUE;
        result_ = (object_->*handler)(arguments..., handled);
        return handled != FALSE;
    }
    bool CallCommand(UINT number, CommandHandler handler) const {
        return message_ == number &&
               Call(handler, HIWORD(wParam_), LOWORD(wParam_), reinterpret_cast<HWND>(lParam_));
    }
    bool CallNotify(UINT number, UINT code, NotifyHandler handler) const {
        if (message_ != number) return false;
        auto* header = reinterpret_cast<NMHDR*>(lParam_);
        return header->code == code && Call(handler, static_cast<int>(wParam_), header);
    }

    T* const object_;
    const HWND window_;
    const UINT message_;
    const WPARAM wParam_;
    const LPARAM lParam_;
    LRESULT& result_;
};
