// The whole system at work: a person sets up an actuator, opens its valve and watches it, and keeps what it
// has recorded. The pages are used by mouse and keys only.

#include "frame/app/OperatorTest.h"
#include "platform/com/ClassObject.h"
#include "platform/com/HeldLocks.h"
#include "platform/system/File.h"
#include "platform/system/Module.h"
#include "platform/window/SystemValues.h"

namespace {

using testing::HasSubstr;

class Workday : public OperatorTest {
protected:
    // What the chart of the observe page has of the position, from the oldest on.
    std::vector<double> Trace() {
        IPlotPtr plot;
        const HWND page = GetParent(Find(Observe, L"Actuator moving"));
        for (HWND window = GetWindow(page, GW_CHILD); window && !plot;
             window = GetWindow(window, GW_HWNDNEXT)) {
            plot = Display<IPlot>(window);
        }
        IPlotChannelPtr channel;
        plot->GetChannelByName(_bstr_t(L"position_feedback").GetBSTR(), &channel);
        LONG count = 0;
        channel->GetSampleCount(&count);
        std::vector<double> samples(static_cast<std::size_t>(count));
        DATE time = 0;
        for (LONG i = 0; i < count; ++i) channel->GetSample(i, &time, &samples[static_cast<std::size_t>(i)]);
        return samples;
    }
    std::string ReadFile() {
        std::string bytes;
        EXPECT_EQ(ReadWholeFile(*fileName, bytes), 0u) << ToUtf8(*fileName);
        return bytes;
    }
};

}  // namespace

TEST_F(Workday, FromTheDeadbandToTheStoredDataSet) {
    ASSERT_TRUE(session->StartNew());
    ASSERT_TRUE(session->Connect());
    ASSERT_TRUE(Run(Transfer::Upload));

    // A new deadband.
    OpenPage(Offline);
    Choose(Offline, L"Positioning");
    Replace(Behind(Offline, L"Deadband", 2), L"6.5");
    ClickOn(Offline, L"OK");
    ASSERT_TRUE(Wait([this] { return !Dtm().IsOpen(Offline); }));
    ASSERT_TRUE(Run(Transfer::Download));
    EXPECT_EQ(Device().Read(0, 3), Actuator::Bytes{65});

    // The valve opens and is stopped on its way.
    OpenPage(Observe);
    OpenPage(Control);
    ClickOn(Control, L"Open");
    Pass(8);
    EXPECT_GT(Position(), 20);
    const std::vector<double> trace = Trace();
    EXPECT_GE(trace.size(), 2u);
    EXPECT_TRUE(std::ranges::is_sorted(trace));
    EXPECT_GT(trace.back(), 10);
    EXPECT_EQ(Toggle(Observe, L"Actuator moving"), L"Yes");
    ClickOn(Control, L"Stop");
    Settle();
    const double stopped = Position();
    Pass(6);
    EXPECT_EQ(Position(), stopped);
    EXPECT_EQ(Trace().back(), stopped);
    EXPECT_EQ(Toggle(Observe, L"Actuator moving"), L"No");

    // It goes to a position, and the page knows when it is there.
    GoTo(50);
    Pass(2);
    EXPECT_FALSE(IsWindowEnabled(Track()));
    Pass(12);
    EXPECT_EQ(Position(), 50);
    EXPECT_TRUE(IsWindowEnabled(Track()));
    EXPECT_EQ(Toggle(Observe, L"Actuator moving"), L"No");
    EXPECT_TRUE(ClosePage(Control));
    EXPECT_TRUE(ClosePage(Observe));

    // What it has measured meanwhile is shown and saved.
    OpenPage(Torque);
    std::string profile;
    for (BYTE index = 44; index < 55; ++index) {
        const std::wstring torque = std::to_wstring(ToNumber(Device().Read(0, index)));
        EXPECT_TRUE(Find(Torque, torque)) << ToUtf8(torque);
        profile += ";" + ToUtf8(torque);
    }
    fileName = session->GetPath(L"Torque.csv");
    ClickOn(Torque, L"Save data");
    const std::string record = ReadFile();
    EXPECT_EQ(std::ranges::count(record, '\n'), 12);
    EXPECT_THAT(record, HasSubstr("\r\nMeasured Opening Torque" + profile + "\r\n"));
    EXPECT_TRUE(ClosePage(Torque));

    OpenPage(Eeprom);
    fileName = session->GetPath(L"Valve.ucf");
    ClickOn(Eeprom, L"Browse...");
    ClickOn(Eeprom, L"Upload from device");
    EXPECT_TRUE(Wait([this] { return Find(Eeprom, L"Back") != nullptr; }));
    EXPECT_TRUE(Wait([this] { return Find(Eeprom, FromUtf8(ReadFile())) != nullptr; }));
    EXPECT_TRUE(ClosePage(Eeprom));

    // The next day.
    ASSERT_TRUE(session->Save());
    Dtm().End();
    ASSERT_TRUE(session->Load());
    OpenPage(Offline);
    Choose(Offline, L"Positioning");
    EXPECT_EQ(TextOf(Behind(Offline, L"Deadband", 2)), L"6.5");
    EXPECT_TRUE(ClosePage(Offline));
    ExpectNothingLeft();
}
