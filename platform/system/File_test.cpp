#include "platform/system/File.h"

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <unistd.h>
#include <vector>

#include "platform/system/Text.h"

namespace {

using testing::ElementsAre;

// A folder of its own for each test, with `Plant\Xml\Info.xml` in it.
class FileTest : public testing::Test {
protected:
    void SetUp() override {
        std::string name = testing::TempDir() + "file_test_XXXXXX";
        ASSERT_TRUE(mkdtemp(name.data()));
        native = name;
        folder = FromNativePath(name);
        std::filesystem::create_directories(native / "Plant" / "Xml");
        Write("Plant/Xml/Info.xml", "0123456789");
    }
    void TearDown() override { std::filesystem::remove_all(native); }

    void Write(const std::string& name, const std::string& bytes) { std::ofstream(native / name) << bytes; }

    std::vector<std::wstring> Find(const std::wstring& pattern) {
        std::vector<std::wstring> names;
        WIN32_FIND_DATAW data;
        const HANDLE find = FindFirstFileW((folder + pattern).c_str(), &data);
        if (find == INVALID_HANDLE_VALUE) return names;
        do {
            const bool isFolder = data.dwFileAttributes & FILE_ATTRIBUTE_DIRECTORY;
            names.push_back(data.cFileName + (isFolder ? L"\\" : L""));
        } while (FindNextFileW(find, &data));
        EXPECT_EQ(ERROR_NO_MORE_FILES, GetLastError());
        EXPECT_TRUE(FindClose(find));
        return names;
    }

