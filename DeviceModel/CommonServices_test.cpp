#include "DeviceModel/CommonServices.h"

#include <gmock/gmock.h>

#include "DeviceModel/DirectoryHelper.h"
#include "dtm/runtime/BaseException.h"
#include "dtm/runtime/LogCapture.h"

using testing::HasSubstr;

TEST(DeviceModelLogger, LogsInTheNameOfTheDeviceModel) {
    LogCapture log;
    {
        CCommonServices services;
        for (const ULONG level : {0, 1, 2, 3, 7}) services.GetLogger()->Log(level, L"message", L"details");
    }
    std::wstring levels;
    for (const std::wstring& record : log.GetRecords()) {
        EXPECT_THAT(record, HasSubstr(L", >>DeviceModel<<"));
        levels += record.at(record.find(L"Level: ") + 7);
    }
    EXPECT_EQ(levels, L"3123443");  // with its beginning and its end
}

TEST(LookupService, KeepsTheFirstNameOfAnIdAndTheFirstIdOfAName) {
    CLookupService names;
    names.AddName(10, L"A");
    names.AddName(10, L"B");
    names.AddName(11, L"A");
    EXPECT_EQ(names.GetNameForID(10), L"A");
    EXPECT_EQ(names.GetIDForName(L"B"), 10);
    EXPECT_EQ(names.GetIDForName(L"A"), 10);
    EXPECT_EQ(names.GetNameForID(11), L"A");
    EXPECT_EQ(names.GetNameForID(-5), L"No name for -5");
    try {
        names.GetIDForName(L"a");
        FAIL() << "names are case-sensitive";
    } catch (const CBaseException& failure) {
        EXPECT_EQ(failure.GetErrorText(), L"no id for name a found");
    }
}

TEST(DirectoryHelper, PutsPathsWithoutDriveBelowTheLibrary) {
    const std::wstring folder = CDirectoryHelper::GetModuleFolder();
    EXPECT_TRUE(folder.ends_with(L'\\'));
    EXPECT_EQ(CDirectoryHelper::MakeAbsolutePath(L"XML\\DTMInfo.xml"), folder + L"XML\\DTMInfo.xml");
    EXPECT_EQ(CDirectoryHelper::MakeAbsolutePath(L"C:\\DTMInfo.xml"), L"C:\\DTMInfo.xml");
}
