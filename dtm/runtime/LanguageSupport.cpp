#include "dtm/runtime/LanguageSupport.h"

#include <string_view>

#include "dtm/runtime/CatchLadder.h"
#include "dtm/runtime/XMLLoader.h"
#include "platform/system/File.h"
#include "platform/system/NeverDestroyed.h"
#include "platform/system/Text.h"
#include "platform/system/Wait.h"

CLanguageSupport& GetLanguageSupport() {
    static NeverDestroyed<CLanguageSupport> languageSupport;
    return *languageSupport;
}

std::optional<std::wstring> CLanguageSupport::FindText(const std::wstring& key) {
    std::lock_guard lock(lock_);
    const auto found = texts_.find(key);
    return found == texts_.end() ? std::nullopt : std::optional(found->second);
}

std::wstring CLanguageSupport::GetText(const std::wstring& key) {
    std::lock_guard lock(lock_);
    const auto found = texts_.find(key);
    return found == texts_.end() ? missingTextPrefix_ + key : found->second;
}

std::wstring CLanguageSupport::GetErrorText(ErrorCode code) {
    return L"ERROR_TEXT_" + std::to_wstring(static_cast<int>(code));
}

std::wstring CLanguageSupport::GetLanguage() {
    std::lock_guard lock(lock_);
    return language_;
}

void CLanguageSupport::SetText(const std::wstring& key, const std::wstring& text) {
    std::lock_guard lock(lock_);
    texts_[key] = text;
}

void CLanguageSupport::SetMissingTextPrefix(const std::wstring& prefix) {
    std::lock_guard lock(lock_);
    missingTextPrefix_ = prefix;
}

void CLanguageSupport::Clear() {
    Store({}, L"", L"", false);
}

void CLanguageSupport::Store(Texts texts, const std::wstring& path, const std::wstring& languageId,
                             bool keepTexts) {
    std::lock_guard lock(lock_);
    if (keepTexts) texts.merge(texts_);  // adds the old texts whose keys are not there
    texts_ = std::move(texts);
    path_ = path;
    language_ = languageId;
}

namespace {

// A document that cannot be loaded becomes a failure with this code.
template <class Load>
IXMLDOMDocument2Ptr LoadLanguage(Load load, ErrorCode failure) {
    try {
        return load();
    } catch (const CBaseException& error) {
        throw CBaseException(FormatSourceLocation(), failure, error.GetDescription());
    }
}

}  // namespace

void CLanguageSupport::SetLanguageFromFile(const std::wstring& path, const std::wstring& languageId,
                                           bool keepTexts) {
    ConvertFailures([&] {
        {
            std::lock_guard lock(lock_);
            if (path == path_ && languageId == language_) return;
        }
        const auto document =
            LoadLanguage([&] { return GetXMLLoader().LoadFromFile(path, false, GetNullNamespaceManager()); },
                         ErrorCode::MissingResource);
        Store(ReadTexts(document, languageId), path, languageId, keepTexts);
    });
}

void CLanguageSupport::SetLanguageFromString(const _bstr_t& xml, const std::wstring& languageId,
                                             bool keepTexts) {
    ConvertFailures([&] {
        const auto document =
            LoadLanguage([&] { return GetXMLLoader().LoadFromString(xml, false, GetNullNamespaceManager()); },
                         ErrorCode::ComException);
        Store(ReadTexts(document, languageId), L"", languageId, keepTexts);
    });
}

CLanguageSupport::Texts CLanguageSupport::ReadTexts(IXMLDOMDocument2* document,
                                                    const std::wstring& languageId) {
    const auto attribute = [](IXMLDOMNode* node, const wchar_t* name) -> std::optional<_bstr_t> {
        const IXMLDOMElementPtr element = node;
        const _variant_t value = element ? element->getAttribute(name) : _variant_t();
        return value.vt == VT_BSTR ? std::optional<_bstr_t>(value) : std::nullopt;
    };

    std::optional<_bstr_t> code;
    const IXMLDOMNodeListPtr languages = document->selectNodes(L"//languages/language[@code]");
    while (const IXMLDOMNodePtr language = languages->nextNode()) {
        if (attribute(language, L"lcid") == _bstr_t(languageId)) {
            code = attribute(language, L"code");
            break;
        }
    }
    if (!code) throw CBaseException(FormatSourceLocation(), ErrorCode::LanguageNotSupported, languageId);

    Texts texts;
    const IXMLDOMNodeListPtr locales = document->selectNodes(L"//locale");
    while (const IXMLDOMNodePtr locale = locales->nextNode()) {
        if (attribute(locale, L"code") != code) continue;
        if (const auto key = attribute(locale->GetparentNode(), L"key")) {
            texts[key->str()] = locale->Gettext().str();
        }
    }
    return texts;
}

namespace {

// Takes the parts of a binary language file from its front; nothing when the file ends before the part does.
class BinaryReader {
public:
    explicit BinaryReader(std::string_view bytes) : rest_(bytes) {}

    std::optional<ULONG> ReadNumber() {
        if (rest_.size() < 4) return std::nullopt;
        ULONG number = 0;
        for (int i = 3; i >= 0; --i) number = number << 8 | static_cast<BYTE>(rest_[i]);
        rest_.remove_prefix(4);
        return number;
    }

    std::optional<std::wstring> ReadText() {
        const std::optional<ULONG> count = ReadNumber();
        if (!count || rest_.size() < (ULONGLONG{*count} + 1) * 2) return std::nullopt;
        const std::wstring text = FromUtf16Le(rest_.substr(0, std::size_t{*count} * 2));
        rest_.remove_prefix((std::size_t{*count} + 1) * 2);
        return text.substr(0, text.find(L'\0'));
    }

private:
    std::string_view rest_;
};

// 4 GiB or more.
bool IsHuge(const std::wstring& path) {
    const HANDLE file =
        CreateFileW(path.c_str(), GENERIC_READ, FILE_SHARE_READ, nullptr, OPEN_EXISTING, 0, nullptr);
    DWORD high = 0;
    GetFileSize(file, &high);
    CloseHandle(file);
    return high != 0;
}

}  // namespace

void CLanguageSupport::SetLanguageFromBinaryFile(const std::wstring& path, bool keepTexts) {
    ConvertFailures([&] {
        {
            std::lock_guard lock(lock_);
            if (path == path_) return;
        }
        if (IsHuge(path)) throw CBaseException(FormatSourceLocation(), ErrorCode::OutOfMemory);
        std::string bytes;
        if (const DWORD error = ReadWholeFile(path, bytes)) {
            throw CBaseException(FormatSourceLocation(), error == ERROR_READ_FAULT
                                                             ? ErrorCode::StreamError
                                                             : static_cast<ErrorCode>(error & 0xFFFF));
        }
        BinaryReader reader(bytes);
        std::wstring language = keepTexts ? GetLanguage() : std::wstring();
        if (bytes.size() > 4) language = std::to_wstring(*reader.ReadNumber());
        Texts texts;
        for (;;) {
            const auto key = reader.ReadText();
            const auto text = key ? reader.ReadText() : std::nullopt;
            if (!text) break;
            texts[*key] = *text;
        }
        Store(std::move(texts), path, language, keepTexts);
    });
}
