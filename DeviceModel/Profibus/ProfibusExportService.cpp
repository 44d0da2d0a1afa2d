#include "DeviceModel/Profibus/ProfibusExportService.h"

#include "DeviceModel/BitEnumParameter.h"
#include "DeviceModel/ICommonServices.h"
#include "DeviceModel/IDeviceDescription.h"
#include "DeviceModel/IParameters.h"
#include "DeviceModel/NumericParameter.h"
#include "DeviceModel/Profibus/GsdExtractor.h"
#include "DeviceModel/UILayoutDescriptionWriter.h"
#include "dtm/object/DTMBase.h"
#include "dtm/runtime/CatchLadder.h"
#include "dtm/runtime/LanguageSupport.h"
#include "dtm/runtime/XMLLoader.h"
#include "dtm/runtime/XMLUtilities.h"
#include "interfaces/ActuatorParameters.h"

namespace {

using namespace ActuatorParameter;

constexpr wchar_t layoutTemplate[] =
    L"<UILayoutDescription><NavigationArea/><ApplicationArea enableIconTooltip='1'></ApplicationArea>"
    L"</UILayoutDescription>";

IXMLDOMDocument2Ptr Load(const std::wstring& text) {
    return GetXMLLoader().LoadFromString(text, true, GetNullNamespaceManager());
}

const wchar_t* GetControlName(CPrimitiveParameter& parameter) {
    switch (parameter.GetValueType()) {
        case ValueType::PackedAscii: return L"FdtPackedAsciiControl";
        case ValueType::Ascii:
        case ValueType::BitString:
        case ValueType::Time: return L"FdtTextControl";
        case ValueType::Date: return L"FdtDatePickerControl";
    }
    if (dynamic_cast<CNumericParameter*>(&parameter)) return L"FdtNumericControl";
    if (auto* bits = dynamic_cast<CBitEnumParameter*>(&parameter)) {
        switch (bits->GetDisplayStyle()) {
            case CBitEnumParameter::LED: return L"FdtLEDControl";
            case 0:
            case 2: return L"FdtBitEnumeratedControl";
        }
        return nullptr;
    }
    return dynamic_cast<CEnumeratedParameter*>(&parameter) ? L"FdtComboBoxControl" : nullptr;
}

void AddBits(IXMLDOMElement* control, CBitEnumParameter& parameter) {
    ULONG mask = 0;
    for (ULONG i = 0; parameter.TryGetPossibleValueAt(i, mask); ++i) {
        const std::wstring help = parameter.GetValueHelp(mask);
        AppendBitEnumeratorList(control, TranslateText(parameter.GetValueDescription(mask)),
                                std::to_wstring(mask), help.empty() ? help : TranslateText(help), L"ok");
    }
}

}  // namespace

CProfibusExportService::CProfibusExportService(ICommonServices& commonServices, IParameters& parameters,
                                               IAuditService* auditService, CDTMBase& dtm,
                                               ICommandBasedCommunication& communication,
                                               IDeviceDescription& deviceDescription)
    : CExportServiceBase(commonServices, parameters, auditService),
      dtm_(dtm),
      deviceDescription_(deviceDescription),
      userParameters_(nullptr, &commonServices, L"ProfibusUserParameters", false),
      channels_(dtm, modules_, parameters, communication) {
    parameters_.AddVirtualMemory(&userParameters_, DATASET_USER_PARAMETERS);
    modules_.SetChannelManager(&channels_);
}

void CProfibusExportService::InitializeChannelsAndUserParameters(const CGsdExtractor& gsd) {
    gsd.CopySlots(modules_.GetSlots());
    gsd.CopyModules(modules_.GetModules());
    INameLookup& names = *commonServices_.GetNameLookup();
    for (const auto& [number, module] : modules_.GetModules())
        names.AddName(0xEE0000 + number, module.GetName());
    for (const auto& [number, slot] : modules_.GetSlots()) names.AddName(0xFF0000 + number, slot.GetName());

    deviceDescription_.CreateChannelInitializer(this, &names)->Initialize();
    channels_.SetVendorName(gsd.GetValue(L"Vendor_Name"));
    deviceDescription_.CreateUserParameterInitializer(this, &commonServices_, &userParameters_)->Initialize();
    userParameters_.CreateWorkingCopy();
    bmcp_ = std::make_unique<CProfibusBMCPManager>(gsd, userParameters_, modules_, dtm_);
}

