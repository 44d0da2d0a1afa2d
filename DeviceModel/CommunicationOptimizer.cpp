#include "DeviceModel/CommunicationOptimizer.h"

#include <mutex>

#include "DeviceModel/CommandAssembler.h"
#include "dtm/runtime/BaseException.h"

void CCommunicationOptimizer::RemoveParameter(LONG id) {
    const std::lock_guard lock(lock_);
    ids_.erase(id);
}

void CCommunicationOptimizer::AddParameter(LONG id) {
    const std::lock_guard lock(lock_);
    ids_.insert(id);
}

bool CCommunicationOptimizer::ContainsParameter(LONG id) {
    const std::lock_guard lock(lock_);
    return ids_.contains(id);
}

void CCommunicationOptimizer::Clear() {
    const std::lock_guard lock(lock_);
    ids_.clear();
}

template <class Work>
void CCommunicationOptimizer::ForEachResponseItem(LONG id, Work work) {
    const std::lock_guard lock(lock_);
    CCommandIdentifier identifier;
    try {
        identifier = selector_->GetCommandIdentifierForParameter(id, false);
    } catch (const CBaseException&) {
        return;  // there is no read command, which the selector has logged
    }
    const CCommand* command = assembler_->FindCommand(identifier.command);
    const CTransaction* transaction = command ? command->GetTransaction(identifier.transaction) : nullptr;
    if (!transaction) return;
    for (const CTransactionItem& item : transaction->GetResponseItems()) work(item);
}

bool CCommunicationOptimizer::MarkReadCommandParameters(LONG id) {
    bool isNew = false;
    ForEachResponseItem(id, [&](const CTransactionItem& item) {
        if (item.kind == CTransactionItem::Parameter) {
            isNew |= ids_.insert(item.parameterId).second;
        } else if (item.kind == CTransactionItem::Element) {
            isNew = true;
        }
    });
    return isNew;
}

void CCommunicationOptimizer::UnmarkReadCommandParameters(LONG id) {
    ForEachResponseItem(id, [&](const CTransactionItem& item) {
        if (item.kind == CTransactionItem::Parameter) ids_.erase(item.parameterId);
    });
}
