#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <queue>
#include <utility>
#include <vector>

#include "platform/window/SystemValues.h"

// Every handle of a table is at least this; the numbers below are free for what the system has of its own.
inline constexpr std::uintptr_t lowestTableHandle = 0x10000;

// Objects under numbered handles. A handle names a slot and the generation of its object, so that a dead one
// finds nothing, and its value comes back only after some millions of others. Not locked: its owner is.
template <class Handle, class Object>
class HandleTable {
public:
    HandleTable() = default;
    // Its handles show in the process's counts.
    explicit HandleTable(GuiHandleKind kind) : kind_(kind) {}

    // Null when the table is full.
    Handle Add(std::shared_ptr<Object> object) {
        std::size_t index = slots_.size();
        if (free_.size() > reserve || index == capacity) {
            if (free_.empty()) return nullptr;
            index = free_.front();
            free_.pop();
        } else {
            slots_.emplace_back();
        }
        Slot& slot = slots_[index];
        slot.object = std::move(object);
        if (kind_) CountGuiHandle(*kind_, 1);
        return reinterpret_cast<Handle>(static_cast<std::uintptr_t>(slot.generation) << 16 | (index + 1));
    }

    const std::shared_ptr<Object>& Find(Handle handle) const {
        static const std::shared_ptr<Object> none;
        const auto value = reinterpret_cast<std::uintptr_t>(handle);
        const std::size_t index = (value & 0xFFFF) - 1;
        return index < slots_.size() && slots_[index].generation == value >> 16 ? slots_[index].object : none;
    }

    // Gives the object back, so that the caller can let it go without the lock.
    std::shared_ptr<Object> Remove(Handle handle) {
        if (!Find(handle)) return nullptr;
        const std::size_t index = (reinterpret_cast<std::uintptr_t>(handle) & 0xFFFF) - 1;
        Slot& slot = slots_[index];
        if (++slot.generation == 0) slot.generation = 1;
        free_.push(index);
        if (kind_) CountGuiHandle(*kind_, -1);
        return std::exchange(slot.object, nullptr);
    }

    template <class Visitor>
    void ForEach(Visitor visit) const {
        for (const Slot& slot : slots_) {
            if (slot.object) visit(*slot.object);
        }
    }

private:
    struct Slot {
        std::shared_ptr<Object> object;
        std::uint16_t generation = 1;
    };
    static constexpr std::size_t capacity = 0xFFFF;
    static constexpr std::size_t reserve = 256;  // slots that rest before one is used again

    std::vector<Slot> slots_;
    std::queue<std::size_t> free_;
    std::optional<GuiHandleKind> kind_;
};
