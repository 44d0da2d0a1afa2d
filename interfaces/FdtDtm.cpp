#include "interfaces/FdtDtm.h"

#include "platform/com/Proxy.h"

// The proxies of those interfaces that other threads call.
namespace {

class DtmParameterProxy : public com::Proxy<IDtmParameter> {
public:
    using Proxy::Proxy;
    HRESULT GetParameters(BSTR parameterPath, BSTR* document) override {
        return Call(&IDtmParameter::GetParameters, parameterPath, document);
    }
    HRESULT SetParameters(BSTR parameterPath, BSTR document, VARIANT_BOOL* result) override {
        return Call(&IDtmParameter::SetParameters, parameterPath, document, result);
    }
};

class DtmActiveXControlProxy : public com::Proxy<IDtmActiveXControl> {
public:
    using Proxy::Proxy;
    HRESULT Init(BSTR invokeId, BSTR functionCall, IDtm* dtm, VARIANT_BOOL* result) override {
        return Call(&IDtmActiveXControl::Init, invokeId, functionCall, dtm, result);
    }
    HRESULT PrepareToRelease(VARIANT_BOOL* result) override {
        return Call(&IDtmActiveXControl::PrepareToRelease, result);
    }
};

const com::ProxyRegistration<IDtmParameter, DtmParameterProxy> dtmParameterProxy;
const com::ProxyRegistration<IDtmActiveXControl, DtmActiveXControlProxy> dtmActiveXControlProxy;

}  // namespace
