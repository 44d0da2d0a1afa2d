// The language file that is installed with the DTM, data/NLS/Language.xml.

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <string_view>

#include "dtm/runtime/ComApartment.h"
#include "dtm/runtime/ErrorCode.h"
#include "dtm/runtime/LanguageSupport.h"
#include "platform/system/FormatText.h"
#include "platform/system/Text.h"

namespace {

// Loads the installed file afresh for each test, with the texts for language 1033.
class LanguageFile : public testing::Test {
protected:
    LanguageFile() {
        texts_.SetLanguageFromFile(FromUtf8("C:" SOURCE_FOLDER "/data/NLS/Language.xml"), L"1033", false);
    }

    // Stands before the texts so that COM is ready when they are made and still there when they
    // are destroyed.
    ComApartment apartment_;
    CLanguageSupport texts_;
};

TEST_F(LanguageFile, HasTheTextOfEveryError) {
    // Both ends count, 74 codes in all. The file and the texts built into the code must agree word
    // for word, so a change to one needs the same change to the other.
    for (int code = 512; code <= 585; ++code) {
        EXPECT_EQ(texts_.GetText(CLanguageSupport::GetErrorText(ErrorCode(code))),
                  GetDefaultErrorText(ErrorCode(code)));
    }
}

TEST_F(LanguageFile, TellsTheExactLimitsOfAValue) {
    const std::wstring text = texts_.GetText(L"EDMERROR_ENGINEERING_VALUE_OUT_OF_RANGE");
    // The limits of the signed and unsigned 32-bit types have ten digits; rounding to fewer or an
    // exponent would show here.
    EXPECT_EQ(FormatText(text, -2147483648.0, 4294967295.0),
              L"The value must be between -2147483648 and 4294967295.");
    // A fraction keeps its digit, while whole limits stay without a decimal point.
    EXPECT_EQ(FormatText(text, 0.0, 255 * 0.1), L"The value must be between 0 and 25.5.");
}

// Quoted names in the code that look like keys and are none.
constexpr std::string_view noKeys[] = {
    "LOG_LEVEL_ERROR",         "LOG_LEVEL_WARNING", "LOG_LEVEL_INFO", "LOG_LEVEL_TRACE",
    "LOG_LEVEL_LIBRARY_TRACE", "VARIANT_TRUE",      "VARIANT_FALSE",  "ABOUT_VIEW_URL",
};

// The key in a text as it stands between its quotes, or nothing. Keys are upper-case words joined by
// underscores, names with the ending of a label or a help text, and whatever stands in braces, there also in
// single quotes.
std::string_view FindKey(std::string_view text, char quote = '"') {
    // The size keeps "{}" and a lone "{" from counting as braced. The braces come off before the
    // name is checked, so "{0}" becomes "0" and is refused for its leading digit.
    const bool braced = text.size() > 2 && text.starts_with('{') && text.ends_with('}');
    const std::string_view name = braced ? text.substr(1, text.size() - 2) : text;
    const auto isUpper = [](char c) { return c == '_' || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9'); };
    const auto isWord = [&](char c) { return isUpper(c) || (c >= 'a' && c <= 'z'); };
    if (name.empty() || name.front() == '_' || (name.front() >= '0' && name.front() <= '9') ||
        !std::ranges::all_of(name, isWord))
        return {};
    // Braces are sign enough: "{OPEN}" gives OPEN, while a bare "OPEN" has no underscore and is no
    // key.
    if (braced) return name;
    const bool isKey =
        (name.find('_') != name.npos && name.back() != '_' && std::ranges::all_of(name, isUpper)) ||
        name.ends_with("_LABEL") || name.ends_with("_Label") || name.ends_with("_HELP");
    // The result is a view into `text` and lives no longer than that does.
    return isKey && quote == '"' && std::ranges::find(noKeys, name) == std::end(noKeys) ? name : "";
}

// Without its comments, which have examples.
std::string ReadCode(const std::filesystem::path& path) {
    std::ifstream stream(path);
    std::string code;
    // Without a comment, find gives npos and substr keeps the whole line. The line break is put
    // back so that neighbouring lines do not run together.
    for (std::string line; std::getline(stream, line);) code += line.substr(0, line.find("//")) + '\n';
    return code;
}

TEST_F(LanguageFile, HasATextForEveryKeyInTheCode) {
    // First FindKey itself is tried on both sides. If it recognised nothing, the search below
    // would find no keys and pass without checking any.
    for (const char* key :
         {"METHOD_LABEL_OK", "var_Device_Type_Label", "{online_root_menu_Label}", "{OPEN}"}) {
        ASSERT_FALSE(FindKey(key).empty()) << key;
    }
    for (const char* text :
         {"", "OPEN", "{0}", "{", "//FDT/@fdt:tag", "ERROR_TEXT_", "some words", "errorCode"}) {
        ASSERT_TRUE(FindKey(text).empty()) << text;
    }

    for (const char* folder : {"dtm", "DeviceModel", "ui"}) {
        const std::filesystem::path path = std::filesystem::path(SOURCE_FOLDER) / folder;
        // The iterator would throw for a folder that does not exist.
        if (!std::filesystem::exists(path)) continue;
        for (const auto& file : std::filesystem::recursive_directory_iterator(path)) {
            const std::string name = file.path().filename();
            // Tests are left out because they quote keys that are only examples, as this one does.
            if ((!name.ends_with(".cpp") && !name.ends_with(".h")) || name.ends_with("_test.cpp")) continue;
            const std::string code = ReadCode(file.path());
            const auto expectText = [&](std::string_view key, const char* ending = "") {
                const std::string whole = std::string(key) + ending;
                EXPECT_TRUE(texts_.FindText(FromUtf8(whole))) << name << ": " << whole;
            };
            // Cuts the code at every quotation mark of either kind, so the pieces are quoted texts
            // and the code between them in turn; FindKey drops what is not a key. The last piece
            // has no mark after it: `end` is then npos, which also ends the loop.
            for (std::size_t begin = 0, end = 0; end != code.npos; begin = end + 1) {
                end = code.find_first_of("\"'", begin);
                const char quote = end == code.npos ? '\0' : code[end];
                const std::string_view text = std::string_view(code).substr(begin, end - begin);
                const std::string_view before = std::string_view(code).substr(0, begin);
                // What is passed straight to a translating call needs a text whatever it looks
                // like, so this comes before the guess by FindKey: Translate(L"OPEN") is checked
                // although OPEN alone is no key.
                if (before.ends_with("Translate(L\"") || before.ends_with("TranslateText(L\"")) {
                    expectText(text);
                } else if (const std::string_view key = FindKey(text, quote); !key.empty()) {
                    expectText(key);
                } else if (folder == std::string_view("ui") && text.starts_with("var_") &&
                           !texts_.FindText(FromUtf8(text))) {
                    // A page that names a parameter shows both.
                    expectText(text, "_LABEL");
                    // For var_Unit, say, both var_Unit_LABEL and var_Unit_HELP must be found.
                    expectText(text, "_HELP");
                }
            }
        }
    }
}

}  // namespace
