/*
 * Holds one program name for the whole process; the setter and the reader take the same lock, so
 * they may run on different threads.
 */
#include "platform/window/ProgramName.h"

#include <mutex>

#include "platform/com/Unknown.h"
#include "platform/system/NeverDestroyed.h"
#include "platform/window/Window.h"

namespace {

// The lock guards the name; nothing is locked inside it.
struct Program {
    std::mutex lock;
    std::wstring name;
};

Program& ThisProgram() {
    static NeverDestroyed<Program> program;
    return *program;
}

}  // namespace

HRESULT SetCurrentProcessExplicitAppUserModelID(LPCWSTR name) {
    if (!name) return E_INVALIDARG;
    Program& program = ThisProgram();
    std::lock_guard guard(program.lock);
    program.name = name;
    return S_OK;
}

std::wstring ProgramName() {
    Program& program = ThisProgram();
    std::lock_guard guard(program.lock);
    // Copied before the guard unlocks, so a later change cannot touch the caller's text.
    return program.name;
}
