/*
 * Tests which texts a DataType lets through. The first test builds one type for each row of a
 * table and tries the texts that it must accept and those that it must refuse; the second sets
 * length limits and tries texts around them. A failed expectation prints its message and the
 * remaining ones still run.
 */
#include "platform/xml/DataType.h"

#include <gtest/gtest.h>

namespace xml {
namespace {

struct Case {
    const char* type;
    const char* values;
    std::vector<const char*> accepted;
    std::vector<const char*> refused;
};

TEST(DataType, AcceptsOnlyWhatTheTypeAllows) {
    const Case cases[] = {
        {"string", "", {"", "anything"}, {}},
        {"uri", "", {"a type that is not checked"}, {}},
        {"enumeration", " input \n output", {"input", "output"}, {"", "Input", "input output"}},
        {"boolean", "", {"0", "1", "true", "false"}, {"", "2", "TRUE"}},
        {"ui1",
         "",
         {"0", "255", "007", "+1"},
         {"", "256", "-1", "1.0", " 1", "1 ", "+-1", "99999999999999999999"}},
        {"i4", "", {"-2147483648", "2147483647"}, {"-2147483649", "2147483648"}},
        {"ui4", "", {"4294967295"}, {"4294967296", "-0x1"}},
        {"number", "", {"1", "-1.5e3", "+.5"}, {"", "inf", "nan", "0x10", "1,5", "1e", "e"}},
        {"date",
         "",
         {"2024-02-29"},
         {"", "2023-02-29", "2024-2-29", "2024-13-01", "2024/02/28", "2024-02--1"}},
        {"bin.hex", "", {"", "00aF"}, {"0", "0g", "00 11"}},
    };
    for (const Case& test : cases) {
        const DataType type(test.type, test.values);
        for (const char* value : test.accepted) EXPECT_TRUE(type.Accepts(value)) << test.type << " " << value;
        for (const char* value : test.refused) EXPECT_FALSE(type.Accepts(value)) << test.type << " " << value;
    }
}

TEST(DataType, CountsLengthsInCharacters) {
    DataType type("string", "");
    type.LimitLength(2, 3);
    // "ä" is two bytes but one character, below the minimum of two. "äöü" takes six bytes and is
    // still three characters, so it passes.
    EXPECT_FALSE(type.Accepts("ä"));
    EXPECT_TRUE(type.Accepts("äöü"));
    EXPECT_FALSE(type.Accepts("abcd"));
}

}  // namespace
}  // namespace xml
