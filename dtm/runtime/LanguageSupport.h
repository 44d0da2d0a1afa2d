#pragma once

#include <map>
#include <mutex>
#include <optional>
#include <string>

#include "dtm/runtime/ErrorCode.h"
#include "platform/xml/Dom.h"

// The texts of the chosen language, each found by its key. Usable from any thread.
//
// The language file is XML without schema. Anywhere in it:
//   <languages><language lcid="1033" code="en"/></languages>    a language id and the code of its texts
//   <item key="OK_KEY"><locale code="en">OK</locale></item>      the texts of one key; "item" may be any name
// Where a key stands twice, the later text holds.
//
// The binary form, little-endian: the language id (32 bits), then for each text its key and the text itself,
// both as number of characters (32 bits), characters in UTF-16 and a zero character.
class CLanguageSupport {
public:
    // The text of the key, or "##" and the key.
    std::wstring GetText(const std::wstring& key);
    std::optional<std::wstring> FindText(const std::wstring& key);
    // The key, not the text, of an error.
    static std::wstring GetErrorText(ErrorCode code);
    std::wstring GetLanguage();  // a locale id in decimal, or empty

    // `keepTexts` keeps what the new language does not define. The file and language that were loaded last
    // are not loaded again. When the language cannot be had, these throw and leave the texts as they were:
    // LanguageNotSupported for a language that is not there, MissingResource for a file and ComException for
    // a string that cannot be parsed. A binary file that cannot be opened throws the system's error, one that
    // cannot be read StreamError, and one of 4 GiB or more OutOfMemory.
    void SetLanguageFromFile(const std::wstring& path, const std::wstring& languageId, bool keepTexts);
    void SetLanguageFromString(const _bstr_t& xml, const std::wstring& languageId, bool keepTexts);
    void SetLanguageFromBinaryFile(const std::wstring& path, bool keepTexts);

    void SetText(const std::wstring& key, const std::wstring& text);
    void SetMissingTextPrefix(const std::wstring& prefix);
    // Forgets all texts, the file and the language.
    void Clear();

private:
    using Texts = std::map<std::wstring, std::wstring, std::less<>>;

    static Texts ReadTexts(IXMLDOMDocument2* document, const std::wstring& languageId);
    void Store(Texts texts, const std::wstring& path, const std::wstring& languageId, bool keepTexts);

    std::mutex lock_;  // for the members below; nothing is loaded, logged or locked inside it
    Texts texts_;
    std::wstring path_;  // of the file that was loaded last; empty after a string
    std::wstring language_;
    std::wstring missingTextPrefix_ = L"##";
};

CLanguageSupport& GetLanguageSupport();

inline std::wstring TranslateText(const std::wstring& key) {
    return GetLanguageSupport().GetText(key);
}
