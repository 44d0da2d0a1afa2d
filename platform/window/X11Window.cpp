/*
 * Keeps one X11 window in line with one top-level window of the program. Update compares place,
 * title, icons and visibility with what was last told to the display and sends just the
 * differences, while TakeOverPlace carries a move or a new size back from the display. Both record
 * the agreed rectangle in place_ before they pass it on, which keeps one side's change from
 * returning as a new one. Drawing has two steps: PictureChanged collects the area, and ShowPicture
 * composes and sends it.
 */
#include "platform/window/X11Window.h"

#include <X11/Xatom.h>
#include <X11/Xutil.h>
#include <algorithm>
#include <cerrno>
#include <iterator>
#include <vector>

#include "platform/system/Text.h"
#include "platform/window/Icon.h"
#include "platform/window/ProgramName.h"
#include "platform/window/Rect.h"
#include "platform/window/WindowRecord.h"
#include "platform/window/WindowSurface.h"

namespace {

int WidthOf(const RECT& rect) {
    return std::max(rect.right - rect.left, 1);  // X11 has no empty windows
}

int HeightOf(const RECT& rect) {
    return std::max(rect.bottom - rect.top, 1);
}

// What a colour was before it was multiplied by alpha.
unsigned long WithoutAlpha(std::uint32_t pixel) {
    const std::uint32_t alpha = pixel >> 24;
    // A fully transparent pixel has no colour to recover, and the division below would be by zero.
    if (alpha == 0) return 0;
    const auto part = [=](int shift) {
        // With alpha 0x80 and a stored red of 0x40 this gives 64 * 255 / 128 = 127, so 0x80400000
        // becomes 0x807F0000. The limit keeps a part that is greater than alpha from running into
        // the neighbouring bits.
        return std::min((pixel >> shift & 0xFF) * 255 / alpha, 255U) << shift;
    };
    return alpha << 24 | part(16) | part(8) | part(0);
}

}  // namespace

X11Window::X11Window(Display* display, HWND window)
    : display_(display), window_(window), popup_(GetWindowLongPtrW(window, GWL_EXSTYLE) & WS_EX_NOACTIVATE) {
    GetWindowRect(window, &place_);
    const int screen = DefaultScreen(display);
    XSetWindowAttributes attributes{};
    // Tells the window manager not to place, frame or focus this window.
    attributes.override_redirect = popup_;
    attributes.bit_gravity = NorthWestGravity;  // what is shown stays until there is something new
    // Events left out here never arrive. X11 also sends a LeaveNotify when another client grabs
    // the pointer, not just when the pointer moves out.
    attributes.event_mask = KeyPressMask | KeyReleaseMask | ButtonPressMask | ButtonReleaseMask |
                            PointerMotionMask | OwnerGrabButtonMask | ExposureMask | FocusChangeMask |
                            StructureNotifyMask | LeaveWindowMask;
    id_ = XCreateWindow(display, RootWindow(display, screen), place_.left, place_.top,
                        static_cast<unsigned>(WidthOf(place_)), static_cast<unsigned>(HeightOf(place_)), 0,
                        CopyFromParent, InputOutput, CopyFromParent,
                        CWOverrideRedirect | CWBitGravity | CWEventMask, &attributes);
}

X11Window::~X11Window() {
    // The connection must still be open here. It is not closed, as this object owns just the
    // window.
    XDestroyWindow(display_, id_);
}

void X11Window::TellManager(unsigned long owner) {
    // Comes before the return, so popups are tied to their owner too; the other hints are for
    // managed windows.
    if (owner != 0) XSetTransientForHint(display_, id_, owner);
    if (popup_) return;
    // Announces that the program wants to be asked. Window managers commonly cut the connection of
    // a client that does not support this, which would take all its windows along.
    Atom closes = XInternAtom(display_, "WM_DELETE_WINDOW", False);
    XSetWMProtocols(display_, id_, &closes, 1);
    XSizeHints size{};
    size.flags = PPosition | PSize | PMinSize;
    if (const LockedWindows windows; const WindowRecord* record = windows.Find(window_)) {
        size.min_width = std::max(record->smallest.cx, 1);
        size.min_height = std::max(record->smallest.cy, 1);
    }
    // Without a sizing frame, the smallest and the largest size are both the present one, which is
    // how X11 says that a window cannot be resized. This replaces the smallest size taken from the
    // record.
    if (!(GetWindowLongPtrW(window_, GWL_STYLE) & WS_THICKFRAME)) {
        size.flags |= PMaxSize;
        size.min_width = size.max_width = WidthOf(place_);
        size.min_height = size.max_height = HeightOf(place_);
    }
    XSetWMNormalHints(display_, id_, &size);
    XWMHints hints{};
    hints.flags = InputHint;
    hints.input = True;
    XSetWMHints(display_, id_, &hints);

    // Local copies, because XClassHint wants pointers to writable characters. They have to live
    // until XSetClassHint has returned.
    std::string file = program_invocation_short_name;
    std::string program = ToUtf8(ProgramName());
    if (program.empty()) program = file;
    XClassHint names{file.data(), program.data()};
    XSetClassHint(display_, id_, &names);
}

