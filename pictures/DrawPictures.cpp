// Makes bitmap files of drawn pictures: DrawPictures FILE FOLDER. Each "icon NUMBER NAME" of the file becomes
// NAME.bmp in the folder.

#include <cstdlib>
#include <fstream>
#include <iostream>
#include <iterator>
#include <sstream>
#include <string>

#include "platform/window/DrawnPicture.h"

namespace {

// Lowest byte first, as bitmap files want it: 54 in 4 bytes becomes 36 00 00 00 in hexadecimal.
void Write(std::ostream& out, std::uint32_t value, int bytes) {
    for (int i = 0; i < bytes; ++i) out.put(static_cast<char>(value >> 8 * i));
}

// 24 bits a pixel, from the bottom up; what is transparent becomes white.
void WriteBitmap(std::ostream& out, const Surface& picture) {
    const auto width = static_cast<std::uint32_t>(picture.Width());
    const auto height = static_cast<std::uint32_t>(picture.Height());
    // Rows must fill whole groups of 4 bytes. A width of 5 gives 15 bytes and 1 of padding; a
    // width of 4 gives 12 and none.
    const std::uint32_t padding = (4 - width * 3 % 4) % 4;
    constexpr std::uint32_t headers = 54;
    const std::uint32_t size = (width * 3 + padding) * height;

    // The first header has 14 bytes and the second 40, together the 54 at which the pixels start.
    out << "BM";
    Write(out, headers + size, 4);
    Write(out, 0, 4);
    Write(out, headers, 4);
    Write(out, 40, 4);  // of the second header
    Write(out, width, 4);
    // A positive height means that the bottom row comes first, which the loop below follows.
    Write(out, height, 4);
    Write(out, 1, 2);
    Write(out, 24, 2);
    Write(out, 0, 4);
    Write(out, size, 4);
    for (int i = 0; i < 4; ++i) Write(out, 0, 4);
    for (int y = picture.Height() - 1; y >= 0; --y) {
        for (int x = 0; x < picture.Width(); ++x) {
            const std::uint32_t pixel = picture.Row(y)[x];
            // The share of white that shows through: 0 for an opaque pixel, 0xFF for a wholly
            // transparent one. Adding it to each colour relies on colours already multiplied by
            // their alpha; then no sum exceeds 0xFF and carries into the next. 0x80400000 gets
            // 0x7F and becomes BF7F7F.
            const std::uint32_t white = 0xFF - (pixel >> 24);
            Write(out, pixel + white * 0x010101, 3);
        }
        Write(out, 0, static_cast<int>(padding));
    }
}

}  // namespace

int main(int count, char** arguments) {
    if (count != 3) {
        std::cerr << "DrawPictures FILE FOLDER\n";
        return EXIT_FAILURE;
    }
    std::ifstream file(arguments[1]);
    // Kept whole, because FindIcon searches the full text for each number while the loop goes
    // through the lines.
    const std::string pictures((std::istreambuf_iterator<char>(file)), {});
    std::istringstream lines(pictures);
    for (std::string line; std::getline(lines, line);) {
        std::istringstream words(line);
        std::string kind, name;
        int number = 0;
        // Other lines are passed over without a message.
        if (!(words >> kind >> number >> name) || kind != "icon") continue;
        const auto picture = DrawPicture(FindIcon(pictures, number), 0, 0);
        std::ofstream out(std::string(arguments[2]) + "/" + name + ".bmp", std::ios::binary);
        if (picture) WriteBitmap(out, *picture);
        // Flushing brings write errors to light here, and a file that could not be opened fails as
        // well. The first failure ends the run; bitmaps made before it stay.
        if (!picture || !out.flush()) {
            std::cerr << "cannot make " << name << ".bmp\n";
            return EXIT_FAILURE;
        }
    }
    return EXIT_SUCCESS;
}
