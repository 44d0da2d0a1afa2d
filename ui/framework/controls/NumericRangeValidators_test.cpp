#include "ui/framework/controls/NumericRangeValidators.h"

#include <gtest/gtest.h>

#include "dtm/runtime/ComApartment.h"
#include "platform/system/Text.h"
#include "ui/framework/GlobalUtilities.h"
#include "ui/framework/controls/ValidatorFactory.h"

namespace {

class EnglishTexts : public ITextResource {
public:
    std::wstring Translate(const std::wstring& key) override { return key; }
    std::wstring GetText(LONG id) override {
        switch (id) {
            case UIText::OutsideRange: return L"within {min} and {max}";
            case UIText::NotDivisible: return L"divisible by {step}";
            case UIText::NoWholeNumber: return L"no whole number";
            case UIText::NoFloatingNumber: return L"no floating number";
            default: return L"?";
        }
    }
};

std::unique_ptr<IValidator> MakeValidator(const std::wstring& attributes, const std::wstring& validator,
                                          ITextResource* texts) {
    const auto document =
        CGlobalUtilities::LoadXml(L"<C " + attributes + L"><Validator " + validator + L"/></C>");
    return CValidatorFactory::CreateValidator(document->GetdocumentElement(), texts, nullptr);
}

TEST(NumericRangeValidators, SayWhyANumberIsNotValid) {
    const ComApartment apartment;
    EnglishTexts texts;
    const struct {
        const wchar_t* control;
        const wchar_t* validator;
        const wchar_t* value;
        const wchar_t* message;  // empty: valid
    } cases[] = {
        {L"", L"type='numericRange' min='0' max='100' step='5'", L"15", L""},
        {L"", L"type='numericRange' min='0' max='100' step='5'", L"17", L"divisible by 5"},
        {L"", L"type='numericRange' min='0' max='100' step='5'", L"105", L"within 0 and 100"},
        {L"", L"type='numericRange' min='0' max='100' step='5'", L"1x", L"no whole number"},
        {L"", L"type='numericRange' min='-10' step='4'", L"-8", L""},
        {L"", L"type='numericRange' min='-10' step='4'", L"-6", L"divisible by 4"},
        {L"", L"type='numericRange' min='0'", L"-1", L"within 0 and 9223372036854775807"},
        {L"valueType='EUInt8'", L"type='numericRange' min='0'", L"-1", L"no whole number"},
        {L"editFormat='%b'", L"type='numericRange' max='0x0F'", L"1111", L""},
        {L"editFormat='%b'", L"type='numericRange' max='0x0F'", L"10000", L"within 0 and 15"},
        {L"editFormat='%b'", L"type='numericRange' max='0x0F'", L"2", L"no whole number"},
        {L"", L"type='numericRange_hex' max='255'", L"0xff", L""},
        {L"", L"type='numericRange_Hexa' max='255'", L"100", L"within 0 and 255"},
        {L"", L"type='numericRange_double' min='0' max='10'", L"10.000005", L""},
        {L"", L"type='numericRange_double' min='0' max='10'", L"10.1", L"within 0 and 10"},
        {L"", L"type='numericRange_double' min='0' max='10'", L"", L"no floating number"},
        {L"", L"type='numericRange_double'", L"-1e300", L""},
    };
    for (const auto& [control, validator, value, message] : cases) {
        SCOPED_TRACE(ToUtf8(std::wstring(validator) + L": " + value));
        const auto made = MakeValidator(control, validator, &texts);
        ASSERT_NE(made, nullptr);
        EXPECT_EQ(made->Validate(value), *message == 0);
        EXPECT_EQ(made->GetMessage(), message);
    }
    EXPECT_FALSE(MakeValidator(L"", L"type='numericRange' max='1'", nullptr)->Validate(L"2"));
    EXPECT_TRUE(MakeValidator(L"", L"type='numericRange' max='42'", nullptr)->Validate(LONG{42}));
}

TEST(NumericRangeValidators, AreNotMadeFromWhatCannotBeRead) {
    const ComApartment apartment;
    for (const wchar_t* validator :
         {L"type='numericRange' min='low'", L"type='numericRange_hex' min='-1'", L"type='other'", L""}) {
        EXPECT_EQ(MakeValidator(L"", validator, nullptr), nullptr) << validator;
    }
}

}  // namespace
