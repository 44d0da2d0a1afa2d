#include "ui/framework/model/EditModelBase.h"

#include <stdexcept>

#include "dtm/runtime/Conversions.h"
#include "dtm/runtime/NamespaceManager.h"
#include "platform/system/Text.h"
#include "ui/framework/GlobalUtilities.h"
#include "ui/framework/IIdentificationArea.h"
#include "ui/framework/ITextResource.h"
#include "ui/framework/views/ViewDialog.h"

void CEditModelBase::Initialize(IUIController* controller, ITextResource* texts, IDtm* dtm,
                                const std::wstring& invokeId, const std::wstring& progId) {
    controller_ = controller;
    texts_ = texts;
    dtmServices_ = IDTMBaseServicesPtr(dtm);
    invokeId_ = invokeId;
    progId_ = progId;
}

bool CEditModelBase::IsEditAllowed() {
    return controller_->GetUserLevel() != L"observer" && controller_->IsEditingEnabled();
}

std::wstring CEditModelBase::GetItem(const std::wstring& name) const {
    _variant_t value;
    _com_util_CheckError(dtmServices_->GetItem(_bstr_t(name).GetBSTR(), value.GetAddress()));
    return _bstr_t(value).str();
}

LONG CEditModelBase::GetFunctionId(const std::wstring& functionCall) {
    const IXMLDOMDocument2Ptr call = CGlobalUtilities::LoadXml(functionCall);
    if (!call) return 0;
    GetFdtCommonNamespaceManager().SetSelectionNamespaces(call);
    try {
        return CConversions::to_long(CGlobalUtilities::GetNodeValue(call, L"//@func:functionId"));
    } catch (const std::exception&) {
        return 0;
    }
}

bool CEditModelBase::StoreValue(CValueEvent& event, LONG dataSet) {
    const std::optional<std::wstring> value = event.GetValidValue();
    if (!value) return false;
    _bstr_t error;
    _com_util_CheckError(GetParameterAccess()->SetEngineeringValue(
        dataSet, CConversions::to_long(event.tag), _bstr_t(*value).GetBSTR(), error.GetAddress()));
    if (!error) return true;
    event.SetError(error.str());
    return false;
}

void CEditModelBase::AddView(LONG viewId, WindowPtr<CViewDialog> view) {
    view->SetController(controller_);
    view->SetViewId(viewId);
    if (!view->CreateView(controller_->GetHostWindow())) {
        throw std::runtime_error(ToUtf8(Translate(L"UI_PAGE_CANNOT_BE_SHOWN")));
    }
    controller_->RegisterView(viewId, std::move(view));
}

void CEditModelBase::ShowIdentification(const std::wstring& pictureItem) {
    IIdentificationArea* const area = controller_->GetIdentificationArea();
    if (!area) return;
    area->SetLogoFromFile(GetItem(L"CompanyLogoPath"));
    area->SetLine2(GetItem(L"DeviceCategory"));
    area->SetLine3(GetItem(L"Manufacturer"));
    ShowDeviceImage(pictureItem);
}

void CEditModelBase::ShowDeviceImage(const std::wstring& pictureItem) {
    if (IIdentificationArea* const area = controller_->GetIdentificationArea()) {
        area->SetDeviceImageFromFile(GetItem(pictureItem));
    }
}
