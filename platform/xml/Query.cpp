/*
 * Turns the text of a selection query into paths, steps and conditions by recursive descent, and
 * keeps the results per thread. Query::Of runs a QueryParser on a text that it does not know yet.
 * The parser consumes what it recognises from the front of the unread rest, and a mismatch that no
 * other reading allows raises. The names of all steps go into one list in the query, where each
 * step holds a range.
 */
#include "platform/xml/Query.h"

#include <algorithm>
#include <functional>
#include <unordered_map>

#include "platform/system/Text.h"
#include "platform/xml/Failure.h"

namespace xml {

namespace {

// Bounds the recursion through nested parentheses and conditions, and so the stack that a query
// can use.
constexpr int deepestNesting = 32;
constexpr std::size_t mostSteps = 100;
constexpr std::size_t mostKept = 500;

class QueryParser {
public:
    // The first view stays whole for messages, the second shrinks to the unread end; their
    // difference in size is the position, in UTF-8 bytes.
    explicit QueryParser(std::string_view text) : text_(text), rest_(text) {}

    Query Parse() && {
        ParseUnion(query_.paths);
        if (!Skip().empty()) Fail();
        return std::move(query_);
    }

private:
    [[noreturn]] void Fail() const {
        xml::Fail(E_FAIL, L"Malformed query at position " + std::to_wstring(text_.size() - rest_.size()) +
                              L": " + FromUtf8(text_));
    }

    std::string_view Skip() {
        rest_.remove_prefix(std::min(rest_.find_first_not_of(" \t\r\n"), rest_.size()));
        return rest_;
    }
    // Tokens match by prefix, so callers try the longer one first: // before / and two dots before
    // one.
    bool Take(std::string_view token) {
        if (!Skip().starts_with(token)) return false;
        rest_.remove_prefix(token.size());
        return true;
    }
    void Expect(std::string_view token) {
        if (!Take(token)) Fail();
    }
    bool TakeWord(std::string_view word) {
        // The byte after the word must not continue a name, or "and" would be taken out of
        // "android".
        if (!Skip().starts_with(word) || (rest_.size() > word.size() && IsNameByte(rest_[word.size()])))
            return false;
        rest_.remove_prefix(word.size());
        return true;
    }

    // path ("|" path)*, where a whole union may stand in parentheses
    void ParseUnion(std::vector<Path>& paths) {
        if (++depth_ > deepestNesting) Fail();
        do {
            // A parenthesis can open a union, as in (a/b|c), or the names of a single step, as in
            // (a|b)/c.
            if (Skip().starts_with('(') && !AtNames()) {
                Expect("(");
                ParseUnion(paths);
                Expect(")");
            } else {
                paths.push_back(ParsePath());
            }
        } while (Take("|"));
        --depth_;
    }

    // Whether the parenthesis that comes next holds names only and so belongs to a step.
    bool AtNames() const {
        const std::size_t end = rest_.find(')');
        return rest_.substr(0, end).find_first_of("/@[.") == std::string_view::npos;
    }

    Path ParsePath() {
        Path path;
        bool anywhere = Take("//");
        path.absolute = anywhere || Take("/");
        query_.leaves |= path.absolute;
        // A lone / is complete without steps, but // must be followed by one.
        if (path.absolute && !anywhere &&
            (Skip().empty() || rest_.starts_with('|') || rest_.starts_with(')'))) {
            return path;
        }
        bool several = false;
        while (true) {
            const Step& step = path.steps.emplace_back(ParseStep(anywhere));
            if (path.steps.size() > mostSteps) Fail();
            // Set before this step is added to the several, so that it counts for later steps
            // only: a/.. climbs, since many a may share one parent, and ../a does not.
            path.climbs |= several && step.axis == Step::Parent;
            query_.leaves |= step.axis == Step::Parent;
            several |= anywhere || step.axis == Step::Child || step.axis == Step::Attribute;
            anywhere = Take("//");
            if (!anywhere && !Take("/")) return path;
        }
    }

