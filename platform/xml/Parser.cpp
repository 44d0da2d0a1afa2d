/*
 * Fills a tree from text or bytes with Expat and, when that fails, says why and where. Text goes
 * to the thread's StandingParser first; when that gives up, the tree is emptied and the full parse
 * decides, and a success there is handed back to learn from. Bytes go to the full parse at once. A
 * failure of the full parse ends in Locate, which turns a byte offset into line, column and
 * excerpt.
 */
#include "platform/xml/Parser.h"

#include <algorithm>
#include <climits>
#include <new>

#include "platform/system/Text.h"
#include "platform/xml/StandingParser.h"
#include "platform/xml/TreeBuilder.h"
#include "platform/xml/Utf8.h"

namespace xml {

namespace {

constexpr HRESULT firstParseCode = static_cast<HRESULT>(0xC00CE500);  // the parser's own number is added
constexpr HRESULT refusedCode = static_cast<HRESULT>(0xC00CE5FF);

// Expat asks here about encodings it does not know. The map gives the character of each byte, and
// as none needs a second byte there is no convert function.
int ReadWindows1252(void*, const char* name, XML_Encoding* encoding) {
    if (_wcsicmp(FromUtf8(name).c_str(), L"windows-1252") != 0) return XML_STATUS_ERROR;
    for (int byte = 0; byte < 256; ++byte) {
        const char character = static_cast<char>(byte);
        encoding->map[byte] = FromWindows1252({&character, 1})[0];
    }
    encoding->data = nullptr;
    encoding->convert = nullptr;
    encoding->release = nullptr;
    return XML_STATUS_OK;
}

// `write` puts the document, which has `size` bytes, into the parser's buffer. All of it goes in at a time,
// which keeps the work linear however long a single value is.
template <class Write>
bool Parse(Tree& tree, const char* encoding, std::size_t size, Write write, std::size_t& place,
           ParseFailure& failure) {
    // Expat takes sizes as int, and the size + 1 below has to fit too.
    if (size > INT_MAX / 2) {
        failure.code = E_OUTOFMEMORY;
        failure.reason = L"The document is too large.";
        return false;
    }
    const ParserPtr parser = NewParser(encoding);
    XML_SetUnknownEncodingHandler(parser.get(), &ReadWindows1252, nullptr);
    char* buffer = static_cast<char*>(XML_GetBuffer(parser.get(), static_cast<int>(size + 1)));
    if (!buffer) throw std::bad_alloc();
    write(buffer);

    tree.Expect(size);
    const TreeBuilder builder(tree, parser.get());
    const bool parsed = XML_ParseBuffer(parser.get(), static_cast<int>(size), XML_TRUE) == XML_STATUS_OK;
    // Comes before the result is read, so that a failure raised here is not reported as bad XML.
    builder.RethrowFailure();
    if (parsed) return true;
    const XML_Error error = XML_GetErrorCode(parser.get());
    if (error == XML_ERROR_NO_MEMORY) throw std::bad_alloc();
    const bool refused = !builder.Refusal().empty();
    place = refused ? builder.RefusedAt() : XML_GetCurrentByteIndex(parser.get());
    // For example XML_ERROR_NO_ELEMENTS, which is 3, gives 0xC00CE503.
    failure.code = refused ? refusedCode : firstParseCode + error;
    failure.reason = refused ? builder.Refusal() : FromUtf8(XML_ErrorString(error));
    return false;
}

}  // namespace

bool ParseText(Tree& tree, std::wstring_view text, ParseFailure& failure) {
    StandingParser& quick = StandingParser::OfThread();
    if (quick.Parse(tree, text)) return true;
    while (tree.Document()->firstChild) Unlink(tree.Document()->firstChild);

    std::size_t place = 0;
    const auto write = [text](char* buffer) { WriteUtf8(text, buffer); };
    // Naming UTF-8 overrules the document's declaration, which may still name another encoding
    // although the text is written as UTF-8 here.
    if (Parse(tree, "UTF-8", Utf8Length(text), write, place, failure)) {
        quick.Learn(tree, text);
        return true;
    }
    Locate(ToUtf8(text), place, failure);
    return false;
}

bool ParseBytes(Tree& tree, std::string_view bytes, ParseFailure& failure) {
    std::size_t place = 0;
    const auto write = [bytes](char* buffer) { std::copy(bytes.begin(), bytes.end(), buffer); };
    if (Parse(tree, nullptr, bytes.size(), write, place, failure)) return true;
    Locate(bytes, place, failure);
    return false;
}

void Locate(std::string_view bytes, std::size_t place, ParseFailure& failure) {
    constexpr std::size_t shown = 200;  // bytes on either side

    place = std::min(place, bytes.size());
    const std::string_view before = bytes.substr(0, place);
    const std::size_t lineStart = before.rfind('\n') + 1;  // 0 without one
    const std::size_t lineEnd = std::min(bytes.find_first_of("\r\n", place), bytes.size());
    failure.line = static_cast<LONG>(1 + std::count(before.begin(), before.end(), '\n'));
    failure.column = static_cast<LONG>(1 + CharacterCount(before.substr(lineStart)));
    failure.position = static_cast<LONG>(CharacterCount(before));

    // The excerpt stays within the line. The loops below pull both ends towards the place until no
    // UTF-8 character is cut.
    std::size_t from = std::max(lineStart, place - std::min(place, shown));
    std::size_t to = std::min(lineEnd, place + shown);
    while (from < place && IsContinuation(bytes[from])) ++from;
    while (to > place && to < lineEnd && IsContinuation(bytes[to])) --to;
    failure.sourceText = FromUtf8(bytes.substr(from, to - from));
}

}  // namespace xml
