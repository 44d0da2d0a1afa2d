/*
 * Runs selection queries through the DOM's COM interfaces and compares the result, flattened to
 * one string, with the expected one. The shared helper also asks for a single node, so a list
 * query and a first-node query have to agree in every case it runs. Most tests are tables of a
 * starting node, a query and the expected ids. The others cover trees outside a document, changes
 * during a walk through the results, and queries that must fail.
 */
#include "platform/com/ComError.h"
#include "platform/xml/TestDocument.h"

namespace {

class Selection : public DomTest {
protected:
    // The nodes by their id, or else their text, in the order found.
    static std::string Find(IXMLDOMNode* from, const wchar_t* query) {
        // Ids are joined by single blanks, so the expected string fixes both the order and the
        // number of nodes; no match gives an empty string.
        std::string found;
        const IXMLDOMNodeListPtr nodes = from->selectNodes(query);
        while (const IXMLDOMNodePtr node = nodes->nextNode()) {
            // The conversion asks the node for the element interface and gives null for attributes
            // and text, which are then shown as XML, as in `k="v"`. An element without an id takes
            // the same way.
            const IXMLDOMElementPtr element = node;
            const _variant_t id = element ? element->getAttribute(L"id") : _variant_t();
            if (!found.empty()) found += ' ';
            found += id.vt == VT_BSTR ? Text(id) : Xml(node);
        }
        const IXMLDOMNodePtr first = from->selectSingleNode(query);
        // The loop above has run the list to its end, so it must be rewound before its first node
        // can be compared. When nothing matches, both sides are null and equal.
        nodes->reset();
        EXPECT_EQ(first, nodes->nextNode()) << ToUtf8(query);
        return found;
    }
};

TEST_F(Selection, FollowsPathsOfNames) {
    const IXMLDOMDocument2Ptr document = Load(
        L"<r id='r'>"
        L"<a id='1' k='v'><b id='2' n='x'/><a id='3'><b id='4' n='y'/></a><b id='5'/></a>"
        L"<c id='6' k='w'><b id='7' n='x' m='z'>text</b><d id='8'/></c>"
        L"<a id='9' k='v' l='u'><c id='10'/></a>"
        L"</r>");
    // The element with id 6. Relative queries start from it, while those beginning with a slash
    // still search from the top of the document.
    const IXMLDOMNodePtr c = document->selectSingleNode(L"/r/c");
    // The raw pointers in the table hold no reference; `document` and `c` keep the nodes alive
    // while the cases run.
    const struct {
        IXMLDOMNode* from;
        const wchar_t* query;
        const char* found;
    } cases[] = {
        {document, L"/r/a", "1 9"},
        {document, L"r/a/b", "2 5"},
        {document, L"a", ""},
        {document, L"//b", "2 4 5 7"},
        {document, L"//a", "1 3 9"},
        {document, L"//a/b", "2 4 5"},  // 5 is found from 1, before 4
        {document, L"//a//b", "2 4 5"},
        {document, L"//a/b/@id", "id=\"2\" id=\"4\" id=\"5\""},
        {document, L"//a/..", "r 1"},
        {document, L"//a/b/..", "1 3"},
        {document, L"/r/*/b", "2 5 7"},
        {document, L"/r/*/@k", "k=\"v\" k=\"w\" k=\"v\""},
        {document, L"//@n", "n=\"x\" n=\"y\" n=\"x\""},
        {document, L"//c/@*", "id=\"6\" k=\"w\" id=\"10\""},
        {document, L"//b//@n", "n=\"x\" n=\"y\" n=\"x\""},
        {c, L".", "6"},
        {c, L"b", "7"},
        {c, L"./b", "7"},
        {c, L".//b", "7"},
        {c, L"..", "r"},
        {c, L"../a", "1 9"},
        {c, L"../@id", "id=\"r\""},
        {c, L"@k", "k=\"w\""},
        {c, L"./@k", "k=\"w\""},
        {c, L".//@n", "n=\"x\""},
        {c, L"//a", "1 3 9"},
        {c, L"/r/a", "1 9"},
        // unions
        {document, L"//(d|a)", "1 3 8 9"},
        {document, L"/r/(c|a)/b", "2 5 7"},
        {document, L"(//d|//a)", "1 3 8 9"},
        {document, L"//d | //a/b | //b", "2 4 5 7 8"},
        {document, L"(.//c/b|.//x)", "7"},
        {c, L"(d|b)", "7 8"},
        {c, L"(.//d|.//b)", "7 8"},
        // conditions
        {document, L"//*[@k]", "1 6 9"},
        {document, L"//a[@k='v']", "1 9"},
        {document, L"//a[@k=\"v\" and @l='u']", "9"},
        {document, L"//a[not(@k)]", "3"},
        {document, L"//*[not(b)]/@k", "k=\"v\""},
        {document, L"/r/*[b/@n='x']", "1 6"},
        {document, L"/r/*[b/@n='y']", ""},
        {document, L"//c[b='text']", "6"},
        {document, L"//c[not(b/@n='x' and @k='w')]", "10"},
        {document, L"//b[@n][@m]", "7"},
        {document, L"//*[..//d]", "r 1 6 7 8 9"},
        // positions count from 0 and begin anew below each parent
        {document, L"/r/a[0]", "1"},
        {document, L"/r/a[1]", "9"},
        {document, L"/r/a[2]", ""},
        {document, L"//b[0]", "2 4 7"},
        {document, L"//a/b[1]", "5"},
        {document, L"/r/*[@k='v'][1]", "9"},
        {document, L"/r/*[1][@k='v']", ""},
    };
    for (const auto& test : cases) EXPECT_EQ(Find(test.from, test.query), test.found) << ToUtf8(test.query);
}

TEST_F(Selection, MatchesNamesAsWrittenOrByNamespace) {
    // Four elements are called Type. 2, 3 and 4 are in urn:f, by the prefixes f and g and by a
    // default namespace; 5 is written like 2 but belongs to urn:other. So `f:Type` gives 2 and 5
    // as written, but 2, 3 and 4 by namespace. The tag of 4 has no prefix and thus no namespace,
    // which is why `@x:tag` passes it by.
    const wchar_t* const text =
        L"<FDT id='1' xmlns='urn:d' xmlns:f='urn:f'>"
        L"<f:Type id='2' f:tag='t'/><g:Type id='3' xmlns:g='urn:f' g:tag='u'/>"
        L"<Type id='4' xmlns='urn:f' tag='v'/><f:Type id='5' xmlns:f='urn:other' f:tag='w'/></FDT>";
    const IXMLDOMDocument2Ptr plain = Load(text);
    // The same text again, so that the two documents differ in their selection namespaces alone.
    const IXMLDOMDocument2Ptr bound = Load(text);
    // Two prefixes for one namespace, both kinds of quotes and a blank at the end must be
    // accepted. No node uses x, so only this binding can make it match.
    bound->setProperty(L"SelectionNamespaces", L"xmlns:f='urn:f' xmlns:x=\"urn:f\" ");
    const struct {
        IXMLDOMNode* from;
        const wchar_t* query;
        const char* found;
    } cases[] = {
        {plain, L"/FDT", "1"},
        {plain, L"//Type", "4"},
        {plain, L"//f:Type", "2 5"},
        {plain, L"//g:Type/@g:tag", "g:tag=\"u\""},
        {plain, L"//x:Type", ""},
        {plain, L"/FDT/f:Type|/f:FDT/f:Type", "2 5"},
        {bound, L"/FDT", "1"},
        {bound, L"//f:Type", "2 3 4"},
        {bound, L"//x:Type", "2 3 4"},
        {bound, L"//g:Type", "3"},
        {bound, L"//x:Type/@x:tag", "f:tag=\"t\" g:tag=\"u\""},
        {bound, L"//@f:tag", "f:tag=\"t\" g:tag=\"u\""},
        {bound, L"//*[@x:tag='u']", "3"},
    };
    for (const auto& test : cases) EXPECT_EQ(Find(test.from, test.query), test.found) << ToUtf8(test.query);
}

TEST_F(Selection, SearchesATreeTakenOutOfItsDocument) {
    const IXMLDOMDocument2Ptr document = Load(L"<r id='r'><a id='1'><b id='2'/></a></r>");
    const IXMLDOMNodePtr copy = document->selectSingleNode(L"//a")->cloneNode(true);
    // The new id tells the copy's b from the original, which keeps id 2: a search that strayed
    // into the document would find "2".
    copy->selectSingleNode(L"./b/@id")->PutnodeValue(L"copy");
    EXPECT_EQ(Find(copy, L"./b"), "copy");
    EXPECT_EQ(Find(copy, L"//b"), "copy");
    // From b, the leading slash leads to the top of the copy, and the step then names the copied a
    // itself.
    EXPECT_EQ(Find(copy->GetfirstChild(), L"/a"), "1");
    EXPECT_EQ(Find(copy, L".."), "");
    EXPECT_EQ(copy->GetparentNode(), nullptr);
}

TEST_F(Selection, GivesASnapshot) {
    const IXMLDOMDocument2Ptr document = Load(L"<r><a/><a/><b/><a/></r>");
    const IXMLDOMNodePtr root = document->GetdocumentElement();
    // The list must not follow the tree. In a live list, removing the first a would move the
    // others forward, and the next call would skip one.
    const IXMLDOMNodeListPtr found = document->selectNodes(L"//a");
    while (const IXMLDOMNodePtr node = found->nextNode()) root->removeChild(node);
    EXPECT_EQ(Xml(root), "<r><b/></r>");
    // The removed nodes still count, because the list keeps what it found.
    EXPECT_EQ(found->Getlength(), 3);
}

TEST_F(Selection, RefusesMalformedQueries) {
    const IXMLDOMDocument2Ptr document = Load(L"<a/>");
    // Among these are brackets and quotes left open, steps without a name, two positions in one
    // step, a number beyond 32 bits, and a prefix in front of a star.
    for (const wchar_t* query :
         {L"", L"a[", L"a[@b=]", L"a[@b='c]", L"a]", L"//", L"a/", L"a b", L"(a|b", L"@", L"a[1][2]",
          L"a[99999999999]", L"count(a)", L"1a", L"a[@b='x' and]", L"a::b", L"p:*", L"a|"}) {
        EXPECT_THROW(document->selectNodes(query), _com_error) << ToUtf8(query);
    }
    // Very long input must end in the same error: here brackets nested 100000 deep, below as many
    // slashes without names between them.
    EXPECT_THROW(document->selectNodes(std::wstring(100000, L'(')), _com_error);
    EXPECT_THROW(document->selectNodes(L"a" + std::wstring(100000, L'/')), _com_error);
}

}  // namespace
