/*
 * Hands out memory by moving a pointer through a block, first one inside the object and then
 * larger ones from the heap. Take adds a block when the rest is too small, and all memory lives
 * until the Arena is destroyed. Pointers stay valid meanwhile, because blocks are never moved.
 */
#pragma once

#include <algorithm>
#include <cstddef>
#include <cstring>
#include <memory>
#include <new>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

namespace xml {

// Memory that is handed out in order and given back all at once. Objects in it are never destroyed.
class Arena {
public:
    Arena() = default;
    // A copy's pointers would lead into the near_ of the original.
    Arena(const Arena&) = delete;
    Arena& operator=(const Arena&) = delete;

    template <class T, class... Arguments>
    T* New(Arguments&&... arguments) {
        static_assert(std::is_trivially_destructible_v<T> && alignof(T) <= alignment);
        return new (Take(Rounded(sizeof(T)))) T{std::forward<Arguments>(arguments)...};
    }

    std::string_view Copy(std::string_view text) {
        if (text.empty()) return {};
        char* copy = Take(Rounded(text.size()));
        std::memcpy(copy, text.data(), text.size());
        return {copy, text.size()};
    }

    // What a request for `size` bytes really takes.
    static constexpr std::size_t Rounded(std::size_t size) {
        // Rounds up to a multiple of 8: 13 becomes 16, and 16 stays.
        return (size + alignment - 1) & ~(alignment - 1);
    }

    void Reserve(std::size_t size) {
        if (size > static_cast<std::size_t>(end_ - next_)) AddBlock(size);
    }

    bool IsUnused() const { return next_ == near_; }
    std::size_t Size() const { return size_; }

private:
    static constexpr std::size_t alignment = 8;
    static constexpr std::size_t firstBlock = 4096;  // enough for most documents, and no memory of its own
    static constexpr std::size_t largestBlock = 1 << 20;

    char* Take(std::size_t size) {
        if (size > static_cast<std::size_t>(end_ - next_)) [[unlikely]]
            AddBlock(size);
        return std::exchange(next_, next_ + size);
    }

    [[gnu::noinline]] void AddBlock(std::size_t size) {
        // A new block is as large as everything so far, up to 1 MiB, or larger if the request
        // needs it: 4096, 4096, 8192, 16384. What was left of the previous block stays unused.
        const std::size_t block = std::max(size, std::min(size_, largestBlock));
        blocks_.push_back(std::make_unique_for_overwrite<char[]>(block));
        next_ = blocks_.back().get();
        end_ = next_ + block;
        size_ += block;
    }

    alignas(alignment) char near_[firstBlock];
    char* next_ = near_;
    char* end_ = near_ + firstBlock;
    std::size_t size_ = firstBlock;
    std::vector<std::unique_ptr<char[]>> blocks_;
};

}  // namespace xml
