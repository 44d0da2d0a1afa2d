#include "ui/framework/SharedIcons.h"

#include <gtest/gtest.h>

namespace {

TEST(SharedIcons, AreThereWhileSomebodyUsesThem) {
    EXPECT_EQ(CSharedIcons::GetIcon(SharedIcon::Normal), nullptr);
    CSharedIcons::AddRef();
    CSharedIcons::AddRef();
    const HICON icon = CSharedIcons::GetIcon(SharedIcon::Invalid);
    ASSERT_NE(icon, nullptr);
    CSharedIcons::Release();
    EXPECT_EQ(CSharedIcons::GetIcon(SharedIcon::Invalid), icon);

    const auto own = static_cast<HICON>(CopyImage(icon, IMAGE_ICON, 0, 0, LR_DEFAULTCOLOR));
    EXPECT_EQ(CSharedIcons::AddIcon(own, SharedIcon::Connected), 0);
    EXPECT_EQ(CSharedIcons::AddIcon(own, 0), 38);
    EXPECT_EQ(CSharedIcons::AddIconFromFile(L"C:\\missing.ico", 0), -1);

    CSharedIcons::Release();
    EXPECT_EQ(CSharedIcons::GetIcon(SharedIcon::Invalid), nullptr);
    EXPECT_FALSE(DestroyIcon(own)) << "it went with the others";
    CSharedIcons::Release();  // one too many
    CSharedIcons::AddRef();
    EXPECT_NE(CSharedIcons::GetIcon(SharedIcon::Invalid), nullptr);
    CSharedIcons::Release();
}

}  // namespace
