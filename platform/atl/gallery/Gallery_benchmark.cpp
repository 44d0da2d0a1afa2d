// Paints the whole gallery anew, beside filling a picture of its size once.
//
//     cmake --build --preset default --target gallery_benchmark && build/default/bin/gallery_benchmark

#include <benchmark/benchmark.h>

#include "platform/atl/gallery/GalleryDialog.h"
#include "platform/com/Apartment.h"
#include "platform/com/ClassObject.h"

namespace {

class Gallery {
public:
    Gallery() {
        CoInitialize(nullptr);
        RegisterModule(CGalleryDialog::instruments);
        dialog_.Create(nullptr);
        dialog_.ShowWindow(SW_SHOW);
    }
    ~Gallery() {
        dialog_.DestroyWindow();
        CoUninitialize();
    }

    CWindow& Window() { return dialog_; }

private:
    CGalleryDialog dialog_;
};

void FillPicture(benchmark::State& state) {
    Gallery gallery;
    RECT client;
    gallery.Window().GetClientRect(&client);
    const HDC dc = CreateCompatibleDC(nullptr);
    const HBITMAP bitmap = CreateCompatibleBitmap(dc, client.right, client.bottom);
    SelectObject(dc, bitmap);
    for (auto _ : state) FillRect(dc, &client, GetSysColorBrush(COLOR_BTNFACE));
    DeleteDC(dc);
    DeleteObject(bitmap);
}
BENCHMARK(FillPicture)->Unit(benchmark::kMillisecond);

void PaintGallery(benchmark::State& state) {
    Gallery gallery;
    for (auto _ : state) {
        RedrawWindow(gallery.Window(), nullptr, nullptr,
                     RDW_INVALIDATE | RDW_ERASE | RDW_FRAME | RDW_ALLCHILDREN | RDW_UPDATENOW);
    }
}
BENCHMARK(PaintGallery)->Unit(benchmark::kMillisecond);

}  // namespace
