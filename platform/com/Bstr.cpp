/*
 * Allocates length-counted texts with a header in front of the characters and lets several _bstr_t
 * objects share one block. Constructors that take characters allocate a block with one owner, or
 * hold null for an empty text. Copying an object raises the count, and Attach is where an object
 * gives up its share and the last owner frees the block.
 */
#include "platform/com/Bstr.h"

#include <atomic>
#include <cstdlib>
#include <cstring>
#include <new>

#include "platform/system/Text.h"

// A BSTR points behind its header, as in memory: [length][owners][characters][0].
namespace {

struct Header {
    UINT length;
    std::atomic<UINT> owners;  // the _bstr_t objects that share the text
};

Header* HeaderOf(BSTR text) {
    return reinterpret_cast<Header*>(text) - 1;
}

BSTR Checked(BSTR text) {
    if (!text) throw std::bad_alloc();
    return text;
}

}  // namespace

BSTR SysAllocString(const wchar_t* text) {
    return text ? SysAllocStringLen(text, static_cast<UINT>(std::wcslen(text))) : nullptr;
}

BSTR SysAllocStringLen(const wchar_t* text, UINT length) {
    // The length is widened before the terminator is added, so with a 64-bit size_t a length of
    // 0xFFFFFFFF does not wrap to 0.
    const std::size_t size = sizeof(Header) + (std::size_t{length} + 1) * sizeof(wchar_t);
    // Without a source text the characters start as zeros, ready for the caller to fill.
    auto* header = static_cast<Header*>(text ? std::malloc(size) : std::calloc(1, size));
    if (!header) return nullptr;
    new (header) Header{length, 1};
    BSTR result = reinterpret_cast<BSTR>(header + 1);
    if (text) std::memcpy(result, text, length * sizeof(wchar_t));
    result[length] = 0;
    return result;
}

void SysFreeString(BSTR text) {
    if (text) std::free(HeaderOf(text));
}

UINT SysStringLen(BSTR text) {
    return text ? HeaderOf(text)->length : 0;
}

_bstr_t::_bstr_t(const wchar_t* text) : _bstr_t(std::wstring_view(text ? text : L"")) {}

_bstr_t::_bstr_t(const char* utf8) : _bstr_t(FromUtf8(utf8 ? utf8 : "")) {}

_bstr_t::_bstr_t(std::wstring_view text) {
    if (!text.empty()) Attach(Checked(SysAllocStringLen(text.data(), static_cast<UINT>(text.size()))));
}

_bstr_t::_bstr_t(BSTR text, bool copy) {
    // Goes through a view, so inner zeros survive and an empty text becomes null.
    if (copy)
        *this = _bstr_t(BstrView(text));
    else
        Attach(text);
}

_bstr_t::_bstr_t(const _bstr_t& other) : text_(other.text_) {
    if (text_) ++HeaderOf(text_)->owners;
}

BSTR* _bstr_t::GetAddress() {
    // Gives up just this object's share; other owners keep the old text.
    Attach(nullptr);
    return &text_;
}

BSTR _bstr_t::copy() const {
    return text_ ? Checked(SysAllocStringLen(text_, length())) : nullptr;
}

void _bstr_t::Attach(BSTR text) {
    BSTR old = std::exchange(text_, text);
    // Decrement and test are one atomic step, so of two threads letting go at once just one sees 0
    // and frees.
    if (old && --HeaderOf(old)->owners == 0) SysFreeString(old);
}

_bstr_t& _bstr_t::operator+=(const _bstr_t& text) {
    return *this = *this + text;
}

_bstr_t operator+(const _bstr_t& a, const _bstr_t& b) {
    std::wstring text(a.view());
    text += b.view();
    return _bstr_t(text);
}
