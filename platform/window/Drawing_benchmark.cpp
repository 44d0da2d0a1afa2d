// Paints a window of 1280 x 1024 with 400 texts and frames anew, beside filling a picture of that size once.
//
//     cmake --build --preset default --target window_benchmark && build/default/bin/window_benchmark

#include <benchmark/benchmark.h>

#include "platform/window/Image.h"
#include "platform/window/Painting.h"

namespace {

constexpr RECT whole{0, 0, 1280, 1024};

LRESULT PaintForm(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    // What is not painting goes to the default procedure, which also erases the background with
    // the class brush.
    if (message != WM_PAINT) return DefWindowProcW(window, message, wParam, lParam);
    PAINTSTRUCT paint;
    const HDC dc = BeginPaint(window, &paint);
    SelectObject(dc, GetStockObject(DEFAULT_GUI_FONT));
    SetBkMode(dc, TRANSPARENT);
    for (int i = 0; i < 400; ++i) {
        // Ten columns of 125 and forty rows of 25 fill 1250 x 1000. The last field, 399, starts at
        // 1125, 975 and still lies inside the window.
        const int x = i % 10 * 125;
        const int y = i / 10 * 25;
        RECT field{x + 2, y + 2, x + 122, y + 23};
        FrameRect(dc, &field, GetSysColorBrush(COLOR_BTNSHADOW));
        const std::wstring text = L"Parameter " + std::to_wstring(i);
        // Centring and the end dots make the text's width count, so measuring is timed along with
        // drawing.
        DrawTextW(dc, text.c_str(), -1, &field, DT_SINGLELINE | DT_VCENTER | DT_CENTER | DT_END_ELLIPSIS);
    }
    EndPaint(window, &paint);
    return 0;
}

void FillPicture(benchmark::State& state) {
    const HDC dc = CreateCompatibleDC(nullptr);
    const HBITMAP bitmap = CreateCompatibleBitmap(dc, whole.right, whole.bottom);
    SelectObject(dc, bitmap);
    for (auto _ : state) FillRect(dc, &whole, GetSysColorBrush(COLOR_BTNFACE));
    // The context goes first, because a bitmap cannot be deleted while it is selected into one.
    DeleteDC(dc);
    DeleteObject(bitmap);
}
BENCHMARK(FillPicture)->Unit(benchmark::kMillisecond);

void PaintWindow(benchmark::State& state) {
    WNDCLASSEXW form;
    form.lpfnWndProc = &PaintForm;
    form.lpszClassName = L"Form";
    form.hbrBackground = GetSysColorBrush(COLOR_BTNFACE);
    RegisterClassExW(&form);
    const HWND window = CreateWindowExW(0, L"Form", nullptr, WS_VISIBLE, 0, 0, whole.right, whole.bottom,
                                        nullptr, nullptr, nullptr, nullptr);
    for (auto _ : state) {
        // TRUE has the background erased again in each round, so a round holds a fill of the whole
        // window as well. UpdateWindow then paints at once, without a message loop.
        InvalidateRect(window, nullptr, TRUE);
        UpdateWindow(window);
    }
    DestroyWindow(window);
    UnregisterClassW(L"Form", nullptr);
}
BENCHMARK(PaintWindow)->Unit(benchmark::kMillisecond);

}  // namespace
