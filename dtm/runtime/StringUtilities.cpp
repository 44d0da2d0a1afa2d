/*
 * Cuts, compares and joins texts and gives them their stored form in a stream. The text functions
 * work on views and return copies, so a result does not depend on the life of its argument.
 * Several of them use npos on purpose, as a length that reaches to the end or as a value that
 * becomes 0 when 1 is added. The stream functions collect an HRESULT and turn it into an exception
 * at the end.
 */
#include "dtm/runtime/StringUtilities.h"

#include <stdexcept>

#include "dtm/runtime/StreamBytes.h"
#include "platform/system/Number.h"
#include "platform/system/Text.h"

namespace {

constexpr std::wstring_view whiteSpace = L"\t\n\r ";

void CheckStreamResult(const char* operation, HRESULT result) {
    if (result == S_OK) return;
    // The number is printed with its sign: E_FAIL appears as -2147467259.
    throw std::runtime_error(operation +
                             ToUtf8(FormatText(L": Failed writing to stream. HRESULT=%d", result)));
}

}  // namespace

bool CStringUtilities::IsEqual(std::wstring_view a, std::wstring_view b, bool ignoreCase) {
    return ignoreCase ? ToLower(a) == ToLower(b) : a == b;
}

std::wstring CStringUtilities::ToLower(std::wstring_view text) {
    // The leading colons select the free function; without them the method would call itself
    // without end.
    return ::ToLower(text);
}

std::wstring CStringUtilities::ToUpper(std::wstring_view text) {
    return ::ToUpper(text);
}

std::wstring CStringUtilities::TrimLeft(std::wstring_view text) {
    // For a text of white space alone the search gives npos, and removing more than the size would
    // be undefined. The minimum removes the whole text instead.
    text.remove_prefix(std::min(text.find_first_not_of(whiteSpace), text.size()));
    return std::wstring(text);
}

std::wstring CStringUtilities::TrimRight(std::wstring_view text) {
    // When nothing but white space is found, npos + 1 is 0 and the result is empty.
    return std::wstring(text.substr(0, text.find_last_not_of(whiteSpace) + 1));
}

std::wstring CStringUtilities::Trim(std::wstring_view text) {
    return TrimLeft(TrimRight(text));
}

std::wstring CStringUtilities::GetAfterLast(std::wstring_view text, std::wstring_view separators) {
    // Each character of separators counts by itself: "a\b/c" with "\/" gives "c". Without a match
    // npos + 1 is 0, which keeps the whole text.
    return std::wstring(text.substr(text.find_last_of(separators) + 1));
}

std::wstring CStringUtilities::GetBeforeFirst(std::wstring_view text, std::wstring_view separators) {
    return std::wstring(text.substr(0, text.find_first_of(separators)));
}

std::vector<std::wstring> CStringUtilities::Split(std::wstring_view text, std::wstring_view separators) {
    std::vector<std::wstring> pieces;
    // Ends after the piece that no separator follows. For "a;" the second round starts at 2, the
    // size of the text, where substr is still allowed and gives the last, empty piece.
    for (std::size_t start = 0, end = 0; end != text.npos; start = end + 1) {
        end = text.find_first_of(separators, start);
        pieces.emplace_back(text.substr(start, end == text.npos ? end : end - start));
    }
    return pieces;
}

std::wstring CStringUtilities::JoinWithSeparator(std::wstring_view first, std::wstring_view second,
                                                 std::wstring_view separator) {
    std::wstring joined(first);
    // Both tests are needed for one separator in the middle: it is added when first lacks it, and
    // dropped from second when second brings its own. An empty first gives a result that begins
    // with the separator.
    if (!first.ends_with(separator)) joined += separator;
    if (second.starts_with(separator)) second.remove_prefix(separator.size());
    return joined.append(second);
}

std::wstring CStringUtilities::Mid(std::wstring_view text, std::size_t start, std::size_t count) {
    // Subtracts because start + count could wrap round: for 6 characters, start 7 and a count of
    // -2 as size_t add up to 5. The first test keeps the subtraction from going below 0.
    if (start > text.size() || count > text.size() - start) return {};
    return std::wstring(text.substr(start, count));
}

std::wstring CStringUtilities::Replace(std::wstring_view text, std::wstring_view search,
                                       std::wstring_view replacement) {
    std::wstring result(text);
    // An empty search text is found at 0, so the replacement is then put in front.
    const std::size_t position = result.find(search);
    if (position != result.npos) result.replace(position, search.size(), replacement);
    return result;
}

bool CStringUtilities::Contains(std::wstring_view text, std::wstring_view part) {
    return text.find(part) != text.npos;
}

bool CStringUtilities::StartsWith(std::wstring_view text, std::wstring_view part) {
    return text.starts_with(part);
}

bool CStringUtilities::EndsWith(std::wstring_view text, std::wstring_view part) {
    return text.ends_with(part);
}

void CStringUtilities::WriteToStream(std::wstring_view text, IStream* stream) {
    if (!stream) throw std::invalid_argument("CStringUtilities::WriteToStream: Stream is null");
    const std::string bytes = ToUtf16Le(text);
    // Counts bytes, not characters: "AB" gives 4.
    const auto size = static_cast<ULONG>(bytes.size());
    HRESULT result = WriteBytes(stream, &size, sizeof(size));
    // An empty text consists of its count alone.
    if (result == S_OK && size > 0) result = WriteBytes(stream, bytes.data(), size);
    CheckStreamResult("CStringUtilities::WriteToStream", result);
}

std::wstring CStringUtilities::ReadFromStream(IStream* stream) {
    if (!stream) throw std::invalid_argument("CStringUtilities::ReadFromStream: Stream is null");
    ULONG size = 0;
    ULONG read = 0;
    // Calls Read directly, because ReadBytes would make a failure of the regular end of the
    // stream. No byte at all means the end; 1 to 3 bytes are a count that was cut short.
    HRESULT result = stream->Read(&size, sizeof(size), &read);
    if (result == S_OK && read == 0) return {};
    if (result == S_OK && read != sizeof(size)) result = E_FAIL;

    std::wstring text;
    if (result == S_OK) result = ReadCharacters(stream, size, text);
    CheckStreamResult("CStringUtilities::ReadFromStream", result);
    return text;
}

bool HasOnlyDigits(std::wstring_view text) {
    // An empty text has no wrong character either, so it needs a test of its own.
    return !text.empty() && text.find_first_not_of(L"0123456789") == text.npos;
}

bool HasNonZeroCharacter(std::wstring_view text) {
    return text.find_first_not_of(L'0') != text.npos;
}
