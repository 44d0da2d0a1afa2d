#include "ui/framework/testing/TestDtm.h"

#include <gtest/gtest.h>

#include "dtm/runtime/ComApartment.h"
#include "ui/framework/GlobalUtilities.h"

namespace {

class TestDtmTest : public testing::Test {
protected:
    IXMLDOMDocument2Ptr ValuesOf(const std::wstring& tags) {
        _bstr_t values;
        dtm->GetViewData(2, _bstr_t(L"<ListOfControls>" + tags + L"</ListOfControls>").GetBSTR(),
                         values.GetAddress());
        return CGlobalUtilities::LoadXml(values.str());
    }
    std::wstring Set(LONG id, const wchar_t* value) {
        _bstr_t error;
        _com_util_CheckError(dtm->SetEngineeringValue(2, id, _bstr_t(value).GetBSTR(), error.GetAddress()));
        return error.str();
    }

    ComApartment apartment;
    TestDtmPtr dtm = CTestDtm::Make(L"C:" SOURCE_FOLDER "/ui/framework/testing/EveryControl.xml");
};

TEST_F(TestDtmTest, DescribesViewsOneByOneWithTheirValues) {
    _bstr_t layout;
    dtm->GetLayoutDescription(nullptr, 2, layout.GetAddress());
    const auto entries =
        CGlobalUtilities::LoadXml(layout.str())->selectNodes(L"//@assignedApplicationViewId");
    EXPECT_EQ(entries->Getlength(), 3);
    while (const IXMLDOMNodePtr entry = entries->nextNode()) {
        const LONG viewId = static_cast<LONG>(CGlobalUtilities::ToULong(entry->Gettext().str()));
        dtm->GetLayoutDescriptionAlt(nullptr, 2, viewId, layout.GetAddress());
        const auto view = CGlobalUtilities::LoadXml(layout.str());
        EXPECT_EQ(view->selectNodes(L"//GenericView")->Getlength(), 1);
        EXPECT_EQ(view->selectNodes(L"//Entry")->Getlength(), 0);

        _bstr_t values;
        dtm->GetViewDataForControls(nullptr, 2, viewId, values.GetAddress());
        EXPECT_EQ(CGlobalUtilities::LoadXml(values.str())->selectNodes(L"//ControlData")->Getlength(),
                  view->selectNodes(L"//GenericView/*/@tag")->Getlength());
    }
}

TEST_F(TestDtmTest, TakesRefusesAndFails) {
    EXPECT_EQ(Set(10, L"60"), L"");
    dtm->refusals[10] = L"Too fast";
    EXPECT_EQ(Set(10, L"70"), L"Too fast");
    EXPECT_EQ(CGlobalUtilities::GetNodeValue(ValuesOf(L"<Control tag='10'/>"), L"//@value"), L"60");
    EXPECT_EQ(dtm->CallsOf(L"SetEngineeringValue"),
              (std::vector<std::wstring>{L"SetEngineeringValue 2 10 60", L"SetEngineeringValue 2 10 70"}));

    dtm->failures[L"SetEngineeringValue"] = L"The data set is locked";
    try {
        Set(10, L"80");
        FAIL();
    } catch (const _com_error& error) {
        EXPECT_EQ(error.Description(), L"The data set is locked");
    }
    dtm->isGone = true;
    VARIANT_BOOL done = VARIANT_TRUE;
    EXPECT_EQ(dtm->LockDataSet(&done), RPC_E_DISCONNECTED);
    EXPECT_EQ(done, VARIANT_FALSE);
}

TEST_F(TestDtmTest, IsCountedUntilNobodyHoldsIt) {
    EXPECT_EQ(CTestDtm::living, 1);
    IParameterAccessPtr access(dtm->GetUnknown());
    dtm = nullptr;
    EXPECT_EQ(CTestDtm::living, 1);
    access = nullptr;
    EXPECT_EQ(CTestDtm::living, 0);
}

}  // namespace
