/*
 * Runs a query against a tree of nodes. Select looks the query's names up in the tree and starts a
 * Search for each path, in which Visit handles one step and goes on through Take or TakeBelow
 * until no step is left. Conditions with a path are answered by nested searches that stop at the
 * first hit. A search notes whether its nodes may be out of document order; Select sorts them
 * then, or when several paths found something.
 */
#include "platform/xml/Selection.h"

#include <algorithm>

#include "platform/xml/Query.h"

namespace xml {

namespace {

// One search along one path, depth first. It finds nodes in document order unless `Unordered` tells
// otherwise.
class Search {
public:
    enum Extent { All, First, Any };  // Any: only whether there is one

    // Serves a single Run, as found_ and nodes_ are not reset. The text behind `value` must
    // outlive the search; with it, only nodes of exactly that text are found.
    Search(const Tree& tree, const Query& query, Extent extent, const std::string* value = nullptr)
        : tree_(tree), query_(query), extent_(extent), value_(value) {}

    void Run(const Path& path, Node* node) {
        if (path.absolute) {
            while (node->parent) node = node->parent;
        }
        // Only the whole result tells which node is the first.
        open_ = path.climbs;
        unordered_ = path.climbs;
        Visit(path, 0, node);
    }

    bool Found() const { return found_; }
    bool Unordered() const { return unordered_; }
    std::vector<Node*>& Nodes() { return nodes_; }

private:
    // With First, a hit ends the search only when no open search could still turn up an earlier
    // node.
    bool Done() const { return found_ && (extent_ == Any || (extent_ == First && open_ == 0)); }

    // Goes on from `node`, which the steps before `index` have found.
    void Visit(const Path& path, std::size_t index, Node* node) {
        if (index == path.steps.size()) {
            if (value_ && !HasValue(node)) return;
            found_ = true;
            if (extent_ != Any) nodes_.push_back(node);
            return;
        }
        const Step& step = path.steps[index];
        if (!step.anywhere) return Take(path, index, node);
        // Steps that count go through Take instead, which counts anew under each parent.
        if (step.axis == Step::Child && !step.counts) return TakeBelow(path, index, node);

        const bool ordered = step.axis == Step::Attribute;
        // Children are taken before grandchildren. If r holds an x and then a b, and x holds a b
        // too, r's own b is found first though it stands later, so First must not stop inside this
        // loop.
        open_ += !ordered;
        unordered_ |= !ordered;
        for (Node* below = node; below && !Done(); below = NextBelow(node, below)) Take(path, index, below);
        open_ -= !ordered;
    }

    void Take(const Path& path, std::size_t index, Node* node) {
        const Step& step = path.steps[index];
        std::size_t counted = 0;
        switch (step.axis) {
            case Step::Self:
                if (Holds(step, node, counted)) Visit(path, index + 1, node);
                break;
            case Step::Parent:
                if (node->parent && Holds(step, node->parent, counted)) Visit(path, index + 1, node->parent);
                break;
            case Step::Child:
            case Step::Attribute: {
                Node* next = step.axis == Step::Child ? node->firstChild : node->firstAttribute;
                for (; next && !Done(); next = next->next) {
                    if (Matches(step, next) && Holds(step, next, counted)) Visit(path, index + 1, next);
                }
                break;
            }
        }
    }

    // Every matching element below `top`. Elements found inside one another lead to nodes out of their order,
    // so that the first node is known only when the outermost of them has been searched to its end.
    void TakeBelow(const Path& path, std::size_t index, Node* top) {
        const Step& step = path.steps[index];
        const Step* after = index + 1 < path.steps.size() ? &path.steps[index + 1] : nullptr;
        // What "//" finds from an element inside a match it has already found from the match.
        const bool covers = after && after->anywhere && after->axis != Step::Parent && !after->counts;
        const bool disturbs = after && !covers && after->axis != Step::Attribute;

        const Node* outermost = nullptr;
        std::size_t counted = 0;
        Node* node = top->firstChild;
        while (node) {
            bool inside = true;
            if (Matches(step, node) && Holds(step, node, counted)) {
                if (outermost) {
                    unordered_ = true;
                } else if (disturbs) {
                    // For "//a/b", let an a hold an inner a with a b, and after it a b of its own.
                    // The outer b is found first but stands last, so open_ stays raised until the
                    // outer a is left.
                    outermost = node;
                    ++open_;
                }
                Visit(path, index + 1, node);
                // This leaves open_ raised only with Any, which ignores it; First is never done
                // while an outermost match is open.
                if (Done()) return;
                inside = !covers;
            }
            if (inside && node->firstChild) {
                node = node->firstChild;
                continue;
            }
            while (true) {
                if (node == outermost) {
                    outermost = nullptr;
                    --open_;
                    if (Done()) return;
                }
                if (node->next) break;
                node = node->parent;
                if (node == top) return;
            }
            node = node->next;
        }
    }

