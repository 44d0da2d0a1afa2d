#pragma once

#include <optional>
#include <string>

#include "platform/window/GlobalMemory.h"
#include "platform/window/Window.h"

// The clipboard, for text. The window that has it open keeps all others out.

inline constexpr UINT CF_UNICODETEXT = 13;  // ends with a zero

BOOL OpenClipboard(HWND owner);
BOOL CloseClipboard();
BOOL EmptyClipboard();
BOOL IsClipboardFormatAvailable(UINT format);
// Belongs to the clipboard and is good until that is closed.
HANDLE GetClipboardData(UINT format);
// The clipboard takes the memory over.
HANDLE SetClipboardData(UINT format, HANDLE memory);

// How text is exchanged with other programs, by the connection to the screen.
class ClipboardExchange {
public:
    virtual void Offer(const std::wstring& text) = 0;
    // The other programs' text; nothing when this process owns the clipboard, empty when nobody answers in
    // time.
    virtual std::optional<std::wstring> Fetch() = 0;

protected:
    ~ClipboardExchange() = default;
};
// Null for none. Whoever sets it keeps it alive.
void SetClipboardExchange(ClipboardExchange* exchange);
