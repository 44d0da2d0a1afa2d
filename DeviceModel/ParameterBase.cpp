#include "DeviceModel/ParameterBase.h"

#include <ctime>

#include "DeviceModel/IVirtualMemory.h"

CParameterBase::CParameterBase(LONG kind, const std::wstring& name, IVirtualMemory& memory, LONG id)
    : memory_(memory), name_(name), kind_(kind), id_(id), timeStamp_(GetParameterTime()) {}

void CParameterBase::SetLabel(const std::wstring& key) {
    label_ = key;
    NotifyAttributeChanged();
}

void CParameterBase::SetHelp(const std::wstring& key) {
    help_ = key;
    NotifyAttributeChanged();
}

void CParameterBase::NotifyAttributeChanged() {
    if (notificationsEnabled_) memory_.Notify(UI_NOTIFY_DESCRIPTION_CHANGED, id_);
}

LONGLONG GetParameterTime() {
    return std::time(nullptr);
}
