#pragma once

#include <string>

#include "dtm/object/IPersistence.h"

// An item of the data set that holds one text.
class CStringObject : public IPersistence {
public:
    void LoadFromXML(const std::wstring& text) override {
        text_ = text;
        modified_ = false;
    }
    std::wstring WriteToXML() override { return text_; }
    bool IsModified() override { return modified_; }
    void ClearModified() override { modified_ = false; }

    void SetString(const std::wstring& text) {
        if (text == text_) return;
        text_ = text;
        modified_ = true;
    }
    std::wstring GetString() const { return text_; }

private:
    std::wstring text_;
    bool modified_ = true;
};