// Each as its width, its height and its pixels, whose colours are not multiplied by alpha.
void X11Window::TellIcons() {
    std::vector<unsigned long> values;  // Xlib takes 32 bits in each
    for (const HICON icon : icons_) {
        const auto picture = PictureOf(icon);
        if (!picture) continue;
        values.push_back(static_cast<unsigned long>(picture->Width()));
        values.push_back(static_cast<unsigned long>(picture->Height()));
        for (int y = 0; y < picture->Height(); ++y) {
            std::transform(picture->Row(y), picture->Row(y) + picture->Width(), std::back_inserter(values),
                           &WithoutAlpha);
        }
    }
    XChangeProperty(display_, id_, XInternAtom(display_, "_NET_WM_ICON", False), XA_CARDINAL, 32,
                    PropModeReplace, reinterpret_cast<const unsigned char*>(values.data()),
                    static_cast<int>(values.size()));
}

void X11Window::TellTitle() {
    const std::string title = ToUtf8(title_);
    // The first property holds the title as UTF-8; XStoreName sets the older WM_NAME for window
    // managers that read only that.
    XChangeProperty(display_, id_, XInternAtom(display_, "_NET_WM_NAME", False),
                    XInternAtom(display_, "UTF8_STRING", False), 8, PropModeReplace,
                    reinterpret_cast<const unsigned char*>(title.data()), static_cast<int>(title.size()));
    XStoreName(display_, id_, title.c_str());
}

void X11Window::Update(unsigned long owner) {
    RECT place;
    // The window may be gone already, and then there is nothing to take over.
    if (!GetWindowRect(window_, &place)) return;
    if (!EqualRect(&place, &place_)) {
        place_ = place;
        XMoveResizeWindow(display_, id_, place.left, place.top, static_cast<unsigned>(WidthOf(place)),
                          static_cast<unsigned>(HeightOf(place)));
    }
    if (std::wstring title = TextOf(window_); title != title_) {
        title_ = std::move(title);
        TellTitle();
    }
    if (std::array icons{IconOf(window_, ICON_SMALL), IconOf(window_, ICON_BIG)};
        !popup_ && icons != icons_) {
        icons_ = icons;
        TellIcons();
    }
    const bool visible = IsWindowVisible(window_);
    if (visible != shown_) {
        shown_ = visible;
        if (visible) {
            // The hints go out before the window is mapped, since window managers read them at
            // that moment. It also means that they are sent afresh on each showing.
            TellManager(owner);
            XMapRaised(display_, id_);
        } else {
            // Besides unmapping, this sends the window manager a notice, so that it lets go of a
            // window that is already unmapped because it was minimized.
            XWithdrawWindow(display_, id_, DefaultScreen(display_));
        }
    }
    PictureChanged({0, 0, place.right - place.left, place.bottom - place.top});
}

// As the display has it now: the event that told of it may be older than the last request.
void X11Window::TakeOverPlace() {
    XWindowAttributes now;
    int x = 0;
    int y = 0;
    ::Window child = 0;
    // Translates the window's corner to the root, because a window manager may have put the window
    // into a frame, and its own x and y would then be relative to that frame.
    if (!XGetWindowAttributes(display_, id_, &now) || now.map_state == IsUnmapped ||
        !XTranslateCoordinates(display_, id_, now.root, 0, 0, &x, &y, &child))
        return;
    if (x == place_.left && y == place_.top && now.width == WidthOf(place_) && now.height == HeightOf(place_))
        return;
    // Set before SetWindowPos, so that an Update that follows finds no difference and sends no
    // request back.
    place_ = {x, y, x + now.width, y + now.height};
    // It is no question any more. Answering with another size could go on for ever.
    SetWindowPos(window_, nullptr, x, y, now.width, now.height,
                 SWP_NOZORDER | SWP_NOACTIVATE | SWP_NOSENDCHANGING);
}

void X11Window::PictureChanged(const RECT& area) {
    // Keeps one rectangle around all changes: {0, 0, 10, 10} and {50, 50, 60, 60} become {0, 0,
    // 60, 60}.
    UnionRect(&changed_, &changed_, &area);
}

void X11Window::ShowPicture() {
    RECT area{0, 0, place_.right - place_.left, place_.bottom - place_.top};
    IntersectRect(&area, &area, &changed_);
    // Forgotten even if nothing is drawn now. A hidden window loses nothing by it, because Update
    // marks the whole picture when the window is shown.
    changed_ = {};
    const auto picture = shown_ ? Surface::Create(area.right - area.left, area.bottom - area.top) : nullptr;
    if (!picture) return;
    ComposeWindow(window_, {area.left, area.top}, *picture);

    XImage image{};
    image.width = picture->Width();
    image.height = picture->Height();
    image.format = ZPixmap;
    // The image only borrows the surface's pixels, so it must not go to XDestroyImage, which would
    // free them. The rows have to lie one after another, four bytes to a pixel.
    image.data = reinterpret_cast<char*>(picture->Row(0));
    image.byte_order = LSBFirst;
    image.bitmap_unit = image.bitmap_pad = image.bits_per_pixel = 32;
    image.bitmap_bit_order = LSBFirst;
    image.depth = DefaultDepth(display_, DefaultScreen(display_));
    image.bytes_per_line = picture->Width() * 4;
    if (!XInitImage(&image)) return;
    XPutImage(display_, id_, DefaultGC(display_, DefaultScreen(display_)), &image, 0, 0, area.left, area.top,
              static_cast<unsigned>(picture->Width()), static_cast<unsigned>(picture->Height()));
}
