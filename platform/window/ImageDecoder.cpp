#include "platform/window/ImageDecoder.h"

#include <algorithm>
#include <array>
#include <bit>
#include <cstdlib>
#include <optional>
#include <span>

namespace {

// Little-endian numbers of a file. Reading past the end gives 0 and is remembered.
class Bytes {
public:
    explicit Bytes(std::string_view bytes) : bytes_(bytes) {}

    std::uint32_t Number(std::size_t position, int size) const {
        if (position > bytes_.size() || bytes_.size() - position < static_cast<std::size_t>(size)) {
            complete_ = false;
            return 0;
        }
        std::uint32_t number = 0;
        for (int i = size; i-- > 0;) number = number << 8 | static_cast<unsigned char>(bytes_[position + i]);
        return number;
    }
    std::uint32_t Byte(std::size_t position) const { return Number(position, 1); }
    std::uint32_t Word(std::size_t position) const { return Number(position, 2); }
    std::uint32_t Long(std::size_t position) const { return Number(position, 4); }

    bool Has(std::size_t position, std::uint64_t size) const {
        return position <= bytes_.size() && size <= bytes_.size() - position;
    }
    bool IsComplete() const { return complete_; }

private:
    std::string_view bytes_;
    mutable bool complete_ = true;
};

// Where one colour is in a pixel's number.
struct Channel {
    std::uint32_t mask = 0;

    std::uint32_t Of(std::uint32_t pixel) const {
        if (mask == 0) return 0;
        const int shift = std::countr_zero(mask);
        const std::uint64_t value = (pixel & mask) >> shift;
        return static_cast<std::uint32_t>(value * 255 / (mask >> shift));
    }
};

// A picture as both formats hold it: a header, colour masks or a palette, rows of pixels.
struct Dib {
    int width = 0;
    int height = 0;
    bool fromTop = false;
    std::uint32_t bits = 0;
    std::array<Channel, 3> channels;  // red, green, blue; with 16 and 32 bits
    std::array<std::uint32_t, 256> palette{};
    std::size_t pixels = 0;  // where the rows begin, unless the file says so itself

