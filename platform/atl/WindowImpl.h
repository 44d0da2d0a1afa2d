#pragma once

#include <exception>
#include <memory>
#include <string>

#include "platform/atl/MessageMap.h"
#include "platform/atl/Window.h"
#include "platform/atl/WindowClassInfo.h"
#include "platform/window/Subclass.h"

// The bases of objects that handle a window's messages:
//
//     class CActionButton : public CWindowImpl<CActionButton> {
//     public:
//         static constexpr CWndClassInfo classInfo{.name = L"ActionButton", .superclass = L"BUTTON"};
//         BOOL ProcessWindowMessage(...) override;  // see MessageMap.h
//     };
//
// What the message map leaves goes to the class that the window class extends, else to the default procedure.
// The object outlives its window: from WM_NCDESTROY on m_hWnd reads null, and when the outermost message of
// the window has returned, OnFinalMessage runs, in which the object may delete itself. An object that ends
// before its window leaves the window to its class.

template <class TBase = CWindow>
class CWindowImplRoot : public TBase, public CMessageMap {
public:
    CWindowImplRoot() = default;
    CWindowImplRoot(const CWindowImplRoot&) = delete;
    CWindowImplRoot& operator=(const CWindowImplRoot&) = delete;
    virtual ~CWindowImplRoot() {
        tie_->object = nullptr;
        Unsubclass();
    }

    // Handles the messages of a window that exists already.
    BOOL SubclassWindow(HWND window) {
        if (tie_->window || !SetWindowSubclass(window, &Procedure, Id(), Id())) return FALSE;
        tie_->window = this->m_hWnd = window;
        return TRUE;
    }
    HWND UnsubclassWindow() {
        Unsubclass();
        this->m_hWnd = nullptr;
        return std::exchange(tie_->window, nullptr);
    }

    // Goes on with a message behind this object's map.
    LRESULT DefWindowProc(UINT message, WPARAM wParam, LPARAM lParam) {
        return DefSubclassProc(tie_->window, message, wParam, lParam);
    }

    virtual void OnFinalMessage(HWND) {}

protected:
    // `create` makes one window, which is this object's from its first message on.
    template <class Create>
    HWND CreateOwnWindow(Create create) {
        const SubclassNextWindow next(&Procedure, Id(), Id());
        return create();
    }

private:
    // What a message that is being handled shares with the object, since the object may end meanwhile.
    struct Tie {
        CWindowImplRoot* object;
        HWND window = nullptr;
        int depth = 0;
        bool ended = false;
    };

    std::uintptr_t Id() const { return reinterpret_cast<std::uintptr_t>(this); }
    void Unsubclass() {
        if (tie_->window) RemoveWindowSubclass(tie_->window, &Procedure, Id());
    }

    static LRESULT Procedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam, std::uintptr_t,
                             std::uintptr_t reference) {
        auto* const self = reinterpret_cast<CWindowImplRoot*>(reference);
        const std::shared_ptr<Tie> tie = self->tie_;
        if (!tie->window) tie->window = self->m_hWnd = window;  // the first message of a new window
        if (message == WM_NCDESTROY) self->m_hWnd = nullptr;

        ++tie->depth;
        LRESULT result = 0;
        std::exception_ptr failure;
        try {
            if (!self->ProcessWindowMessage(window, message, wParam, lParam, result, 0)) {
                result = Default(window, message, wParam, lParam);
            }
        } catch (...) {
            failure = std::current_exception();
        }
        --tie->depth;

        if (message == WM_NCDESTROY && tie->object) {
            tie->object->Unsubclass();
            tie->ended = true;
        }
        if (tie->ended && tie->depth == 0 && tie->object) {
            tie->ended = false;
            tie->window = nullptr;  // the object may create another one
            tie->object->OnFinalMessage(window);
        }
        if (failure) std::rethrow_exception(failure);
        return result;
    }

    static LRESULT Default(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
        const bool reflected = message >= OCM__BASE && message < OCM__BASE + WM_USER;
        return reflected ? DefWindowProcW(window, message - OCM__BASE, wParam, lParam)
                         : DefSubclassProc(window, message, wParam, lParam);
    }

    const std::shared_ptr<Tie> tie_ = std::make_shared<Tie>(Tie{this});
};

// The styles of windows whose creator names none.
template <DWORD style = 0, DWORD exStyle = 0>
struct CWinTraits {
    static constexpr DWORD GetWndStyle(DWORD asked) { return asked ? asked : style; }
    static constexpr DWORD GetWndExStyle(DWORD asked) { return asked ? asked : exStyle; }
};
using CControlWinTraits = CWinTraits<WS_CHILD | WS_VISIBLE | WS_CLIPCHILDREN | WS_CLIPSIBLINGS>;
using CNullTraits = CWinTraits<>;

template <class T, class TBase = CWindow, class TWinTraits = CControlWinTraits>
class CWindowImpl : public CWindowImplRoot<TBase> {
public:
    static constexpr CWndClassInfo classInfo{};

    // The window class is registered on first use. Null on failure.
    HWND Create(HWND parent, const RECT& rectangle = {}, LPCWSTR text = nullptr, DWORD style = 0,
                DWORD exStyle = 0, std::uintptr_t id = 0, LPVOID parameter = nullptr) {
        static const RegisteredWindowClass windowClass(T::classInfo, &T::classInfo);
        return this->CreateOwnWindow([&] {
            return CreateWindowExW(TWinTraits::GetWndExStyle(exStyle), windowClass.Name(), text,
                                   TWinTraits::GetWndStyle(style), rectangle.left, rectangle.top,
                                   rectangle.right - rectangle.left, rectangle.bottom - rectangle.top, parent,
                                   reinterpret_cast<HMENU>(id), windowClass.Instance(), parameter);
        });
    }
};

// A window whose messages go to another object's map, under a number of their own.
template <class TBase = CWindow>
class CContainedWindowT final : public CWindowImplRoot<TBase> {
public:
    CContainedWindowT(CMessageMap* object, DWORD map) : object_(object), map_(map) {}

private:
    BOOL ProcessWindowMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam, LRESULT& result,
                              DWORD) override {
        return object_->ProcessWindowMessage(window, message, wParam, lParam, result, map_);
    }

    CMessageMap* const object_;
    const DWORD map_;
};
using CContainedWindow = CContainedWindowT<>;
