#pragma once

#include <compare>
#include <string>
#include <string_view>
#include <utility>

#include "platform/system/Types.h"

// A length-counted text that may hold zeros. Null and empty mean the same everywhere.
using BSTR = wchar_t*;

BSTR SysAllocString(const wchar_t* text);  // null for null
BSTR SysAllocStringLen(const wchar_t* text, UINT length);
void SysFreeString(BSTR text);
UINT SysStringLen(BSTR text);  // characters

inline std::wstring_view BstrView(BSTR text) {
    return text ? std::wstring_view(text, SysStringLen(text)) : L"";
}

// A text with a shared count: copies on two threads are safe, assigning to one object is not. It is also
// thrown and caught as an error text.
class _bstr_t {
public:
    _bstr_t() = default;
    _bstr_t(const wchar_t* text);
    _bstr_t(const char* utf8);
    _bstr_t(std::wstring_view text);
    _bstr_t(const std::wstring& text) : _bstr_t(std::wstring_view(text)) {}
    _bstr_t(BSTR text, bool copy);  // false: takes the text over
    _bstr_t(const _bstr_t& other);
    _bstr_t(_bstr_t&& other) noexcept : text_(std::exchange(other.text_, nullptr)) {}
    ~_bstr_t() { Attach(nullptr); }

    _bstr_t& operator=(_bstr_t other) noexcept {
        std::swap(text_, other.text_);
        return *this;
    }

    operator const wchar_t*() const { return c_str(); }
    const wchar_t* c_str() const { return text_ ? text_ : L""; }  // never null
    std::wstring_view view() const { return BstrView(text_); }
    std::wstring str() const { return std::wstring(view()); }
    UINT length() const { return SysStringLen(text_); }
    bool operator!() const { return length() == 0; }

    // The text as an argument of a call; valid as long as this object keeps it.
    BSTR GetBSTR() const { return text_; }
    // For an out argument: forgets the text it had.
    BSTR* GetAddress();
    // A new text that the caller frees.
    BSTR copy() const;
    void Attach(BSTR text);

    _bstr_t& operator+=(const _bstr_t& text);
    friend _bstr_t operator+(const _bstr_t& a, const _bstr_t& b);
    friend bool operator==(const _bstr_t& a, const _bstr_t& b) { return a.view() == b.view(); }
    friend auto operator<=>(const _bstr_t& a, const _bstr_t& b) { return a.view() <=> b.view(); }
    friend bool operator==(const _bstr_t& a, const wchar_t* b) { return a.view() == (b ? b : L""); }

private:
    BSTR text_ = nullptr;  // counts the objects that share it
};
