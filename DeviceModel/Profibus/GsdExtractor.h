#pragma once

#include <map>
#include <string>

#include "DeviceModel/Profibus/ProfibusModule.h"

// Texts for the values of a user parameter, a PrmText block.
struct CPrmText {
    LONG number = 0;
    std::map<LONG, std::wstring> texts;  // by value
};

// The description of a user parameter, an ExtUserPrmData block; texts as the file writes them.
struct CExtUserPrmData {
    LONG number = 0;
    std::wstring name;
    std::wstring dataType;
    std::wstring defaultValue;
    std::wstring valueRange;
    LONG prmText = 0;  // the number of its CPrmText
    std::wstring changeable = L"1";
    std::wstring visible = L"1";
};

// What the DTM needs of a GSD file, the description of a PROFIBUS slave: Windows-1252 text, one keyword and
// its value a line, or blocks of lines for modules, slots and user parameters. Lines that say nothing to the
// DTM are passed over.
//
// Keywords are found in any case. Before the first read there is nothing, not even a default.
class CGsdExtractor {
public:
    // Forgets what was read before. False, with an error in the log, when the file cannot be read or a line
    // is malformed; what stands before that line is kept.
    bool ReadGsdFile(const std::wstring& path);

    // Keywords with a text in quotes.
    std::wstring GetValue(const std::wstring& key) const;  // empty for an unknown one
    bool HasKey(const std::wstring& key) const;
    // Keywords with a number, the usual ones also where the file does not have them.
    LONG GetIntValue(const std::wstring& key) const;  // 0 for an unknown one
    bool HasIntKey(const std::wstring& key) const;
    // The lines of the device's own user parameters, by what stands before the "=", in the same case.
    std::wstring GetUserPrmDataValue(const std::wstring& key) const;  // empty for an unknown one
    bool HasUserPrmDataKey(const std::wstring& key) const;

    // These replace what the target holds, but leave it as it is before the first read.
    void CopySlots(CProfibusModuleSlots& target) const;
    void CopyModules(CProfibusModules& target) const;

    const std::map<LONG, CPrmText>& GetPrmTexts() const { return content_.prmTexts; }
    const std::map<LONG, CExtUserPrmData>& GetExtUserPrmData() const { return content_.extUserPrmData; }

private:
    class CParser;

    struct Content {
        std::map<std::wstring, LONG> numbers;
        std::map<std::wstring, std::wstring> texts;
        std::map<std::wstring, std::wstring> userPrmData;
        std::map<LONG, CPrmText> prmTexts;
        std::map<LONG, CExtUserPrmData> extUserPrmData;
        CProfibusModuleSlots slots;
        CProfibusModules modules;
    };

    void AddDefaultModuleAndSlots();

    bool hasRead_ = false;
    Content content_;
};
