#include "platform/window/ScrollBar.h"
#include "platform/window/TreeViewMessages.h"
#include "platform/window/WindowTest.h"

namespace {

class TreeViewTest : public WindowTest {
protected:
    std::string selections;  // the parameters of the selected items; "-" for none
    std::string order;       // "f" the focus came, "s" the selection changed
    HTREEITEM rightClicked = nullptr;
    // Declared before the tree, which needs it as its parent while it is created.
    TestWindow parent{{.rect = {40, 30, 340, 330}}, [this](UINT message, WPARAM, LPARAM lParam) {
                          if (message == WM_NOTIFY) OnNotify(*reinterpret_cast<const NMHDR*>(lParam));
                          return std::optional<LRESULT>();
                      }};
    TestWindow tree{
        {.parent = parent,
         .style = WS_VISIBLE | TVS_HASBUTTONS | TVS_HASLINES | TVS_LINESATROOT | TVS_SHOWSELALWAYS,
         .rect = {0, 0, 150, 96},
         .className = L"SysTreeView32"},
        [this](UINT message, WPARAM, LPARAM) {
            if (message == WM_SETFOCUS) order += 'f';
            return std::optional<LRESULT>();
        }};

    void OnNotify(const NMHDR& header) {
        if (header.code == NM_RCLICK) {
            // The notice carries no point, so the place of the message is taken, which is in
            // screen coordinates, and turned into the tree's own.
            const auto place = static_cast<LPARAM>(GetMessagePos());
            POINT point{GET_X_LPARAM(place), GET_Y_LPARAM(place)};
            ScreenToClient(tree, &point);
            rightClicked = ItemAt(point.x, point.y);
        }
        if (header.code != TVN_SELCHANGEDW) return;
        const TVITEMW& item = reinterpret_cast<const NMTREEVIEWW&>(header).itemNew;
        // Add() stores the item's letter as its parameter, so the letter can be read back without
        // asking for the text.
        selections += item.hItem ? static_cast<char>(item.lParam) : '-';
        order += 's';
        // The action is taken out before it runs, since it may cause another notice itself, which
        // must not start it again.
        if (onSelection) std::exchange(onSelection, nullptr)();
    }

    HTREEITEM Add(char name, HTREEITEM parentItem = TVI_ROOT, HTREEITEM after = TVI_LAST) {
        // The text lives just for this call; the tree keeps a copy of its own.
        std::wstring text(1, static_cast<wchar_t>(name));
        TVINSERTSTRUCTW insertion{
            parentItem, after, {.mask = TVIF_TEXT | TVIF_PARAM, .pszText = text.data()}};
        insertion.item.lParam = name;
        return reinterpret_cast<HTREEITEM>(Send(TVM_INSERTITEMW, 0, &insertion));
    }
    template <class Value>
    LRESULT Send(UINT message, WPARAM wParam, Value* value) {
        return SendMessageW(tree, message, wParam, reinterpret_cast<LPARAM>(value));
    }
    HTREEITEM Next(UINT what, HTREEITEM item = nullptr) {
        return reinterpret_cast<HTREEITEM>(Send(TVM_GETNEXTITEM, what, item));
    }
    HTREEITEM ItemAt(int x, int y) {
        TVHITTESTINFO hit{.pt = {x, y}};
        return reinterpret_cast<HTREEITEM>(Send(TVM_HITTEST, 0, &hit));
    }

    std::function<void()> onSelection;
};

}  // namespace

TEST_F(TreeViewTest, SelectsInCodeAndByHand) {
    const HTREEITEM a = Add('a');
    const HTREEITEM b = Add('b', a);
    const HTREEITEM c = Add('c');
    EXPECT_EQ(Next(TVGN_CHILD, a), b);
    EXPECT_EQ(Next(TVGN_PARENT, b), a);
    EXPECT_EQ(Next(TVGN_NEXT, a), c);
    EXPECT_EQ(Next(TVGN_PARENT, a), nullptr);

    Send(TVM_SELECTITEM, TVGN_CARET, b);  // unfolds what is above it
    // Selecting b again must add no second letter.
    Send(TVM_SELECTITEM, TVGN_CARET, b);
    EXPECT_EQ(selections, "b");
    EXPECT_EQ(ItemAt(50, 25), b);

    order.clear();
    Click(tree, 25, 45);
    EXPECT_EQ(order, "fs");
    EXPECT_EQ(selections, "bc");
    Press(VK_UP);
    Press(VK_LEFT);
    Press(VK_LEFT);
    EXPECT_EQ(selections, "bcba");
    EXPECT_EQ(ItemAt(50, 25), c);
    // The first Right unfolds a, the second goes to b, and the typed letter finds c.
    Press(VK_RIGHT);
    Press(VK_RIGHT);
    Type(L"c");
    EXPECT_EQ(selections, "bcbabc");

    Mouse(tree, 25, 5, WM_RBUTTONDOWN);
    Mouse(tree, 25, 5, WM_RBUTTONUP);
    PumpMessages();
    EXPECT_EQ(rightClicked, a);
    // The right click was on a, but the selection has stayed on c.
    EXPECT_EQ(Next(TVGN_CARET), c);
}

