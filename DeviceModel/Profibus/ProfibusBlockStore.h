#pragma once

#include <map>
#include <memory>
#include <string>

#include "platform/system/Types.h"

// A block of the device's PA profile. Its slot and start index are read from the device when a command needs
// them first.
struct CProfibusBlock {
    enum Type : LONG { Physical = 0, Transducer = 1, Function = 2 };

    Type type = Physical;
    BYTE number = 1;  // among the blocks of its type
    std::wstring name = {};
    BYTE slot = 0;
    BYTE startIndex = 0;
    bool resolved = false;
};

class CProfibusBlockStore {
public:
    // The first block of an id stays.
    void AddBlock(std::unique_ptr<CProfibusBlock> block, LONG id) {
        blocks_.try_emplace(id, std::move(block));
    }
    CProfibusBlock* GetBlock(LONG id) const {  // null for an unknown id
        const auto found = blocks_.find(id);
        return found == blocks_.end() ? nullptr : found->second.get();
    }

private:
    std::map<LONG, std::unique_ptr<CProfibusBlock>> blocks_;
};
