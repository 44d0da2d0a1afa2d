#include "dtm/runtime/Paths.h"

#include <gtest/gtest.h>

namespace {

TEST(Paths, JoinFolderAndName) {
    EXPECT_EQ(CombinePath(L"", L"a.xml"), L".\\a.xml");
    EXPECT_EQ(CombinePath(L"C:\\d\\", L"a"), L"C:\\d\\a");
    EXPECT_EQ(CombinePath(L"C:\\d", L"a"), L"C:\\d\\a");
    EXPECT_EQ(CombineWithSlash(L"a/", L"b"), L"a/b");
    EXPECT_EQ(CombineWithSlash(L"", L"b"), L"/b");
}

TEST(Paths, FindTheFilesBesideTheModule) {
    EXPECT_TRUE(GetDtmDirectory().ends_with(L'\\'));
    EXPECT_TRUE(FileExists(GetDtmDirectory() + L"runtime_test"));
    EXPECT_FALSE(FileExists(GetDtmDirectory() + L"nothing"));
}

}  // namespace
