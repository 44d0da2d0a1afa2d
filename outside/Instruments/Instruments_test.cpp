#include <gmock/gmock.h>

#include "interfaces/Plot.h"
#include "platform/atl/AxWindow.h"
#include "platform/com/Apartment.h"
#include "platform/com/ComError.h"
#include "platform/system/Clock.h"
#include "platform/system/Module.h"
#include "platform/window/Image.h"
#include "platform/window/Picture.h"
#include "platform/window/WindowTest.h"

namespace {

HRESULT CallEntryPoint(const char* name) {
    const HMODULE module = LoadLibraryW(L"Instruments.dll");
    const auto function = reinterpret_cast<HRESULT (*)()>(GetProcAddress(module, name));
    const HRESULT result = function ? function() : E_NOTIMPL;
    FreeLibrary(module);
    return result;
}

// A page with one instrument in it, as a dialog holds it.
class InstrumentTest : public WindowTest {
protected:
    static constexpr SIZE size{200, 100};

    InstrumentTest() {
        CoInitialize(nullptr);
        EXPECT_EQ(CallEntryPoint("DllRegisterServer"), S_OK);
    }
    ~InstrumentTest() override {
        host_.DestroyWindow();
        EXPECT_EQ(CallEntryPoint("DllCanUnloadNow"), S_OK);
        EXPECT_EQ(CallEntryPoint("DllUnregisterServer"), S_OK);
        CoUninitialize();
    }

    template <class Interface>
    _com_ptr_t<Interface> Show(const std::wstring& name, std::string_view stored = {}) {
        host_.DestroyWindow();
        const DialogControl control{.properties = stored};
        host_ =
            CreateWindowExW(0, axHostClassName, name.c_str(), WS_CHILD | WS_VISIBLE, 0, 0, size.cx, size.cy,
                            page_, nullptr, AtlAxWinInit(), const_cast<DialogControl*>(&control));
        _com_ptr_t<Interface> instrument;
        host_.QueryControl(&instrument);
        return instrument;
    }
    template <class Interface>
    _com_ptr_t<Interface> Show(REFCLSID classId, std::string_view stored = {}) {
        return Show<Interface>(GuidToText(classId), stored);
    }
    HWND Inner() const { return host_.GetControlWindow(); }

    // What the instrument shows, pixel by pixel.
    std::vector<COLORREF> Picture() const {
        const HDC dc = CreateCompatibleDC(nullptr);
        const HBITMAP bitmap = CopyWindowPicture(page_);
        SelectObject(dc, bitmap);
        std::vector<COLORREF> pixels;
        for (int y = 0; y < size.cy; ++y) {
            for (int x = 0; x < size.cx; ++x) pixels.push_back(GetPixel(dc, x, y));
        }
        DeleteDC(dc);
        DeleteObject(bitmap);
        return pixels;
    }
    // From the bottom up.
    int HeightOf(COLORREF color, int x) const {
        const std::vector<COLORREF> pixels = Picture();
        int height = 0;
        while (height < size.cy &&
               pixels[static_cast<std::size_t>((size.cy - 1 - height) * size.cx + x)] == color)
            ++height;
        return height;
    }

private:
    TestWindow page_{{.rect = {0, 0, size.cx, size.cy}}};
    CAxWindow host_;
};

// As pages call the chart.
_variant_t CallByName(IDispatch* object, std::wstring name, _variant_t argument) {
    LPWSTR names = name.data();
    DISPID id = 0;
    _com_util_CheckError(object->GetIDsOfNames(GUID_NULL, &names, 1, 0x0800, &id));
    DISPPARAMS arguments{.rgvarg = &argument, .cArgs = 1};
    _variant_t result;
    _com_util_CheckError(object->Invoke(id, GUID_NULL, 0x0800, DISPATCH_METHOD, &arguments,
                                        result.GetAddress(), nullptr, nullptr));
    return result;
}

DATE Now() {
    SYSTEMTIME time;
    DATE date = 0;
    GetLocalTime(&time);
    SystemTimeToVariantTime(&time, &date);
    return date;
}

}  // namespace

