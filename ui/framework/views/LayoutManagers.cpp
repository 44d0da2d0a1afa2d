#include "ui/framework/views/LayoutManagers.h"

#include <algorithm>

namespace {

void Include(SIZE& extent, const POINT& place, const SIZE& size) {
    extent.cx = std::max(extent.cx, place.x + size.cx);
    extent.cy = std::max(extent.cy, place.y + size.cy);
}

}  // namespace

void CLayoutManagerBase::AddItem(ILayoutItem* item) {
    if (item) items_.push_back(item);
}

void CDummyLayout::Arrange() {
    for (ILayoutItem* const item : items_) Include(extent_, item->GetPosition(), item->GetSize());
    view_->SetScrollSize(extent_);
}

void CSingleColumnLayout::Arrange() {
    constexpr int itemGap = 22;  // the left margin, too
    constexpr int rowGap = 8;
    constexpr int topMargin = 20;

    SIZE extent{itemGap, rowGap};
    POINT next{itemGap, topMargin};
    int rowEnd = topMargin - rowGap;
    int group = 0;
    for (ILayoutItem* const item : items_) {
        const bool sharesRow = group != 0 && item->GetGroupType() == group;
        if (!sharesRow) next = {itemGap, rowEnd + rowGap};
        group = item->GetGroupType();

        item->MoveTo(next.x, next.y);
        item->OnMoved();
        const SIZE size = item->GetSize();
        Include(extent, next, size);
        rowEnd = std::max(rowEnd, next.y + size.cy);
        next.x += size.cx + itemGap;
    }
    for (ILayoutItem* const item : items_) item->SetColumnWidth(extent.cx);
    view_->SetScrollSize(extent);
}

std::unique_ptr<ILayoutManager> CLayoutManagerFactory::CreateLayoutManager(const std::wstring& name,
                                                                           IApplicationViewLayout* view) {
    std::unique_ptr<ILayoutManager> manager;
    if (name == L"SingleColumnLayout") manager = std::make_unique<CSingleColumnLayout>();
    if (name == L"DummyLayout") manager = std::make_unique<CDummyLayout>();
    if (manager) manager->SetViewLayout(view);
    return manager;
}
