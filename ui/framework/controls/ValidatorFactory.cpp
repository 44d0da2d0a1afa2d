/*
 * Turns the Validator child of a control's XML element into a validator object. Create reads the
 * type and the limits as text and picks a class by the type; a type it does not know goes to the
 * custom factory. CreateValidator wraps it and turns an exception into null, so a caller sees the
 * same result for a control without a validator and for one that could not be read.
 */
#include "ui/framework/controls/ValidatorFactory.h"

#include <limits>

#include "dtm/runtime/Conversions.h"
#include "ui/framework/GlobalUtilities.h"
#include "ui/framework/controls/NumericRangeValidators.h"

namespace {

std::unique_ptr<IValidator> Create(IXMLDOMNode* control, ITextResource* texts,
                                   ICustomValidatorFactory* customFactory) {
    const IXMLDOMNodePtr element = control->selectSingleNode(L"./Validator");
    if (!element) return nullptr;
    const std::wstring type = CGlobalUtilities::GetNodeValue(element, L"./@type");
    const std::wstring min = CGlobalUtilities::GetNodeValue(element, L"./@min");
    const std::wstring max = CGlobalUtilities::GetNodeValue(element, L"./@max");
    const std::wstring step = CGlobalUtilities::GetNodeValue(element, L"./@step");

    if (type == L"numericRange") {
        // The edit format outranks the type: a "%b" control gets the base 2 validator, and its
        // step and valueType are not used.
        if (CGlobalUtilities::GetNodeValue(control, L"./@editFormat") == L"%b") {
            return std::make_unique<CValidatorNumericRangeBase2>(min, max, texts);
        }
        const std::wstring valueType = CGlobalUtilities::GetNodeValue(control, L"./@valueType");
        // A prefix test, so "EUInt8" and "EUInt32" both match, while "EInt16" gets the validator
        // below.
        if (valueType.starts_with(L"EUInt")) {
            return std::make_unique<CValidatorNumericRangeUnsigned>(min, max, step, texts);
        }
        return std::make_unique<CValidatorNumericRange>(min, max, step, texts);
    }
    if (type == L"numericRange_double") {
        constexpr double infinity = std::numeric_limits<double>::infinity();
        // An empty limit leaves its side open: an empty min with max="100" accepts from minus
        // infinity to 100.
        return std::make_unique<CValidatorNumericRange_double>(
            min.empty() ? -infinity : CConversions::to_double(min),
            max.empty() ? infinity : CConversions::to_double(max), texts);
    }
    if (type == L"numericRange_Hexa" || type == L"numericRange_hex") {
        return std::make_unique<CValidatorNumericRangeBase16>(min, max, texts);
    }
    if (type == L"numericRange_bin") return std::make_unique<CValidatorNumericRangeBase2>(min, max, texts);
    return customFactory ? customFactory->CreateValidator(control, texts) : nullptr;
}

}  // namespace

std::unique_ptr<IValidator> CValidatorFactory::CreateValidator(
    IXMLDOMNode* control, ITextResource* texts, ICustomValidatorFactory* customFactory) noexcept {
    try {
        return Create(control, texts, customFactory);
    } catch (...) {  // the DTM checks the value all the same
        return nullptr;
    }
}
