/*
 * Turns the callbacks of an Expat parser into nodes of a Tree. The constructor registers the
 * handlers, and current_ is the node that receives children: a start tag moves it down, an end tag
 * moves it up. Character data gathers in text_ until the next tag, comment, instruction or CDATA
 * section makes a node of it. Once Refuse or an exception has stopped the parser, the caller
 * learns the cause from Refusal or RethrowFailure.
 */
#include "platform/xml/TreeBuilder.h"

#include <cstring>

#include "platform/system/Text.h"

namespace xml {

namespace {

constexpr const wchar_t* textOutside = L"Text is not allowed outside the top level element.";

bool IsBlank(std::string_view text) {
    return text.find_first_not_of(" \t\r\n") == std::string_view::npos;
}

}  // namespace

// No exception may pass through the parser.
template <auto handler, class... Arguments>
void TreeBuilder::Call(void* self, Arguments... arguments) {
    auto* builder = static_cast<TreeBuilder*>(self);
    try {
        (builder->*handler)(arguments...);
    } catch (...) {
        // The exception waits here until RethrowFailure throws it again outside the parser's C
        // code. XML_FALSE means that the parse cannot be resumed.
        builder->exception_ = std::current_exception();
        XML_StopParser(builder->parser_, XML_FALSE);
    }
}

TreeBuilder::TreeBuilder(Tree& tree, XML_Parser parser, XML_Index origin)
    : tree_(tree), parser_(parser), origin_(origin), current_(tree.Document()), lastName_(tree.NoName()) {
    using Self = TreeBuilder;
    // The parser keeps this address for its callbacks, so the builder must stay where it is while
    // parsing goes on.
    XML_SetUserData(parser, this);
    XML_SetElementHandler(parser, &Call<&Self::StartElement, const char*, const char**>,
                          &Call<&Self::EndElement, const char*>);
    XML_SetCharacterDataHandler(parser, &Call<&Self::Text, const char*, int>);
    XML_SetCdataSectionHandler(parser, &Call<&Self::StartCData>, &Call<&Self::EndCData>);
    XML_SetCommentHandler(parser, &Call<&Self::Comment, const char*>);
    XML_SetProcessingInstructionHandler(parser, &Call<&Self::Instruction, const char*, const char*>);
    XML_SetXmlDeclHandler(parser, &Call<&Self::Declaration, const char*, const char*, int>);
    XML_SetStartDoctypeDeclHandler(parser, &Call<&Self::Doctype, const char*, const char*, const char*, int>);
}

void TreeBuilder::Refuse(std::wstring reason) {
    // Expat may still deliver a callback after the stop. When an empty second top level element is
    // refused, its end may follow with depth_ 0 and refuse again; the first reason and position
    // must survive.
    if (refusal_.empty()) {
        refusal_ = std::move(reason);
        refusedAt_ = XML_GetCurrentByteIndex(parser_);
    }
    XML_StopParser(parser_, XML_FALSE);
}

void TreeBuilder::StartElement(const char* name, const char** attributes) {
    FlushText();
    if (end_ >= 0) return Refuse(L"Only one top level element is allowed in an XML document.");
    if (++depth_ > deepestNesting) return Refuse(L"The elements are nested too deeply.");
    Node* element = tree_.Create(NODE_ELEMENT, Find(name));
    element->place = static_cast<std::uint32_t>(XML_GetCurrentByteIndex(parser_) - origin_);
    bool prefixed = false;
    for (; *attributes; attributes += 2) {
        Node* attribute = tree_.Create(NODE_ATTRIBUTE, Find(attributes[0]), attributes[1]);
        Insert(element, attribute);
        if (Name* prefix = attribute->name->declares) {
            bindings_.Make(element, prefix, attribute->uri);
        } else if (attribute->name->prefix != tree_.NoName()) {
            prefixed = true;
        }
    }
    // Resolving waits until the whole attribute list is read, because a prefix may be used before
    // it is declared, as when p:b stands before xmlns:p in one tag.
    Resolve(element);
    for (Node* attribute = prefixed ? element->firstAttribute : nullptr; attribute;
         attribute = attribute->next) {
        if (!attribute->name->declares && attribute->name->prefix != tree_.NoName()) Resolve(attribute);
    }
    Insert(current_, element);
    current_ = element;
}

// Most documents repeat a few tags, so that a name tells the next one.
Name* TreeBuilder::Find(const char* name) {
    Name* guess = lastName_->follower;
    const std::size_t length = guess ? guess->text.size() : 0;
    // strncmp stops at the end of a shorter name, so name[length] is read only when that many
    // characters match. With the guess "item" and the name "items", name[4] is 's', and the name
    // is interned as the new follower.
    if (!guess || std::strncmp(name, guess->text.data(), length) != 0 || name[length] != 0) {
        guess = lastName_->follower = tree_.Intern(name);
    }
    return lastName_ = guess;
}

void TreeBuilder::Resolve(Node* node) {
    const Name* prefix = node->name->prefix;
    if (prefix->bound != tree_.NoName()) node->uri = prefix->bound;
    if (!node->uri && prefix != tree_.NoName() && prefix->text != "xml") {
        Refuse(L"Reference to undeclared namespace prefix: '" + FromUtf8(prefix->text) + L"'.");
    }
}

void TreeBuilder::EndElement(const char*) {
    FlushText();
    if (depth_ == 0) return Refuse(L"This end tag has no start tag.");
    bindings_.Leave(current_);
    current_ = current_->parent;
    // An end tag of four bytes at index 3 gives 7. From now on end_ is not negative, which makes
    // StartElement refuse a second top level element.
    if (--depth_ == 0) end_ = XML_GetCurrentByteIndex(parser_) + XML_GetCurrentByteCount(parser_);
}

void TreeBuilder::Text(const char* text, int length) {
    if (depth_ == 0) return Refuse(textOutside);
    text_.append(text, length);
}

void TreeBuilder::FlushText() {
    if (text_.empty()) return;
    // Blanks between tags make no node. The validator relies on this where an element may have no
    // text.
    if (!IsBlank(text_)) Insert(current_, tree_.Create(NODE_TEXT, nullptr, text_));
    text_.clear();
}

void TreeBuilder::StartCData() {
    if (depth_ == 0) return Refuse(textOutside);
    // Makes a node of the text before the section, so that text_ holds just the section's own
    // characters when EndCData comes.
    FlushText();
}

void TreeBuilder::EndCData() {
    // Unlike FlushText this keeps an empty or blank section as a node.
    Insert(current_, tree_.Create(NODE_CDATA_SECTION, nullptr, text_));
    text_.clear();
}

void TreeBuilder::Comment(const char* text) {
    FlushText();
    Insert(current_, tree_.Create(NODE_COMMENT, nullptr, text));
}

void TreeBuilder::Instruction(const char* name, const char* text) {
    FlushText();
    Insert(current_, tree_.Create(NODE_PROCESSING_INSTRUCTION, tree_.Intern(name), text));
}

// The encoding is left out: it says nothing about a text in memory.
void TreeBuilder::Declaration(const char* version, const char*, int standalone) {
    std::string text = "version=\"" + std::string(version ? version : "1.0") + '"';
    if (standalone >= 0) text += standalone ? " standalone=\"yes\"" : " standalone=\"no\"";
    Insert(current_, tree_.Create(NODE_PROCESSING_INSTRUCTION, tree_.Intern("xml"), text));
}

void TreeBuilder::Doctype(const char*, const char*, const char*, int) {
    Refuse(L"A document type declaration is not allowed.");
}

}  // namespace xml
