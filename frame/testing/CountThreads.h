#pragma once

#include <filesystem>

// The threads of this process. One that has just ended may still be there for a moment.
inline std::ptrdiff_t CountThreads() {
    return std::distance(std::filesystem::directory_iterator("/proc/self/task"), {});
}
