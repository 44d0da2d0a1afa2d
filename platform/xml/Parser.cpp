#include "platform/xml/Parser.h"

#include <algorithm>
#include <climits>
#include <exception>
#include <expat.h>
#include <memory>
#include <random>

#include "platform/system/Text.h"
#include "platform/xml/Utf8.h"

namespace xml {

namespace {

constexpr HRESULT firstParseCode = static_cast<HRESULT>(0xC00CE500);  // the parser's own number is added
constexpr HRESULT refusedCode = static_cast<HRESULT>(0xC00CE5FF);
constexpr std::size_t largestKeptBuffer = 1 << 20;

bool IsBlank(std::string_view text) {
    return text.find_first_not_of(" \t\r\n") == std::string_view::npos;
}

// Builds the tree from the parser's events.
class Builder {
public:
    Builder(Tree& tree, XML_Parser parser) : tree_(tree), parser_(parser), current_(tree.Document()) {
        XML_SetUserData(parser, this);
        XML_SetElementHandler(parser, &Call<&Builder::StartElement, const char*, const char**>,
                              &Call<&Builder::EndElement, const char*>);
        XML_SetCharacterDataHandler(parser, &Call<&Builder::Text, const char*, int>);
        XML_SetCdataSectionHandler(parser, &Call<&Builder::StartCData>, &Call<&Builder::EndCData>);
        XML_SetCommentHandler(parser, &Call<&Builder::Comment, const char*>);
        XML_SetProcessingInstructionHandler(parser, &Call<&Builder::Instruction, const char*, const char*>);
        XML_SetXmlDeclHandler(parser, &Call<&Builder::Declaration, const char*, const char*, int>);
        XML_SetStartDoctypeDeclHandler(parser,
                                       &Call<&Builder::Doctype, const char*, const char*, const char*, int>);
    }

    const std::wstring& Refusal() const { return refusal_; }
    void RethrowFailure() const {
        if (exception_) std::rethrow_exception(exception_);
    }

private:
    // No exception may pass through the parser.
    template <auto handler, class... Arguments>
    static void Call(void* self, Arguments... arguments) {
        auto* builder = static_cast<Builder*>(self);
        try {
            (builder->*handler)(arguments...);
        } catch (...) {
            builder->exception_ = std::current_exception();
            XML_StopParser(builder->parser_, XML_FALSE);
        }
    }

    void Refuse(std::wstring reason) {
        if (refusal_.empty()) refusal_ = std::move(reason);
        XML_StopParser(parser_, XML_FALSE);
    }

    void StartElement(const char* name, const char** attributes) {
        FlushText();
        if (++depth_ > deepestNesting) return Refuse(L"The elements are nested too deeply.");
        Node* element = tree_.Create(NODE_ELEMENT, tree_.Intern(name));
        element->place = static_cast<std::uint32_t>(XML_GetCurrentByteIndex(parser_));
        bool prefixed = false;
        for (; *attributes; attributes += 2) {
            Node* attribute = tree_.Create(NODE_ATTRIBUTE, tree_.Intern(attributes[0]), attributes[1]);
            Insert(element, attribute);
            if (Name* prefix = attribute->name->declares) {
                bindings_.Make(element, prefix, attribute->uri);
            } else if (attribute->name->prefix != tree_.NoName()) {
                prefixed = true;
            }
        }
        Resolve(element);
        for (Node* attribute = prefixed ? element->firstAttribute : nullptr; attribute;
             attribute = attribute->next) {
            if (!attribute->name->declares && attribute->name->prefix != tree_.NoName()) Resolve(attribute);
        }
        Insert(current_, element);
        current_ = element;
    }

    void Resolve(Node* node) {
        const Name* prefix = node->name->prefix;
        if (prefix->bound != tree_.NoName()) node->uri = prefix->bound;
        if (!node->uri && prefix != tree_.NoName() && prefix->text != "xml") {
            Refuse(L"Reference to undeclared namespace prefix: '" + FromUtf8(prefix->text) + L"'.");
        }
    }

    void EndElement(const char*) {
        FlushText();
        bindings_.Leave(current_);
        --depth_;
        current_ = current_->parent;
    }

    void Text(const char* text, int length) { text_.append(text, length); }

