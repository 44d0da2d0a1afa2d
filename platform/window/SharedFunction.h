#pragma once

#include <functional>
#include <mutex>
#include <utility>

// A function that programs and tests may replace while any thread calls it. For the files of this folder.
template <class Signature>
class SharedFunction {
public:
    using Function = std::function<Signature>;

    // Gives the one before back.
    Function Exchange(Function function) {
        std::lock_guard guard(lock_);
        return std::exchange(function_, std::move(function));
    }
    // A copy, to be called without the lock.
    Function Get() const {
        std::lock_guard guard(lock_);
        return function_;
    }

private:
    mutable std::mutex lock_;  // guards the function; nothing is locked inside it
    Function function_;
};
