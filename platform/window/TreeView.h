#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "platform/window/FieldControl.h"
#include "platform/window/ImageList.h"
#include "platform/window/TreeViewMessages.h"

// The class "SysTreeView32": items below each other, of which one is selected.
class TreeView : public FieldControl {
public:
    explicit TreeView(HWND window);
    ~TreeView() override;

    LRESULT OnMessage(UINT message, WPARAM wParam, LPARAM lParam) override;

protected:
    void Paint(HDC dc) override;

private:
    struct Item {
        HTREEITEM handle = nullptr;
        Item* parent = nullptr;  // the topmost items' is the root, which is never shown
        std::vector<std::unique_ptr<Item>> children;
        std::wstring text;
        int image = 0;
        int selectedImage = 0;
        LPARAM parameter = 0;
        bool expanded = false;
    };

    Item* Find(HTREEITEM handle);  // null for a deleted one
    Item* Neighbour(Item& item, int distance) const;
    Item* GetNext(UINT what, HTREEITEM of);

    HTREEITEM Insert(const TVINSERTSTRUCTW& insertion);
    bool Delete(HTREEITEM handle);
    void DeleteAll();
    void Forget(const Item& item);
    static void Change(Item& item, const TVITEMW& values);
    static void Read(const Item& item, TVITEMW& values);

    void Select(Item* item);
    void Expand(Item& item, bool expand);
    bool OnKey(WPARAM key);
    void OnCharacter(wchar_t character);
    void Press(POINT point, bool isDoubleClick);

    // The items that are not folded away, from above.
    std::vector<Item*> Lines() const;
    int LineOf(const Item& item) const;  // -1 for one that is folded away
    int LineHeight() const;
    int VisibleLines() const;
    RECT PlaceOf(const Item& item, int line) const;  // of image and text
    RECT PlaceOfText(const Item& item, int line) const;
    Item* HitTest(TVHITTESTINFO& hit);
    // Measuring takes all items, so a change of one only notes that the layout is old; what depends on the
    // scroll bars settles it first.
    void ChangeLayout();
    void SettleLayout();
    void UpdateScrollBars();
    void ScrollTo(int line, int left);
    void Show(const Item& item);

    void PaintBranch(HDC dc, const Item& item, int line) const;

    Item root_;
    std::map<HTREEITEM, Item*> items_;
    std::uintptr_t lastHandle_ = 0;
    Item* selected_ = nullptr;
    HIMAGELIST images_ = nullptr;
    int first_ = 0;  // the first line that is seen
    int left_ = 0;   // how far it is scrolled to the right
    bool layoutIsOld_ = false;
};
