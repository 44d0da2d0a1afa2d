#include "ui/framework/views/LayoutManagers.h"

#include <gmock/gmock.h>
#include <list>

namespace {

class Item : public ILayoutItem {
public:
    Item(int group, SIZE size, POINT place = {}) : place_(place), size_(size) { SetGroupType(group); }

    SIZE GetSize() override { return size_; }
    POINT GetPosition() override { return place_; }
    void MoveTo(int x, int y) override { place_ = {x, y}; }
    void OnMoved() override { movedTo = std::to_string(place_.x) + "," + std::to_string(place_.y); }
    void SetColumnWidth(int width) override { columnWidth = width; }

    std::string movedTo;
    int columnWidth = 0;

private:
    POINT place_;
    const SIZE size_;
};

class LayoutTest : public testing::Test, public IApplicationViewLayout {
protected:
    ILayoutManager* GetLayoutManager() override { return nullptr; }
    void SetLayoutManager(std::unique_ptr<ILayoutManager>) override {}
    void SetScrollSize(SIZE size) override {
        extent = std::to_string(size.cx) + "x" + std::to_string(size.cy);
    }

    std::string extent;
};

TEST_F(LayoutTest, PutsNeighboursOfAGroupIntoOneRow) {
    struct Case {
        std::list<Item> items;
        std::vector<std::string> places;
        std::string extent;
    } cases[] = {
        {{}, {}, "22x8"},
        {{{0, {100, 20}}, {0, {50, 30}}, {0, {80, 20}}}, {"22,20", "22,48", "22,86"}, "122x106"},
        {{{5, {100, 20}}, {5, {100, 20}}, {0, {100, 20}}, {5, {100, 20}}},
         {"22,20", "144,20", "22,48", "22,76"},
         "244x96"},
        {{{5, {100, 20}}, {6, {100, 20}}}, {"22,20", "22,48"}, "122x68"},
        {{{5, {100, 40}}, {5, {100, 20}}, {5, {100, 10}}, {0, {10, 10}}},
         {"22,20", "144,20", "266,20", "22,68"},
         "366x78"},
    };
    for (Case& test : cases) {
        const auto layout = CLayoutManagerFactory::CreateLayoutManager(L"SingleColumnLayout", this);
        layout->AddItem(nullptr);
        for (Item& item : test.items) layout->AddItem(&item);
        layout->Arrange();
        std::vector<std::string> places;
        for (const Item& item : test.items) {
            places.push_back(item.movedTo);
            EXPECT_EQ(std::to_string(item.columnWidth), test.extent.substr(0, test.extent.find('x')));
        }
        EXPECT_EQ(places, test.places);
        EXPECT_EQ(extent, test.extent);
    }
}

TEST_F(LayoutTest, LeavesItemsWhereTheyAreInTheDummyLayout) {
    const auto layout = CLayoutManagerFactory::CreateLayoutManager(L"DummyLayout", this);
    layout->Arrange();
    EXPECT_EQ(extent, "0x0");
    Item wide(0, {300, 20}, {10, 5});
    Item low(0, {10, 20}, {0, 200});
    layout->AddItem(&wide);
    layout->AddItem(&low);
    layout->Arrange();
    EXPECT_EQ(extent, "310x220");
    EXPECT_EQ(wide.movedTo + low.movedTo, "");
    EXPECT_EQ(CLayoutManagerFactory::CreateLayoutManager(L"singleColumnLayout", this), nullptr);
}

}  // namespace
