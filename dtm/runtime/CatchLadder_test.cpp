/*
 * Sends one table of exceptions through both ladders, the converting and the logging one, and
 * compares each result with the table. A last test checks that work without a failure passes
 * through both unchanged. The place of the catch is known only at run time, so the table holds "@"
 * for it and Expand fills it in.
 */
#include "dtm/runtime/CatchLadder.h"

#include <functional>
#include <gmock/gmock.h>
#include <stdexcept>

#include "dtm/runtime/LogCapture.h"

namespace {

struct AdapterException : IBaseExceptionAdapter {
    // The number of Timeout, so the converted exception must have the code and the text of
    // Timeout.
    WORD GetErrorCode() const override { return 565; }
    std::wstring GetLocation() const override { return L"there"; }
    std::wstring GetDescription() const override { return L"adapted"; }
};

// What is thrown, and what each ladder makes of it. "@" stands for the place of the catch.
struct Case {
    std::function<void()> work;
    ErrorCode code;
    const wchar_t* text;
    const wchar_t* description;
    const wchar_t* location;
    // Location, message and details, each ended by a line break; empty details therefore leave two
    // breaks at the end.
    const wchar_t* record;
};

// The records of the CBaseException and of the adapter have no "@", because these two bring their
// own location. The bytes C3 BC are one letter in UTF-8 and must arrive as the single character
// 00FC.
const Case cases[] = {
    {[] { throw CBaseException(L"here", ErrorCode::Timeout, L"details"); }, ErrorCode::Timeout, L"Timeout",
     L"details", L"@\nhere", L"here\nTimeout\ndetails\n"},
    {[] { _com_raise_error(E_POINTER); }, ErrorCode::ComException, L"Caught COM wrapper exception",
     L"Report:\nDescription: \nError Message: Invalid pointer\nSource: \n", L"@",
     L"@\nCOM exception\nReport:\nDescription: \nError Message: Invalid pointer\nSource: \n\n"},
    {[] { throw _bstr_t(L"told"); }, ErrorCode::NotSpecified, L"told", L"", L"@", L"@\ntold\n\n"},
    {[] { throw std::runtime_error("f\xC3\xBCr nichts"); }, ErrorCode::StandardException,
     L"Caught standard C++ exception", L"f\u00FCr nichts", L"@", L"@\nC++ Exception\nf\u00FCr nichts\n"},
    {[] { throw AdapterException(); }, ErrorCode::Timeout, L"Timeout", L"adapted", L"@\n",
     L"there\nIBaseExceptionAdapter Exception, ErrorCode=565\nadapted\n"},
    {[] { throw 42; }, ErrorCode::UnknownError, L"Unknown error", L"", L"@", L"@\nUnhandled Exception\n\n"},
};

// Replaces the first "@" only; a text without one comes back as it is.
std::wstring Expand(std::wstring text, const std::wstring& place) {
    const std::size_t position = text.find(L'@');
    return position == text.npos ? text : text.replace(position, 1, place);
}

TEST(CatchLadder, ConvertsEachKindOfException) {
    for (const Case& each : cases) {
        // The same object goes to the ladder and into the expected text, so both name one place
        // wherever this code moves.
        const std::source_location place = std::source_location::current();
        try {
            ConvertFailures(each.work, place);
            // Reached only when ConvertFailures returns. It records a failure without throwing, so
            // the remaining cases still run.
            ADD_FAILURE() << "nothing was thrown";
        } catch (const CBaseException& error) {
            EXPECT_EQ(error.GetErrorCode(), each.code);
            EXPECT_EQ(error.GetErrorText(), each.text);
            EXPECT_EQ(error.GetDescription(), each.description);
            EXPECT_EQ(error.GetLocation(), Expand(each.location, FormatSourceLocation(place)));
        }
    }
}

TEST(CatchLadder, LogsEachKindOfExceptionAndGoesOn) {
    for (const Case& each : cases) {
        // A new capture for each case, since exactly one record is expected below.
        LogCapture log(L"LOG_LEVEL_ERROR");
        const std::source_location place = std::source_location::current();
        EXPECT_FALSE(LogFailures(L"Valve7", each.work, place));
        // The log names only file and line of the catch, hence the empty function name here,
        // unlike in the test above.
        const std::wstring location = FormatSourceLocation(L"", place);
        EXPECT_THAT(log.GetRecords(),
                    testing::ElementsAre(L"Level: 1, Valve7\n" + Expand(each.record, location)));
    }
}

TEST(CatchLadder, LeavesWhatSucceedsAlone) {
    LogCapture log;
    int value = 1;
    // The lambda must declare int&, and ConvertFailures passes it on through decltype(auto). If
    // either returned a copy, the reference could not bind to it.
    int& result = ConvertFailures([&]() -> int& { return value; });
    EXPECT_EQ(&result, &value);
    EXPECT_TRUE(LogFailures(L"", [&] { value = 2; }));
    EXPECT_EQ(value, 2);
    // Neither ladder may log anything when the work succeeds.
    EXPECT_TRUE(log.GetRecords().empty());
}

}  // namespace
