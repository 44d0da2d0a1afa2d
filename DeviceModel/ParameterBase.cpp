#include "DeviceModel/ParameterBase.h"

#include <chrono>

#include "DeviceModel/IVirtualMemory.h"

CParameterBase::CParameterBase(LONG kind, const CSharedText& name, IVirtualMemory& memory, LONG id)
    : memory_(memory), name_(name), kind_(kind), id_(id), timeStamp_(GetParameterTime()) {}

std::wstring CParameterBase::GetLabel() {
    return CopyText(label_);
}

std::wstring CParameterBase::GetHelp() {
    return CopyText(help_);
}

void CParameterBase::SetLabel(const std::wstring& key) {
    SetText(label_, key);
}

void CParameterBase::SetHelp(const std::wstring& key) {
    SetText(help_, key);
}

void CParameterBase::SetText(CSharedText& text, const CSharedText& key) {
    {
        const CParametersLock lock(memory_);
        text = key;
    }
    NotifyAttributeChanged();
}

std::wstring CParameterBase::CopyText(const CSharedText& text) const {
    const CParametersLock lock(memory_);
    return text;
}

void CParameterBase::NotifyAttributeChanged() {
    if (notificationsEnabled_) memory_.Notify(UI_NOTIFY_DESCRIPTION_CHANGED, id_);
}

LONGLONG GetParameterTime() {
    const auto time = std::chrono::steady_clock::now().time_since_epoch();
    return std::chrono::duration_cast<std::chrono::seconds>(time).count();
}
