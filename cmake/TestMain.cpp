// The main function of every test program. Each run has a folder of its own for its files, since others may
// run at the same time.

#include <cstdlib>
#include <filesystem>
#include <gmock/gmock.h>

int main(int count, char** arguments) {
    testing::InitGoogleMock(&count, arguments);
    std::string folder = testing::TempDir() + "testsXXXXXX";
    if (!mkdtemp(folder.data())) return EXIT_FAILURE;
    setenv("TEST_TMPDIR", (folder + "/").c_str(), 1);
    const int result = RUN_ALL_TESTS();
    std::filesystem::remove_all(folder);
    return result;
}
