#pragma once

#include <array>
#include <vector>

#include "platform/window/CairoCanvas.h"
#include "platform/window/GdiObject.h"

// What stands behind an HDC: a picture, what is selected, and where it draws. For the files of this folder
// only.
class DeviceContext {
public:
    struct Selected {
        HGDIOBJ handle = nullptr;
        GdiObjectPtr object;
    };
    struct State {
        std::array<Selected, std::variant_size_v<GdiObject>> selected;  // one of each kind
        COLORREF textColor = RGB(0, 0, 0);
        COLORREF backColor = RGB(255, 255, 255);
        int backMode = OPAQUE;
        int stretchMode = COLORONCOLOR;
        POINT origin;  // where the caller's (0, 0) is in the picture
        RECT clip;     // in the picture
    };

    // Without a window: for a bitmap.
    DeviceContext();
    // For a window's picture, which is made when something is drawn.
    DeviceContext(HWND window, POINT origin, const RECT& clip);

    State state;
    std::vector<State> saved;

    template <class T>
    const T& Current() const {
        return *Get<T>(state.selected[GdiObject(T()).index()].object);
    }
    Selected Select(HGDIOBJ handle, GdiObjectPtr object);

    // Null when there is nothing to draw on. The pointer is good until another bitmap is selected.
    Surface* Picture();
    // What is drawn on, for reading: null when nobody has drawn yet.
    std::shared_ptr<Surface> PictureToRead() const;
    HWND DrawnWindow() const { return windowPicture_ ? window_ : nullptr; }

    RECT ToPicture(const RECT& rect) const;
    // The part of the picture that may be drawn on.
    RECT DrawableArea() const;
    // Fills whole pixels.
    void Fill(const RECT& rect, COLORREF color);
    // The edge of a rectangle, inside it.
    void Frame(const RECT& rect, COLORREF color, int width = 1);
    // For everything else, in the caller's coordinates and inside the clip. Null when there is nothing to
    // draw on.
    CairoContext Cairo();

private:
    const HWND window_ = nullptr;
    std::shared_ptr<Surface> windowPicture_;
};

// Null for a dead handle.
std::shared_ptr<DeviceContext> FindContext(HDC dc);
HDC AddContext(std::shared_ptr<DeviceContext> context);
// Shows on the screen what was drawn on a window.
BOOL EndContext(HDC dc);
