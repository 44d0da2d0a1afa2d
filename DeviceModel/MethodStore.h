#pragma once

#include <map>
#include <memory>

#include "DeviceModel/IMethod.h"

class ICommonServices;

// The methods of a device model by their ids. Filled at start-up, then only read.
class CMethodStore {
public:
    explicit CMethodStore(ICommonServices& commonServices) : commonServices_(commonServices) {}

    // A second method with the same id takes the place of the first one. The name becomes known to the name
    // lookup.
    void AddMethod(LONG id, std::unique_ptr<IMethod> method);
    IMethod* GetMethod(LONG id);  // null, and a log record, for an unknown id

private:
    ICommonServices& commonServices_;
    std::map<LONG, std::unique_ptr<IMethod>> methods_;
};
