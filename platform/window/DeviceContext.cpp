#include "platform/window/DeviceContext.h"

#include <algorithm>
#include <mutex>
#include <utility>

#include "platform/system/NeverDestroyed.h"
#include "platform/window/HandleTable.h"
#include "platform/window/Rect.h"
#include "platform/window/WindowSurface.h"

namespace {

// The lock guards the table; nothing is locked inside it.
struct ContextTable {
    std::mutex lock;
    HandleTable<HDC, DeviceContext> contexts{GuiHandleKind::Gdi};
};

ContextTable& Table() {
    static NeverDestroyed<ContextTable> table;
    return *table;
}

constexpr RECT everywhere{0, 0, 1 << 15, 1 << 15};  // larger than any picture

}  // namespace

DeviceContext::DeviceContext() : DeviceContext(nullptr, {}, everywhere) {}

DeviceContext::DeviceContext(HWND window, POINT origin, const RECT& clip) : window_(window) {
    state.origin = origin;
    state.clip = clip;
    const HGDIOBJ first[] = {GetStockObject(BLACK_PEN), GetStockObject(WHITE_BRUSH),
                             GetStockObject(SYSTEM_FONT), DefaultBitmap()};
    for (const HGDIOBJ handle : first) Select(handle, FindGdiObject(handle));
}

DeviceContext::Selected DeviceContext::Select(HGDIOBJ handle, GdiObjectPtr object) {
    const std::size_t kind = object->index();
    return std::exchange(state.selected[kind], {handle, std::move(object)});
}

Surface* DeviceContext::Picture() {
    if (!window_) return Current<Bitmap>().picture.get();
    if (!windowPicture_) windowPicture_ = SurfaceForDrawing(window_);
    return windowPicture_.get();
}

std::shared_ptr<Surface> DeviceContext::PictureToRead() const {
    if (!window_) return Current<Bitmap>().picture;
    return windowPicture_ ? windowPicture_ : SurfaceOf(window_);
}

RECT DeviceContext::ToPicture(const RECT& rect) const {
    RECT moved = rect;
    OffsetRect(&moved, state.origin.x, state.origin.y);
    return moved;
}

RECT DeviceContext::DrawableArea() const {
    RECT area = state.clip;
    if (window_) return area;
    const Surface* picture = Current<Bitmap>().picture.get();
    const RECT bounds = picture ? picture->Bounds() : RECT();
    IntersectRect(&area, &area, &bounds);
    return area;
}

void DeviceContext::Fill(const RECT& rect, COLORREF color) {
    Surface* picture = Picture();
    if (!picture) return;
    RECT inside = ToPicture(rect);
    if (IntersectRect(&inside, &inside, &state.clip)) picture->Fill(inside, PixelOf(color));
}

void DeviceContext::Frame(const RECT& rect, COLORREF color, int width) {
    const int right = std::max(rect.right - width, rect.left);
    const int bottom = std::max(rect.bottom - width, rect.top);
    Fill({rect.left, rect.top, rect.right, rect.top + width}, color);
    Fill({rect.left, bottom, rect.right, rect.bottom}, color);
    Fill({rect.left, rect.top, rect.left + width, rect.bottom}, color);
    Fill({right, rect.top, rect.right, rect.bottom}, color);
}

CairoContext DeviceContext::Cairo() {
    Surface* picture = Picture();
    if (!picture || IsRectEmpty(&state.clip)) return nullptr;
    CairoContext cairo = CairoOn(*picture);
    ClipTo(cairo.get(), state.clip);
    cairo_translate(cairo.get(), state.origin.x, state.origin.y);
    return cairo;
}

std::shared_ptr<DeviceContext> FindContext(HDC dc) {
    ContextTable& table = Table();
    std::lock_guard guard(table.lock);
    return table.contexts.Find(dc);
}

HDC AddContext(std::shared_ptr<DeviceContext> context) {
    ContextTable& table = Table();
    std::lock_guard guard(table.lock);
    return table.contexts.Add(std::move(context));
}

BOOL EndContext(HDC dc) {
    std::shared_ptr<DeviceContext> ended;
    {
        ContextTable& table = Table();
        std::lock_guard guard(table.lock);
        ended = table.contexts.Remove(dc);
    }
    if (!ended) return FALSE;
    if (const HWND window = ended->DrawnWindow()) TellDrawn(window, ended->DrawableArea());
    return TRUE;
}

// --- the platform's functions on contexts themselves ---

HDC CreateCompatibleDC(HDC) {
    return AddContext(std::make_shared<DeviceContext>());
}

BOOL DeleteDC(HDC dc) {
    return EndContext(dc);
}

int ReleaseDC(HWND, HDC dc) {
    return EndContext(dc);
}

int SaveDC(HDC dc) {
    const auto context = FindContext(dc);
    if (!context) return 0;
    context->saved.push_back(context->state);
    return static_cast<int>(context->saved.size());
}

BOOL RestoreDC(HDC dc, int saved) {
    const auto context = FindContext(dc);
    if (!context) return FALSE;
    const int count = static_cast<int>(context->saved.size());
    const int index = saved < 0 ? count + saved : saved - 1;
    if (index < 0 || index >= count) return FALSE;
    context->state = context->saved[static_cast<std::size_t>(index)];
    context->saved.resize(static_cast<std::size_t>(index));
    return TRUE;
}

int IntersectClipRect(HDC dc, int left, int top, int right, int bottom) {
    const auto context = FindContext(dc);
    if (!context) return 0;
    const RECT rect = context->ToPicture({left, top, right, bottom});
    IntersectRect(&context->state.clip, &context->state.clip, &rect);
    return 1;
}

int GetClipBox(HDC dc, RECT* rect) {
    const auto context = FindContext(dc);
    if (!context) return 0;
    *rect = context->DrawableArea();
    return OffsetRect(rect, -context->state.origin.x, -context->state.origin.y);
}

int GetDeviceCaps(HDC dc, int index) {
    constexpr int dotsPerInch = 96;
    return FindContext(dc) && (index == LOGPIXELSX || index == LOGPIXELSY) ? dotsPerInch : 0;
}

HGDIOBJ SelectObject(HDC dc, HGDIOBJ handle) {
    const auto context = FindContext(dc);
    GdiObjectPtr object = FindGdiObject(handle);
    if (!context || !object) return nullptr;
    return context->Select(handle, std::move(object)).handle;
}

namespace {

// Sets a value of a context and gives the old one back.
template <class T>
T Exchange(HDC dc, T DeviceContext::State::*member, T value, T failure) {
    const auto context = FindContext(dc);
    return context ? std::exchange(context->state.*member, value) : failure;
}

template <class T>
T Read(HDC dc, T DeviceContext::State::*member, T failure) {
    const auto context = FindContext(dc);
    return context ? context->state.*member : failure;
}

}  // namespace

COLORREF SetTextColor(HDC dc, COLORREF color) {
    return Exchange(dc, &DeviceContext::State::textColor, color, CLR_INVALID);
}

COLORREF GetTextColor(HDC dc) {
    return Read(dc, &DeviceContext::State::textColor, CLR_INVALID);
}

COLORREF SetBkColor(HDC dc, COLORREF color) {
    return Exchange(dc, &DeviceContext::State::backColor, color, CLR_INVALID);
}

int SetBkMode(HDC dc, int mode) {
    return Exchange(dc, &DeviceContext::State::backMode, mode, 0);
}

int SetStretchBltMode(HDC dc, int mode) {
    return Exchange(dc, &DeviceContext::State::stretchMode, mode, 0);
}