    Step ParseStep(bool anywhere) {
        Step step;
        step.anywhere = anywhere;
        step.firstName = query_.names.size();
        if (Take("..")) {
            step.axis = Step::Parent;
        } else if (Take(".")) {
            step.axis = Step::Self;
        } else if (Take("(")) {
            do ParseName();
            while (Take("|"));
            Expect(")");
        } else {
            if (Take("@")) step.axis = Step::Attribute;
            if (!Take("*")) ParseName();
        }
        // Counted before the conditions are read, because their names go into the same list: in
        // (a|b)[c] the step has two names from 0 on, and c lands at 2.
        step.names = query_.names.size() - step.firstName;
        while (Take("[")) {
            step.conditions.push_back(ParseCondition());
            if (step.conditions.back().kind == Condition::Position) {
                // A step takes one position at most, so a[1][2] is malformed.
                if (step.counts) Fail();
                step.counts = true;
            }
            Expect("]");
        }
        return step;
    }

    void ParseName() {
        NameTest& name = query_.names.emplace_back();
        name.local = TakeName();
        if (rest_.starts_with(':')) {
            rest_.remove_prefix(1);
            // For x:item the x that was read first moves to the prefix, and item becomes the local
            // name.
            name.prefix = std::exchange(name.local, TakeName());
        }
        name.written = name.prefix.empty() ? name.local : name.prefix + ':' + name.local;
    }

    std::string TakeName() {
        Skip();
        const auto end = std::find_if_not(rest_.begin(), rest_.end(), IsNameByte);
        const std::string name(rest_.begin(), end);
        if (name.empty() || (name[0] >= '0' && name[0] <= '9') || name[0] == '-') Fail();
        rest_.remove_prefix(name.size());
        return name;
    }

    // a position, or term ("and" term)*
    Condition ParseCondition() {
        if (++depth_ > deepestNesting) Fail();
        Condition condition;
        const char next = Skip().empty() ? ' ' : rest_[0];
        // No name begins with a digit, so a digit can only mean a position.
        if (next >= '0' && next <= '9') {
            condition = ParsePosition();
        } else {
            condition = ParseTerm();
            if (TakeWord("and")) {
                Condition all;
                all.kind = Condition::And;
                all.operands.push_back(std::move(condition));
                do all.operands.push_back(ParseTerm());
                while (TakeWord("and"));
                condition = std::move(all);
            }
        }
        --depth_;
        return condition;
    }

    Condition ParsePosition() {
        Condition condition;
        condition.kind = Condition::Position;
        for (int digits = 0; !rest_.empty() && rest_[0] >= '0' && rest_[0] <= '9'; rest_.remove_prefix(1)) {
            // Nine digits at most keep the number within 32 bits.
            if (++digits > 9) Fail();
            condition.position = condition.position * 10 + (rest_[0] - '0');
        }
        return condition;
    }

    // not(condition), path or path='value'
    Condition ParseTerm() {
        Condition condition;
        const std::string_view before = rest_;
        if (TakeWord("not") && Take("(")) {
            condition.kind = Condition::Not;
            condition.operands.push_back(ParseCondition());
            if (condition.operands[0].kind == Condition::Position) Fail();
            Expect(")");
            return condition;
        }
        rest_ = before;  // an element may be called "not"
        condition.path = ParsePath();
        if (Take("=")) {
            const char quote = Skip().empty() ? ' ' : rest_[0];
            // There is no escape: the value runs to the next quote of the same kind and may hold
            // the other kind. For 'a b' the end is 4 and the value takes the 3 bytes between.
            const std::size_t end = rest_.find(quote, 1);
            if ((quote != '\'' && quote != '"') || end == std::string_view::npos) Fail();
            condition.kind = Condition::Equals;
            condition.value = rest_.substr(1, end - 1);
            rest_.remove_prefix(end + 1);
        }
        return condition;
    }

    std::string_view text_;
    std::string_view rest_;
    Query query_;
    int depth_ = 0;
};

// Lets the map be searched with a view, without building a wstring first.
struct TextHash {
    using is_transparent = void;
    std::size_t operator()(std::wstring_view text) const { return std::hash<std::wstring_view>()(text); }
};

}  // namespace

// The result is not const because a search sets the names of its tree in it. It stays valid until
// a later call on this thread, for an unknown query, finds 500 kept and drops them all.
Query& Query::Of(std::wstring_view text) {
    static thread_local std::unordered_map<std::wstring, Query, TextHash, std::equal_to<>> known;

    if (const auto found = known.find(text); found != known.end()) return found->second;
    if (known.size() >= mostKept) known.clear();
    // The parser only views this string, so it has to outlive the parse. A malformed query raises
    // before it is stored.
    const std::string utf8 = ToUtf8(text);
    return known.emplace(text, QueryParser(utf8).Parse()).first->second;
}

}  // namespace xml
