#pragma once

#include <initializer_list>
#include <string>

#include "DeviceModel/Initializers.h"
#include "DeviceModel/Profibus/ProfibusCommand.h"

// A parameter in a record, and its bits when it shares the record with others; 0: whole bytes.
struct RecordItem {
    LONG parameter;
    ULONG mask = 0;
};

// A record of slot 0 with the commands that read and write it; 0 where there is none.
struct RecordRow {
    BYTE index;
    ULONG bytes;
    LONG read;
    LONG write;
    std::initializer_list<RecordItem> items;
    const wchar_t* name = nullptr;  // of the commands; null: that of the only parameter
};

// Makes the commands for the records of the actuator, and tells which parameters they read and write.
class CProfibusCommandInitializer : public CCommandInitializerBase {
public:
    using CCommandInitializerBase::CCommandInitializerBase;

    void Initialize() override;  // a failure is logged

protected:
    void AddCommand(const RecordRow& record, CProfibusCommand::Direction direction, const std::wstring& name);
};
