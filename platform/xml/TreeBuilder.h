#pragma once

#include <exception>
#include <expat.h>
#include <string>

#include "platform/xml/Tree.h"

namespace xml {

inline constexpr int deepestNesting = 256;

// Builds a tree from the events of a parser, which it takes over for as long as it lives.
class TreeBuilder {
public:
    // `origin` is the parser's byte index where the document's text begins.
    TreeBuilder(Tree& tree, XML_Parser parser, XML_Index origin = 0);

    // Why the parser was stopped, if it was stopped here.
    const std::wstring& Refusal() const { return refusal_; }
    XML_Index RefusedAt() const { return refusedAt_; }
    void RethrowFailure() const {
        if (exception_) std::rethrow_exception(exception_);
    }
    // The parser's byte index behind the document element; -1 before its end.
    XML_Index End() const { return end_; }

private:
    template <auto handler, class... Arguments>
    static void Call(void* self, Arguments... arguments);

    void Refuse(std::wstring reason);
    void StartElement(const char* name, const char** attributes);
    void EndElement(const char* name);
    void Text(const char* text, int length);
    void StartCData();
    void EndCData();
    void Comment(const char* text);
    void Instruction(const char* name, const char* text);
    void Declaration(const char* version, const char* encoding, int standalone);
    void Doctype(const char* name, const char* system, const char* publicId, int hasSubset);
    Name* Find(const char* name);
    void Resolve(Node* node);
    void FlushText();

    Tree& tree_;
    const XML_Parser parser_;
    const XML_Index origin_;
    XML_Index end_ = -1;
    Node* current_;
    Name* lastName_;
    int depth_ = 0;
    std::string text_;  // what has come since the last tag
    Bindings bindings_;
    std::wstring refusal_;
    XML_Index refusedAt_ = 0;
    std::exception_ptr exception_;
};

}  // namespace xml
