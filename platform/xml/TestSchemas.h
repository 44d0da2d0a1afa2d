/*
 * Gives a test its own schema cache and a temporary folder to fill it from. A test writes schema
 * files, adds them to the cache and then checks documents against it; the check returns one
 * string, be it the written document or the reason for refusal. The folder goes with the object.
 */
#pragma once

#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <string>
#include <string_view>
#include <unistd.h>

#include "platform/system/File.h"
#include "platform/system/Text.h"
#include "platform/xml/Parser.h"
#include "platform/xml/SchemaCache.h"
#include "platform/xml/Validator.h"
#include "platform/xml/Writer.h"

namespace xml {

// A cache and a folder of schema files for one test.
class TestSchemas {
public:
    TestSchemas() {
        // Must be made while a test runs, since gtest has no current test otherwise. The process
        // id keeps parallel runs of the same test apart.
        const auto* test = testing::UnitTest::GetInstance()->current_test_info();
        folder_ = std::filesystem::path(testing::TempDir()) / (std::string(test->test_suite_name()) + "." +
                                                               test->name() + "." + std::to_string(getpid()));
        std::filesystem::create_directories(folder_);
        CComObject<SchemaCache>::CreateInstance(cache_);
    }
    ~TestSchemas() { std::filesystem::remove_all(folder_); }

    void Write(const std::string& file, std::string_view text) const {
        std::filesystem::create_directories((folder_ / file).parent_path());
        // The stream is a temporary, so the file is closed and complete when this statement ends,
        // ready for Add.
        std::ofstream(folder_ / file) << text;
    }
    // A schema of these declarations; the root may bind prefixes.
    void WriteSchema(const std::string& file, std::string_view declarations,
                     std::string_view prefixes = "") const {
        Write(file,
              "<Schema xmlns='urn:schemas-microsoft-com:xml-data' "
              "xmlns:dt='urn:schemas-microsoft-com:datatypes' " +
                  std::string(prefixes) + ">" + std::string(declarations) + "</Schema>");
    }
    void Add(const std::string& file) {
        // The namespace takes the file name alone: `sub/a.xml` is added as `x-schema:a.xml` but
        // read from its full path.
        cache_->add(("x-schema:" + std::filesystem::path(file).filename().string()).c_str(),
                    FromNativePath(folder_ / file).c_str());
    }

    SchemaCache& Cache() { return *cache_; }

    // The document as it is after the check, or why it was refused.
    std::string Check(std::string_view document) {
        Tree tree;
        ParseFailure failure;
        if (!ParseText(tree, FromUtf8(document), failure)) return "not parsed: " + ToUtf8(failure.reason);
        const auto error = ValidateDocument(tree, cache_);
        // The qualifier is needed because the member Write hides the function of the same name.
        return error ? ToUtf8(error->reason) : xml::Write(tree, tree.Document());
    }

private:
    std::filesystem::path folder_;
    _com_ptr_t<CComObject<SchemaCache>> cache_;
};

}  // namespace xml
