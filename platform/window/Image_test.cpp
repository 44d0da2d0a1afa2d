#include "platform/window/Image.h"

#include <random>

#include "platform/window/DrawingTest.h"
#include "platform/window/ImageList.h"

namespace {

using ImageTest = DrawingTest;

std::string Number(std::uint32_t value, int size) {
    std::string bytes;
    for (int i = 0; i < size; ++i) bytes += static_cast<char>(value >> (8 * i) & 0xFF);
    return bytes;
}

struct DibParts {
    int width = 2;
    int height = 2;
    int bits = 24;
    std::uint32_t compression = 0;
    std::string colors = {};  // masks or palette
    std::string rows = {};    // from the bottom, unless the height is negative
};

std::string Dib(const DibParts& parts) {
    return Number(40, 4) + Number(static_cast<std::uint32_t>(parts.width), 4) +
           Number(static_cast<std::uint32_t>(parts.height), 4) + Number(1, 2) +
           Number(static_cast<std::uint32_t>(parts.bits), 2) + Number(parts.compression, 4) +
           std::string(20, '\0') + parts.colors + parts.rows;
}

std::string Bmp(const DibParts& parts) {
    const std::string dib = Dib(parts);
    return "BM" + Number(static_cast<std::uint32_t>(14 + dib.size()), 4) + Number(0, 4) +
           Number(static_cast<std::uint32_t>(54 + parts.colors.size()), 4) + dib;
}

std::string Ico(const std::vector<std::string>& images, const std::vector<int>& widths) {
    std::string file = Number(0, 2) + Number(1, 2) + Number(static_cast<std::uint32_t>(images.size()), 2);
    std::size_t start = file.size() + images.size() * 16;
    for (std::size_t i = 0; i < images.size(); ++i) {
        file += Number(static_cast<std::uint32_t>(widths[i]), 1) + std::string(5, '\0') + Number(32, 2) +
                Number(static_cast<std::uint32_t>(images[i].size()), 4) +
                Number(static_cast<std::uint32_t>(start), 4);
        start += images[i].size();
    }
    for (const std::string& image : images) file += image;
    return file;
}

// What a loaded image looks like; it is deleted.
std::string PictureOf(HANDLE image, UINT type, int width, int height) {
    const Canvas canvas(width, height);
    if (type == IMAGE_ICON) {
        DrawIconEx(canvas, 0, 0, static_cast<HICON>(image), 0, 0, 0, nullptr, DI_NORMAL);
        DestroyIcon(static_cast<HICON>(image));
        return canvas.Text();
    }
    const HDC source = CreateCompatibleDC(canvas);
    SelectObject(source, static_cast<HBITMAP>(image));
    BitBlt(canvas, 0, 0, width, height, source, 0, 0, SRCCOPY);
    DeleteDC(source);
    DeleteObject(static_cast<HBITMAP>(image));
    return canvas.Text();
}

const std::string redBgr("\0\0\xFF", 3);
const std::string blueBgr("\xFF\0\0", 3);
const std::string palette = blueBgr + '\0' + redBgr + '\0';  // 0 is blue, 1 is red

TEST_F(ImageTest, ReadsEveryKindOfBmp) {
    const std::string pad(2, '\0');
    struct Case {
        const char* what;
        DibParts parts;
    };
    const Case cases[] = {
        // each is red, blue over blue, blue
        {"1 bit", {.bits = 1, .colors = palette, .rows = Number(0, 4) + Number(0x80, 4)}},
        {"4 bits",
         {.bits = 4, .colors = palette + std::string(56, '\0'), .rows = Number(0, 4) + Number(0x10, 4)}},
        {"8 bits",
         {.bits = 8, .colors = palette + std::string(1016, '\0'), .rows = Number(0, 4) + Number(1, 4)}},
        {"16 bits", {.bits = 16, .rows = Number(0x1F001F, 4) + Number(0x1F7C00, 4)}},
        {"16 bits with masks",
         {.bits = 16,
          .compression = 3,
          .colors = Number(0xF800, 4) + Number(0x7E0, 4) + Number(0x1F, 4),
          .rows = Number(0x1F001F, 4) + Number(0x1FF800, 4)}},
        {"24 bits", {.bits = 24, .rows = blueBgr + blueBgr + pad + redBgr + blueBgr + pad}},
        {"24 bits from the top",
         {.height = -2, .bits = 24, .rows = redBgr + blueBgr + pad + blueBgr + blueBgr + pad}},
        {"32 bits",
         {.bits = 32, .rows = Number(0xFF, 4) + Number(0xFF, 4) + Number(0xFF0000, 4) + Number(0xFF, 4)}},
    };
    for (const Case& test : cases) {
        const HANDLE bitmap = LoadImageFromBytes(Bmp(test.parts), IMAGE_BITMAP, 0, 0, LR_CREATEDIBSECTION);
        EXPECT_EQ(PictureOf(bitmap, IMAGE_BITMAP, 3, 3), "rb./bb./.../") << test.what;
    }
}

TEST_F(ImageTest, ReadsIcons) {
    // The mask leaves out the right column; the opacity of 32 bits makes it needless.
    const std::string mask = Number(0x40, 4) + Number(0x40, 4);
    const std::string masked =
        Dib({.height = 4, .bits = 24, .rows = redBgr + blueBgr + "  " + redBgr + blueBgr + "  " + mask});
    const std::string opaque = Number(0xFF0000FF, 4);
    const std::string clear = Number(0x000000FF, 4);
    const std::string withOpacity =
        Dib({.height = 4, .bits = 32, .rows = opaque + clear + clear + opaque + mask});
    const std::string file = Ico({"\x89PNG", masked, withOpacity}, {2, 2, 16});

    const auto load = [&](int size) {
        return LoadImageFromBytes(file, IMAGE_ICON, size, size, LR_DEFAULTCOLOR);
    };
    EXPECT_EQ(PictureOf(load(2), IMAGE_ICON, 3, 2), "r../r../");  // not the one that cannot be read
    EXPECT_EQ(PictureOf(load(0), IMAGE_ICON, 3, 2), "r../r../");

    const auto icon =
        static_cast<HICON>(LoadImageFromBytes(Ico({withOpacity}, {2}), IMAGE_ICON, 2, 2, LR_DEFAULTCOLOR));
    ICONINFO info;
    ASSERT_TRUE(GetIconInfo(icon, &info));
    EXPECT_EQ(PictureOf(info.hbmColor, IMAGE_BITMAP, 2, 2), ".b/b./");
    EXPECT_EQ(PictureOf(info.hbmMask, IMAGE_BITMAP, 2, 2), ".#/#./");
    EXPECT_TRUE(DestroyIcon(icon));
    EXPECT_FALSE(DestroyIcon(icon));
    EXPECT_FALSE(GetIconInfo(icon, &info));
}

TEST_F(ImageTest, ScalesToTheSizeAskedFor) {
    const std::string row = blueBgr + blueBgr + "  ";
    const std::string file = Bmp({.rows = row + row});
    const HANDLE original = LoadImageFromBytes(file, IMAGE_BITMAP, 4, 3, LR_CREATEDIBSECTION);
    BITMAP size;
    GetObjectW(static_cast<HBITMAP>(original), sizeof(size), &size);
    EXPECT_EQ(size.bmWidth, 4);
    EXPECT_EQ(size.bmHeight, 3);
    const HANDLE copy = CopyImage(original, IMAGE_BITMAP, 1, 0, 0);
    DeleteObject(static_cast<HBITMAP>(original));
    EXPECT_EQ(CopyImage(original, IMAGE_BITMAP, 0, 0, 0), nullptr);
    EXPECT_EQ(PictureOf(copy, IMAGE_BITMAP, 2, 4), "b./b./b./../");
}

TEST_F(ImageTest, RefusesUnreasonableFiles) {
    const std::string row = blueBgr + blueBgr + "  ";
    const std::string good = Bmp({.rows = row + row});
    EXPECT_EQ(LoadImageFromBytes(good.substr(0, good.size() - 1), IMAGE_BITMAP, 0, 0, 0), nullptr);
    EXPECT_EQ(
        LoadImageFromBytes(Bmp({.width = 1 << 30, .height = 1 << 30, .rows = row}), IMAGE_BITMAP, 0, 0, 0),
        nullptr);
    EXPECT_EQ(
        LoadImageFromBytes(Bmp({.height = static_cast<int>(0x80000000), .rows = row}), IMAGE_BITMAP, 0, 0, 0),
        nullptr);
    EXPECT_EQ(LoadImageFromBytes(good, IMAGE_BITMAP, 1 << 20, 1 << 20, 0), nullptr);
    EXPECT_EQ(LoadImageFromBytes("", IMAGE_ICON, 16, 16, 0), nullptr);
    EXPECT_EQ(LoadImageW(nullptr, L"C:\\no\\such.bmp", IMAGE_BITMAP, 0, 0, LR_LOADFROMFILE), nullptr);
}

// Whatever a file says, it is read or refused, within its bytes.
TEST_F(ImageTest, SurvivesDamagedFiles) {
    const std::string colors = palette + std::string(56, '\0');
    const std::string rows(64, '\x11');
    const std::string image = Dib({.width = 8, .height = 8, .bits = 4, .colors = colors, .rows = rows});
    const std::string files[] = {
        Bmp({.width = 8, .height = 8, .bits = 4, .colors = colors, .rows = rows}),
        Bmp({.width = 4,
             .height = -4,
             .bits = 32,
             .compression = 3,
             .colors = std::string(12, '\x7F'),
             .rows = rows}),
        Ico({image, Dib({.width = 2, .height = 4, .bits = 32, .rows = rows})}, {8, 2}),
    };
    std::mt19937 random(20240611);
    int loaded = 0;
    for (int i = 0; i < 30000; ++i) {
        std::string file = files[i % 3];
        for (std::uint32_t change = random() % 4; change-- > 0;) {
            const std::size_t header = random() % 3 == 0 ? file.size() : 70;  // where it matters most
            file[random() % header] = static_cast<char>(random() % 2 == 0 ? random() : 0xFF * (random() % 2));
        }
        if (random() % 4 == 0) file.resize(random() % file.size());
        const UINT type = i % 3 == 2 ? IMAGE_ICON : IMAGE_BITMAP;
        const HANDLE read = LoadImageFromBytes(file, type, 0, 0, 0);
        if (!read) continue;
        ++loaded;
        EXPECT_TRUE(type == IMAGE_ICON ? DestroyIcon(static_cast<HICON>(read))
                                       : DeleteObject(static_cast<HBITMAP>(read)));
    }
    EXPECT_GT(loaded, 1000);
    EXPECT_LT(loaded, 29000);
}

TEST_F(ImageTest, ListsKeepCopies) {
    const HIMAGELIST list = ImageList_Create(2, 1, ILC_COLOR32 | ILC_MASK, 5, 2);
    {
        const Canvas wide(5, 1);  // two images and a rest
        wide.SetPixel(0, 0, RGB(255, 0, 0));
        wide.SetPixel(2, 0, RGB(0, 0, 255));
        EXPECT_EQ(ImageList_AddMasked(list, wide.Bitmap(), RGB(255, 255, 255)), 0);
    }
    const auto icon =
        static_cast<HICON>(CopyImage(LoadIconW(nullptr, IDI_ERROR), IMAGE_ICON, 0, 0, LR_DEFAULTCOLOR));
    EXPECT_EQ(ImageList_AddIcon(list, icon), 2);
    EXPECT_EQ(ImageList_ReplaceIcon(list, 2, icon), 2);
    EXPECT_EQ(ImageList_ReplaceIcon(list, 3, icon), -1);
    DestroyIcon(icon);
    EXPECT_EQ(ImageList_AddIcon(list, icon), -1);
    EXPECT_EQ(ImageList_GetImageCount(list), 3);

    const Canvas canvas(5, 1);
    ImageList_Draw(list, 1, canvas, 0, 0, ILD_NORMAL);
    ImageList_Draw(list, 0, canvas, 3, 0, ILD_NORMAL);
    EXPECT_EQ(canvas.Text(), "b..r./");
    EXPECT_FALSE(ImageList_Draw(list, 3, canvas, 0, 0, ILD_NORMAL));
    EXPECT_TRUE(ImageList_RemoveAll(list));
    EXPECT_EQ(ImageList_GetImageCount(list), 0);
    EXPECT_TRUE(ImageList_Destroy(list));
    EXPECT_EQ(ImageList_GetImageCount(list), 0);
    EXPECT_FALSE(ImageList_Destroy(list));
}

}  // namespace