TEST_F(InstrumentTest, TakesItsStoredSettings) {
    const auto spectrum = Show<ISpectrumDisplay>(
        CLSID_TiSpectrumDisplay, "BarCount=11\nBarColor=0x2222AC\nScaleMinimum=-0.5\nScaleMaximum=100\n");
    LONG count = 0;
    OLE_COLOR color = 0;
    double minimum = 0, maximum = 0;
    spectrum->GetBarCount(&count);
    spectrum->GetBarColor(&color);
    spectrum->GetScaleMinimum(&minimum);
    spectrum->GetScaleMaximum(&maximum);
    EXPECT_EQ(count, 11);
    EXPECT_EQ(color, 0x2222ACu);
    EXPECT_EQ(minimum, -0.5);
    EXPECT_EQ(maximum, 100);

    for (const char* wrong : {"BarCount", "BarCount=", "BarCount=11 bars", "BarCount=1001", "BarCount=-1",
                              "Bars=11", "ScaleMaximum=nan"}) {
        EXPECT_FALSE(Show<ISpectrumDisplay>(CLSID_TiSpectrumDisplay, wrong)) << wrong;
    }
    EXPECT_TRUE(Show<ILinearGauge>(CLSID_TiLinearGauge, "PositionMaximum=120\nLowerLimit=40\nActive=0"));
    EXPECT_TRUE(Show<ILedRound>(CLSID_TiLedRound, "On=1\nGlossy=0"));
}

TEST_F(InstrumentTest, ShowsWhatIsSet) {
    const auto led = Show<ILedRound>(ledRoundProgId);
    std::vector<std::vector<COLORREF>> seen{Picture()};
    led->SetOn(VARIANT_TRUE);
    seen.push_back(Picture());
    led->SetOnColor(RGB(255, 0, 0));
    seen.push_back(Picture());
    led->SetGlossy(VARIANT_TRUE);
    seen.push_back(Picture());

    const auto toggle = Show<ISwitchToggle>(CLSID_TiSwitchToggle);
    seen.push_back(Picture());
    toggle->SetOn(VARIANT_TRUE);
    seen.push_back(Picture());
    toggle->SetKnobWidth(40);
    seen.push_back(Picture());

    const auto gauge = Show<ILinearGauge>(CLSID_TiLinearGauge);
    seen.push_back(Picture());
    gauge->SetPosition(60);
    seen.push_back(Picture());
    gauge->SetColor(0x2222AC);
    seen.push_back(Picture());
    gauge->SetPositionMaximum(120);
    seen.push_back(Picture());
    gauge->SetLowerLimit(40);
    seen.push_back(Picture());
    gauge->SetActive(0);
    seen.push_back(Picture());

    const auto value = Show<ISevenSegmentAnalog>(CLSID_TiSevenSegmentAnalog);
    for (const double number : {0.0, 12.3, -4.5, 1e9}) {
        value->SetValue(number);
        seen.push_back(Picture());
    }
    value->SetSegmentColor(0);  // no value
    seen.push_back(Picture());

    for (std::size_t i = 0; i < seen.size(); ++i) {
        EXPECT_EQ(std::ranges::count(seen, seen[i]), 1) << "picture " << i;
    }
}

TEST_F(InstrumentTest, RoundsValuesAndMarksThoseWithoutRoom) {
    const auto value = Show<ISevenSegmentAnalog>(CLSID_TiSevenSegmentAnalog);
    value->SetSize(68, 28);
    const auto seen = [&](double number) {
        value->SetValue(number);
        return Picture();
    };
    EXPECT_EQ(seen(12.34), seen(12.3));
    EXPECT_EQ(seen(-0.04), seen(0));
    EXPECT_NE(seen(-100), seen(100));
    EXPECT_EQ(seen(1e9), seen(-1e300));
    EXPECT_EQ(seen(1e9), seen(std::numeric_limits<double>::quiet_NaN()));
}

TEST_F(InstrumentTest, KeepsTheSizeThatItWasGiven) {
    const auto led = Show<ILedRound>(CLSID_TiLedRound);
    LONG width = 0, height = 0;
    led->GetSize(&width, &height);
    EXPECT_EQ(width, size.cx);
    EXPECT_EQ(led->SetSize(-1, 16), E_INVALIDARG);
    led->SetSize(16, 12);
    MoveWindow(GetParent(Inner()), 0, 0, 50, 50, TRUE);
    led->GetSize(&width, &height);
    EXPECT_EQ(width, 16);
    EXPECT_EQ(height, 12);
    RECT client;
    GetClientRect(Inner(), &client);
    EXPECT_EQ(client.right, 16);
}

TEST_F(InstrumentTest, DrawsBarsToScale) {
    constexpr COLORREF red = 0x2222AC;
    const auto spectrum = Show<ISpectrumDisplay>(CLSID_TiSpectrumDisplay);
    spectrum->SetBarCount(2);
    spectrum->SetBarWidth(100);
    spectrum->SetBarSpacing(0);
    spectrum->SetBarColor(red);
    spectrum->SetScaleMaximum(120);
    spectrum->SetBarValue(0, 30);
    spectrum->SetBarValue(1, 1000);
    EXPECT_EQ(spectrum->Refresh(), S_OK);
    EXPECT_EQ(HeightOf(red, 50), size.cy / 4);
    EXPECT_EQ(HeightOf(red, 150), size.cy);

    double value = 0;
    EXPECT_EQ(spectrum->SetBarValue(2, 1), E_INVALIDARG);
    EXPECT_EQ(spectrum->GetBarValue(-1, &value), E_INVALIDARG);
    spectrum->SetBarCount(3);
    EXPECT_EQ(spectrum->GetBarValue(0, &value), S_OK);
    EXPECT_EQ(value, 30);
}

