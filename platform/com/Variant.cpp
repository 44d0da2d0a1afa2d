/*
 * Converts, copies and clears variants, and builds the owning _variant_t on those three functions.
 * A conversion reads the source as a Number or as text and stores it in a target whose type is
 * already set, so there is no routine for each pair of types. VariantChangeType works on a local
 * variant and replaces the target last, which leaves the target untouched on failure and lets
 * source and target be the same variant. The free functions return an HRESULT; where _variant_t
 * has to report a failure, Check raises it as an exception.
 */
#include "platform/com/Variant.h"

#include <cmath>
#include <limits>
#include <optional>
#include <type_traits>
#include <utility>

#include "platform/com/ComPtr.h"
#include "platform/com/VariantDate.h"
#include "platform/system/Number.h"
#include "platform/system/Text.h"

namespace {

constexpr double currencyUnit = 10000;

// A value on its way from one type to another. Whole numbers stay exact.
struct Number {
    // Tells which member counts: `whole` for the first two kinds, `real` for the last. The split
    // between signed and unsigned is needed because a double cannot hold each 64-bit number
    // exactly.
    enum Kind { Signed, Unsigned, Real } kind;
    LONGLONG whole = 0;  // the bits of an unsigned one, too
    double real = 0;

    static Number Of(LONGLONG value) { return {Signed, value, 0}; }
    static Number OfUnsigned(ULONGLONG value) { return {Unsigned, static_cast<LONGLONG>(value), 0}; }
    static Number OfReal(double value) { return {Real, 0, value}; }

