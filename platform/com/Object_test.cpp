/*
 * Tests how counted objects are built, aggregated and deleted, and what an empty smart pointer
 * does. COuter creates a CPart as a part of itself through the class that the fixture offers, and
 * passes on queries that it cannot answer. CPart counts its living instances, which the fixture
 * checks after each test.
 */
#include "platform/com/Object.h"

#include <gtest/gtest.h>

#include "platform/com/Apartment.h"
#include "platform/com/ClassObject.h"

namespace {

struct IPartName : IUnknown {
    static constexpr GUID iid = "61D8B7A4-9F3C-4E14-A7BE-2D3F5C7E1001"_guid;
    using Parent = IUnknown;
};
struct IOuterName : IUnknown {
    static constexpr GUID iid = "61D8B7A4-9F3C-4E14-A7BE-2D3F5C7E1002"_guid;
    using Parent = IUnknown;
};

constexpr CLSID CLSID_Part = "61D8B7A4-9F3C-4E14-A7BE-2D3F5C7E1003"_guid;

// Keeps a reference to itself until it ends, as an object does that hands itself to others while it is built.
class CPart : public CComObjectRoot<IPartName> {
public:
    CPart() { ++living; }
    ~CPart() { --living; }

    HRESULT FinalConstruct() {
        // The query goes to the outer object if there is one, so this is true inside a COuter and
        // false for a CPart on its own.
        outerAtStart = IOuterNamePtr(static_cast<IPartName*>(this));
        // Raises the count from 1 to 2 and back. If objects began at 0, the release would delete
        // this one in the middle of its construction.
        const IPartNamePtr self(this);
        return failure;
    }

    using IPartNamePtr = _com_ptr_t<IPartName>;
    using IOuterNamePtr = _com_ptr_t<IOuterName>;
    static inline int living = 0;
    // What FinalConstruct returns; a test sets it to make the creation fail.
    static inline HRESULT failure = S_OK;
    static inline bool outerAtStart = false;
};

// Has a CPart as a part of itself.
class COuter : public CComObjectRoot<IOuterName> {
public:
    HRESULT FinalConstruct() {
        // With an outer object the request must be for IUnknown: that one is the part's own,
        // counted apart from the outer object.
        return CoCreateInstance(CLSID_Part, GetUnknown(), CLSCTX_ALL, IUnknown::iid,
                                reinterpret_cast<void**>(&part_));
    }

protected:
    HRESULT InternalQueryInterface(REFIID iid, void** object) {
        const HRESULT result = CComObjectRoot::InternalQueryInterface(iid, object);
        // Its own interfaces come first, so IUnknown is always that of the outer object. While the
        // part is still being built `part_` is null and the query simply fails.
        return result == E_NOINTERFACE && part_ ? part_->QueryInterface(iid, object) : result;
    }

private:
    IUnknownPtr part_;
};

class ObjectTest : public testing::Test {
protected:
    ObjectTest() { CoInitialize(nullptr); }
    ~ObjectTest() override {
        // A leaked object leaves the count above zero, one deleted twice brings it below.
        EXPECT_EQ(CPart::living, 0);
        // Static, so it would otherwise carry over into the next test.
        CPart::failure = S_OK;
        CoUninitialize();
    }

    const com::OfferedClass<CPart> part_{CLSID_Part};
};

TEST_F(ObjectTest, IsDeletedOnceWhenFinalConstructionFails) {
    CPart::failure = E_ACCESSDENIED;
    CPart::IPartNamePtr part;
    EXPECT_EQ(part.CreateInstance(CLSID_Part), E_ACCESSDENIED);
    EXPECT_FALSE(part);
}

TEST_F(ObjectTest, CanBeAPartOfAnother) {
    _com_ptr_t<CComObject<COuter>> outer;
    ASSERT_EQ(CComObject<COuter>::CreateInstance(outer), S_OK);
    EXPECT_TRUE(CPart::outerAtStart);
    // COuter lacks this interface, so the query is answered by the part.
    const CPart::IPartNamePtr part(outer);
    ASSERT_TRUE(part);
    // Queries of the part go back to the outer object, so both show the same identity.
    EXPECT_EQ(IUnknownPtr(part).GetInterfacePtr(), outer->GetUnknown());
    EXPECT_TRUE(CPart::IOuterNamePtr(part));

    void* object = nullptr;
    // Refused because it asks for another interface than IUnknown along with an outer object.
    EXPECT_EQ(CoCreateInstance(CLSID_Part, outer->GetUnknown(), CLSCTX_ALL, IPartName::iid, &object),
              CLASS_E_NOAGGREGATION);
}

TEST_F(ObjectTest, AnEmptyPointerRaises) {
    const IDispatchPtr none;
    try {
        // The arrow raises on the empty pointer before any method is called, so FAIL is reached
        // only if it does not.
        none->GetTypeInfoCount(nullptr);
        FAIL() << "no exception";
    } catch (const _com_error& error) {
        EXPECT_EQ(error.Error(), E_POINTER);
        EXPECT_EQ(error.ErrorMessage(), L"Invalid pointer");
        // A code without a known text is shown by its number.
        EXPECT_EQ(_com_error(static_cast<HRESULT>(0x80040210)).ErrorMessage(), L"Unknown error 0x80040210");
    }
}

}  // namespace
