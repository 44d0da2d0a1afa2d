#include "frame/app/Tour.h"

#include "frame/app/AppTest.h"

namespace {

using testing::AllOf;
using testing::HasSubstr;
using testing::Not;

class TourTest : public AppTest {
protected:
    struct Result {
        bool success;
        std::string text;
    };

    Result Run(bool isTerminal, const std::function<bool(Tour&)>& work) {
        const std::unique_ptr<std::FILE, decltype(&std::fclose)> file(std::tmpfile(), &std::fclose);
        StepReport report(file.get(), isTerminal);
        const bool success = work(*std::make_unique<Tour>(*session, report));
        std::rewind(file.get());
        std::string text(100000, 0);
        text.resize(std::fread(text.data(), 1, text.size(), file.get()));
        return {success, text};
    }
};

}  // namespace

TEST_F(TourTest, GoesThroughTheWorkOfADtm) {
    ASSERT_TRUE(session->StartNew());
    const auto [success, text] = Run(false, [](Tour& tour) { return tour.Run(); });
    EXPECT_TRUE(success) << text;
    EXPECT_THAT(text,
                AllOf(HasSubstr("identity confirmed"), HasSubstr("Deadband 2.5 % -> 6.5 %"),
                      HasSubstr("record 3: 25 -> 65"), HasSubstr("Valve 12.dfg"), HasSubstr("Valve 12.ucf"),
                      HasSubstr("opened again: Deadband 6.5 %"), Not(HasSubstr("\r"))));
    EXPECT_TRUE(std::filesystem::exists(nativeFolder + "/Valve 12.ucf"));
}

TEST_F(TourTest, EndsWithTheMessageOfTheDtmWhenAStepFails) {
    ASSERT_TRUE(session->StartNew());
    session->GetChannel().actuator.SetCard("other");
    const auto [success, text] = Run(true, [](Tour& tour) { return tour.Run(); });
    EXPECT_FALSE(success);
    EXPECT_THAT(text,
                AllOf(HasSubstr("connect"), HasSubstr("Connected actuator: "), Not(HasSubstr("upload"))));
}
