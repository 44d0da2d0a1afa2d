/*
 * Supplies a default English text for an error code. GetDefaultErrorText goes through a constant
 * table from the top and returns the text of the first entry with that code, or a marker when
 * there is none. Nothing is changed at run time, so calls do not depend on each other or on an
 * order.
 */
#include "dtm/runtime/ErrorCode.h"

namespace {

// Each text carries its code with it, so the table relies neither on the numbers of the
// enumeration nor on their order, and entries can be moved freely.
struct ErrorText {
    ErrorCode code;
    // Points to a string literal, which lives as long as the program and is not to be freed.
    const wchar_t* text;
};

// A new code compiles without an entry here and then shows up as "_not_found_", so code and text
// should be added together. If a code stood here twice, the first text would win. Some names are
// close but differ in meaning: DataSetLocked tells that the data set is locked, DataSetNotLocked
// that locking it failed, DataSetNotUnlocked that unlocking it failed.
constexpr ErrorText errorTexts[] = {
    {ErrorCode::NotSpecified, L"Not specified"},
    {ErrorCode::InvalidIndex, L"Invalid index"},
    {ErrorCode::InvalidConversion, L"Invalid conversion"},
    {ErrorCode::OutOfMemory, L"Out of memory"},
    {ErrorCode::UnknownError, L"Unknown error"},
    {ErrorCode::InternalError, L"Internal implementation error"},
    {ErrorCode::InvalidStateTransition, L"Invalid state transition"},
    {ErrorCode::MissingResource, L"Missing Resource"},
    {ErrorCode::LanguageNotSupported, L"Language is not supported"},
    {ErrorCode::MissingRegistryEntry, L"Missing Registry Entry"},
    {ErrorCode::StreamError, L"Stream error"},
    {ErrorCode::InvalidKey, L"Invalid Key"},
    {ErrorCode::ItemNotFound, L"Item was not found in the collection"},
    {ErrorCode::OperationRejected, L"Operation rejected by the state machine"},
    {ErrorCode::InvalidXmlFormat, L"Invalid XML format"},
    {ErrorCode::SchemaPathNotAvailable, L"FDT schema path is not available"},
    {ErrorCode::NotInitialized, L"Class is not initialized"},
    {ErrorCode::DataSetLocked, L"DataSet is locked"},
    {ErrorCode::FunctionNotFound, L"Function not found"},
    {ErrorCode::NotSupported, L"Not supported"},
    {ErrorCode::NoActiveXControl, L"Function does not support an ActiveX control"},
    {ErrorCode::NoDocumentation, L"Function does not support documentation"},
    {ErrorCode::ComObjectNotCreated, L"Failed to create a COM object"},
    {ErrorCode::InvalidProgId, L"The ActiveX ProgId is not valid"},
    {ErrorCode::NoProtocols, L"No protocols available"},
    {ErrorCode::OpenViews, L"DTM has open view(s)"},
    {ErrorCode::DtmBusy, L"DTM is busy"},
    {ErrorCode::DtmNotFound, L"DTM is not found in the topology"},
    {ErrorCode::InterfaceNotSupported, L"Requested interface is not supported"},
    {ErrorCode::ParametersNotAccepted, L"The parameter document was not accepted"},
    {ErrorCode::InvalidCommunicationPointer, L"Invalid Communication Pointer"},
    {ErrorCode::ObjectNotCreated, L"Cannot create object"},
    {ErrorCode::ThreadNotCreated, L"Failed to create thread"},
    {ErrorCode::MissingAttribute, L"Missing attribute in XML"},
    {ErrorCode::InvalidCommunicationReference, L"Invalid communication reference"},
    {ErrorCode::InvokeIdModified, L"InvokeId was modified"},
    {ErrorCode::InterfaceNotRegistered, L"Interface cannot be registered to the global interface table"},
    {ErrorCode::ComException, L"Caught COM wrapper exception"},
    {ErrorCode::StandardException, L"Caught standard C++ exception"},
    {ErrorCode::InvalidArgument, L"Invalid function argument"},
    {ErrorCode::ElementNotFound, L"Expected XML element not found"},
    {ErrorCode::TypeMismatch, L"Type mismatch"},
    {ErrorCode::UnknownType, L"Unknown type"},
    {ErrorCode::InvalidCommunicationData, L"Invalid communication data"},
    {ErrorCode::InformationNotAvailable, L"Requested information is not available"},
    {ErrorCode::ProtocolNotSupported, L"Protocol is not supported"},
    {ErrorCode::InvalidXPath, L"Invalid XPath"},
    {ErrorCode::InvalidTagCharacter, L"Tag contains an invalid character"},
    {ErrorCode::UnknownParameter, L"Unknown Parameter"},
    {ErrorCode::DataSetNotLocked, L"DataSet cannot be locked"},
    {ErrorCode::DataSetNotUnlocked,
     L"DataSet cannot be unlocked. Please ask the administrator to clean up the database."},
    {ErrorCode::FdtCommunicationError, L"FDT communication error"},
    {ErrorCode::DPV1Error, L"DPV1 error code"},
    {ErrorCode::Timeout, L"Timeout"},
    {ErrorCode::ConnectionAborted, L"Connection aborted"},
    {ErrorCode::RequestDenied, L"Request denied"},
    {ErrorCode::NoResponse, L"No response available"},
    {ErrorCode::ChannelParametersNotAccepted, L"Channel parameters not accepted"},
    {ErrorCode::NoJobForRequest, L"No job found for request"},
    {ErrorCode::FdtVersionNotSupported, L"Unsupported FDT version"},
    {ErrorCode::MissingFile, L"Missing File"},
    {ErrorCode::SchemaVersionError, L"Schema version error"},
    {ErrorCode::ProtocolSchemaNotFound, L"Protocol specific schema not found"},
    {ErrorCode::DeviceTypeNotSupported, L"Device type not supported"},
    {ErrorCode::ChannelScanFailed, L"Channel scan operation failed"},
    {ErrorCode::ChannelProtected, L"Channel is protected and cannot be modified"},
    {ErrorCode::NotConnected, L"No connection is established"},
    {ErrorCode::UnexpectedResponse, L"Unexpected response received"},
    {ErrorCode::InsufficientMarshaling, L"Insufficient COM marshaling"},
    {ErrorCode::UnexpectedFileContent, L"The file content is unexpected"},
    {ErrorCode::ChannelNotFound, L"The requested channel object was not found"},
    {ErrorCode::FrameCallFailed, L"Call to Frame Application returned an error or was not accepted"},
    {ErrorCode::UnknownExportedVariable, L"Unknown exported variable detected in parameters document"},
    {ErrorCode::PermissionDenied, L"Permission not granted due to user level"},
};

}  // namespace

// Accepts any value of the enumeration, even a number cast to it that has no name. The result is a
// string of its own, which the caller may change without touching the table.
std::wstring GetDefaultErrorText(ErrorCode code) {
    // A linear search, because the entries need not be sorted by code.
    for (const ErrorText& entry : errorTexts) {
        // The literal is copied into a std::wstring up to its terminating zero, so an entry must
        // not hold a null pointer.
        if (entry.code == code) return entry.text;
    }
    // An unknown code neither throws nor gives an empty text, so a caller always has something to
    // show. NotSpecified and UnknownError do not end here, as both have entries of their own.
    return L"_not_found_";
}