void CProfibusExportService::SetLumcorBlock(bool exists) {
    for (const LONG id : {lumcorFlag, prmcmdFlag}) {
        dynamic_cast<CBitEnumParameter&>(*userParameters_.GetPrimitiveParameter(id)).SetValue(exists);
    }
    userParameters_.CommitWorkingCopy();
    userParameters_.RunAllUpdaters();
}

void CProfibusExportService::AssignParameter(LONG module, LONG parameterId) {
    if (CProfibusModule* found = modules_.GetModule(module)) found->AddParameter(parameterId);
}

CProfibusBMCPManager& CProfibusExportService::GetBMCPManager() {
    if (!bmcp_) throw CBaseException(FormatSourceLocation(), ErrorCode::NotInitialized);
    return *bmcp_;
}

void CProfibusExportService::Flush() {
    dtm_.ClearChannels();
}

// --- The item of the data set ---

std::wstring CProfibusExportService::WriteToXML() {
    const IXMLDOMDocument2Ptr document = Load(L"<?xml version='1.0'?><UserParameter/>");
    std::wstring bytes;
    {
        const CParametersLock lock(userParameters_);
        bytes = userParameters_.GetBuffer(false)->ToHexString();
    }
    document->selectSingleNode(L"//UserParameter")->Puttext(bytes);
    return document->Getxml().str();
}

void CProfibusExportService::LoadFromXML(const std::wstring& text) {
    const IXMLDOMNodePtr element = Load(text)->selectSingleNode(L"//UserParameter");
    if (!element) throw _com_error(E_POINTER);
    const std::wstring bytes = element->Gettext().str();
    {
        const CParametersLock lock(userParameters_);
        userParameters_.GetBuffer(true)->AssignFromHexString(bytes);
        userParameters_.CommitWorkingCopy();
    }
    userParameters_.RunAllUpdaters();
}

// --- The page of the user parameters ---

std::wstring CProfibusExportService::BuildUserParameterLayout() {
    std::wstring text = layoutTemplate;
    LogFailures(dtm_.GetTag(), [&] {
        const IXMLDOMDocument2Ptr document = Load(layoutTemplate);
        CXMLUtilities::SetAttributeValue(document, L"//NavigationArea", L"hide", L"1");
        const IXMLDOMNodePtr view =
            document->selectSingleNode(L"//ApplicationArea")
                ->appendChild(CXMLUtilities::CreateElement(
                    document, L"GenericView", L"",
                    {{L"viewId", L"2000"}, {L"layoutManager", L"SingleColumnLayout"}}));
        for (const LONG id : modules_.GetUserParameters()) {
            auto* parameter = dynamic_cast<CPrimitiveParameter*>(userParameters_.FindParameter(id));
            if (!parameter || parameter->GetHandling() == CPrimitiveParameter::Read ||
                parameter->GetHandling() == CPrimitiveParameter::None) {
                continue;
            }
            const wchar_t* name = GetControlName(*parameter);
            if (!name) continue;
            const IXMLDOMElementPtr control = view->appendChild(
                CXMLUtilities::CreateElement(document, name, L"", {{L"tag", std::to_wstring(id)}}));
            if (auto* numeric = dynamic_cast<CNumericParameter*>(parameter)) {
                const std::wstring& format = numeric->GetOptions().GetEditFormat();
                if (!format.empty()) control->setAttribute(L"editFormat", _bstr_t(format));
            }
            if (auto* bits = dynamic_cast<CBitEnumParameter*>(parameter)) AddBits(control, *bits);
        }
        text = document->Getxml().str();
    });
    return text;
}
