#pragma once

#include <mutex>
#include <string>

#include "dtm/object/IPersistence.h"

// An item of the data set that holds one text. Usable from any thread.
class CStringObject : public IPersistence {
public:
    void LoadFromXML(const std::wstring& text) override {
        std::lock_guard lock(lock_);
        text_ = text;
        modified_ = false;
    }
    std::wstring WriteToXML() override { return GetString(); }
    bool IsModified() override {
        std::lock_guard lock(lock_);
        return modified_;
    }
    void ClearModified() override {
        std::lock_guard lock(lock_);
        modified_ = false;
    }

    void SetString(const std::wstring& text) {
        std::lock_guard lock(lock_);
        if (text == text_) return;
        text_ = text;
        modified_ = true;
    }
    std::wstring GetString() const {
        std::lock_guard lock(lock_);
        return text_;
    }

private:
    mutable std::mutex lock_;  // for the members below; nothing is called inside it
    std::wstring text_;
    bool modified_ = true;
};
