#pragma once

#include <memory>
#include <utility>

// Owns a view or a popup: an object that ends together with its window. Its End destroys the window and
// deletes the object when the last of the window's messages has returned (OnFinalMessage), so it may be ended
// in its own handlers, and while these show a dialog.
struct EndWithWindow {
    template <class T>
    void operator()(T* object) const {
        object->End();
    }
};

template <class T>
using WindowPtr = std::unique_ptr<T, EndWithWindow>;

template <class T, class... Arguments>
WindowPtr<T> MakeWindowPtr(Arguments&&... arguments) {
    return WindowPtr<T>(new T(std::forward<Arguments>(arguments)...));
}
