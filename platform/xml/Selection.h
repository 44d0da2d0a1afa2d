#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "platform/xml/Tree.h"

// The selection rule. A query is a path of names:
//
//   /a/b   //a   .//a   ./a   ../a   a/*/b        steps; "//" goes through everything below
//   a/@b   //@b   @*                              attributes
//   //a|//b   (a|b)   //(a|b)                     either; inside a step only names
//   a[@b]   a[@b='v' and c]   a[not(b)]   a[b/@c='v']   a[0]     conditions; positions count from 0
//
// A name without prefix matches what is written without prefix, whatever its namespace. A prefix that the
// selection namespaces bind matches by namespace, and as written where nothing binds the node's own prefix;
// any other prefix matches as written. "/" is the top of the tree in which the node stands, also of a tree
// that was taken out of its document.

namespace xml {

using SelectionNamespaces = std::vector<std::pair<std::string, std::string>>;  // prefix and namespace

// The nodes in document order; with `first`, only the first one. A malformed query raises _com_error.
std::vector<Node*> Select(Tree& tree, Node* node, std::wstring_view query,
                          const SelectionNamespaces& namespaces, bool first);

}  // namespace xml
