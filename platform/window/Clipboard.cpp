/*
 * Holds one text for the whole process and trades it with other programs through a
 * ClipboardExchange, if one is set. Opening or asking for the format first fetches the others'
 * text; setting a text offers it to them. Reading, emptying and setting need the calling thread to
 * have the clipboard open.
 */
#include "platform/window/Clipboard.h"

#include <mutex>
#include <utility>

#include "platform/system/NeverDestroyed.h"
#include "platform/system/Thread.h"
#include "platform/system/Wait.h"

namespace {

// The lock guards the members. The handles' table is locked inside it; the exchange is called without it.
struct ClipboardState {
    std::mutex lock;
    HGLOBAL text = nullptr;
    DWORD openThread = 0;  // 0: closed
    HWND openWindow = nullptr;
    ClipboardExchange* exchange = nullptr;
};

ClipboardState& State() {
    static NeverDestroyed<ClipboardState> state;
    return *state;
}

// Takes over what another program has put into the clipboard.
void Refresh() {
    ClipboardState& state = State();
    ClipboardExchange* exchange = nullptr;
    {
        std::lock_guard guard(state.lock);
        // While the clipboard is open, a handle given out by GetClipboardData must stay good, so
        // the text is not replaced.
        if (state.openThread != 0) return;
        exchange = state.exchange;
    }
    const auto text = exchange ? exchange->Fetch() : std::nullopt;
    if (!text) return;
    std::lock_guard guard(state.lock);
    // Checked again because the lock was free during Fetch, and another thread may have opened the
    // clipboard meanwhile.
    if (state.openThread != 0) return;
    GlobalFree(state.text);
    state.text = text->empty() ? nullptr : MemoryOfText(*text);
}

// The caller holds the lock. The thread alone decides here, not the window.
bool IsOpenHere(const ClipboardState& state) {
    if (state.openThread == GetCurrentThreadId()) return true;
    SetLastError(ERROR_ACCESS_DENIED);
    return false;
}

}  // namespace

void SetClipboardExchange(ClipboardExchange* exchange) {
    ClipboardState& state = State();
    std::lock_guard guard(state.lock);
    state.exchange = exchange;
}

BOOL OpenClipboard(HWND owner) {
    Refresh();
    ClipboardState& state = State();
    std::lock_guard guard(state.lock);
    // The same thread may open it again for the same window. Openings are not counted, so one
    // CloseClipboard ends them.
    if (state.openThread != 0 && (state.openThread != GetCurrentThreadId() || state.openWindow != owner)) {
        SetLastError(ERROR_ACCESS_DENIED);
        return FALSE;
    }
    state.openThread = GetCurrentThreadId();
    state.openWindow = owner;
    return TRUE;
}

BOOL CloseClipboard() {
    ClipboardState& state = State();
    std::lock_guard guard(state.lock);
    if (!IsOpenHere(state)) return FALSE;
    state.openThread = 0;
    return TRUE;
}

BOOL EmptyClipboard() {
    ClipboardState& state = State();
    std::lock_guard guard(state.lock);
    if (!IsOpenHere(state)) return FALSE;
    GlobalFree(std::exchange(state.text, nullptr));
    return TRUE;
}

BOOL IsClipboardFormatAvailable(UINT format) {
    Refresh();
    ClipboardState& state = State();
    std::lock_guard guard(state.lock);
    return format == CF_UNICODETEXT && state.text;
}

HANDLE GetClipboardData(UINT format) {
    ClipboardState& state = State();
    std::lock_guard guard(state.lock);
    return format == CF_UNICODETEXT && IsOpenHere(state) ? state.text : nullptr;
}

HANDLE SetClipboardData(UINT format, HANDLE memory) {
    const auto text = static_cast<HGLOBAL>(memory);
    ClipboardState& state = State();
    ClipboardExchange* exchange = nullptr;
    {
        std::lock_guard guard(state.lock);
        if (format != CF_UNICODETEXT || !GlobalLock(text) || !IsOpenHere(state)) return nullptr;
        // Setting the handle that is already there must not free it.
        if (state.text != text) GlobalFree(state.text);
        state.text = text;
        exchange = state.exchange;
    }
    // Outside the lock the text still stays put: this thread has the clipboard open, which keeps
    // other threads from replacing or freeing it.
    if (exchange) exchange->Offer(TextInMemory(text));
    return memory;
}
