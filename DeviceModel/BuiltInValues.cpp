#include "DeviceModel/BuiltInValues.h"

#include <cmath>
#include <vector>

#include "DeviceModel/BuiltInLibraryBase.h"
#include "DeviceModel/EnumeratedParameter.h"
#include "DeviceModel/ICommunication.h"
#include "DeviceModel/IVirtualMemory.h"
#include "DeviceModel/NumericParameter.h"
#include "dtm/runtime/CatchLadder.h"

namespace {

using Bytes = std::vector<BYTE>;

Bytes GetBytes(IVirtualMemory& memory, LONG id) {
    CPrimitiveParameter& parameter = *memory.GetPrimitiveParameter(id);
    const CParametersLock lock(memory);
    const BYTE* bytes = parameter.GetRawData();
    return {bytes, bytes + parameter.GetSize()};
}

void SetBytes(IVirtualMemory& memory, LONG id, const Bytes& bytes) {
    memory.GetPrimitiveParameter(id)->GetValueWrapper()->SetRawData(bytes.data());
}

// Puts the data set's own value back at the end, however that comes.
class KeptValue {
public:
    KeptValue(IVirtualMemory& memory, LONG id) : memory_(memory), id_(id), bytes_(GetBytes(memory, id)) {}
    ~KeptValue() {
        LogFailures({}, [&] { SetBytes(memory_, id_, bytes_); });
    }
    KeptValue(const KeptValue&) = delete;
    KeptValue& operator=(const KeptValue&) = delete;

private:
    IVirtualMemory& memory_;
    LONG id_;
    Bytes bytes_;
};

}  // namespace

// --- The device ---

void CBuiltinComBase::Exchange(const std::function<void()>& work) {
    status_ = 2;
    try {
        work();
    } catch (const CBuiltInAbortException&) {
        throw;
    } catch (...) {
        throw CBuiltInAbortException{CBuiltInAbortException::CommunicationFailed,
                                     GetCaughtException().GetErrorText()};
    }
    status_ = 0;
}

void CBuiltInSendValue::Execute() {
    Exchange([&] {
        const KeptValue kept(*target_, id_);
        SetBytes(*target_, id_, GetBytes(*memory_, id_));
        communication_->WriteParameter(id_, true);
    });
}

void CBuiltInSendAllValues::Execute() {
    Exchange([&] {
        for (const LONG id : target_->GetDifferingParameters(*memory_)) {
            CBuiltInSendValue(memory_, target_, communication_, id).Execute();
        }
    });
}

void CBuiltInReadValue::Execute() {
    Exchange([&] {
        const KeptValue kept(*target_, id_);
        communication_->ReadParameter(id_);
        SetBytes(*memory_, id_, GetBytes(*target_, id_));
    });
}

// --- The memories ---

void CBuiltInSaveValues::Execute() {
    status_ = 3;
    const bool success = LogFailures({}, [&] {
        for (const LONG id : target_->GetDifferingParameters(*memory_)) {
            SetBytes(*target_, id, GetBytes(*memory_, id));
        }
    });
    if (success) status_ = 0;
}

void CBuiltInVarAssign::Execute() {
    status_ = 0;
    LogFailures({}, [&] {
        CPrimitiveParameter& source = *memory_->GetPrimitiveParameter(source_);
        CPrimitiveParameter& destination = *memory_->GetPrimitiveParameter(destination_);
        std::wstring error;
        if (source.GetValueType() == destination.GetValueType() &&
            destination.SetFromEngineeringValue(source.GetEngineeringValue(), error)) {
            status_ = 1;
        }
    });
}

void CBuiltInValueAssign::Execute() {
    status_ = 0;
    LogFailures({}, [&] {
        CPrimitiveParameter& parameter = *memory_->GetNumericParameter(id_);
        const auto* enumeration = dynamic_cast<CEnumeratedParameter*>(&parameter);
        const NumericType& type = GetNumericType(
            enumeration ? ValueType::UInt8 + parameter.GetValueType() % 10 : parameter.GetValueType());
        const double value = type.IsFloating() ? value_ : std::trunc(value_);
        if (!(value >= type.lowest && value <= type.highest)) return;
        if (auto* wrapper = dynamic_cast<CNumericValueWrapper*>(parameter.GetValueWrapper())) {
            wrapper->SetNumber(value);
            status_ = 1;
        }
    });
}
