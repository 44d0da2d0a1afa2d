/*
 * Checks that resources are found by module, number and type, both in tables registered by this
 * test's module and in icon libraries written to temporary files. Draw loads an image, paints it
 * on a canvas and returns the canvas as text, one letter for each pixel and a slash after each
 * row, or "none" when loading fails. The tests compare these texts, so one comparison covers
 * lookup, parsing and scaling.
 */
#include "platform/window/Resource.h"

#include <cstdio>
#include <fstream>

#include "platform/system/Module.h"
#include "platform/system/Path.h"
#include "platform/window/DrawingTest.h"

namespace {

constexpr TextResource texts[] = {{.id = 100, .text = L"Actuators"}};
// Both have the number 102, so a lookup that ignored the type would return the wrong one.
constexpr PictureResource pictures[] = {
    {.id = 102, .type = IMAGE_BITMAP, .lines = "grid 4 2\nbox #FF0000 0 0 4 1\nbox #0000FF 0 1 2 2"},
    {.id = 102, .type = IMAGE_ICON, .lines = "grid 2 2\nbox #00FF00 0 0 1 2"},
};
const ModuleResources resources({.texts = texts, .pictures = pictures});

std::string Draw(HMODULE module, int id, UINT type, int width, int height) {
    const HANDLE image = LoadImageW(module, MAKEINTRESOURCEW(id), type, width, height, LR_DEFAULTCOLOR);
    if (!image) return "none";
    Canvas canvas(width, height);
    if (type == IMAGE_ICON) {
        DrawIconEx(canvas, 0, 0, static_cast<HICON>(image), 0, 0, 0, nullptr, DI_NORMAL);
        DestroyIcon(static_cast<HICON>(image));
    } else {
        const HDC source = CreateCompatibleDC(canvas);
        SelectObject(source, static_cast<HBITMAP>(image));
        BitBlt(canvas, 0, 0, width, height, source, 0, 0, SRCCOPY);
        // The context goes first, because a bitmap should not be deleted while it is selected into
        // one.
        DeleteDC(source);
        DeleteObject(static_cast<HBITMAP>(image));
    }
    return canvas.Text();
}

class ResourceTest : public DrawingTest {
protected:
    // The same question the constructor of ModuleResources asks, so both arrive at the same
    // module.
    const HMODULE own = ModuleOfAddress(&resources);
};

TEST_F(ResourceTest, BelongToTheModuleThatBringsThem) {
    EXPECT_EQ(LoadStringW(own, 100), L"Actuators");
    EXPECT_EQ(LoadStringW(own, 101), L"");
    // The red box fills the first row, the blue one two pixels of the second; the dots are pixels
    // no box covers.
    EXPECT_EQ(Draw(own, 102, IMAGE_BITMAP, 4, 2), "rrrr/bb../");
    // The grid of 2 by 2 is stretched to 4 by 4, so a box one unit wide covers two pixels in each
    // of the four rows.
    EXPECT_EQ(Draw(own, 102, IMAGE_ICON, 4, 4), "gg../gg../gg../gg../");
    EXPECT_EQ(Draw(own, 103, IMAGE_BITMAP, 4, 2), "none");

    const HMODULE other = ModuleOfAddress(reinterpret_cast<const void*>(&LoadStringW));
    // Were both the same module, the checks below would say nothing about keeping modules apart.
    ASSERT_NE(other, own);
    EXPECT_EQ(LoadStringW(other, 100), L"");
    EXPECT_EQ(Draw(other, 102, IMAGE_BITMAP, 4, 2), "none");
}

// A library that is opened as data for as long as this lives.
class IconLibrary {
public:
    explicit IconLibrary(const std::string& content) {
        // The stream is a temporary and closes at the end of this statement, so the content is in
        // the file before it is loaded.
        std::ofstream(file_, std::ios::binary) << content;
        module = LoadLibraryExW(FromNativePath(file_).c_str(), nullptr, LOAD_LIBRARY_AS_DATAFILE);
    }
    ~IconLibrary() {
        FreeLibrary(module);
        std::remove(file_.c_str());
    }

