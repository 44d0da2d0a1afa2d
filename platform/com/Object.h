#pragma once

#include <atomic>
#include <memory>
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

namespace com {

// Counts the references to an object, which begins with one. References that are taken and given back while
// the object ends do not end it again.
class ReferenceCount {
public:
    ULONG Add() { return ++count_; }
    template <class End>
    ULONG Remove(End end) {
        const ULONG left = --count_;
        if (left == 0) {
            BeginEnd();
            end();
        }
        return left;
    }
    void BeginEnd() { count_ = 0x40000000; }

private:
    std::atomic<ULONG> count_{1};
};

}  // namespace com

// The counted object of a class `Base` that derives from CComObjectRoot. It keeps its module loaded.
template <class Base>
class CComObject final : private ModuleLock, public Base {
public:
    using Base::Base;

    // A new object with one reference in `object`, or the failure of FinalConstruct. During final
    // construction the object holds a reference, so it may hand itself out.
    template <class... Arguments>
    static HRESULT CreateInstance(_com_ptr_t<CComObject>& object, Arguments&&... arguments) {
        std::unique_ptr<CComObject, Discard> created(new CComObject(std::forward<Arguments>(arguments)...));
        const HRESULT result = created->FinalConstruct();
        if (SUCCEEDED(result)) object.Attach(created.release());
        return result;
    }

    HRESULT QueryInterface(REFIID iid, void** object) override {
        return this->InternalQueryInterface(iid, object);
    }
    ULONG AddRef() override { return references_.Add(); }
    ULONG Release() override {
        return references_.Remove([this] {
            this->FinalRelease();
            delete this;
        });
    }

private:
    struct Discard {
        void operator()(CComObject* object) const {
            object->references_.BeginEnd();
            delete object;
        }
    };

    ~CComObject() = default;

    com::ReferenceCount references_;
};

// The object of a class `Base` as a part of another one, its outer object: this is its own IUnknown, which
// the outer object holds; all its other interfaces count and query through the outer object.
template <class Base>
class CComAggObject final : private ModuleLock, public IUnknown {
public:
    // As CComObject::CreateInstance. During final construction a query of the object goes to the outer one.
    static HRESULT CreateInstance(_com_ptr_t<CComAggObject>& object, IUnknown* outer) {
        std::unique_ptr<CComAggObject, Discard> created(new CComAggObject(*outer));
        const HRESULT result = created->part_.FinalConstruct();
        if (SUCCEEDED(result)) object.Attach(created.release());
        return result;
    }

    HRESULT QueryInterface(REFIID iid, void** object) override {
        if (iid != IUnknown::iid) return part_.InternalQueryInterface(iid, object);
        if (!object) return E_POINTER;
        *object = static_cast<IUnknown*>(this);
        AddRef();
        return S_OK;
    }
    ULONG AddRef() override { return references_.Add(); }
    ULONG Release() override {
        return references_.Remove([this] {
            part_.FinalRelease();
            delete this;
        });
    }

private:
    class Part final : public Base {
    public:
        explicit Part(IUnknown& outer) : outer_(outer) {}
        using Base::InternalQueryInterface;

        HRESULT QueryInterface(REFIID iid, void** object) override {
            return outer_.QueryInterface(iid, object);
        }
        ULONG AddRef() override { return outer_.AddRef(); }
        ULONG Release() override { return outer_.Release(); }

    private:
        IUnknown& outer_;  // lives longer than its parts, so it is not counted
    };
    struct Discard {
        void operator()(CComAggObject* object) const {
            object->references_.BeginEnd();
            delete object;
        }
    };

    explicit CComAggObject(IUnknown& outer) : part_(outer) {}
    ~CComAggObject() = default;

    com::ReferenceCount references_;
    Part part_;
};
