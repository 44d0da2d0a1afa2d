#include "dtm/Profibus/MasterSlaveBusInfo.h"

#include <gtest/gtest.h>
#include <thread>

#include "dtm/runtime/BaseException.h"
#include "dtm/runtime/ComApartment.h"

namespace {

std::wstring Document(const std::wstring& attributes) {
    return L"<FDT xmlns:fdt='x-schema:FDTDataTypesSchema.xml'><BusInformation><MasterSlaveBus " + attributes +
           L"/></BusInformation></FDT>";
}

class MasterSlaveBusInfo : public testing::Test {
    ComApartment apartment_;

protected:
    CMasterSlaveBusInfo info;
};

TEST_F(MasterSlaveBusInfo, KeepsItsAddressWhenADocumentIsRefused) {
    info.SetBusAddress(12);
    info.SetBusMasterConfigurationPart(L"00FF");
    for (const std::wstring& refused :
         {std::wstring(L"<FDT><BusInformation>"), std::wstring(L"<FDT><BusInformation/></FDT>"),
          Document(L"busAddress='5'"), Document(L"busAddress='' busMasterConfigurationPart='0'"),
          Document(L"busAddress='-1' busMasterConfigurationPart='0'")}) {
        EXPECT_THROW(info.Parse(refused), CBaseException);
        EXPECT_EQ(info.GetBusAddress(), 12);
        EXPECT_EQ(info.GetBusMasterConfigurationPart(), L"00FF");
    }
    EXPECT_TRUE(info.IsModified());
}

TEST_F(MasterSlaveBusInfo, ReadsTheAddressAsANumber) {
    info.Parse(Document(L"busAddress='007' busMasterConfigurationPart=''"));
    EXPECT_EQ(info.GetBusAddress(), 7);
    EXPECT_NE(info.BuildXML().find(L"busAddress='7'"), std::wstring::npos);

    info.Parse(Document(L"busAddress='300' busMasterConfigurationPart=''"));  // no address of a station
    EXPECT_THROW(info.GetBusAddress(), CBaseException);

    info.Parse(L"<FDT/>");
    EXPECT_THROW(info.GetBusAddress(), CBaseException);
    EXPECT_NE(info.BuildXML().find(L"busAddress=''"), std::wstring::npos);
}

TEST_F(MasterSlaveBusInfo, LoadsWhatItStoredWithoutAnAddress) {
    info.SetBusMasterConfigurationPart(L"00FF");
    const std::wstring stored = info.WriteToXML();
    info.SetBusAddress(3);
    info.LoadFromXML(stored);
    EXPECT_FALSE(info.IsModified());
    EXPECT_EQ(info.WriteToXML(), stored);
    EXPECT_THROW(info.Parse(stored), CBaseException);
}

TEST_F(MasterSlaveBusInfo, KeepsTextsOfAnyKind) {
    const std::wstring text = L"'<&>\"\n";
    info.SetBusAddress(1);
    info.SetBusMasterConfigurationPart(text);
    CMasterSlaveBusInfo copy;
    copy.LoadFromXML(info.WriteToXML());
    EXPECT_EQ(copy.GetBusMasterConfigurationPart(), text);
    EXPECT_TRUE(copy.IsEqual(info));
    EXPECT_EQ(info.GetNode()->selectSingleNode(L"MasterSlaveBus/@busMasterConfigurationPart")->Gettext(),
              text);
}

// As the data set is published on one thread while the frame moves the device on another.
TEST_F(MasterSlaveBusInfo, LosesNoChangeWhileItIsWritten) {
    info.SetBusMasterConfigurationPart(L"00FF");
    std::atomic<bool> changing = true;
    std::thread frame([&] {
        for (int n = 0; n < 2000; ++n) info.SetBusAddress(static_cast<BYTE>(n % 126));
        changing = false;
    });
    std::wstring written;
    while (changing) {
        info.ClearModified();
        written = info.WriteToXML();
    }
    frame.join();
    if (info.IsModified()) written = info.WriteToXML();
    EXPECT_EQ(written, info.WriteToXML());
}

}  // namespace
