/*
 * Runs the loader on short texts and on schema files written to a temporary folder, then checks
 * its results against the error text it keeps, the records it logs and the size of its schema
 * cache. The thread test uses the shared loader of GetXMLLoader() and unloads the runtime at its
 * end. The other tests use the loader of the fixture, which starts without schemas, so a test that
 * needs some writes the files first and adds them afterwards.
 */
#include "dtm/runtime/XMLLoader.h"

#include <filesystem>
#include <fstream>
#include <gmock/gmock.h>
#include <thread>

#include "dtm/runtime/BaseException.h"
#include "dtm/runtime/ComApartment.h"
#include "dtm/runtime/LanguageSupport.h"
#include "dtm/runtime/LogCapture.h"
#include "dtm/runtime/Unload.h"
#include "dtm/runtime/XMLUtilities.h"
#include "platform/system/File.h"

namespace {

// A loader and a folder for schemas. The schema "Valve.xml" knows an element Valve with the number
// "position".
class XMLLoaderTest : public testing::Test {
protected:
    // Clears the folder first, since a run that was aborted never reached the destructor and its
    // files would change the schema counts.
    XMLLoaderTest() {
        std::filesystem::remove_all(folder_);
        std::filesystem::create_directories(folder_);
    }
    ~XMLLoaderTest() override { std::filesystem::remove_all(folder_); }

    // The content is the same under any name, so Motor.XML declares the element Valve too. A ui1
    // is an unsigned byte: position='50' fits, position='open' does not.
    void WriteSchema(const std::string& name) {
        std::filesystem::create_directories((folder_ / name).parent_path());
        std::ofstream(folder_ / name) << "<Schema xmlns='urn:schemas-microsoft-com:xml-data'"
                                         " xmlns:dt='urn:schemas-microsoft-com:datatypes'>"
                                         "<AttributeType name='position' dt:type='ui1'/>"
                                         "<ElementType name='Valve' content='empty' model='closed'>"
                                         "<attribute type='position' required='yes'/></ElementType></Schema>";
    }
    std::wstring Folder() const { return FromNativePath(folder_); }

    // Hands back the exception for inspection. When the call does not throw, the result is a
    // default-constructed one, so callers have to compare the code or the text. Other exception
    // types pass through and fail the test.
    template <class Call>
    static CBaseException ErrorOf(Call call) {
        try {
            call();
        } catch (const CBaseException& error) {
            return error;
        }
        return {};
    }

    // Stands before loader_ because members are destroyed in reverse order: the loader has to
    // release its COM pointers while the apartment still exists.
    const ComApartment apartment_;
    const std::filesystem::path folder_ =
        std::filesystem::path(testing::TempDir()) /
        (std::string("XMLLoader ") + testing::UnitTest::GetInstance()->current_test_info()->name());
    CXMLLoader loader_;
};

// The namespace has to be "x-schema:" plus the file name, because the loader files a schema under
// that name.
constexpr const wchar_t* goodValve = L"<Valve xmlns='x-schema:Valve.xml' position='50'/>";
constexpr const wchar_t* badValve = L"<Valve xmlns='x-schema:Valve.xml' position='open'/>";

}  // namespace

TEST_F(XMLLoaderTest, ReportsWhereADocumentIsWrong) {
    // The end tag </a> meets the open <b> on the second line, hence "Line #: 2" below.
    const CBaseException error =
        ErrorOf([&] { loader_.LoadFromString(L"<a>\n<b></a>", false, GetNullNamespaceManager()); });
    EXPECT_EQ(error.GetErrorCode(), ErrorCode::InvalidXmlFormat);
    EXPECT_TRUE(error.GetDescription().starts_with(L"Error #: ")) << error.GetDescription();
    EXPECT_NE(error.GetDescription().find(L"\n Line #: 2\n LinePos #: "), std::wstring::npos);
    EXPECT_EQ(loader_.GetLastErrorText(), error.GetDescription());

    const std::wstring label = L"CDTMBase::_Config";
    EXPECT_FALSE(loader_.IsValid(label, L"<a", false));
    const CBaseException invalid = ErrorOf([&] { loader_.Validate(label, L"<a", false); });
    EXPECT_EQ(invalid.GetErrorCode(), ErrorCode::InvalidXmlFormat);
    EXPECT_TRUE(invalid.GetDescription().starts_with(
        L"XML validation at -->CDTMBase::_Config<-- failed!\nError #: "));

    // A file that cannot be read gives the same code as a text that cannot be parsed.
    EXPECT_EQ(ErrorOf([&] {
                  loader_.LoadFromFile(Folder() + L"\\missing.xml", false, GetNullNamespaceManager());
              }).GetErrorCode(),
              ErrorCode::InvalidXmlFormat);
    loader_.Reset();
    EXPECT_EQ(loader_.GetLastErrorText(), L"");
}