TEST_F(TreeViewTest, ItemsStandWhereTheyArePutAndKeepTheirValues) {
    const HTREEITEM b = Add('b');
    const HTREEITEM d = Add('d');
    // Goes to the front by TVI_FIRST, with null for the root; c is then put behind b, which makes
    // a, b, c, d.
    const HTREEITEM a = Add('a', nullptr, TVI_FIRST);
    const HTREEITEM c = Add('c', TVI_ROOT, b);
    const HTREEITEM inner = Add('i', c);
    std::vector<HTREEITEM> order;
    for (HTREEITEM item = Next(TVGN_ROOT); item; item = Next(TVGN_NEXT, item)) order.push_back(item);
    EXPECT_EQ(order, (std::vector<HTREEITEM>{a, b, c, d}));
    EXPECT_EQ(Next(TVGN_PREVIOUS, b), a);

    Send(TVM_EXPAND, TVE_EXPAND, c);
    EXPECT_EQ(ItemAt(50, 3 * 19 + 5), inner);
    Send(TVM_EXPAND, TVE_COLLAPSE, c);
    EXPECT_EQ(ItemAt(50, 3 * 19 + 5), d);
    // Showing an item unfolds its parent but selects nothing, as the empty string at the end
    // confirms.
    Send(TVM_ENSUREVISIBLE, 0, inner);
    EXPECT_EQ(ItemAt(50, 3 * 19 + 5), inner);

    std::wstring text = L"longer";
    TVITEMW values{.mask = TVIF_TEXT | TVIF_IMAGE, .hItem = c, .pszText = text.data(), .iImage = 3};
    EXPECT_TRUE(Send(TVM_SETITEMW, 0, &values));
    text = L"-----";
    // Room for 5 characters holds 4 and the terminating null, so "longer" comes back as "long".
    // The parameter was not in the mask when the item was changed and has to be the old one.
    values = {
        .mask = TVIF_TEXT | TVIF_IMAGE | TVIF_PARAM, .hItem = c, .pszText = text.data(), .cchTextMax = 5};
    EXPECT_TRUE(Send(TVM_GETITEMW, 0, &values));
    EXPECT_EQ(std::wstring(text.c_str()), L"long");
    EXPECT_EQ(values.iImage, 3);
    EXPECT_EQ(values.lParam, 'c');
    Send(TVM_DELETEITEM, 0, c);
    EXPECT_FALSE(Send(TVM_GETITEMW, 0, &values));
    EXPECT_EQ(selections, "");
}

TEST_F(TreeViewTest, MovesTheSelectionOffWhatGoes) {
    const HTREEITEM a = Add('a');
    const HTREEITEM b = Add('b', a);
    const HTREEITEM c = Add('c', a);
    Add('d');
    Send(TVM_SELECTITEM, TVGN_CARET, b);
    // The point is on the button of a, in the column from 0 to 18. Folding hides the selected b,
    // so a takes the selection.
    Click(tree, 9, 9);  // folds it away with its button
    EXPECT_EQ(selections, "ba");
    Send(TVM_SELECTITEM, TVGN_CARET, c);
    // c has no next sibling, so b is selected; deleting it once more fails, as its handle is gone.
    EXPECT_TRUE(Send(TVM_DELETEITEM, 0, c));
    EXPECT_FALSE(Send(TVM_DELETEITEM, 0, c));
    EXPECT_EQ(selections, "bacb");
    // The selected b lies below a, so the selection leaves the branch for d, the next sibling of
    // a.
    EXPECT_TRUE(Send(TVM_DELETEITEM, 0, a));
    EXPECT_EQ(selections, "bacbd");
    EXPECT_EQ(Next(TVGN_PARENT, b), nullptr);
    Send(TVM_DELETEITEM, 0, TVI_ROOT);
    // The tree is empty by now, so this adds no second "-".
    Send(TVM_DELETEITEM, 0, TVI_ROOT);
    EXPECT_EQ(selections, "bacbd-");
    EXPECT_EQ(Next(TVGN_ROOT), nullptr);
}

TEST_F(TreeViewTest, SurvivesAnOwnerThatClearsItInTheNotice) {
    const HTREEITEM a = Add('a');
    Add('b');
    Send(TVM_SELECTITEM, TVGN_CARET, a);
    // Runs when the selection goes from a to b because a is being deleted. Everything is gone when
    // the notice returns, and the outer call must see that and still report success.
    onSelection = [&] { Send(TVM_DELETEITEM, 0, TVI_ROOT); };
    EXPECT_TRUE(Send(TVM_DELETEITEM, 0, a));
    EXPECT_EQ(selections, "ab-");
    Add('c');
    // Now the window itself ends within the notice that a mouse press has caused.
    onSelection = [&] { DestroyWindow(tree); };
    Click(tree, 25, 9);
    EXPECT_FALSE(IsWindow(tree));
}

TEST_F(TreeViewTest, ScrollsToWhatIsSelected) {
    HTREEITEM last = nullptr;
    for (char name = 'a'; name <= 'z'; ++name) last = Add(name);
    // Inserting only marks the layout as old; the scroll bar appears when painting settles it.
    PumpMessages();
    EXPECT_TRUE(GetWindowLongPtrW(tree, GWL_STYLE) & WS_VSCROLL);
    SetFocus(tree);
    Press(VK_END);
    // The first End selects the topmost item, because nothing was selected; the second goes to the
    // last.
    Press(VK_END);
    EXPECT_EQ(Next(TVGN_CARET), last);
    EXPECT_EQ(ItemAt(50, 80), last);
    Press(VK_HOME);
    EXPECT_EQ(ItemAt(50, 5), Next(TVGN_ROOT));

    const HTREEITEM second = Next(TVGN_NEXT, Next(TVGN_ROOT));
    SendMessageW(tree, WM_VSCROLL, SB_LINEDOWN, 0);
    EXPECT_EQ(ItemAt(50, 5), second);
    // One turn down and one back end where they began, and scrolling leaves the selection where it
    // was.
    for (const int down : {1, -1}) TurnWheel(tree, 50, 5, down);
    EXPECT_EQ(ItemAt(50, 5), second);
    EXPECT_EQ(Next(TVGN_CARET), Next(TVGN_ROOT));
}
