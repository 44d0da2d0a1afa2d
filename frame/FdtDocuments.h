#pragma once

#include <string>
#include <vector>

#include "platform/system/Types.h"

// The documents that a frame hands to its DTMs, as the schemas in frame/schemas describe them.

// `userLevel` is observer, operator, maintenance or planningEngineer.
std::wstring UserInformationDocument(const std::wstring& userLevel);
// `phase` is engineering, commissioning, runtime, service or notSupported.
std::wstring OperationPhaseDocument(const std::wstring& phase);
std::wstring FunctionCallDocument(LONG functionId);
// The answer to a user message: "buttonOk", "buttonCancel" and so on.
std::wstring UserAnswerDocument(const std::wstring& button);
std::wstring ChildNodesDocument(const std::vector<std::wstring>& systemTags);
