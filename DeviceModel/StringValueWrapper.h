#pragma once

#include <string>
#include <vector>

#include "DeviceModel/ValueWrapper.h"

// A text in a fixed number of bytes. The encodings are the derived classes.
class CStringValueWrapper : public CValueWrapper {
public:
    CStringValueWrapper(LONG typeCode, ULONG size, LONG parameterId, IVirtualMemory& memory);

    void SetRawData(const BYTE* bytes, USHORT) override { CValueWrapper::SetRawData(bytes, WHOLE_VALUE); }
    std::wstring GetString(USHORT) override;
    // Throws a standard exception for a text that the encoding does not have.
    void SetString(const std::wstring& text, USHORT) override;
    ULONG GetSize() override { return size_; }

protected:
    virtual std::wstring Decode(const std::vector<BYTE>& bytes) const = 0;
    virtual std::vector<BYTE> Encode(const std::wstring& text) const = 0;
    virtual bool ReportsChanges() const { return true; }

    const ULONG size_;

private:
    std::vector<BYTE> ReadBytes();
};

// One byte for each character, zeros behind the text. Bytes of 0xFF are no characters.
class CStringAsciiValueWrapper : public CStringValueWrapper {
public:
    using CStringValueWrapper::CStringValueWrapper;

protected:
    std::wstring Decode(const std::vector<BYTE>& bytes) const override;
    std::vector<BYTE> Encode(const std::wstring& text) const override;
    bool ReportsChanges() const override { return false; }
};

// "0" and "1" for each bit, the highest bit of the first byte first. Bits that fill no byte are not kept.
class CStringBitStringValueWrapper : public CStringValueWrapper {
public:
    CStringBitStringValueWrapper(LONG typeCode, ULONG bits, LONG parameterId, IVirtualMemory& memory)
        : CStringValueWrapper(typeCode, bits / 8, parameterId, memory), bits_(bits) {}

protected:
    std::wstring Decode(const std::vector<BYTE>& bytes) const override;
    std::vector<BYTE> Encode(const std::wstring& text) const override;

private:
    const ULONG bits_;
};

// Two hexadecimal digits for each byte.
class CStringFFOctetValueWrapper : public CStringValueWrapper {
public:
    using CStringValueWrapper::CStringValueWrapper;

protected:
    std::wstring Decode(const std::vector<BYTE>& bytes) const override;
    std::vector<BYTE> Encode(const std::wstring& text) const override;
};

// The packed ASCII of HART: four characters of 6 bits in three bytes, filled up with blanks. Only the
// characters from blank to underscore exist. A text of blanks reads as a single one. All bytes zero means
// that there is no text, which reads as question marks.
class CStringPackedAsciiValueWrapper : public CStringValueWrapper {
public:
    using CStringValueWrapper::CStringValueWrapper;

protected:
    std::wstring Decode(const std::vector<BYTE>& bytes) const override;
    std::vector<BYTE> Encode(const std::wstring& text) const override;
};
