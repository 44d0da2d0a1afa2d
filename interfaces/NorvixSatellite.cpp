#include "interfaces/NorvixSatellite.h"

#include "platform/com/Proxy.h"

// The proxies of those interfaces that other threads call.
namespace {

class UpdateUIProxy : public com::Proxy<IUpdateUI> {
public:
    using Proxy::Proxy;
    HRESULT UpdateUI(LONG kind, VARIANT payload) override {
        return Call(&IUpdateUI::UpdateUI, kind, payload);
    }
};

const com::ProxyRegistration<IUpdateUI, UpdateUIProxy> updateUIProxy;

}  // namespace
