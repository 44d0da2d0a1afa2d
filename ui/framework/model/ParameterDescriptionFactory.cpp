#include "ui/framework/model/ParameterDescriptionFactory.h"

#include "platform/com/ComError.h"
#include "ui/framework/model/FFValueArrayParameterDescriptor.h"
#include "ui/framework/model/TypedParameterDescriptors.h"

namespace {

// As IParameterAccess::GetParameterDescription tells it. For the others there is no description.
namespace ParameterDescriptionKind {
enum : LONG { Numeric, String, Enumeration, BitEnumeration, DateOrTime = 6, FFValueArray = 7 };
}

std::unique_ptr<CParameterDescriptor> CreateDescriptor(LONG kind, IParameterAccess* access, LONG dataSet,
                                                       LONG parameterId) {
    switch (kind) {
        case ParameterDescriptionKind::Numeric:
            return std::make_unique<CNumericParameterDescriptor>(access, parameterId);
        case ParameterDescriptionKind::String:
            return std::make_unique<CStringParameterDescriptor>(access, parameterId);
        case ParameterDescriptionKind::Enumeration:
            return std::make_unique<CEnumParameterDescriptor>(access, parameterId);
        case ParameterDescriptionKind::BitEnumeration:
            return std::make_unique<CBitEnumParameterDescriptor>(access, parameterId);
        case ParameterDescriptionKind::DateOrTime:
            return std::make_unique<CDateOrTimeParameterDescriptor>(access, parameterId);
        case ParameterDescriptionKind::FFValueArray:
            return std::make_unique<CFFValueArrayParameterDescriptor>(access, parameterId, dataSet);
        default: return nullptr;
    }
}

}  // namespace

IParameterDescription* CParameterDescriptionFactory::GetDescription(LONG dataSet, LONG parameterId) {
    if (const auto found = descriptions_.find(parameterId); found != descriptions_.end()) {
        found->second->Refresh(dataSet);
        return found->second.get();
    }
    LONG kind = 0;
    _bstr_t controlData;
    _com_util_CheckError(
        access_->GetParameterDescription(dataSet, parameterId, &kind, controlData.GetAddress()));
    std::unique_ptr<CParameterDescriptor> descriptor = CreateDescriptor(kind, access_, dataSet, parameterId);
    if (!descriptor) return nullptr;
    descriptor->ReadControlData(controlData.str());
    const bool isCustomDate = kind == ParameterDescriptionKind::DateOrTime &&
                              !CDateOrTimeParameterDescriptor::IsDateOrTime(descriptor->GetValueType());
    if (isCustomDate) return nullptr;
    return (descriptions_[parameterId] = std::move(descriptor)).get();
}
