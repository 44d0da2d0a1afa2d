#include "ui/framework/ChoiceCollection.h"

#include <gtest/gtest.h>

namespace {

CChoiceCollection MakeChoices() {
    CChoiceCollection choices;
    choices.Add(CChoice(L"Off", L"0"));
    choices.Add(CChoice(L"Open", L"1"));
    choices.Add(CChoice(L"Opened", L"1"));
    return choices;
}

TEST(ChoiceCollection, FindsTheCurrentChoiceByItsTag) {
    CChoiceCollection choices = MakeChoices();
    EXPECT_TRUE(choices.GetSelected().IsEmpty());
    EXPECT_EQ(choices.SelectByTag(L"1"), 1) << "the first of two";
    EXPECT_EQ(choices.GetSelected().GetCaption(), L"Open");
    EXPECT_EQ(choices.SelectByTagIfPresent(L"2"), -1);
    EXPECT_EQ(choices.GetSelectedIndex(), 1);
    choices.SetSelectedIndex(3);
    EXPECT_EQ(choices.GetSelectedIndex(), 1);
    EXPECT_EQ(choices.SelectByTag(L"2"), -1);
    EXPECT_EQ(choices.GetSelectedIndex(), -1);
}

TEST(ChoiceCollection, AnswersTheEmptyChoiceOutsideItsList) {
    CChoiceCollection choices = MakeChoices();
    choices.SetSelectedIndex(2);
    for (const int index : {-1, 3}) {
        EXPECT_TRUE(choices.GetAt(index).IsEmpty());
        EXPECT_EQ(choices.GetAt(index).GetTag(), L"");
    }
    EXPECT_FALSE(choices.GetAt(0).IsEmpty());
    choices.Clear();
    EXPECT_EQ(choices.GetSelectedIndex(), 2);
    EXPECT_TRUE(choices.GetSelected().IsEmpty());
}

TEST(ChoiceCollection, IsEqualByCaptionsAndTagsInTheirOrder) {
    CChoiceCollection choices = MakeChoices();
    choices.SetSelectedIndex(1);
    EXPECT_EQ(choices, MakeChoices());
    CChoiceCollection other;
    for (const int index : {1, 0, 2}) other.Add(choices.GetAt(index));
    EXPECT_NE(choices, other);
}

}  // namespace