    void FlushText() {
        if (text_.empty()) return;
        if (!IsBlank(text_)) Insert(current_, tree_.Create(NODE_TEXT, nullptr, text_));
        text_.clear();
    }

    void StartCData() { FlushText(); }
    void EndCData() {
        Insert(current_, tree_.Create(NODE_CDATA_SECTION, nullptr, text_));
        text_.clear();
    }

    void Comment(const char* text) {
        FlushText();
        Insert(current_, tree_.Create(NODE_COMMENT, nullptr, text));
    }

    void Instruction(const char* name, const char* text) {
        FlushText();
        Insert(current_, tree_.Create(NODE_PROCESSING_INSTRUCTION, tree_.Intern(name), text));
    }

    // The encoding is left out: it says nothing about a text in memory.
    void Declaration(const char* version, const char*, int standalone) {
        std::string text = "version=\"" + std::string(version ? version : "1.0") + '"';
        if (standalone >= 0) text += standalone ? " standalone=\"yes\"" : " standalone=\"no\"";
        Insert(current_, tree_.Create(NODE_PROCESSING_INSTRUCTION, tree_.Intern("xml"), text));
    }

    void Doctype(const char*, const char*, const char*, int) {
        Refuse(L"A document type declaration is not allowed.");
    }

    Tree& tree_;
    XML_Parser parser_;
    Node* current_;
    int depth_ = 0;
    std::string text_;  // what has come since the last tag
    Bindings bindings_;
    std::wstring refusal_;
    std::exception_ptr exception_;
};

struct ParserDeleter {
    void operator()(XML_Parser parser) const { XML_ParserFree(parser); }
};
using ParserPtr = std::unique_ptr<std::remove_pointer_t<XML_Parser>, ParserDeleter>;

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

// `write` puts the document into the parser's buffer, so that it is copied only once. All of it goes in at a
// time, which keeps the work linear however long a single value is.
template <class Write>
bool Parse(Tree& tree, const char* encoding, std::size_t length, Write write, std::size_t& place,
           ParseFailure& failure) {
    static const unsigned long salt = std::random_device{}() | 1ul;
    static thread_local ParserPtr kept;

    if (length > INT_MAX / 2) {
        failure.code = E_OUTOFMEMORY;
        failure.reason = L"The document is too large.";
        return false;
    }
    ParserPtr parser = std::move(kept);
    if (!parser)
        parser.reset(XML_ParserCreate(encoding));
    else
        XML_ParserReset(parser.get(), encoding);
    void* buffer = parser ? XML_GetBuffer(parser.get(), static_cast<int>(length + 1)) : nullptr;
    if (!buffer) throw std::bad_alloc();
    XML_SetHashSalt(parser.get(), salt);
    XML_SetUnknownEncodingHandler(parser.get(), &ReadWindows1252, nullptr);
    write(static_cast<char*>(buffer));

    Builder builder(tree, parser.get());
    const bool parsed = XML_ParseBuffer(parser.get(), static_cast<int>(length), XML_TRUE) == XML_STATUS_OK;
    builder.RethrowFailure();
    if (!parsed) {
        const XML_Error error = XML_GetErrorCode(parser.get());
        if (error == XML_ERROR_NO_MEMORY) throw std::bad_alloc();
        place = XML_GetCurrentByteIndex(parser.get());
        failure.code = builder.Refusal().empty() ? firstParseCode + error : refusedCode;
        failure.reason = builder.Refusal().empty() ? FromUtf8(XML_ErrorString(error)) : builder.Refusal();
    }
    if (length <= largestKeptBuffer) kept = std::move(parser);
    return parsed;
}

}  // namespace

bool ParseText(Tree& tree, std::wstring_view text, ParseFailure& failure) {
    std::size_t place = 0;
    const auto write = [text](char* buffer) { WriteUtf8(text, buffer); };
    if (Parse(tree, "UTF-8", Utf8Length(text), write, place, failure)) return true;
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

    std::size_t from = std::max(lineStart, place - std::min(place, shown));
    std::size_t to = std::min(lineEnd, place + shown);
    while (from < place && IsContinuation(bytes[from])) ++from;
    while (to > place && to < lineEnd && IsContinuation(bytes[to])) --to;
    failure.sourceText = FromUtf8(bytes.substr(from, to - from));
}

}  // namespace xml
