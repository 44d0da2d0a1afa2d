#include "platform/window/FileDialog.h"

#include <filesystem>
#include <fstream>
#include <gmock/gmock.h>
#include <unistd.h>

#include "platform/system/Path.h"
#include "platform/window/DialogKeys.h"
#include "platform/window/MessageBox.h"
#include "platform/window/WindowTest.h"

namespace {

// A folder with "Logs/old.csv", "Logs/readme.txt" and "Logs/deep".
class FileDialogTest : public WindowTest {
protected:
    FileDialogTest() {
        std::filesystem::create_directories(root / "Logs/deep");
        std::ofstream(root / "Logs/old.csv") << "x";
        std::ofstream(root / "Logs/readme.txt") << "x";
        // The dialogs are shown in memory; questions are noted and answered with Yes.
        SetFileDialogProvider([](const FileDialogQuestion&) { return std::nullopt; });
        SetMessageBoxProvider([this](const MessageBoxQuestion& question) {
            questions.push_back(question.text);
            return answer;
        });
    }
    ~FileDialogTest() override {
        SetFileDialogProvider(nullptr);
        SetMessageBoxProvider(nullptr);
        std::filesystem::remove_all(root);
    }

    static void Keys(const std::wstring& text) {
        for (const wchar_t character : text) {
            const UINT key =
                character == L'\r' || character == L'\t' || character == L'\x1B' ? character : VK_PACKET;
            KeyDown(key, character);
            KeyUp(key);
        }
    }
    // The path below the folder of the test; "-" after cancelling.
    std::string Ask(BOOL (*ask)(OPENFILENAMEW*), DWORD flags = 0, LPCWSTR extension = L"") {
        std::wstring buffer(260, 0);
        start.copy(buffer.data(), start.size());
        OPENFILENAMEW dialog{.hwndOwner = owner,
                             .lpstrFilter = L"Comma Separated Values (*.csv)\0*.csv\0All Files (*.*)\0*.*\0",
                             .lpstrFile = buffer.data(),
                             .nMaxFile = size,
                             .lpstrInitialDir = logs.c_str(),
                             .Flags = flags,
                             .lpstrDefExt = extension};
        if (!ask(&dialog)) return "-";
        const std::string path = ToNativePath(buffer.c_str());
        return path.starts_with(root.string()) ? path.substr(root.string().size() + 1) : path;
    }

