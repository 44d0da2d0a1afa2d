#include "platform/atl/FileDialog.h"

#include "platform/window/WindowTest.h"

namespace {

class CFileDialogTest : public WindowTest {
protected:
    ~CFileDialogTest() override { SetFileDialogProvider(nullptr); }
};

TEST_F(CFileDialogTest, AsksForANameAndCompletesIt) {
    std::wstring typed = L"C:\\tmp\\torque";
    SetFileDialogProvider([&](const FileDialogQuestion& question) {
        EXPECT_TRUE(question.save);
        EXPECT_EQ(question.name, L"record.csv");
        return typed;
    });
    CFileDialog dialog(FALSE, L"", L"record.csv", OFN_HIDEREADONLY,
                       L"Comma Separated Values (*.csv)\0*.csv\0");
    dialog.m_ofn.lpstrInitialDir = L"C:\\tmp";
    EXPECT_EQ(dialog.DoModal(nullptr), IDOK);
    EXPECT_EQ(dialog.GetPath(), L"C:\\tmp\\torque.csv");

    typed.clear();
    CFileDialog cancelled(FALSE, L"", L"record.csv");
    EXPECT_EQ(cancelled.DoModal(nullptr), IDCANCEL);
    EXPECT_EQ(CommDlgExtendedError(), 0u);
}

}  // namespace
