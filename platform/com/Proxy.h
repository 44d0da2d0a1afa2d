#pragma once

#include <new>
#include <tuple>
#include <type_traits>
#include <utility>

#include "platform/com/ComError.h"
#include "platform/com/ProxyArgument.h"
#include "platform/com/ProxyBase.h"
#include "platform/com/ProxyRegistry.h"

// Calls into another apartment. Each interface that crosses threads has a proxy class beside its declaration,
// one line per method, and one registration:
//
//     class DtmEventsProxy : public com::Proxy<IDtmEvents> {
//     public:
//         using Proxy::Proxy;
//         HRESULT OnFunctionChanged(BSTR systemTag) override {
//             return Call(&IDtmEvents::OnFunctionChanged, systemTag);
//         }
//     };
//     inline const com::ProxyRegistration<IDtmEvents, DtmEventsProxy> dtmEventsProxy;
//
// Call runs the method on the object's own thread and returns its result, or RPC_E_DISCONNECTED when that
// apartment has ended. Interface pointers among the arguments and results, also inside a VARIANT, are
// converted for the thread that receives them. AddRef, Release, QueryInterface and the methods of IDispatch
// are done here.
//
// A proxy belongs to the thread that got it: another one that calls it gets RPC_E_WRONG_THREAD.
namespace com {

template <class Interface>
class UnknownProxy : public Interface, public ProxyBase {
public:
    UnknownProxy(RemoteObject& object, IUnknown* target) : ProxyBase(object), target_(target) {}

    HRESULT QueryInterface(REFIID iid, void** object) override {
        return Object().QueryInterface(iid, object);
    }
    ULONG AddRef() override { return Object().AddRef(); }
    ULONG Release() override { return Object().Release(); }

    void* InterfacePointer() override { return static_cast<Interface*>(this); }

protected:
    template <class Declaring, class... Parameters>
    HRESULT Call(HRESULT (Declaring::*method)(Parameters...), std::type_identity_t<Parameters>... values) {
        try {
            std::tuple<Argument<Parameters>...> sent{Argument<Parameters>{values}...};
            IUnknown* const target = target_;  // this proxy may end during the call
            auto run = [&sent, target, method] {
                return std::apply(
                    [&](auto&... arguments) {
                        return Run(static_cast<Interface&>(*target), method,
                                   typename Argument<Parameters>::Received{arguments}...);
                    },
                    sent);
            };
            const HRESULT result = CallOwner(std::ref(run));
            if (SUCCEEDED(result)) std::apply([](auto&... arguments) { (arguments.Finish(), ...); }, sent);
            return result;
        } catch (const _com_error& error) {
            return error.Error();
        } catch (const std::bad_alloc&) {
            return E_OUTOFMEMORY;
        }
    }

private:
    template <class Method, class... Received>
    static HRESULT Run(Interface& target, Method method, Received&&... arguments) {
        const HRESULT result = (target.*method)(arguments.Get()...);
        if (SUCCEEDED(result)) (arguments.Answer(), ...);
        return result;
    }

    IUnknown* const target_;  // an Interface, to be looked at on its own thread only
};

template <class Interface>
class DispatchProxy : public UnknownProxy<Interface> {
public:
    using UnknownProxy<Interface>::UnknownProxy;

    HRESULT GetTypeInfoCount(UINT* count) override { return this->Call(&IDispatch::GetTypeInfoCount, count); }
    HRESULT GetTypeInfo(UINT index, LCID locale, IUnknown** typeInfo) override {
        return this->Call(&IDispatch::GetTypeInfo, index, locale, typeInfo);
    }
    HRESULT GetIDsOfNames(REFIID reserved, LPWSTR* names, UINT count, LCID locale, DISPID* ids) override {
        return this->Call(&IDispatch::GetIDsOfNames, reserved, names, count, locale, ids);
    }
    HRESULT Invoke(DISPID member, REFIID reserved, LCID locale, WORD flags, DISPPARAMS* arguments,
                   VARIANT* result, void* exception, UINT* badArgument) override {
        return this->Call(&IDispatch::Invoke, member, reserved, locale, flags, arguments, result, exception,
                          badArgument);
    }
};

template <class Interface>
using ProxyOf = std::conditional_t<std::is_base_of_v<IDispatch, Interface>, DispatchProxy<Interface>,
                                   UnknownProxy<Interface>>;

template <class Interface>
class Proxy : public ProxyOf<Interface> {
public:
    using Base = ProxyOf<Interface>;
    using Base::Base;
};

template <class Interface, class ProxyClass>
class ProxyRegistration {
public:
    ProxyRegistration() { AddProxy(Interface::iid, Make); }
    ~ProxyRegistration() { RemoveProxy(Interface::iid, Make); }
    ProxyRegistration(const ProxyRegistration&) = delete;
    ProxyRegistration& operator=(const ProxyRegistration&) = delete;

private:
    static std::unique_ptr<ProxyBase> Make(RemoteObject& object, IUnknown* target) {
        return std::make_unique<ProxyClass>(object, target);
    }
};

}  // namespace com
