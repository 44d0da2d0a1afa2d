#include "platform/atl/gallery/GalleryPictures.h"

#include "platform/atl/gallery/GalleryDialog.h"
#include "platform/atl/gallery/GalleryTemplate.h"
#include "platform/system/Thread.h"
#include "platform/window/Picture.h"

using namespace gallery;

namespace {

constexpr UINT longEnough = 1500;  // for the slowest, a tip

void PumpFor(DWORD milliseconds) {
    const DWORD start = WindowTime();
    do {
        MSG message;
        while (PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE)) DispatchMessageW(&message);
        Sleep(10);
    } while (WindowTime() - start < milliseconds);
}

void Mouse(HWND window, int x, int y, UINT message) {
    POINT point{x, y};
    ClientToScreen(window, &point);
    InjectMouse({.message = message, .point = point, .wheel = 0, .topLevel = GetAncestor(window, GA_ROOT)});
}

void Click(HWND window, int x, int y) {
    for (const UINT message : {WM_MOUSEMOVE, WM_LBUTTONDOWN, WM_LBUTTONUP}) Mouse(window, x, y, message);
}

}  // namespace

bool SaveGalleryPictures(const std::wstring& folder) {
    CGalleryDialog gallery;
    if (!gallery.Create(nullptr)) return false;
    gallery.ShowWindow(SW_SHOW);
    bool saved = SaveWindowAsPng(gallery, folder + L"/Gallery.png");
    // What has opened is the highest window.
    const auto savePopup = [&](LPCWSTR name) {
        const HWND popup = GetWindow(gallery, GW_HWNDLAST);
        saved &= popup != gallery && SaveWindowAsPng(popup, folder + name);
    };

    const HWND combo = gallery.GetDlgItem(BusCombo);
    SendMessageW(combo, CB_SHOWDROPDOWN, TRUE, 0);
    savePopup(L"/GalleryList.png");
    SendMessageW(combo, CB_SHOWDROPDOWN, FALSE, 0);

    const HWND date = gallery.GetDlgItem(DatePicker);
    RECT field;
    GetClientRect(date, &field);
    Click(date, field.right - 8, field.bottom / 2);
    PumpFor(0);
    savePopup(L"/GalleryCalendar.png");
    Click(date, field.right - 8, field.bottom / 2);
    PumpFor(0);

    LayerTimer whileOpen;
    whileOpen.Start(100, [&] {
        savePopup(L"/GalleryMenu.png");
        InjectKey({.key = VK_ESCAPE, .down = true});
        whileOpen.Stop();
    });
    SendMessageW(gallery, WM_COMMAND, MenuButton, reinterpret_cast<LPARAM>(gallery.GetDlgItem(MenuButton)));

    Mouse(gallery.GetDlgItem(Toolbar), 10, 10, WM_MOUSEMOVE);
    PumpFor(longEnough);
    savePopup(L"/GalleryTip.png");
    return saved;
}
