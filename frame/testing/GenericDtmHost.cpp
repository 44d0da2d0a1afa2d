/*
 * Offers the generic DTM and its control under their ProgIDs and remembers the instance created
 * last, so that a test can reach the C++ object behind the interfaces.
 */
#include "frame/testing/GenericDtmHost.h"

#include <gtest/gtest.h>

#include "frame/FdtDocuments.h"
#include "platform/system/Module.h"

GenericDtmHost::GenericDtmHost(FrameVersion version) : Host(version) {
    onCallWithLock = [](const FrameCall& call) { ADD_FAILURE() << call.method << " came with a lock held"; };
    // The library of the satellite lies beside the program.
    const std::wstring program = GetModuleFileNameW(nullptr);
    // Cuts the path before its last backslash: C:\bin\tests.exe gives C:\bin.
    SetSystemDirectory(program.substr(0, program.rfind(L'\\')));
    Offer(CGenericDtm::progId, [this]() -> IUnknownPtr {
        _com_ptr_t<CComObject<CGenericDtmObject>> object;
        if (FAILED(CComObject<CGenericDtmObject>::CreateInstance(object))) return nullptr;
        // This pointer holds no reference, so it must not be used once the host has let go of the
        // DTM.
        dtm = &object->GetDtm();
        return object->GetUnknown();
    });
    Offer(CTestControl::progId, [this]() -> IUnknownPtr {
        CComObject<CTestControl>::CreateInstance(control);
        return control->GetUnknown();
    });
}

// A step that fails is reported to the test, but the DTM is returned all the same, so the caller
// goes on with one that may not be running.
HostedDtm& GenericDtmHost::AddRunningDtm() {
    HostedDtm& hosted = AddDtm(CGenericDtm::progId);
    EXPECT_TRUE(hosted.Enter());
    EXPECT_TRUE(hosted.Start(hosted.FindDeviceType(CGenericDtm::deviceTypeName)));
    return hosted;
}

std::wstring GenericDtmHost::OpenControl(HostedDtm& hosted) {
    const std::wstring invokeId = hosted.OpenControl(FunctionCallDocument(CGenericDtm::controlFunction));
    EXPECT_NE(invokeId, L"");
    return invokeId;
}
