/*
 * Builds and changes the node tree and keeps its names in a hash table. Names and namespaces are
 * stored once in the tree's arena, so other code compares pointers instead of texts; Intern and
 * InternUri add what Find and FindUri only look up. Nodes are created unattached, then linked by
 * Insert and released from their place by Unlink. Namespaces are worked out on demand by walking
 * from a node towards the top, unless the node carries its own.
 */
#include "platform/xml/Tree.h"

#include <random>

namespace xml {

namespace {

// Must be a power of two, since buckets are picked by masking the hash; growing by four keeps it
// one.
constexpr std::size_t firstBuckets = 64;

// Folds the 128-bit product, so that the high bits of the input also reach the low bits that pick
// a bucket. For 2^32 times 2^32 the low half is 0 and the high half 1, which gives 1.
std::uint64_t Mix(std::uint64_t a, std::uint64_t b) {
    const auto product = static_cast<unsigned __int128>(a) * b;
    return static_cast<std::uint64_t>(product) ^ static_cast<std::uint64_t>(product >> 64);
}

// Seeded anew in each process: a document must not be able to put all its names into one bucket.
std::size_t Hash(std::string_view text) {
    // The lowest bit is set because a seed of 0 would make the last Mix return 0 for any text.
    static const std::uint64_t seed =
        (std::uint64_t{std::random_device{}()} << 32 | std::random_device{}()) | 1;
    const char* next = text.data();
    std::size_t left = text.size();
    std::uint64_t hash = seed ^ left;
    std::uint64_t word = 0;
    for (; left >= sizeof word; next += sizeof word, left -= sizeof word) {
        std::memcpy(&word, next, sizeof word);
        hash = Mix(hash ^ word, 0x9E3779B97F4A7C15);
    }
    // The last 0 to 7 bytes are padded with zeros. The length went into the hash at the start, so
    // a text and the same text with zero bytes added still start differently.
    word = 0;
    std::memcpy(&word, next, left);
    return Mix(hash ^ word, seed);
}

bool IsSimpleName(std::string_view text) {
    return !text.empty() && !(text[0] >= '0' && text[0] <= '9') && text[0] != '-' && text[0] != '.' &&
           std::all_of(text.begin(), text.end(), IsNameByte);
}

}  // namespace

// A second colon fails because it is no name byte, and `:b` or `a:` fails because one part is
// empty.
bool IsQualifiedName(std::string_view text) {
    const std::size_t colon = text.find(':');
    if (colon == std::string_view::npos) return IsSimpleName(text);
    return IsSimpleName(text.substr(0, colon)) && IsSimpleName(text.substr(colon + 1));
}

// Attributes and children are two separate lists that share the same link fields. `node` must be
// in neither, and `before`, if given, must be in the list that the type of `node` selects, or the
// ends of the lists go wrong.
void Insert(Node* parent, Node* node, Node* before) {
    const bool attribute = node->type == NODE_ATTRIBUTE;
    Node*& first = attribute ? parent->firstAttribute : parent->firstChild;
    Node*& last = attribute ? parent->lastAttribute : parent->lastChild;
    node->parent = parent;
    node->next = before;
    node->previous = before ? before->previous : last;
    (node->previous ? node->previous->next : first) = node;
    (before ? before->previous : last) = node;
}

void Unlink(Node* node) {
    Node* parent = node->parent;
    // A node that stands nowhere is left alone, so unlinking twice does no harm.
    if (!parent) return;
    const bool attribute = node->type == NODE_ATTRIBUTE;
    (node->previous ? node->previous->next
     : attribute    ? parent->firstAttribute
                    : parent->firstChild) = node->next;
    (node->next  ? node->next->previous
     : attribute ? parent->lastAttribute
                 : parent->lastChild) = node->previous;
    node->parent = node->previous = node->next = nullptr;
}

std::string TextOf(const Node* node) {
    if (node->type != NODE_ELEMENT && node->type != NODE_DOCUMENT) return std::string(node->value);
    std::string text;
    // Comments and instructions below are passed over, while CDATA counts as text.
    for (const Node* below = node; (below = NextBelow(node, below));) {
        if (below->type == NODE_TEXT || below->type == NODE_CDATA_SECTION) text += below->value;
    }
    return text;
}

Tree::Tree() : buckets_(firstBuckets) {
    // The empty name is its own prefix and local name, so code may follow these pointers without a
    // test for null.
    empty_.prefix = empty_.local = &empty_;
}

Node* Tree::DocumentElement() const {
    Node* child = document_.firstChild;
    while (child && child->type != NODE_ELEMENT) child = child->next;
    return child;
}

Name* Tree::Find(std::string_view text, std::size_t hash) const {
    Name* name = buckets_[hash & (buckets_.size() - 1)];
    while (name && (name->hash != hash || name->text != text)) name = name->nextInBucket;
    return name;
}

Name* Tree::Find(std::string_view name) const {
    return name.empty() ? const_cast<Name*>(&empty_) : Find(name, Hash(name));
}

Name* Tree::FindUri(std::string_view uri) const {
    // Must use the same complement as InternUri, or a stored namespace would not be found.
    return uri.empty() ? const_cast<Name*>(&empty_) : Find(uri, ~Hash(uri));
}

Name* Tree::Intern(std::string_view text) {
    if (text.empty()) return &empty_;
    const std::size_t hash = Hash(text);
    if (Name* name = Find(text, hash)) return name;

    // Added before its parts are interned. That may grow the table, but growing only relinks the
    // names and does not move them, so `name` stays good. The parts contain no colon, so the
    // recursion ends there.
    Name* name = Add(text, hash);
    const std::size_t colon = text.find(':');
    if (text == "xmlns") {
        // `xmlns` declares the empty prefix and `xmlns:p` declares p. A name with two colons, such
        // as `a:b:c`, is not split and remains its own local name.
        name->declares = &empty_;
    } else if (colon != std::string_view::npos && colon == text.rfind(':')) {
        name->prefix = Intern(text.substr(0, colon));
        name->local = Intern(text.substr(colon + 1));
        if (name->prefix->text == "xmlns") name->declares = name->local;
    }
    return name;
}

// Namespaces share the table under the complement of their hash, so that none is taken for a name.
Name* Tree::InternUri(std::string_view uri) {
    if (uri.empty()) return &empty_;
    const std::size_t hash = ~Hash(uri);
    Name* name = Find(uri, hash);
    return name ? name : Add(uri, hash);
}

Name* Tree::Add(std::string_view text, std::size_t hash) {
    // The 65th name takes the table from 64 to 256 buckets. This has to happen before the bucket
    // below is chosen, as that reference would otherwise point into the old table.
    if (++names_ > buckets_.size()) {
        std::vector<Name*> buckets(buckets_.size() * 4);
        for (Name* name : buckets_) {
            while (name) {
                Name*& bucket = buckets[name->hash & (buckets.size() - 1)];
                // Puts the name at the head of its new bucket, links the former head behind it and
                // moves on to the old successor, all without a new allocation.
                name = std::exchange(name->nextInBucket, std::exchange(bucket, name));
            }
        }
        buckets_.swap(buckets);
    }
    Name*& bucket = buckets_[hash & (buckets_.size() - 1)];
    Name* name =
        arena_.New<Name>(arena_.Copy(text), &empty_, nullptr, nullptr, nullptr, nullptr, bucket, hash);
    name->local = name;
    return bucket = name;
}

Node* Tree::Create(DOMNodeType type, Name* name, std::string_view value) {
    Node* node = arena_.New<Node>(type);
    node->name = name;
    node->value = arena_.Copy(value);
    // A declaration carries the namespace it declares, which is what the search in NamespaceOf
    // reads.
    if (name && name->declares) node->uri = InternUri(value);
    return node;
}

void Tree::SetValue(Node* node, std::string_view value) {
    // Values that change again and again mostly fit where they stand.
    if (!value.empty() && value.size() <= Arena::Rounded(node->value.size())) {
        // Room is judged by the present length: after a long value has been replaced by a short
        // one, a later long value may need a new copy.
        char* place = const_cast<char*>(node->value.data());
        std::memmove(place, value.data(), value.size());
        node->value = {place, value.size()};
    } else {
        node->value = arena_.Copy(value);
    }
    if (node->name && node->name->declares) node->uri = InternUri(value);
}

Node* Tree::SetAttribute(Node* element, std::string_view writtenName, std::string_view value) {
    Node* attribute = FindAttribute(element, writtenName);
    if (!attribute) {
        attribute = Create(NODE_ATTRIBUTE, Intern(writtenName));
        Insert(element, attribute);
    }
    // Also for a new attribute, which was made without a value; this sets the namespace if it is a
    // declaration.
    SetValue(attribute, value);
    return attribute;
}

Name* Tree::NamespaceOf(const Node* node) const {
    if (!node->name || node->name->declares) return nullptr;
    if (node->uri) return node->uri;
    if (node->type == NODE_ATTRIBUTE) {
        // An attribute without prefix has no namespace, because a default namespace applies to
        // elements only.
        return node->name->prefix == &empty_ || !node->parent ? nullptr
                                                              : NamespaceOf(node->name->prefix, node->parent);
    }
    return NamespaceOf(node->name->prefix, node);
}

Name* Tree::NamespaceOf(const Name* prefix, const Node* element) const {
    for (; element && element->type == NODE_ELEMENT; element = element->parent) {
        // A node that brought its namespace with it binds its prefix here even where no
        // declaration is written.
        Name* uri = element->name->prefix == prefix ? element->uri : nullptr;
        for (const Node* attribute = element->firstAttribute; attribute && !uri;
             attribute = attribute->next) {
            const Name* name = attribute->name;
            // An attribute with the same prefix may have brought the namespace too. The empty
            // prefix is left out, as an attribute without prefix says nothing about the default
            // namespace.
            if (name->declares == prefix || (name->prefix == prefix && prefix != &empty_))
                uri = attribute->uri;
        }
        // `xmlns=''` yields the empty name, which ends the search with none. In `<a xmlns='u'><b
        // xmlns=''/></a>` the search from b therefore never reaches u.
        if (uri) return uri == &empty_ ? nullptr : uri;
    }
    return nullptr;
}

Node* Tree::Copy(const Node* source, bool deep) {
    const auto copyOne = [this](const Node* node) {
        // Names are interned again because the source may belong to another tree, whose pointers
        // mean nothing in this one.
        Node* copy = Create(node->type, node->name ? Intern(node->name->text) : nullptr, node->value);
        if (node->uri) copy->uri = InternUri(node->uri->text);
        return copy;
    };
    const auto copyWithAttributes = [&copyOne](const Node* node) {
        Node* copy = copyOne(node);
        for (const Node* attribute = node->firstAttribute; attribute; attribute = attribute->next) {
            Insert(copy, copyOne(attribute));
        }
        return copy;
    };

    Node* top = copyWithAttributes(source);
    Node* copy = top;  // of `node`
    // Walks without recursion, so depth costs no stack. Without `deep` the loop does not run, and
    // the copy has attributes but no children.
    for (const Node* node = source; deep;) {
        const Node* next = NextBelow(source, node);
        if (!next) break;
        // Climbs in source and copy together until `node` is the parent of `next`. In
        // `<a><b><c/></b><d/></a>`, after c comes d: both sides go up two levels, and d is added
        // to the copied a.
        for (; node != next->parent; node = node->parent) copy = copy->parent;
        Node* added = copyWithAttributes(next);
        Insert(copy, added);
        copy = added;
        node = next;
    }
    return top;
}

}  // namespace xml
