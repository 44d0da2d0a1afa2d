#pragma once

#include <atomic>
#include <string>

#include "DeviceModel/SharedText.h"
#include "platform/system/Types.h"

class CValueWrapper;
class IVirtualMemory;

class ITransmittable {
public:
    virtual ~ITransmittable() = default;
    virtual void SetRawData(const BYTE* bytes) = 0;
    virtual ULONG GetSize() = 0;
    virtual BYTE* GetRawData() = 0;  // whoever uses the bytes holds the memory's critical section
};

class IRuntimeEvaluation {
public:
    virtual ~IRuntimeEvaluation() = default;
    virtual CValueWrapper* GetValueWrapper() = 0;
};

class IDisplayable {
public:
    virtual ~IDisplayable() = default;
    virtual std::wstring GetEngineeringValue() = 0;
    // False, with the reason in `error`, when the text is refused; the value then stays.
    virtual bool SetFromEngineeringValue(const std::wstring& text, std::wstring& error) = 0;
    virtual std::wstring GetDisplayUnit() = 0;
    virtual std::wstring GetHelp() = 0;   // a text key
    virtual std::wstring GetLabel() = 0;  // a text key
};

// Every value of the device model: its identity, its texts and the age of its value. It belongs to one
// memory.
class CParameterBase : public ITransmittable, public IRuntimeEvaluation, public IDisplayable {
public:
    enum Kind : LONG { Primitive = 1, Collection = 4, IndexArray = 5, Image = 6 };

    CParameterBase(LONG kind, const CSharedText& name, IVirtualMemory& memory, LONG id);
    CParameterBase(const CParameterBase&) = delete;
    CParameterBase& operator=(const CParameterBase&) = delete;

    virtual BYTE* GetValueData() = 0;  // as GetRawData
    virtual LONG GetKind() { return kind_; }
    virtual std::wstring GetAdditionalDescription() { return L"<AdditionalDescription/>"; }

    std::wstring GetHelp() override;
    std::wstring GetLabel() override;

    const std::wstring& GetName() const { return name_; }
    LONG GetID() const { return id_; }
    bool IsTransmittable() const { return transmittable_; }
    void SetTransmittable(bool transmittable) { transmittable_ = transmittable; }
    LONGLONG GetTimeStamp() const { return timeStamp_; }  // by GetParameterTime
    void SetTimeStamp(LONGLONG seconds) { timeStamp_ = seconds; }

    // From then on the user interfaces hear of changed attributes.
    void EnableNotifications(bool enabled) { notificationsEnabled_ = enabled; }
    void SetLabel(const std::wstring& key);
    void SetHelp(const std::wstring& key);

protected:
    // Texts that an updater may set on one thread while a page asks for them on another.
    void SetText(CSharedText& text, const CSharedText& key);
    std::wstring CopyText(const CSharedText& text) const;
    void NotifyAttributeChanged();

    IVirtualMemory& memory_;

private:
    const CSharedText name_;
    LONG kind_;
    LONG id_;
    bool transmittable_ = true;
    CSharedText label_;
    CSharedText help_;
    std::atomic<LONGLONG> timeStamp_;
    bool notificationsEnabled_ = false;
};

// The clock of the time stamps, in seconds: one that nobody sets, since it tells how old a value is.
LONGLONG GetParameterTime();
