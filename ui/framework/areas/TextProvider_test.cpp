/*
 * Checks where a text comes from: the DTM, the English table or the key itself. One provider is
 * tested without a source, with a test DTM whose texts can be changed or which can be gone, and
 * with a small class that stands for the wider services.
 */
#include "ui/framework/areas/TextProvider.h"

#include <gtest/gtest.h>

#include "dtm/runtime/ComApartment.h"
#include "ui/framework/testing/TestDtm.h"

namespace {

class TextProviderTest : public testing::Test {
protected:
    // Declared first, so that it is there before the DTM is made and is left only after the DTM
    // and the provider have let go of their references.
    ComApartment apartment;
    TestDtmPtr dtm = CTestDtm::Make();
    CTextProvider texts;
};

TEST_F(TextProviderTest, HasItsOwnTextsWithoutADtm) {
    EXPECT_EQ(texts.Translate(L"BUTTON_LABEL"), L"##BUTTON_LABEL");
    EXPECT_EQ(texts.GetText(UIText::OutsideRange), L"Numeric value must be within {min} and {max}");
    // No English text has the id 2, so the key comes back with its mark.
    EXPECT_EQ(texts.GetText(2), L"##UI_TEXT_2");
    EXPECT_EQ(texts.TranslateName(L"Actuator"), L"Actuator");
}

TEST_F(TextProviderTest, AsksTheDtmEachTime) {
    texts.SetSecondSource(dtm);
    // Text 32 is there but empty, which is not the same as missing: it comes back empty and not as
    // "Expand". Connected has no entry at all and falls back to English.
    dtm->texts = {{L"UI_TEXT_31", L"Einklappen"}, {L"UI_TEXT_32", L""}, {L"NAME", L"Antrieb"}};
    EXPECT_EQ(texts.Translate(L"NAME"), L"Antrieb");
    EXPECT_EQ(texts.Translate(L"OTHER"), L"##OTHER");
    EXPECT_EQ(texts.GetText(UIText::Collapse), L"Einklappen");
    EXPECT_EQ(texts.GetText(UIText::Expand), L"");
    EXPECT_EQ(texts.GetText(UIText::Connected), L"Connected");
    EXPECT_EQ(texts.TranslateName(L"NAME"), L"Antrieb");
    EXPECT_EQ(texts.TranslateName(L"OTHER"), L"OTHER");

    // The new text shows without setting the source again, which a cache in the provider would
    // break.
    dtm->texts[L"NAME"] = L"Actuator";
    EXPECT_EQ(texts.Translate(L"NAME"), L"Actuator");
}

TEST_F(TextProviderTest, NeedsNoDtmThatHasGone) {
    texts.SetSecondSource(dtm);
    // The provider still holds its reference, but the DTM no longer answers with texts, so the
    // fallbacks apply.
    dtm->isGone = true;
    EXPECT_EQ(texts.GetText(UIText::Disconnected), L"Disconnected");
    EXPECT_EQ(texts.TranslateName(L"Actuator"), L"Actuator");
    // The provider now holds the last reference: one DTM lives until the source is set to null,
    // which releases it.
    dtm = nullptr;
    EXPECT_EQ(CTestDtm::living, 1);
    texts.SetSecondSource(nullptr);
    EXPECT_EQ(CTestDtm::living, 0);
}

// A DTM with the wider services; it offers its texts only.
class WiderServices : public CComObjectRoot<IDispatchImpl<IDtmUIServicesEx>> {
public:
    // The prefix tells which source has answered: "KEY" becomes "wide KEY".
    HRESULT TranslateText(BSTR key, BSTR* text) override {
        *text = (L"wide " + _bstr_t(key, true)).copy();
        return S_OK;
    }
    HRESULT RegisterActiveXControl(BSTR, BSTR, IDtmActiveXControl*, VARIANT_BOOL, VARIANT_BOOL*) override {
        return E_NOTIMPL;
    }
    HRESULT UnregisterActiveXControl(BSTR, VARIANT_BOOL, VARIANT_BOOL*) override { return E_NOTIMPL; }
    HRESULT CloseRequest(BSTR) override { return E_NOTIMPL; }
    HRESULT LockDataSet(VARIANT_BOOL*) override { return E_NOTIMPL; }
    HRESULT UnlockDataSet(VARIANT_BOOL*) override { return E_NOTIMPL; }
    HRESULT GetVersionInfo(BSTR*) override { return E_NOTIMPL; }
    HRESULT GetDTMInfo(BSTR*) override { return E_NOTIMPL; }
};

TEST_F(TextProviderTest, AsksTheWiderServicesAloneWhereThereAreSome) {
    _com_ptr_t<CComObject<WiderServices>> services;
    CComObject<WiderServices>::CreateInstance(services);
    texts.SetFirstSource(services);
    texts.SetSecondSource(dtm);
    EXPECT_EQ(texts.Translate(L"KEY"), L"wide KEY");
    // The second source is not asked even once when the first is set.
    EXPECT_TRUE(dtm->calls.empty());
}

}  // namespace