    std::size_t RowSize() const { return RowSize(bits); }
    std::size_t RowSize(std::uint32_t bitsOfPixel) const {  // in whole groups of 4 bytes
        return (static_cast<std::size_t>(width) * bitsOfPixel + 31) / 32 * 4;
    }
};

constexpr std::uint32_t uncompressed = 0;
constexpr std::uint32_t withMasks = 3;

bool ReadColors(const Bytes& bytes, std::size_t start, std::size_t headerSize, std::uint32_t compression,
                Dib& dib) {
    const bool old = headerSize == 12;
    std::size_t position = start + headerSize;
    if (dib.bits == 16) dib.channels = {{{0x7C00}, {0x03E0}, {0x001F}}};
    if (dib.bits == 32) dib.channels = {{{0xFF0000}, {0x00FF00}, {0x0000FF}}};
    if (compression == withMasks) {
        if (dib.bits != 16 && dib.bits != 32) return false;
        for (std::size_t i = 0; i < dib.channels.size(); ++i)
            dib.channels[i].mask = bytes.Long(start + 40 + i * 4);
        if (headerSize == 40) position += 12;  // longer headers hold the masks
    } else if (compression != uncompressed) {
        return false;
    }
    std::uint32_t colors = old ? 0 : bytes.Long(start + 32);
    if (dib.bits <= 8) {
        const std::uint32_t most = 1U << dib.bits;
        if (colors == 0 || colors > most) colors = most;
        const std::size_t size = old ? 3 : 4;
        for (std::size_t i = 0; i < colors; ++i) {
            const std::size_t entry = position + i * size;
            dib.palette[i] = PixelOf(bytes.Byte(entry + 2), bytes.Byte(entry + 1), bytes.Byte(entry), 255);
        }
        position += colors * size;
    }
    dib.pixels = position;
    return bytes.IsComplete();
}

std::optional<Dib> ReadHeader(const Bytes& bytes, std::size_t start) {
    const std::size_t headerSize = bytes.Long(start);
    const bool old = headerSize == 12;
    if (!old && (headerSize < 40 || headerSize > 124)) return {};
    Dib dib;
    std::int64_t height = 0;
    std::uint32_t compression = uncompressed;
    if (old) {
        dib.width = static_cast<int>(bytes.Word(start + 4));
        height = bytes.Word(start + 6);
        dib.bits = bytes.Word(start + 10);
    } else {
        dib.width = static_cast<std::int32_t>(bytes.Long(start + 4));
        height = static_cast<std::int32_t>(bytes.Long(start + 8));
        dib.bits = bytes.Word(start + 14);
        compression = bytes.Long(start + 16);
    }
    dib.fromTop = height < 0;
    height = std::abs(height);
    constexpr std::uint32_t known[] = {1, 4, 8, 16, 24, 32};
    if (std::ranges::find(known, dib.bits) == std::end(known) || !Surface::IsSensibleSize(dib.width, height))
        return {};
    dib.height = static_cast<int>(height);
    if (!ReadColors(bytes, start, headerSize, compression, dib)) return {};
    return dib;
}

// `opacity` is read from the fourth byte of 32-bit pixels where the caller wants it.
std::uint32_t ReadPixel(const Bytes& bytes, const Dib& dib, std::size_t row, int x, bool withOpacity) {
    const auto column = static_cast<std::size_t>(x);
    if (dib.bits <= 8) {
        const std::size_t inByte = 8 / dib.bits;
        const auto shift = static_cast<std::uint32_t>((inByte - 1 - column % inByte) * dib.bits);
        return dib.palette[bytes.Byte(row + column / inByte) >> shift & ((1U << dib.bits) - 1)];
    }
    if (dib.bits == 24) {
        const std::size_t position = row + column * 3;
        return PixelOf(bytes.Byte(position + 2), bytes.Byte(position + 1), bytes.Byte(position), 255);
    }
    const std::uint32_t pixel = bytes.Number(row + column * dib.bits / 8, static_cast<int>(dib.bits / 8));
    return PixelOf(dib.channels[0].Of(pixel), dib.channels[1].Of(pixel), dib.channels[2].Of(pixel),
                   withOpacity ? pixel >> 24 : 255);
}

std::shared_ptr<Surface> ReadPixels(const Bytes& bytes, const Dib& dib, std::size_t start, bool withOpacity) {
    if (!bytes.Has(start, std::uint64_t{dib.RowSize()} * static_cast<std::uint64_t>(dib.height)))
        return nullptr;
    auto picture = Surface::Create(dib.width, dib.height);
    for (int y = 0; picture && y < dib.height; ++y) {
        const int row = dib.fromTop ? y : dib.height - 1 - y;
        const std::size_t position = start + dib.RowSize() * static_cast<std::size_t>(row);
        for (int x = 0; x < dib.width; ++x)
            picture->Row(y)[x] = ReadPixel(bytes, dib, position, x, withOpacity);
    }
    return picture;
}

// Icons of 32 bits may say nothing in the fourth byte; the mask counts then, as in all others.
bool HasOpacity(const Bytes& bytes, const Dib& dib) {
    if (dib.bits != 32) return false;
    const std::size_t count = static_cast<std::size_t>(dib.width) * static_cast<std::size_t>(dib.height);
    for (std::size_t i = 0; i < count; ++i) {
        if (bytes.Byte(dib.pixels + i * 4 + 3) != 0) return true;
    }
    return false;
}

// One of an icon file's images: its header counts the rows of the colours and those of the mask.
std::shared_ptr<Surface> DecodeIconImage(std::string_view image) {
    const Bytes bytes(image);
    auto dib = ReadHeader(bytes, 0);
    if (!dib || dib->fromTop || dib->height < 2) return nullptr;
    dib->height /= 2;
    const std::size_t mask = dib->pixels + dib->RowSize() * static_cast<std::size_t>(dib->height);
    if (!bytes.Has(dib->pixels, mask - dib->pixels)) return nullptr;
    const bool hasOpacity = HasOpacity(bytes, *dib);
    auto picture = ReadPixels(bytes, *dib, dib->pixels, hasOpacity);
    const std::size_t maskRow = dib->RowSize(1);
    if (!picture || hasOpacity ||
        !bytes.Has(mask, std::uint64_t{maskRow} * static_cast<std::uint64_t>(dib->height)))
        return picture;
    for (int y = 0; y < dib->height; ++y) {
        const std::size_t row = mask + maskRow * static_cast<std::size_t>(dib->height - 1 - y);
        for (int x = 0; x < dib->width; ++x) {
            if (bytes.Byte(row + static_cast<std::size_t>(x / 8)) >> (7 - x % 8) & 1) picture->Row(y)[x] = 0;
        }
    }
    return picture;
}

}  // namespace

std::shared_ptr<Surface> DecodeBmp(std::string_view file) {
    constexpr std::size_t fileHeader = 14;
    const Bytes bytes(file);
    if (!file.starts_with("BM")) return nullptr;
    const auto dib = ReadHeader(bytes, fileHeader);
    return dib ? ReadPixels(bytes, *dib, bytes.Long(10), false) : nullptr;
}

std::shared_ptr<Surface> DecodeIco(std::string_view file, int width) {
    struct Entry {
        int distance;
        std::uint32_t bits;
        std::string_view image;
    };
    const Bytes bytes(file);
    if (bytes.Word(0) != 0 || bytes.Word(2) != 1) return nullptr;
    std::vector<Entry> entries;
    for (std::size_t i = 0; i < bytes.Word(4); ++i) {
        const std::size_t entry = 6 + i * 16;
        const std::size_t start = bytes.Long(entry + 12);
        const std::size_t size = bytes.Long(entry + 8);
        if (!bytes.IsComplete()) break;
        if (!bytes.Has(start, size)) continue;
        const auto entryWidth = static_cast<int>(bytes.Byte(entry) == 0 ? 256 : bytes.Byte(entry));
        entries.push_back({width > 0 ? std::abs(entryWidth - width) : static_cast<int>(i),
                           bytes.Word(entry + 6), file.substr(start, size)});
    }
    std::ranges::stable_sort(entries, [](const Entry& a, const Entry& b) {
        return a.distance != b.distance ? a.distance < b.distance : a.bits > b.bits;
    });
    for (const Entry& entry : entries) {
        if (auto picture = DecodeIconImage(entry.image)) return picture;
    }
    return nullptr;
}
