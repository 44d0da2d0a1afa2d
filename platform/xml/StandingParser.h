#pragma once

#include <expat.h>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/xml/Tree.h"

namespace xml {

struct ParserDeleter {
    void operator()(XML_Parser parser) const { XML_ParserFree(parser); }
};
using ParserPtr = std::unique_ptr<std::remove_pointer_t<XML_Parser>, ParserDeleter>;

// A parser without a document.
ParserPtr NewParser(const char* encoding);

// Reads small documents, one after the other, in half the time that a new parser needs: each thread has a
// parser that stands inside an element which never ends, so that it still knows the names of the last
// documents.
//
// Only a document that this way cannot misjudge is taken: one element, with nothing but blanks around it and
// an XML declaration in front that is known from a document read the ordinary way.
class StandingParser {
public:
    static StandingParser& OfThread();

    // False when the document has to be read the ordinary way, be it good or bad. The tree is then to be
    // thrown away.
    bool Parse(Tree& tree, std::wstring_view text);
    // Remembers the XML declaration of a good document.
    void Learn(const Tree& tree, std::wstring_view text);

private:
    struct Declaration {
        std::wstring text;
        std::string value;
    };

    const Declaration* Known(std::wstring_view declaration) const;

    ParserPtr parser_;
    XML_Index read_ = 0;  // bytes that it has been given
    std::vector<Declaration> declarations_;
};

}  // namespace xml
