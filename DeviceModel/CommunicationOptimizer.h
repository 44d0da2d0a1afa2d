#pragma once

#include <set>

#include "platform/system/Thread.h"
#include "platform/system/Types.h"

class CCommandAssembler;
class CCommandSelector;

// Remembers the parameters whose reading is under way or done, so that none is read twice in one run. Usable
// from any thread; nothing throws.
class ICommunicationOptimizer {
public:
    virtual ~ICommunicationOptimizer() = default;
    virtual void RemoveParameter(LONG id) = 0;
    virtual void AddParameter(LONG id) = 0;
    // Adds everything that the parameter's read command brings; true when some of it was not there yet.
    virtual bool MarkReadCommandParameters(LONG id) = 0;
    virtual void Clear() = 0;
    virtual void UnmarkReadCommandParameters(LONG id) = 0;
};

class CCommunicationOptimizer : public ICommunicationOptimizer {
public:
    CCommunicationOptimizer(CCommandSelector* selector, CCommandAssembler* assembler)
        : selector_(selector), assembler_(assembler) {}

    void RemoveParameter(LONG id) override;
    void AddParameter(LONG id) override;
    bool ContainsParameter(LONG id);
    bool MarkReadCommandParameters(LONG id) override;
    void Clear() override;
    void UnmarkReadCommandParameters(LONG id) override;

private:
    template <class Work>
    void ForEachResponseItem(LONG id, Work work);

    CCommandSelector* selector_;
    CCommandAssembler* assembler_;
    CRITICAL_SECTION lock_;  // guards the ids; only the log's lock is taken inside it
    std::set<LONG> ids_;
};
