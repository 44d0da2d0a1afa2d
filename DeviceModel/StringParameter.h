#pragma once

#include "DeviceModel/PrimitiveParameter.h"

// A text of limited length. The unit of the length depends on the encoding.
class CStringParameter : public CPrimitiveParameter {
public:
    bool SetFromEngineeringValue(const std::wstring& text, std::wstring& error) override;
    // Writes the initial text, if there is one.
    void ApplyDefaultValue() override;
    // Throws for a text that the encoding does not have.
    virtual void SetInitialValue(const std::wstring& text) = 0;
    virtual std::wstring GetInitialValue() { return initialText_; }
    ULONG GetStringLength() const { return maximumLength_; }

protected:
    CStringParameter(LONG valueType, std::unique_ptr<CValueWrapper> wrapper, const std::wstring& name,
                     IVirtualMemory& memory, ULONG maximumLength, LONG id)
        : CPrimitiveParameter(valueType, std::move(wrapper), name, memory, id),
          maximumLength_(maximumLength) {}

    // What a user may type for a text, such as lower case.
    virtual std::wstring Complete(const std::wstring& text) const { return text; }
    // False, with the reason, for a text that cannot be stored.
    virtual bool Check(const std::wstring& text, std::wstring& error) const = 0;
    // The tests that the encodings share.
    bool CheckLength(bool fits, std::wstring& error) const;
    static bool CheckCharacters(const std::wstring& text, bool (*allows)(wchar_t), const wchar_t* errorKey,
                                std::wstring& error);
    void SetCheckedInitialValue(const std::wstring& text, const char* failure);

    std::wstring initialText_;

private:
    ULONG maximumLength_;
};

class CStringAsciiParameter : public CStringParameter {
public:
    CStringAsciiParameter(const std::wstring& name, IVirtualMemory& memory, ULONG characters, LONG id);
    void SetInitialValue(const std::wstring& text) override { initialText_ = text; }  // any text

protected:
    bool Check(const std::wstring& text, std::wstring& error) const override;
};

class CStringBitStringParameter : public CStringParameter {
public:
    CStringBitStringParameter(const std::wstring& name, IVirtualMemory& memory, ULONG bits, LONG id);
    void SetInitialValue(const std::wstring& text) override;

protected:
    bool Check(const std::wstring& text, std::wstring& error) const override;
};

class COctetStringParameter : public CStringParameter {
public:
    COctetStringParameter(const std::wstring& name, IVirtualMemory& memory, ULONG bytes, LONG id);
    void SetInitialValue(const std::wstring& text) override;

protected:
    std::wstring Complete(const std::wstring& text) const override;
    bool Check(const std::wstring& text, std::wstring& error) const override;
};

class CStringPackedAsciiParameter : public CStringParameter {
public:
    // Throws unless the number of characters is a multiple of 4.
    CStringPackedAsciiParameter(const std::wstring& name, IVirtualMemory& memory, ULONG characters, LONG id);
    void SetInitialValue(const std::wstring& text) override;

protected:
    std::wstring Complete(const std::wstring& text) const override;
    bool Check(const std::wstring& text, std::wstring& error) const override;
};
