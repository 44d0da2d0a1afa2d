#pragma once

#include <cstdint>
#include <vector>

#include "platform/window/Hook.h"

// The message hooks of one thread.
class HookChain {
public:
    HHOOK Add(HOOKPROC procedure);
    bool Remove(HHOOK hook);
    void Run(MSG& message) {
        CallOlderThan(UINT32_MAX, HC_ACTION, PM_REMOVE, reinterpret_cast<LPARAM>(&message));
    }
    LRESULT CallNext(int code, WPARAM wParam, LPARAM lParam) {
        return CallOlderThan(running_, code, wParam, lParam);
    }

private:
    struct Hook {
        std::uintptr_t number;
        HOOKPROC procedure;
    };

    LRESULT CallOlderThan(std::uintptr_t number, int code, WPARAM wParam, LPARAM lParam);

    std::vector<Hook> hooks_;  // the newest last
    std::uintptr_t running_ = 0;
};
