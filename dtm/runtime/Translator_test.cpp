#include "dtm/runtime/Translator.h"

#include <gtest/gtest.h>

#include "dtm/runtime/ComApartment.h"
#include "dtm/runtime/FailureOf.h"
#include "dtm/runtime/LanguageSupport.h"
#include "dtm/runtime/XMLLoader.h"

TEST(Translator, TranslatesTheBracedAttributesOfADocument) {
    const ComApartment apartment;
    GetLanguageSupport().SetText(L"TITLE", L"Ventil & mehr");
    const auto document = GetXMLLoader().LoadFromString(
        L"<a t='{TITLE}' u='{TITLE' v='{' w='{}'><b t='{NONE}' u='x{TITLE}'/></a>", false,
        GetNullNamespaceManager());
    CTranslator::TranslateAttributeValues(document->selectSingleNode(L"//b"));
    EXPECT_EQ(document->GetdocumentElement()->Getxml(),
              L"<a t=\"Ventil &amp; mehr\" u=\"{TITLE\" v=\"{\" w=\"##\">"
              L"<b t=\"##NONE\" u=\"x{TITLE}\"/></a>");
    EXPECT_EQ(FailureOf([] { CTranslator::TranslateAttributeValues(nullptr); }), L"551");
    GetLanguageSupport().Clear();
}
