#pragma once

#include <new>

#include "platform/com/ComError.h"
#include "platform/com/Object.h"
#include "platform/com/Unknown.h"

// Class objects: what creates the objects of a class. A module hands them out (platform/com/Server.h); a
// library that is no module, or a test, offers its classes directly, without entries in the registry:
//
//     const com::OfferedClass<CDOMDocument> domDocument(CLSID_DOMDocument30);

struct IClassFactory : IUnknown {
    static constexpr GUID iid = "00000001-0000-0000-C000-000000000046"_guid;
    using Parent = IUnknown;

    // With an outer object the new one becomes a part of it, and `iid` must be that of IUnknown.
    virtual HRESULT CreateInstance(IUnknown* outer, REFIID iid, void** object) = 0;
    virtual HRESULT LockServer(BOOL lock) = 0;
};

using IClassFactoryPtr = _com_ptr_t<IClassFactory>;

inline constexpr DWORD CLSCTX_INPROC_SERVER = 1;
inline constexpr DWORD CLSCTX_ALL = 23;

// An offered class, or else the one that the registry names: loads its module and asks it. Everything is
// created in the process and on the calling thread, which must be in an apartment (CO_E_NOTINITIALIZED).
HRESULT CoGetClassObject(REFCLSID classId, DWORD context, void* server, REFIID iid, void** object);

// Loads a module and has it register its classes, as an installation does; CO_E_DLLNOTFOUND when it
// cannot be loaded.
HRESULT RegisterModule(LPCWSTR path);

// Unloads the modules whose classes nobody uses any more. A host calls it while no thread is making objects.
void CoFreeUnusedLibraries();

// May be called from any thread, with or without apartment. The last one offered for a class wins.
HRESULT CoRegisterClassObject(REFCLSID classId, IUnknown* classObject, DWORD context, DWORD flags,
                              DWORD* cookie);
HRESULT CoRevokeClassObject(DWORD cookie);

namespace com {

// The class object of any class that derives from CComObjectRoot.
template <class Base>
class ClassFactory : public CComObjectRoot<IClassFactory> {
public:
    HRESULT CreateInstance(IUnknown* outer, REFIID iid, void** object) override {
        if (!object) return E_POINTER;
        *object = nullptr;
        if (!outer) return Create<CComObject<Base>>(iid, object);
        if (iid != IUnknown::iid) return CLASS_E_NOAGGREGATION;
        return Create<CComAggObject<Base>>(iid, object, outer);
    }
    HRESULT LockServer(BOOL lock) override {
        if (lock)
            ++moduleLocks;
        else
            --moduleLocks;
        return S_OK;
    }

private:
    // No exception leaves a call.
    template <class Object, class... Arguments>
    static HRESULT Create(REFIID iid, void** object, Arguments... arguments) {
        try {
            _com_ptr_t<Object> created;
            const HRESULT result = Object::CreateInstance(created, arguments...);
            return FAILED(result) ? result : created->QueryInterface(iid, object);
        } catch (const _com_error& error) {
            return error.Error();
        } catch (const std::bad_alloc&) {
            return E_OUTOFMEMORY;
        } catch (...) {
            return E_FAIL;
        }
    }
};

template <class Base>
HRESULT CreateClassObject(REFIID iid, void** object) {
    _com_ptr_t<CComObject<ClassFactory<Base>>> factory;
    const HRESULT result = CComObject<ClassFactory<Base>>::CreateInstance(factory);
    return FAILED(result) ? result : factory->QueryInterface(iid, object);
}

template <class Base>
class OfferedClass {
public:
    explicit OfferedClass(REFCLSID classId) {
        IUnknownPtr factory;
        HRESULT result = CreateClassObject<Base>(IUnknown::iid, reinterpret_cast<void**>(&factory));
        if (SUCCEEDED(result))
            result = CoRegisterClassObject(classId, factory, CLSCTX_INPROC_SERVER, 0, &cookie_);
        if (FAILED(result)) _com_raise_error(result);
    }
    ~OfferedClass() { CoRevokeClassObject(cookie_); }
    OfferedClass(const OfferedClass&) = delete;
    OfferedClass& operator=(const OfferedClass&) = delete;

private:
    DWORD cookie_ = 0;
};

}  // namespace com
