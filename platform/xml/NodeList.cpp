/*
 * Implements the node lists and the attribute map that callers receive as COM objects. A fixed
 * list keeps the objects it was given, while child lists and attribute maps read the links of the
 * tree at each call and so show later changes. These two hold a counted pointer to their node
 * besides the plain reference they work with, which keeps that reference valid.
 */
#include "platform/xml/NodeList.h"

#include "platform/xml/Failure.h"

namespace xml {

namespace {

class NodeList : public CComObjectRoot<IDispatchImpl<IXMLDOMNodeList>> {
public:
    // Goes through the derived class's Getitem. At the end next_ stays put, so a live list that
    // grows later can continue.
    IXMLDOMNodePtr nextNode() override {
        IXMLDOMNodePtr node = Getitem(next_);
        if (node) ++next_;
        return node;
    }
    void reset() override { next_ = 0; }

protected:
    ~NodeList() = default;

private:
    LONG next_ = 0;
};

class FixedList : public NodeList {
public:
    explicit FixedList(std::vector<IXMLDOMNodePtr> nodes) : nodes_(std::move(nodes)) {}

    LONG Getlength() override { return static_cast<LONG>(nodes_.size()); }
    IXMLDOMNodePtr Getitem(LONG index) override {
        return index >= 0 && index < Getlength() ? nodes_[index] : nullptr;
    }

private:
    std::vector<IXMLDOMNodePtr> nodes_;
};

// Remembers where it was, so that a walk by index does not begin anew at each step.
class ChildList : public NodeList {
public:
    explicit ChildList(IXMLDOMNode* parent) : holder_(parent), parent_(NodeObject::Of(parent)) {}

    LONG Getlength() override {
        Refresh();
        // -1 means not yet counted; the body sets it to 0 first, so it runs at most once.
        while (length_ < 0) {
            length_ = 0;
            for (const Node* child = parent_.node->firstChild; child; child = child->next) ++length_;
        }
        return length_;
    }

    IXMLDOMNodePtr Getitem(LONG index) override {
        Refresh();
        if (index < 0) return nullptr;
        // Links lead only forward: after index 5, index 6 takes one step, but index 3 starts again
        // at the first child.
        if (!last_ || index < lastIndex_) {
            last_ = parent_.node->firstChild;
            lastIndex_ = 0;
        }
        Node* child = last_;
        for (LONG at = lastIndex_; child && at < index; ++at) child = child->next;
        if (!child) return nullptr;
        last_ = child;
        lastIndex_ = index;
        return parent_.document->ObjectOf(child);
    }

private:
    // Has to run before last_ or length_ is used, since after a change last_ may point to a node
    // that is no longer a child. lastIndex_ can stay, because Getitem resets it when last_ is
    // null.
    void Refresh() {
        if (moves_ == parent_.moves && changes_ == parent_.document->Changes()) return;
        moves_ = parent_.moves;
        changes_ = parent_.document->Changes();
        last_ = nullptr;
        length_ = -1;
    }

    IXMLDOMNodePtr holder_;
    NodeObject& parent_;
    // These initialisers read parent_, so it must be declared before them.
    ULONG moves_ = parent_.moves;
    ULONG changes_ = parent_.document->Changes();
    Node* last_ = nullptr;
    LONG lastIndex_ = 0;
    LONG length_ = -1;
};

class AttributeMap : public CComObjectRoot<IDispatchImpl<IXMLDOMNamedNodeMap>> {
public:
    explicit AttributeMap(IXMLDOMNode* element) : holder_(element), element_(NodeObject::Of(element)) {}

    LONG Getlength() override {
        LONG length = 0;
        for (const Node* attribute = element_.node->firstAttribute; attribute; attribute = attribute->next)
            ++length;
        return length;
    }
    IXMLDOMNodePtr Getitem(LONG index) override {
        Node* attribute = index >= 0 ? element_.node->firstAttribute : nullptr;
        for (; attribute && index > 0; --index) attribute = attribute->next;
        return element_.document->ObjectOf(attribute);
    }
    IXMLDOMNodePtr setNamedItem(IXMLDOMNode* attribute) override {
        NodeObject& added = NodeObject::Of(attribute);
        if (added.node->type != NODE_ATTRIBUTE) Fail(E_INVALIDARG, L"Only attributes can be set here.");
        // Already on this element, so there is nothing to replace.
        if (added.node->parent == element_.node) return attribute;
        element_.document->MakeRoom();
        Node* moved = element_.document->TakeIn(added);
        // One of the same name gives its place.
        Node* old = FindAttribute(element_.node, moved->name->text);
        // The old attribute marks the place, so it is unlinked only after the insertion: a, b, c
        // becomes a, new b, old b, c and then a, new b, c.
        Insert(element_.node, moved, old);
        if (old) Unlink(old);
        return attribute;
    }

private:
    IXMLDOMNodePtr holder_;
    NodeObject& element_;
};

}  // namespace

// Creates all objects at once, so later changes to the tree do not alter the list.
IXMLDOMNodeListPtr ListOfNodes(CDOMDocument& document, const std::vector<Node*>& nodes) {
    std::vector<IXMLDOMNodePtr> objects;
    objects.reserve(nodes.size());
    for (Node* node : nodes) objects.push_back(document.ObjectOf(node));
    return Make<FixedList>(std::move(objects));
}

IXMLDOMNodeListPtr ListOfChildren(IXMLDOMNode* parent) {
    return Make<ChildList>(parent);
}

IXMLDOMNamedNodeMapPtr MapOfAttributes(IXMLDOMNode* element) {
    return Make<AttributeMap>(element);
}

}  // namespace xml
