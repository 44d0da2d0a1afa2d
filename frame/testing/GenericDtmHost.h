#pragma once

#include <ostream>

#include "frame/Host.h"
#include "frame/testing/GenericDtm.h"
#include "frame/testing/TestControl.h"

// In the names of tests that run with both versions.
inline void PrintTo(FrameVersion version, std::ostream* text) {
    *text << (version == FrameVersion::v1_2 ? "FDT 1.2" : "FDT 1.2.1");
}

// A host for CGenericDtm and CTestControl. `dtm` and `control` are those that it has created last.
class GenericDtmHost : public Host {
public:
    explicit GenericDtmHost(FrameVersion version = FrameVersion::v1_2_1);

    HostedDtm& AddRunningDtm();
    std::wstring OpenControl(HostedDtm& hosted);  // its invoke id

    CGenericDtm* dtm = nullptr;  // the host owns it
    _com_ptr_t<CComObject<CTestControl>> control;
};
