#pragma once

#include <string>

// One of the values that a parameter can have.
class CChoice {
public:
    CChoice() = default;  // the empty one: no choice at all
    explicit CChoice(std::wstring caption, std::wstring tag = {})
        : caption_(std::move(caption)), tag_(std::move(tag)), isEmpty_(false) {}

    const std::wstring& GetCaption() const { return caption_; }
    const std::wstring& GetTag() const { return tag_; }  // the value as the DTM knows it
    bool IsEmpty() const { return isEmpty_; }

    friend bool operator==(const CChoice& a, const CChoice& b) {
        return a.caption_ == b.caption_ && a.tag_ == b.tag_;
    }

private:
    std::wstring caption_;
    std::wstring tag_;
    bool isEmpty_ = true;
};
