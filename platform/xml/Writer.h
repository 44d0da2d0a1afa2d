#pragma once

#include <string>

#include "platform/xml/Tree.h"

namespace xml {

// The text of a node and everything below it, with the namespace declarations that it needs from above. Names
// and attributes stand as they were written and in their order.
std::string Write(const Tree& tree, const Node* node);

}  // namespace xml
