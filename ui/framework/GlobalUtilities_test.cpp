#include "ui/framework/GlobalUtilities.h"

#include <gtest/gtest.h>

#include "dtm/runtime/ComApartment.h"
#include "platform/com/RegistryTree.h"
#include "ui/framework/FailureText.h"
#include "ui/framework/IconMapping.h"

namespace {

class GlobalUtilities : public testing::Test {
    ComApartment apartment_;
};

TEST_F(GlobalUtilities, ReadsTheNumberThatATextBeginsWith) {
    EXPECT_EQ(CGlobalUtilities::ToULong(L"12abc"), 12u);
    EXPECT_EQ(CGlobalUtilities::ToULong(L"abc"), 0u);
    EXPECT_EQ(CGlobalUtilities::ToULong(L""), 0u);
    EXPECT_EQ(static_cast<LONG>(CGlobalUtilities::ToULong(L"-1")), -1);
}

TEST_F(GlobalUtilities, RoundsHalvesAwayFromZero) {
    EXPECT_DOUBLE_EQ(CGlobalUtilities::RoundToDecimals(2.345, 2), 2.35);
    EXPECT_DOUBLE_EQ(CGlobalUtilities::RoundToDecimals(-2.345, 2), -2.35);
    EXPECT_DOUBLE_EQ(CGlobalUtilities::RoundToDecimals(-0.5, 0), -1);
    EXPECT_DOUBLE_EQ(CGlobalUtilities::RoundToDecimals(0.4, 0), 0);
}

TEST_F(GlobalUtilities, ReadsAndWritesNodesThatMayBeMissing) {
    EXPECT_EQ(CGlobalUtilities::LoadXml(L"<a"), nullptr);
    const auto document = CGlobalUtilities::LoadXml(L"<a name='x'><b/></a>");
    EXPECT_EQ(CGlobalUtilities::GetNodeValue(document, L"//@name"), L"x");
    EXPECT_EQ(CGlobalUtilities::GetNodeValue(document, L"//@id", L"0"), L"0");
    EXPECT_EQ(CGlobalUtilities::GetNodeValue(nullptr, L"//@id", L"0"), L"0");

    EXPECT_TRUE(CGlobalUtilities::SetNodeValue(document, L"//@name", L"y"));
    EXPECT_FALSE(CGlobalUtilities::SetNodeValue(document, L"//@id", L"1"));
    EXPECT_TRUE(CGlobalUtilities::SetNodeAttribute(document, L"/a", L"id", L"1"));
    EXPECT_TRUE(CGlobalUtilities::SetNodeAttribute(document->GetdocumentElement(), L"", L"id", L"2"));
    EXPECT_FALSE(CGlobalUtilities::SetNodeAttribute(document, L"/c", L"id", L"1"));
    EXPECT_FALSE(CGlobalUtilities::SetNodeAttribute(nullptr, L"", L"id", L"1"));

    const auto source = CGlobalUtilities::LoadXml(L"<s><c/>text<d/></s>");
    CGlobalUtilities::ReplaceChildren(document->GetdocumentElement(), source->GetdocumentElement());
    EXPECT_EQ(document->GetdocumentElement()->Getxml(), L"<a name=\"y\" id=\"2\"><c/>text<d/></a>");
    EXPECT_EQ(source->GetdocumentElement()->GetchildNodes()->Getlength(), 3);
}

TEST_F(GlobalUtilities, ReadsTextsOfTheRegistry) {
    const std::wstring key = L"HKEY_LOCAL_MACHINE\\SOFTWARE\\Thing";
    com::RegistryTree::Shared().SetValue(key, L"Version", L"8.0");
    com::RegistryTree::Shared().SetValue(key, L"Longest", std::wstring(254, L'x'));
    com::RegistryTree::Shared().SetValue(key, L"Too long", std::wstring(255, L'x'));
    const auto read = [](const wchar_t* name) {
        return CGlobalUtilities::ReadRegistryString(HKEY_LOCAL_MACHINE, L"SOFTWARE\\Thing", name);
    };
    EXPECT_EQ(read(L"Version"), L"8.0");
    EXPECT_EQ(read(L"Longest").size(), 254u);
    EXPECT_EQ(read(L"Too long"), L"");
    EXPECT_EQ(read(L"Missing"), L"");
    EXPECT_EQ(CGlobalUtilities::ReadRegistryString(HKEY_LOCAL_MACHINE, L"Missing", L"Version"), L"");
    com::RegistryTree::Shared().RemoveKey(key);
}

TEST(IconMapping, FindsIndexesAndStates) {
    CIconMapping mapping;
    mapping.SetMapping(4, 2);
    EXPECT_EQ(mapping.GetIndex(4), 2);
    EXPECT_EQ(mapping.GetKey(2), 4);
    EXPECT_EQ(mapping.GetIndex(3), 0);
    mapping.Clear();
    EXPECT_EQ(mapping.GetIndex(4), 0);
}

template <class Failure>
std::wstring TextOf(const Failure& failure) {
    try {
        throw failure;
    } catch (...) {
        return GetFailureText();
    }
}

TEST(FailureText, SaysWhatTheFailureIsAbout) {
    EXPECT_EQ(TextOf(std::invalid_argument("Input is empty")), L"Input is empty");
    EXPECT_EQ(TextOf(_com_error(E_POINTER)), _com_error(E_POINTER).ErrorMessage().str());
    EXPECT_NE(TextOf(_com_error(E_POINTER)), L"");
    ICreateErrorInfoPtr info;
    ASSERT_EQ(CreateErrorInfo(&info), S_OK);
    info->SetDescription(_bstr_t(L"The device is gone").GetBSTR());
    EXPECT_EQ(TextOf(_com_error(E_FAIL, IErrorInfoPtr(info))), L"The device is gone");
    EXPECT_NE(TextOf(1), L"");
}

}  // namespace
