#pragma once

#include "platform/com/Unknown.h"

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
// apartment has ended. Interface pointers among the arguments and results, also inside a VARIANT, are converted
// for the thread that receives them. AddRef, Release, QueryInterface and the methods of IDispatch are done here.

#include "platform/com/ProxyBase.h"
