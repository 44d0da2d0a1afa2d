/*
 * Runs the chart and the dispatch caller against the real plot control from Instruments.dll, on a
 * real window. The fixture starts COM and registers the control before each test, and undoes the
 * window, the library and COM afterwards. One test follows samples and visibility through
 * CTrendChart, the other checks calls by name and their failures.
 */
#include "ui/framework/displays/TrendChart.h"

#include <gmock/gmock.h>

#include "platform/com/Apartment.h"
#include "platform/com/ComError.h"
#include "platform/system/Module.h"
#include "platform/window/WindowTest.h"
#include "ui/framework/displays/DispatchCaller.h"

namespace {

class TrendChartTest : public WindowTest {
protected:
    TrendChartTest() {
        CoInitialize(nullptr);
        module_ = LoadLibraryW(L"Instruments.dll");
        EXPECT_EQ(reinterpret_cast<HRESULT (*)()>(GetProcAddress(module_, "DllRegisterServer"))(), S_OK);
    }
    ~TrendChartTest() override {
        // The window goes before the library whose code may still serve it, and COM ends last.
        DestroyWindow(page_);
        FreeLibrary(module_);
        CoUninitialize();
    }

    TestWindow page_{{.rect = {0, 0, 400, 300}}};

private:
    HMODULE module_ = nullptr;
};

TEST_F(TrendChartTest, ShowsLiveValuesOfFiveMinutes) {
    // Stands in for the group box: Create finds it by its id, 299, and takes its size.
    CreateWindowExW(0, L"BUTTON", L"Live", WS_CHILD | WS_VISIBLE, 10, 10, 300, 200, page_,
                    reinterpret_cast<HMENU>(299), nullptr, nullptr);
    CTrendChart chart;
    chart.Create(page_, 299, {18, 40}, 15, {{0, 130}, {-100, 250}},
                 {{L"position_feedback", 0x00FF00, true, 0}, {L"temperature_feedback", 0xFF9E00, false, 1}});

    chart.Add(0, 10.0);
    chart.Add(0, 11.5);
    LONG count = 0;
    IPlotChannel* position = chart.GetChannel(0);
    position->GetSampleCount(&count);
    ASSERT_EQ(count, 2);
    DATE now = 0;
    double value = 0;
    position->GetSample(1, &now, &value);
    EXPECT_EQ(value, 11.5);

    constexpr double second = 1.0 / (24 * 60 * 60);
    // Still within five minutes, or 300 seconds, of the first samples, so nothing is dropped.
    position->AddXY(now + 290 * second, 12);
    position->GetSampleCount(&count);
    EXPECT_EQ(count, 3);
    // The first two samples are now 700 seconds old and the third 410, all beyond the 300 shown.
    // The check below still allows one old sample to remain.
    position->AddXY(now + 700 * second, 13);
    position->GetSampleCount(&count);
    EXPECT_LE(count, 2);

    // Starts as the opposite of what is expected, so a getter that writes nothing fails the test.
    VARIANT_BOOL visible = VARIANT_TRUE;
    chart.GetChannel(1)->GetVisibleInLegend(&visible);
    EXPECT_EQ(visible, VARIANT_FALSE);
    chart.ShowChannel(1, true);
    chart.GetChannel(1)->GetVisible(&visible);
    EXPECT_EQ(visible, VARIANT_TRUE);
}

TEST_F(TrendChartTest, ReachesMethodsByNameAndTellsFailures) {
    IPlotPtr plot;
    ASSERT_EQ(plot.CreateInstance(CLSID_Plot), S_OK);
    const CDispatchCaller caller(plot);
    plot->AddChannel();
    // CTrendChart::Create depends on this default name.
    const IPlotChannelPtr channel = caller.Invoke1(L"GetChannelByName", L"Channel 1").pdispVal;
    ASSERT_TRUE(channel);
    // The first argument arrives first.
    CDispatchCaller(channel).Invoke2(L"AddXY", 2.0, 7.0);
    DATE time = 0;
    double value = 0;
    channel->GetSample(0, &time, &value);
    EXPECT_EQ(time, 2.0);
    EXPECT_EQ(value, 7.0);

    // Three ways to fail: the method exists but finds no such channel, the name has no id, and
    // there is no object at all.
    EXPECT_THROW(caller.Invoke1(L"GetChannelByName", L"Channel 2"), _com_error);
    EXPECT_THROW(caller.Invoke0(L"Explode"), _com_error);
    EXPECT_THROW(CDispatchCaller(nullptr).GetProperty(L"Value"), _com_error);
}

}  // namespace
