#include "DeviceModel/VirtualMemory.h"

#include <stdexcept>

#include "DeviceModel/ICommonServices.h"
#include "DeviceModel/IParameters.h"
#include "DeviceModel/IUINotificationOptimizer.h"
#include "DeviceModel/PrimitiveParameter.h"
#include "dtm/object/UIManager.h"
#include "dtm/runtime/LanguageSupport.h"
#include "dtm/runtime/StringUtilities.h"
#include "platform/system/Number.h"

namespace {

constexpr LONG localVariable = -1;  // the id of variables that a method never made known

}  // namespace

CVirtualMemory::CVirtualMemory(CBinaryBuffer* buffer, ICommonServices* commonServices,
                               const std::wstring& name, bool online)
    : commonServices_(commonServices), name_(name), online_(online), buffer_(buffer ? buffer : &ownBuffer_) {}

CVirtualMemory::~CVirtualMemory() = default;

void CVirtualMemory::LogAccess(ULONG level, const std::wstring& message, const wchar_t* key, LONG id) {
    commonServices_->GetLogger()->Log(level, message, FormatText(TranslateText(key), id));
}

// --- The parameters ---

void CVirtualMemory::AddParameter(std::unique_ptr<CParameterBase> parameter, LONG id) {
    std::unique_ptr<CParameterBase>& place = parameters_[id];
    if (place) {
        if (id == localVariable) {
            LogAccess(1, L"Parameter with unknwon address used. Is this is a local varisble in a method?",
                      L"PARAMETER_ID_DUPLICATE", id);
        } else {
            LogAccess(0, L"Access violation!", L"PARAMETER_ID_DUPLICATE", id);
        }
        replaced_.push_back(std::move(place));
    }
    place = std::move(parameter);
    ids_.push_back(id);
}

CParameterBase* CVirtualMemory::FindParameter(LONG id) {
    const auto found = parameters_.find(id);
    return found == parameters_.end() ? nullptr : found->second.get();
}

CParameterBase* CVirtualMemory::GetParameter(LONG id) {
    CParameterBase* parameter = FindParameter(id);
    if (!parameter) LogAccess(0, L"Access violation!", L"PARAMETER_ID_NOT_FOUND", id);
    return parameter;
}

CPrimitiveParameter* CVirtualMemory::GetPrimitiveParameter(LONG id) {
    CParameterBase* parameter = GetParameter(id);
    if (!parameter) throw std::runtime_error("Parameter is unknown");
    if (auto* primitive = dynamic_cast<CPrimitiveParameter*>(parameter)) return primitive;
    LogAccess(0, L"Type violation!", L"PARAMETER_ID_NOT_FOUND", id);
    throw std::runtime_error("Parameter is not of type primitive");
}

CPrimitiveParameter* CVirtualMemory::GetNumericParameter(LONG id) {
    auto* parameter = dynamic_cast<CPrimitiveParameter*>(FindParameter(id));
    if (!parameter || !parameter->GetValueWrapper()->IsNumeric()) throw std::exception();
    return parameter;
}

template <class Work>
void CVirtualMemory::ForEachPrimitive(Work work) {
    for (const auto& [id, parameter] : parameters_) {
        if (auto* primitive = dynamic_cast<CPrimitiveParameter*>(parameter.get())) work(*primitive);
    }
}

template <class Test>
std::vector<LONG> CVirtualMemory::FindPrimitives(Test test) {
    std::vector<LONG> ids;
    ForEachPrimitive([&](CPrimitiveParameter& parameter) {
        if (test(parameter)) ids.push_back(parameter.GetID());
    });
    return ids;
}

std::vector<LONG> CVirtualMemory::GetDifferingParameters(IVirtualMemory& other) {
    return FindPrimitives([&](CPrimitiveParameter& parameter) {
        return !parameter.GetValueWrapper()->IsEqual(
            *other.GetPrimitiveParameter(parameter.GetID())->GetValueWrapper());
    });
}

std::vector<LONG> CVirtualMemory::GetEditedParameters() {
    return FindPrimitives([](CPrimitiveParameter& parameter) {
        return !parameter.GetValueWrapper()->IsUnchangedInWorkingCopy();
    });
}

