#pragma once

#include <string>

#include "platform/system/Types.h"

class CGsdExtractor;
class IProfibusModuleManager;
class IVirtualMemory;

// The busmaster configuration part: what a PROFIBUS DP master needs to know to run this slave. It has four
// sections, and travels as hexadecimal text. Lengths have 16 bits, high byte first, and count themselves.
//
//   1  16 bytes                  the length of all, then the slave's abilities
//   2  its length, 10 bytes      the parameter telegram: its header
//      20, 24, 28 or 32 bytes    the user parameters
//      more                      constants of the modules
//   3  its length, some bytes    the configuration of the selected modules
//   4  three times a length and its bytes
class IBMCPPart {
public:
    virtual ~IBMCPPart() = default;

    // Takes over what the frame has sent; the text is valid.
    virtual void ReadBMCPPart(const std::wstring& text) = 0;
    virtual std::wstring WriteBMCPPart() = 0;  // as it is now
    // Of a text of whole bytes, each two hexadecimal digits.
    virtual bool IsValidBMCP(const std::wstring& text) = 0;
};

// The slave's abilities, which come from the GSD file. Who writes the whole puts its length in.
class CBMCPPart1 : public IBMCPPart {
public:
    explicit CBMCPPart1(const CGsdExtractor& gsd);

    void ReadBMCPPart(const std::wstring& text) override { text_ = text; }
    std::wstring WriteBMCPPart() override { return text_; }
    bool IsValidBMCP(const std::wstring&) override { return true; }

private:
    std::wstring text_;
};

// The parameter telegram. The header comes from the GSD file or the frame, all else from the data set of the
// user parameters and the selected modules.
class CBMCPPart2 : public IBMCPPart {
public:
    static constexpr std::size_t headerSize = 12;

    CBMCPPart2(const CGsdExtractor& gsd, IVirtualMemory& userParameters, IProfibusModuleManager& modules);

    // Puts the user parameters into their data set, in which they count as modified. Throws, with nothing
    // changed, when the device description does not have them all.
    void ReadBMCPPart(const std::wstring& text) override;
    std::wstring WriteBMCPPart() override;
    bool IsValidBMCP(const std::wstring& text) override;

private:
    void SetUserParametersValue(const std::wstring& text);
    std::wstring BuildUserParameterBytes();

    IVirtualMemory& userParameters_;
    IProfibusModuleManager& modules_;
    std::wstring header_;
};

// The configuration of the selected modules. What the frame sends never changes the selection.
class CBMCPPart3 : public IBMCPPart {
public:
    explicit CBMCPPart3(IProfibusModuleManager& modules) : modules_(modules) {}

    void ReadBMCPPart(const std::wstring&) override {}
    std::wstring WriteBMCPPart() override;
    bool IsValidBMCP(const std::wstring&) override { return true; }

private:
    IProfibusModuleManager& modules_;
};

// Three blocks of the frame's; empty ones at first.
class CBMCPPart4 : public IBMCPPart {
public:
    void ReadBMCPPart(const std::wstring& text) override { text_ = text; }
    std::wstring WriteBMCPPart() override { return text_; }
    bool IsValidBMCP(const std::wstring& text) override;

private:
    std::wstring text_ = L"000200020002";
};

// The length that stands at a byte of the text; 0 when the text ends before it does, or it is no number.
std::size_t ReadBMCPLength(const std::wstring& text, std::size_t byte);
