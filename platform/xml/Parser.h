#pragma once

#include <string>
#include <string_view>

#include "platform/xml/Tree.h"

namespace xml {

// Why and where a document was refused; positions count characters, line and column from 1.
struct ParseFailure {
    HRESULT code = S_OK;
    std::wstring reason;
    std::wstring sourceLine;
    LONG line = 0;
    LONG column = 0;
    LONG position = 0;  // from the start of the text, from 0
};

inline constexpr int deepestNesting = 256;

// These fill an empty tree. White-space-only text is dropped. Document type declarations are refused: no DTD
// is ever read, and without it its entities would silently be lost. A text's encoding declaration is ignored.
bool ParseText(Tree& tree, std::wstring_view text, ParseFailure& failure);
bool ParseFile(Tree& tree, const std::wstring& path, ParseFailure& failure);

}  // namespace xml
