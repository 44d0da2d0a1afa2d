#include "platform/window/GdiObject.h"

#include <algorithm>
#include <map>
#include <mutex>

#include "platform/system/NeverDestroyed.h"
#include "platform/window/HandleTable.h"

namespace {

// Below the handles of the table. COLOR_... + 1 are the brushes of the system's colours.
constexpr std::uintptr_t firstStockHandle = 0x100;
constexpr int defaultBitmap = 0x80;

HGDIOBJ StockHandle(int index) {
    return reinterpret_cast<HGDIOBJ>(firstStockHandle + static_cast<std::uintptr_t>(index));
}

// The lock guards the table; nothing is locked inside it.
struct ObjectTable {
    std::mutex lock;
    HandleTable<HGDIOBJ, const GdiObject> objects{GuiHandleKind::Gdi};
};

ObjectTable& Table() {
    static NeverDestroyed<ObjectTable> table;
    return *table;
}

std::map<std::uintptr_t, GdiObjectPtr> SystemObjects() {
    std::map<std::uintptr_t, GdiObjectPtr> objects;
    const auto add = [&](std::uintptr_t handle, GdiObject object) {
        objects.emplace(handle, std::make_shared<const GdiObject>(std::move(object)));
    };
    const auto addStock = [&](int index, GdiObject object) {
        add(firstStockHandle + static_cast<std::uintptr_t>(index), std::move(object));
    };
    for (int color = 0; color <= COLOR_INFOBK; ++color)
        add(static_cast<std::uintptr_t>(color) + 1, Brush{GetSysColor(color), false});
    addStock(WHITE_BRUSH, Brush{RGB(255, 255, 255), false});
    addStock(BLACK_BRUSH, Brush{});
    addStock(NULL_BRUSH, Brush{0, true});
    addStock(WHITE_PEN, Pen{.color = RGB(255, 255, 255)});
    addStock(BLACK_PEN, Pen{});
    addStock(NULL_PEN, Pen{.style = PS_NULL});
    addStock(SYSTEM_FONT, SystemFont());
    addStock(DEFAULT_GUI_FONT, GuiFont());
    addStock(defaultBitmap, Bitmap{});
    return objects;
}

int Describe(const Font& font, int size, void* description) {
    if (size != sizeof(LOGFONTW)) return 0;
    *static_cast<LOGFONTW*>(description) = font.description;
    return size;
}

int Describe(const Bitmap& bitmap, int size, void* description) {
    if (size != sizeof(BITMAP)) return 0;
    const int width = bitmap.picture ? bitmap.picture->Width() : 1;
    const int height = bitmap.picture ? bitmap.picture->Height() : 1;
    *static_cast<BITMAP*>(description) = {.bmWidth = width, .bmHeight = height, .bmWidthBytes = width * 4};
    return size;
}

int Describe(const auto&, int, void*) {
    return 0;
}

}  // namespace

HGDIOBJ AddGdiObject(GdiObject object) {
    auto added = std::make_shared<const GdiObject>(std::move(object));
    ObjectTable& table = Table();
    std::lock_guard guard(table.lock);
    return table.objects.Add(std::move(added));
}

GdiObjectPtr FindGdiObject(HGDIOBJ handle) {
    const auto value = reinterpret_cast<std::uintptr_t>(handle);
    if (value < lowestTableHandle) {
        static NeverDestroyed<std::map<std::uintptr_t, GdiObjectPtr>> objects(SystemObjects());
        const auto found = objects->find(value);
        return found == objects->end() ? nullptr : found->second;
    }
    ObjectTable& table = Table();
    std::lock_guard guard(table.lock);
    return table.objects.Find(handle);
}

std::shared_ptr<Surface> PictureOf(HBITMAP bitmap) {
    const GdiObjectPtr object = FindGdiObject(bitmap);
    const Bitmap* found = Get<Bitmap>(object);
    return found ? found->picture : nullptr;
}

HBITMAP AddBitmap(std::shared_ptr<Surface> picture) {
    return picture ? AddGdiObject(Bitmap{std::move(picture)}) : nullptr;
}

HBITMAP DefaultBitmap() {
    return StockHandle(defaultBitmap);
}

BOOL DeleteObject(HGDIOBJ handle) {
    if (reinterpret_cast<std::uintptr_t>(handle) < lowestTableHandle) return FindGdiObject(handle) != nullptr;
    GdiObjectPtr ended;  // let go without the lock
    ObjectTable& table = Table();
    std::lock_guard guard(table.lock);
    ended = table.objects.Remove(handle);
    return ended != nullptr;
}

HGDIOBJ GetStockObject(int index) {
    const HGDIOBJ handle = StockHandle(index);
    return FindGdiObject(handle) ? handle : nullptr;
}

HBRUSH GetSysColorBrush(int index) {
    const auto handle = reinterpret_cast<HBRUSH>(static_cast<std::uintptr_t>(index) + 1);
    return index >= 0 && index <= COLOR_INFOBK ? handle : nullptr;
}

HBRUSH CreateSolidBrush(COLORREF color) {
    return AddGdiObject(Brush{color, false});
}

HPEN CreatePen(int style, int width, COLORREF color) {
    return AddGdiObject(Pen{style, std::max(width, 1), color});
}

HFONT CreateFontIndirectW(const LOGFONTW* description) {
    return description ? AddGdiObject(MakeFont(*description)) : nullptr;
}

int GetObjectW(HGDIOBJ handle, int size, void* description) {
    const GdiObjectPtr object = FindGdiObject(handle);
    if (!object || !description) return 0;
    return std::visit([&](const auto& found) { return Describe(found, size, description); }, *object);
}
