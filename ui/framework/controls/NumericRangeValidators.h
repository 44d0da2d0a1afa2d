#pragma once

#include <string>

#include "ui/framework/ITextResource.h"
#include "ui/framework/IValidator.h"

// Validators of numbers: between two limits, and for whole numbers a multiple of a step. An empty limit is
// that of the type. Limits that cannot be read throw.

template <class T>
class TValidatorNumericRange : public IValidator {
public:
    bool Validate(const _variant_t& value) override;
    std::wstring GetMessage() override { return message_; }

protected:
    using Parse = T (*)(const std::wstring& text, int radix);

    // The user writes in this radix. Limits may begin with "0x" or "0" where the radix is not 10.
    TValidatorNumericRange(Parse parse, int radix, const std::wstring& min, const std::wstring& max,
                           const std::wstring& step, ITextResource* texts);

private:
    const Parse parse_;
    const int radix_;
    const T min_;
    const T max_;
    const T step_;  // 0: any
    ITextResource* const texts_;
    std::wstring message_;
};

class CValidatorNumericRange : public TValidatorNumericRange<LONGLONG> {
public:
    CValidatorNumericRange(const std::wstring& min, const std::wstring& max, const std::wstring& step,
                           ITextResource* texts);
};

class CValidatorNumericRangeUnsigned : public TValidatorNumericRange<ULONGLONG> {
public:
    CValidatorNumericRangeUnsigned(const std::wstring& min, const std::wstring& max, const std::wstring& step,
                                   ITextResource* texts);
};

class CValidatorNumericRangeBase2 : public TValidatorNumericRange<ULONG> {
public:
    CValidatorNumericRangeBase2(const std::wstring& min, const std::wstring& max, ITextResource* texts);
};

class CValidatorNumericRangeBase16 : public TValidatorNumericRange<ULONG> {
public:
    CValidatorNumericRangeBase16(const std::wstring& min, const std::wstring& max, ITextResource* texts);
};

class CValidatorNumericRange_double : public IValidator {
public:
    // `format` is how the limits are written in messages.
    CValidatorNumericRange_double(double min, double max, ITextResource* texts, std::wstring format = L"%g")
        : min_(min), max_(max), texts_(texts), format_(std::move(format)) {}

    bool Validate(const _variant_t& value) override;
    std::wstring GetMessage() override { return message_; }

private:
    const double min_;
    const double max_;
    ITextResource* const texts_;
    const std::wstring format_;
    std::wstring message_;
};
