/*
 * Trades an interface pointer for a cookie and the cookie for a pointer that the calling thread
 * may use. Every call goes through the one CGIT of GetGIT and the system table it holds.
 */
#include "dtm/runtime/GIT.h"

#include "dtm/runtime/BaseException.h"
#include "platform/system/NeverDestroyed.h"

CGIT& GetGIT() {
    static NeverDestroyed<CGIT> table;
    return *table;
}

CGIT::TablePtr CGIT::GetTable() {
    std::lock_guard lock(lock_);
    if (!table_) table_.CreateInstance(CLSID_StdGlobalInterfaceTable);
    // The caller gets its own reference, so the table is used after the lock is released.
    return table_;
}

DWORD CGIT::RegisterInterface(IUnknown* object, REFIID iid) {
    DWORD cookie = 0;
    if (FAILED(GetTable()->RegisterInterfaceInGlobal(object, iid, &cookie))) {
        throw CBaseException(FormatSourceLocation(), ErrorCode::InterfaceNotRegistered);
    }
    return cookie;
}

void* CGIT::Fetch(DWORD cookie, REFIID iid) {
    if (cookie == 0) return nullptr;
    void* object = nullptr;
    // The reference obtained here passes to GetInterface, which adopts it without adding another.
    return SUCCEEDED(GetTable()->GetInterfaceFromGlobal(cookie, iid, &object)) ? object : nullptr;
}

void CGIT::RevokeInterface(DWORD cookie) {
    if (cookie == 0) return;
    if (const TablePtr table = GetTable()) table->RevokeInterfaceFromGlobal(cookie);
}
