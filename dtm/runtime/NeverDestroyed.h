#pragma once

#include <utility>

// The storage of an object that lives as long as its module and is never destroyed, so that the order in
// which a process ends does not matter: `static NeverDestroyed<CThing> thing;` inside the function that hands
// it out. What such an object holds is given back by UnloadRuntime (dtm/runtime/Unload.h).
template <class T>
class NeverDestroyed {
public:
    template <class... Arguments>
    explicit NeverDestroyed(Arguments&&... arguments) : object_(std::forward<Arguments>(arguments)...) {}
    ~NeverDestroyed() {}
    NeverDestroyed(const NeverDestroyed&) = delete;
    NeverDestroyed& operator=(const NeverDestroyed&) = delete;

    T& Get() { return object_; }

private:
    union {
        T object_;
    };
};
