/*
 * Checks how exceptions name their place, find their text, collect locations and appear as COM
 * error information. The tests that fill the shared language table or registry tree clear it
 * again, so that the others find it empty.
 */
#include "dtm/runtime/BaseException.h"

#include <gtest/gtest.h>

#include "dtm/runtime/LanguageSupport.h"
#include "platform/com/RegistryTree.h"

namespace {

struct Place {
    // A template, so that the signature ends in a list of template arguments, which must not get
    // into the name.
    template <class T>
    static std::wstring Find(T) {
        return FormatSourceLocation();
    }
};

TEST(BaseException, NamesThePlaceOfTheCall) {
    // The expected text contains the position of the call inside Place::Find, so code added or
    // removed above that call changes it.
    EXPECT_EQ(Place::Find(std::pair<int, int>()), L"{anonymous}::Place::Find (BaseException_test.cpp:13)");
    EXPECT_TRUE(FormatSourceLocation(L"", std::source_location::current()).starts_with(L" (BaseException"));
}

TEST(BaseException, HasTheTextOfItsCode) {
    EXPECT_EQ(CBaseException().GetErrorText(), L"");
    EXPECT_FALSE(CBaseException().IsSet());
    // The description is given but the text stays empty: the one does not stand in for the other.
    EXPECT_EQ(CBaseException(L"", ErrorCode::NotSpecified, L"details").GetErrorText(), L"");
    EXPECT_EQ(CBaseException(L"", L"own text", L"details").GetErrorText(), L"own text");
    EXPECT_EQ(CBaseException(L"", ErrorCode::DtmBusy).GetErrorText(), L"DTM is busy");
    // A number without a text of its own gets this placeholder.
    EXPECT_EQ(CBaseException(L"", ErrorCode{600}).GetErrorText(), L"_not_found_");

    // The key ends in the number of DtmBusy, 538, and its entry now hides the default text checked
    // above.
    GetLanguageSupport().SetText(L"ERROR_TEXT_538", L"Nicht bereit");
    EXPECT_EQ(CBaseException(L"", ErrorCode::DtmBusy).GetErrorText(), L"Nicht bereit");
    GetLanguageSupport().Clear();
}

TEST(BaseException, PutsNewerLocationsFirst) {
    try {
        CBaseException(L"inner", ErrorCode::Timeout, L"details").Rethrow(L"outer");
    } catch (const CBaseException& error) {
        EXPECT_EQ(error.GetLocation(), L"outer\ninner");
        EXPECT_EQ(error.GetErrorCode(), ErrorCode::Timeout);
        // Only the first "%m" is replaced; the second stays in the result.
        EXPECT_EQ(error.FormatMessage(L"%s %m %d %m"), L"outer\ninner Timeout details %m");
    }
}

TEST(BaseException, IsPublishedAsComError) {
    const CBaseException error(L"", ErrorCode::DataSetLocked);
    // PublishErrorInfo finds the source name through this entry, with GUID_NULL as the class.
    com::RegistryTree::Shared().SetValue(L"HKEY_CLASSES_ROOT\\CLSID\\" + GuidToText(GUID_NULL) + L"\\ProgID",
                                         L"", L"Test.Valve");
    EXPECT_EQ(static_cast<DWORD>(error.PublishErrorInfo(GUID_NULL, IUnknown::iid)), 0x80040211);
    com::RegistryTree::Shared().Clear();

    IErrorInfoPtr info;
    // An assertion that ends the test, because the calls below need the object.
    ASSERT_EQ(GetErrorInfo(0, &info), S_OK);
    GUID interfaceId;
    info->GetGUID(&interfaceId);
    EXPECT_EQ(interfaceId, IUnknown::iid);
    _bstr_t description;
    info->GetDescription(description.GetAddress());
    EXPECT_EQ(description, L"DataSet is locked");
    _bstr_t source;
    info->GetSource(source.GetAddress());
    EXPECT_EQ(source, L"Test.Valve");
}

}  // namespace
