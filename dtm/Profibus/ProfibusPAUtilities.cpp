#include "dtm/Profibus/ProfibusPAUtilities.h"

#include <algorithm>

#include "dtm/runtime/CatchLadder.h"

// The directory of a PA device lies in slot 1. Index 0 has its header, words with the high byte first: word 2
// is the number of directory objects, word 4 the first composite list entry. The objects follow from index 1
// on; joined, they are a list of entries of 4 bytes, counted from 1:
//     composite list entry, one for each block type   -, first composite entry, number of blocks (2 bytes)
//     composite entry, one for each block             slot, start index, -, -

namespace {

constexpr DWORD timeout = 5000;
constexpr BYTE directorySlot = 1;
constexpr LONG blockTypes = 3;

BYTE GetDigit(wchar_t digit) {
    if (digit >= L'0' && digit <= L'9') return static_cast<BYTE>(digit - L'0');
    if (digit >= L'A' && digit <= L'F') return static_cast<BYTE>(digit - L'A' + 10);
    if (digit >= L'a' && digit <= L'f') return static_cast<BYTE>(digit - L'a' + 10);
    return 0;
}

}  // namespace

CDPV1AccessSynchron& CProfibusPAUtilities::GetAccess() const {
    if (!access_) throw CBaseException(FormatSourceLocation(), ErrorCode::NotInitialized);
    return *access_;
}

void CProfibusPAUtilities::SetConnectionParameters(BYTE busAddress) {
    GetAccess().SetConnectionParameters(busAddress, 0, {});
    hasConnectionParameters_ = true;
}

void CProfibusPAUtilities::QuickConnect() {
    CDPV1AccessSynchron& access = GetAccess();
    if (!hasConnectionParameters_) throw CBaseException(FormatSourceLocation(), ErrorCode::NotInitialized);
    access.SetTimeouts(timeout, timeout, timeout);
    if (access.IsConnected()) {
        try {
            access.Disconnect();
        } catch (const CBaseException& failure) {
            // A frame that refuses has lost the connection. After any other failure it is good, and stays.
            if (failure.GetErrorCode() != ErrorCode::RequestDenied) throw;
            access.Abort();
        }
    }
    access.Reconnect();
    ++connectionNumber_;
}

// The frame may lose a connection without a word. Only an answer of the device shows that it is there.
template <class Work>
auto CProfibusPAUtilities::Transact(const Work& work) {
    try {
        return ConvertFailures([&] { return work(GetAccess()); });
    } catch (const CBaseException& failure) {
        if (failure.GetErrorCode() != ErrorCode::DPV1Error && IsConnected()) access_->Abort();
        throw;
    }
}

std::wstring CProfibusPAUtilities::ReadFromDevice(BYTE slot, BYTE index) {
    return Transact([&](CDPV1AccessSynchron& access) { return access.Read(slot, index); });
}

void CProfibusPAUtilities::WriteToDevice(BYTE slot, BYTE index, const std::wstring& data) {
    Transact([&](CDPV1AccessSynchron& access) { access.Write(slot, index, data); });
}

BYTE CProfibusPAUtilities::GetByteFromBinHexString(const std::wstring& text, ULONG index) {
    if (index >= text.size() / 2) throw CBaseException(FormatSourceLocation(), ErrorCode::InvalidIndex);
    const std::size_t position = std::size_t{2} * index;
    return static_cast<BYTE>(GetDigit(text[position]) << 4 | GetDigit(text[position + 1]));
}

WORD CProfibusPAUtilities::GetWordFromBinHexString(const std::wstring& text, ULONG index, bool bigEndian) {
    return ConvertFailures([&] {
        const BYTE first = GetByteFromBinHexString(text, 2 * index);
        const BYTE second = GetByteFromBinHexString(text, 2 * index + 1);
        return static_cast<WORD>(bigEndian ? first << 8 | second : second << 8 | first);
    });
}

std::wstring CProfibusPAUtilities::ReadDirectory(WORD objectCount) {
    std::wstring directory = ReadFromDevice(directorySlot, 1);
    for (ULONG index = 2; index <= objectCount; ++index) {
        directory += ReadFromDevice(directorySlot, static_cast<BYTE>(index));
    }
    return directory;
}

CProfibusPAUtilities::BlockAddress CProfibusPAUtilities::GetBlockAddressFromBlockTypeAndNumber(
    LONG blockType, BYTE blockNumber) {
    return ConvertFailures([&] {
        const auto fail = [](const wchar_t* text) {
            throw CBaseException(FormatSourceLocation(), std::wstring(text), {});
        };
        constexpr wchar_t noSuchBlock[] = L"Cannot find block location of device.";

        const std::wstring header = ReadFromDevice(directorySlot, 0);
        const WORD objectCount = GetWordFromBinHexString(header, 2, true);
        const ULONG firstListEntry = GetWordFromBinHexString(header, 4, true);
        if (objectCount > 0xFF) fail(noSuchBlock);  // more than there are indexes
        const std::wstring directory = ReadDirectory(objectCount);
        if (blockType < 0 || blockType >= blockTypes) fail(L"Unknown Block Type.");

        const auto positionOf = [](ULONG entry) { return 4 * entry - 4; };
        const ULONG list = positionOf(firstListEntry + static_cast<ULONG>(blockType));
        const ULONG firstBlock = GetByteFromBinHexString(directory, list + 1);
        const ULONG number = std::max<ULONG>(blockNumber, 1);  // 0 counts as 1
        if (number > GetWordFromBinHexString(directory, list / 2 + 1, true)) fail(noSuchBlock);
        const ULONG block = positionOf(firstBlock + number - 1);
        return BlockAddress{GetByteFromBinHexString(directory, block),
                            GetByteFromBinHexString(directory, block + 1)};
    });
}
