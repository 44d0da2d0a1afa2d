/*
 * Tests the editing rules on the text alone, without a window. They cover the cut to the limit,
 * the joining of changes for undo and the treatment of "\r\n" as one step. Each test builds its
 * own EditText, but the steps within a test build on each other.
 */
#include "platform/window/EditText.h"

#include <gtest/gtest.h>

namespace {

TEST(EditTextTest, WhatIsInsertedReplacesTheSelectionAsFarAsTheLimitLetsIt) {
    // The limit of 5 leaves room for one character beside "abcd". In the last two cases the cut
    // falls inside "\r\n", so the "\r" goes as well. The case from 4 to 1 selects backwards.
    const struct {
        std::size_t anchor, caret;
        const wchar_t* inserted;
        const wchar_t* text;
    } cases[] = {
        {2, 2, L"x", L"abxcd"},      {2, 2, L"xyz", L"abxcd"},   {4, 1, L"xyz", L"axyz"},
        {0, 4, L"xyzuvw", L"xyzuv"}, {4, 4, L"a\r\n", L"abcda"}, {4, 4, L"\r\n", L"abcd"},
    };
    for (const auto& item : cases) {
        EditText edit;
        edit.SetLimit(5);
        edit.SetText(L"abcd");
        edit.Select(item.anchor, item.caret);
        edit.Paste(item.inserted);
        EXPECT_EQ(edit.Text(), item.text);
    }
    EditText full;
    full.SetText(L"longer than its limit");
    full.SetLimit(3);
    // Without the selection 17 characters remain, far above 3, so nothing fits and the selection
    // has to survive.
    full.Select(0, 4);
    EXPECT_FALSE(full.Type(L"x"));
    EXPECT_EQ(full.SelectedText(), L"long");
}

TEST(EditTextTest, UndoTakesBackWhatWasTypedInOneGoAndThenTheUndoing) {
    EditText edit;
    edit.SetText(L"12");
    EXPECT_FALSE(edit.Undo());
    edit.Select(2, 2);
    for (const wchar_t* text : {L"3", L"4", L"5"}) edit.Type(text);
    edit.DeleteBack();
    edit.DeleteBack();
    // Both deletions form one run, so this returns to the text before the first of them; the
    // second undo swaps back to "123".
    EXPECT_TRUE(edit.Undo());
    EXPECT_EQ(edit.Text(), L"12345");
    EXPECT_TRUE(edit.Undo());
    EXPECT_EQ(edit.Text(), L"123");

    edit.SetText(L"");
    edit.Type(L"a");
    edit.Type(L"b");
    // Ends the typing run; otherwise the undo would take "a" and "b" away too.
    edit.Select(0, 0);
    edit.Type(L"c");
    edit.Undo();
    EXPECT_EQ(edit.Text(), L"ab");
}

TEST(EditTextTest, ALineBreakIsOneStep) {
    EditText edit;
    edit.SetText(L"a\r\nb c");
    EXPECT_EQ(edit.Next(1), 3U);
    EXPECT_EQ(edit.Previous(3), 1U);
    edit.Select(2, 2);
    EXPECT_EQ(edit.Caret(), 1U);
    edit.DeleteForward();
    EXPECT_EQ(edit.Text(), L"ab c");
    EXPECT_EQ(edit.NextWord(0), 3U);
    EXPECT_EQ(edit.PreviousWord(3), 0U);
    edit.Select(4, 4);
    EXPECT_FALSE(edit.DeleteForward());
    edit.Select(0, 0);
    EXPECT_FALSE(edit.DeleteBack());
}

}  // namespace
