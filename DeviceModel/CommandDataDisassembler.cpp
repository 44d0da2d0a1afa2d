#include "DeviceModel/CommandDataDisassembler.h"

#include <algorithm>

#include "DeviceModel/BinaryBuffer.h"
#include "DeviceModel/CommandDataAssembler.h"
#include "DeviceModel/IVirtualMemory.h"
#include "DeviceModel/PrimitiveParameter.h"
#include "dtm/runtime/BaseException.h"
#include "dtm/runtime/Conversions.h"
#include "dtm/runtime/Logger.h"

void CCommandDataDisassembler::DisassembleData(const CTransaction::Items& items,
                                               const std::wstring& response) {
    response_ = CConversions::to_byte_array(response);
    position_ = 0;
    group_ = {};
    for (const CTransactionItem& item : items) {
        if (item.kind == CTransactionItem::Constant) {
            CloseGroup();
            const auto constant = static_cast<std::int8_t>(*Require(1));
            GetLogger().Log(LogLevel::Trace, {}, FormatSourceLocation(), L"A constant was in the response",
                            std::to_wstring(constant));
            ++position_;
        } else if (CPrimitiveParameter* parameter = FindItemParameter(memory_, item)) {
            TakeItem(item, *parameter);
            if (notice_) notice_->ForgetInOptimizer(item.parameterId);
            TraceParameter(*parameter);
        }
    }
}

BYTE* CCommandDataDisassembler::Require(ULONG size) {
    if (response_.size() - position_ < size) {
        throw CBaseException(FormatSourceLocation(), L"Invalid index at CBinaryBuffer::Read", std::wstring());
    }
    return response_.data() + position_;
}

void CCommandDataDisassembler::TakeItem(const CTransactionItem& item, CPrimitiveParameter& parameter) {
    const ULONG size = parameter.GetSize();
    if (item.mask == 0) {
        CloseGroup();
        BYTE* bytes = Require(size);
        if (!parameter.KeepsByteOrder()) ReverseBytes(bytes, size);
        position_ += size;
        memory_.SetParameterRawData(parameter.GetID(), bytes);
        return;
    }
    if (!group_.HasRoomFor(item)) OpenGroup(item);
    const auto value = ToStoredBytes(group_.Extract(item));
    std::vector<BYTE> bytes(std::max<std::size_t>(size, value.size()));
    std::ranges::copy(value, bytes.begin());
    memory_.SetParameterRawData(parameter.GetID(), bytes.data());
}

void CCommandDataDisassembler::OpenGroup(const CTransactionItem& item) {
    CloseGroup();
    ByteGroup group;
    group.Open(item);
    const BYTE* bytes = Require(group.width);
    for (ULONG i = 0; i < group.width; ++i) group.bits = group.bits << 8 | bytes[i];
    group_ = group;
}

void CCommandDataDisassembler::CloseGroup() {
    position_ += group_.width;
    group_ = {};
}
