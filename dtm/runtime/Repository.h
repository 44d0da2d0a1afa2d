#pragma once

#include <atomic>
#include <map>
#include <mutex>
#include <string>

#include "dtm/runtime/StreamWrapper.h"

// Named values that are stored with the data set. Usable from any thread.
class IRepository {
public:
    virtual ~IRepository() = default;

    virtual void SetItem(const std::wstring& name, const VARIANT& value) = 0;
    virtual _variant_t GetItem(const std::wstring& name) = 0;  // throws for an unknown name
    virtual void Save(CStreamWrapper& stream) = 0;
    // Adds the stored items. After a failure those read so far stay, and the repository counts as modified.
    virtual void Load(CStreamWrapper& stream) = 0;
    // True for a new repository, after SetItem and until Load or ClearModified.
    virtual bool IsModified() = 0;
    virtual void ClearModified() = 0;
};

// In the stream: the number of items (32 bits), then for each, ordered by name, its name and its value.
class CRepository : public IRepository {
public:
    void SetItem(const std::wstring& name, const VARIANT& value) override;
    _variant_t GetItem(const std::wstring& name) override;
    void Save(CStreamWrapper& stream) override;
    void Load(CStreamWrapper& stream) override;
    bool IsModified() override { return isModified_; }
    void ClearModified() override { isModified_ = false; }

private:
    using Items = std::map<std::wstring, _variant_t>;

    Items GetItems();

    std::mutex lock_;  // for items_; nothing is written or read inside it
    Items items_;
    std::atomic<bool> isModified_ = true;
};
