/*
 * Tests the validation of whole documents against small schemas. Declare writes and adds A.xml and
 * B.xml and has to run first in a test; ExpectValid and ExpectRefused then put their content into
 * the element x and hand it to TestSchemas. The result of Check is the written document if it is
 * valid and otherwise a text with the reason, so the tests tell the two apart by comparing text.
 */
#include "platform/xml/Validator.h"

#include <gmock/gmock.h>

#include "platform/xml/TestSchemas.h"

namespace xml {
namespace {

using testing::AllOf;
using testing::HasSubstr;
using testing::StartsWith;

// "x" has the namespace of A.xml as its default one; "b:" stands for B.xml.
std::string Document(std::string_view content) {
    return "<x xmlns='x-schema:A.xml' xmlns:b='x-schema:B.xml'>" + std::string(content) + "</x>";
}

class ValidatorTest : public testing::Test {
protected:
    // Declares the element x of A.xml around these declarations and parts; B.xml has types to refer to.
    void Declare(std::string_view content, std::string_view declarations = "") {
        schemas_.WriteSchema(
            "B.xml",
            "<AttributeType name='id' dt:type='ui1'/><AttributeType name='other'/>"
            "<ElementType name='item' content='empty' model='closed'><attribute type='id'/></ElementType>");
        // The content starts inside the start tag of x: it gives the remaining attributes, closes
        // the tag itself and goes on with the parts. p, q and r are there as children for the
        // tests.
        schemas_.WriteSchema("A.xml",
                             "<ElementType name='p' content='empty' model='closed'/>"
                             "<ElementType name='q' content='empty' model='closed'/>"
                             "<ElementType name='r' content='empty' model='closed'/>" +
                                 std::string(declarations) + "<ElementType name='x' " + std::string(content) +
                                 "</ElementType>",
                             "xmlns:b='x-schema:B.xml'");
        schemas_.Add("A.xml");
        schemas_.Add("B.xml");
    }

    void ExpectValid(std::string_view content) {
        EXPECT_THAT(schemas_.Check(Document(content)), StartsWith("<x")) << content;
    }
    void ExpectRefused(std::string_view content, const std::string& reason) {
        EXPECT_THAT(schemas_.Check(Document(content)), HasSubstr(reason)) << content;
    }

