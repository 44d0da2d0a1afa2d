/*
 * Holds a version as four numbers, set directly or parsed from text, and compares them from the
 * major part down. The first part that differs decides, and later ones are not looked at.
 */
#include "dtm/runtime/SchemaVersion.h"

#include <algorithm>

#include "dtm/runtime/CatchLadder.h"
#include "dtm/runtime/Conversions.h"
#include "dtm/runtime/StringUtilities.h"

void SchemaVersion::Set(LONG major, LONG minor, LONG release, LONG build) {
    parts_[0] = major;
    parts_[1] = minor;
    parts_[2] = release;
    parts_[3] = build;
}

void SchemaVersion::Parse(std::wstring_view text) {
    LogFailures(L"", [&] {
        if (!CStringUtilities::Contains(text, L".")) {
            throw CBaseException(FormatSourceLocation(), ErrorCode::SchemaVersionError);
        }
        // The conversion runs before any part is assigned, so a text such as ".5" fails here with
        // the old version intact.
        parts_[0] = CConversions::to_long(CStringUtilities::GetBeforeFirst(text, L"."));
        const std::wstring digits = CStringUtilities::GetAfterLast(text, L".");
        // At most three characters count, and a part without a character keeps its earlier value:
        // "5.3079" sets 5, 3, 0, 7, while "1.2" leaves release and build alone.
        for (std::size_t i = 0; i < std::min<std::size_t>(digits.size(), 3); ++i) {
            const bool isDigit = digits[i] >= L'0' && digits[i] <= L'9';
            parts_[i + 1] = isDigit ? digits[i] - L'0' : 0;
        }
    });
}

LONG SchemaVersion::Compare(LONG major, LONG minor, LONG release, LONG build) const {
    const LONG other[] = {major, minor, release, build};
    for (int i = 0; i < 4; ++i) {
        if (parts_[i] != other[i]) return parts_[i] - other[i];
    }
    return 0;
}

LONG SchemaVersion::Compare(const SchemaVersion& other) const {
    return Compare(other.parts_[0], other.parts_[1], other.parts_[2], other.parts_[3]);
}
