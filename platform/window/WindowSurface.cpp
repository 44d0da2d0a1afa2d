/*
 * Keeps a picture for each window and puts the pictures of a tree together. Code that draws gets
 * its target from SurfaceForDrawing and reports the changed part to TellDrawn, which hands it to
 * the screen in the coordinates of the top-level window. ComposeWindow collects the visible layers
 * under the lock and paints them after it. The records hold the pictures between these calls.
 */
#include "platform/window/WindowSurface.h"

#include "platform/system/Thread.h"
#include "platform/window/CairoCanvas.h"
#include "platform/window/Rect.h"
#include "platform/window/Screen.h"
#include "platform/window/WindowRecord.h"

namespace {

SIZE SizeOf(const WindowRecord& record) {
    return {record.rectangle.right - record.rectangle.left, record.rectangle.bottom - record.rectangle.top};
}

// One window's picture, where it lies in the picture of the whole, and what its parents show of it.
struct Layer {
    // Shared, so the picture lives on after the lock is gone, even if the record gets another one
    // meanwhile.
    std::shared_ptr<Surface> surface;
    POINT corner;
    RECT visible;
};

// From the lowest to the highest.
void CollectLayers(const LockedWindows& windows, const WindowRecord& record, POINT corner, const RECT& parent,
                   std::vector<Layer>& layers) {
    const SIZE size = SizeOf(record);
    RECT visible{corner.x, corner.y, corner.x + size.cx, corner.y + size.cy};
    if (!IntersectRect(&visible, &visible, &parent)) return;
    // A window that has drawn nothing adds no layer, but its children are still visited.
    if (record.surface) layers.push_back({record.surface, corner, visible});

    const RECT frame = FrameOf(record);
    const POINT origin{corner.x + frame.left, corner.y + frame.top};
    RECT client = ClientRectOf(record);
    OffsetRect(&client, origin.x, origin.y);
    // Children show only inside the client area, and only where the parents let this window show.
    if (!IntersectRect(&client, &client, &visible)) return;
    for (const HWND child : record.children) {
        const WindowRecord* inner = windows.Find(child);
        if (!(inner->style & WS_VISIBLE)) continue;
        CollectLayers(windows, *inner, {origin.x + inner->rectangle.left, origin.y + inner->rectangle.top},
                      client, layers);
    }
}

}  // namespace

std::shared_ptr<Surface> SurfaceOf(HWND window) {
    const LockedWindows windows;
    const WindowRecord* record = windows.Find(window);
    return record && record->threadId == GetCurrentThreadId() ? record->surface : nullptr;
}

std::shared_ptr<Surface> SurfaceForDrawing(HWND window) {
    SIZE size;
    std::shared_ptr<Surface> before;
    {
        const LockedWindows windows;
        const WindowRecord* record = windows.Find(window);
        if (!record || record->threadId != GetCurrentThreadId()) return nullptr;
        size = SizeOf(*record);
        before = record->surface;
    }
    if (before && before->Width() == size.cx && before->Height() == size.cy) return before;
    auto surface = Surface::Create(size.cx, size.cy);
    // The old picture is copied without scaling, so what was drawn stays in place when the window
    // changes its size.
    if (surface && before)
        DrawSurface(CairoOn(*surface).get(), before->Bounds(), *before, CAIRO_FILTER_NEAREST);
    const LockedWindows windows;
    // Looked up again, because a record found under the earlier lock may not be used after it.
    if (WindowRecord* record = windows.Find(window)) record->surface = surface;
    return surface;
}

void TellDrawn(HWND window, const RECT& area) {
    POINT corner;  // of the window, in the picture of its top-level window
    HWND topLevel = nullptr;
    {
        const LockedWindows windows;
        for (const WindowRecord* record = windows.Find(window); record;
             record = windows.Find(record->parent)) {
            topLevel = record->handle;
            if (!record->parent) break;
            const RECT frame = FrameOf(*windows.Find(record->parent));
            // A child's rectangle counts from the parent's client area, so the parent's frame is
            // added. The loop stops before the top-level window's own place on the screen would
            // come in.
            corner.x += record->rectangle.left + frame.left;
            corner.y += record->rectangle.top + frame.top;
        }
    }
    RECT drawn = area;
    OffsetRect(&drawn, corner.x, corner.y);
    if (topLevel && !IsRectEmpty(&drawn)) TheScreen().PictureChanged(topLevel, drawn);
}

void ComposeWindow(HWND window, POINT corner, Surface& target) {
    std::vector<Layer> layers;
    {
        const LockedWindows windows;
        const WindowRecord* record = windows.Find(window);
        if (!record) return;
        // With `corner` at (100, 40) the window begins at (-100, -40) in the target, and a child
        // at (110, 45) lands at (10, 5).
        CollectLayers(windows, *record, {-corner.x, -corner.y}, target.Bounds(), layers);
    }
    target.Fill(target.Bounds(), PixelOf(GetSysColor(COLOR_BTNFACE)));
    const CairoContext cairo = CairoOn(target);
    for (const Layer& layer : layers) {
        // A clip in cairo can only shrink, so without save and restore one layer's clip would cut
        // the next.
        cairo_save(cairo.get());
        ClipTo(cairo.get(), layer.visible);
        RECT place = layer.surface->Bounds();
        OffsetRect(&place, layer.corner.x, layer.corner.y);
        DrawSurface(cairo.get(), place, *layer.surface, CAIRO_FILTER_NEAREST);
        cairo_restore(cairo.get());
    }
}
