#include "platform/com/Proxy.h"

// What an object in a VARIANT is at first sight.
static const com::ProxyRegistration<IDispatch, com::Proxy<IDispatch>> dispatchProxy;