TEST_F(InstrumentTest, ChartsSamplesOfNamedChannels) {
    const auto plot = Show<IPlot>(plotProgId);
    for (int i = 0; i < 2; ++i) EXPECT_EQ(plot->AddChannel(), S_OK);
    const IPlotChannelPtr torque(
        static_cast<IDispatch*>(CallByName(plot, L"GetChannelByName", L"Channel 2").pdispVal));
    ASSERT_TRUE(torque);
    torque->SetName(_bstr_t(L"torque").GetBSTR());
    torque->SetColor(RGB(255, 0, 0));
    EXPECT_THROW(CallByName(plot, L"GetChannelByName", L"Channel 2"), _com_error);
    EXPECT_THROW(CallByName(plot, L"AddYNow", 1.0), _com_error);

    IPlotAxisPtr time;
    plot->GetTimeAxis(0, &time);
    EXPECT_EQ(time->SetSpan(0), E_INVALIDARG);
    time->SetSpan(1.0 / 288);
    const auto empty = Picture();
    const DATE before = Now() - 1.0 / 86400;
    CallByName(torque, L"AddYNow", 40.0);
    CallByName(torque, L"AddYNow", 60.0);
    const DATE after = Now() + 1.0 / 86400;

    LONG count = 0;
    DATE sampled = 0;
    double value = 0;
    torque->GetSampleCount(&count);
    ASSERT_EQ(count, 2);
    torque->GetSample(1, &sampled, &value);
    EXPECT_EQ(value, 60);
    EXPECT_GT(sampled, before);
    EXPECT_LT(sampled, after);
    const auto drawn = Picture();
    EXPECT_TRUE(std::ranges::count(drawn, RGB(255, 0, 0)) > std::ranges::count(empty, RGB(255, 0, 0)));

    torque->SetVisible(VARIANT_FALSE);
    torque->SetVisibleInLegend(VARIANT_FALSE);
    EXPECT_EQ(std::ranges::count(Picture(), RGB(255, 0, 0)), 0);
}

TEST_F(InstrumentTest, ChartDrawsNothingOverAGap) {
    const auto lengthOfLine = [&](DATE pause) {
        const auto plot = Show<IPlot>(plotProgId);
        plot->AddChannel();
        IPlotChannelPtr channel;
        plot->GetChannelByName(_bstr_t(L"Channel 1").GetBSTR(), &channel);
        channel->SetColor(RGB(255, 0, 0));
        channel->SetVisibleInLegend(VARIANT_FALSE);
        IPlotAxisPtr time;
        plot->GetTimeAxis(0, &time);
        time->SetSpan(100);
        for (const DATE day : {1.0, 4.0, 4 + pause, 7 + pause}) channel->AddXY(day, 50);
        return std::ranges::count(Picture(), RGB(255, 0, 0));
    };
    EXPECT_LT(lengthOfLine(80), lengthOfLine(3) + 3);
}

TEST_F(InstrumentTest, ChartForgetsWhatItsTimeAxisCannotShow) {
    const auto plot = Show<IPlot>(plotProgId);
    plot->AddChannel();
    IPlotChannelPtr channel;
    ASSERT_EQ(plot->GetChannelByName(_bstr_t(L"Channel 1").GetBSTR(), &channel), S_OK);
    IPlotAxisPtr time;
    plot->GetTimeAxis(0, &time);
    time->SetSpan(10);
    const auto countAfter = [&](DATE day) {
        EXPECT_EQ(channel->AddXY(day, 50), S_OK);
        LONG count = 0;
        channel->GetSampleCount(&count);
        return count;
    };
    EXPECT_EQ(countAfter(100), 1);
    EXPECT_EQ(countAfter(110), 2);
    EXPECT_EQ(countAfter(111), 2);
    EXPECT_EQ(countAfter(105), 1);  // the clock was put back
    EXPECT_EQ(channel->AddYNow(std::numeric_limits<double>::infinity()), E_INVALIDARG);
}

TEST_F(InstrumentTest, ChannelsMayOutliveTheirChart) {
    IPlotChannelPtr channel;
    {
        const auto plot = Show<IPlot>(plotProgId);
        plot->AddChannel();
        plot->GetChannelByName(_bstr_t(L"Channel 1").GetBSTR(), &channel);
    }
    Show<ILedRound>(CLSID_TiLedRound);  // the chart goes
    EXPECT_EQ(channel->SetColor(0), S_OK);
    EXPECT_EQ(channel->AddYNow(1), RPC_E_DISCONNECTED);
}
