#include "DeviceModel/LookupService.h"

#include "dtm/runtime/BaseException.h"
#include "platform/system/FormatText.h"

std::wstring CLookupService::GetNameForID(LONG id) {
    const auto found = namesById_.find(id);
    return found == namesById_.end() ? FormatText(L"No name for %d", id) : found->second.Get();
}

LONG CLookupService::GetIDForName(const std::wstring& name) {
    const auto found = idsByName_.find(name);
    if (found != idsByName_.end()) return found->second;
    throw CBaseException(FormatSourceLocation(), FormatText(L"no id for name %s found", name),
                         std::wstring());
}

void CLookupService::AddName(LONG id, const std::wstring& name) {
    const CSharedText shared = name;
    namesById_.emplace(id, shared);
    idsByName_.emplace(shared.Get(), id);
}
