#include "platform/window/SystemClasses.h"

std::span<const SystemClass> SystemClasses() {
    return {};
}
