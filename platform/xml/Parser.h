#pragma once

#include <string>
#include <string_view>

#include "platform/xml/Tree.h"

namespace xml {

// Why and where a document was refused.
struct ParseFailure {
    HRESULT code = S_OK;
    std::wstring reason;
    std::wstring sourceText;  // of the line, around the place
    LONG line = 0;            // from 1
    LONG column = 0;          // in characters, from 1
    LONG position = 0;        // in characters from the start of the document, from 0
};

// These fill an empty tree. White-space-only text is dropped. Document type declarations are refused: no DTD
// is ever read, and without it its entities would silently be lost.
//
// Until the tree is changed or searched, `place` of an element tells where in the bytes its tag begins.
bool ParseText(Tree& tree, std::wstring_view text, ParseFailure& failure);   // whatever encoding it declares
bool ParseBytes(Tree& tree, std::string_view bytes, ParseFailure& failure);  // in the encoding it declares

// Fills in line, column, position and source text of a place.
void Locate(std::string_view bytes, std::size_t place, ParseFailure& failure);

}  // namespace xml
