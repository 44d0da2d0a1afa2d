#include "ui/framework/controls/NumericRangeValidators.h"

#include <limits>

#include "dtm/runtime/Conversions.h"
#include "dtm/runtime/StringUtilities.h"
#include "platform/system/FormatText.h"

namespace {

std::wstring GetText(ITextResource* texts, LONG id) {
    return texts ? texts->GetText(id) : L"";
}

// Puts the value in the place of the name, which stands in braces.
std::wstring Fill(const std::wstring& text, const std::wstring& name, const std::wstring& value) {
    return CStringUtilities::Replace(text, L"{" + name + L"}", value);
}

std::wstring GetRangeText(ITextResource* texts, const std::wstring& min, const std::wstring& max) {
    return Fill(Fill(GetText(texts, UIText::OutsideRange), L"min", min), L"max", max);
}

LONGLONG ParseSigned(const std::wstring& text, int) {
    return CConversions::to_int64(text);
}

ULONGLONG ParseUnsigned(const std::wstring& text, int) {
    return CConversions::to_uint64(text);
}

ULONG ParseInRadix(const std::wstring& text, int radix) {
    return CConversions::to_unsigned_long(text, radix);
}

}  // namespace

// --- whole numbers ---

template <class T>
TValidatorNumericRange<T>::TValidatorNumericRange(Parse parse, int radix, const std::wstring& min,
                                                  const std::wstring& max, const std::wstring& step,
                                                  ITextResource* texts)
    : parse_(parse),
      radix_(radix),
      min_(min.empty() ? std::numeric_limits<T>::min() : parse(min, 0)),
      max_(max.empty() ? std::numeric_limits<T>::max() : parse(max, 0)),
      step_(step.empty() ? 0 : parse(step, 0)),
      texts_(texts) {}

template <class T>
bool TValidatorNumericRange<T>::Validate(const _variant_t& value) {
    message_.clear();
    try {
        const T number = parse_(_bstr_t(value).str(), radix_);
        if (number < min_ || number > max_) {
            message_ = GetRangeText(texts_, CConversions::to_string(min_), CConversions::to_string(max_));
        } else if (step_ > 0 && number % step_ != 0) {
            message_ = Fill(GetText(texts_, UIText::NotDivisible), L"step", CConversions::to_string(step_));
        } else {
            return true;
        }
    } catch (...) {
        message_ = GetText(texts_, UIText::NoWholeNumber);
    }
    return false;
}

CValidatorNumericRange::CValidatorNumericRange(const std::wstring& min, const std::wstring& max,
                                               const std::wstring& step, ITextResource* texts)
    : TValidatorNumericRange(&ParseSigned, 10, min, max, step, texts) {}

CValidatorNumericRangeUnsigned::CValidatorNumericRangeUnsigned(const std::wstring& min,
                                                               const std::wstring& max,
                                                               const std::wstring& step, ITextResource* texts)
    : TValidatorNumericRange(&ParseUnsigned, 10, min, max, step, texts) {}

CValidatorNumericRangeBase2::CValidatorNumericRangeBase2(const std::wstring& min, const std::wstring& max,
                                                         ITextResource* texts)
    : TValidatorNumericRange(&ParseInRadix, 2, min, max, {}, texts) {}

CValidatorNumericRangeBase16::CValidatorNumericRangeBase16(const std::wstring& min, const std::wstring& max,
                                                           ITextResource* texts)
    : TValidatorNumericRange(&ParseInRadix, 16, min, max, {}, texts) {}

// --- floating point ---

bool CValidatorNumericRange_double::Validate(const _variant_t& value) {
    constexpr double tolerance = 0.00001;  // limits come as rounded texts
    message_.clear();
    try {
        const double number = CConversions::to_double(_bstr_t(value).str());
        if (number >= min_ - tolerance && number <= max_ + tolerance) return true;
        message_ = GetRangeText(texts_, FormatText(format_.c_str(), min_), FormatText(format_.c_str(), max_));
    } catch (...) {
        message_ = GetText(texts_, UIText::NoFloatingNumber);
    }
    return false;
}
