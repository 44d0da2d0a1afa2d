#pragma once

#include <string>

#include "platform/system/Types.h"

// The FDT document that tells of a failed communication: an FDT element, in this namespace unless it is
// empty, with one CommunicationError in it. The error is one of CommunicationError
// (dtm/runtime/FdtEnumerations.h). An empty error code or descriptor is left out.
std::wstring CreateCommunicationErrorXML(LONG error, const std::wstring& tag, const std::wstring& errorCode,
                                         const std::wstring& descriptor, const std::wstring& namespaceUri);
