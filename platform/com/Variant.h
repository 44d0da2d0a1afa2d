#pragma once

#include "platform/com/Bstr.h"
#include "platform/com/Unknown.h"

using VARTYPE = WORD;
using VARIANT_BOOL = SHORT;
using DATE = double;

// Any other value than -1 is false on input.
inline constexpr VARIANT_BOOL VARIANT_TRUE = -1;
inline constexpr VARIANT_BOOL VARIANT_FALSE = 0;
constexpr VARIANT_BOOL ToVariantBool(bool value) {
    return value ? VARIANT_TRUE : VARIANT_FALSE;
}

enum : VARTYPE {
    VT_EMPTY = 0,
    VT_NULL = 1,
    VT_I2 = 2,
    VT_I4 = 3,
    VT_R4 = 4,
    VT_R8 = 5,
    VT_CY = 6,
    VT_DATE = 7,
    VT_BSTR = 8,
    VT_DISPATCH = 9,
    VT_ERROR = 10,
    VT_BOOL = 11,
    VT_UNKNOWN = 13,
    VT_I1 = 16,
    VT_UI1 = 17,
    VT_UI2 = 18,
    VT_UI4 = 19,
    VT_I8 = 20,
    VT_UI8 = 21,
    VT_INT = 22,
    VT_UINT = 23,
    VT_ARRAY = 0x2000,
    VT_BYREF = 0x4000,
};

struct CY {
    LONGLONG int64;  // ten-thousandths
};

struct VARIANT {
    VARTYPE vt = VT_EMPTY;
    union {
        LONGLONG llVal = 0;
        ULONGLONG ullVal;
        std::int8_t cVal;
        BYTE bVal;
        SHORT iVal;
        USHORT uiVal;
        LONG lVal;
        ULONG ulVal;
        INT intVal;
        UINT uintVal;
        float fltVal;
        double dblVal;
        DATE date;
        VARIANT_BOOL boolVal;
        HRESULT scode;
        CY cyVal;
        BSTR bstrVal;
        IUnknown* punkVal;
        IDispatch* pdispVal;
    };
};

HRESULT VariantClear(VARIANT* value);
HRESULT VariantCopy(VARIANT* target, const VARIANT* source);
// VT_EMPTY becomes "" and "" may become VT_EMPTY; VT_NULL becomes nothing else. Text to a number takes signs
// and blanks and rounds; else DISP_E_TYPEMISMATCH or DISP_E_OVERFLOW.
HRESULT VariantChangeType(VARIANT* target, const VARIANT* source, WORD flags, VARTYPE type);

// Owns its value. Conversions that fail raise _com_error.
class _variant_t : public VARIANT {
public:
    _variant_t() = default;
    _variant_t(const VARIANT& value);
    _variant_t(const _variant_t& value) : _variant_t(static_cast<const VARIANT&>(value)) {}
    _variant_t(_variant_t&& value) noexcept;
    _variant_t(LONG value, VARTYPE type = VT_I4);
    _variant_t(double value, VARTYPE type = VT_R8);
    _variant_t(bool value);
    _variant_t(const wchar_t* text);
    _variant_t(const _bstr_t& text);
    _variant_t(IUnknown* object, bool addReference = true);
    _variant_t(IDispatch* object, bool addReference = true);
    ~_variant_t();

    _variant_t& operator=(const VARIANT& value);
    _variant_t& operator=(const _variant_t& value) { return *this = static_cast<const VARIANT&>(value); }
    _variant_t& operator=(_variant_t&& value) noexcept;

    operator _bstr_t() const;
    operator LONG() const;
    operator double() const;
    operator bool() const;

    void Clear();
    void ChangeType(VARTYPE type);
    // For an out argument: forgets the value it had.
    VARIANT* GetAddress();
    // Hands the value over to the caller.
    VARIANT Detach();
};
