/*
 * Describes a small device from one table: each row ties a parameter to a record or to some bits
 * of it. The parameters, the commands that read and write the records, and the lists for upload
 * and download are all derived from these rows, so a new row reaches all of them. Each Create
 * method only returns an initializer; the work happens when Initialize is called, so this
 * description and the objects passed in must still exist then.
 */
#include "frame/testing/SmallDeviceDescription.h"

#include "DeviceModel/CommandAssembler.h"
#include "DeviceModel/EnumParameter.h"
#include "DeviceModel/IDownloadService.h"
#include "DeviceModel/IMenuBuilder.h"
#include "DeviceModel/IUploadService.h"
#include "DeviceModel/MethodEnvironment.h"
#include "DeviceModel/MethodStore.h"
#include "DeviceModel/NumericParameter.h"
#include "DeviceModel/ParameterFactory.h"
#include "DeviceModel/Profibus/ProfibusCommand.h"
#include "DeviceModel/Profibus/ProfibusMethodBase.h"
#include "DeviceModel/StringParameter.h"

namespace {

// `record` is the index from which the command ids are computed. `writable` defaults to true, so
// that only the exceptions need to name it.
struct Row {
    LONG id;
    const wchar_t* name;
    LONG type;
    BYTE record;
    ULONG mask;  // 0: the whole record
    bool writable = true;
};

using Small = SmallDeviceDescription;

// Rows of the same record must stand next to each other, because the commands are built by
// comparing each row with the command before it; apart, they would create two commands with one
// id. The masks within a record do not overlap: 0xFF80 and 0x007F share out the 16 bits of record
// 42.
constexpr Row rows[] = {
    {Small::Deadband, L"var_Deadband", ValueType::UInt8, 3, 0},
    {Small::DataloggerOff, L"var_Datalogger_Disable", ValueType::UInt8, 14, 0x02},
    {Small::EmergencyStop, L"var_ESD", ValueType::UInt8, 14, 0x01},
    {Small::Redundancy, L"var_Redundancy", ValueType::UInt16, 15, 0},
    {Small::ActuatorType, L"var_Actuator_Type", ValueType::Enum8, 18, 0},
    {Small::Tag, L"var_Actuator_Tag_data", ValueType::Ascii, 20, 0},
    {Small::TorqueProfiling, L"var_Close_Torque_Profiling", ValueType::UInt16, 42, 0xFF80, false},
    {Small::TorqueSet, L"var_Close_Torque_Set", ValueType::UInt8, 42, 0x007F, false},
    {Small::RelayFunction, L"var_Afun_relay_1", ValueType::UInt8, 78, 0x00FE},
    {Small::RelayOpener, L"var_NONC_relay_1", ValueType::UInt8, 78, 0x0001},
};

// Lies above the ids in the table, the highest of which is 122.
constexpr LONG firstFurtherParameter = 1000;

// Wraps a function as an initializer. An empty function is allowed and does nothing.
class Initializer : public IInitializer {
public:
    explicit Initializer(std::function<void()> work) : work_(std::move(work)) {}
    void Initialize() override {
        if (work_) work_();
    }

private:
    std::function<void()> work_;
};

std::unique_ptr<IInitializer> Make(std::function<void()> work) {
    return std::make_unique<Initializer>(std::move(work));
}

// Keeps a reference to the description's `body`, not a copy. A test can therefore set or change
// the body after the method has been added, and the description must outlive the method.
class Calibration : public CPROFIBUSMethodBase {
public:
    Calibration(CMethodEnvironment& environment, const std::function<void()>& body)
        : CPROFIBUSMethodBase(environment, Small::calibrate, Small::calibrateName, L"OK_KEY", L"", false),
          body_(body) {}

protected:
    std::wstring Run(const std::wstring&, IMethod*) override {
        if (body_) {
            body_();
        } else {
            // This is 30007, the command that writes record 3, which holds the deadband.
            GetLibrary().SendCommand({30000 + 2 * 3 + 1, 0});
        }
        return L"done";
    }

private:
    const std::function<void()>& body_;
};

}  // namespace

std::unique_ptr<IInitializer> SmallDeviceDescription::CreateParameterInitializer(
    IVirtualMemory* memory, ICommonServices* commonServices, IOperations*) {
    return Make([=, this] {
        CParameterFactory factory(memory, commonServices);
        // The steps that the parameters of the table share, whatever their type. Parameters that
        // cannot be written are restricted to reading here, in line with the missing write command
        // and download entry.
        const auto finish = [](CPrimitiveParameter* parameter, const Row& row) {
            parameter->SetLabel(row.name);
            if (!row.writable) parameter->SetHandling(CPrimitiveParameter::Read);
            parameter->ApplyDefaultValue();
        };
        for (const Row& row : rows) {
            if (row.type == ValueType::Ascii) {
                finish(factory.CreateStringParameter(row.id, row.name, row.type, 12), row);
            } else if (row.type == ValueType::Enum8) {
                CEnumParameter* parameter = factory.CreateEnumParameter(row.id, row.name, row.type);
                // The values 0 to 31 are possible, all with the same text key.
                for (ULONG value = 0; value < 32; ++value) parameter->AddPossibleValue(value, L"OK_KEY", L"");
                finish(parameter, row);
            } else {
                finish(factory.CreateNumericParameter(row.id, row.name, row.type), row);
            }
        }
        // These get no label and no default value here, unlike those of the table.
        for (LONG i = 0; i < furtherParameters; ++i) {
            const LONG id = firstFurtherParameter + i;
            factory.CreateNumericParameter(id, L"further_" + std::to_wstring(id), ValueType::UInt16);
        }
    });
}

