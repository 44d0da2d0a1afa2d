#pragma once

#include "DeviceModel/BuiltInLibraryBase.h"
#include "DeviceModel/BuiltInValues.h"
#include "DeviceModel/CommandSelector.h"
#include "DeviceModel/MethodBase.h"

// How often a method's exchange with the device is tried again.
struct CProfibusBuiltInMasks {
    LONG GetRetryLimit() const { return 0; }
};

// What a method does with commands of PROFIBUS.
class CPROFIBUSBuiltInLibrary : public CBuiltInLibraryBase {
public:
    // What becomes of the values of a method on a copy at its successful end.
    enum MethodEnd : LONG { DropValues = 0, SaveValues = 1, SendValues = 2 };

    using CBuiltInLibraryBase::CBuiltInLibraryBase;

    // Executes a write command with the method's values; 0, or CBuiltInAbortException.
    LONG SendCommand(const CCommandIdentifier& command);
    // A failure of the last attempt is thrown as CBuiltInAbortException.
    void RunBuiltIn(CBuiltinComBase& builtIn);

    void SetMethodEnd(MethodEnd methodEnd) { methodEnd_ = methodEnd; }
    void OnMethodEnd() override;

private:
    CProfibusBuiltInMasks masks_;
    MethodEnd methodEnd_ = DropValues;
};

// A method of a PROFIBUS device. It works on the data set that is selected when it starts.
class CPROFIBUSMethodBase : public CMethodBase {
public:
    CPROFIBUSMethodBase(CMethodEnvironment& environment, LONG id, const std::wstring& name,
                        const std::wstring& label, const std::wstring& help, bool onCopy)
        : CMethodBase(environment, id, name, label, help, onCopy, Selected), library_(label, environment) {}

protected:
    CPROFIBUSBuiltInLibrary& GetLibrary() override { return library_; }

private:
    CPROFIBUSBuiltInLibrary library_;
};
