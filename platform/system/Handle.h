#pragma once

#include <memory>

#include "platform/system/LastError.h"
#include "platform/system/Types.h"

// What a HANDLE stands for, for the layer's own use. Handles are numbers that are never used again, so a
// dead one is not mistaken for a new object. An object lives on while somebody still uses it.

class HandleObject {
public:
    virtual ~HandleObject() = default;
};

HANDLE NewHandle(std::shared_ptr<HandleObject> object);
std::shared_ptr<HandleObject> ObjectOf(HANDLE handle);  // null for a dead handle

// The handle's object when it is a T; else null and ERROR_INVALID_HANDLE.
template <class T>
std::shared_ptr<T> ObjectOf(HANDLE handle) {
    auto object = std::dynamic_pointer_cast<T>(ObjectOf(handle));
    if (!object) SetLastError(ERROR_INVALID_HANDLE);
    return object;
}

// Forgets the handle of an event, a mutex, a thread or a file. Does not wake those who wait.
BOOL CloseHandle(HANDLE handle);
