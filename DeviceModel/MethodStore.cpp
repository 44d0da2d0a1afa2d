/*
 * Owns the methods by id, and logs a duplicate or unknown id instead of throwing.
 */
#include "DeviceModel/MethodStore.h"

#include "DeviceModel/ICommonServices.h"
#include "platform/system/FormatText.h"

void CMethodStore::AddMethod(LONG id, std::unique_ptr<IMethod> method) {
    // operator[] makes an empty place for a new id, so a filled one means a duplicate.
    std::unique_ptr<IMethod>& place = methods_[id];
    if (place) {
        commonServices_.GetLogger()->Log(
            0, L"Access violation!",
            FormatText(L"There is already a method with id %d ! The old one was overwritten.", id));
    }
    // This destroys an earlier method, so pointers to it from GetMethod() must no longer be used.
    place = std::move(method);
    commonServices_.GetNameLookup()->AddName(id, place->GetName());
}

IMethod* CMethodStore::GetMethod(LONG id) {
    const auto found = methods_.find(id);
    if (found != methods_.end()) return found->second.get();
    commonServices_.GetLogger()->Log(0, L"Access violation!",
                                     FormatText(L"Method with id %d does not exist", id));
    return nullptr;
}