    HMODULE module = nullptr;

private:
    // The process number keeps test programs that run at the same time from sharing a file.
    const std::string file_ = testing::TempDir() + "icons" + std::to_string(getpid()) + ".dll";
};

TEST_F(ResourceTest, ADamagedIconLeavesTheOthersWhole) {
    // The two good icons differ in form on purpose of coverage: this one has CRLF line ends and a
    // comment, the other plain line ends and no line end after its last box.
    const std::string good = "icon 1 first\r\ngrid 1 1\r\n// red\r\nbox #FF0000 0 0 1 1\r\n";
    const std::string alsoGood = "icon 37 last\ngrid 1 1\nbox #0000FF 0 0 1 1";
    // Whatever is not empty ends with a line end, so the header of the icon after it begins a line
    // of its own.
    const char* damaged[] = {
        "",                          // nothing in it
        "box #FF0000 0 0 1\n",       // a number too few
        "box #FF0000 0 0 1 1 1\n",   // one too many
        "area #FF0000 0 0 1 1 2\n",  // half a point
        "box #FF00 0 0 1 1\n",       // no colour
        "box 0 0 1 1\n",
        "box #FF0000 0 0 nan inf\n",
        "box #FF0000 0 0 1e300 1\n",
        "star #FF0000 0 0 1 1\n",
        "grid 0 0\nbox #FF0000 0 0 1 1\n",
        "grid -3 nan\nbox #FF0000 0 0 1 1\n",
        "\x7F"
        "ELF\x02\x01\x01\n",
    };
    for (const char* const lines : damaged) {
        // The damaged icon stands between the good ones, so an error that spreads in either
        // direction shows.
        const IconLibrary library(good + "icon 2 damaged\n" + lines + alsoGood);
        EXPECT_EQ(Draw(library.module, 1, IMAGE_ICON, 2, 1), "rr/") << lines;
        EXPECT_EQ(Draw(library.module, 2, IMAGE_ICON, 2, 1), "none") << lines;
        EXPECT_EQ(Draw(library.module, 37, IMAGE_ICON, 2, 1), "bb/") << lines;
    }
    // The temporary library lives until the whole expression is done, so it is still open while
    // Draw runs.
    EXPECT_EQ(Draw(IconLibrary("").module, 1, IMAGE_ICON, 1, 1), "none");
    EXPECT_EQ(Draw(IconLibrary("icon").module, 1, IMAGE_ICON, 1, 1), "none");
}

TEST_F(ResourceTest, AFreedLibraryHasNoIcons) {
    HMODULE freed = nullptr;
    {
        const IconLibrary library("icon 1\nbox #FF0000 0 0 16 16");
        // Only the handle leaves the block; the destructor has freed the library before it is used
        // again.
        freed = library.module;
    }
    EXPECT_EQ(Draw(freed, 1, IMAGE_ICON, 1, 1), "none");
    EXPECT_FALSE(FreeLibrary(freed));
    EXPECT_FALSE(LoadLibraryExW(L"C:\\nowhere\\icons.dll", nullptr, LOAD_LIBRARY_AS_DATAFILE));
}

TEST_F(ResourceTest, TheIconsOfTheUserInterfacesCanAllBeDrawn) {
    const HMODULE library =
        LoadLibraryExW(L"C:" SOURCE_FOLDER "/data/Veltrane.dll", nullptr, LOAD_LIBRARY_AS_DATAFILE);
    // EXPECT_NE goes on after a failure, so one run names each listed icon that cannot be drawn.
    for (const int id : {1, 2, 3, 4, 5, 6, 7, 8, 9, 11, 12, 13, 15, 16, 20, 29, 30, 31, 34, 35, 36, 37})
        EXPECT_NE(Draw(library, id, IMAGE_ICON, 16, 16), "none") << id;
    FreeLibrary(library);
}

}  // namespace
