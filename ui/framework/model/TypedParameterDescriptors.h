#pragma once

#include <string>
#include <vector>

#include "ui/framework/model/ParameterDescriptor.h"

class CNumericParameterDescriptor : public CParameterDescriptor {
public:
    using CParameterDescriptor::CParameterDescriptor;

    // As the ControlData writes them; empty without a limit.
    const std::wstring& GetMin() const { return min_; }
    const std::wstring& GetMax() const { return max_; }
    int GetValueSize() const;  // in bytes; -1 when it is no number

private:
    void ReadOwnPart(IXMLDOMNode* controlData) override;

    std::wstring min_;
    std::wstring max_;
};

class CStringParameterDescriptor : public CParameterDescriptor {
public:
    using CParameterDescriptor::CParameterDescriptor;

    bool IsPackedAscii() const;
    LONG GetStringLength() const { return stringLength_; }  // at most; -1 when that is not known

private:
    void ReadOwnPart(IXMLDOMNode* controlData) override;

    LONG stringLength_ = -1;
};

struct ChoiceEntry {
    std::wstring caption;
    std::wstring tooltip;
    ULONG tag = 0;  // the value, or the mask of the bit
};

// A parameter whose values have names.
class CChoicesParameterDescriptor : public CParameterDescriptor {
public:
    using CParameterDescriptor::CParameterDescriptor;

    const std::vector<ChoiceEntry>& GetChoices() const { return choices_; }  // in their order
    // Of the last choice with this tag; empty when there is none.
    std::wstring GetCaption(ULONG tag) const { return Find(tag).caption; }
    std::wstring GetChoiceTooltip(ULONG tag) const { return Find(tag).tooltip; }
    std::wstring GetCurrentCaption() const { return Find(GetCurrentTag()).caption; }
    std::wstring GetCurrentTooltip() const { return Find(GetCurrentTag()).tooltip; }

protected:
    // Throws at the first tag that is no number; the choices before it stay.
    void ReadChoices(IXMLDOMNode* controlData, LPCWSTR entries, LPCWSTR caption, LPCWSTR tag);
    ULONG GetCurrentTag() const;  // throws when the value is no number

private:
    ChoiceEntry Find(ULONG tag) const;

    std::vector<ChoiceEntry> choices_;
};

class CEnumParameterDescriptor : public CChoicesParameterDescriptor {
public:
    using CChoicesParameterDescriptor::CChoicesParameterDescriptor;

    int GetCurrentIndex() const;  // 0 when no choice has the value

private:
    // Keeps the choices before one that cannot be read.
    void ReadOwnPart(IXMLDOMNode* controlData) override;
};

class CBitEnumParameterDescriptor : public CChoicesParameterDescriptor {
public:
    using CChoicesParameterDescriptor::CChoicesParameterDescriptor;

private:
    void ReadOwnPart(IXMLDOMNode* controlData) override;
};

// Dates, times and durations. Each part keeps its value when the next text has another form.
class CDateOrTimeParameterDescriptor : public CParameterDescriptor {
public:
    using CParameterDescriptor::CParameterDescriptor;

    struct Parts {
        int year = 0;
        int month = 1;
        int day = 1;
        int hour = 0;
        int minute = 0;
        int second = 0;
        int part1 = 0;  // of a time or duration; the milliseconds of a date with a time
        int part2 = 0;
        int flag1 = 0;
        int flag2 = 0;
        LONGLONG timeValue = 0;
    };
    const Parts& GetParts() const { return parts_; }

    static bool IsDateOrTime(LONG valueType);

private:
    void ReadOwnPart(IXMLDOMNode* controlData) override;

    Parts parts_;
};
