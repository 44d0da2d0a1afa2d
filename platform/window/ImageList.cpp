#include "platform/window/ImageList.h"

#include <algorithm>
#include <mutex>
#include <span>

#include "platform/system/NeverDestroyed.h"
#include "platform/window/DeviceContext.h"
#include "platform/window/HandleTable.h"
#include "platform/window/Icon.h"

namespace {

using Picture = std::shared_ptr<const Surface>;

struct ImageList {
    SIZE size;
    std::vector<Picture> images;
};

// The lock guards the table and all lists in it; nothing is locked inside it.
struct ListTable {
    std::mutex lock;
    HandleTable<HIMAGELIST, ImageList> lists;
};

ListTable& Table() {
    static NeverDestroyed<ListTable> table;
    return *table;
}

// Calls `work` with the list; `failure` for a dead handle.
template <class Result, class Work>
Result WithList(HIMAGELIST handle, Result failure, Work work) {
    ListTable& table = Table();
    std::lock_guard guard(table.lock);
    const auto list = table.lists.Find(handle);
    return list ? work(*list) : failure;
}

// The pictures beside each other in a wide one, as many as there are whole ones.
int AddParts(HIMAGELIST handle, const Surface& picture) {
    return WithList(handle, -1, [&](ImageList& list) {
        const auto first = static_cast<int>(list.images.size());
        const int count = picture.Width() / list.size.cx;
        for (int i = 0; i < count; ++i) {
            const int left = i * list.size.cx;
            list.images.push_back(picture.Cut({left, 0, left + list.size.cx, list.size.cy}));
        }
        return count > 0 ? first : -1;
    });
}

}  // namespace

HIMAGELIST ImageList_Create(int width, int height, UINT, int, int) {
    if (!Surface::IsSensibleSize(width, height)) return nullptr;
    ListTable& table = Table();
    std::lock_guard guard(table.lock);
    return table.lists.Add(std::make_shared<ImageList>(ImageList{{width, height}, {}}));
}

BOOL ImageList_Destroy(HIMAGELIST handle) {
    ListTable& table = Table();
    std::lock_guard guard(table.lock);
    return table.lists.Remove(handle) != nullptr;
}

int ImageList_AddMasked(HIMAGELIST handle, HBITMAP bitmap, COLORREF transparentColor) {
    const auto original = PictureOf(bitmap);
    if (!original) return -1;
    const auto picture = original->Cut(original->Bounds());
    for (int y = 0; y < picture->Height(); ++y) {
        const std::span row(picture->Row(y), static_cast<std::size_t>(picture->Width()));
        std::ranges::replace(row, PixelOf(transparentColor), 0u);
    }
    return AddParts(handle, *picture);
}

int ImageList_ReplaceIcon(HIMAGELIST handle, int index, HICON icon) {
    const Picture picture = PictureOf(icon);
    if (!picture) return -1;
    return WithList(handle, -1, [&](ImageList& list) {
        const auto count = static_cast<int>(list.images.size());
        if (index < -1 || index >= count) return -1;
        if (index >= 0) {
            list.images[static_cast<std::size_t>(index)] = picture;
            return index;
        }
        list.images.push_back(picture);
        return count;
    });
}

BOOL ImageList_Remove(HIMAGELIST handle, int index) {
    return WithList(handle, FALSE, [&](ImageList& list) {
        if (index >= static_cast<int>(list.images.size())) return FALSE;
        if (index < 0) {
            list.images.clear();
        } else {
            list.images.erase(list.images.begin() + index);
        }
        return TRUE;
    });
}

int ImageList_GetImageCount(HIMAGELIST handle) {
    return WithList(handle, 0, [](const ImageList& list) { return static_cast<int>(list.images.size()); });
}

BOOL ImageList_GetIconSize(HIMAGELIST handle, int* width, int* height) {
    return WithList(handle, FALSE, [&](const ImageList& list) {
        *width = list.size.cx;
        *height = list.size.cy;
        return TRUE;
    });
}

BOOL ImageList_Draw(HIMAGELIST handle, int index, HDC dc, int x, int y, UINT style) {
    SIZE size;
    const Picture picture = WithList(handle, Picture(), [&](const ImageList& list) {
        size = list.size;
        const bool exists = index >= 0 && index < static_cast<int>(list.images.size());
        return exists ? list.images[static_cast<std::size_t>(index)] : nullptr;
    });
    const auto context = FindContext(dc);
    const CairoContext cairo = context && picture ? context->Cairo() : nullptr;
    if (!cairo) return FALSE;
    constexpr double half = 0.5;
    DrawSurface(cairo.get(), {x, y, x + size.cx, y + size.cy}, *picture, CAIRO_FILTER_GOOD,
                style & ILD_BLEND50 ? half : 1);
    return TRUE;
}