    double AsReal() const {
        if (kind == Real) return real;
        // An unsigned number has to be cast back first; otherwise one from 2^63 upwards would come
        // out negative.
        return kind == Signed ? static_cast<double>(whole)
                              : static_cast<double>(static_cast<ULONGLONG>(whole));
    }
    bool IsZero() const { return kind == Real ? real == 0 : whole == 0; }
};

bool IsText(VARTYPE type) {
    return type == VT_BSTR;
}
bool IsObject(VARTYPE type) {
    return type == VT_DISPATCH || type == VT_UNKNOWN;
}

std::wstring_view Trimmed(std::wstring_view text) {
    constexpr const wchar_t* blanks = L" \t\r\n";
    const std::size_t first = text.find_first_not_of(blanks);
    // Text of blanks alone ends here; past this line a last non-blank character surely exists. For
    // " -12 " the first is at 1 and the last at 3, which gives a length of 3.
    if (first == text.npos) return {};
    return text.substr(first, text.find_last_not_of(blanks) - first + 1);
}

// Tries the exact readings before the inexact one, and each has to use up the whole text, so "12x"
// is no number. `number` is written on success only.
HRESULT ParseNumber(std::wstring_view text, Number& number) {
    text = Trimmed(text);
    if (text.empty()) return DISP_E_TYPEMISMATCH;
    if (const auto whole = ParseInt64(text);
        whole.length == text.size() && whole.error == NumberError::None) {
        number = Number::Of(whole.value);
        return S_OK;
    }
    // Reached by whole numbers above the signed range. 18446744073709551615 stays exact here,
    // while as a double it would become 2^64 and no longer fit VT_UI8. Negative text skips this
    // and is read as a double.
    if (text.front() != L'-') {
        const auto whole = ParseUnsignedInt64(text);
        if (whole.length == text.size() && whole.error == NumberError::None) {
            number = Number::OfUnsigned(whole.value);
            return S_OK;
        }
    }
    const auto real = ParseDouble(text);
    if (real.length != text.size() || real.error == NumberError::NoNumber) return DISP_E_TYPEMISMATCH;
    // Tested after the length, so text with trailing characters is a type mismatch even if its
    // number is too large.
    if (real.error == NumberError::OutOfRange) return DISP_E_OVERFLOW;
    number = Number::OfReal(real.value);
    return S_OK;
}

// The numeric meaning of every type but texts, objects and VT_ERROR.
std::optional<Number> NumberOf(const VARIANT& value) {
    switch (value.vt) {
        case VT_EMPTY: return Number::Of(0);
        case VT_I1: return Number::Of(value.cVal);
        case VT_I2: return Number::Of(value.iVal);
        // True counts as -1, not 1, and so becomes "-1" as text.
        case VT_BOOL: return Number::Of(value.boolVal == VARIANT_TRUE ? -1 : 0);
        case VT_I4:
        case VT_INT: return Number::Of(value.lVal);
        case VT_I8: return Number::Of(value.llVal);
        case VT_UI1: return Number::OfUnsigned(value.bVal);
        case VT_UI2: return Number::OfUnsigned(value.uiVal);
        case VT_UI4:
        case VT_UINT: return Number::OfUnsigned(value.ulVal);
        case VT_UI8: return Number::OfUnsigned(value.ullVal);
        case VT_R4: return Number::OfReal(value.fltVal);
        case VT_R8: return Number::OfReal(value.dblVal);
        case VT_DATE: return Number::OfReal(value.date);
        case VT_CY: return Number::OfReal(static_cast<double>(value.cyVal.int64) / currencyUnit);
        // VT_NULL ends up here too, which is why it converts to no other type.
        default: return std::nullopt;
    }
}

// Rounds halves to the even neighbour.
template <class T>
HRESULT Store(const Number& number, T& target) {
    if constexpr (std::is_floating_point_v<T>) {
        const double value = number.AsReal();
        // Infinities and NaN pass through as they are; a finite value beyond the range of a float
        // is refused instead of turning into infinity.
        if (std::isfinite(value) && std::abs(value) > std::numeric_limits<T>::max()) return DISP_E_OVERFLOW;
        target = static_cast<T>(value);
        return S_OK;
    } else {
        if (number.kind == Number::Real) {
            const double rounded = std::nearbyint(number.real);
            // One past the largest value, 2^31 for a LONG. For 64-bit types the largest value
            // itself has no exact double and would round up to this bound, letting 2^63 through.
            const double end =
                std::ldexp(1.0, std::numeric_limits<T>::digits);  // exact, unlike the largest value
            const double begin = std::is_signed_v<T> ? -end : 0;
            // Written as a negation so that NaN, for which both comparisons are false, is refused
            // as well. The test follows the rounding: 2147483647.5 rounds to 2147483648 and
            // overflows a LONG.
            if (!(rounded >= begin && rounded < end)) return DISP_E_OVERFLOW;
            target = static_cast<T>(rounded);
            return S_OK;
        }
        // The sign decides how the bits are read: -1 does not fit an unsigned type, though its
        // bits are those of the largest ULONGLONG.
        const bool fits = number.kind == Number::Signed
                              ? std::in_range<T>(number.whole)
                              : std::in_range<T>(static_cast<ULONGLONG>(number.whole));
        if (!fits) return DISP_E_OVERFLOW;
        target = static_cast<T>(number.whole);
        return S_OK;
    }
}

// Chooses the member by the type already set in `target`. A type without a numeric meaning, such
// as VT_NULL or an object, is a mismatch.
HRESULT StoreNumber(const Number& number, VARIANT& target) {
    switch (target.vt) {
        case VT_I1: return Store(number, target.cVal);
        case VT_I2: return Store(number, target.iVal);
        case VT_I4:
        case VT_INT: return Store(number, target.lVal);
        case VT_I8: return Store(number, target.llVal);
        case VT_UI1: return Store(number, target.bVal);
        case VT_UI2: return Store(number, target.uiVal);
        case VT_UI4:
        case VT_UINT: return Store(number, target.ulVal);
        case VT_UI8: return Store(number, target.ullVal);
        case VT_R4: return Store(number, target.fltVal);
        case VT_R8: return Store(number, target.dblVal);
        case VT_DATE: return Store(number, target.date);
        // Scaled before it is rounded, so the rounding falls on the ten-thousandth: 2.5 is stored
        // as 25000.
        case VT_CY: return Store(Number::OfReal(number.AsReal() * currencyUnit), target.cyVal.int64);
        case VT_BOOL: target.boolVal = ToVariantBool(!number.IsZero()); return S_OK;
        default: return DISP_E_TYPEMISMATCH;
    }
}

HRESULT TextOf(const VARIANT& value, std::wstring& text) {
    switch (value.vt) {
        case VT_EMPTY: return S_OK;
        // A float gets its own seven digits. With the fifteen used for a double below, 0.1 would
        // show as 0.100000001490116.
        case VT_R4: text = FormatText(L"%.7G", static_cast<double>(value.fltVal)); return S_OK;
        case VT_DATE: return DateToText(value.date, text) ? S_OK : DISP_E_OVERFLOW;
        default: break;
    }
    const std::optional<Number> number = NumberOf(value);
    if (!number) return DISP_E_TYPEMISMATCH;
    if (number->kind == Number::Real)
        text = FormatText(L"%.15G", number->real);
    else if (number->kind == Number::Signed)
        text = std::to_wstring(number->whole);
    else
        text = std::to_wstring(static_cast<ULONGLONG>(number->whole));
    return S_OK;
}

HRESULT FromText(std::wstring_view text, VARIANT& target) {
    // The text is not trimmed here, so a single blank does not become VT_EMPTY.
    if (target.vt == VT_EMPTY) return text.empty() ? S_OK : DISP_E_TYPEMISMATCH;
    // Text that is no date goes on to the number reading, so "1.5" gives the day with that number.
    if (target.vt == VT_DATE && TextToDate(Trimmed(text), target.date)) return S_OK;
    if (target.vt == VT_BOOL) {
        const _bstr_t word(Trimmed(text));
        if (_wcsicmp(word, L"True") == 0 || _wcsicmp(word, L"False") == 0) {
            target.boolVal = ToVariantBool(_wcsicmp(word, L"True") == 0);
            return S_OK;
        }
    }
    // A VT_BOOL target arrives here with numeric text: "0" is false and other numbers are true.
    Number number{};
    const HRESULT result = ParseNumber(text, number);
    return FAILED(result) ? result : StoreNumber(number, target);
}

// Fills `target`, whose type is set already, from a value of another type.
HRESULT Convert(const VARIANT& source, VARIANT& target) {
    // Text to text does not come here, because VariantChangeType copies when the types are equal.
    if (IsText(source.vt)) return FromText(BstrView(source.bstrVal), target);
    if (IsText(target.vt)) {
        std::wstring text;
        if (const HRESULT result = TextOf(source, text); FAILED(result)) return result;
        target.bstrVal = SysAllocStringLen(text.data(), static_cast<UINT>(text.size()));
        return target.bstrVal ? S_OK : E_OUTOFMEMORY;
    }
    if (IsObject(source.vt) && IsObject(target.vt)) {
        target.punkVal = nullptr;
        // A null object converts to a null object of the other type, without a query.
        if (!source.punkVal) return S_OK;
        void* object = nullptr;
        const IID& iid = target.vt == VT_DISPATCH ? IDispatch::iid : IUnknown::iid;
        // A successful query hands over a reference, which `target` then owns. The pointer is cast
        // back to the very interface that was asked for, since it came as void*.
        if (FAILED(source.punkVal->QueryInterface(iid, &object))) return DISP_E_TYPEMISMATCH;
        if (target.vt == VT_DISPATCH)
            target.pdispVal = static_cast<IDispatch*>(object);
        else
            target.punkVal = static_cast<IUnknown*>(object);
        return S_OK;
    }
    const std::optional<Number> number = NumberOf(source);
    return number ? StoreNumber(*number, target) : DISP_E_TYPEMISMATCH;
}

void Check(HRESULT result) {
    if (FAILED(result)) _com_raise_error(result);
}

// Converts into a temporary, so the caller's variant keeps its type; the temporary owns the result
// until it is detached or destroyed.
_variant_t As(const VARIANT& value, VARTYPE type) {
    _variant_t converted;
    Check(VariantChangeType(&converted, &value, 0, type));
    return converted;
}

}  // namespace

