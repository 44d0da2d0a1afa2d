#include "DeviceModel/CommandStore.h"

#include "DeviceModel/ICommonServices.h"

namespace {

// 29999 itself has always been left out.
constexpr ULONG firstCommandName = 30000;
constexpr ULONG lastMovedId = 29998;

}  // namespace

void CCommandStore::AddCommand(std::unique_ptr<CCommand> command, LONG id) {
    const auto [place, isNew] = commands_.try_emplace(id, std::move(command));
    if (!isNew) return;
    INameLookup* names = commonServices_->GetNameLookup();
    const std::wstring& name = place->second->GetName();
    if (names->HasName(name)) return;
    const auto number = static_cast<ULONG>(id);
    names->AddName(static_cast<LONG>(number <= lastMovedId ? number + firstCommandName : number), name);
}

CCommand* CCommandStore::FindCommand(LONG id) const {
    const auto found = commands_.find(id);
    return found == commands_.end() ? nullptr : found->second.get();
}
