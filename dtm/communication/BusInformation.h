#pragma once

#include <atomic>
#include <memory>
#include <mutex>
#include <string>

#include "dtm/object/IPersistence.h"
#include "platform/xml/Dom.h"

// How a device sits on its field bus. Each kind of bus has a class of its own, which reads itself out of any
// document with a BusInformation element and writes such an element. Usable from any thread.
class CBusInformation : public IPersistence {
public:
    void LoadFromXML(const std::wstring& text) override;
    std::wstring WriteToXML() override { return BuildXML(); }
    bool IsModified() override { return modified_; }
    void ClearModified() override { modified_ = false; }

    // A document without bus information gives empty values. A failure changes nothing.
    void Parse(const std::wstring& text);
    virtual std::wstring BuildXML() = 0;
    virtual bool IsEqual(CBusInformation& other) = 0;
    virtual std::unique_ptr<CBusInformation> Clone() = 0;
    IXMLDOMNodePtr GetNode();  // a BusInformation element that stands nowhere yet

protected:
    // The address must be a number. Only in the stored data set it may be empty: so it is written while there
    // is none.
    virtual void Read(IXMLDOMDocument2* document, bool isStored) = 0;

    // The whole document around the element of one kind of bus; empty access texts are left out.
    static std::wstring BuildDocument(
        const std::wstring& element,
        std::initializer_list<std::pair<const wchar_t*, std::wstring>> attributes,
        const std::wstring& readAccess, const std::wstring& writeAccess);

    std::mutex lock_;                    // for the values of the derived class; nothing is called inside it
    std::atomic<bool> modified_ = true;  // set after the values: a change is never taken for a written one
};

// By a ProtocolId; null for a protocol whose bus is not known.
std::unique_ptr<CBusInformation> CreateBusInformation(const std::wstring& protocolId);
