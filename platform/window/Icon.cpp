#include "platform/window/Icon.h"

#include <algorithm>
#include <mutex>

#include "platform/system/NeverDestroyed.h"
#include "platform/window/DeviceContext.h"
#include "platform/window/HandleTable.h"

namespace {

// The lock guards the table; nothing is locked inside it.
struct IconTable {
    std::mutex lock;
    HandleTable<HICON, const Surface> icons{GuiHandleKind::User};
};

IconTable& Table() {
    static NeverDestroyed<IconTable> table;
    return *table;
}

constexpr std::uint32_t transparentInMask = PixelOf(RGB(255, 255, 255));

std::shared_ptr<Surface> MaskOf(const Surface& picture) {
    auto mask = std::make_shared<Surface>(picture.Width(), picture.Height());
    for (int y = 0; y < picture.Height(); ++y) {
        std::transform(
            picture.Row(y), picture.Row(y) + picture.Width(), mask->Row(y),
            [](std::uint32_t pixel) { return pixel >> 24 == 0 ? transparentInMask : PixelOf(RGB(0, 0, 0)); });
    }
    return mask;
}

}  // namespace

std::shared_ptr<const Surface> PictureOf(HICON icon) {
    const auto value = reinterpret_cast<std::uintptr_t>(icon);
    if (value < lowestTableHandle) return SystemIcon(value);
    IconTable& table = Table();
    std::lock_guard guard(table.lock);
    return table.icons.Find(icon);
}

HICON AddIcon(std::shared_ptr<const Surface> picture) {
    if (!picture) return nullptr;
    IconTable& table = Table();
    std::lock_guard guard(table.lock);
    return table.icons.Add(std::move(picture));
}

BOOL GetIconInfo(HICON icon, ICONINFO* info) {
    const auto picture = PictureOf(icon);
    if (!picture || !info) return FALSE;
    *info = {.hbmMask = AddBitmap(MaskOf(*picture)), .hbmColor = AddBitmap(picture->Cut(picture->Bounds()))};
    return TRUE;
}

BOOL DestroyIcon(HICON icon) {
    std::shared_ptr<const Surface> ended;  // let go without the lock
    IconTable& table = Table();
    std::lock_guard guard(table.lock);
    ended = table.icons.Remove(icon);
    return ended != nullptr;
}

BOOL DrawIconEx(HDC dc, int x, int y, HICON icon, int width, int height, UINT, HBRUSH background, UINT) {
    const auto context = FindContext(dc);
    const auto picture = PictureOf(icon);
    if (!context || !picture) return FALSE;
    const RECT place{x, y, x + (width > 0 ? width : picture->Width()),
                     y + (height > 0 ? height : picture->Height())};
    if (background) FillRect(dc, &place, background);
    if (const CairoContext cairo = context->Cairo())
        DrawSurface(cairo.get(), place, *picture, CAIRO_FILTER_GOOD);
    return TRUE;
}

HICON LoadIconW(HINSTANCE instance, LPCWSTR name) {
    if (instance) return static_cast<HICON>(LoadImageW(instance, name, IMAGE_ICON, 0, 0, LR_DEFAULTSIZE));
    const auto id = reinterpret_cast<std::uintptr_t>(name);
    return SystemIcon(id) ? reinterpret_cast<HICON>(id) : nullptr;
}
