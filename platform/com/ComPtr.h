#pragma once

#include <cstddef>
#include <type_traits>
#include <utility>

#include "platform/com/Unknown.h"

// Raises the _com_error of this code, without error info.
[[noreturn]] void _com_raise_error(HRESULT result);

HRESULT CoCreateInstance(REFCLSID classId, IUnknown* outer, DWORD context, REFIID iid, void** object);

template <class Other, class Interface>
concept OtherInterface = !std::is_same_v<Other, Interface> && std::is_base_of_v<IUnknown, Other>;

// A counted interface pointer. A call through an empty one raises _com_error E_POINTER. Made from a pointer
// to an unrelated interface it queries: E_NOINTERFACE gives an empty pointer, any other failure raises.
// IUnknown is always queried, since it is the identity of an object.
template <class Interface>
class _com_ptr_t {
public:
    _com_ptr_t() = default;
    _com_ptr_t(std::nullptr_t) {}
    _com_ptr_t(Interface* pointer) : _com_ptr_t(pointer, true) {}
    _com_ptr_t(Interface* pointer, bool addReference) : pointer_(pointer) {
        if (pointer_ && addReference) pointer_->AddRef();
    }
    _com_ptr_t(const _com_ptr_t& other) : _com_ptr_t(other.pointer_, true) {}
    _com_ptr_t(_com_ptr_t&& other) noexcept : pointer_(std::exchange(other.pointer_, nullptr)) {}

    template <OtherInterface<Interface> Other>
    _com_ptr_t(Other* other) {
        if constexpr (std::is_convertible_v<Other*, Interface*> && !std::is_same_v<Interface, IUnknown>) {
            *this = _com_ptr_t(static_cast<Interface*>(other));
        } else if (other) {
            void* found = nullptr;
            const HRESULT result = other->QueryInterface(Interface::iid, &found);
            if (FAILED(result) && result != E_NOINTERFACE) _com_raise_error(result);
            if (SUCCEEDED(result)) pointer_ = static_cast<Interface*>(found);
        }
    }
    template <class Other>
    _com_ptr_t(const _com_ptr_t<Other>& other) : _com_ptr_t(other.GetInterfacePtr()) {}

    ~_com_ptr_t() { Release(); }

    _com_ptr_t& operator=(_com_ptr_t other) noexcept {
        std::swap(pointer_, other.pointer_);
        return *this;
    }

    Interface* operator->() const { return &**this; }
    Interface& operator*() const {
        if (!pointer_) _com_raise_error(E_POINTER);
        return *pointer_;
    }
    Interface* GetInterfacePtr() const { return pointer_; }
    operator Interface*() const { return pointer_; }
    explicit operator bool() const { return pointer_ != nullptr; }
    bool operator!() const { return pointer_ == nullptr; }

    // For an out argument: releases what it held.
    Interface** operator&() {
        Release();
        return &pointer_;
    }
    void Attach(Interface* pointer) { *this = _com_ptr_t(pointer, false); }
    Interface* Detach() { return std::exchange(pointer_, nullptr); }
    void Release() {
        if (Interface* held = std::exchange(pointer_, nullptr)) held->Release();
    }

    HRESULT CreateInstance(REFCLSID classId, IUnknown* outer = nullptr, DWORD context = 23) {
        return CoCreateInstance(classId, outer, context, Interface::iid, reinterpret_cast<void**>(&(*this)));
    }

    friend bool operator==(const _com_ptr_t& a, const _com_ptr_t& b) { return a.pointer_ == b.pointer_; }
    friend bool operator==(const _com_ptr_t& a, std::nullptr_t) { return a.pointer_ == nullptr; }

private:
    Interface* pointer_ = nullptr;
};

using IUnknownPtr = _com_ptr_t<IUnknown>;
using IDispatchPtr = _com_ptr_t<IDispatch>;
