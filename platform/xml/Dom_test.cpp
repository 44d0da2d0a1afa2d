/*
 * Loads XML texts and files into documents, changes and queries them through the COM interfaces,
 * and compares the written XML, node identities and error positions with exact expectations. A
 * typical test goes from Load through the calls under test to Xml, and several load the written
 * text again, so that parser and writer check each other. A few tests reach below the interfaces
 * to xml::Tree, to compare the two parsers or to measure how large a tree has grown. Loops of two
 * rounds look for state that one load leaves behind for the next.
 */
#include <random>
#include <thread>

#include "platform/com/ComError.h"
#include "platform/xml/Document.h"
#include "platform/xml/TestDocument.h"
#include "platform/xml/TestSchemas.h"

namespace {

class Dom : public DomTest {
protected:
    // Gives null when nothing matches, so tests can check the pointer itself. A name without a
    // prefix also matches inside a default namespace: //x finds the x below xmlns='urn:d'.
    static IXMLDOMNodePtr Find(IXMLDOMNode* node, const wchar_t* query) {
        return node->selectSingleNode(query);
    }
    // The smart pointer asks the node for its element interface, so the node has to be an element.
    // The variant that comes back is converted to a string.
    static _bstr_t Attribute(IXMLDOMNode* node, const wchar_t* name) {
        return IXMLDOMElementPtr(node)->getAttribute(name);
    }
};

TEST_F(Dom, KeepsTheTextButForWhiteSpaceBetweenTags) {
    // White space that stands alone between tags goes, but the spaces inside b and the CDATA
    // section stay. The writer also drops the encoding, turns single quotes into double ones and
    // shortens <c></c> to <c/>.
    const wchar_t* const text =
        L"<?xml version='1.0' encoding='utf-16' ?>\t\t <F:a  y='2'\n x='1' xmlns:F='u'>\r\n\t<b> t </b>\t"
        L"<c></c><!--n--> <![CDATA[ <&]]><?p q?></F:a>\n";
    for (int time = 0; time < 2; ++time) {  // the second time the declaration is known
        const IXMLDOMDocument2Ptr document = Load(text);
        EXPECT_EQ(
            Xml(document),
            "<?xml version=\"1.0\"?><F:a y=\"2\" x=\"1\" xmlns:F=\"u\"><b> t </b><c/><!--n--><![CDATA[ <&]]>"
            "<?p q?></F:a>");
        // The five are b, c, the comment, the CDATA section and the processing instruction; white
        // space kept as text nodes would raise the number.
        EXPECT_EQ(document->GetdocumentElement()->GetchildNodes()->Getlength(), 5);
        EXPECT_EQ(document->GetparseError()->GeterrorCode(), 0);
    }
}

TEST_F(Dom, AttributesComeBackAsTheyWere) {
    // Characters that XML does not allow come back as one question mark each. Of the six in the
    // fifth case only 0xFFFD is allowed: 0xFFFE and 0xFFFF are not characters, 0xD800 and 0xDFFF
    // are lone surrogates, and 0x110000 lies beyond the last code point, 0x10FFFF.
    const struct {
        std::wstring value;
        std::wstring back;
    } cases[] = {
        {L"a\r\nb\n\tc  d ", L"a\r\nb\n\tc  d "},
        {L"<a b='c\"&amp;'>]]>", L"<a b='c\"&amp;'>]]>"},
        {L"\u00e4\u20ac\U0001F600\x7f", L"\u00e4\u20ac\U0001F600\x7f"},
        {std::wstring(L"\0\x1\x1f", 3), L"???"},
        {std::wstring{0xFFFE, 0xFFFF, 0xFFFD, 0xD800, 0xDFFF, static_cast<wchar_t>(0x110000)},
         L"??\uFFFD???"},
        {L"", L""},
    };
    for (const auto& [value, back] : cases) {
        const IXMLDOMDocument2Ptr document = Load(L"<r/>");
        // c_str() ends at the first null character, so in the case that begins with \0 this
        // creates an empty attribute. The next line then puts the whole value, length included.
        document->GetdocumentElement()->setAttribute(L"a", value.c_str());
        Find(document, L"//@a")->PutnodeValue(_bstr_t(value));
        const IXMLDOMDocument2Ptr again = Load(document->Getxml());
        EXPECT_EQ(Attribute(again->GetdocumentElement(), L"a").str(), back);
        // The same for texts that are joined by hand, in either kind of quotes.
        for (const std::wstring quote : {L"'", L"\""}) {
            // The escaped value must fit between either kind of quotes, so both kinds have to be
            // escaped whichever one surrounds it.
            const std::wstring joined = L"<r a=" + quote + EscapeXmlAttribute(value) + quote + L"/>";
            EXPECT_EQ(Attribute(Load(joined)->GetdocumentElement(), L"a").str(), back);
        }
    }
}

TEST_F(Dom, TextsAndCommentsCannotEndTooEarly) {
    const IXMLDOMDocument2Ptr document = Load(L"<r/>");
    const IXMLDOMNodePtr root = document->GetdocumentElement();
    // Creates an empty node of the type first and puts the text afterwards, so the text reaches
    // the tree as a value and not as markup.
    const auto append = [&](DOMNodeType type, const wchar_t* text) {
        root->appendChild(document->createNode(static_cast<LONG>(type), L"", L""))->PutnodeValue(text);
    };
    append(NODE_TEXT, L"a<b>&\r\x2");
    append(NODE_COMMENT, L"-->--x-");
    append(NODE_CDATA_SECTION, L"]]>x");
    // In the comment, a hyphen before another hyphen or before the end becomes a question mark, so
    // -->--x- turns into ?->?-x?. The CDATA section is split between ]] and >, which keeps its
    // text whole.
    EXPECT_EQ(Xml(root), "<r>a&lt;b&gt;&amp;&#13;?<!--?->?-x?--><![CDATA[]]]]><![CDATA[>x]]></r>");
    // The carriage return survives only because it was written as &#13;, since a parser turns a
    // bare one into a line feed. The two CDATA sections join to ]]>x again, and the comment adds
    // nothing to the text.
    EXPECT_EQ(Load(document->Getxml())->GetdocumentElement()->Gettext(), L"a<b>&\r?]]>x");
}

TEST_F(Dom, CreatedNamesBelongToTheNamespaceOfTheirPlace) {
    const IXMLDOMDocument2Ptr document = Load(L"<FDT xmlns='urn:d' xmlns:fdt='urn:f'/>");
    document->setProperty(L"SelectionNamespaces", L"xmlns:fdt='urn:f' xmlns:d='urn:d' xmlns:n='urn:n'");
    // A prefix given to createElement or setAttribute is bound to nothing while the element stands
    // outside a tree that declares it, hence the empty namespace below.
    const IXMLDOMElementPtr category = document->createElement(L"fdt:BusCategory");
    category->setAttribute(L"fdt:name", static_cast<LONG>(-17));
    const IXMLDOMAttributePtr id = document->createAttribute(L"fdt:id");
    id->PutnodeValue(L"x");
    category->Getattributes()->setNamedItem(id);
    EXPECT_EQ(category->GetnamespaceURI(), L"");
    // The query finds the attribute by its prefix although its namespace is still open. The number
    // -17 has become text.
    EXPECT_EQ(Find(category, L"./@fdt:name")->GetnodeValue().operator _bstr_t(),
              L"-17");  // nothing binds it yet

    document->GetdocumentElement()->appendChild(category);
    document->GetdocumentElement()->appendChild(document->createElement(L"Plain"));
    // Same has the namespace that is already the default at its place, so no declaration is
    // written for it. Own differs and gets xmlns="urn:n", which Below, created without a
    // namespace, then shares.
    document->GetdocumentElement()->appendChild(
        document->createNode(static_cast<LONG>(NODE_ELEMENT), L"Same", L"urn:d"));
    document->GetdocumentElement()
        ->appendChild(document->createNode(static_cast<LONG>(NODE_ELEMENT), L"Own", L"urn:n"))
        ->appendChild(document->createElement(L"Below"));
    EXPECT_EQ(category->GetnamespaceURI(), L"urn:f");
    EXPECT_EQ(
        Xml(document),
        "<FDT xmlns=\"urn:d\" xmlns:fdt=\"urn:f\"><fdt:BusCategory fdt:name=\"-17\" fdt:id=\"x\"/><Plain/>"
        "<Same/>"
        "<Own xmlns=\"urn:n\"><Below/></Own></FDT>");

    const IXMLDOMDocument2Ptr again = Load(document->Getxml());
    again->setProperty(L"SelectionNamespaces", L"xmlns:fdt='urn:f' xmlns:d='urn:d' xmlns:n='urn:n'");
    // The tree built by calls and the one parsed from its text must answer alike; otherwise a
    // document would change its meaning by being saved and loaded.
    for (IXMLDOMNode* searched : {document.GetInterfacePtr(), again.GetInterfacePtr()}) {
        for (const wchar_t* query : {L"//fdt:BusCategory[@fdt:name='-17']", L"//@fdt:id", L"/FDT/Plain",
                                     L"/d:FDT/d:Plain", L"/d:FDT/d:Same", L"//n:Own/n:Below"}) {
            EXPECT_TRUE(Find(searched, query)) << ToUtf8(query);
        }
    }
}

TEST_F(Dom, DeclarationsAreAttributesLikeOthers) {
    const IXMLDOMDocument2Ptr document =
        Load(L"<a xmlns='urn:d' xmlns:unused='urn:u'><b xmlns:c='urn:d'/></a>");
    // Namespaces are counted once each, used or not: urn:d is declared twice and urn:u is never
    // used, which makes two.
    EXPECT_EQ(document->Getnamespaces()->Getlength(), 2);

    const IXMLDOMElementPtr root = document->GetdocumentElement();
    // Setting xmlns:n as a plain attribute binds the prefix at once, so n:new finds its namespace
    // when it is appended.
    root->setAttribute(L"xmlns:n", L"urn:n");
    root->appendChild(document->createElement(L"n:new"));
    EXPECT_EQ(root->GetlastChild()->GetnamespaceURI(), L"urn:n");
    EXPECT_EQ(document->Getnamespaces()->Getlength(), 3);
    EXPECT_EQ(Load(document->Getxml())->GetdocumentElement()->GetlastChild()->GetnamespaceURI(), L"urn:n");
}

TEST_F(Dom, APartIsWrittenWithTheDeclarationsItNeeds) {
    const IXMLDOMDocument2Ptr document = Load(
        L"<r xmlns='urn:d' xmlns:a='urn:a' xmlns:b='urn:b'><x><a:y a:z='1'><a:w b:v='2'/></a:y></x>"
        L"<n xmlns=''><m/></n></r>");
    // Neither prefix is bound yet. Both get their namespaces from the declarations on r once the
    // element hangs below x.
    const IXMLDOMElementPtr made = document->createElement(L"a:made");
    made->setAttribute(L"b:k", L"3");
    Find(document, L"//x")->appendChild(made);
    // A declaration is written on the first element that needs it, not on the top of the part: for
    // //x, xmlns:a stands on a:y and on a:made, and xmlns:b only where a b: attribute appears. The
    // m below xmlns='' has no namespace and needs none.
    const struct {
        const wchar_t* query;
        const char* text;
    } cases[] = {
        {L"//x",
         "<x xmlns=\"urn:d\"><a:y xmlns:a=\"urn:a\" a:z=\"1\"><a:w xmlns:b=\"urn:b\" b:v=\"2\"/></a:y>"
         "<a:made xmlns:a=\"urn:a\" xmlns:b=\"urn:b\" b:k=\"3\"/></x>"},
        {L"//a:w", "<a:w xmlns:a=\"urn:a\" xmlns:b=\"urn:b\" b:v=\"2\"/>"},
        {L"//a:made", "<a:made xmlns:a=\"urn:a\" xmlns:b=\"urn:b\" b:k=\"3\"/>"},
        {L"//m", "<m/>"},
        {L"//@a:z", "a:z=\"1\""},
    };
    for (const auto& [query, text] : cases) {
        EXPECT_EQ(Xml(Find(document, query)), text);
        // An attribute alone is no document, so only the elements are loaded again. They must come
        // out unchanged, which shows that each part carries all the declarations it needs.
        if (text[0] == '<') {
            EXPECT_EQ(Xml(Load(text)), text);
        }
    }
}

TEST_F(Dom, NodesMoveBetweenDocumentsWithTheirNamespaces) {
    // The prefix p means urn:p here but urn:other in the target, so a move that kept only prefixes
    // would change the meaning of p:e.
    IXMLDOMDocument2Ptr source = Load(L"<s xmlns='urn:s' xmlns:p='urn:p'><p:e p:a='1'><f/></p:e><g/></s>");
    const IXMLDOMDocument2Ptr target = Load(L"<t xmlns='urn:t' xmlns:p='urn:other'><old/><last/></t>");
    const IXMLDOMNodePtr moved = Find(source, L"//p:e");
    const IXMLDOMNodePtr inner = Find(source, L"//f");
    // The move takes the node out of its old document and returns the same object, not a copy.
    EXPECT_EQ(target->GetdocumentElement()->insertBefore(moved, Find(target, L"//last")), moved);
    EXPECT_EQ(Xml(source), "<s xmlns=\"urn:s\" xmlns:p=\"urn:p\"><g/></s>");
    // Releases the source while nodes from it are still in use; from here on they must depend on
    // the target alone.
    source = nullptr;
    EXPECT_EQ(inner->GetparentNode(), moved);
    EXPECT_EQ(inner->GetownerDocument(), target);
    EXPECT_EQ(inner->GetnamespaceURI(), L"urn:s");
    // replaceChild returns the node that was replaced. The new one, f, leaves p:e on the way,
    // which is why p:e is written empty below.
    EXPECT_EQ(target->GetdocumentElement()->replaceChild(inner, Find(target, L"//old"))->GetnodeName(),
              L"old");
    EXPECT_EQ(Xml(target),
              "<t xmlns=\"urn:t\" xmlns:p=\"urn:other\"><f xmlns=\"urn:s\"/><p:e xmlns:p=\"urn:p\" "
              "p:a=\"1\"/><last/></t>");
}

TEST_F(Dom, ANodeKeepsItsDocumentAndItsIdentity) {
    IXMLDOMDocument2Ptr document = Load(L"<a><b c='1'/></a>");
    const IXMLDOMNodePtr b = Find(document, L"//b");
    EXPECT_EQ(b, document->GetdocumentElement()->GetlastChild());
    // COM requires that asking any interface of an object for IUnknown gives the same pointer, as
    // callers compare objects that way.
    EXPECT_EQ(IUnknownPtr(b), IUnknownPtr(IXMLDOMElementPtr(b)));
    EXPECT_EQ(b->GetownerDocument(), document);
    EXPECT_EQ(document->GetownerDocument(), nullptr);
    // From here only the node b is held, and it has to keep its whole document alive.
    document = nullptr;
    EXPECT_EQ(Xml(b->GetownerDocument()), "<a><b c=\"1\"/></a>");

    // It also survives the document's next content, good or bad.
    document = b->GetownerDocument();
    // A failed load leaves the document empty instead of keeping the former content. The former
    // tree lives on for the nodes still held, so b keeps its parent a.
    EXPECT_FALSE(document->loadXML(L"<x>"));
    EXPECT_EQ(Xml(document), "");
    EXPECT_TRUE(document->loadXML(L"<x/>"));
    EXPECT_EQ(Xml(b->GetparentNode()), "<a><b c=\"1\"/></a>");
    // b comes from the document's earlier content, so this moves it from the old tree to the new
    // one.
    document->GetdocumentElement()->appendChild(b);
    EXPECT_EQ(Xml(document), "<x><b c=\"1\"/></x>");
}

TEST_F(Dom, ListsAndMapsFollowTheTree) {
    const IXMLDOMDocument2Ptr document = Load(L"<r a='1' b='2' c='3'><x/><y/><z/></r>");
    const IXMLDOMElementPtr root = document->GetdocumentElement();
    const IXMLDOMNodeListPtr children = root->GetchildNodes();
    EXPECT_EQ(children->Getlength(), 3);
    EXPECT_EQ(children->Getitem(2)->GetnodeName(), L"z");
    // The list is live: with x gone, z moves from index 2 to 1, and index 2 is past the end and
    // gives null.
    root->removeChild(children->Getitem(0));
    EXPECT_EQ(children->Getlength(), 2);
    EXPECT_EQ(children->Getitem(1)->GetnodeName(), L"z");
    EXPECT_EQ(children->Getitem(2), nullptr);
    {
        // The root goes to another document and back while the list is held. The list has to
        // follow it both times, and it must not cling to the other document, which ends with this
        // block.
        const IXMLDOMDocument2Ptr other = Load(L"<o/>");
        other->GetdocumentElement()->appendChild(root);
        EXPECT_EQ(children->Getitem(1)->GetnodeName(), L"z");
        document->appendChild(root);
        EXPECT_EQ(children->Getitem(1)->GetownerDocument(), document);
    }

    const IXMLDOMNamedNodeMapPtr attributes = root->Getattributes();
    const IXMLDOMAttributePtr replacement = document->createAttribute(L"b");
    replacement->PutnodeValue(L"new");
    // An attribute of the same name is replaced at its own place, so b stays second and its node
    // is the very one passed in.
    attributes->setNamedItem(replacement);
    root->setAttribute(L"a", L"first");
    root->removeAttribute(L"c");
    // Removing an attribute that does not exist is no error.
    root->removeAttribute(L"missing");
    EXPECT_EQ(attributes->Getlength(), 2);
    EXPECT_EQ(attributes->Getitem(1), IXMLDOMNodePtr(replacement));
    EXPECT_EQ(Xml(root), "<r a=\"first\" b=\"new\"><y/><z/></r>");
    // A missing attribute gives VT_NULL, which differs from an empty string; so does the value of
    // an element.
    EXPECT_EQ(root->getAttribute(L"c").vt, VT_NULL);
    EXPECT_EQ(root->GetnodeValue().vt, VT_NULL);
    EXPECT_EQ(Find(root, L"./y")->Getattributes()->Getlength(), 0);

    const IXMLDOMDocument2Ptr loaded = NewDocument();
    // Taken while the document is still empty, this list must show the comment and the element
    // after the load.
    const IXMLDOMNodeListPtr content = loaded->GetchildNodes();
    EXPECT_EQ(content->Getlength(), 0);
    EXPECT_TRUE(loaded->loadXML(L"<!--c--><a/>"));
    EXPECT_EQ(content->Getlength(), 2);
}

TEST_F(Dom, RefusesWhatWouldBreakTheTree) {
    const IXMLDOMDocument2Ptr document = Load(L"<a><b/></a>");
    const IXMLDOMNodePtr a = document->GetdocumentElement();
    const IXMLDOMNodePtr b = a->GetfirstChild();
    // The refusals in turn: a node below its own descendant or itself, null, a document or an
    // attribute as a child, a second root, removal of a node that is no child, and a value for an
    // element.
    EXPECT_THROW(b->appendChild(a), _com_error);
    EXPECT_THROW(a->appendChild(a), _com_error);
    EXPECT_THROW(a->appendChild(nullptr), _com_error);
    EXPECT_THROW(a->appendChild(document), _com_error);
    EXPECT_THROW(a->appendChild(document->createAttribute(L"c")), _com_error);
    EXPECT_THROW(document->appendChild(document->createElement(L"c")), _com_error);
    EXPECT_THROW(b->removeChild(a), _com_error);
    EXPECT_THROW(a->PutnodeValue(L"x"), _com_error);
    // A colon needs a name on both sides and may occur only once. Markup in a name would otherwise
    // reach the written text.
    for (const wchar_t* name : {L"", L"a b", L"a=\"\"", L"#text", L"1", L"a:", L":a", L"a:b:c", L"<"}) {
        EXPECT_THROW(document->createElement(name), _com_error) << ToUtf8(name);
        EXPECT_THROW(IXMLDOMElementPtr(a)->setAttribute(name, L""), _com_error) << ToUtf8(name);
    }
    // No refused call may leave a trace, not even a half-finished move.
    EXPECT_EQ(Xml(document), "<a><b/></a>");
}

TEST_F(Dom, TellsWhereAndWhyALoadFailed) {
    const struct {
        const wchar_t* text;
        LONG line;
        LONG column;
        LONG position;
        const wchar_t* source;
    } cases[] = {
        {L"<a>", 1, 4, 3, L"<a>"},
        {L"<a>\r\n <b>\n</a>", 3, 3, 12, L"</a>"},
        {L"<a>\n\u00e4\u00e4 <p:b/></a>", 2, 4, 7, L"\u00e4\u00e4 <p:b/></a>"},
        {L"", 1, 1, 0, L""},
        {L"<a/>\nx", 2, 1, 5, L"x"},
        {L"<a/>\n<b/>", 2, 1, 5, L"<b/>"},
        {L"<a b='1' b='2'/>", 1, 10, 9, L"<a b='1' b='2'/>"},
        {L"<?xml version='1.0'?>\n</x>", 2, 2, 23, L"</x>"},
        {L" <?xml version='1.0'?><a/>", 1, 2, 1, L" <?xml version='1.0'?><a/>"},
        {L"<a>&b;</a>", 1, 4, 3, L"<a>&b;</a>"},
    };
    for (const auto& test : cases) {
        for (int time = 0; time < 2; ++time) {
            const IXMLDOMDocument2Ptr document = NewDocument();
            EXPECT_FALSE(document->loadXML(test.text)) << ToUtf8(test.text);
            const IXMLDOMParseErrorPtr error = document->GetparseError();
            EXPECT_LT(error->GeterrorCode(), 0);
            EXPECT_NE(error->Getreason(), L"");
            EXPECT_EQ(error->Getline(), test.line) << ToUtf8(test.text);
            EXPECT_EQ(error->Getlinepos(), test.column) << ToUtf8(test.text);
            EXPECT_EQ(error->Getfilepos(), test.position) << ToUtf8(test.text);
            EXPECT_EQ(error->GetsrcText(), test.source);
            EXPECT_TRUE(Load(L"<?xml version='1.0'?><a/>"));  // nothing of the failure is left behind
        }
    }
}

TEST_F(Dom, ChecksAgainstTheSchemasItIsGiven) {
    xml::TestSchemas schemas;
    // The attribute v has a default and b is closed without any attributes, so a load can both
    // gain v="1.2" and fail on an attribute of b.
    schemas.WriteSchema(
        "A.xml",
        "<AttributeType name='v' default='1.2'/><ElementType name='b' content='empty' model='closed'/>"
        "<ElementType name='a' content='eltOnly' model='closed'><attribute type='v'/>"
        "<element type='b' maxOccurs='*'/></ElementType>");
    schemas.Add("A.xml");
    const IXMLDOMDocument2Ptr document = NewDocument();
    document->Putschemas(static_cast<IDispatch*>(&schemas.Cache()));
    EXPECT_TRUE(document->loadXML(L"<a xmlns='x-schema:A.xml'><b/></a>"));
    EXPECT_EQ(Xml(document), "<a xmlns=\"x-schema:A.xml\" v=\"1.2\"><b/></a>");
    EXPECT_EQ(document->Getnamespaces()->Getlength(), 1);
    EXPECT_EQ(document->Getnamespaces()->GetnamespaceURI(0), L"x-schema:A.xml");
    // Elements without a namespace belong to no schema and pass unchecked, whereas an x-schema
    // namespace that cannot be found fails the load.
    EXPECT_TRUE(document->loadXML(L"<a><c/></a>"));
    EXPECT_FALSE(document->loadXML(L"<a xmlns='x-schema:Missing.xml'/>"));

    const wchar_t* const wrong = L"<?xml version='1.0'?>\n<a xmlns='x-schema:A.xml'><b/>\n <b wrong=''/></a>";
    for (int time = 0; time < 2; ++time) {
        EXPECT_FALSE(document->loadXML(wrong));
        EXPECT_EQ(document->GetparseError()->Getline(), 3);
        EXPECT_EQ(document->GetparseError()->Getlinepos(), 2);
        EXPECT_EQ(document->GetdocumentElement(), nullptr);
    }
    // With validation off the same text must load, which proves that only the schema refused it.
    document->PutvalidateOnParse(false);
    EXPECT_TRUE(document->loadXML(wrong));
}

TEST_F(Dom, ReadsFilesInTheEncodingTheyDeclare) {
    const xml::TestSchemas files;
    const std::string path = testing::TempDir() + "encoded document.xml";
    // The same two characters in four forms: UTF-8 by default, UTF-8 with a byte order mark,
    // windows-1252 by declaration, and UTF-16 with a byte order mark.
    const std::string cases[] = {
        "<?xml version='1.0'?><a b='\xC3\xA4\xE2\x82\xAC'/>",
        "\xEF\xBB\xBF<a b='\xC3\xA4\xE2\x82\xAC'/>",
        "<?xml version='1.0' encoding='windows-1252'?><a b='\xE4\x80'/>",
        "\xFF\xFE" + ToUtf16Le(L"<?xml version='1.0' encoding='UTF-16'?><a b='\u00e4\u20ac'/>"),
    };
    const IXMLDOMDocument2Ptr document = NewDocument();
    for (const std::string& bytes : cases) {
        // The stream is a temporary that closes at the end of this statement, so the bytes are in
        // the file before load reads it.
        std::ofstream(path, std::ios::binary) << bytes;
        EXPECT_TRUE(document->load(_bstr_t(FromNativePath(path))))
            << Text(document->GetparseError()->Getreason());
        EXPECT_EQ(Attribute(document->GetdocumentElement(), L"b"), L"\u00e4\u20ac");
    }
    std::filesystem::remove(path);
    EXPECT_FALSE(document->load(_bstr_t(FromNativePath(path))));
    // The code is the HRESULT for a file that was not found, and the error names the path although
    // nothing was read.
    EXPECT_EQ(document->GetparseError()->GeterrorCode(), static_cast<HRESULT>(0x80070002));
    EXPECT_EQ(document->GetparseError()->Geturl(), FromNativePath(path).c_str());
}

TEST_F(Dom, StandsUpToHostileInput) {
    std::wstring deep;
    // A parser that called itself for each open element without limit would run out of stack here.
    for (int i = 0; i < 100'000; ++i) deep += L"<a>";
    std::wstring wide = L"<r";
    // Comparing each of these 20,000 names with every other would take about 200 million
    // comparisons. This text is valid and is loaded at the end.
    for (int i = 0; i < 20'000; ++i) wide += L" a" + std::to_wstring(i) + L"=''";
    // The nested entities multiply: d stands for 6 times 8 times 10, or 480, characters, from a
    // few short lines. The last text needs its length of 8, because a plain literal would end at
    // the null character.
    const std::wstring refused[] = {
        deep,
        L"<!DOCTYPE a [<!ENTITY b 'bbbbbbbbbb'><!ENTITY c '&b;&b;&b;&b;&b;&b;&b;&b;'><!ENTITY d "
        L"'&c;&c;&c;&c;&c;&c;'>]>"
        L"<a>&d;&d;&d;&d;</a>",
        L"<!DOCTYPE a [<!ENTITY b SYSTEM 'file:///etc/passwd'>]><a>&b;</a>",
        L"<!DOCTYPE a SYSTEM 'file:///etc/passwd'><a/>",
        L"<!DOCTYPE a [<!ATTLIST a b CDATA 'x'>]><a/>",
        L"</x><x>",
        L"<a/></x><x>",
        L"<a b=\"></a>",
        L"<a/><!--",
        L"<a><![CDATA[</a>",
        L"<a></a><b></b>",
        L"x<a/>",
        L"&#32;<a/>",
        L"<!--c-->&#32;<a/>",
        L"<![CDATA[x]]><a/>",
        L"<!--c-->",
        L"<a>\x1</a>",
        std::wstring(L"<a>\0</a>", 8),
    };
    for (const std::wstring& text : refused) {
        EXPECT_FALSE(NewDocument()->loadXML(text)) << ToUtf8(text.substr(0, 100));
        EXPECT_TRUE(NewDocument()->loadXML(L"<a/>"));
    }
    const std::string whole = "<?xml version='1.0'?><a b='\xC3\xA4'><!--c--><d>&#228;<![CDATA[e]]></d></a>";
    // The last character closes the root element, so every shorter beginning is incomplete and has
    // to be refused, wherever the cut falls.
    for (std::size_t length = 0; length < whole.size(); ++length) {
        EXPECT_FALSE(NewDocument()->loadXML(FromUtf8(whole.substr(0, length)))) << length;
    }
    // Faulty bytes must go to ParseBytes, because loadXML receives text that is already decoded.
    // They are a lead byte without its successor, an encoded surrogate, and a byte that UTF-8
    // never uses.
    for (const char* bytes : {"<a b='\xC3'/>", "<a>\xED\xA0\x80</a>", "<a>\xFF</a>"}) {
        xml::Tree tree;
        xml::ParseFailure failure;
        EXPECT_FALSE(xml::ParseBytes(tree, bytes, failure)) << bytes;
    }
    EXPECT_TRUE(NewDocument()->loadXML(L"\uFEFF<!--c-->\n<a/>"));
    EXPECT_TRUE(NewDocument()->loadXML(wide + L"/>"));
}

// Small texts and files go through different parsers, which must agree about every document.
TEST_F(Dom, TextsAndFilesAreJudgedAlike) {
    const std::string whole =
        "<?xml version='1.0'?> <!--c--><a xmlns:p='u' b='1'><p:d p:e='&lt;'>t<![CDATA[x]]></p:d><?q r?></a> ";
    const std::string_view marks = "<>/!-[]?&;'\"= x:a\n";
    // The fixed seed makes a failure repeatable.
    std::mt19937 random(1);
    int good = 0;
    for (int time = 0; time < 20'000; ++time) {
        std::string text = whole;
        // Makes one to three changes, since the count starts at 0, 1 or 2 and runs down to 0.
        for (int change = random() % 3; change >= 0; --change) {
            const std::size_t at = random() % text.size();
            // One change in four may remove up to 19 characters, the others at most one. Three
            // changes cannot use up the 99 characters of the original, so text.size() stays above
            // zero for the remainder above.
            const std::size_t removed = random() % 4 == 0 ? random() % 20 : random() % 2;
            text.replace(at, removed, random() % 2, marks[random() % marks.size()]);
            // After the replacement, at can equal the size of the text but not exceed it, which
            // substr still accepts.
            if (random() % 8 == 0) text.insert(random() % text.size(), text.substr(at, random() % 20));
        }
        xml::Tree fromText;
        xml::Tree fromBytes;
        xml::ParseFailure failure;
        const bool parsed = xml::ParseText(fromText, FromUtf8(text), failure);
        ASSERT_EQ(parsed, xml::ParseBytes(fromBytes, text, failure)) << text;
        if (!parsed) continue;
        ++good;
        ASSERT_EQ(xml::Write(fromText, fromText.Document()), xml::Write(fromBytes, fromBytes.Document()))
            << text;
    }
    // Without enough valid texts the comparison of the trees would hardly be tested, so more than
    // 1,000 of the 20,000 must parse.
    EXPECT_GT(good, 1000);
}

TEST_F(Dom, TreesOfAnyDepthCanBeBuiltAndUsed) {
    const IXMLDOMDocument2Ptr document = Load(L"<a/>");
    IXMLDOMNodePtr deepest = document->GetdocumentElement();
    std::string text = "<b/>";
    for (int i = 0; i < 2000; ++i) {
        deepest = deepest->appendChild(document->createElement(L"b"));
        // The text already holds the innermost b, so the first round adds none and 2,000 rounds
        // give 2,000 levels.
        if (i > 0) text = "<b>" + text + "</b>";
    }
    const IXMLDOMNodePtr copy = document->GetdocumentElement()->cloneNode(true);
    EXPECT_EQ(Xml(copy), "<a>" + text + "</a>");
    // All but the outermost of the 2,000 have a b as parent. Below, all but the outer two have two
    // b above them, and each counts once however many pairs of ancestors match.
    EXPECT_EQ(copy->selectNodes(L".//b/b")->Getlength(), 1999);
    EXPECT_EQ(copy->selectNodes(L".//b//b//b")->Getlength(), 1998);
    EXPECT_EQ(deepest->Gettext(), L"");
}

TEST_F(Dom, MemoryStaysBoundedHoweverOftenADocumentChanges) {
    const IXMLDOMDocument2Ptr document = Load(L"<a><b/></a>");
    const IXMLDOMElementPtr root = document->GetdocumentElement();
    // This subtree is never attached, and only its top is held from outside. Reclaiming memory
    // must spare it, including the child that no pointer refers to.
    const IXMLDOMElementPtr held = document->createElement(L"held");
    held->appendChild(document->createElement(L"inside"));
    const std::wstring large(3000, L'x');
    for (int i = 0; i < 5000; ++i) {
        // Every second round sets 3,000 characters, 7.5 million in all, so the limit below holds
        // only if replaced values are given up.
        root->setAttribute(L"v", i % 2 ? large.c_str() : L"");
        root->replaceChild(document->createElement(L"b"), root->GetfirstChild());
    }
    EXPECT_LT(dynamic_cast<CDOMDocument&>(*document).Tree().Size(), 2'000'000u);
    EXPECT_EQ(root, document->GetdocumentElement());
    EXPECT_EQ(Xml(root->GetfirstChild()), "<b/>");
    EXPECT_EQ(Xml(held), "<held><inside/></held>");
}

TEST_F(Dom, MemoryStaysBoundedHoweverManyNodesADocumentGivesAway) {
    const IXMLDOMDocument2Ptr source = Load((L"<a v='" + std::wstring(30000, L'x') + L"'/>").c_str());
    const std::string given = Xml(source->GetdocumentElement());
    for (int i = 0; i < 200; ++i) {
        const IXMLDOMDocument2Ptr target = Load(L"<b/>");
        // Each copy comes from the source and goes to a target that soon ends. Together they hold
        // 6 million characters, far more than the source may keep.
        target->GetdocumentElement()->appendChild(source->GetdocumentElement()->cloneNode(true));
        ASSERT_EQ(Xml(target->GetdocumentElement()->GetfirstChild()), given);
    }
    EXPECT_LT(dynamic_cast<CDOMDocument&>(*source).Tree().Size(), 1'000'000u);
}

TEST_F(Dom, ThreadsUseTheirOwnDocumentsAtOnce) {
    xml::TestSchemas schemas;
    schemas.WriteSchema("A.xml",
                        "<AttributeType name='c'/><ElementType name='b'><attribute type='c'/></ElementType>"
                        "<ElementType name='a'><element type='b'/></ElementType>");
    schemas.Add("A.xml");
    // All threads share this one schema collection, while each creates its own documents.
    const _variant_t collection(static_cast<IDispatch*>(&schemas.Cache()));
    std::vector<std::thread> threads;
    for (int i = 0; i < 4; ++i) {
        // The number is captured by value because the loop goes on changing it. The collection can
        // be taken by reference, as the threads are joined before it ends.
        threads.emplace_back([&collection, i] {
            CoInitialize(nullptr);
            const std::wstring id = std::to_wstring(i);
            for (int time = 0; time < 200; ++time) {
                const IXMLDOMDocument2Ptr document = NewDocument();
                document->Putschemas(collection);
                EXPECT_TRUE(
                    document->loadXML(L"<?xml version='1.0'?><a xmlns='x-schema:A.xml'><b c=''/></a>"));
                document->setProperty(L"SelectionNamespaces", L"xmlns:p='x-schema:A.xml'");
                // Each thread writes its own number, so a value that strayed in from another
                // thread would show in the next check.
                document->selectSingleNode(L"/p:a/p:b/@c")->PutnodeValue(id.c_str());
                EXPECT_EQ(Attribute(Load(document->Getxml())->selectSingleNode(L"//b"), L"c"), id.c_str());
                EXPECT_FALSE(document->loadXML(L"<a>"));
            }
            // The documents belong to the loop body and are released by now, which has to happen
            // before COM is closed on this thread.
            CoUninitialize();
        });
    }
    for (std::thread& thread : threads) thread.join();
}

#ifdef DOCUMENTS_NOTE_VISITS
TEST_F(Dom, ADocumentNoticesASecondThread) {
    const IXMLDOMDocument2Ptr document = Load(L"<a><b/></a>");
    // The visit lasts until the end of the test, so the calls below come while the document is in
    // use. A further visit from the same thread is allowed.
    const xml::Visit visit(dynamic_cast<CDOMDocument&>(*document));
    EXPECT_TRUE(document->selectSingleNode(L"//b")) << "on the same thread";
    // The check ends the process, so it runs in a death test, which also compares the message.
    EXPECT_DEATH(std::thread([&] { document->selectSingleNode(L"//b"); }).join(), "Two threads");
}
#endif

}  // namespace
