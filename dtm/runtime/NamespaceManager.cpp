#include "dtm/runtime/NamespaceManager.h"

#include "platform/system/NeverDestroyed.h"

void CNamespaceManager::AddNamespace(const std::wstring& prefix, const std::wstring& uri) {
    declarations_ = _variant_t(_bstr_t(declarations_) + L"xmlns:" + prefix + L"='" + uri + L"' ");
}

void CNamespaceManager::SetSelectionNamespaces(IXMLDOMDocument2* document) const {
    static NeverDestroyed<_bstr_t> property(L"SelectionNamespaces");
    if (document && declarations_.vt == VT_BSTR) document->setProperty(*property, declarations_);
}

namespace {

CNamespaceManager MakeFdtCommonNamespaceManager() {
    CNamespaceManager manager;
    manager.AddNamespace(L"fdt", L"x-schema:FDTDataTypesSchema.xml");
    manager.AddNamespace(L"dtmInfo", L"x-schema:DTMInformationSchema.xml");
    manager.AddNamespace(L"appId", L"x-schema:FDTApplicationIdSchema.xml");
    manager.AddNamespace(L"func", L"x-schema:DTMFunctionsSchema.xml");
    manager.AddNamespace(L"ops", L"x-schema:FDTOperationPhaseSchema.xml");
    return manager;
}

}  // namespace

const CNamespaceManager& GetFdtCommonNamespaceManager() {
    static NeverDestroyed<CNamespaceManager> manager(MakeFdtCommonNamespaceManager());
    return *manager;
}

const CNamespaceManager& GetNullNamespaceManager() {
    static NeverDestroyed<CNamespaceManager> manager;
    return *manager;
}
