#include "DeviceModel/Command.h"

LONG CCommand::AddTransaction(LONG number) {
    if (number == 0) number = nextNumber_++;
    transactions_.insert_or_assign(number, CTransaction(number));
    return number;
}

const CTransaction* CCommand::GetTransaction(LONG number) const {
    const auto found = transactions_.find(number);
    return found == transactions_.end() ? nullptr : &found->second;
}

bool CCommand::HasRequestItems(LONG number) const {
    const CTransaction* transaction = GetTransaction(number);
    return transaction && !transaction->GetRequestItems().empty();
}

bool CCommand::HasResponseItems(LONG number) const {
    const CTransaction* transaction = GetTransaction(number);
    return transaction && !transaction->GetResponseItems().empty();
}

void CCommand::AddRequestParameter(LONG parameterId, LONG transaction, ULONG mask, LONG, LONG size) {
    transactions_.at(transaction).AddRequestItem({parameterId, mask, size});
}

void CCommand::AddResponseParameter(LONG parameterId, LONG transaction, ULONG mask, LONG, LONG size) {
    transactions_.at(transaction).AddResponseItem({parameterId, mask, size});
}
