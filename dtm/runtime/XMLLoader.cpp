#include "dtm/runtime/XMLLoader.h"

#include <set>
#include <utility>

#include "dtm/runtime/CatchLadder.h"
#include "dtm/runtime/Logger.h"
#include "dtm/runtime/Paths.h"
#include "dtm/runtime/StringUtilities.h"
#include "platform/system/File.h"
#include "platform/system/NeverDestroyed.h"
#include "platform/system/Number.h"

CXMLLoader& GetXMLLoader() {
    static NeverDestroyed<CXMLLoader> loader;
    return *loader;
}

IXMLDOMDocument2Ptr CXMLLoader::CreateDOMDocument(bool validate) {
    IXMLDOMDocument2Ptr document;
    if (FAILED(document.CreateInstance(CLSID_DOMDocument30))) {
        throw CBaseException(FormatSourceLocation(), ErrorCode::ComObjectNotCreated, L"CLSID_DOMDocument30");
    }
    document->Putasync(false);
    if (!validate) {
        document->PutvalidateOnParse(false);
        document->PutresolveExternals(resolveExternals_);
    } else if (const IXMLDOMSchemaCollectionPtr schemas = GetSchemaCache()) {
        document->Putschemas(_variant_t(schemas.GetInterfacePtr()));
    } else {
        document->PutvalidateOnParse(false);
        GetLogger().Log(LogLevel::Warning, L"", FormatSourceLocation(),
                        L"XML validation not possible. Schema cache is not available yet!");
    }
    return document;
}

IXMLDOMDocument2Ptr CXMLLoader::LoadFromString(const _bstr_t& text, bool validate,
                                               const CNamespaceManager& namespaces) {
    IXMLDOMDocument2Ptr document = CreateDOMDocument(validate);
    if (!document->loadXML(text)) {
        throw CBaseException(FormatSourceLocation(), ErrorCode::InvalidXmlFormat, FormatParseError(document));
    }
    namespaces.SetSelectionNamespaces(document);
    return document;
}

IXMLDOMDocument2Ptr CXMLLoader::LoadFromFile(const std::wstring& path, bool validate,
                                             const CNamespaceManager& namespaces) {
    IXMLDOMDocument2Ptr document = CreateDOMDocument(validate);
    if (!document->load(_variant_t(path.c_str()))) {
        throw CBaseException(FormatSourceLocation(), ErrorCode::InvalidXmlFormat, FormatParseError(document));
    }
    namespaces.SetSelectionNamespaces(document);
    return document;
}

std::wstring CXMLLoader::FormatParseError(IXMLDOMDocument2* document) {
    std::wstring text;
    if (const IXMLDOMParseErrorPtr error = document->GetparseError()) {
        text = FormatText(L"Error #: %x\n Line #: %d\n LinePos #: %d\n Position in File #: %d",
                          error->GeterrorCode(), error->Getline(), error->Getlinepos(), error->Getfilepos());
        const std::pair<const wchar_t*, _bstr_t> details[] = {
            {L"\n Reason in File #: ", error->Getreason()},
            {L"\n Source Text #: ", error->GetsrcText()},
            {L"\n Document URL #: ", error->Geturl()},
        };
        for (const auto& [label, detail] : details) {
            if (detail.length() > 0) text.append(label).append(detail.view());
        }
    }
    std::lock_guard lock(lock_);
    lastErrorText_ = text;
    return text;
}

bool CXMLLoader::IsValid(const std::wstring& label, const _bstr_t& text, bool validate) {
    try {
        LoadFromString(text, validate, GetNullNamespaceManager());
        return true;
    } catch (...) {
        const CBaseException error = GetCaughtException();
        GetLogger().Log(LogLevel::Warning, L"", FormatSourceLocation(), error.GetErrorText(),
                        L"XML validation at -->" + label + L"<-- failed!\n" + error.GetDescription());
        return false;
    }
}

void CXMLLoader::Validate(const std::wstring& label, const _bstr_t& text, bool validate) {
    try {
        LoadFromString(text, validate, GetNullNamespaceManager());
    } catch (...) {
        throw CBaseException(
            FormatSourceLocation(), ErrorCode::InvalidXmlFormat,
            L"XML validation at -->" + label + L"<-- failed!\n" + GetCaughtException().GetDescription());
    }
}

