/*
 * Tests the channel dictionary through its DLL, as a client would use it. The fixture registers
 * the module, creates a collection through COM and undoes both afterwards. The tests cover
 * registration, lookup by position and name, and use by two threads at once.
 */
#include <gtest/gtest.h>
#include <thread>

#include "interfaces/NorvixSatellite.h"
#include "platform/com/Apartment.h"
#include "platform/com/ComError.h"
#include "platform/com/Stream.h"
#include "platform/system/Module.h"

namespace {

// Only for entry points without parameters. Loading a DLL that is already in the process just adds
// to its load count, so the call reaches the same module that serves the living objects.
HRESULT CallEntryPoint(const char* name) {
    const HMODULE module = LoadLibraryW(L"NorvixSatellite_01.dll");
    const auto function = reinterpret_cast<HRESULT (*)()>(GetProcAddress(module, name));
    const HRESULT result = function ? function() : E_NOTIMPL;
    FreeLibrary(module);
    return result;
}

class ChannelDictionaryTest : public testing::Test {
protected:
    ChannelDictionaryTest() {
        CoInitialize(nullptr);
        EXPECT_EQ(CallEntryPoint("DllRegisterServer"), S_OK);
        EXPECT_EQ(channels.CreateInstance(CLSID_ChannelDictionary), S_OK);
    }
    ~ChannelDictionaryTest() override {
        // Let go by hand, because the member itself would be destroyed only after CoUninitialize.
        channels = nullptr;
        // The result is not checked, since a test may have unregistered the module already.
        CallEntryPoint("DllUnregisterServer");
        CoUninitialize();
    }

    // A stream serves merely as a COM object that is easy to make and different from every other.
    static IUnknownPtr MakeItem() {
        IStreamPtr stream;
        CreateStreamOnHGlobal(nullptr, TRUE, &stream);
        return stream;
    }
    IUnknownPtr Add(const wchar_t* name) {
        const IUnknownPtr item = MakeItem();
        EXPECT_EQ(channels->Add(_bstr_t(name).GetBSTR(), item), S_OK);
        return item;
    }
    IUnknownPtr Find(const _variant_t& index) {
        IUnknownPtr item;
        const HRESULT result = channels->GetItem(index, &item);
        // Checks with every lookup that the result and the returned pointer agree.
        EXPECT_EQ(result, item ? S_OK : E_INVALIDARG);
        return item;
    }
    LONG Count() {
        // No real count is negative, so a call that sets nothing shows up.
        LONG count = -1;
        channels->GetCount(&count);
        return count;
    }

    IChannelDictionaryPtr channels;
};

}  // namespace

TEST_F(ChannelDictionaryTest, IsCreatedOnlyWhileItsModuleIsRegistered) {
    IUnknownPtr object;
    ASSERT_EQ(object.CreateInstance(CLSID_ChannelDictionary), S_OK);
    EXPECT_EQ(OleRun(object), S_OK);
    EXPECT_TRUE(IFdtChannelCollectionPtr(object));
    // The fixture's collection and this object are still alive, so the module must refuse to be
    // unloaded.
    EXPECT_EQ(CallEntryPoint("DllCanUnloadNow"), S_FALSE);

    EXPECT_EQ(CallEntryPoint("DllUnregisterServer"), S_OK);
    EXPECT_EQ(object.CreateInstance(CLSID_ChannelDictionary), REGDB_E_CLASSNOTREG);
}

TEST_F(ChannelDictionaryTest, FindsItemsByPositionAndName) {
    // The second item is named "1" to tell names from positions: the text "1" has to find it, the
    // number 1 the first item.
    const IUnknownPtr first = Add(L"b"), second = Add(L"1"), third = Add(L"a");
    EXPECT_EQ(Count(), 3);

    const struct {
        _variant_t index;
        IUnknownPtr item;
    } cases[] = {
        {LONG{1}, first},        {LONG{2}, second},  {LONG{3}, third},    {_variant_t(3.0), third},
        {LONG{0}, nullptr},      {LONG{4}, nullptr}, {LONG{-1}, nullptr}, {L"b", first},
        {L"1", second},          {L"a", third},      {L"A", nullptr},     {L"", nullptr},
        {_variant_t(), nullptr},
    };
    for (const auto& [index, item] : cases) {
        EXPECT_EQ(Find(index), item) << "type " << index.vt << ", value " << index.llVal;
    }

    EXPECT_EQ(channels->RemoveAll(), S_OK);
    EXPECT_EQ(Count(), 0);
    EXPECT_FALSE(Find(LONG{1}));
}

// The writer empties the collection after every 100th item. As 2000 is a multiple of 100, the last
// round empties it too, and "last" ends up alone at position 1. Another number of rounds must keep
// this, or the final check fails.
TEST_F(ChannelDictionaryTest, IsFilledAndReadByTwoThreads) {
    constexpr LONG rounds = 2000;
    std::thread writer([this] {
        for (LONG i = 0; i < rounds; ++i) {
            Add(L"channel");
            if (i % 100 == 99) channels->RemoveAll();
        }
        Add(L"last");
    });
    IUnknownPtr last;
    // Ends for certain once the writer is done, since nothing removes "last".
    while (!last) {
        IUnknownPtr first;  // keeps living when the writer takes it out
        channels->GetItem(_variant_t(LONG{1}), &first);
        channels->GetItem(_variant_t(L"last"), &last);
    }
    writer.join();
    EXPECT_EQ(Find(LONG{1}), last);
}
