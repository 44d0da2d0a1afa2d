#pragma once

#include <memory>
#include <string>

#include "dtm/object/DtmState.h"

class CXMLTagFilter;
class IDTMStatus;

// What depends on the frame's FDT version: the calls that it allows in each state of the DTM, and the
// elements that its schemas do not know.
class CFdtVersionExtenderBase {
public:
    virtual ~CFdtVersionExtenderBase() = default;

    virtual LONG GetFdtVersion() = 0;  // an FdtVersion
    virtual CXMLTagFilter* GetTagFilter() = 0;
    virtual bool IsOutgoingCallAllowed(OutgoingCall call) = 0;
    std::wstring GetConditionName(OutgoingCall call);
};

// For an FdtVersion; any number but Fdt_1_2_1 counts as FDT 1.2. The status belongs to the DTM and stays.
std::unique_ptr<CFdtVersionExtenderBase> CreateFdtVersionExtender(LONG fdtVersion, IDTMStatus* status);
