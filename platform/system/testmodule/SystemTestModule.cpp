// A module that tests load: what the layer promises about modules is seen from inside one.

#include "platform/system/Thread.h"
#include "platform/system/Wait.h"

#define EXPORT extern "C" __attribute__((visibility("default")))

EXPORT int Answer() {
    return 42;
}

// The start of a thread: says that it runs, then waits for leave to end.
EXPORT unsigned RunThread(void* events) {
    const HANDLE running = static_cast<HANDLE*>(events)[0];
    const HANDLE mayEnd = static_cast<HANDLE*>(events)[1];
    AtThreadEnd([] { Sleep(1); });  // work that stands in the module, too
    SetEvent(running);
    WaitForSingleObject(mayEnd, INFINITE);
    return 43;
}
