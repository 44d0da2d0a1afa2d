#pragma once

#include <atomic>
#include <mutex>
#include <string>
#include <vector>

#include "dtm/runtime/NamespaceManager.h"
#include "platform/xml/Dom.h"

// Makes every XML document of the system and holds the schemas that they are validated against. Usable from
// any thread; threads load side by side. Without schemas a validating load warns in the log and does not
// validate.
class CXMLLoader {
public:
    // Both throw InvalidXmlFormat, with the parse error as description, when the document cannot be read,
    // parsed or validated.
    IXMLDOMDocument2Ptr LoadFromString(const _bstr_t& text, bool validate,
                                       const CNamespaceManager& namespaces);
    IXMLDOMDocument2Ptr LoadFromFile(const std::wstring& path, bool validate,
                                     const CNamespaceManager& namespaces);

    // Load the text and drop the document. IsValid logs a failure as a warning, Validate throws
    // InvalidXmlFormat. The label says in these messages whose document it was.
    bool IsValid(const std::wstring& label, const _bstr_t& text, bool validate);
    void Validate(const std::wstring& label, const _bstr_t& text, bool validate);

    // Throws InvalidXmlFormat unless the document declares this namespace.
    void CheckNamespace(IXMLDOMDocument2* document, const std::wstring& uri);

    // Adds schema files, each as "x-schema:" and its file name; a name that is there already is left out. A
    // file that is no schema is logged. True when something was added.
    bool AddSchemas(const std::wstring& directory, const std::vector<std::wstring>& fileNames);
    bool AddSchemasFromDirectory(const std::wstring& directory, bool recursive);
    IXMLDOMSchemaCollectionPtr GetSchemaCache();
    void SetSchemaCache(IXMLDOMSchemaCollection* schemas);

    // The parse error of the load that failed last; empty again after a change of the schemas.
    std::wstring GetLastErrorText();
    // Forgets the schemas and the error text.
    void Reset();
    // Kept for the documents that are loaded without validation. No external entity is ever read.
    void SetResolveExternals(bool resolve);

private:
    IXMLDOMDocument2Ptr CreateDOMDocument(bool validate);
    std::wstring FormatParseError(IXMLDOMDocument2* document);
    bool AddSchemaFiles(const std::vector<std::wstring>& paths);

    std::atomic<bool> resolveExternals_ = false;

    // For the members below. Nothing is parsed or logged inside it, and only the list of COM classes locked.
    std::mutex lock_;
    std::wstring lastErrorText_;
    IXMLDOMSchemaCollectionPtr schemas_;  // the collection itself may be used by any thread
};

CXMLLoader& GetXMLLoader();
