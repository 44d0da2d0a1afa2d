#pragma once

class IMenuBuilder;
class IOperations;
class IVirtualMemory;

// Keeps attributes of parameters in step with the value of the parameter that owns the updater.
class CUpdaterBase {
public:
    CUpdaterBase(IVirtualMemory* memory, IOperations* operations, IMenuBuilder* context)
        : memory_(memory), operations_(operations), context_(context) {}
    virtual ~CUpdaterBase() = default;

    virtual void UpdateOnChange() = 0;
    virtual void UpdateOnRefresh() = 0;

    // The menus whose entries an updater may show and hide; null before the device model has started.
    void SetContext(IMenuBuilder* context) { context_ = context; }

protected:
    IVirtualMemory* memory_;
    IOperations* operations_;
    IMenuBuilder* context_;
};
