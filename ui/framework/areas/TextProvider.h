#pragma once

#include <optional>

#include "interfaces/NorvixSatellite.h"
#include "ui/framework/ITextResource.h"

// The texts of one user interface, asked of its DTM each time.
class CTextProvider final : public ITextResource {
public:
    // Who is asked; null gives it back. The first source is asked alone where there is one.
    void SetFirstSource(IDtmUIServicesEx* source) { first_ = source; }
    void SetSecondSource(IDTMBaseServices* source) { second_ = source; }

    std::wstring Translate(const std::wstring& key) override;
    std::wstring GetText(LONG id) override;
    // For a name that may be a key: as it is when there is no text for it.
    std::wstring TranslateName(const std::wstring& name);

private:
    std::optional<std::wstring> TryTranslate(const std::wstring& key) const;

    IDtmUIServicesExPtr first_;
    IDTMBaseServicesPtr second_;
};
