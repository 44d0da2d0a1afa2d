#pragma once

#include <utility>

// For function-local statics that others still use while the process ends: built on first use, as any static,
// but its destructor never runs.
//
//     static NeverDestroyed<Table> table;
//     return *table;
template <class T>
class NeverDestroyed {
public:
    template <class... Arguments>
    explicit NeverDestroyed(Arguments&&... arguments) : value_(std::forward<Arguments>(arguments)...) {}
    ~NeverDestroyed() {}
    NeverDestroyed(const NeverDestroyed&) = delete;
    NeverDestroyed& operator=(const NeverDestroyed&) = delete;

    T& operator*() { return value_; }
    T* operator->() { return &value_; }

private:
    union {
        T value_;
    };
};