void CXMLLoader::CheckNamespace(IXMLDOMDocument2* document, const std::wstring& uri) {
    if (const auto namespaces = IXMLDOMDocument2Ptr(document)->Getnamespaces()) {
        const LONG count = namespaces->Getlength();
        for (LONG i = 0; i < count; ++i) {
            if (namespaces->GetnamespaceURI(i).view() == uri) return;
        }
    }
    throw CBaseException(FormatSourceLocation(), ErrorCode::InvalidXmlFormat, uri);
}

bool CXMLLoader::AddSchemas(const std::wstring& directory, const std::vector<std::wstring>& fileNames) {
    std::vector<std::wstring> paths;
    for (const std::wstring& name : fileNames) paths.push_back(CombinePath(directory, name));
    return AddSchemaFiles(paths);
}

namespace {

// Every .xml file of the folder, ordered by name; the files of a subfolder stand in its place. Linked
// subfolders are left out: they may lead back.
void CollectXmlFiles(const std::wstring& directory, bool recursive, std::vector<std::wstring>& paths) {
    WIN32_FIND_DATAW entry;
    const HANDLE find = FindFirstFileW(CombinePath(directory, L"*").c_str(), &entry);
    if (find == INVALID_HANDLE_VALUE) return;
    do {
        const std::wstring path = CombinePath(directory, entry.cFileName);
        if (entry.cFileName.starts_with(L'.')) continue;
        if (entry.dwFileAttributes & FILE_ATTRIBUTE_DIRECTORY) {
            const bool isLink = entry.dwFileAttributes & FILE_ATTRIBUTE_REPARSE_POINT;
            if (recursive && !isLink) CollectXmlFiles(path, recursive, paths);
        } else if (CStringUtilities::EndsWith(CStringUtilities::ToLower(path), L".xml")) {
            paths.push_back(path);
        }
    } while (FindNextFileW(find, &entry));
    FindClose(find);
}

}  // namespace

bool CXMLLoader::AddSchemasFromDirectory(const std::wstring& directory, bool recursive) {
    std::vector<std::wstring> paths;
    CollectXmlFiles(directory, recursive, paths);
    return AddSchemaFiles(paths);
}

bool CXMLLoader::AddSchemaFiles(const std::vector<std::wstring>& paths) {
    IXMLDOMSchemaCollectionPtr schemas;
    {
        std::lock_guard lock(lock_);
        lastErrorText_.clear();
        if (!schemas_) schemas_.CreateInstance(CLSID_XMLSchemaCache30);
        schemas = schemas_;
    }
    if (!schemas) return false;

    // Not asked for one by one: the cache would copy each schema for the answer.
    std::set<_bstr_t> known;
    for (LONG i = 0; i < schemas->Getlength(); ++i) known.insert(schemas->GetnamespaceURI(i));

    bool added = false;
    for (const std::wstring& path : paths) {
        const _bstr_t uri = L"x-schema:" + CStringUtilities::GetAfterLast(path, L"\\");
        if (known.contains(uri)) continue;
        const auto add = [&] { schemas->add(uri, _variant_t(path.c_str())); };
        // Converted first, so that the record names this function and has the text of the chosen language.
        if (LogFailures(L"", [&] { ConvertFailures(add); })) {
            known.insert(uri);
            added = true;
        } else {
            GetLogger().WriteText(path);
        }
    }
    return added;
}

IXMLDOMSchemaCollectionPtr CXMLLoader::GetSchemaCache() {
    std::lock_guard lock(lock_);
    return schemas_;
}

void CXMLLoader::SetSchemaCache(IXMLDOMSchemaCollection* schemas) {
    IXMLDOMSchemaCollectionPtr replaced = schemas;  // released after the lock is left
    std::lock_guard lock(lock_);
    std::swap(schemas_, replaced);
}

std::wstring CXMLLoader::GetLastErrorText() {
    std::lock_guard lock(lock_);
    return lastErrorText_;
}

void CXMLLoader::Reset() {
    SetSchemaCache(nullptr);
    std::lock_guard lock(lock_);
    lastErrorText_.clear();
}

void CXMLLoader::SetResolveExternals(bool resolve) {
    resolveExternals_ = resolve;
}
