#include "dtm/runtime/NamespaceManager.h"

void CNamespaceManager::SetSelectionNamespaces(IXMLDOMDocument2* document) const {
    if (document && declarations_) document->setProperty(L"SelectionNamespaces", _variant_t(declarations_));
}

const CNamespaceManager& GetFdtCommonNamespaceManager() {
    static constexpr CNamespaceManager manager(
        L"xmlns:fdt='x-schema:FDTDataTypesSchema.xml' "
        L"xmlns:dtmInfo='x-schema:DTMInformationSchema.xml' "
        L"xmlns:appId='x-schema:FDTApplicationIdSchema.xml' "
        L"xmlns:func='x-schema:DTMFunctionsSchema.xml' "
        L"xmlns:ops='x-schema:FDTOperationPhaseSchema.xml'");
    return manager;
}

const CNamespaceManager& GetNullNamespaceManager() {
    static constexpr CNamespaceManager manager(nullptr);
    return manager;
}
