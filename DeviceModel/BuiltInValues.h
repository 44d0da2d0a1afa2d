#pragma once

#include <functional>

#include "platform/system/Types.h"

class ICommunication;
class IVirtualMemory;

// What methods do with values. A method on a copy edits `memory`; `target` is the data set behind it.

class CBuiltInBasicBase {
public:
    virtual ~CBuiltInBasicBase() = default;
    virtual void Execute() {}
    LONG GetStatus() const { return status_; }

protected:
    LONG status_ = 0;  // what it means depends on the built-in
};

// An exchange with the device. A failure throws CBuiltInAbortException; the status is then 2, else 0.
class CBuiltinComBase {
public:
    explicit CBuiltinComBase(IVirtualMemory* memory) : memory_(memory) {}
    virtual ~CBuiltinComBase() = default;

    virtual void Execute() = 0;
    LONG GetStatus() const { return status_; }

protected:
    void Exchange(const std::function<void()>& work);  // sets the status

    IVirtualMemory* memory_;

private:
    LONG status_ = 0;
};

// Writes the method's value of one parameter to the device; the data set keeps its own.
class CBuiltInSendValue : public CBuiltinComBase {
public:
    CBuiltInSendValue(IVirtualMemory* memory, IVirtualMemory* target, ICommunication* communication, LONG id)
        : CBuiltinComBase(memory), target_(target), communication_(communication), id_(id) {}
    void Execute() override;

private:
    IVirtualMemory* target_;
    ICommunication* communication_;
    LONG id_;
};

// Every value in which the method's memory differs from the data set.
class CBuiltInSendAllValues : public CBuiltinComBase {
public:
    CBuiltInSendAllValues(IVirtualMemory* memory, IVirtualMemory* target, ICommunication* communication)
        : CBuiltinComBase(memory), target_(target), communication_(communication) {}
    void Execute() override;

private:
    IVirtualMemory* target_;
    ICommunication* communication_;
};

// Reads one parameter into the method's memory; the data set keeps its own value.
class CBuiltInReadValue : public CBuiltinComBase {
public:
    CBuiltInReadValue(IVirtualMemory* memory, IVirtualMemory* target, ICommunication* communication, LONG id)
        : CBuiltinComBase(memory), target_(target), communication_(communication), id_(id) {}
    void Execute() override;

private:
    IVirtualMemory* target_;
    ICommunication* communication_;
    LONG id_;
};

// Copies every differing value into the data set. Status 3 after a failure, which goes no further.
class CBuiltInSaveValues : public CBuiltInBasicBase {
public:
    CBuiltInSaveValues(IVirtualMemory* memory, IVirtualMemory* target) : memory_(memory), target_(target) {}
    void Execute() override;

private:
    IVirtualMemory* memory_;
    IVirtualMemory* target_;
};

// One parameter's value to another one of the same type. Status 1 when it was taken.
class CBuiltInVarAssign : public CBuiltInBasicBase {
public:
    CBuiltInVarAssign(IVirtualMemory* memory, LONG destination, LONG source)
        : memory_(memory), destination_(destination), source_(source) {}
    void Execute() override;

private:
    IVirtualMemory* memory_;
    LONG destination_;
    LONG source_;
};

// A number to a parameter. Status 1 when its type can hold it.
class CBuiltInValueAssign : public CBuiltInBasicBase {
public:
    CBuiltInValueAssign(IVirtualMemory* memory, LONG id, double value)
        : memory_(memory), id_(id), value_(value) {}
    void Execute() override;

private:
    IVirtualMemory* memory_;
    LONG id_;
    double value_;
};