    bool Matches(const Step& step, const Node* node) const {
        if (node->type != (step.axis == Step::Attribute ? NODE_ATTRIBUTE : NODE_ELEMENT)) return false;
        // The names of a step are alternatives; a step without names takes any node of the right
        // type.
        if (step.names == 0) return true;
        for (std::size_t i = step.firstName; i < step.firstName + step.names; ++i) {
            const NameTest& test = query_.names[i];
            if (!test.uri) {
                if (node->name == test.writtenName) return true;
            } else if (node->name->local == test.localName || node->name == test.writtenName) {
                // The namespace is looked up only once a name fits. A node in a namespace must
                // match by uri and local name, one without by its name as written.
                const Name* uri = tree_.NamespaceOf(node);
                if (uri ? uri == test.uri && node->name->local == test.localName
                        : node->name == test.writtenName) {
                    return true;
                }
            }
        }
        return false;
    }

    // Conditions are tried in order up to the first that fails, so a position counts only nodes
    // that passed the conditions before it. Positions start at 0: position 1 holds for the second
    // such node.
    bool Holds(const Step& step, Node* node, std::size_t& counted) const {
        return std::all_of(step.conditions.begin(), step.conditions.end(), [&](const Condition& condition) {
            return condition.kind == Condition::Position ? counted++ == condition.position
                                                         : Holds(condition, node);
        });
    }

    bool Holds(const Condition& condition, Node* node) const {
        const auto holds = [this, node](const Condition& operand) { return Holds(operand, node); };
        switch (condition.kind) {
            case Condition::Not: return !holds(condition.operands[0]);
            case Condition::And:
                return std::all_of(condition.operands.begin(), condition.operands.end(), holds);
            default: break;
        }
        // A nested search needs its own state, as found_ and open_ belong to the one under way.
        Search search(tree_, query_, Any, condition.kind == Condition::Equals ? &condition.value : nullptr);
        search.Run(condition.path, node);
        return search.Found();
    }

    bool HasValue(const Node* node) const {
        return node->type == NODE_ATTRIBUTE ? node->value == *value_ : TextOf(node) == *value_;
    }

    const Tree& tree_;
    const Query& query_;
    Extent extent_;
    const std::string* value_;
    std::vector<Node*> nodes_;
    bool found_ = false;
    bool unordered_ = false;
    int open_ = 0;  // searches under way that may still find a node before the first one found
};

// Looks the names up in the tree, so that the nodes' names are compared by pointer.
void Prepare(Query& query, const Tree& tree, const SelectionNamespaces& namespaces) {
    static constexpr Name unused{};  // equal to no name of any tree

    // A uri that the tree does not know must not become null: Matches takes null for a prefix
    // without namespace and would compare the written name.
    const auto orUnused = [](const Name* name) { return name ? name : &unused; };
    for (NameTest& name : query.names) {
        name.writtenName = tree.Find(name.written);
        name.uri = nullptr;
        if (name.prefix.empty()) continue;
        for (const auto& [prefix, uri] : namespaces) {
            if (prefix != name.prefix) continue;
            name.localName = orUnused(tree.Find(name.local));
            name.uri = orUnused(tree.FindUri(uri));
        }
    }
}

// Numbers an element before its attributes and those before its children, so that comparing places
// gives document order. Equal nodes become neighbours, which is what unique needs to drop them.
void Sort(std::vector<Node*>& nodes, Node* top) {
    std::uint32_t place = 0;
    for (Node* node = top; node; node = NextBelow(top, node)) {
        node->place = ++place;
        for (Node* attribute = node->firstAttribute; attribute; attribute = attribute->next)
            attribute->place = ++place;
    }
    std::sort(nodes.begin(), nodes.end(), [](const Node* a, const Node* b) { return a->place < b->place; });
    nodes.erase(std::unique(nodes.begin(), nodes.end()), nodes.end());
}

}  // namespace

std::vector<Node*> Select(Tree& tree, Node* node, std::wstring_view text,
                          const SelectionNamespaces& namespaces, bool first) {
    Query& query = Query::Of(text);
    Prepare(query, tree, namespaces);

    Node* top = node;
    while (query.leaves && top->parent) top = top->parent;
    // Something taken out of its document is searched like a document of its own.
    Node loose{NODE_DOCUMENT};
    // The temporary document lets a path from the top find the loose root as a child. It lives
    // only in this call, so the root must be unlinked and the document itself dropped from the
    // result before returning.
    const bool isLoose = query.leaves && top->type != NODE_DOCUMENT;
    if (isLoose) Insert(&loose, std::exchange(top, &loose));

    std::vector<Node*> nodes;
    bool unordered = false;
    for (const Path& path : query.paths) {
        Search search(tree, query, first ? Search::First : Search::All);
        search.Run(path, node);
        if (!search.Found()) continue;
        // A second path's nodes are appended whatever their place, and may repeat those of the
        // first.
        unordered |= search.Unordered() || !nodes.empty();
        if (nodes.empty())
            nodes.swap(search.Nodes());
        else
            nodes.insert(nodes.end(), search.Nodes().begin(), search.Nodes().end());
    }
    if (unordered && nodes.size() > 1) Sort(nodes, top);
    if (isLoose) {
        std::erase(nodes, &loose);
        Unlink(loose.firstChild ? loose.firstChild : loose.firstAttribute);
    }
    // Each path brought its own candidates; after the sort the first of them all is the answer.
    if (first && nodes.size() > 1) nodes.resize(1);
    return nodes;
}

}  // namespace xml
