/*
 * Parses small documents with an Expat parser that is kept between calls and stands inside an
 * element that never closes. A call cuts off the XML declaration and the blanks around the
 * element, feeds the rest to the parser and lets a TreeBuilder fill the tree. Declarations must
 * have been stored by Learn before Parse accepts them. The parser returns to its member only after
 * success, so a failed call costs the next one a new parser.
 */
#include "platform/xml/StandingParser.h"

#include <algorithm>
#include <new>
#include <random>

#include "platform/xml/TreeBuilder.h"
#include "platform/xml/Utf8.h"

namespace xml {

namespace {

constexpr std::size_t largestDocument = 1 << 14;
// The parser, with all the names it knows, is replaced after so many bytes.
constexpr XML_Index enough = 1 << 22;
constexpr std::size_t mostDeclarations = 16;
constexpr std::size_t longestDeclaration = 200;
constexpr std::string_view endlessElement = "<x>";
constexpr const wchar_t* blanks = L" \t\r\n";

// Empty when the text does not begin with an XML declaration.
std::wstring_view DeclarationOf(std::wstring_view text) {
    return text.starts_with(L"<?xml ") ? text.substr(0, text.find(L'>') + 1) : L"";
}

}  // namespace

ParserPtr NewParser(const char* encoding) {
    // Without one the parser would ask the system for a random number each time.
    static const unsigned long salt = std::random_device{}() | 1ul;

    ParserPtr parser(XML_ParserCreate(encoding));
    if (!parser) throw std::bad_alloc();
    // Expat takes a salt only before parsing starts, and counts 0 as none; the lowest bit set
    // above rules out 0.
    XML_SetHashSalt(parser.get(), salt);
    return parser;
}

StandingParser& StandingParser::OfThread() {
    static thread_local StandingParser parser;
    return parser;
}

bool StandingParser::Parse(Tree& tree, std::wstring_view text) {
    if (text.size() > largestDocument) return false;
    const std::wstring_view declaration = DeclarationOf(text);
    const Declaration* known = Known(declaration);
    if (!declaration.empty() && !known) return false;
    const std::size_t begin = text.find_first_not_of(blanks, declaration.size());
    if (begin == std::wstring_view::npos) return false;
    // For a text of blank, `<a/>` and line break, `begin` is 1 and the last character that is no
    // blank is at 4, which leaves 4 characters.
    const std::wstring_view element = text.substr(begin, text.find_last_not_of(blanks) + 1 - begin);

    // Taken back when the document was good.
    ParserPtr parser = std::move(parser_);
    if (!parser || read_ > enough) {
        parser = NewParser("UTF-8");
        if (!XML_Parse(parser.get(), endlessElement.data(), endlessElement.size(), XML_FALSE)) return false;
        read_ = endlessElement.size();
    }
    char* buffer =
        static_cast<char*>(XML_GetBuffer(parser.get(), static_cast<int>(element.size() * largestCharacter)));
    if (!buffer) throw std::bad_alloc();
    const int length = static_cast<int>(WriteUtf8(element, buffer) - buffer);

    // The parser never sees the declaration, so its node is made here, ahead of what the builder
    // adds.
    if (known) {
        Insert(tree.Document(), tree.Create(NODE_PROCESSING_INSTRUCTION, tree.Intern("xml"), known->value));
    }
    // The element's first byte has the index `read_` in the parser. Less `begin`, this is the
    // index where the text itself would start, at one byte for each character in front.
    TreeBuilder builder(tree, parser.get(), read_ - static_cast<XML_Index>(begin));
    const bool parsed = XML_ParseBuffer(parser.get(), length, XML_FALSE) == XML_STATUS_OK;
    builder.RethrowFailure();
    read_ += length;
    // Inside the endless element an unclosed `<a>` is no error to the parser, so the end that the
    // builder reports must also be the last byte given.
    if (!parsed || builder.End() != read_) return false;
    parser_ = std::move(parser);
    return true;
}

// The pointer is good until Learn next changes the list.
const StandingParser::Declaration* StandingParser::Known(std::wstring_view declaration) const {
    const auto known =
        std::find_if(declarations_.begin(), declarations_.end(),
                     [declaration](const Declaration& other) { return other.text == declaration; });
    return known == declarations_.end() ? nullptr : &*known;
}

void StandingParser::Learn(const Tree& tree, std::wstring_view text) {
    const std::wstring_view declaration = DeclarationOf(text);
    if (declaration.empty() || declaration.size() > longestDeclaration || Known(declaration)) return;
    // A seventeenth declaration empties the list and becomes its first entry.
    if (declarations_.size() == mostDeclarations) declarations_.clear();
    // Relies on `tree` having been read from `text`, with the declaration as its first node.
    declarations_.push_back({std::wstring(declaration), std::string(tree.Document()->firstChild->value)});
}

}  // namespace xml
