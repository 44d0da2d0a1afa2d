// A page of 150 parameters: opening it, from the layout's text to the painted page with its values, and
// painting all of it anew. A person notices the first from 100 ms on, the second from 16 ms on.
//
//     cmake --build --preset default --target page_benchmark && build/default/bin/page_benchmark

#include <benchmark/benchmark.h>

#include "dtm/runtime/ComApartment.h"
#include "platform/window/Painting.h"
#include "ui/framework/SharedIcons.h"
#include "ui/framework/areas/NavigationArea.h"
#include "ui/framework/testing/TestController.h"
#include "ui/framework/views/CustomControlFactory.h"
#include "ui/framework/views/LayoutDescriptionParser.h"

namespace {

class Page {
public:
    Page() {
        CSharedIcons::AddRef();
        controller_.hostWindow = host_;
        controller_.navigationArea = &navigation_;
        controller_.SetCustomControlFactory(&factory_);
        for (int i = 0; i < 150; ++i) {
            const std::wstring tag = L" tag='" + std::to_wstring(i) + L"'";
            const bool isChoice = i % 3 == 0;
            layout_ += (isChoice ? L"<FdtCustomComboBoxControl" : L"<FdtNumericControl") + tag + L"/>";
            values_ +=
                L"<ControlData" + tag +
                L" label='Parameter' tooltip='What it does' value='1' unit='%' valueType='EUInt16'>" +
                (isChoice ? L"<ChoiceCollection><Choice caption='Off' tag='0'/><Choice caption='On' tag='1'/>"
                            L"</ChoiceCollection>"
                          : L"<Validator type='numericRange' min='0' max='100'/>") +
                L"</ControlData>";
        }
        layout_ =
            L"<UILayoutDescription><ApplicationArea enableIconTooltip='1'><GenericView viewId='1' "
            L"layoutManager='SingleColumnLayout'>" +
            layout_ + L"</GenericView></ApplicationArea></UILayoutDescription>";
        values_ = L"<ViewData>" + values_ + L"</ViewData>";
    }
    ~Page() {
        controller_.RemoveAllViews();
        DestroyWindow(host_);
        CSharedIcons::Release();
    }

    void Open() {
        CLayoutDescriptionParser(controller_).Parse(layout_);
        SetWindowPos(GetWindow(), nullptr, 0, 0, 800, 600, SWP_SHOWWINDOW);
        controller_.SetViewState(1, values_);
        Paint(RDW_ALLCHILDREN | RDW_UPDATENOW);
    }
    void PaintAnew() { Paint(RDW_INVALIDATE | RDW_ERASE | RDW_FRAME | RDW_ALLCHILDREN | RDW_UPDATENOW); }

private:
    HWND GetWindow() { return controller_.FindView(1)->GetWindowHandle(); }
    void Paint(UINT flags) { RedrawWindow(GetWindow(), nullptr, nullptr, flags); }

    ComApartment apartment_;
    const HWND host_ = CreateWindowExW(0, L"#32770", nullptr, WS_VISIBLE, 0, 0, 800, 600, nullptr, nullptr,
                                       nullptr, nullptr);
    CNavigationArea navigation_;
    CCustomControlFactory factory_;
    TestController controller_;
    std::wstring layout_;
    std::wstring values_;
};

void OpenPage(benchmark::State& state) {
    Page page;
    for (auto _ : state) page.Open();
}
BENCHMARK(OpenPage)->Unit(benchmark::kMillisecond);

void PaintPage(benchmark::State& state) {
    Page page;
    page.Open();
    for (auto _ : state) page.PaintAnew();
}
BENCHMARK(PaintPage)->Unit(benchmark::kMillisecond);

}  // namespace
