#pragma once

#include <cstddef>
#include <string>
#include <string_view>
#include <vector>

#include "platform/xml/Tree.h"

// A query of the selection rule (see Selection.h), taken apart once and kept for the next time.

namespace xml {

struct NameTest {
    std::string prefix;
    std::string local;
    std::string written;

    // What the names are in the tree that is searched; set before each search.
    const Name* writtenName = nullptr;
    const Name* localName = nullptr;  // with `uri`, when the selection namespaces bind the prefix
    const Name* uri = nullptr;
};

struct Condition;

struct Step {
    enum Axis { Self, Parent, Child, Attribute };

    bool anywhere = false;  // "//" stands before it
    Axis axis = Child;
    std::size_t firstName = 0;  // among the query's names
    std::size_t names = 0;      // any of so many; none for "*"
    std::vector<Condition> conditions;
    bool counts = false;  // one of the conditions is a position
};

struct Path {
    bool absolute = false;
    bool climbs = false;  // ".." follows a step that may find several nodes
    std::vector<Step> steps;
};

struct Condition {
    enum Kind { Position, Exists, Equals, Not, And };

    Kind kind = Exists;
    std::size_t position = 0;
    Path path;                        // Exists and Equals
    std::string value;                // Equals
    std::vector<Condition> operands;  // Not: one; And: several
};

struct Query {
    std::vector<Path> paths;
    std::vector<NameTest> names;
    bool leaves = false;  // may find nodes that do not stand below the one it starts from

    // The calling thread's copy of this query. A malformed one raises _com_error.
    static Query& Of(std::wstring_view text);
};

}  // namespace xml
