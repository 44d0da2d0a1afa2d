/*
 * Checks variant conversions against a table, then the rules for truth values, exceptions and
 * ownership. The table covers both success and failure, and each row starts from a target with a
 * known value, which shows whether a failed conversion has touched it.
 */
#include "platform/com/Variant.h"

#include <gtest/gtest.h>

#include "platform/com/ComError.h"

namespace {

// Sets the type and leaves the value zero, which suits VT_NULL, a type without a value.
_variant_t Of(VARTYPE type) {
    _variant_t value;
    value.vt = type;
    return value;
}

const _variant_t null = Of(VT_NULL);
const _variant_t empty;

// One row: convert `from` to `type`, expect `result`, and on success a value equal to `to`. Rows
// that fail carry `empty` as a filler, which is not compared.
struct Conversion {
    _variant_t from;
    VARTYPE type;
    HRESULT result;
    _variant_t to;
};

TEST(VariantTest, ChangesTypes) {
    // The pairs 2.5 to 2 and 3.5 to 4 show that halves go to the even neighbour, and 2147483647
    // and 2147483648 lie on either side of the LONG limit. The date rows count from 30 December
    // 1899, so 1 January 1900 is 2.
    const Conversion conversions[] = {
        {empty, VT_BSTR, S_OK, L""},
        {L"", VT_EMPTY, S_OK, empty},
        {empty, VT_I4, S_OK, LONG{0}},
        {null, VT_BSTR, DISP_E_TYPEMISMATCH, empty},
        {null, VT_I4, DISP_E_TYPEMISMATCH, empty},

        {L" -12 ", VT_I4, S_OK, LONG{-12}},
        {L"+7", VT_I4, S_OK, LONG{7}},
        {L"2.5", VT_I4, S_OK, LONG{2}},
        {L"3.5", VT_I4, S_OK, LONG{4}},
        {L"2147483647", VT_I4, S_OK, LONG{2147483647}},
        {L"2147483648", VT_I4, DISP_E_OVERFLOW, empty},
        {L"1e300", VT_I4, DISP_E_OVERFLOW, empty},
        {L"", VT_I4, DISP_E_TYPEMISMATCH, empty},
        {L"12x", VT_I4, DISP_E_TYPEMISMATCH, empty},
        {L"nan", VT_R8, DISP_E_TYPEMISMATCH, empty},
        {L"1.25", VT_R8, S_OK, 1.25},
        {L"-1", VT_UI4, DISP_E_OVERFLOW, empty},

        {LONG{-5}, VT_BSTR, S_OK, L"-5"},
        {0.1, VT_BSTR, S_OK, L"0.1"},
        {1e20, VT_BSTR, S_OK, L"1E+20"},
        {_variant_t(LONG{300}), VT_UI1, DISP_E_OVERFLOW, empty},
        {_variant_t(-2.5), VT_I4, S_OK, LONG{-2}},

        {true, VT_I4, S_OK, LONG{-1}},
        {true, VT_BSTR, S_OK, L"-1"},
        {L"True", VT_BOOL, S_OK, true},
        {L"0", VT_BOOL, S_OK, false},
        {LONG{1}, VT_BOOL, S_OK, true},
        {LONG{5}, VT_DISPATCH, DISP_E_TYPEMISMATCH, empty},

        {L"1899-12-31 12:00:00", VT_DATE, S_OK, _variant_t(1.5, VT_DATE)},
        {L"1/1/1900", VT_DATE, S_OK, _variant_t(2.0, VT_DATE)},
        {L"01.01.1900", VT_DATE, S_OK, _variant_t(2.0, VT_DATE)},
        {L"2024-02-30", VT_DATE, DISP_E_TYPEMISMATCH, empty},
        {_variant_t(1.5, VT_DATE), VT_BSTR, S_OK, L"1899-12-31 12:00:00"},
        {L"2.5", VT_CY, S_OK, _variant_t(2.5, VT_CY)},
    };
    for (const Conversion& conversion : conversions) {
        SCOPED_TRACE(testing::Message() << "from type " << conversion.from.vt << " to " << conversion.type);
        // 99 appears as no expected result, so finding it after a failure means that the target
        // was left alone.
        _variant_t target(LONG{99});
        ASSERT_EQ(VariantChangeType(&target, &conversion.from, 0, conversion.type), conversion.result);
        if (FAILED(conversion.result)) {
            EXPECT_EQ(target.lVal, 99) << "a failure leaves the target alone";
            continue;
        }
        EXPECT_EQ(target.vt, conversion.type);
        // Texts are compared as texts, so that "0.1" and "0.10" would differ; the other types are
        // compared as doubles. An empty result has no value to compare.
        if (target.vt == VT_BSTR) {
            EXPECT_EQ(BstrView(target.bstrVal), BstrView(conversion.to.bstrVal));
        } else if (target.vt != VT_EMPTY) {
            EXPECT_EQ(static_cast<double>(target), static_cast<double>(conversion.to));
        }
    }
}

TEST(VariantTest, OnlyMinusOneIsTrue) {
    _variant_t value(true);
    EXPECT_TRUE(static_cast<bool>(value));
    // Writes the member directly, since ToVariantBool would turn a true value into -1.
    value.boolVal = 1;
    EXPECT_FALSE(static_cast<bool>(value));
}

TEST(VariantTest, AConversionThatFailsRaises) {
    try {
        (void)static_cast<_bstr_t>(null);
        // Reached if the conversion returns normally; without it the test would pass although
        // nothing was raised.
        FAIL() << "no exception";
    } catch (const _com_error& error) {
        EXPECT_EQ(error.Error(), DISP_E_TYPEMISMATCH);
    }
}

TEST(VariantTest, OwnsItsText) {
    _variant_t value(L"a");
    const _variant_t copy = value;
    _variant_t moved = std::move(value);
    EXPECT_EQ(value.vt, VT_EMPTY);
    // Different pointers show that the copy has a string of its own, while the move took over the
    // first one.
    EXPECT_NE(copy.bstrVal, moved.bstrVal);
    moved = moved;
    EXPECT_EQ(static_cast<_bstr_t>(moved), L"a");
    // The detached variant is a plain struct without a destructor, so its string must be cleared
    // by hand.
    VARIANT detached = moved.Detach();
    EXPECT_EQ(VariantClear(&detached), S_OK);
}

}  // namespace