TEST_F(XMLLoaderTest, ValidatesAgainstTheSchemasOfAFolder) {
    // Of these five files the flat call takes Valve.xml and the recursive one adds Motor.XML,
    // whose upper-case extension counts as well. The second Valve.xml has a name that is taken,
    // and the hidden file and the .xsd are passed over, which leaves a cache of 2.
    WriteSchema("Valve.xml");
    WriteSchema("deeper/Motor.XML");
    WriteSchema("deeper/Valve.xml");
    WriteSchema(".hidden.xml");
    WriteSchema("Valve.xsd");
    // Both links lead back into the folder, so a recursive search that followed them without a
    // check would go round in circles.
    std::filesystem::create_directory_symlink(".", folder_ / "again");
    std::filesystem::create_directory_symlink("..", folder_ / "deeper/up");
    EXPECT_TRUE(loader_.AddSchemasFromDirectory(Folder(), false));
    EXPECT_EQ(loader_.GetSchemaCache()->Getlength(), 1);
    EXPECT_TRUE(loader_.AddSchemasFromDirectory(Folder(), true));
    EXPECT_TRUE(loader_.GetSchemaCache()->get(L"x-schema:Motor.XML"));
    EXPECT_EQ(loader_.GetSchemaCache()->Getlength(), 2);
    EXPECT_FALSE(loader_.AddSchemas(Folder(), {L"Valve.xml"})) << "is there already";

    EXPECT_TRUE(loader_.IsValid(L"", goodValve, true));
    EXPECT_FALSE(loader_.IsValid(L"", badValve, true));
    // Without validation the wrong position does not matter, since the text is well formed.
    EXPECT_TRUE(loader_.IsValid(L"", badValve, false));

    const auto document = loader_.LoadFromString(goodValve, true, GetNullNamespaceManager());
    loader_.CheckNamespace(document, L"x-schema:Valve.xml");
    // This schema is in the cache, yet the check fails: what counts is what the document declares.
    const CBaseException error = ErrorOf([&] { loader_.CheckNamespace(document, L"x-schema:Motor.XML"); });
    EXPECT_EQ(error.GetErrorCode(), ErrorCode::InvalidXmlFormat);
    EXPECT_EQ(error.GetDescription(), L"x-schema:Motor.XML");
}

