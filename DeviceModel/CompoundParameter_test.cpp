/*
 * Checks how references are followed through index arrays and collections, and that commands and
 * images work with them. The fixture fills the online memory with three numbers and an array whose
 * elements cover the cases: a plain reference, a loop, a step read from a parameter, an open step
 * and a wrong kind. The tests then resolve indexes and keys against that memory and compare ids,
 * values or exceptions.
 */
#include "DeviceModel/CompoundParameter.h"

#include "DeviceModel/CommandDataAssembler.h"
#include "DeviceModel/CommandDataDisassembler.h"
#include "DeviceModel/ModelTest.h"
#include "DeviceModel/NumericParameter.h"
#include "dtm/runtime/BaseException.h"

namespace {

constexpr LONG inArray = CParameterBase::IndexArray;
constexpr LONG inCollection = CParameterBase::Collection;

// The numbers 10, 20 and 1 as parameters 1 to 3, and an array, 50, that leads to them.
class CompoundParameterTest : public ModelTest {
protected:
    CompoundParameterTest() {
        // The increment comes before the call, so the ids are 1, 2 and 3.
        for (LONG id = 0; const wchar_t* value : {L"10", L"20", L"1"}) {
            factory.CreateNumericParameter(++id, L"", ValueType::UInt8)
                ->SetFromEngineeringValue(value, error);
        }
        const ParameterReference elements[] = {
            {1},
            {2},
            {50, inArray, {2}},        // itself, without end
            {50, inArray, {3, true}},  // where parameter 3 points, which is 1
            {50, inArray},
            {1, inArray, {0}},  // no array
        };
        auto array = std::make_unique<CHARTIndexArray>(L"array", online, 50);
        // The position in the list becomes the index, 0 to 5.
        for (LONG index = 0; const ParameterReference& element : elements) {
            array->AddElement({element, index++, L"", L""});
        }
        online.AddParameter(std::move(array), 50);
    }
};

}  // namespace

TEST_F(CompoundParameterTest, ArraysLeadOnByIndex) {
    const auto resolve = [&](const IndexStep& step) {
        return ResolveNestedParameter(online, 50, {step})->GetID();
    };
    EXPECT_EQ(resolve({0}), 1);
    // Parameter 3 holds 1, so this asks for element 1, which is parameter 2.
    EXPECT_EQ(resolve({3, true}), 2);
    // Here 3 is the index itself. Element 3 has a step that reads parameter 3, gets 1 and so ends
    // at parameter 2 as well.
    EXPECT_EQ(resolve({3}), 2);
    EXPECT_EQ(resolve({4}), 50);
    // Element 2 runs into the depth limit, element 5 claims that a number is an array, and there
    // is no element 6.
    for (const LONG index : {2, 5, 6}) EXPECT_THROW(resolve({index}), CBaseException) << index;
}

TEST_F(CompoundParameterTest, CollectionsLeadOnByKey) {
    CStandardCollectionParameter collection(L"collection", online, 51);
    collection.AddMember(0, {{2}});
    // Index 9 has no element and would throw, whereas the path {1} leads to parameter 2 with the
    // value 20.
    collection.AddMember(1, {{50, inArray, {9}}, {{1}}});  // the path counts, not the step
    collection.AddMember(2, {{50, inArray}});
    collection.AddMember(3, {{50, inCollection}});
    collection.AddMember(4, {{77}});
    EXPECT_EQ(*collection.GetMemberRawData(0), 20);
    EXPECT_EQ(*collection.GetMemberRawData(1), 20);
    // The open step is looked up as index -1, which the array does not have.
    EXPECT_THROW(collection.GetMemberParameter(2), CBaseException);
    EXPECT_EQ(collection.GetMemberParameterId(3), 50);
    // Key 3 ends at the array itself, key 4 names a parameter that does not exist, and key 5 was
    // not added.
    for (const LONG key : {3, 4, 5}) {
        EXPECT_THROW(collection.GetMemberRawData(key), std::runtime_error) << key;
    }
}

TEST_F(CompoundParameterTest, CommandsCarryTheirElements) {
    CTransactionItem item{50};
    item.kind = CTransactionItem::Element;
    // Element 1 of the array is parameter 2, so the byte 21 in hexadecimal, 33 in decimal, must
    // arrive there and come back unchanged.
    item.indexPath = {{1}};
    CCommandDataDisassembler(online, nullptr).DisassembleData({item}, L"21");
    EXPECT_EQ(online.GetPrimitiveParameter(2)->GetEngineeringValue(), L"33");
    CBinaryBuffer request;
    CCommandDataAssembler(online).AssembleData({item}, request);
    EXPECT_EQ(request.ToHexString(), L"21");
}

TEST_F(CompoundParameterTest, ImagesHaveAPathOnly) {
    CImageParameter image(L"image", online, 52, L"path");
    EXPECT_THROW(image.GetLabel(), std::runtime_error);
    EXPECT_THROW(image.GetEngineeringValue(), std::runtime_error);
    EXPECT_EQ(image.GetImagePath(), L"path");
}
