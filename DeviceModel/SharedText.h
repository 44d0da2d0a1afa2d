#pragma once

#include <string>

// A text of which the process keeps one copy for all who have the same. It is for names and text keys: they
// come from the tables of the device models, each data set of each DTM has them, and so there is never a
// large number of different ones. The copies stay.
class CSharedText {
public:
    CSharedText(const std::wstring& text = {});
    CSharedText(const wchar_t* text) : CSharedText(std::wstring(text)) {}

    const std::wstring& Get() const { return *text_; }
    operator const std::wstring&() const { return *text_; }
    bool operator==(const CSharedText&) const = default;

private:
    const std::wstring* text_;
};