HRESULT VariantClear(VARIANT* value) {
    if (value->vt & (VT_ARRAY | VT_BYREF)) return DISP_E_BADVARTYPE;
    // The variant is emptied before its value is let go. Release may run other code that reaches
    // this variant, and that code then finds it empty rather than holding a dying object.
    const VARIANT old = std::exchange(*value, VARIANT());
    if (old.vt == VT_BSTR)
        SysFreeString(old.bstrVal);
    else if (IsObject(old.vt) && old.punkVal)
        old.punkVal->Release();
    return S_OK;
}

HRESULT VariantCopy(VARIANT* target, const VARIANT* source) {
    if (target == source) return S_OK;
    if (source->vt & (VT_ARRAY | VT_BYREF)) return DISP_E_BADVARTYPE;
    // The new string or reference is acquired before the target is cleared. Running out of memory
    // thus leaves the target intact, and clearing it cannot destroy an object that the copy still
    // needs.
    VARIANT copy = *source;
    if (copy.vt == VT_BSTR && copy.bstrVal) {
        // The length is passed along, so a text with zero characters inside is copied whole.
        copy.bstrVal = SysAllocStringLen(copy.bstrVal, SysStringLen(copy.bstrVal));
        if (!copy.bstrVal) return E_OUTOFMEMORY;
    } else if (IsObject(copy.vt) && copy.punkVal) {
        copy.punkVal->AddRef();
    }
    VariantClear(target);
    *target = copy;
    return S_OK;
}

