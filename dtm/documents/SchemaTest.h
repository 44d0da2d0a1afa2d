#pragma once

#include <gmock/gmock.h>
#include <string>

#include "dtm/object/TestStatus.h"
#include "dtm/runtime/ComApartment.h"
#include "dtm/runtime/XMLLoader.h"

// A test with the schemas of a frame.
class SchemaTest : public testing::Test {
    ComApartment apartment_;

protected:
    SchemaTest() { Use(L"fdt1.2.1"); }
    ~SchemaTest() override { GetXMLLoader().Reset(); }

    void Use(const std::wstring& version) {
        GetXMLLoader().Reset();
        const std::string folder = SOURCE_FOLDER;
        ASSERT_TRUE(GetXMLLoader().AddSchemasFromDirectory(
            L"C:" + std::wstring(folder.begin(), folder.end()) + L"/frame/schemas/" + version, false));
    }
    // The reason why the text is not valid; empty when it is.
    std::wstring GetFault(const std::wstring& text) {
        return GetXMLLoader().IsValid({}, text, true) ? L"" : GetXMLLoader().GetLastErrorText();
    }

    TestStatus status;
};

// Runs with the schemas of each FDT version:
//     INSTANTIATE_TEST_SUITE_P(Schemas, UserInfoTest, fdtVersions);
class EachSchemaTest : public SchemaTest, public testing::WithParamInterface<const wchar_t*> {
protected:
    EachSchemaTest() { Use(GetParam()); }
};
inline const auto fdtVersions = testing::Values(L"fdt1.2", L"fdt1.2.1");
