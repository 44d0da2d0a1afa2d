#include "DeviceModel/UILayoutDescriptionWriter.h"

#include <gtest/gtest.h>

#include "dtm/runtime/ComApartment.h"
#include "dtm/runtime/XMLLoader.h"

namespace {

std::wstring WithoutLineEnd(std::wstring text) {
    while (!text.empty() && text.back() < L' ') text.pop_back();
    return text;
}

}  // namespace

TEST(UILayoutDescriptionWriter, WritesPagesInTheirOrder) {
    const ComApartment apartment;
    const IXMLDOMDocument2Ptr document = GetXMLLoader().LoadFromString(
        L"<MethodPage><UILayoutDescription/></MethodPage>", false, GetNullNamespaceManager());
    CUILayoutDescriptionWriter writer(document);
    EXPECT_FALSE(writer.SetGroupType(1));
    EXPECT_THROW(writer.AddCaptionControl(1, L""), _com_error);  // no view yet
    writer.AddGenericView(1, 2, true, 5);
    writer.AddStaticTextControl(2, L"", L"Text");
    writer.AddOverwriteSize(600, 100);
    const IXMLDOMElementPtr button = writer.AddButtonControl(3, L"", L"OK", 7);
    EXPECT_TRUE(writer.SetGroupType(1));
    AppendValidatorElement(button, true, L"0", L"1");
    AppendChoiceCollection(button, L"one", L"1");
    AppendChoiceCollection(button, L"two", L"2");
    AppendBitEnumeratorList(button, L"bit", L"4", L"", L"ok");
    writer.AddGenericView(2, CUILayoutDescriptionWriter::Dummy, false, 0);
    EXPECT_EQ(WithoutLineEnd(writer.GetXml()),
              L"<MethodPage><UILayoutDescription><ApplicationArea>"
              L"<GenericView layoutManager=\"SingleColumnLayout\" autoSizeLables=\"1\" helpContextId=\"5\" "
              L"viewId=\"1\"><FdtStaticTextControl controlId=\"2\" label=\"Text\">"
              L"<OverwriteSize controlWidth=\"600\" controlHeight=\"100\"/></FdtStaticTextControl>"
              L"<FdtButtonControl controlId=\"3\" label=\"OK\" tag=\"\" actionId=\"7\" groupType=\"1\">"
              L"<Validator type=\"numericRange_double\" min=\"0\" max=\"1\"/>"
              L"<ChoiceCollection><Choice caption=\"one\" tag=\"1\"/><Choice caption=\"two\" tag=\"2\"/>"
              L"</ChoiceCollection><BitEnumeratorList><BitEnumerator label=\"bit\" value=\"4\" tooltip=\"\" "
              L"status=\"ok\"/></BitEnumeratorList></FdtButtonControl></GenericView>"
              L"<GenericView layoutManager=\"DummyLayout\" viewId=\"2\"/></ApplicationArea>"
              L"</UILayoutDescription></MethodPage>");
}
