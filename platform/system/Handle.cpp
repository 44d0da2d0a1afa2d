#include "platform/system/Handle.h"

#include <array>
#include <atomic>
#include <mutex>
#include <unordered_map>

#include "platform/system/NeverDestroyed.h"

namespace {

// One of several parts of the handle table, so that threads seldom meet at its lock. The lock guards the map
// only; no other lock is taken inside it.
struct Shard {
    std::mutex lock;
    std::unordered_map<std::uintptr_t, std::shared_ptr<HandleObject>> objects;
};

Shard& ShardOf(std::uintptr_t number) {
    static NeverDestroyed<std::array<Shard, 64>> shards;
    return (*shards)[number / 4 % shards->size()];
}

std::uintptr_t NumberOf(HANDLE handle) {
    return reinterpret_cast<std::uintptr_t>(handle);
}

}  // namespace

HANDLE NewHandle(std::shared_ptr<HandleObject> object) {
    static std::atomic<std::uintptr_t> last{0x100};
    const std::uintptr_t number = last += 4;
    Shard& shard = ShardOf(number);
    std::lock_guard guard(shard.lock);
    shard.objects.emplace(number, std::move(object));
    return reinterpret_cast<HANDLE>(number);
}

std::shared_ptr<HandleObject> ObjectOf(HANDLE handle) {
    Shard& shard = ShardOf(NumberOf(handle));
    std::lock_guard guard(shard.lock);
    const auto found = shard.objects.find(NumberOf(handle));
    return found == shard.objects.end() ? nullptr : found->second;
}

BOOL CloseHandle(HANDLE handle) {
    std::shared_ptr<HandleObject> object;  // ends after the lock has been left
    Shard& shard = ShardOf(NumberOf(handle));
    std::lock_guard guard(shard.lock);
    const auto found = shard.objects.find(NumberOf(handle));
    if (found == shard.objects.end()) {
        SetLastError(ERROR_INVALID_HANDLE);
        return FALSE;
    }
    object = std::move(found->second);
    shard.objects.erase(found);
    return TRUE;
}
