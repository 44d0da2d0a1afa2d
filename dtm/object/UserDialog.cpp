/*
 * Builds a user message as an FDT document, validates it and hands its text to the container
 * services. A plain message and a question start from the same template. The question also fills
 * in the buttons, then loads the reply as a document of its own and reads the pressed button from
 * it.
 */
#include "dtm/object/UserDialog.h"

#include "dtm/object/IContainerServices.h"
#include "dtm/runtime/CatchLadder.h"
#include "dtm/runtime/FdtEnumerations.h"
#include "dtm/runtime/XMLLoader.h"
#include "dtm/runtime/XMLUtilities.h"

namespace {

// A plain message keeps the buttons given here; type, title and text are filled in by MakeMessage.
constexpr wchar_t messageTemplate[] =
    L"<?xml version='1.0'?><FDT xmlns='x-schema:FDTUserMessageSchema.xml' "
    L"xmlns:fdt='x-schema:FDTDataTypesSchema.xml'>"
    L"<FDTUserMessage messageType='' messageButtons='buttonsOk' messageDefault='buttonOk' title='' >"
    L"<TextLine fdt:string=''/></FDTUserMessage></FDT>";

IXMLDOMDocument2Ptr MakeMessage(LONG messageType, const std::wstring& title, const std::wstring& text) {
    const IXMLDOMDocument2Ptr message =
        GetXMLLoader().LoadFromString(messageTemplate, false, GetNullNamespaceManager());
    // The values are set as nodes and not pasted into the template, so a "<" or "&" in a title or
    // text cannot break the markup.
    CXMLUtilities::SetNodeValueByXPath(message, L"//TextLine/@fdt:string", text);
    CXMLUtilities::SetNodeValueByXPath(message, L"//FDTUserMessage/@title", title);
    CXMLUtilities::SetNodeValueByXPath(message, L"//FDTUserMessage/@messageType",
                                       MessageTypeToText(messageType));
    return message;
}

}  // namespace

void CUserDialog::ShowDialog(LONG messageType, const std::wstring& title, const std::wstring& text) {
    const _bstr_t message = MakeMessage(messageType, title, text)->Getxml();
    // Validation comes first and outside any guard, so an invalid message throws to the caller and
    // does not reach the frame.
    GetXMLLoader().Validate(FormatSourceLocation(), message, true);
    containerServices_->UserDialog(message.str());
}

LONG CUserDialog::ShowDialog(LONG messageType, const std::wstring& title, const std::wstring& text,
                             LONG buttons, LONG defaultButton) {
    // Set before the guarded work, whose last step assigns the answer: whichever step throws, None
    // remains.
    LONG answer = MessageAnswer::None;
    LogFailures({}, [&] {
        const IXMLDOMDocument2Ptr question = MakeMessage(messageType, title, text);
        CXMLUtilities::SetNodeValueByXPath(question, L"//FDTUserMessage/@messageButtons",
                                           MessageButtonsToText(buttons));
        CXMLUtilities::SetNodeValueByXPath(question, L"//FDTUserMessage/@messageDefault",
                                           MessageButtonToText(defaultButton));
        const _bstr_t message = question->Getxml();
        GetXMLLoader().Validate(FormatSourceLocation(), message, true);

        // The reply is loaded inside the guard too, so a reply that cannot be read ends like a
        // failed call.
        const IXMLDOMDocument2Ptr reply = GetXMLLoader().LoadFromString(
            containerServices_->UserDialog(message.str()), false, GetNullNamespaceManager());
        answer = TextToMessageButton(CXMLUtilities::GetNodeValue(reply, L"//@resultMessage", true));
    });
    return answer;
}
