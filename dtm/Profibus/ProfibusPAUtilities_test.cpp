#include "dtm/Profibus/ProfibusPAUtilities.h"

#include <gtest/gtest.h>

#include "dtm/runtime/FailureOf.h"

TEST(DeviceAccessWithoutDevice, SaysSo) {
    CProfibusPAUtilities utilities;
    EXPECT_FALSE(utilities.IsConnected());
    EXPECT_EQ(FailureOf([&] { utilities.QuickConnect(); }), L"528");
    EXPECT_EQ(FailureOf([&] { utilities.ReadFromDevice(0, 1); }), L"528");
    EXPECT_EQ(FailureOf([&] { utilities.ObtainOwnership(0); }), L"528");
    CDPV1AccessSynchron access;
    EXPECT_EQ(FailureOf([&] { access.Write(0, 1, L"00"); }), L"528");
    EXPECT_EQ(FailureOf([&] { access.IsConnected(); }), L"528");
    access.Abort();
}

TEST(BinHexString, IsReadByteByByte) {
    using Utilities = CProfibusPAUtilities;
    EXPECT_EQ(Utilities::GetByteFromBinHexString(L"0aFf", 0), 10);
    EXPECT_EQ(Utilities::GetByteFromBinHexString(L"0aFf", 1), 255);
    EXPECT_EQ(Utilities::GetByteFromBinHexString(L"G1", 0), 1);
    EXPECT_EQ(Utilities::GetWordFromBinHexString(L"5678", 0, true), 0x5678);
    EXPECT_EQ(Utilities::GetWordFromBinHexString(L"5678", 0, false), 0x7856);
    EXPECT_EQ(FailureOf([] { Utilities::GetByteFromBinHexString(L"0aF", 1); }), L"513");
    EXPECT_EQ(FailureOf([] { Utilities::GetWordFromBinHexString(L"5678", 1, true); }), L"513");
}
