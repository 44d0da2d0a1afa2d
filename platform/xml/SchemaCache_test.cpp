/*
 * Tests the schema cache with schema files written for each test, which are added and then used to
 * check documents or read back. The result of a check is a text that starts with the root tag when
 * the document is accepted and holds the reason otherwise. Several tests share two schemas that
 * refer to each other, so that following references is tested along with the rest. Others add
 * refused, deeply nested, randomly damaged and concurrently replaced schemas.
 */
#include "platform/xml/SchemaCache.h"

#include <atomic>
#include <gmock/gmock.h>
#include <random>
#include <thread>

#include "platform/xml/TestDocument.h"
#include "platform/xml/TestSchemas.h"

namespace xml {
namespace {

using testing::HasSubstr;
using testing::StartsWith;

using SchemaCacheTest = DomTest;

// A.xml and B.xml refer to each other; the element a may hold one b, and b one a.
void WriteCircle(const TestSchemas& schemas, const std::string& folderOfB = "") {
    schemas.WriteSchema(
        "A.xml",
        "<ElementType name='a' content='eltOnly' model='closed'><element type='b:b' minOccurs='0'/>"
        "</ElementType>",
        "xmlns:b='x-schema:B.xml'");
    // The references carry no folder, so a B in another folder is not found beside A and must be
    // added by itself.
    schemas.WriteSchema(
        folderOfB + "B.xml",
        "<ElementType name='b' content='eltOnly' model='closed'><element type='a:a' minOccurs='0'/>"
        "</ElementType>",
        "xmlns:a='x-schema:A.xml'");
}

// Goes from a to b and back to a, so it is accepted only when both schemas are known.
constexpr std::string_view circleDocument =
    "<a xmlns='x-schema:A.xml'><b xmlns='x-schema:B.xml'><a xmlns='x-schema:A.xml'/></b></a>";

TEST_F(SchemaCacheTest, FindsReferencedSchemasBesideTheFile) {
    TestSchemas schemas;
    WriteCircle(schemas);
    schemas.Add("A.xml");
    EXPECT_THAT(schemas.Check(circleDocument), StartsWith("<a"));
    // B.xml came in by reference: it serves the check above, yet is neither counted nor handed
    // out.
    EXPECT_EQ(schemas.Cache().Getlength(), 1);
    EXPECT_FALSE(schemas.Cache().get(L"x-schema:B.xml"));
}

TEST_F(SchemaCacheTest, FindsReferencedSchemasInTheCacheInAnyOrder) {
    // With B in "sub/" neither file lies beside the other, so one schema is lacking after the
    // first add, whichever comes first.
    const std::pair<std::string, std::string> orders[] = {{"A.xml", "sub/B.xml"}, {"sub/B.xml", "A.xml"}};
    for (const auto& [first, second] : orders) {
        TestSchemas schemas;
        WriteCircle(schemas, "sub/");
        schemas.Add(first);
        EXPECT_THAT(schemas.Check(circleDocument), HasSubstr("There is no schema"));
        schemas.Add(second);
        EXPECT_THAT(schemas.Check(circleDocument), StartsWith("<a"));
        EXPECT_EQ(schemas.Cache().Getlength(), 2);
    }
}

TEST_F(SchemaCacheTest, GivesACopyOfASchema) {
    TestSchemas schemas;
    WriteCircle(schemas);
    schemas.Add("A.xml");
    const IXMLDOMNodePtr copy = schemas.Cache().get(L"x-schema:A.xml");
    ASSERT_TRUE(copy);
    EXPECT_EQ(copy->GetbaseName(), L"Schema");
    // The change must stay in this copy: the cached schema still checks documents, and a second
    // copy still has its first child.
    copy->removeChild(copy->GetfirstChild());
    EXPECT_THAT(schemas.Check(circleDocument), StartsWith("<a"));
    EXPECT_TRUE(schemas.Cache().get(L"x-schema:A.xml")->GetfirstChild());
}

TEST_F(SchemaCacheTest, LetsADocumentTellWhereItIsWrong) {
    TestSchemas schemas;
    WriteCircle(schemas);
    schemas.Add("A.xml");
    const _bstr_t wrong = L"<a xmlns='x-schema:A.xml'>\n  <wrong/>\n</a>";

    const IXMLDOMDocument2Ptr document = NewDocument();
    document->Putschemas(_variant_t(static_cast<IDispatch*>(&schemas.Cache())));
    EXPECT_FALSE(document->loadXML(wrong));
    EXPECT_FALSE(document->GetdocumentElement());
    const IXMLDOMParseErrorPtr error = document->GetparseError();
    EXPECT_NE(error->GeterrorCode(), 0);
    EXPECT_EQ(error->Getline(), 2);
    EXPECT_EQ(error->Getreason(), L"Element 'wrong' is not expected in 'a'");

    // The text is well formed, so it loads without validation; the refusal above came from the
    // schema alone.
    document->PutvalidateOnParse(false);
    EXPECT_TRUE(document->loadXML(wrong));
}

TEST_F(SchemaCacheTest, RefusesWhatIsNoSoundSchemaAndKeepsTheOldOne) {
    TestSchemas schemas;
    schemas.WriteSchema("S.xml", "<ElementType name='s'/>");
    schemas.Add("S.xml");

    const std::string head =
        "<Schema xmlns='urn:schemas-microsoft-com:xml-data' xmlns:dt='urn:schemas-microsoft-com:datatypes'>";
    const std::pair<std::string, std::string> cases[] = {
        {"", ""},
        {head, ""},
        {"<Schema/>", "no schema"},
        {head + "<ElementType/></Schema>", "no sound name"},
        {head + "<ElementType name='a'/><ElementType name='a'/></Schema>", "declared twice"},
        {head + "<AttributeType name='a'/><AttributeType name='a'/></Schema>", "declared twice"},
        {head + "<ElementType name='a'><element type='b'/></ElementType></Schema>",
         "'b', a part of 'a', is missing"},
        {head + "<ElementType name='a'><element/></ElementType></Schema>", "names no type"},
        {head + "<ElementType name='a'><attribute type='b'/></ElementType></Schema>", "'b' is missing"},
        {head + "<ElementType name='a'><attribute type='x:b'/></ElementType></Schema>",
         "'x:b' is not declared"},
        {head + "<ElementType name='a' content='some'/></Schema>", "'some'"},
        {head + "<AttributeType name='a' dt:maxLength='-1'/></Schema>", "'-1'"},
        {"<!DOCTYPE Schema [<!ENTITY e SYSTEM '/etc/passwd'>]>" + head + "&e;</Schema>", ""},
    };
    // Each case overwrites the file on disk, while the cache must go on using the schema it read
    // at the start.
    for (const auto& [text, reason] : cases) {
        schemas.Write("S.xml", text);
        try {
            schemas.Add("S.xml");
            ADD_FAILURE() << "added: " << text;
        } catch (const _com_error& error) {
            EXPECT_THAT(ToUtf8(error.Description().view()),
                        testing::AllOf(HasSubstr("S.xml"), HasSubstr(reason)));
        }
    }
    EXPECT_THROW(schemas.Add("Missing.xml"), _com_error);
    EXPECT_EQ(schemas.Cache().Getlength(), 1);
    EXPECT_THAT(schemas.Check("<s xmlns='x-schema:S.xml'/>"), StartsWith("<s"));
}

TEST_F(SchemaCacheTest, SurvivesSchemasThatGoRoundInCircles) {
    TestSchemas schemas;
    std::string groups = "<element type='a' minOccurs='0'/>";
    // Wraps the element in 200 groups that may each be absent or repeat, from "seq" innermost to
    // "one" outermost. A checker that went round in a group without consuming an element would not
    // end here.
    for (int i = 0; i < 200; ++i)
        groups = "<group order='" + std::string(i % 2 ? "one" : "seq") + "' minOccurs='0' maxOccurs='*'>" +
                 groups + "</group>";
    schemas.WriteSchema("S.xml",
                        "<ElementType name='a' content='eltOnly' model='closed'>" + groups + "</ElementType>",
                        "xmlns:self='x-schema:S.xml' xmlns:up='x-schema:../S.xml'");
    // The schema refers to itself, which is already in the set by then, and to "../S.xml", which
    // is passed over for its slash.
    schemas.Add("S.xml");
    EXPECT_THAT(schemas.Check("<a xmlns='x-schema:S.xml'><a/><a><a/></a></a>"), StartsWith("<a"));
    EXPECT_THAT(schemas.Check("<a xmlns='x-schema:S.xml'><b/></a>"), HasSubstr("'b'"));
}

TEST_F(SchemaCacheTest, SurvivesDamagedSchemas) {
    const std::string sound =
        "<Schema xmlns='urn:schemas-microsoft-com:xml-data' xmlns:dt='urn:schemas-microsoft-com:datatypes' "
        "xmlns:s='x-schema:S.xml'><AttributeType name='n' dt:type='ui1' default='1'/><AttributeType name='e' "
        "dt:type='enumeration' dt:values='x y' required='yes'/><ElementType name='a' content='eltOnly' "
        "order='one' "
        "model='closed'><attribute type='n'/><attribute type='s:e'/><element type='b' minOccurs='0'/><group "
        "order='many' maxOccurs='*'><element type='a'/><element "
        "type='s:b'/></group></ElementType><ElementType "
        "name='b' content='textOnly' dt:type='date' dt:maxLength='10'/></Schema>";
    // The fixed seed repeats the same damage on each run of one build, so a failure can be
    // reproduced.
    std::mt19937 random(1);
    const auto below = [&](std::size_t limit) { return random() % limit; };
    int added = 0;
    TestSchemas schemas;
    for (int round = 0; round < 500; ++round) {
        std::string damaged = sound;
        // One to three changes a round, each replacing up to nine characters with a piece of the
        // sound text. Odd rounds insert up to 29 characters, even rounds at most one.
        for (std::size_t changes = 1 + below(3); changes > 0; --changes) {
            const std::string piece = sound.substr(below(sound.size()), below(30));
            damaged.replace(below(damaged.size()), below(10), round % 2 ? piece : piece.substr(0, 1));
        }
        schemas.Write("S.xml", damaged);
        try {
            schemas.Add("S.xml");
            ++added;
        } catch (const _com_error&) {
        }
        // The result is ignored: what counts is that the check comes to an end. After a refused
        // add it uses the last schema accepted.
        schemas.Check(
            "<a xmlns='x-schema:S.xml' xmlns:s='x-schema:S.xml' s:e='x'><a s:e='y' "
            "n='2'/><b>2024-01-01</b></a>");
    }
    EXPECT_GT(added, 20);  // enough of them got past the reader
}

TEST_F(SchemaCacheTest, IsUsedByManyThreadsWhileItGrows) {
    TestSchemas schemas;
    WriteCircle(schemas);
    schemas.Add("A.xml");
    std::atomic<bool> done = false;
    std::atomic<int> refused = 0;
    // A.xml is added again below from the same file, so its text must stay equal to this one.
    const std::wstring copy = schemas.Cache().get(L"x-schema:A.xml")->Getxml().str();
    const auto check = [&] {
        CoInitialize(nullptr);
        while (!done) {
            // Each set that is swapped in holds both A and B, so no check may be refused while one
            // of them is being replaced.
            refused += !schemas.Check(circleDocument).starts_with("<a");
            EXPECT_EQ(schemas.Cache().get(L"x-schema:A.xml")->Getxml().view(), copy);
        }
        CoUninitialize();
    };
    std::thread first(check);
    std::thread second(check);
    for (int i = 0; i < 30; ++i) {
        schemas.Add(i % 2 ? "A.xml" : "B.xml");
        const std::string file = "N" + std::to_string(i) + ".xml";
        schemas.WriteSchema(file, "<ElementType name='n'/>");
        schemas.Add(file);
    }
    // The threads use locals of this test by reference, so they must be joined before it returns.
    done = true;
    first.join();
    second.join();
    EXPECT_EQ(refused, 0);
}

}  // namespace
}  // namespace xml