// A record's commands are 30000 + 2 * index to read it and the next one to write it.
std::unique_ptr<IInitializer> SmallDeviceDescription::CreateCommandInitializer(CCommandAssembler* assembler,
                                                                               CCommandSelector* selector,
                                                                               CProfibusBlockStore*) {
    return Make([=, this] {
        const auto addCommand = [&](LONG commandId, BYTE record, CProfibusCommand::Direction direction) {
            auto command = std::make_unique<CProfibusCommandSlot>(commandId, BYTE{0}, record, direction);
            // The pointer is taken before the command moves into the assembler, so that parameters
            // can still be added to it afterwards.
            CProfibusCommandSlot* added = command.get();
            assembler->AddCommand(std::move(command), commandId);
            return added;
        };
        // The read commands are built in a first pass and the write commands in a second. Record
        // 42 gets no write command, because both of its rows are skipped there.
        for (const bool write : {false, true}) {
            CProfibusCommandSlot* command = nullptr;
            for (const Row& row : rows) {
                if (write && !row.writable) continue;
                // `write` counts as 0 or 1, so record 14 is read by 30028 and written by 30029.
                const LONG id = 30000 + 2 * row.record + write;
                // A row whose record already has the current command joins it: DataloggerOff
                // creates 30028, and EmergencyStop only adds its parameter to it.
                if (!command || command->GetId() != id) {
                    command =
                        addCommand(id, row.record, write ? CProfibusCommand::Write : CProfibusCommand::Read);
                }
                // The masked rows of records 42 and 78 take their bits from two bytes, even where
                // the parameter itself is a UInt8, as TorqueSet is. The masks of record 14 lie
                // within one byte, and its rows pass 0 like those without a mask.
                const LONG size = row.mask && row.record != 14 ? 2 : 0;
                if (write) {
                    command->AddRequestParameter(row.id, 0, row.mask, -1, size);
                } else {
                    command->AddResponseParameter(row.id, 0, row.mask, -1, size);
                }
                selector->AddCommandForParameter(row.id, id, write);
            }
        }
        for (LONG i = 0; i < furtherParameters; ++i) {
            const LONG id = firstFurtherParameter + i;
            // Each further parameter has a read command of its own, though all of these read
            // record 15: with two of them, the commands are 40000 and 40001. There is no command
            // to write them.
            addCommand(40000 + i, 15, CProfibusCommand::Read)->AddResponseParameter(id, 0, 0, -1, 0);
            selector->AddCommandForParameter(id, 40000 + i, false);
        }
    });
}

std::unique_ptr<IInitializer> SmallDeviceDescription::CreateCommunicationServiceInitializer(
    IUploadService* uploadService, IDownloadService* downloadService) {
    return Make([=, this] {
        // All ten rows are uploaded, but only the eight writable ones are downloaded.
        for (const Row& row : rows) {
            uploadService->AddParameter(row.id);
            if (row.writable) downloadService->AddParameter(row.id);
        }
        for (LONG i = 0; i < furtherParameters; ++i) uploadService->AddParameter(firstFurtherParameter + i);
    });
}

std::unique_ptr<IInitializer> SmallDeviceDescription::CreateMethodInitializer(
    CMethodEnvironment* environment) {
    return Make([=, this] {
        environment->GetMethodStore().AddMethod(calibrate, std::make_unique<Calibration>(*environment, body));
    });
}

std::unique_ptr<IInitializer> SmallDeviceDescription::CreateMenuInitializer(IMenuBuilder* menuBuilder) {
    return Make([=] {
        menuBuilder->BeginRootMenu(L"Test.Control", 0);
        menuBuilder->AddSubMenuWithId(page, L"menu_actuator", L"Actuator", true, -1);
        menuBuilder->AddParameterEntry(Deadband, true, false, false, -1, -1, false);
        // The method is entered by its name, where the parameter above is entered by its id.
        // Calibration passes the same name to its base.
        menuBuilder->AddMethodEntry(calibrateName, true);
        menuBuilder->EndMenu();
    });
}

std::unique_ptr<IInitializer> SmallDeviceDescription::CreateChannelInitializer(CProfibusExportService*,
                                                                               INameLookup*) {
    // The caller still gets an initializer, not a null pointer, and can call it like the others.
    return Make({});
}

std::unique_ptr<IInitializer> SmallDeviceDescription::CreateUserParameterInitializer(CProfibusExportService*,
                                                                                     ICommonServices*,
                                                                                     IVirtualMemory*) {
    return Make({});
}
