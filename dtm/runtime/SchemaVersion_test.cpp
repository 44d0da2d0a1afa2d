/*
 * Checks which parts Parse sets, which it leaves alone and when it logs, and then the sign and
 * size of what Compare returns.
 */
#include "dtm/runtime/SchemaVersion.h"

#include <gtest/gtest.h>

#include "dtm/runtime/LogCapture.h"

namespace {

TEST(SchemaVersion, ReadsOnePartPerCharacterBehindTheDot) {
    LogCapture log;
    const struct {
        const wchar_t* text;
        LONG parts[4];
        bool logged;
    } cases[] = {
        {L"1.2", {1, 2, 7, 6}, false},   {L"1.21", {1, 2, 1, 6}, false}, {L"5.3079", {5, 3, 0, 7}, false},
        {L"1.2.1", {1, 1, 7, 6}, false}, {L"1.x", {1, 0, 7, 6}, false},  {L"3", {9, 8, 7, 6}, true},
        {L".5", {9, 8, 7, 6}, true},
    };
    for (const auto& each : cases) {
        // The capture spans all the cases, so each one counts only the records added since this
        // point.
        const std::size_t before = log.GetRecords().size();
        SchemaVersion version;
        // Distinct old values show which parts Parse did not touch: "1.2" gives 1, 2, 7, 6.
        version.Set(9, 8, 7, 6);
        version.Parse(each.text);
        const auto& [major, minor, release, build] = each.parts;
        EXPECT_EQ(version.Compare(major, minor, release, build), 0) << each.text;
        EXPECT_EQ(log.GetRecords().size() - before, each.logged ? 1u : 0u) << each.text;
    }
}

TEST(SchemaVersion, ComparesTheFirstDifference) {
    SchemaVersion version;
    version.Set(1, 2, 1, 0);
    // The release parts decide with 1 - 0; the smaller build no longer matters.
    EXPECT_EQ(version.Compare(1, 2, 0, 5), 1);
    EXPECT_EQ(version.Compare(1, 3, 0, 0), -1);
    EXPECT_EQ(SchemaVersion().Compare(version), -1);
}

}  // namespace
