#pragma once

#include <memory>
#include <string>
#include <vector>

#include "ui/framework/IApplicationView.h"

// The layout managers that a GenericView may name.

class CLayoutManagerBase : public ILayoutManager {
public:
    void AddItem(ILayoutItem* item) override;
    void SetViewLayout(IApplicationViewLayout* view) override { view_ = view; }

protected:
    std::vector<ILayoutItem*> items_;
    IApplicationViewLayout* view_ = nullptr;
};

// Leaves every item where it is.
class CDummyLayout : public CLayoutManagerBase {
public:
    void Arrange() override;

private:
    SIZE extent_ = {};  // never gets smaller
};

// Rows below each other. Neighbours of the same group share one.
class CSingleColumnLayout : public CLayoutManagerBase {
public:
    void Arrange() override;
};

class CLayoutManagerFactory {
public:
    // "SingleColumnLayout" or "DummyLayout"; null for any other name.
    static std::unique_ptr<ILayoutManager> CreateLayoutManager(const std::wstring& name,
                                                               IApplicationViewLayout* view);
};
