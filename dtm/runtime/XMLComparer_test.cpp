#include "dtm/runtime/XMLComparer.h"

#include <gtest/gtest.h>

#include "dtm/runtime/ComApartment.h"
#include "dtm/runtime/XMLLoader.h"

TEST(XMLComparer, ComparesDocumentsByTheirAttributes) {
    const ComApartment apartment;
    const auto load = [](const wchar_t* text) {
        return GetXMLLoader().LoadFromString(text, false, GetNullNamespaceManager());
    };
    const wchar_t* const original = L"<R a='1' b='2'><C x='3'/><D y='4'>text</D></R>";
    const struct {
        const wchar_t* other;
        bool equal;
    } cases[] = {
        {L"<R b='2' a='1' xmlns:n='urn:n'><D y='4'>other</D><E/><C x='3'/></R>", true},
        {L"<R a='1' b='2'><C x='3'/><D y='5'/></R>", false},
        {L"<R a='1' b='2'><C x='3'/><D z='4'/></R>", false},
        {L"<R a='1' b='2'><C x='3'/></R>", false},
        {L"<R a='1' b='2'><C x='3'><D y='4'/></C></R>", false},
    };
    for (const auto& [other, equal] : cases) {
        EXPECT_EQ(CXMLComparer::Compare(load(original), load(other)), equal) << other;
    }
    EXPECT_TRUE(CXMLComparer::Compare(nullptr, nullptr));
    EXPECT_FALSE(CXMLComparer::Compare(load(original), nullptr));
}
