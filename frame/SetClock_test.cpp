// Somebody sets the computer's clock while the DTM works.

#include <atomic>
#include <filesystem>
#include <gmock/gmock.h>
#include <sys/syscall.h>
#include <time.h>
#include <unistd.h>

#include "frame/testing/ActuatorDtmHost.h"
#include "interfaces/ActuatorParameters.h"
#include "interfaces/PlendorSatellite.h"
#include "interfaces/Quorvane.h"
#include "interfaces/UINotifications.h"

namespace {

// Atomic because the DTM's worker may ask for the time while a test or a request handler moves the
// clock.
std::atomic<time_t> change = 0;  // of the clock, in seconds

}  // namespace

// All modules of this program ask these for the time.
extern "C" int clock_gettime(clockid_t clock, timespec* time) noexcept {
    // Goes straight to the kernel, as a call of clock_gettime would end up in this function again.
    const auto result = static_cast<int>(syscall(SYS_clock_gettime, clock, time));
    // Other clocks, such as the monotonic one, run on undisturbed, just as when somebody sets the
    // computer's clock.
    if (clock == CLOCK_REALTIME) time->tv_sec += change;
    return result;
}
// Takes the time from the function above, so both ways of asking are shifted by the same amount.
extern "C" time_t time(time_t* time) noexcept {
    timespec now{};
    clock_gettime(CLOCK_REALTIME, &now);
    if (time) *time = now.tv_sec;
    return now.tv_sec;
}

namespace {

class SetClock : public testing::Test {
protected:
    // The shift is global and would otherwise carry over into the next test.
    ~SetClock() override { change = 0; }

    ActuatorDtmHost host;
    HostedDtm& dtm = host.dtm;
};

}  // namespace

TEST_F(SetClock, MakesNoValueOlder) {
    constexpr LONG online = 2;
    ASSERT_TRUE(host.Connect());
    dtm.As<IParameterAccess>()->RequestParameterRead(online, _bstr_t(L"Vintrel.UICtrl").GetBSTR(),
                                                     ActuatorParameter::position, VARIANT_FALSE);
    ASSERT_TRUE(host.WaitForWorker());
    for (const int hours : {0, 1, -1}) {
        // Set from zero and not added up: the value read at the start is looked at with the clock
        // unchanged, one hour ahead and one hour behind.
        change = hours * 3600;
        LONG type = 0;
        _bstr_t description;
        dtm.As<IParameterAccess>()->GetParameterDescription(online, ActuatorParameter::position, &type,
                                                            description.GetAddress());
        EXPECT_THAT(description.str(), testing::HasSubstr(L"available=\"1\"")) << hours;
    }
}

TEST_F(SetClock, LeavesTheProgressOfALogAsItIs) {
    constexpr wchar_t id[] = L"PemrithExtract.UICtrl.Upload";
    constexpr BYTE status = 4;
    host.channel->actuator.SetType(17);  // builds its log on request
    const auto page = host.Open(1002, id);
    ASSERT_TRUE(host.Connect());
    host.channel->onRequest = [](DeviceRequest& request) {
        // Adds up: three such requests put the clock back by 10800 seconds in the middle of the
        // upload.
        if (request.slot == 2 && request.index == status) change -= 3600;
    };
    const std::filesystem::path folder = std::filesystem::path(testing::TempDir()) / "SetClock";
    std::filesystem::create_directories(folder);
    ASSERT_TRUE(
        dtm.Ask(&ITalvexActuatorDTMAccess::UploadDataloggerRequest, L"C:" + (folder / "log.dfg").wstring()));
    ASSERT_TRUE(host.WaitForWorker(20000));
    std::filesystem::remove_all(folder);
    int last = 0;
    for (const auto& [kind, text] : page->allUpdates) {
        if (kind != UI_NOTIFY_DATALOGGER_PROGRESS) continue;
        const int progress = std::stoi(text);
        EXPECT_GE(progress, last);
        last = progress;
    }
    // Also shows that progress was reported at all, as last starts at 0.
    EXPECT_EQ(last, 230);
}