std::vector<LONG> CVirtualMemory::GetParametersWithUpdaters() {
    return FindPrimitives([](CPrimitiveParameter& parameter) { return parameter.HasUpdaters(); });
}

std::vector<LONG> CVirtualMemory::GetReadableParameters() {
    return FindPrimitives([](CPrimitiveParameter& parameter) {
        return parameter.GetHandling() == CPrimitiveParameter::Read ||
               parameter.GetHandling() == CPrimitiveParameter::ReadWrite;
    });
}

void CVirtualMemory::RunUpdaters(IMenuBuilder* context) {
    ForEachPrimitive([&](CPrimitiveParameter& parameter) { parameter.RunUpdatersWithContext(context); });
}

void CVirtualMemory::RunAllUpdaters() {
    ForEachPrimitive([](CPrimitiveParameter& parameter) { parameter.RunUpdaters(); });
}

// --- Changed values ---

void CVirtualMemory::OnParameterValueChanged(LONG id) {
    auto* parameter = dynamic_cast<CPrimitiveParameter*>(GetParameter(id));
    if (parameter && parameter->OnValueChanged()) Notify(UI_NOTIFY_VALUE_CHANGED, id);
}

void CVirtualMemory::SetParameterRawData(LONG id, const BYTE* bytes) {
    CPrimitiveParameter* parameter = GetPrimitiveParameter(id);
    const bool changed = !parameter->GetValueWrapper()->IsEqualToBytes(bytes);
    parameter->SetRawData(bytes);
    parameter->SetTimeStamp(GetParameterTime());
    if (changed) modified_ = true;
    Notify(UI_NOTIFY_VALUE_STORED, id);
    if (!changed) return;
    for (const CPrimitiveParameter* dependent : parameter->GetDependentParameters()) {
        if (dependent) Notify(UI_NOTIFY_VALUE_STORED, dependent->GetID());
    }
}

void CVirtualMemory::Notify(LONG code, LONG id) {
    if (!uiManager_) return;
    const std::wstring text = std::to_wstring(static_cast<ULONG>(id));
    for (const std::wstring& target : targets_) {
        if (!optimizer_ || optimizer_->IsRegistered(id, target))
            uiManager_->NotifyControl(target, code, text);
    }
}

void CVirtualMemory::NotifyText(LONG code, const std::wstring& text) {
    const auto number = ParseUnsignedLong(text);
    if (HasOnlyDigits(text) && number.error == NumberError::None) {
        Notify(code, static_cast<LONG>(number.value));
        return;
    }
    if (!uiManager_) return;
    for (const std::wstring& target : targets_) uiManager_->NotifyControl(target, code, text);
}

// --- The bytes ---

CRITICAL_SECTION* CVirtualMemory::GetCriticalSection() {
    return memories_ ? memories_->GetCriticalSection() : nullptr;
}

void CVirtualMemory::SetBuffer(CBinaryBuffer* buffer) {
    const CParametersLock lock(*this);
    buffer_ = buffer;
}

CBinaryBuffer* CVirtualMemory::GetBuffer(bool workingCopy) {
    return workingCopy && workingCopy_ ? workingCopy_.get() : buffer_;
}

void CVirtualMemory::CreateWorkingCopy() {
    const CParametersLock lock(*this);
    workingCopy_ = std::make_unique<CBinaryBuffer>(*buffer_);
}

bool CVirtualMemory::ResetWorkingCopy() {
    {
        const CParametersLock lock(*this);
        if (!workingCopy_) return false;
        CreateWorkingCopy();
    }
    RunAllUpdaters();
    return true;
}

bool CVirtualMemory::CommitWorkingCopy() {
    const CParametersLock lock(*this);
    if (!IsWorkingCopyChanged()) return false;
    modified_ = true;
    *buffer_ = *workingCopy_;
    return true;
}

bool CVirtualMemory::IsWorkingCopyChanged() {
    const CParametersLock lock(*this);
    return workingCopy_ && workingCopy_->IsNotEqual(*buffer_);
}

void CVirtualMemory::GetCurrentData(CBinaryBuffer& buffer) {
    const CParametersLock lock(*this);
    buffer = *GetBuffer(true);
}

void CVirtualMemory::SetCurrentData(const CBinaryBuffer& buffer) {
    const CParametersLock lock(*this);
    *GetBuffer(true) = buffer;
}
