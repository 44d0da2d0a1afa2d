#pragma once

#include <memory>

class IDecoupledFunctionObject {
public:
    virtual ~IDecoupledFunctionObject() = default;
    virtual void Execute() = 0;
};

class CInvokeDecoupler {
public:
    // Executes and then destroys `work` on a thread of its own, in an apartment of its own. Nobody waits for
    // that thread; it keeps the module loaded. False when there is no work or the thread cannot start.
    static bool Invoke(std::unique_ptr<IDecoupledFunctionObject> work);
};
