/*
 * Hands a proxy's identity and its calls to its RemoteObject, which the header only declares.
 */
#include "platform/com/ProxyBase.h"

#include "platform/com/RemoteObject.h"

namespace com {

IUnknown& ProxyBase::Object() const {
    return object_;
}

HRESULT ProxyBase::CallOwner(const std::function<HRESULT()>& work) {
    return object_.Call(work);
}

}  // namespace com