    std::filesystem::path native;
    std::wstring folder;
};

TEST(Path, FullPathIsAbsoluteAndPlain) {
    const std::wstring here = FromNativePath(std::filesystem::current_path().native());
    const struct {
        std::wstring path, full;
    } cases[] = {
        {L"C:\\plant\\XML", L"C:\\plant\\XML"},
        {L"c:/plant//.\\XML\\..\\a.xml", L"C:\\plant\\a.xml"},
        {L"C:\\..\\..\\a", L"C:\\a"},
        {L"\\plant\\", L"C:\\plant\\"},
        {L"/", L"C:\\"},
        {L"XML\\a.xml", here + L"\\XML\\a.xml"},
        {L".", here},
        {L"D:\\data", L"D:\\data"},
        {L"", L""},
    };
    for (const auto& [path, full] : cases) EXPECT_EQ(full, GetFullPathNameW(path));
    EXPECT_EQ("/", ToNativePath(L"C:\\"));
    EXPECT_EQ(L"C:\\", FromNativePath("/"));
}

TEST_F(FileTest, NamesAreFoundInAnyCaseAndAsWrittenFirst) {
    EXPECT_EQ(native / "Plant/Xml/Info.xml", ToNativePath(folder + L"\\PLANT/xml\\info.XML"));
    EXPECT_EQ(native / "Plant/new/Info.xml", ToNativePath(folder + L"\\plant\\new\\Info.xml"));

    Write("Plant/Xml/INFO.xml", "");
    Write("Plant/Xml/info.xml", "");
    EXPECT_EQ(native / "Plant/Xml/info.xml", ToNativePath(folder + L"\\plant\\Xml\\info.xml"));
    EXPECT_EQ(native / "Plant/Xml/INFO.xml", ToNativePath(folder + L"\\plant\\Xml\\iNfO.xml"));

    Write("Übersicht.txt", "");
    EXPECT_EQ(native / "Übersicht.txt", ToNativePath(folder + L"\\übersicht.TXT"));
    // A name that is no UTF-8 is found by what it is shown as.
    Write("caf\xE9", "");
    EXPECT_EQ(native / "caf\xE9", ToNativePath(folder + L"\\CAF\uFFFD"));
    EXPECT_EQ("", ToNativePath(folder + std::wstring(L"\\a\0b", 4)));
}

TEST_F(FileTest, ReadsAndWrites) {
    const std::wstring path = folder + L"\\plant\\xml\\info.xml";
    HANDLE file = CreateFileW(path.c_str(), GENERIC_READ | GENERIC_WRITE, FILE_SHARE_READ, nullptr,
                              OPEN_EXISTING, 0, nullptr);
    ASSERT_NE(INVALID_HANDLE_VALUE, file);
    DWORD high = 1;
    EXPECT_EQ(10U, GetFileSize(file, &high));
    EXPECT_EQ(0U, high);
    char bytes[16] = {};
    DWORD count = 0;
    EXPECT_TRUE(ReadFile(file, bytes, sizeof bytes, &count, nullptr));
    EXPECT_EQ("0123456789", std::string(bytes, count));
    EXPECT_TRUE(ReadFile(file, bytes, sizeof bytes, &count, nullptr));
    EXPECT_EQ(0U, count) << "the end is no failure";
    EXPECT_TRUE(WriteFile(file, "AB", 2, &count, nullptr));
    EXPECT_EQ(12U, GetFileSize(file, nullptr));
    EXPECT_TRUE(CloseHandle(file));
    EXPECT_FALSE(WriteFile(file, "AB", 2, &count, nullptr));

    file = CreateFileW(path.c_str(), GENERIC_WRITE, 0, nullptr, CREATE_ALWAYS, 0, nullptr);
    EXPECT_EQ(0U, GetFileSize(file, nullptr));
    EXPECT_FALSE(ReadFile(file, bytes, 1, &count, nullptr));
    CloseHandle(file);

    std::string content;
    EXPECT_EQ(0U, WriteWholeFile(path, "longer"));
    EXPECT_EQ(0U, WriteWholeFile(path, "new"));
    EXPECT_EQ(0U, ReadWholeFile(path, content));
    EXPECT_EQ("new", content);
    const std::wstring other = folder + L"\\other.xml";
    EXPECT_EQ(0U, WriteWholeFile(other, "other"));
    EXPECT_FALSE(MoveFileExW(other.c_str(), path.c_str(), 0));
    EXPECT_EQ(ERROR_ALREADY_EXISTS, GetLastError());
    EXPECT_TRUE(MoveFileExW(other.c_str(), path.c_str(), MOVEFILE_REPLACE_EXISTING));
    EXPECT_EQ(0U, ReadWholeFile(path, content));
    EXPECT_EQ("other", content);
    EXPECT_FALSE(MoveFileExW(other.c_str(), path.c_str(), MOVEFILE_REPLACE_EXISTING));
    EXPECT_EQ(ERROR_FILE_NOT_FOUND, GetLastError());
    EXPECT_TRUE(DeleteFileW(path.c_str()));
    EXPECT_FALSE(DeleteFileW(path.c_str()));
    EXPECT_EQ(ERROR_FILE_NOT_FOUND, GetLastError());
    EXPECT_EQ(ERROR_ACCESS_DENIED, WriteWholeFile(folder, "x"));
    EXPECT_EQ(ERROR_WRITE_FAULT, WriteWholeFile(L"C:\\dev\\full", "x"));
}

TEST_F(FileTest, FailuresHaveThePlatformsNumbers) {
    const auto open = [this](const wchar_t* name, DWORD disposition) {
        SetLastError(0);
        const HANDLE file =
            CreateFileW((folder + name).c_str(), GENERIC_READ, 0, nullptr, disposition, 0, nullptr);
        if (file != INVALID_HANDLE_VALUE) CloseHandle(file);
        return GetLastError();
    };
    EXPECT_EQ(ERROR_FILE_NOT_FOUND, open(L"\\plant\\missing.xml", OPEN_EXISTING));
    EXPECT_EQ(ERROR_PATH_NOT_FOUND, open(L"\\missing\\a.xml", OPEN_EXISTING));
    EXPECT_EQ(ERROR_PATH_NOT_FOUND, open(L"\\plant\\xml\\info.xml\\a.xml", OPEN_EXISTING));
    EXPECT_EQ(ERROR_ACCESS_DENIED, open(L"\\plant", OPEN_EXISTING));
    EXPECT_EQ(ERROR_FILE_EXISTS, open(L"\\plant\\xml\\info.xml", CREATE_NEW));
    EXPECT_EQ(0U, open(L"\\plant\\xml\\info.xml", OPEN_ALWAYS));

    EXPECT_EQ(INVALID_FILE_ATTRIBUTES, GetFileAttributesW(L"D:\\x"));
    EXPECT_EQ(ERROR_PATH_NOT_FOUND, GetLastError());
    EXPECT_EQ(FILE_ATTRIBUTE_DIRECTORY, GetFileAttributesW(folder.c_str()));
    EXPECT_EQ(FILE_ATTRIBUTE_NORMAL, GetFileAttributesW((folder + L"\\plant\\xml\\info.xml").c_str()));

    const std::wstring running = FromNativePath(std::filesystem::canonical("/proc/self/exe"));
    EXPECT_EQ(INVALID_HANDLE_VALUE,
              CreateFileW(running.c_str(), GENERIC_WRITE, 0, nullptr, OPEN_EXISTING, 0, nullptr));
    EXPECT_EQ(ERROR_SHARING_VIOLATION, GetLastError());
}

TEST_F(FileTest, FindsEntriesInOrder) {
    for (const char* name : {"b.xml", "C.XML", "a.txt", "a.xml.bak", "A.xml"}) Write(name, "");
    std::filesystem::create_symlink("nowhere", native / "dead.xml");
    EXPECT_THAT(Find(L"\\*"), ElementsAre(L".\\", L"..\\", L"a.txt", L"A.xml", L"a.xml.bak", L"b.xml",
                                          L"C.XML", L"dead.xml", L"Plant\\"));
    EXPECT_EQ(Find(L"\\*"), Find(L"\\*.*"));
    EXPECT_THAT(Find(L"\\*.xml"), ElementsAre(L"A.xml", L"b.xml", L"C.XML", L"dead.xml"));
    EXPECT_THAT(Find(L"/?.*x*"), ElementsAre(L"a.txt", L"A.xml", L"a.xml.bak", L"b.xml", L"C.XML"));
    EXPECT_THAT(Find(L"\\PLANT"), ElementsAre(L"Plant\\"));
    EXPECT_THAT(Find(L"\\*.gsd"), ElementsAre());
    EXPECT_EQ(ERROR_FILE_NOT_FOUND, GetLastError());
    EXPECT_THAT(Find(L"\\missing\\*"), ElementsAre());
    EXPECT_EQ(ERROR_PATH_NOT_FOUND, GetLastError());
}

TEST_F(FileTest, CreatesAFolderWithItsParents) {
    EXPECT_EQ(0U, SHCreateDirectoryExW(nullptr, (folder + L"\\PLANT\\Log\\2024\\").c_str(), nullptr));
    EXPECT_TRUE(std::filesystem::is_directory(native / "Plant/Log/2024"));
    EXPECT_EQ(ERROR_ALREADY_EXISTS,
              SHCreateDirectoryExW(nullptr, (folder + L"\\plant\\log\\2024").c_str(), nullptr));
    EXPECT_EQ(ERROR_PATH_NOT_FOUND,
              SHCreateDirectoryExW(nullptr, (folder + L"\\plant\\xml\\info.xml\\a").c_str(), nullptr));
}

}  // namespace
