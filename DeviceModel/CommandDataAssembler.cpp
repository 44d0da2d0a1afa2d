#include "DeviceModel/CommandDataAssembler.h"

#include <algorithm>

#include "DeviceModel/CompoundParameter.h"
#include "DeviceModel/IVirtualMemory.h"
#include "DeviceModel/PrimitiveParameter.h"
#include "dtm/runtime/BaseException.h"
#include "dtm/runtime/Logger.h"

CPrimitiveParameter* FindItemParameter(IVirtualMemory& memory, const CTransactionItem& item) {
    if (item.kind == CTransactionItem::Parameter) return memory.GetPrimitiveParameter(item.parameterId);
    return dynamic_cast<CPrimitiveParameter*>(
        ResolveNestedParameter(memory, item.parameterId, item.indexPath));
}

void TraceParameter(CPrimitiveParameter& parameter) {
    if (!GetLogger().Writes(LogLevel::Trace)) return;
    GetLogger().Log(LogLevel::Trace, {}, FormatSourceLocation(), L"Parameter name" + parameter.GetName(),
                    parameter.GetEngineeringValue());
}

void CCommandDataAssembler::AssembleData(const CTransaction::Items& items, CBinaryBuffer& request) {
    const CParametersLock lock(memory_);
    group_ = {};
    for (const CTransactionItem& item : items) {
        if (item.kind == CTransactionItem::Constant) {
            FlushGroup(request);
            request.AppendUInt8(item.constant);
            GetLogger().Log(LogLevel::Trace, {}, FormatSourceLocation(), L"A constant is added",
                            std::to_wstring(static_cast<std::int8_t>(item.constant)));
        } else if (CPrimitiveParameter* parameter = FindItemParameter(memory_, item)) {
            TraceParameter(*parameter);
            AddItem(item, *parameter, request);
        }
    }
    FlushGroup(request);
}

void CCommandDataAssembler::AddItem(const CTransactionItem& item, CPrimitiveParameter& parameter,
                                    CBinaryBuffer& request) {
    const ULONG size = parameter.GetSize();
    if (item.mask == 0) {
        FlushGroup(request);
        const ULONG position = request.Append(parameter.GetRawData(), size);
        if (!parameter.KeepsByteOrder()) ReverseBytes(request.GetData() + position, size);
        return;
    }
    if (!group_.HasRoomFor(item)) {
        FlushGroup(request);
        group_.Open(item);
    }
    std::array<BYTE, sizeof(ULONG)> value{};
    std::copy_n(parameter.GetRawData(), std::min<std::size_t>(size, value.size()), value.begin());
    group_.Insert(item, FromStoredBytes<ULONG>(value));
}

void CCommandDataAssembler::FlushGroup(CBinaryBuffer& request) {
    for (ULONG place = group_.width; place-- > 0;) {
        request.AppendUInt8(place < sizeof group_.bits ? static_cast<BYTE>(group_.bits >> 8 * place) : 0);
    }
    group_ = {};
}