TEST_F(XMLLoaderTest, LogsWhatItCannotCheckOrAdd) {
    // The capture lasts just as long as the work, and the records are joined into one text. An
    // empty result therefore means that nothing was logged.
    const auto takeRecord = [](auto work) {
        LogCapture log;
        work();
        std::wstring text;
        for (const std::wstring& record : log.GetRecords()) text += record;
        return text;
    };
    using testing::AllOf, testing::EndsWith, testing::HasSubstr, testing::StartsWith;

    // No schema has been added yet, so even the bad valve passes, with a warning.
    EXPECT_THAT(takeRecord([&] { EXPECT_TRUE(loader_.IsValid(L"", badValve, true)); }),
                AllOf(StartsWith(L"Level: 2\nCXMLLoader::CreateDOMDocument ("),
                      EndsWith(L")\nXML validation not possible. Schema cache is not available yet!\n\n")));
    EXPECT_THAT(takeRecord([&] { EXPECT_FALSE(loader_.IsValid(L"test", L"<a", false)); }),
                AllOf(StartsWith(L"Level: 2\nCXMLLoader::IsValid ("),
                      HasSubstr(L")\nInvalid XML format\nXML validation at -->test<-- failed!\nError #: ")));

    // The broken file is logged and skipped. The result is still true because Valve.xml after it
    // was added.
    std::ofstream(folder_ / "Broken.xml") << "<Schema";
    WriteSchema("Valve.xml");
    EXPECT_THAT(takeRecord([&] {
                    EXPECT_TRUE(loader_.AddSchemas(Folder(), {L"Broken.xml", L"Valve.xml"}));
                }),
                AllOf(StartsWith(L"Level: 1\nCXMLLoader::AddSchemaFiles ("),
                      HasSubstr(L")\nCaught COM wrapper exception\nReport:\n"), EndsWith(L"\\Broken.xml\n")));

    // Reset frees the name Valve.xml again. The second file of that name is broken and would leave
    // a record if it were parsed, so the empty log shows that it was left out before that.
    loader_.Reset();
    std::filesystem::create_directory(folder_ / "other");
    std::ofstream(folder_ / "other/Valve.xml") << "<Schema";
    EXPECT_EQ(takeRecord([&] {
                  loader_.AddSchemas(Folder(), {L"Valve.xml", L"other\\Valve.xml"});
              }),
              L"")
        << "the first file of a name counts";
}

// One thread changes the language, which loads a document; others report bad documents, which looks up texts;
// another one drops and adds the schemas.
TEST_F(XMLLoaderTest, ServesThreadsSideBySide) {
    WriteSchema("Valve.xml");
    GetXMLLoader().AddSchemasFromDirectory(Folder(), false);
    // Gives the error text of InvalidXmlFormat in two languages, so a reader may see "wrong" or
    // "falsch" depending on the moment, but nothing else.
    const _bstr_t language =
        L"<a><languages><language lcid='1' code='a'/><language lcid='2' code='b'/>"
        L"</languages><item key='ERROR_TEXT_526'><locale code='a'>wrong</locale>"
        L"<locale code='b'>falsch</locale></item></a>";
    GetLanguageSupport().SetLanguageFromString(language, L"1", true);

    std::vector<std::thread> threads;
    for (int i = 0; i < 3; ++i) {
        threads.emplace_back([&] {
            // COM has to be initialized on each thread that uses it; the apartment of the fixture
            // serves the main thread.
            const ComApartment apartment;
            for (int n = 0; n < 200; ++n) {
                // The text breaks off inside an attribute, so it fails whether or not the schemas
                // are there at that moment.
                const CBaseException error =
                    ErrorOf([] { GetXMLLoader().Validate(L"test", L"<Valve position='", true); });
                const std::wstring text = error.GetErrorText();
                EXPECT_TRUE(text == L"wrong" || text == L"falsch") << text;
                // The result is ignored, as it depends on whether the other thread has just
                // dropped the schemas.
                GetXMLLoader().IsValid(L"test", badValve, true);
            }
        });
    }
    threads.emplace_back([&] {
        const ComApartment apartment;
        // This is the one thread that adds schemas, so after its own Reset the name is free and
        // the call has to return true.
        for (int n = 0; n < 50; ++n) {
            GetXMLLoader().Reset();
            EXPECT_TRUE(GetXMLLoader().AddSchemasFromDirectory(Folder(), false));
        }
    });
    for (int n = 0; n < 200; ++n) {
        GetLanguageSupport().SetLanguageFromString(language, n % 2 ? L"1" : L"2", true);
    }
    // The threads use the fixture and the shared loader, so they have to end before the runtime is
    // unloaded.
    for (std::thread& thread : threads) thread.join();

    // Unloading drops the schemas and the texts; a key without a text comes back with "##" in
    // front.
    UnloadRuntime();
    EXPECT_FALSE(GetXMLLoader().GetSchemaCache());
    EXPECT_EQ(TranslateText(L"ERROR_TEXT_526"), L"##ERROR_TEXT_526");
}
