#include "platform/system/Module.h"

#include <gtest/gtest.h>

#include "platform/system/File.h"
#include "platform/system/Thread.h"
#include "platform/system/Wait.h"

namespace {

constexpr const wchar_t* testModule = L"SystemTestModule.dll";

TEST(Module, IsFoundByItsWindowsNameAndKnowsItsFile) {
    const HMODULE module = LoadLibraryW(L"SYSTEMTESTMODULE.DLL");
    ASSERT_TRUE(module);
    const auto answer = reinterpret_cast<int (*)()>(GetProcAddress(module, "Answer"));
    ASSERT_TRUE(answer);
    EXPECT_EQ(42, answer());
    EXPECT_FALSE(GetProcAddress(module, "SetEvent")) << "what other libraries offer is not the module's";
    EXPECT_FALSE(GetProcAddress(module, "Nothing"));
    EXPECT_EQ(ERROR_PROC_NOT_FOUND, GetLastError());

    EXPECT_EQ(module, ModuleOfAddress(reinterpret_cast<const void*>(answer)));
    const std::wstring file = GetModuleFileNameW(module);
    const std::wstring program = GetModuleFileNameW(nullptr);
    const std::wstring folder = program.substr(0, program.rfind(L'\\') + 1);
    EXPECT_EQ(folder + L"SystemTestModule.so", file);
    EXPECT_EQ(program, GetModuleFileNameW(ModuleOfAddress(testModule)));

    EXPECT_EQ(module, LoadLibraryW(file.c_str()));
    EXPECT_TRUE(FreeLibrary(module));
    EXPECT_EQ(file, GetModuleFileNameW(module)) << "loaded twice, freed once";
    EXPECT_TRUE(FreeLibrary(module));
    EXPECT_EQ(L"", GetModuleFileNameW(module));
    EXPECT_FALSE(GetProcAddress(module, "Answer"));
    EXPECT_FALSE(FreeLibrary(module));
}

TEST(Module, IsLookedForInTheSystemDirectoryWhenItHasABareName) {
    EXPECT_FALSE(LoadLibraryW(L"NoSuchModule.dll"));
    EXPECT_EQ(ERROR_MOD_NOT_FOUND, GetLastError());

    const std::wstring before = GetSystemDirectoryW();
    const std::wstring program = GetModuleFileNameW(nullptr);
    const std::string folder = testing::TempDir() + "SystemDirectory";
    SHCreateDirectoryExW(nullptr, FromNativePath(folder).c_str(), nullptr);
    const std::string link = folder + "/Elsewhere.so";
    std::remove(link.c_str());
    const std::string file =
        ToNativePath(program.substr(0, program.rfind(L'\\') + 1) + L"SystemTestModule.so");
    ASSERT_EQ(0, symlink(file.c_str(), link.c_str()));

    SetSystemDirectory(FromNativePath(folder));
    const HMODULE module = LoadLibraryW(L"elsewhere.dll");
    EXPECT_TRUE(module);
    EXPECT_TRUE(FreeLibrary(module));
    SetSystemDirectory(before);
    std::remove(link.c_str());
}

TEST(Module, StaysLoadedWhileAThreadOfItsRuns) {
    const HMODULE module = LoadLibraryW(testModule);
    ASSERT_TRUE(module);
    HANDLE events[] = {CreateEventW(nullptr, TRUE, FALSE, nullptr),
                       CreateEventW(nullptr, TRUE, FALSE, nullptr)};
    const auto start = reinterpret_cast<ThreadStart>(GetProcAddress(module, "RunThread"));
    const auto thread = reinterpret_cast<HANDLE>(_beginthreadex(nullptr, 0, start, events, 0, nullptr));
    WaitForSingleObject(events[0], INFINITE);
    EXPECT_TRUE(FreeLibrary(module));
    EXPECT_NE(L"", GetModuleFileNameW(module));

    SetEvent(events[1]);
    WaitForSingleObject(thread, INFINITE);
    DWORD code = 0;
    GetExitCodeThread(thread, &code);
    EXPECT_EQ(43U, code);
    EXPECT_EQ(L"", GetModuleFileNameW(module)) << "the thread has unloaded it";
    for (const HANDLE handle : {events[0], events[1], thread}) CloseHandle(handle);
}

}  // namespace
