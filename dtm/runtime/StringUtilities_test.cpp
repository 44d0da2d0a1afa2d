/*
 * Checks the text functions at their borders, such as empty texts, missing separators and ranges
 * past the end, and the stored form of texts byte by byte. The stream tests write several texts in
 * a row, read them back in the same order, and then try broken input.
 */
#include "dtm/runtime/StringUtilities.h"

#include <gtest/gtest.h>
#include <stdexcept>

#include "dtm/runtime/TestStream.h"

namespace {

using Strings = CStringUtilities;

TEST(StringUtilities, ComparesAndSearches) {
    // Ignoring case has to work beyond ASCII, here for an umlaut.
    EXPECT_TRUE(Strings::IsEqual(L"\u00C4bc", L"\u00E4BC", true));
    EXPECT_FALSE(Strings::IsEqual(L"abc", L"ABC", false));
    EXPECT_FALSE(Strings::IsEqual(L"abc", L"abcd", true));
    // The part also occurs at index 0, so looking at its first occurrence would give the wrong
    // answer.
    EXPECT_TRUE(Strings::EndsWith(L"aaa", L"aa"));
    EXPECT_FALSE(Strings::StartsWith(L"abc", L"b"));
    EXPECT_TRUE(Strings::Contains(L"abc", L""));
    EXPECT_TRUE(HasOnlyDigits(L"0129"));
    // Blanks and signs are refused, although a number parser might accept them.
    for (const wchar_t* text : {L"", L" 1", L"+1", L"1a"}) EXPECT_FALSE(HasOnlyDigits(text));
    EXPECT_FALSE(HasNonZeroCharacter(L"000"));
    EXPECT_TRUE(HasNonZeroCharacter(L"00a0"));
}

TEST(StringUtilities, CutsTexts) {
    EXPECT_EQ(Strings::Trim(L"\tx y\n"), L"x y");
    EXPECT_EQ(Strings::TrimLeft(L"   "), L"");
    EXPECT_EQ(Strings::TrimRight(L"   "), L"");
    EXPECT_EQ(Strings::GetAfterLast(L"a\\b/c", L"\\/"), L"c");
    EXPECT_EQ(Strings::GetAfterLast(L"abc", L"/"), L"abc");
    EXPECT_EQ(Strings::GetBeforeFirst(L"a\\b/c", L"\\/"), L"a");
    EXPECT_EQ(Strings::GetBeforeFirst(L"abc", L"/"), L"abc");
    // 3 + 3 reaches the end exactly and is allowed; 4 + 3 in the next line is one too many.
    EXPECT_EQ(Strings::Mid(L"abcdef", 3, 3), L"def");
    EXPECT_EQ(Strings::Mid(L"abcdef", 4, 3), L"");
    // The sum of start and count wraps round to 5, which would look like a range inside the text.
    EXPECT_EQ(Strings::Mid(L"abcdef", 7, static_cast<std::size_t>(-2)), L"");
    EXPECT_EQ(Strings::Replace(L"x{0}y{0}", L"{0}", L"1"), L"x1y{0}");
    // An empty search text matches at the beginning, and only once.
    EXPECT_EQ(Strings::Replace(L"xy", L"", L"1"), L"1xy");
}

TEST(StringUtilities, SplitsAndJoinsTexts) {
    EXPECT_EQ(Strings::Split(L"a.b..c", L".;"), (std::vector<std::wstring>{L"a", L"b", L"", L"c"}));
    EXPECT_EQ(Strings::Split(L"a;", L".;"), (std::vector<std::wstring>{L"a", L""}));
    EXPECT_EQ(Strings::Split(L"", L"."), std::vector<std::wstring>{L""});
    // The four combinations with and without a separator at the joint have to give the same path.
    for (const wchar_t* first : {L"a", L"a\\"}) {
        for (const wchar_t* second : {L"b", L"\\b"}) {
            EXPECT_EQ(Strings::JoinWithSeparator(first, second, L"\\"), L"a\\b");
        }
    }
}

TEST(StringUtilities, WritesTextsToStreams) {
    const IStreamPtr stream = CStreamWrapper::CreateMemoryStream();
    // The last text is a single character outside the 16-bit range. It becomes a surrogate pair
    // and so has a count of 4 bytes, like "AB".
    for (const wchar_t* text : {L"AB", L"", L"\U0001F600"}) Strings::WriteToStream(text, stream);
    using namespace std::string_view_literals;
    EXPECT_EQ(GetBytes(stream), "\x04\0\0\0A\0B\0\0\0\0\0\x04\0\0\0\x3D\xD8\x00\xDE"sv);

    stream->Seek(0, STREAM_SEEK_SET, nullptr);
    // The empty text in the middle has a count of 0 and must not be taken for the end; the third
    // text is found only if that count was consumed.
    for (const wchar_t* text : {L"AB", L"", L"\U0001F600"}) EXPECT_EQ(Strings::ReadFromStream(stream), text);
    EXPECT_EQ(Strings::ReadFromStream(stream), L"");  // the end
}

TEST(StringUtilities, RefusesDamagedStreams) {
    using namespace std::string_view_literals;
    // The last literal is split because A is a hexadecimal digit and would otherwise be read as
    // part of the escape before it.
    const std::string_view damaged[] = {
        "\x04\0"sv,          // the count is cut short
        "\x04\0\0\0A\0"sv,   // the text is
        "\x03\0\0\0A\0B"sv,  // half a character
        "\xFE\xFF\xFF\xFF"
        "A\0"sv  // 4 GiB are announced
    };
    for (const std::string_view bytes : damaged) {
        try {
            Strings::ReadFromStream(MakeStream(bytes));
            // Reached only when the damaged text was accepted without an exception.
            ADD_FAILURE() << "byte count " << int{bytes[0]};
        } catch (const std::runtime_error& error) {
            // All four give E_FAIL, from different places: the short count from ReadFromStream
            // itself, the odd size from ReadCharacters, and the two short texts from ReadBytes.
            EXPECT_STREQ(error.what(),
                         "CStringUtilities::ReadFromStream: Failed writing to stream. HRESULT=-2147467259");
        }
    }
    EXPECT_THROW(Strings::ReadFromStream(nullptr), std::invalid_argument);
    // The stream is checked before the text, so even an empty text is refused without one.
    EXPECT_THROW(Strings::WriteToStream(L"", nullptr), std::invalid_argument);
}

}  // namespace
