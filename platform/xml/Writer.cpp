#include "platform/xml/Writer.h"

#include <array>

#include "platform/system/Text.h"
#include "platform/xml/Utf8.h"

namespace xml {

namespace {

// Where a byte cannot stand as it is: in text, in attributes, or (`raw`) in sections that know no escapes.
enum Place : unsigned char { inText = 1, inAttribute = 2, raw = 4 };

// 0xEF begins the two characters beyond ASCII that XML cannot hold.
constexpr auto special = [] {
    std::array<unsigned char, 256> places{};
    for (int byte = 0; byte < 0x20; ++byte) places[byte] = inText | inAttribute | raw;
    places['\t'] = places['\n'] = places['"'] = inAttribute;
    places['&'] = places['<'] = places['>'] = places['\r'] = inText | inAttribute;
    places[0xEF] = inText | inAttribute | raw;
    return places;
}();

// Writes the character that begins at `next` and returns how many bytes it has.
std::size_t WriteSpecial(std::string& out, std::string_view next) {
    switch (next[0]) {
        case '&': out += "&amp;"; return 1;
        case '<': out += "&lt;"; return 1;
        case '>': out += "&gt;"; return 1;
        case '"': out += "&quot;"; return 1;
        case '\t': out += "&#9;"; return 1;
        case '\n': out += "&#10;"; return 1;
        case '\r': out += "&#13;"; return 1;
        case '\xEF': {
            const std::string_view character = next.substr(0, 3);
            if (character == "\xEF\xBF\xBE" || character == "\xEF\xBF\xBF")
                out += '?';
            else
                out += character;
            return 3;
        }
        default: out += '?'; return 1;
    }
}

void WriteText(std::string& out, std::string_view text, Place place) {
    std::size_t written = 0;
    for (std::size_t i = 0; i < text.size();) {
        if (!(special[static_cast<unsigned char>(text[i])] & place)) {
            ++i;
            continue;
        }
        out += text.substr(written, i - written);
        written = i += WriteSpecial(out, text.substr(i));
    }
    out += text.substr(written);
}

// A comment cannot hold two hyphens together, nor end with one.
std::string CommentText(std::string_view value) {
    std::string text(value);
    for (std::size_t i = 0; i < text.size(); ++i) {
        if (text[i] == '-' && (i + 1 == text.size() || text[i + 1] == '-')) text[i] = '?';
    }
    return text;
}

class Writer {
public:
    Writer(const Tree& tree, const Node* top) : tree_(tree), top_(top) {
        // A text has about a third of the size of its tree.
        out_.reserve(top->type == NODE_DOCUMENT ? tree.Size() / 3 : 1000);
    }

    std::string Write() && {
        const Node* node = top_;
        while (node) {
            Begin(node);
            if (node->firstChild) {
                node = node->firstChild;
                continue;
            }
            while (node != top_ && !node->next) End(node = node->parent);
            node = node == top_ ? nullptr : node->next;
        }
        return std::move(out_);
    }

private:
    void Begin(const Node* node) {
        switch (node->type) {
            case NODE_ELEMENT: BeginElement(node); break;
            case NODE_ATTRIBUTE: WriteAttribute(node->name->text, node->value); break;
            case NODE_TEXT: WriteText(out_, node->value, inText); break;
            case NODE_CDATA_SECTION: WriteSection("<![CDATA[", node->value, "]]>", "]]]]><![CDATA[>"); break;
            case NODE_COMMENT: WriteSection("<!--", CommentText(node->value), "-->", ""); break;
            case NODE_PROCESSING_INSTRUCTION:
                out_.append("<?").append(node->name->text);
                WriteSection(" ", node->value, "?>", "??");
                break;
            default: break;
        }
    }

    // Where the section's own end stands in its text, `instead` is written.
    void WriteSection(std::string_view begin, std::string_view text, std::string_view end,
                      std::string_view instead) {
        out_ += begin;
        for (std::size_t found; (found = text.find(end)) != std::string_view::npos;
             text.remove_prefix(found + end.size())) {
            WriteText(out_, text.substr(0, found), raw);
            out_ += instead;
        }
        WriteText(out_, text, raw);
        out_ += end;
    }

    void BeginElement(const Node* element) {
        out_ += '<';
        out_ += element->name->text;
        for (const Node* attribute = element->firstAttribute; attribute; attribute = attribute->next) {
            if (Name* prefix = attribute->name->declares) bindings_.Make(element, prefix, attribute->uri);
        }
        Declare(element, element);
        for (const Node* attribute = element->firstAttribute; attribute; attribute = attribute->next) {
            if (!attribute->name->declares && !attribute->name->prefix->text.empty())
                Declare(element, attribute);
        }
        for (const Node* attribute = element->firstAttribute; attribute; attribute = attribute->next) {
            out_ += ' ';
            WriteAttribute(attribute->name->text, attribute->value);
        }
        out_ += element->firstChild ? ">" : "/>";
        if (!element->firstChild) bindings_.Leave(element);
    }

    void End(const Node* node) {
        if (node->type != NODE_ELEMENT) return;
        out_.append("</").append(node->name->text) += '>';
        bindings_.Leave(node);
    }

    // Declares the prefix of the element or of one of its attributes where the text so far gives it another
    // meaning than the tree does. What the element declares itself stands.
    void Declare(const Node* element, const Node* named) {
        Name* prefix = named->name->prefix;
        Name* uri = named->uri;
        if (!uri && !prefix->bound) uri = tree_.NamespaceOf(prefix, top_->parent);
        if (!uri || uri == prefix->bound || bindings_.Has(element, prefix)) return;
        bindings_.Make(element, prefix, uri);
        out_ += ' ';
        WriteAttribute(prefix->text.empty() ? "xmlns" : "xmlns:" + std::string(prefix->text), uri->text);
    }

    void WriteAttribute(std::string_view name, std::string_view value) {
        out_.append(name).append("=\"");
        WriteText(out_, value, inAttribute);
        out_ += '"';
    }

    const Tree& tree_;
    const Node* top_;
    Bindings bindings_;
    std::string out_;
};

}  // namespace

std::string Write(const Tree& tree, const Node* node) {
    return Writer(tree, node).Write();
}

}  // namespace xml

std::wstring EscapeXmlAttribute(std::wstring_view value) {
    std::string escaped;
    xml::WriteText(escaped, ToUtf8(value), xml::inAttribute);
    std::wstring text = FromUtf8(escaped);
    for (std::size_t quote = 0; (quote = text.find(L'\'', quote)) != std::wstring::npos;)
        text.replace(quote, 1, L"&apos;");
    return text;
}