    TestSchemas schemas_;
};

TEST_F(ValidatorTest, SequenceTakesItsPartsInOrderAndNumber) {
    Declare(
        "content='eltOnly' model='closed'>"
        "<element type='p'/><element type='q' minOccurs='0'/><element type='b:item' minOccurs='0' "
        "maxOccurs='*'/>"
        "<element type='r' maxOccurs='*'/>");
    ExpectValid("<p/><r/>");
    ExpectValid("<p/><q/><b:item/><b:item/><r/><r/>");
    ExpectRefused("", "'x' lacks 'p'");
    ExpectRefused("<p/>", "'x' lacks 'r'");
    ExpectRefused("<q/><p/><r/>", "'q' stands in 'x' instead of 'p'");
    // The second p does not repeat the first one. q and b:item are passed as absent, and r fails
    // on it.
    ExpectRefused("<p/><p/><r/>", "'p' stands in 'x' instead of 'r'");
    ExpectRefused("<p/><r/><q/>", "'q' is not expected in 'x'");
    ExpectRefused("<p/><item/><r/>", "'item'");  // the right name in the wrong namespace
    ExpectRefused("<p/><r/>text", "'x' takes no text");
}

TEST_F(ValidatorTest, GroupsNestAndRepeat) {
    Declare(
        "content='eltOnly' order='one' model='closed'>"
        "<element type='r'/>"
        "<group order='seq' maxOccurs='*'>"
        "  <group order='one'><element type='p'/><element type='q'/></group>"
        "  <element type='b:item' minOccurs='0'/>"
        "</group>");
    ExpectValid("<r/>");
    ExpectValid("<p/>");
    // These are three rounds of the repeated group: q with b:item, p alone, and q with b:item
    // again.
    ExpectValid("<q/><b:item/><p/><q/><b:item/>");
    // b:item is not listed, because the required choice of p or q comes before it in the group.
    ExpectRefused("", "'x' lacks 'r' or 'p' or 'q'");
    ExpectRefused("<r/><r/>", "'r' is not expected");
    // After p the group may repeat but cannot begin with r, and the outer choice is made just
    // once.
    ExpectRefused("<p/><r/>", "'r' is not expected");
    ExpectRefused("<b:item/>", "'b:item' stands in 'x' instead of 'r' or 'p' or 'q'");
}

TEST_F(ValidatorTest, ManyTakesItsPartsInAnyOrder) {
    Declare("content='mixed' model='closed'><element type='p'/><element type='q'/>");
    ExpectValid("");
    ExpectValid("<q/>text<p/><q/>");
    ExpectRefused("<q/><r/>", "'r' is not expected");
}

TEST_F(ValidatorTest, ChecksAttributesOfItsOwnAndOfOtherSchemas) {
    Declare("content='eltOnly' model='closed'><element type='e' maxOccurs='*'/>",
            "<AttributeType name='kind' dt:type='enumeration' dt:values='one two'/>"
            "<AttributeType name='id' dt:type='string' required='yes'/>"
            "<ElementType name='e' content='empty' model='closed'>"
            "<attribute type='kind'/><attribute type='id'/><attribute type='b:id' "
            "required='yes'/></ElementType>");
    ExpectValid("<e id='any' b:id='7' kind='two'/>");
    // An empty id is present and fits a string. The declaration of xmlns:unused is not checked as
    // an attribute.
    ExpectValid("<e id='' b:id='7' xmlns:unused='urn:whatever'/>");
    ExpectRefused("<e b:id='7'/>", "'id' of 'e' is missing");
    // The message adds the namespace because it is not that of the e which lacks the attribute.
    ExpectRefused("<e id=''/>", "'id' (x-schema:B.xml) of 'e' is missing");
    ExpectRefused("<e id='' b:id='256'/>", "'b:id' of 'e' is '256', not ui1");
    ExpectRefused("<e id='' b:id='7' kind='three'/>", "'kind' of 'e' is 'three', not one of: one two");
    ExpectRefused("<e id='' b:id='7' more=''/>", "'more' is not allowed in 'e'");
    // B.xml declares other, but the closed e refuses the attribute before that schema is asked.
    ExpectRefused("<e id='' b:id='7' b:other=''/>", "'b:other' is not allowed in 'e'");
}

TEST_F(ValidatorTest, ChecksTexts) {
    Declare("content='eltOnly' model='closed'><element type='n'/>",
            "<ElementType name='n' content='textOnly' model='closed' dt:type='ui1'/>");
    // The pieces join to 255, the largest value of the unsigned byte ui1.
    ExpectValid("<n>2<![CDATA[5]]><!-- one number -->5</n>");
    ExpectRefused("<n>256</n>", "The text of 'n' is '256', not ui1");
    ExpectRefused("<n><p/></n>", "'n'");
}

TEST_F(ValidatorTest, OpenElementTakesWhatOtherNamespacesAdd) {
    Declare("content='eltOnly'><element type='p'/><element type='q'/>");
    // Without model='closed' x is open, so both foreign elements are skipped between p and q.
    // b:item still has to fit B.xml, while urn:other needs no schema.
    ExpectValid("<p/><b:item id='1'/><o:any xmlns:o='urn:other' free=''/><q/>");
    ExpectRefused("<p/><r/><q/>", "'r' stands in 'x' instead of 'q'");
    ExpectRefused("<p/><b:item id='256'/><q/>", "'256'");
    // The element is skipped as a part of x, but refused when CheckElement visits it.
    ExpectRefused("<p/><q/><b:unknown/>", "'b:unknown' is not in its schema");
    EXPECT_THAT(schemas_.Check("<x xmlns='x-schema:A.xml' xmlns:b='x-schema:B.xml' b:id='x'><p/><q/></x>"),
                HasSubstr("'b:id' of 'x' is 'x'"));
    // An open type admits further attributes if they have a namespace, and plain has none.
    EXPECT_THAT(schemas_.Check("<x xmlns='x-schema:A.xml' plain=''><p/><q/></x>"),
                HasSubstr("'plain' is not allowed"));
}

TEST_F(ValidatorTest, AddsDefaultAttributesToValidDocuments) {
    Declare("content='empty' model='closed'><attribute type='version' default='1.2'/>",
            "<AttributeType name='version'/>");
    EXPECT_EQ(schemas_.Check("<x xmlns='x-schema:A.xml'/>"), "<x xmlns=\"x-schema:A.xml\" version=\"1.2\"/>");
    // A value that is present keeps its place and is not replaced by the default.
    EXPECT_EQ(schemas_.Check("<x version='3' xmlns='x-schema:A.xml'/>"),
              "<x version=\"3\" xmlns=\"x-schema:A.xml\"/>");
}

TEST_F(ValidatorTest, NeedsASchemaOnlyWhereADocumentNamesOne) {
    Declare("content='empty' model='closed'>");
    EXPECT_EQ(schemas_.Check("<any><p q='1'>text</p></any>"), "<any><p q=\"1\">text</p></any>");
    // Declaring a prefix without using it asks for no schema.
    EXPECT_THAT(schemas_.Check("<any xmlns:m='x-schema:Missing.xml'/>"), StartsWith("<any"));
    // The missing schema is noticed for the top element, for a child, and for an attribute of an
    // element without namespace.
    for (const char* document :
         {"<m:any xmlns:m='x-schema:Missing.xml'/>", "<any><m:any xmlns:m='x-schema:Missing.xml'/></any>",
          "<any xmlns:m='x-schema:Missing.xml' m:a=''/>"}) {
        EXPECT_THAT(schemas_.Check(document), HasSubstr("There is no schema 'x-schema:Missing.xml'"))
            << document;
    }
}

}  // namespace
}  // namespace xml
