#include "dtm/runtime/MessageDecoupler.h"

#include <gtest/gtest.h>
#include <memory>
#include <thread>
#include <vector>

#include "dtm/runtime/PumpingWait.h"

TEST(MessageDecoupler, DoesPostedWorkInOrderOnItsThread) {
    CMessageDecoupler decoupler;
    EXPECT_FALSE(decoupler.PostMessage([] { FAIL(); })) << "no window yet";
    EXPECT_FALSE(decoupler.PostReleaseMessage());

    ASSERT_TRUE(decoupler.CreateHiddenWindow([] { FAIL() << "nobody asked for the release"; }));
    std::vector<int> done;
    const auto here = std::this_thread::get_id();
    std::thread([&] {
        for (const int number : {1, 2, 3}) {
            EXPECT_TRUE(decoupler.PostMessage([&, number] {
                EXPECT_EQ(std::this_thread::get_id(), here);
                done.push_back(number);
                if (number == 1) throw 0;  // is logged and hurts nobody
            }));
        }
    }).join();
    EXPECT_TRUE(done.empty());
    PumpMessages();
    EXPECT_EQ(done, (std::vector<int>{1, 2, 3}));
}

TEST(MessageDecoupler, IsReleasedAfterTheMessageThatIsBeingHandled) {
    std::vector<std::string> log;
    auto decoupler = std::make_unique<CMessageDecoupler>();
    ASSERT_TRUE(decoupler->CreateHiddenWindow([&] {
        log.push_back("released");
        decoupler.reset();
    }));
    const auto pending = std::make_shared<int>();
    decoupler->PostMessage([&] {
        decoupler->PostReleaseMessage();
        decoupler->PostMessage([pending] { FAIL() << "came after the release"; });
        PumpMessages();  // ends the window under this very message
        EXPECT_FALSE(decoupler->PostMessage([] {}));
        log.push_back("handled");
    });
    PumpMessages();
    EXPECT_EQ(log, (std::vector<std::string>{"handled", "released"}));
    EXPECT_EQ(pending.use_count(), 1) << "dropped work is destroyed";
}

TEST(MessageDecoupler, MayEndInsideItsOwnWork) {
    auto decoupler = std::make_unique<CMessageDecoupler>();
    ASSERT_TRUE(decoupler->CreateHiddenWindow([] { FAIL() << "the owner has ended it"; }));
    decoupler->PostMessage([&] { decoupler.reset(); });
    decoupler->PostMessage([] { FAIL(); });
    PumpMessages();
    EXPECT_FALSE(decoupler);
}
