#include "dtm/communication/DTMProxy.h"

#include "dtm/communication/BusInformation.h"
#include "dtm/documents/DTMParameterDocumentImpl.h"
#include "dtm/object/IContainerServices.h"
#include "dtm/runtime/CatchLadder.h"
#include "interfaces/FdtDtm.h"

namespace {

constexpr wchar_t parameterPath[] = L"FDT";

IDtmParameterPtr GetParameterAccess(const IUnknownPtr& dtm,
                                    const std::source_location& place = std::source_location::current()) {
    if (IDtmParameterPtr parameters = dtm) return parameters;
    throw CBaseException(FormatSourceLocation(place), ErrorCode::InterfaceNotSupported, L"IDtmParameter");
}

}  // namespace

CDTMProxy::~CDTMProxy() {
    LogFailures({}, [&] { ReleaseDTM(); });
}

IUnknownPtr CDTMProxy::LoadDTM() {
    if (!dtm_) dtm_ = containerServices_->GetDTMForSystemTag(systemTag_);
    if (!dtm_) throw CBaseException(FormatSourceLocation(), ErrorCode::DtmNotFound);
    return dtm_;
}

void CDTMProxy::ReleaseDTM() {
    if (!dtm_) return;
    dtm_ = nullptr;
    containerServices_->ReleaseDTMForSystemTag(systemTag_);
}

void CDTMProxy::GetBusInformation(CDTMParameterDocumentImpl& document) {
    const IDtmParameterPtr child = GetParameterAccess(LoadDTM());
    _bstr_t text;
    child->GetParameters(_bstr_t(parameterPath).GetBSTR(), text.GetAddress());
    document.LoadTemplate(text.str());
}

void CDTMProxy::SetParameterDocument(CDTMParameterDocumentImpl& document) {
    const IDtmParameterPtr child = GetParameterAccess(LoadDTM());
    VARIANT_BOOL accepted = VARIANT_FALSE;
    const HRESULT result = child->SetParameters(_bstr_t(parameterPath).GetBSTR(),
                                                _bstr_t(document.GetXML()).GetBSTR(), &accepted);
    if (FAILED(result) || accepted != VARIANT_TRUE) {
        throw CBaseException(FormatSourceLocation(), ErrorCode::ParametersNotAccepted);
    }
}

void CDTMProxy::SetBusInformation(CBusInformation& busInformation) {
    ConvertFailures([&] {
        CDTMParameterDocumentImpl document;
        GetBusInformation(document);
        document.SetBusInformation(busInformation);
        SetParameterDocument(document);

        GetBusInformation(document);
        const std::unique_ptr<CBusInformation> taken = busInformation.Clone();
        document.ReadBusInformation(*taken);
        if (!taken->IsEqual(busInformation)) {
            throw CBaseException(FormatSourceLocation(), ErrorCode::ParametersNotAccepted);
        }
    });
}
