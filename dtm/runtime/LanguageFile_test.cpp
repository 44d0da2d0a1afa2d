// The language file that is installed with the DTM, data/NLS/Language.xml.

#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>

#include "dtm/runtime/ComApartment.h"
#include "dtm/runtime/ErrorTexts.h"
#include "dtm/runtime/LanguageSupport.h"
#include "platform/system/Text.h"

namespace {

class LanguageFile : public testing::Test {
protected:
    LanguageFile() {
        texts_.SetLanguageFromFile(FromUtf8("C:" SOURCE_FOLDER "/data/NLS/Language.xml"), L"1033", false);
    }

    ComApartment apartment_;
    CLanguageSupport texts_;
};

TEST_F(LanguageFile, HasTheTextOfEveryError) {
    for (int code = 512; code <= 585; ++code) {
        EXPECT_EQ(texts_.GetText(CLanguageSupport::GetErrorText(ErrorCode(code))),
                  GetDefaultErrorText(ErrorCode(code)));
    }
}

TEST_F(LanguageFile, HasATextForEveryKeyInTheCode) {
    const std::string lookup = "TranslateText(L\"";
    for (const char* folder : {"dtm", "DeviceModel"}) {
        for (const auto& file :
             std::filesystem::recursive_directory_iterator(std::filesystem::path(SOURCE_FOLDER) / folder)) {
            const std::string name = file.path().filename();
            if (!name.ends_with(".cpp") || name.ends_with("_test.cpp")) continue;
            std::ifstream stream(file.path());
            const std::string code{std::istreambuf_iterator<char>(stream), {}};
            for (std::size_t begin = 0; (begin = code.find(lookup, begin)) != code.npos;) {
                begin += lookup.size();
                const std::string key = code.substr(begin, code.find('"', begin) - begin);
                EXPECT_TRUE(texts_.FindText(FromUtf8(key))) << name << ": " << key;
            }
        }
    }
}

}  // namespace