    const std::filesystem::path root =
        std::filesystem::path(testing::TempDir()) / ("filedialog" + std::to_string(getpid()));
    std::wstring logs = FromNativePath((root / "Logs").string());
    std::wstring start;
    DWORD size = 260;
    std::optional<int> answer = IDYES;
    std::vector<std::wstring> questions;
    TestWindow owner{{.rect = {0, 0, 600, 400}}};
};

TEST_F(FileDialogTest, TypedNamesBecomeWholePaths) {
    const struct {
        const char* what;
        BOOL (*ask)(OPENFILENAMEW*);
        std::wstring keys;
        LPCWSTR extension;
        std::string path;
    } cases[] = {
        {"extension of the filter", &GetSaveFileNameW, L"new\r", L"", "Logs/new.csv"},
        {"a given extension", &GetSaveFileNameW, L"new\r", L"ucf", "Logs/new.ucf"},
        {"no extension", &GetSaveFileNameW, L"new\r", nullptr, "Logs/new"},
        {"its own extension", &GetSaveFileNameW, L"new.UCF\r", L"ucf", "Logs/new.UCF"},
        {"that of a filter", &GetSaveFileNameW, L"new.csv\r", L"ucf", "Logs/new.csv"},
        {"dots in the name", &GetSaveFileNameW, L"FV-10.17 Tue 17 Mar 2009\r", L"ucf",
         "Logs/FV-10.17 Tue 17 Mar 2009.ucf"},
        {"another folder", &GetSaveFileNameW, L"..\\new\r", L"", "new.csv"},
        {"a folder, then a name", &GetSaveFileNameW, L"deep\rnew\r", L"", "Logs/deep/new.csv"},
        {"a folder that is not there", &GetSaveFileNameW, L"none\\new\r\x1B", L"", "-"},
        {"no name for a file", &GetSaveFileNameW, L"a*b\r\x1B", L"", "-"},
        {"cancelled", &GetOpenFileNameW, L"old.csv\x1B", L"", "-"},
        {"opened", &GetOpenFileNameW, L"old\r", L"", "Logs/old.csv"},
    };
    for (const auto& item : cases) {
        Keys(item.keys);
        EXPECT_EQ(Ask(item.ask, 0, item.extension), item.path) << item.what;
        EXPECT_EQ(CommDlgExtendedError(), 0U) << item.what;
    }
}

TEST_F(FileDialogTest, TheListLeadsThroughFolders) {
    const auto takeLine = [](int number) {
        for (int i = 0; i < number; ++i) KeyDown(VK_DOWN);
        KeyDown(VK_RETURN);
    };
    Keys(L"\t\t\t\t\t");  // to the list: "deep\", "old.csv"
    takeLine(2);
    EXPECT_EQ(Ask(&GetOpenFileNameW), "Logs/old.csv");

    Keys(L"\t");  // the kinds of file, of which the second is all
    KeyDown(VK_DOWN);
    Keys(L"\t\t\t\t");
    takeLine(3);
    EXPECT_EQ(Ask(&GetOpenFileNameW), "Logs/readme.txt");

    Keys(L"\t\t\t\t\r\t");  // up, and down again
    takeLine(1);
    takeLine(2);
    EXPECT_EQ(Ask(&GetOpenFileNameW), "Logs/old.csv");
}

TEST_F(FileDialogTest, AsksBeforeItReplacesOrCreates) {
    constexpr DWORD both = OFN_OVERWRITEPROMPT | OFN_CREATEPROMPT;
    Keys(L"old\r");
    EXPECT_EQ(Ask(&GetSaveFileNameW, both), "Logs/old.csv");
    Keys(L"new\r");
    EXPECT_EQ(Ask(&GetSaveFileNameW, both), "Logs/new.csv");
    EXPECT_THAT(questions,
                testing::ElementsAre(testing::HasSubstr(L"replace"), testing::HasSubstr(L"create")));

    answer = IDNO;
    Keys(L"old\r\x1B");
    EXPECT_EQ(Ask(&GetSaveFileNameW, both), "-");
    EXPECT_EQ(questions.size(), 3U);
}

TEST_F(FileDialogTest, BeginsWhereItIsToldOrAsNearAsItCan) {
    std::wstring folder;
    std::wstring name;
    SetFileDialogProvider([&](const FileDialogQuestion& question) {
        folder = question.folder;
        name = question.name;
        return std::optional<std::wstring>(L"export");
    });
    const std::wstring below = logs + L"\\";
    start = below + L"none\\deeper\\Torque 12-30 PM";
    EXPECT_EQ(Ask(&GetSaveFileNameW), "Logs/export.csv");
    EXPECT_EQ(folder, below);
    EXPECT_EQ(name, L"Torque 12-30 PM");

    start = L"Torque";
    logs = below + L"deep";
    EXPECT_EQ(Ask(&GetSaveFileNameW), "Logs/deep/export.csv");

    start = L"12:30";
    EXPECT_EQ(Ask(&GetSaveFileNameW), "-");
    EXPECT_EQ(CommDlgExtendedError(), FNERR_INVALIDFILENAME);

    start = L"";
    size = 20;
    EXPECT_EQ(Ask(&GetSaveFileNameW), "-");
    EXPECT_EQ(CommDlgExtendedError(), FNERR_BUFFERTOOSMALL);
}

TEST_F(FileDialogTest, WithoutUsersItIsCancelled) {
    SetFileDialogProvider(nullptr);
    EXPECT_EQ(Ask(&GetSaveFileNameW), "-");
    EXPECT_EQ(CommDlgExtendedError(), 0U);
}

}  // namespace
