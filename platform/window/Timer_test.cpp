#include "platform/window/Timer.h"

#include "platform/window/WindowTest.h"

namespace {

class TimerTest : public WindowTest {
protected:
    std::vector<std::uintptr_t> ticks;
    TestWindow window{{}, [this](UINT message, WPARAM wParam, LPARAM) -> std::optional<LRESULT> {
                          if (message == WM_TIMER) ticks.push_back(wParam);
                          return {};
                      }};
};

TEST_F(TimerTest, TicksComeInTimeAndLateOnesAreOne) {
    SetTimer(window, 1, 100, nullptr);
    SetTimer(window, 2, 250, nullptr);
    Advance(500);
    EXPECT_EQ(ticks, (std::vector<std::uintptr_t>{1, 1, 2, 1, 1, 1, 2}));

    ticks.clear();
    clock.Advance(1000);
    PumpMessages();
    EXPECT_EQ(ticks, (std::vector<std::uintptr_t>{1, 2}));
}

TEST_F(TimerTest, KillingDropsATickThatIsDueAndSettingAgainStartsAnew) {
    SetTimer(window, 1, 100, nullptr);
    Advance(90);
    SetTimer(window, 1, 100, nullptr);
    Advance(90);
    EXPECT_TRUE(ticks.empty());
    clock.Advance(100);
    EXPECT_TRUE(KillTimer(window, 1));
    EXPECT_FALSE(KillTimer(window, 1));
    PumpMessages();
    EXPECT_TRUE(ticks.empty());
}

TEST_F(TimerTest, TheLayersOwnTimersReachNoWindow) {
    SetTimer(window, 1, 10000, nullptr);
    LayerTimer timer;
    int worked = 0;
    timer.Start(50, [&] {
        if (++worked == 2) timer.Stop();
    });
    Advance(500);
    EXPECT_EQ(worked, 2);
    EXPECT_TRUE(ticks.empty());
}

}  // namespace
