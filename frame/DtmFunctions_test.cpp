/*
 * Checks both readers, first on the function list of a running DTM and then on texts that name no
 * function.
 */
#include "frame/DtmFunctions.h"

#include <gtest/gtest.h>

#include "frame/FdtDocuments.h"
#include "frame/testing/GenericDtmHost.h"

TEST(DtmFunctions, AreReadFromTheListOfADtm) {
    GenericDtmHost host;
    HostedDtm& hosted = host.AddRunningDtm();
    // Offered only while the DTM communicates. This one has been given no communication, so the
    // function is listed, but disabled.
    host.dtm->GetFunctionManager()->AddFunction(1001, L"Control", CTestControl::progId,
                                                FunctionAvailability::WhileCommunicating, false);
    const std::vector<DtmFunction> functions = hosted.GetFunctions();
    // Two functions of the DTM itself and the added one, which comes last.
    ASSERT_EQ(functions.size(), 3u);
    EXPECT_EQ(functions[0].id, CGenericDtm::controlFunction);
    EXPECT_EQ(functions[0].label, L"Offline Parameters");
    EXPECT_TRUE(functions[0].isEnabled);
    EXPECT_EQ(functions[2].id, 1001);
    EXPECT_EQ(functions[2].label, L"Control");
    EXPECT_FALSE(functions[2].isEnabled);

    EXPECT_TRUE(ReadDtmFunctions(L"").empty());
    EXPECT_EQ(ReadFunctionId(FunctionCallDocument(1001)), 1001);
    EXPECT_EQ(ReadFunctionId(L"<FDT/>"), 0);
}
