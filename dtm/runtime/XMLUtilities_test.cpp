/*
 * Runs the node operations on small documents and compares values, child order or the resulting
 * XML. The documents come from the shared loader without validation, with the namespace manager
 * that gives the queries their prefixes. Failures are compared as text: the number of the error
 * code, followed by the description if there is one, so "551" is an invalid argument, "558" a
 * query without result and "545" a missing attribute.
 */
#include "dtm/runtime/XMLUtilities.h"

#include <gmock/gmock.h>

#include "dtm/runtime/ComApartment.h"
#include "dtm/runtime/FailureOf.h"
#include "dtm/runtime/XMLLoader.h"

namespace {

using Utilities = CXMLUtilities;

// A functions document as the frame reads it: its elements stand in the default namespace.
constexpr const wchar_t* functions =
    L"<FDT xmlns='x-schema:DTMFunctionsSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml'"
    L" xmlns:f='x-schema:DTMFunctionsSchema.xml'>"
    L"<Functions label='all'><StandardFunction f:functionId='3' fdt:name='Parameters'/>"
    L"<Function functionId='7'/></Functions></FDT>";

// Of a null interface pointer.
const auto raisesNullPointer = testing::Throws<_com_error>(testing::Property(&_com_error::Error, E_POINTER));

class XMLUtilitiesTest : public testing::Test {
protected:
    // The prefix func: in the queries below is not declared in the text; it comes from this
    // namespace manager.
    static IXMLDOMDocument2Ptr Load(const wchar_t* text) {
        return GetXMLLoader().LoadFromString(text, false, GetFdtCommonNamespaceManager());
    }
    static std::wstring Xml(IXMLDOMNode* node) { return node->Getxml().str(); }

    const ComApartment apartment_;
};

}  // namespace

TEST_F(XMLUtilitiesTest, FindsValuesByName) {
    const IXMLDOMDocument2Ptr document = Load(functions);
    // The two functionId attributes differ in their namespace: 3 is written with the prefix f:, 7
    // without one. Each query therefore finds exactly one of them.
    const struct {
        const wchar_t* query;
        const wchar_t* value;
    } cases[] = {
        {L"//Functions/@label", L"all"},       // in the default namespace, as written
        {L"//func:Functions/@label", L"all"},  // the same by its namespace
        {L"//@func:functionId", L"3"},         // whatever prefix the document uses
        {L"//@functionId", L"7"},              // without any
        {L"//(Function|StandardFunction)/@fdt:name", L"Parameters"},
        {L"//Missing/@label|//Function/@functionId", L"7"},
        {L"//Missing/@label", L""},
    };
    for (const auto& [query, value] : cases) {
        EXPECT_EQ(Utilities::GetNodeValue(document, query, false), value) << query;
    }
    EXPECT_EQ(FailureOf([&] { Utilities::GetNodeValue(document, L"//Missing", true); }), L"558 //Missing");
    // A null node fails even though the value is not required.
    EXPECT_EQ(FailureOf([&] { Utilities::GetNodeValue(nullptr, L"//x", false); }), L"551");
}

TEST_F(XMLUtilitiesTest, ReadsAndWritesAttributes) {
    const IXMLDOMDocument2Ptr document = Load(functions);
    const IXMLDOMNodePtr standard = document->selectSingleNode(L"//StandardFunction");
    // The attribute is written f:functionId, and both the short and the full name find it.
    EXPECT_EQ(Utilities::GetAttributeValue(standard, L"", L"functionId", true), L"3");
    EXPECT_EQ(Utilities::GetAttributeValue(standard, L".", L"f:functionId", true), L"3");
    EXPECT_EQ(Utilities::GetAttributeValue(standard, L"..", L"label", true), L"all");
    EXPECT_EQ(Utilities::GetAttributeValue(standard, L"", L"help", false), L"");
    EXPECT_EQ(Utilities::GetAttributeValue(standard, L"./Status", L"help", false), L"");
    // Here the element exists and the attribute is missing; in the next case the element itself is
    // missing, so the query is reported instead.
    EXPECT_EQ(FailureOf([&] { Utilities::GetAttributeValue(standard, L"", L"help", true); }), L"545 help");
    EXPECT_EQ(FailureOf([&] { Utilities::GetAttributeValue(standard, L"./Status", L"help", true); }),
              L"558 ./Status");

    // The value contains characters that have to be escaped in XML, which the reading back below
    // depends on.
    Utilities::SetAttributeValue(document, L"//StandardFunction", L"fdt:name", L"<Torque> & 'more'");
    Utilities::SetAttributeValue(standard, L"", L"help", L"none");
    // This call and the last two below select nothing or get no node. They must neither throw nor
    // create anything.
    Utilities::SetAttributeValue(document, L"//Missing", L"help", L"nowhere");
    Utilities::SetNodeValueByXPath(document, L"//Function/@functionId", L"8");
    Utilities::SetNodeValueByXPath(document, L"//Missing/@functionId", L"8");
    Utilities::SetNodeValueByXPath(nullptr, L"//x", L"8");

    // Parsing the written text again shows that the changes are in the XML itself and not just in
    // the nodes in memory.
    const IXMLDOMDocument2Ptr again = Load(Xml(document).c_str());
    EXPECT_EQ(Utilities::GetNodeValue(again, L"//@fdt:name", true), L"<Torque> & 'more'");
    EXPECT_EQ(Utilities::GetNodeValue(again, L"//StandardFunction/@help", true), L"none");
    EXPECT_EQ(Utilities::GetNodeValue(again, L"//Function/@functionId", true), L"8");

    Utilities::RemoveXMLAttribute(standard, L"help");
    // Removing an attribute that is already gone is no error.
    Utilities::RemoveXMLAttribute(standard, L"help");
    EXPECT_FALSE(standard->selectSingleNode(L"@help"));
    // The document is a node but no element.
    EXPECT_EQ(FailureOf([&] { Utilities::RemoveXMLAttribute(document, L"help"); }), L"551");
}

