/*
 * Checks the stored form of a repository, how loading merges with values already there, and what a
 * failed load leaves behind. Each test writes to a memory stream and rewinds it before reading.
 */
#include "dtm/runtime/Repository.h"

#include <gtest/gtest.h>
#include <stdexcept>

#include "dtm/runtime/BaseException.h"

namespace {

TEST(Repository, SavesItemsInTheOrderOfTheirNames) {
    const IStreamPtr stream = CStreamWrapper::CreateMemoryStream();
    CStreamWrapper wrapper(stream);
    CRepository repository;
    repository.SetItem(L"b", _variant_t(LONG{1}));
    repository.SetItem(L"a", _variant_t(L"x"));
    repository.Save(wrapper);

    // Reads the raw form first: a comes before b although b was set first.
    wrapper.ResetSeekPointer();
    EXPECT_EQ(wrapper.ReadDWORD(), 2u);
    EXPECT_EQ(wrapper.ReadString(), L"a");
    EXPECT_EQ(static_cast<_bstr_t>(wrapper.ReadVariant()), L"x");
    EXPECT_EQ(wrapper.ReadString(), L"b");

    wrapper.ResetSeekPointer();
    CRepository loaded;
    // The stream holds a, so this value is replaced; c is not in it and survives the load.
    loaded.SetItem(L"a", _variant_t(L"old"));
    loaded.SetItem(L"c", _variant_t(LONG{3}));
    loaded.Load(wrapper);
    EXPECT_FALSE(loaded.IsModified());
    EXPECT_EQ(static_cast<_bstr_t>(loaded.GetItem(L"a")), L"x");
    EXPECT_EQ(static_cast<LONG>(loaded.GetItem(L"c")), 3);
    EXPECT_THROW(loaded.GetItem(L"d"), std::runtime_error);
}

TEST(Repository, StopsAtTheFirstItemThatIsNotThere) {
    CStreamWrapper wrapper(CStreamWrapper::CreateMemoryStream());
    wrapper.WriteDWORD(0xFFFFFFFF);  // a damaged count
    wrapper.WriteString(L"a");
    wrapper.WriteVariant(_variant_t(LONG{1}));
    wrapper.ResetSeekPointer();

    CRepository repository;
    // A new repository counts as modified, so without this the check after the failed Load would
    // prove nothing.
    repository.ClearModified();
    EXPECT_THROW(repository.Load(wrapper), CBaseException);
    EXPECT_TRUE(repository.IsModified());
    // The one complete item was stored before the exception and is not taken back.
    EXPECT_EQ(static_cast<LONG>(repository.GetItem(L"a")), 1);
}

}  // namespace
