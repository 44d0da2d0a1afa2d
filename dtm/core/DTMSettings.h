#pragma once

#include <string>

#include "platform/system/Types.h"

// What an installation decides about its DTMs, from XML\DTMSettings.xml beside the library:
//
//   <DTMSettings>
//     <add key="Logger" LogLevel="1" LogFilename="Log\TalvexDTM.log" Truncate="1"/>
//     <add key="CyclicParameterReading" TimeInterval="10000"/>
//     <add key="InteractWithNewDevices" Enabled="true"/>
//   </DTMSettings>
struct DTMSettings {
    std::wstring logLevel;
    std::wstring logFileName;
    std::wstring truncateLog;
    LONG cyclicTimeInterval = 10000;  // milliseconds between the reads of a page
    bool interactWithNewDevices = false;

    // Never throws. What cannot be read keeps its default, as does all that stands behind it; `problem` then
    // tells what is wrong with the file.
    static DTMSettings Read(const std::wstring& path, std::wstring& problem);
};
