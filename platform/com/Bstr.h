#pragma once

#include <compare>
#include <memory>
#include <string>
#include <string_view>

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

    operator const wchar_t*() const { return c_str(); }
    const wchar_t* c_str() const;  // never null
    std::wstring_view view() const;
    std::wstring str() const { return std::wstring(view()); }
    UINT length() const;
    bool operator!() const { return length() == 0; }

    // The text as an argument of a call; valid as long as this object keeps it.
    BSTR GetBSTR() const;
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
    struct Holder;
    std::shared_ptr<Holder> holder_;
};
