#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "DeviceModel/SharedText.h"
#include "platform/system/Types.h"

// A step into an index array or a collection: an index, or the parameter that holds it.
struct IndexStep {
    LONG value = -1;
    bool isParameter = false;
};

// One piece of a request or response.
struct CTransactionItem {
    enum Kind : LONG { Parameter = 0, Constant = 1, Element = 2 };

    LONG parameterId = 0;
    ULONG mask = 0;  // the value's bits in its byte group; 0: the value takes whole bytes of its own
    LONG size = 0;   // bytes of the group; 0: as many as the mask needs
    Kind kind = Parameter;
    BYTE constant = 0;
    std::vector<IndexStep> indexPath = {};  // of an element
};

// What is sent and what comes back, in the order of the bytes.
class CTransaction {
public:
    using Items = std::vector<CTransactionItem>;

    explicit CTransaction(LONG number) : number_(number) {}

    LONG GetNumber() const { return number_; }
    void AddRequestItem(CTransactionItem item) { request_.push_back(std::move(item)); }
    void AddResponseItem(CTransactionItem item) { response_.push_back(std::move(item)); }
    const Items& GetRequestItems() const { return request_; }
    const Items& GetResponseItems() const { return response_; }

private:
    LONG number_;
    Items request_;
    Items response_;
};

// A request to the device with its transactions. The bus adds the address by deriving from it.
class CCommand {
public:
    explicit CCommand(const CSharedText& name) : name_(name) {}
    virtual ~CCommand() = default;

    const std::wstring& GetName() const { return name_; }

    // 0 takes the next free number. Returns the number; a transaction that has it already goes.
    LONG AddTransaction(LONG number);
    const CTransaction* GetTransaction(LONG number) const;  // null for an unknown number
    bool HasRequestItems(LONG number) const;
    bool HasResponseItems(LONG number) const;

    // The transaction must exist. The fourth argument is part of the device descriptions and has no meaning.
    void AddRequestParameter(LONG parameterId, LONG transaction, ULONG mask, LONG unused, LONG size);
    void AddResponseParameter(LONG parameterId, LONG transaction, ULONG mask, LONG unused, LONG size);

private:
    const CSharedText name_;
    std::map<LONG, CTransaction> transactions_;
    LONG nextNumber_ = 0;
};
