/*
 * Finds the texts of the user interface by asking a DTM on each call, with nothing cached. The
 * public methods all go through TryTranslate, which gives nothing when there is no source, the
 * call fails or the answer is just the marked key. They differ in what they then fall back on: the
 * marked key, the English table or the name itself.
 */
#include "ui/framework/areas/TextProvider.h"

#include <algorithm>

namespace {

// Used when the DTM has no text for the id. Placeholders such as {min} are returned as they stand.
constexpr struct {
    LONG id;
    const wchar_t* text;
} englishTexts[] = {
    {UIText::Connected, L"Connected"},
    {UIText::Disconnected, L"Disconnected"},
    {UIText::ValidModified, L"ValidModified"},
    {UIText::InvalidModified, L"InvalidModified"},
    {UIText::AllDataLoaded, L"AllDataLoaded"},
    {UIText::Default, L"Default"},
    {UIText::CommunicationInProgress, L"Communication with device is in progress"},
    {UIText::DataSet, L"Data set"},
    {UIText::DataSetLocked, L"Data set locked"},
    {UIText::Device, L"Device"},
    {UIText::DeviceLocked, L"Device locked"},
    {UIText::Failure, L"Failure"},
    {UIText::FunctionalCheck, L"Functional check"},
    {UIText::OffSpecification, L"Off specification"},
    {UIText::MaintenanceRequired, L"Maintenance required"},
    {UIText::Ok, L"OK"},
    {UIText::DiagnosisDeactivated, L"Diagnosis deactivated"},
    {UIText::UnknownValidationError, L"Unknown validation error"},
    {UIText::OutsideRange, L"Numeric value must be within {min} and {max}"},
    {UIText::OutsideStringLength, L"String length must be within {min} and {max}"},
    {UIText::NoWholeNumber, L"Input is not a valid whole number"},
    {UIText::NoFloatingNumber, L"Input is not a valid floating number"},
    {UIText::NotDivisible, L"Input value must be divisible by {step}"},
    {UIText::ModifiedInDevice, L"Data modified in device"},
    {UIText::DirectMode, L"Direct mode"},
    {UIText::ButtonDisabled, L"This button is currently disabled!"},
    {UIText::ValueNotAvailable, L"Value is not available!"},
    {UIText::ValueRefreshing, L"This value is read from device periodically!"},
    {UIText::ValueModified, L"This value is modified!"},
    {UIText::Collapse, L"Collapse"},
    {UIText::Expand, L"Expand"},
};

// Serves both as the visible mark of a missing text and as the answer by which TryTranslate
// recognises one, so both uses must keep the same form.
std::wstring WithoutText(const std::wstring& key) {
    return L"##" + key;
}

}  // namespace

std::wstring CTextProvider::Translate(const std::wstring& key) {
    return TryTranslate(key).value_or(WithoutText(key));
}

std::wstring CTextProvider::GetText(LONG id) {
    const std::wstring key = L"UI_TEXT_" + std::to_wstring(id);
    // An empty text from the DTM counts as a text and wins over the English one.
    if (const auto text = TryTranslate(key)) return *text;
    const auto* const english = std::ranges::find(englishTexts, id, [](const auto& each) { return each.id; });
    // An id that is not in the table gives its marked key: 2 becomes "##UI_TEXT_2".
    return english == std::end(englishTexts) ? WithoutText(key) : english->text;
}

std::wstring CTextProvider::TranslateName(const std::wstring& name) {
    return TryTranslate(name).value_or(name);
}

// The control may be closed while the DTM is asked, so the call holds its source. A DTM that has gone has no
// text either.
std::optional<std::wstring> CTextProvider::TryTranslate(const std::wstring& key) const {
    const IDtmUIServicesExPtr first = first_;
    const IDTMBaseServicesPtr second = second_;
    const _bstr_t asked(key);
    _bstr_t text;
    // Stays a failure when neither source is set, which then ends as no text.
    HRESULT result = E_FAIL;
    if (first) {
        result = first->TranslateText(asked.GetBSTR(), text.GetAddress());
    } else if (second) {
        result = second->TranslateText(asked.GetBSTR(), text.GetAddress());
    }
    // For the key "OTHER" the answer "##OTHER" means that there is no text. Were it passed on as
    // one, GetText would never reach its English table and TranslateName would show the mark.
    if (FAILED(result) || text.view() == WithoutText(key)) return std::nullopt;
    return text.str();
}
