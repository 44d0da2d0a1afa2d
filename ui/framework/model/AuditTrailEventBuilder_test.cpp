#include "ui/framework/model/AuditTrailEventBuilder.h"

#include <gtest/gtest.h>

#include "dtm/runtime/ComApartment.h"
#include "dtm/runtime/XMLLoader.h"

TEST(AuditTrailEventBuilder, BuildsEventsThatTheFrameTakes) {
    ComApartment apartment;
    GetXMLLoader().AddSchemasFromDirectory(L"C:" SOURCE_FOLDER "/frame/schemas/fdt1.2", false);
    using Side = CAuditTrailEventBuilder::Side;
    CAuditTrailEventBuilder event;
    const auto expectValid = [&] {
        EXPECT_NO_THROW(GetXMLLoader().Validate(L"event", event.GetXml(), true)) << event.GetXml();
    };

    event.MakeVariableEvent(L"Speed", L"50", L"60");
    event.SetDescriptor(L"By <hand>");
    event.AddVariableStatusInformation(Side::After, L"Unsafe");
    event.AddVariableStatusInformation(Side::After, L"Fast");
    event.AddRange(Side::After, L"0", L"100");
    event.SetEnumeratorValue(Side::After, L"rpm");
    event.SetEnumeratorValue(Side::After, L"%");
    event.SetVariableStatusFlags(Side::After, 1);
    event.AddDeviceStatusInformation(L"Of no variable");
    expectValid();
    EXPECT_NE(
        event.GetXml().find(
            L"<AuditTrailVariable fdt:display=\"60\" fdt:statusFlag=\"warning\"><fdt:Unit>"
            L"<fdt:EnumeratorVariable><fdt:Variable><fdt:EnumeratorEntry index=\"1\" name=\"%\"/>"
            L"</fdt:Variable></fdt:EnumeratorVariable></fdt:Unit><fdt:Ranges><fdt:Range><fdt:LowerRange>"
            L"<fdt:NumberData number=\"0\"/></fdt:LowerRange><fdt:UpperRange>"
            L"<fdt:NumberData number=\"100\"/></fdt:UpperRange></fdt:Range></fdt:Ranges>"
            L"<fdt:StatusInformation><fdt:EnumeratorEntry index=\"0\" name=\"Unsafe\"/>"
            L"<fdt:EnumeratorEntry index=\"1\" name=\"Fast\"/></fdt:StatusInformation>"),
        std::wstring::npos)
        << event.GetXml();

    event.MakeFunctionEvent(L"Reset");
    event.AddRange(Side::Before, L"0", L"1");
    expectValid();
    event.MakeDeviceStatusEvent(2);
    event.AddDeviceStatusInformation(L"Too warm");
    expectValid();
    GetXMLLoader().Reset();
}
