#include "platform/com/Bstr.h"

#include <cstdlib>
#include <cstring>
#include <new>

#include "platform/system/Text.h"

// A BSTR points behind its length, as in memory: [length][characters][0].
namespace {

struct Header {
    std::size_t length;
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
    const std::size_t size = sizeof(Header) + (std::size_t{length} + 1) * sizeof(wchar_t);
    auto* header = static_cast<Header*>(text ? std::malloc(size) : std::calloc(1, size));
    if (!header) return nullptr;
    header->length = length;
    BSTR result = reinterpret_cast<BSTR>(header + 1);
    if (text) std::memcpy(result, text, length * sizeof(wchar_t));
    result[length] = 0;
    return result;
}

void SysFreeString(BSTR text) {
    if (text) std::free(HeaderOf(text));
}

UINT SysStringLen(BSTR text) {
    return text ? static_cast<UINT>(HeaderOf(text)->length) : 0;
}

struct _bstr_t::Holder {
    explicit Holder(BSTR owned) : text(owned) {}
    ~Holder() { SysFreeString(text); }
    Holder(const Holder&) = delete;
    Holder& operator=(const Holder&) = delete;

    BSTR text;
};

_bstr_t::_bstr_t(const wchar_t* text) : _bstr_t(std::wstring_view(text ? text : L"")) {}

_bstr_t::_bstr_t(const char* utf8) : _bstr_t(FromUtf8(utf8 ? utf8 : "")) {}

_bstr_t::_bstr_t(std::wstring_view text) {
    if (!text.empty()) Attach(Checked(SysAllocStringLen(text.data(), static_cast<UINT>(text.size()))));
}

_bstr_t::_bstr_t(BSTR text, bool copy) {
    if (copy)
        *this = _bstr_t(BstrView(text));
    else
        Attach(text);
}

const wchar_t* _bstr_t::c_str() const {
    return holder_ && holder_->text ? holder_->text : L"";
}

std::wstring_view _bstr_t::view() const {
    return BstrView(GetBSTR());
}

UINT _bstr_t::length() const {
    return SysStringLen(GetBSTR());
}

BSTR _bstr_t::GetBSTR() const {
    return holder_ ? holder_->text : nullptr;
}

BSTR* _bstr_t::GetAddress() {
    holder_ = std::make_shared<Holder>(nullptr);
    return &holder_->text;
}

BSTR _bstr_t::copy() const {
    BSTR text = GetBSTR();
    return text ? Checked(SysAllocStringLen(text, SysStringLen(text))) : nullptr;
}

void _bstr_t::Attach(BSTR text) {
    holder_ = text ? std::make_shared<Holder>(text) : nullptr;
}

_bstr_t& _bstr_t::operator+=(const _bstr_t& text) {
    return *this = *this + text;
}

_bstr_t operator+(const _bstr_t& a, const _bstr_t& b) {
    std::wstring text(a.view());
    text += b.view();
    return _bstr_t(text);
}
