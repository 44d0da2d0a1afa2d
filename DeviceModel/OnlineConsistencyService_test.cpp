#include "DeviceModel/OnlineConsistencyService.h"

#include "DeviceModel/NumericParameter.h"
#include "DeviceModel/ServiceTest.h"

namespace {

using testing::ElementsAre;

class CountingUpdater : public CUpdaterBase {
public:
    explicit CountingUpdater(int& count) : CUpdaterBase(nullptr, nullptr, nullptr), count_(count) {}
    void UpdateOnChange() override { ++count_; }
    void UpdateOnRefresh() override {}

private:
    int& count_;
};

class OnlineConsistencyTest : public ModelTest {
protected:
    OnlineConsistencyTest() {
        for (const LONG id : {4, 5, 6, 7}) {
            CNumericParameter* parameter = factory.CreateNumericParameter(id, L"", ValueType::UInt8);
            if (id != 7) parameter->AddUpdater(std::make_unique<CountingUpdater>(updates));
        }
    }

    ScriptedCommunication device;
    NotedFrame frame;
    int updates = 0;
    COnlineConsistencyService service{device, online, frame, notifications};
};

}  // namespace

TEST_F(OnlineConsistencyTest, ReadsWhatTheRulesOfTheDeviceDependOn) {
    EXPECT_FALSE(service.IsConsistent());
    EXPECT_TRUE(service.CreateConsistentOnlineDataSet(false));
    EXPECT_TRUE(service.IsConsistent());
    EXPECT_THAT(device.log, ElementsAre(L"4", L"5", L"6"));
    EXPECT_EQ(updates, 3);
    EXPECT_THAT(frame.progress, ElementsAre(L"0", L"33", L"66", L"100", L"100", L"100 hidden"));

    device.log.clear();
    service.SetReadMode(1);
    EXPECT_TRUE(service.CreateConsistentOnlineDataSet(false));
    EXPECT_EQ(device.log.size(), 4u);
}

TEST_F(OnlineConsistencyTest, EndsAtAFailureAndAtACancel) {
    device.onRead = [](LONG id) {
        if (id == 5) throw std::runtime_error("no answer");
    };
    service.SetConsistent();
    EXPECT_FALSE(service.CreateConsistentOnlineDataSet(false));
    EXPECT_FALSE(service.IsConsistent());
    EXPECT_EQ(updates, 0);

    device.log.clear();
    device.onRead = [&](LONG) { service.Cancel(); };
    EXPECT_FALSE(service.CreateConsistentOnlineDataSet(false));
    EXPECT_THAT(device.log, ElementsAre(L"4"));

    // A cancel before a run ends it at its start, and that one only.
    device.log.clear();
    device.onRead = nullptr;
    service.Cancel();
    EXPECT_FALSE(service.CreateConsistentOnlineDataSet(false));
    EXPECT_THAT(device.log, ElementsAre());
    EXPECT_TRUE(service.CreateConsistentOnlineDataSet(false));
}
