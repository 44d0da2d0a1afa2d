#include "DeviceModel/PrimitiveParameter.h"

#include <algorithm>

#include "DeviceModel/EnumParameter.h"
#include "DeviceModel/IOperations.h"
#include "DeviceModel/IVirtualMemory.h"
#include "dtm/runtime/CatchLadder.h"
#include "dtm/runtime/LanguageSupport.h"
#include "dtm/runtime/Logger.h"

CPrimitiveParameter::CPrimitiveParameter(LONG valueType, std::unique_ptr<CValueWrapper> wrapper,
                                         const std::wstring& name, IVirtualMemory& memory, LONG id)
    : CParameterBase(Primitive, name, memory, id), valueType_(valueType), wrapper_(std::move(wrapper)) {}

// --- Changes of the value ---

void CPrimitiveParameter::SetRawData(const BYTE* bytes) {
    const bool wasValid = valueValid_.exchange(true);
    bool changed = false;
    {
        const CParametersLock lock(memory_);
        changed = !wrapper_->IsEqualToBytes(bytes);
        if (changed) wrapper_->SetRawData(bytes);
    }
    if (changed) {
        if (OnValueRefreshed()) memory_.Notify(UI_NOTIFY_VALUE_CHANGED, GetID());
    } else if (!wasValid) {
        OnValueRefreshed();
    }
    valueStatus_ = RawDataSet;
}

// The lists are walked by index, since whoever is called may append to them.

bool CPrimitiveParameter::OnValueChanged() {
    bool changed = false;
    if (HasUpdaters()) {
        RunUpdaters();
        changed = true;
    }
    // The value stands now, whatever fails below.
    LogFailures({}, [&] {
        for (std::size_t i = 0; i < dependents_.size(); ++i) {
            CPrimitiveParameter* dependent = dependents_[i];
            if (!dependent || !dependent->IsTransmittable()) continue;
            dependent->SetValueValid(false);
            changed = true;
        }
        OnDependentsInvalidated();
        std::wstring message;
        if (checker_ && !ValidateValue(message)) OnValueRefused(message);
        for (std::size_t i = 0; i < observers_.size(); ++i) {
            observers_[i]->ParameterChanged(GetID(), memory_.GetDataSetNumber());
        }
    });
    return changed;
}

bool CPrimitiveParameter::OnValueRefreshed() {
    bool changed = false;
    if (HasUpdaters()) {
        RunRefreshUpdaters();
        changed = true;
    }
    std::wstring message;
    if (checker_ && !ValidateValue(message)) GetLogger().WriteText(message);
    for (std::size_t i = 0; i < observers_.size(); ++i) {
        observers_[i]->ParameterRefreshed(GetID(), memory_.GetDataSetNumber());
    }
    return changed;
}

bool CPrimitiveParameter::ValidateValue(std::wstring& message) {
    if (!checker_ || !checkingEnabled_ || checker_->Check(*this, message)) return true;
    return !correctionAllowed_ || checker_->Correct(*this);
}

void CPrimitiveParameter::SetValueChecker(std::unique_ptr<IValueChecker> checker) {
    checker_ = std::move(checker);
}

void CPrimitiveParameter::AddObserver(IParameterObserver* observer) {
    observers_.push_back(observer);
}

void CPrimitiveParameter::RemoveObserver(IParameterObserver* observer) {
    std::erase(observers_, observer);
}

// --- Updaters ---

void CPrimitiveParameter::AddUpdater(std::unique_ptr<CUpdaterBase> updater) {
    updaters_.push_back(std::move(updater));
}

bool CPrimitiveParameter::RunUpdaterList(void (CUpdaterBase::*update)()) {
    if (!updatersEnabled_) return false;
    for (std::size_t i = 0; i < updaters_.size(); ++i) ((*updaters_[i]).*update)();
    return true;
}

bool CPrimitiveParameter::RunUpdaters() {
    return RunUpdaterList(&CUpdaterBase::UpdateOnChange);
}

bool CPrimitiveParameter::RunRefreshUpdaters() {
    return RunUpdaterList(&CUpdaterBase::UpdateOnRefresh);
}

bool CPrimitiveParameter::RunUpdatersWithContext(IMenuBuilder* context) {
    if (!updatersEnabled_) return false;
    for (std::size_t i = 0; i < updaters_.size(); ++i) {
        updaters_[i]->SetContext(context);
        updaters_[i]->UpdateOnChange();
    }
    return true;
}

// --- Attributes ---

void CPrimitiveParameter::SetVisible(bool visible) {
    visible_ = visible;
    NotifyAttributeChanged();
}

void CPrimitiveParameter::SetHandling(LONG handling) {
    handling_ = handling;
    NotifyAttributeChanged();
}

void CPrimitiveParameter::SetUnit(const std::wstring& key) {
    SetText(unit_, key);
}

std::wstring CPrimitiveParameter::GetUnit() {
    return CopyText(unit_);
}

void CPrimitiveParameter::SetOptionAndNotify(bool refreshing) {
    refreshing_ = refreshing;
    NotifyAttributeChanged();
}

std::wstring CPrimitiveParameter::GetDisplayUnit() {
    const std::wstring unitKey = GetUnit();
    if (!unitKey.empty()) return TranslateText(unitKey);
    if (!associated_) return {};
    if (auto* unit = dynamic_cast<CEnumParameter*>(associated_)) {
        return TranslateText(unit->GetCurrentValueDescription());
    }
    return associated_->GetEngineeringValue();
}

// --- Methods around editing ---

void CPrimitiveParameter::SetPreEditAction(LONG method, IOperations* executor) {
    preEdit_ = method;
    executor_ = executor;
    NotifyAttributeChanged();
}

void CPrimitiveParameter::SetPostEditAction(LONG method, IOperations* executor) {
    postEdit_ = method;
    executor_ = executor;
    NotifyAttributeChanged();
}

bool CPrimitiveParameter::ExecutePreEditAction() {
    return ExecuteEditAction(preEdit_);
}

bool CPrimitiveParameter::ExecutePostEditAction() {
    return ExecuteEditAction(postEdit_);
}

bool CPrimitiveParameter::ExecuteEditAction(LONG method, const std::source_location& place) {
    if (!executor_ || method == 0) return true;
    const auto run = [&] {
        const std::vector<std::wstring>& interfaces = memory_.GetNotificationTargets();
        return executor_->StartMethod(method, interfaces.empty() ? std::wstring() : interfaces.front());
    };
    bool succeeded = false;
    LogFailures({}, [&] { succeeded = ConvertFailures(run, place); });
    return succeeded;
}