TEST_F(XMLUtilitiesTest, KeepsTheOrderOfASchema) {
    // N is the element that goes in. It is appended to an empty parent, stands before C when the
    // list ends at B, and goes last when all children are listed. In the fourth case C is listed,
    // but A in front of it is not, so N comes first; an empty list has the same effect.
    const struct {
        const wchar_t* before;
        std::vector<std::wstring> names;
        const wchar_t* after;
    } cases[] = {
        {L"<P/>", {L"A"}, L"N"},
        {L"<P xmlns:x='u'><A/><x:B/><C/></P>", {L"A", L"B"}, L"A x:B N C"},
        {L"<P xmlns:x='u'><A/><x:B/><C/></P>", {L"A", L"x:B", L"C"}, L"A x:B C N"},
        {L"<P><A/><C/></P>", {L"C"}, L"N A C"},
        {L"<P><A/></P>", {}, L"N A"},
    };
    for (const auto& [before, names, after] : cases) {
        const IXMLDOMDocument2Ptr document = Load(before);
        Utilities::InsertChildInOrder(document->GetdocumentElement(), Load(L"<N/>")->GetdocumentElement(),
                                      names);
        std::wstring children;
        // Each name is followed by a space, hence the one added to the expected text.
        const IXMLDOMNodeListPtr list = document->GetdocumentElement()->GetchildNodes();
        while (const IXMLDOMNodePtr child = list->nextNode()) children += child->GetnodeName().str() + L" ";
        EXPECT_EQ(children, std::wstring(after) + L" ");
    }
}

TEST_F(XMLUtilitiesTest, MovesCopiesAndRemovesElements) {
    const IXMLDOMDocument2Ptr document = Load(L"<P><A/><B/></P>");
    const IXMLDOMDocument2Ptr other = Load(L"<x:N xmlns:x='u' a='1'><x:M c='3'/></x:N>");
    const IXMLDOMNodePtr parent = document->GetdocumentElement();

    // Puts a deep copy in front of A. The next insertion moves the original behind B, which leaves
    // the other document without a root.
    const IXMLDOMNodePtr copy =
        Utilities::InsertChildAt(document, L"P", other->GetdocumentElement(), true, true);
    EXPECT_TRUE(other->GetdocumentElement()) << "a copy went over";
    Utilities::InsertChild(parent, other->GetdocumentElement(), false, false);
    EXPECT_FALSE(other->GetdocumentElement());
    EXPECT_EQ(Xml(parent),
              L"<P><x:N xmlns:x=\"u\" a=\"1\"><x:M c=\"3\"/></x:N><A/><B/>"
              L"<x:N xmlns:x=\"u\" a=\"1\"><x:M c=\"3\"/></x:N></P>");

    // New has no prefix but stays in the namespace "u", so it is written with xmlns="u". The
    // copied xmlns:x still serves the child x:M.
    const IXMLDOMNodePtr renamed = Utilities::CloneNode(copy, L"New");
    EXPECT_EQ(Xml(renamed), L"<New xmlns=\"u\" xmlns:x=\"u\" a=\"1\"><x:M c=\"3\"/></New>");
    // Takes copy out of the tree; the check for a missing parent below relies on that.
    Utilities::ReplaceXMLElement(copy, renamed);
    // The last child is the element that was moved over from the other document.
    Utilities::RemoveXMLElement(parent->GetlastChild());
    Utilities::RemoveXMLElement(parent->selectSingleNode(L"A"));
    EXPECT_EQ(Xml(parent), L"<P><New xmlns=\"u\" xmlns:x=\"u\" a=\"1\"><x:M c=\"3\"/></New><B/></P>");

    EXPECT_EQ(FailureOf([&] { Utilities::RemoveXMLElement(copy); }), L"551") << "no parent";
    EXPECT_EQ(FailureOf([&] { Utilities::ReplaceXMLElement(parent, nullptr); }), L"551");
    // A missing parent shows up as a COM error, not as a CBaseException like the two cases above.
    EXPECT_THAT([&] { Utilities::InsertChild(nullptr, copy, false, false); }, raisesNullPointer);
    EXPECT_THAT([&] { Utilities::InsertChildAt(document, L"Missing", copy, false, false); },
                raisesNullPointer);
}
