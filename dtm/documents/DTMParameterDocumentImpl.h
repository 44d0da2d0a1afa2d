#pragma once

#include <string>

#include "platform/xml/Dom.h"

class CBusInformation;
class CDTMBase;
struct IFdtChannel;

// The document of a DTM's parameters, which the frame reads and writes.
//
// The DTM object owns one and fills it anew for every request. Documents without an owner hold what came from
// the frame or from a child DTM and are never filled.
class CDTMParameterDocumentImpl {
public:
    virtual ~CDTMParameterDocumentImpl() = default;

    // An empty template stands for the built-in one; the owner may be null.
    void Initialize(CDTMBase* owner, const std::wstring& templateText);
    // The text keys of a template become texts. After a failure there is no document: its text is empty, and
    // asking it for a value throws.
    void LoadTemplate(const std::wstring& text);
    void LoadTemplateFromFile(const std::wstring& path);

    std::wstring GetParameters();  // filled anew when there is an owner
    std::wstring GetXML();         // as it stands
    IXMLDOMDocument2Ptr GetDocument() const { return document_; }

    // Values that the document has no place for are not written, and read as empty, 0 or false.
    std::wstring GetTag();
    void SetTag(const std::wstring& tag);
    LONG GetDataSetState();  // a DataSetState
    void SetDataSetState(LONG state);
    bool GetModifiedInDevice();
    void SetModifiedInDevice(bool modified);

    void SetBusInformation(CBusInformation& busInformation);
    void ReadBusInformation(CBusInformation& busInformation);
    bool HasExportedVariables();

private:
    void TakeDocument(const IXMLDOMDocument2Ptr& document);
    std::wstring GetValue(const wchar_t* query);
    void SetValue(const wchar_t* query, const std::wstring& value);

    void FillTemplate();
    void FillDeviceType();
    void FillChannels();
    bool IsInInternalTopology(const std::wstring& channelId);
    void AddChannelInformation(IFdtChannel* channel, IXMLDOMElement* reference);

    IXMLDOMDocument2Ptr document_;
    CDTMBase* owner_ = nullptr;
};
