/*
 * Composes a window into a memory surface, then either hands that surface over as a bitmap or
 * encodes it as PNG and writes it to a file. Both public functions begin with TakePicture, which
 * draws on the window's own thread and answers null when that fails.
 */
#include "platform/window/Picture.h"

#include "platform/system/File.h"
#include "platform/window/CairoCanvas.h"
#include "platform/window/GdiObject.h"
#include "platform/window/Painting.h"
#include "platform/window/WindowCall.h"
#include "platform/window/WindowSurface.h"

namespace {

std::shared_ptr<Surface> TakePicture(HWND window) {
    RECT rect;
    if (!GetWindowRect(window, &rect)) return nullptr;
    // Create may give null. The lambda then draws nothing, and the null goes back to the caller
    // although the call itself succeeded.
    auto picture = Surface::Create(rect.right - rect.left, rect.bottom - rect.top);
    const bool taken = RunOnThreadOf(window, [&] {
        UpdateWindow(window);
        if (picture) ComposeWindow(window, {}, *picture);
    });
    return taken ? picture : nullptr;
}

cairo_status_t Append(void* bytes, const unsigned char* data, unsigned size) {
    static_cast<std::string*>(bytes)->append(reinterpret_cast<const char*>(data), size);
    return CAIRO_STATUS_SUCCESS;
}

}  // namespace

HBITMAP CopyWindowPicture(HWND window) {
    return AddBitmap(TakePicture(window));
}

BOOL SaveWindowAsPng(HWND window, const std::wstring& path) {
    const auto picture = TakePicture(window);
    std::string bytes;
    // Encoded in memory first: a failed encoding leaves a file already at the path as it was,
    // while CREATE_ALWAYS would have emptied it.
    if (!picture || cairo_surface_write_to_png_stream(WrapForCairo(*picture).get(), &Append, &bytes) !=
                        CAIRO_STATUS_SUCCESS)
        return FALSE;
    const HANDLE file =
        CreateFileW(path.c_str(), GENERIC_WRITE, 0, nullptr, CREATE_ALWAYS, FILE_ATTRIBUTE_NORMAL, nullptr);
    if (file == INVALID_HANDLE_VALUE) return FALSE;
    DWORD written = 0;
    const BOOL saved = WriteFile(file, bytes.data(), static_cast<DWORD>(bytes.size()), &written, nullptr);
    // CloseHandle stands first so that the handle is closed even after a failed write.
    return CloseHandle(file) && saved;
}
