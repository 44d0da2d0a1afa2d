// What a DTM hands out of its parameters as documents: the exported variables and the documentation.

#include <gmock/gmock.h>

#include "DeviceModel/IDocumentationService.h"
#include "DeviceModel/IExportService.h"
#include "DeviceModel/IObserveService.h"
#include "DeviceModel/PrimitiveParameter.h"
#include "dtm/runtime/FailureOf.h"
#include "dtm/runtime/XMLLoader.h"
#include "frame/testing/ModelDtmHost.h"

namespace {

using testing::HasSubstr;
using testing::Not;
using Small = SmallDeviceDescription;

// Starts a host with a DTM that has the small device description. The tests change parameters by
// their number and then look at the text that a service of the model makes of them.
class ParameterDocumentsTest : public testing::Test {
protected:
    ParameterDocumentsTest() { host.Start(); }

    // Offline values are the default, since these are what the tests edit. The number must be
    // known, as the result is dereferenced without a look.
    CPrimitiveParameter& Parameter(LONG id, LONG dataSet = DATASET_OFFLINE) {
        return *host.dtm->model->GetParameters()->GetVirtualMemory(dataSet)->GetPrimitiveParameter(id);
    }
    // Takes the text as a person would enter it. A refused value fails the test here and not later
    // in a document.
    void Set(LONG id, const wchar_t* value) {
        std::wstring error;
        EXPECT_TRUE(Parameter(id).SetFromEngineeringValue(value, error));
    }

    ModelDtmHost host;
};

}  // namespace

TEST_F(ParameterDocumentsTest, ExportVariablesAndTakeThemBack) {
    IExportService& service = *host.dtm->model->GetExportService();
    for (const LONG id : {Small::Deadband, Small::ActuatorType, Small::Tag}) {
        EXPECT_TRUE(service.AddExportedParameter(id));
        // A number that is exported already is refused, so a variable cannot come twice from a
        // second registration.
        EXPECT_FALSE(service.AddExportedParameter(id));
    }
    Set(Small::Deadband, L"65");
    Set(Small::Tag, L"Valve 12");
    CDTMParameterDocumentImpl& document = *host.dtm->GetParameterDocument();
    document.GetParameters();
    service.WriteExportedVariables(document);
    service.WriteExportedVariables(document);  // in place of the first ones
    const std::wstring text = document.GetXML();
    EXPECT_EQ(FailureOf([&] { GetXMLLoader().Validate(L"test", text, true); }), L"");
    EXPECT_THAT(text, HasSubstr(L"name=\"var_Deadband\""));
    EXPECT_THAT(text, HasSubstr(L"number=\"65\""));
    EXPECT_THAT(text, HasSubstr(L"string=\"Valve 12"));
    // The first and the last place are the same, so the name stands there once, although the
    // variables were written twice.
    EXPECT_EQ(text.find(L"var_Deadband"), text.rfind(L"var_Deadband"));

    // Written values are not taken back, unless somebody allows it.
    Set(Small::Deadband, L"1");
    // Offline Deadband is 1 and the document has 65, but online it stays 0. So the values are read
    // into the online data set, and without write access not even there.
    service.ReadExportedParameters(document);
    EXPECT_EQ(Parameter(Small::Deadband, DATASET_ONLINE).GetEngineeringValue(), L"0");
    // Allows writing for the variables in the document, the way a frame would by editing the
    // attribute. The same document is then read again and 65 arrives.
    const IXMLDOMNodeListPtr access = document.GetDocument()->selectNodes(L"//@writeAccess");
    while (const IXMLDOMNodePtr attribute = access->nextNode()) attribute->Puttext(L"1");
    service.ReadExportedParameters(document);
    EXPECT_EQ(Parameter(Small::Deadband, DATASET_ONLINE).GetEngineeringValue(), L"65");
    // Gives the first variable a name that no parameter has. That ends in an error which names it,
    // instead of being passed over.
    document.GetDocument()->selectSingleNode(L"//fdt:DtmVariable/@name")->Puttext(L"nobody");
    EXPECT_EQ(FailureOf([&] { service.ReadExportedParameters(document); }),
              L"##EXPORT_SERVICE_UNKNOWN_PARAM nobody");
}

TEST_F(ParameterDocumentsTest, DocumentSectionsOfParameters) {
    IDocumentationService& service = *host.dtm->model->GetDocumentationService();
    // A function that nobody has described has an empty text and no error.
    EXPECT_EQ(service.GetDocumentation(7, false), L"");
    EXPECT_TRUE(service.AddFunctionDocumentation(7, L"Valve", L"Control"));
    // The second description of function 7 is refused, so the titles of the first one stay.
    // "Control" is found in the text below.
    EXPECT_FALSE(service.AddFunctionDocumentation(7, L"", L""));
    // Section 0 is there without AddSection; section 1 further down has to be added before it can
    // take a parameter.
    service.AddParameterToSection(Small::Deadband, 7, 0);
    service.AddParameterToSection(4711, 7, 0);  // unknown, and left out
    Set(Small::Deadband, L"65");
    std::wstring text = service.GetDocumentation(7, false);
    EXPECT_EQ(FailureOf([&] { GetXMLLoader().Validate(L"test", text, true); }), L"");
    EXPECT_THAT(text, HasSubstr(L"<DocumentVariables fdt:name=\"Control\"><DocumentVariable "));
    EXPECT_THAT(text, HasSubstr(L"fdt:display=\"65\""));

    service.AddSection(1, L"Identity", 7);
    service.AddParameterToSection(Small::Tag, 7, 1);
    // Visibility is looked up when the text is made, not when the parameter was added: the 65 that
    // was there before is gone from the new text.
    Parameter(Small::Deadband).SetVisible(false);
    text = service.GetDocumentation(7, false);
    EXPECT_THAT(text, HasSubstr(L"fdt:name=\"Identity\""));
    EXPECT_THAT(text, Not(HasSubstr(L"fdt:display=\"65\"")));
    // A text registered for the function takes the place of the one made from sections and
    // parameters.
    EXPECT_TRUE(service.RegisterUserDocumentation(7, L"my own"));
    EXPECT_EQ(service.GetDocumentation(7, false), L"my own");
}

TEST_F(ParameterDocumentsTest, ListObservedParameters) {
    IObserveService& service = *host.dtm->model->GetObserveService();
    for (const LONG id : {Small::Tag, Small::Deadband, Small::Tag}) service.AddObservedParameter(id);
    const std::wstring text = service.GetObserveUIParams();
    // Tag has the greater number, 25 against 7, but was added first. The list keeps the order of
    // adding and does not sort.
    EXPECT_LT(text.find(L"parameterID=\"25\" name=\"var_Actuator_Tag_data\""),
              text.find(L"parameterID=\"7\""));
    // Tag was added twice, and one removal is made for it. Deadband is still observed after this.
    service.RemoveObservedParameter(Small::Tag);
    // Unlike a section of the documentation, which leaves an unknown parameter out, one unknown
    // number here makes the whole list empty, Deadband included.
    service.AddObservedParameter(4711);
    EXPECT_EQ(service.GetObserveUIParams(), L"");
}
