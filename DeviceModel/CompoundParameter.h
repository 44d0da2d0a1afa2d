#pragma once

#include <map>
#include <vector>

#include "DeviceModel/Command.h"
#include "DeviceModel/ParameterBase.h"

class CPrimitiveParameter;

// A parameter that holds no value of its own: every operation on a value throws.
class CCompoundParameter : public CParameterBase {
public:
    using CParameterBase::CParameterBase;

    void SetRawData(const BYTE* bytes) override;
    ULONG GetSize() override { return 0; }
    BYTE* GetRawData() override;
    BYTE* GetValueData() override;
    CValueWrapper* GetValueWrapper() override;
    std::wstring GetEngineeringValue() override;
    bool SetFromEngineeringValue(const std::wstring& text, std::wstring& error) override;
    std::wstring GetDisplayUnit() override;
};

// A parameter that another one refers to: a primitive one, or an index array or collection together with the
// step that leads on from it.
struct ParameterReference {
    LONG parameterId = 0;
    LONG kind = CParameterBase::Primitive;
    IndexStep step = {};
};

struct ArrayElement : ParameterReference {
    LONG index = 0;
    std::wstring description;  // text keys, for the choice of an element
    std::wstring help;
};

// Parameters under index values.
class CHARTIndexArray : public CCompoundParameter {
public:
    CHARTIndexArray(const std::wstring& name, IVirtualMemory& memory, LONG id)
        : CCompoundParameter(IndexArray, name, memory, id) {}

    ULONG GetSize() override { return size_; }
    void SetSize(ULONG size) { size_ = size; }

    void AddElement(const ArrayElement& element) { elements_.push_back(element); }
    const std::vector<ArrayElement>& GetElements() const { return elements_; }
    ULONG GetElementCount() const { return static_cast<ULONG>(elements_.size()); }
    ArrayElement FindElement(LONG index) const;  // one without parameter when there is none
    // Throws when there is none. `depth` counts the lookups that have led here.
    CParameterBase* GetParameterAtIndex(LONG index, int depth = 0);

private:
    std::vector<ArrayElement> elements_;
    ULONG size_ = 0;
};

struct Member : ParameterReference {
    std::vector<IndexStep> indexPath = {};  // in place of the step, for an index array
};

// Parameters under keys.
class CStandardCollectionParameter : public CCompoundParameter {
public:
    CStandardCollectionParameter(const std::wstring& name, IVirtualMemory& memory, LONG id)
        : CCompoundParameter(Collection, name, memory, id) {}

    void AddMember(LONG key, const Member& member) { members_.insert_or_assign(key, member); }
    LONG GetMemberCount() const { return static_cast<LONG>(members_.size()); }
    // Throws when there is none.
    CParameterBase* GetMemberParameter(LONG key, int depth = 0);
    LONG GetMemberParameterId(LONG key) { return GetMemberParameter(key)->GetID(); }
    BYTE* GetMemberRawData(LONG key);

private:
    std::map<LONG, Member> members_;
};

// A picture, which has neither texts nor a size.
class CImageParameter : public CCompoundParameter {
public:
    CImageParameter(const std::wstring& name, IVirtualMemory& memory, LONG id, const std::wstring& path)
        : CCompoundParameter(Image, name, memory, id), path_(path) {}

    ULONG GetSize() override;
    std::wstring GetHelp() override;
    std::wstring GetLabel() override;
    std::wstring GetImagePath() const { return path_; }  // a text key

private:
    std::wstring path_;
};

// The index that a step means now.
LONG GetIndexValue(IVirtualMemory& memory, const IndexStep& step);
// Follows a path from a parameter through index arrays and collections, as far as they go.
CParameterBase* ResolveNestedParameter(IVirtualMemory& memory, LONG id, const std::vector<IndexStep>& path,
                                       int depth = 0);
