#include "platform/window/SystemClasses.h"

#include "platform/window/Dialog.h"

namespace {

constexpr SystemClass systemClasses[] = {
    {L"#32770", &ControlProcedure<Dialog>, CS_DBLCLKS},
};

}  // namespace

std::span<const SystemClass> SystemClasses() {
    return systemClasses;
}
