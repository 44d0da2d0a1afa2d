#include "platform/window/GlobalMemory.h"

#include <cstring>
#include <cwchar>
#include <mutex>
#include <new>
#include <vector>

#include "platform/system/NeverDestroyed.h"
#include "platform/window/HandleTable.h"

namespace {

using Block = std::vector<std::byte>;

// The lock guards the table; nothing is locked inside it.
struct BlockTable {
    std::mutex lock;
    HandleTable<HGLOBAL, Block> blocks;
};

BlockTable& Table() {
    static NeverDestroyed<BlockTable> table;
    return *table;
}

std::shared_ptr<Block> Find(HGLOBAL memory) {
    BlockTable& table = Table();
    std::lock_guard guard(table.lock);
    return table.blocks.Find(memory);
}

}  // namespace

HGLOBAL GlobalAlloc(UINT, std::size_t size) {
    try {
        auto block = std::make_shared<Block>(size);
        BlockTable& table = Table();
        std::lock_guard guard(table.lock);
        return table.blocks.Add(std::move(block));
    } catch (const std::bad_alloc&) {
        return nullptr;
    }
}

HGLOBAL GlobalFree(HGLOBAL memory) {
    BlockTable& table = Table();
    std::lock_guard guard(table.lock);
    return table.blocks.Remove(memory) ? nullptr : memory;
}

void* GlobalLock(HGLOBAL memory) {
    const auto block = Find(memory);
    return block ? block->data() : nullptr;
}

std::size_t GlobalSize(HGLOBAL memory) {
    const auto block = Find(memory);
    return block ? block->size() : 0;
}

HGLOBAL MemoryOfText(const std::wstring& text) {
    const HGLOBAL memory = GlobalAlloc(GMEM_MOVEABLE, (text.size() + 1) * sizeof(wchar_t));
    if (void* target = GlobalLock(memory)) std::memcpy(target, text.c_str(), GlobalSize(memory));
    return memory;
}

std::wstring TextInMemory(HGLOBAL memory) {
    const auto* text = static_cast<const wchar_t*>(GlobalLock(memory));
    return text ? std::wstring(text, wcsnlen(text, GlobalSize(memory) / sizeof(wchar_t))) : std::wstring();
}
