#pragma once

#include <atomic>
#include <type_traits>

#include "platform/com/ComPtr.h"
#include "platform/com/Module.h"
#include "platform/com/Unknown.h"
#include "platform/com/Variant.h"

// The parts of IDispatch for interfaces that are called through their methods only.
template <class Interface>
class IDispatchImpl : public Interface {
public:
    HRESULT GetTypeInfoCount(UINT* count) override {
        if (!count) return E_POINTER;
        *count = 0;
        return S_OK;
    }
    HRESULT GetTypeInfo(UINT, LCID, IUnknown**) override { return E_NOTIMPL; }
    HRESULT GetIDsOfNames(REFIID, LPWSTR*, UINT, LCID, DISPID*) override { return DISP_E_UNKNOWNNAME; }
    HRESULT Invoke(DISPID, REFIID, LCID, WORD, DISPPARAMS*, VARIANT*, void*, UINT*) override {
        return DISP_E_MEMBERNOTFOUND;
    }
};

// The base of a class with these interfaces: `class CThing : public CComObjectRoot<IThing, IOther>`. The
// first one stands for IUnknown; an interface also answers for its parents.
template <class First, class... Others>
class CComObjectRoot : public First, public Others... {
public:
    // Called once before anybody else has the object; a failure deletes it.
    HRESULT FinalConstruct() { return S_OK; }
    // Called when the last reference has gone, while the object is still whole.
    void FinalRelease() {}

    IUnknown* GetUnknown() { return static_cast<First*>(this); }

protected:
    ~CComObjectRoot() = default;

    HRESULT InternalQueryInterface(REFIID iid, void** object) {
        if (!object) return E_POINTER;
        *object = iid == IUnknown::iid ? static_cast<void*>(GetUnknown()) : nullptr;
        if (!*object) *object = Find<First>(static_cast<First*>(this), iid);
        ((*object ? void() : void(*object = Find<Others>(static_cast<Others*>(this), iid))), ...);
        if (!*object) return E_NOINTERFACE;
        GetUnknown()->AddRef();
        return S_OK;
    }

private:
    template <class Interface>
    static void* Find(Interface* pointer, REFIID iid) {
        if (iid == Interface::iid) return pointer;
        if constexpr (!std::is_same_v<typename Interface::Parent, IUnknown>) {
            return Find<typename Interface::Parent>(pointer, iid);
        }
        return nullptr;
    }
};

// The counted object of a class `Base` that derives from CComObjectRoot. It keeps its module loaded.
template <class Base>
class CComObject final : public Base {
public:
    using Base::Base;

    // A new object with one reference in `object`, or the failure of FinalConstruct. During final
    // construction the object holds a reference, so it may hand itself out.
    template <class... Arguments>
    static HRESULT CreateInstance(_com_ptr_t<CComObject>& object, Arguments&&... arguments);

    HRESULT QueryInterface(REFIID iid, void** object) override {
        return this->InternalQueryInterface(iid, object);
    }
    ULONG AddRef() override { return ++references_; }
    ULONG Release() override {
        const ULONG left = --references_;
        if (left == 0) {
            references_ = destroying;  // references taken and given back while it ends do not end it again
            this->FinalRelease();
            delete this;
        }
        return left;
    }

private:
    static constexpr ULONG destroying = 0x40000000;

    ~CComObject() = default;

    std::atomic<ULONG> references_{0};
    ModuleLock moduleLock_;
};

template <class Base>
template <class... Arguments>
HRESULT CComObject<Base>::CreateInstance(_com_ptr_t<CComObject>& object, Arguments&&... arguments) {
    auto* created = new CComObject(std::forward<Arguments>(arguments)...);
    created->references_ = 1;
    const HRESULT result = created->FinalConstruct();
    if (FAILED(result)) {
        created->references_ = destroying;
        delete created;
        return result;
    }
    object.Attach(created);
    return S_OK;
}
