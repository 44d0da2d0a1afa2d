#include "platform/window/WindowRecord.h"

#include "platform/system/Wait.h"

namespace {

struct WindowTable {
    std::mutex lock;
    HandleTable<HWND, WindowRecord> records;
    std::vector<HWND> topLevel;
};

WindowTable& Table() {
    static auto* table = new WindowTable;  // threads may end after the statics of the process
    return *table;
}

}  // namespace

LockedWindows::LockedWindows() : lock_(Table().lock) {}

WindowRecord* LockedWindows::Find(HWND window) const {
    WindowRecord* record = Table().records.Find(window).get();
    if (!record) SetLastError(ERROR_INVALID_WINDOW_HANDLE);
    return record;
}

HWND LockedWindows::Add(std::shared_ptr<WindowRecord> record) {
    WindowRecord& added = *record;
    added.handle = Table().records.Add(std::move(record));
    if (!added.handle) return nullptr;
    WindowRecord* parent = added.parent ? Find(added.parent) : nullptr;
    (parent ? parent->children : TopLevel()).push_back(added.handle);
    return added.handle;
}

std::shared_ptr<WindowRecord> LockedWindows::Remove(HWND window) {
    auto record = Table().records.Remove(window);
    if (!record) return nullptr;
    WindowRecord* parent = record->parent ? Find(record->parent) : nullptr;
    std::erase(parent ? parent->children : TopLevel(), window);
    return record;
}

std::vector<HWND>& LockedWindows::TopLevel() const {
    return Table().topLevel;
}