HRESULT VariantChangeType(VARIANT* target, const VARIANT* source, WORD, VARTYPE type) {
    if ((source->vt | type) & (VT_ARRAY | VT_BYREF)) return DISP_E_BADVARTYPE;
    // Equal types take the copy path, which does not normalize: a VT_BOOL holding 1 still holds 1
    // afterwards.
    if (source->vt == type) return VariantCopy(target, source);
    VARIANT converted;
    converted.vt = type;
    // A failed conversion leaves nothing in `converted` that needs releasing, so returning at once
    // leaks nothing.
    if (const HRESULT result = Convert(*source, converted); FAILED(result)) return result;
    VariantClear(target);
    *target = converted;
    return S_OK;
}

_variant_t::_variant_t(const VARIANT& value) {
    Check(VariantCopy(this, &value));
}

_variant_t::_variant_t(_variant_t&& value) noexcept : VARIANT(value.Detach()) {}

_variant_t::_variant_t(LONG value, VARTYPE type) {
    lVal = value;
    vt = VT_I4;
    // Raises if the value does not fit, for example 300 as VT_UI1. The destructor does not run
    // then, but a number owns nothing.
    ChangeType(type);
}

_variant_t::_variant_t(double value, VARTYPE type) {
    dblVal = value;
    vt = VT_R8;
    ChangeType(type);
}

_variant_t::_variant_t(bool value) {
    boolVal = ToVariantBool(value);
    vt = VT_BOOL;
}

_variant_t::_variant_t(const wchar_t* text) : _variant_t(_bstr_t(text)) {}

_variant_t::_variant_t(const _bstr_t& text) {
    bstrVal = text.copy();
    vt = VT_BSTR;
}

_variant_t::_variant_t(IUnknown* object, bool addReference) {
    // Without addReference the variant takes over the caller's reference, and the destructor
    // releases it.
    if (object && addReference) object->AddRef();
    punkVal = object;
    vt = VT_UNKNOWN;
}

_variant_t::_variant_t(IDispatch* object, bool addReference) {
    if (object && addReference) object->AddRef();
    pdispVal = object;
    vt = VT_DISPATCH;
}

_variant_t::~_variant_t() {
    VariantClear(this);
}

_variant_t& _variant_t::operator=(const VARIANT& value) {
    Check(VariantCopy(this, &value));
    return *this;
}

_variant_t& _variant_t::operator=(_variant_t&& value) noexcept {
    // Moving a variant onto itself would otherwise clear the value before it could be detached.
    if (this != &value) {
        VariantClear(this);
        static_cast<VARIANT&>(*this) = value.Detach();
    }
    return *this;
}

_variant_t::operator _bstr_t() const {
    // Detach takes the string out of the temporary, which would free it otherwise; `false` makes
    // the _bstr_t adopt it without a copy.
    return _bstr_t(As(*this, VT_BSTR).Detach().bstrVal, false);
}
_variant_t::operator LONG() const {
    return As(*this, VT_I4).lVal;
}
_variant_t::operator double() const {
    return As(*this, VT_R8).dblVal;
}
_variant_t::operator bool() const {
    // A VT_BOOL must be exactly -1 to be true, while a number is first converted: LONG 1 gives
    // true, a boolVal of 1 gives false.
    return As(*this, VT_BOOL).boolVal == VARIANT_TRUE;
}

void _variant_t::Clear() {
    Check(VariantClear(this));
}

void _variant_t::ChangeType(VARTYPE type) {
    Check(VariantChangeType(this, this, 0, type));
}

VARIANT* _variant_t::GetAddress() {
    // Cleared first because the callee overwrites the variant without releasing what it held.
    Clear();
    return this;
}

VARIANT _variant_t::Detach() {
    // Leaves VT_EMPTY behind, so the destructor has nothing to free and the caller must clear the
    // result.
    return std::exchange(static_cast<VARIANT&>(*this), VARIANT());
}
