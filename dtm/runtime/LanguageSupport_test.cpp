#include "dtm/runtime/LanguageSupport.h"

#include <filesystem>
#include <fstream>
#include <gmock/gmock.h>

#include "dtm/runtime/ComApartment.h"
#include "dtm/runtime/FailureOf.h"
#include "platform/system/File.h"

namespace {

constexpr const char* languageFile = R"(
<Texts>
  <languages><language lcid="1031" code="de"/><language lcid="1033" code="en"/></languages>
  <item key="OPEN"><locale code="en">Open</locale><locale code="de">Offen</locale></item>
  <item key="CLOSED"><locale code="en">Shut</locale></item>
  <item key="CLOSED"><locale code="en">Closed</locale></item>
  <item><locale code="en">without key</locale></item>
</Texts>)";

class LanguageSupportTest : public testing::Test {
protected:
    ~LanguageSupportTest() override { std::filesystem::remove(file_); }

    std::wstring Write(const std::string& content) {
        std::ofstream(file_, std::ios::binary) << content;
        return FromNativePath(file_);
    }

    const ComApartment apartment_;
    const std::string file_ =
        testing::TempDir() + testing::UnitTest::GetInstance()->current_test_info()->name();
    CLanguageSupport texts_;
};

}  // namespace

TEST_F(LanguageSupportTest, FindsTheTextsOfTheChosenLanguage) {
    EXPECT_EQ(texts_.GetText(L"OPEN"), L"##OPEN");
    const std::wstring path = Write(languageFile);
    texts_.SetLanguageFromFile(path, L"1033", false);
    EXPECT_EQ(texts_.GetText(L"OPEN"), L"Open");
    EXPECT_EQ(texts_.GetText(L"CLOSED"), L"Closed");
    EXPECT_EQ(texts_.FindText(L"open"), std::nullopt);

    texts_.SetText(L"OPEN", L"still there");
    texts_.SetLanguageFromFile(path, L"1033", false);
    EXPECT_EQ(texts_.GetText(L"OPEN"), L"still there") << "loaded only once";

    texts_.SetLanguageFromFile(path, L"1031", true);
    EXPECT_EQ(texts_.GetText(L"OPEN"), L"Offen");
    EXPECT_EQ(texts_.GetText(L"CLOSED"), L"Closed") << "kept";
    EXPECT_EQ(texts_.GetLanguage(), L"1031");

    texts_.SetLanguageFromString(languageFile, L"1031", false);
    EXPECT_EQ(texts_.GetText(L"CLOSED"), L"##CLOSED");
    texts_.SetMissingTextPrefix(L"");
    texts_.Clear();
    EXPECT_EQ(texts_.GetText(L"OPEN"), L"OPEN");
    EXPECT_EQ(texts_.GetLanguage(), L"");
}

TEST_F(LanguageSupportTest, KeepsItsTextsWhenALanguageCannotBeHad) {
    const std::wstring path = Write(languageFile);
    texts_.SetLanguageFromFile(path, L"1033", false);
    EXPECT_EQ(FailureOf([&] { texts_.SetLanguageFromFile(path, L"1036", false); }), L"520 1036");
    EXPECT_EQ(FailureOf([&] { texts_.SetLanguageFromFile(path, L"1033' or '1'='1", false); }),
              L"520 1033' or '1'='1");
    EXPECT_THAT(FailureOf([&] { texts_.SetLanguageFromFile(path + L"x", L"1033", false); }),
                testing::StartsWith(L"519 Error #: "));
    EXPECT_THAT(FailureOf([&] { texts_.SetLanguageFromString(L"<Texts", L"1033", false); }),
                testing::StartsWith(L"549 Error #: "));
    EXPECT_EQ(FailureOf([&] { texts_.SetLanguageFromBinaryFile(path + L"x", false); }), L"2");
    const std::wstring unreadable = L"C:\\proc\\self\\mem";  // opens, but has nothing at its beginning
    for (int attempt = 0; attempt < 2; ++attempt) {
        EXPECT_EQ(FailureOf([&] { texts_.SetLanguageFromBinaryFile(unreadable, false); }), L"522");
    }
    EXPECT_EQ(texts_.GetText(L"OPEN"), L"Open");
    EXPECT_EQ(texts_.GetLanguage(), L"1033");
}

TEST_F(LanguageSupportTest, ReadsABinaryFileUpToItsFirstBrokenRecord) {
    using namespace std::string_literals;
    const std::string id = "\x09\x04\0\0"s;
    const std::string a = "\x01\0\0\0A\0\0\0"s;
    const std::string b = "\x03\0\0\0B\0\0\0C\0\0\0"s;  // ends at its zero
    const struct {
        const char* what;
        std::string content;
        std::wstring language;
        std::wstring a;
        std::wstring b;
    } cases[] = {
        {"whole", id + a + b + b + a, L"1033", L"B", L"A"},
        {"cut in the last text", (id + a + b + b + a).substr(0, 43), L"1033", L"B", L"##B"},
        {"count beyond the end", id + a + b + "\xFF\xFF\xFF\xFF"s + b, L"1033", L"B", L"##B"},
        {"only an id", id, L"", L"##A", L"##B"},
        {"empty", "", L"", L"##A", L"##B"},
    };
    for (const auto& [what, content, language, textOfA, textOfB] : cases) {
        CLanguageSupport texts;
        texts.SetLanguageFromBinaryFile(Write(content), false);
        EXPECT_EQ(texts.GetLanguage(), language) << what;
        EXPECT_EQ(texts.GetText(L"A"), textOfA) << what;
        EXPECT_EQ(texts.GetText(L"B"), textOfB) << what;

        texts.SetLanguageFromBinaryFile(Write(id + b + a), false);
        EXPECT_EQ(texts.GetLanguage(), language) << what << ": read only once";
    }
    std::filesystem::resize_file(file_, 0x100000000);  // takes no room on the disk
    EXPECT_EQ(FailureOf([&] { texts_.SetLanguageFromBinaryFile(FromNativePath(file_), false); }), L"515");
}
