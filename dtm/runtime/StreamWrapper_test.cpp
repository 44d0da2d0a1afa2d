/*
 * Compares what CStreamWrapper writes with exact bytes, reads it back, and feeds it damaged input.
 * Memory streams stand behind the wrappers, and because the position lives in the stream, a test
 * can use a temporary wrapper for each step or move the stream directly. Failures are compared as
 * texts from FailureOf, and warnings are collected by LogCapture.
 */
#include "dtm/runtime/StreamWrapper.h"

#include <gmock/gmock.h>

#include "dtm/runtime/FailureOf.h"
#include "dtm/runtime/LogCapture.h"
#include "dtm/runtime/TestStream.h"

namespace {

using namespace std::string_view_literals;

// The blank at the end demands that a description follows the number.
const auto isStreamError = testing::StartsWith(L"522 ");  // with the HRESULT

// Sets the type and the raw 64 bits separately, which gives control over types and values that the
// constructors of _variant_t do not offer directly, such as a BSTR that is null. All value members
// share the place of llVal.
_variant_t MakeVariant(VARTYPE type, LONGLONG bits) {
    VARIANT value;
    value.vt = type;
    value.llVal = bits;
    return value;
}

TEST(StreamWrapper, KeepsTypeAndValueOfVariants) {
    // The type comes first in 16 bits, then the value in its own width: LONG 5 gives 03 00 and 05
    // 00 00 00. A text has its size in bytes before it, and here the terminator counts, so "AB"
    // has 6.
    const std::pair<_variant_t, std::string_view> cases[] = {
        {_variant_t(), "\0\0\x02\0\0\0\0\0"sv},
        {_variant_t(LONG{5}), "\x03\0\x05\0\0\0"sv},
        {_variant_t(true), "\x0B\0\xFF\xFF"sv},
        {_variant_t(L"AB"), "\x08\0\x06\0\0\0A\0B\0\0\0"sv},
        {MakeVariant(VT_BSTR, 0), "\x08\0\0\0\0\0"sv},
        {_variant_t(1.0), "\x05\0\0\0\0\0\0\0\xF0\x3F"sv},
        {MakeVariant(VT_I1, 0x81), "\x10\0\x81"sv},
        {MakeVariant(VT_UI2, 0x8182), "\x12\0\x82\x81"sv},
        {MakeVariant(VT_CY, -2), "\x06\0\xFE\xFF\xFF\xFF\xFF\xFF\xFF\xFF"sv},
        {MakeVariant(VT_UNKNOWN, 0), "\x0D\0\0\0\0\0\0\0\0\0\0\0\0\0\0\0\0\0"sv},
    };
    for (const auto& [value, bytes] : cases) {
        const IStreamPtr stream = CStreamWrapper::CreateMemoryStream();
        CStreamWrapper(stream).WriteVariant(value);
        EXPECT_EQ(GetBytes(stream), bytes) << "type " << value.vt;

        // The next wrapper starts where the stream stands, so it has to be rewound first.
        stream->Seek(0, STREAM_SEEK_SET, nullptr);
        const _variant_t read = CStreamWrapper(stream).ReadVariant();
        EXPECT_EQ(read.vt, value.vt);
        if (value.vt == VT_BSTR) {
            // Texts are compared by content, since the one read back has its own allocation and
            // the pointers in llVal would differ.
            EXPECT_EQ(BstrView(read.bstrVal), BstrView(value.bstrVal));
        } else if (value.vt != VT_EMPTY) {
            // Compares all 64 bits, including those that a narrow type such as VT_I1 does not use.
            EXPECT_EQ(read.llVal, value.llVal) << "type " << value.vt;
        }
    }
}

TEST(StreamWrapper, KeepsLongTexts) {
    // These are 0x120000 bytes that really exist. The damaged list below announces a similar size
    // without the bytes, so size alone must not decide.
    const std::wstring text(0x90000, L'x');  // more than 1 MiB
    const IStreamPtr stream = CStreamWrapper::CreateMemoryStream();
    CStreamWrapper wrapper(stream);
    wrapper.WriteVariant(_variant_t(text.c_str()));
    wrapper.ResetSeekPointer();
    // The variant is a temporary and frees its text at the end of the statement, so the comparison
    // has to happen within it.
    EXPECT_TRUE(BstrView(wrapper.ReadVariant().bstrVal) == text);
}

TEST(StreamWrapper, RefusesDamagedVariants) {
    // The suffix sv keeps the zeros inside the literals; as plain C strings they would end at the
    // first one.
    const std::string_view damaged[] = {
        ""sv,
        "\x03"sv,
        "\x03\0\x05\0"sv,
        "\x08\0\x01\0\0\0\0"sv,                        // a text without room for its terminator
        "\x08\0\x05\0\0\0A\0\0\0\0"sv,                 // half a character
        "\x08\0\x04\0\0\0A\0"sv,                       // no terminator
        "\x08\0\x01\0\x10\0A\0\0\0"sv,                 // 1 MiB and a byte are announced
        "\x01\0\x02\0\0\0\0\0"sv,                      // no text becomes VT_NULL
        "\x03\x20\x05\0\0\0"sv,                        // an array
        "\x03\x40\x05\0\0\0"sv,                        // a reference
        "\x0D\0\x01\0\0\0\0\0\0\0\0\0\0\0\0\0\0\0"sv,  // an object
    };
    for (const std::string_view bytes : damaged) {
        CStreamWrapper stream(MakeStream(bytes));
        EXPECT_THAT(FailureOf([&] { stream.ReadVariant(); }), isStreamError) << testing::PrintToString(bytes);
        // GetSize tells the position, not the length, so 0 shows that a failed read undoes its
        // progress even after the type was read.
        EXPECT_EQ(stream.GetSize(), 0u);  // back at the value
    }

    const IStreamPtr stream = CStreamWrapper::CreateMemoryStream();
    // The stream itself serves as a live object. A null pointer of type VT_UNKNOWN is accepted, as
    // the first test shows.
    const _variant_t object(stream.GetInterfacePtr());
    for (const _variant_t& value : {MakeVariant(VT_NULL, 0), object}) {
        EXPECT_THAT(FailureOf([&] { CStreamWrapper(stream).WriteVariant(value); }), isStreamError);
    }
    // The refusal has to come before the type is written, or two bytes would stand here.
    EXPECT_EQ(GetBytes(stream), "");
}

TEST(StreamWrapper, ReadsNumbersInFull) {
    const IStreamPtr stream = CStreamWrapper::CreateMemoryStream();
    CStreamWrapper wrapper(stream);
    wrapper.WriteDWORD(0x12345678);
    EXPECT_EQ(GetBytes(stream), "\x78\x56\x34\x12"sv);
    wrapper.ResetSeekPointer();
    EXPECT_EQ(wrapper.ReadDWORD(), 0x12345678u);
    // The only number has been read, so no byte arrives and ReadBytes reports E_FAIL.
    EXPECT_THAT(FailureOf([&] { wrapper.ReadDWORD(); }), isStreamError);
    // A missing stream is reported without a description, hence the bare number.
    EXPECT_EQ(FailureOf([] { CStreamWrapper(nullptr).ReadDWORD(); }), L"528");
}

TEST(StreamWrapper, FindsWhereToBegin) {
    const IStreamPtr stream = MakeStream("0123456789");
    const struct {
        LONGLONG position;
        ULONGLONG expected;
        std::vector<const wchar_t*> warnings;
    } cases[] = {
        {0, 0, {}},
        {4, 4, {L"Stream pointer is not 0!"}},
        {10,
         0,
         {L"Stream pointer is not 0!", L"Stream pointer was at the end of the stream. Set pointer to 0!"}},
    };
    for (const auto& each : cases) {
        // A new capture for each case keeps the warnings of the earlier ones out of the count.
        LogCapture log;
        CStreamWrapper wrapper(stream);
        stream->Seek(each.position, STREAM_SEEK_SET, nullptr);
        wrapper.FindInitialReadPosition();
        EXPECT_EQ(wrapper.GetSize(), each.expected);
        const std::vector<std::wstring> records = log.GetRecords();
        ASSERT_EQ(records.size(), each.warnings.size());
        for (std::size_t i = 0; i < records.size(); ++i) {
            EXPECT_THAT(records[i], testing::StartsWith(L"Level: 2\n"));
            // The line feeds on both sides make the warning match as a whole line.
            EXPECT_THAT(records[i], testing::HasSubstr(std::wstring(L")\n") + each.warnings[i] + L"\n"));
        }

        // Moves on by 4 bytes so that the restore has something to undo. From 4 it returns to the
        // stored position; in the other two cases nothing was stored and the initial 0 applies.
        wrapper.ReadDWORD();
        wrapper.RestoreSeekPointer();
        EXPECT_EQ(wrapper.GetSize(), each.expected);
    }
}

TEST(StreamWrapper, CopiesAllOrFails) {
    // One full piece of 0x10000 bytes and half of another, so the copy loop runs twice.
    const std::string bytes(0x18000, 'x');
    const IStreamPtr source = MakeStream(bytes);
    const IStreamPtr target = CStreamWrapper::CreateMemoryStream();
    CopyStreamData(source, target, 0x18000);
    EXPECT_EQ(CStreamWrapper(target).GetSize(), 0x18000u);
    // The first copy left the source at its end, so even one more byte fails.
    EXPECT_THAT(FailureOf([&] { CopyStreamData(source, target, 1); }), isStreamError);
}

}  // namespace
