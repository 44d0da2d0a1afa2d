/*
 * Keeps a growing set of schemas by namespace and hands it out as snapshots that no longer change.
 * An add copies the current set, loads the file and the schemas it refers to into the copy, then
 * swaps the copy in. Only namespaces passed to add are listed; those found through references
 * serve the checking of documents alone.
 */
#include "platform/xml/SchemaCache.h"

#include <algorithm>
#include <stdexcept>

#include "platform/com/ClassObject.h"
#include "platform/system/File.h"
#include "platform/system/Text.h"
#include "platform/xml/Failure.h"

namespace xml {

namespace {

const com::OfferedClass<SchemaCache> schemaCache(CLSID_XMLSchemaCache30);

// Throws std::runtime_error for a file that cannot be read or is no sound schema.
std::shared_ptr<const Schema> Load(const std::wstring& path, std::string_view uri) {
    std::string bytes;
    if (const DWORD error = ReadWholeFile(path, bytes)) {
        throw std::runtime_error("The file cannot be read, error " + std::to_string(error));
    }
    return std::make_shared<Schema>(bytes, uri);
}

// The file that "x-schema:File.xml" names in the folder; empty when it names none.
std::wstring FileBeside(const std::wstring& folder, std::string_view uri) {
    constexpr std::string_view scheme = "x-schema:";
    if (!uri.starts_with(scheme)) return {};
    uri.remove_prefix(scheme.size());
    // A slash, backslash or colon rules the name out: "x-schema:../S.xml" yields an empty path.
    if (uri.empty() || uri.find_first_of("/\\:") != uri.npos) return {};
    return folder + FromUtf8(uri);
}

// A schema enters the set before its own references are followed, which ends the recursion when
// two schemas name each other. Schemas already in the set are kept, not loaded again.
void AddReferencesBeside(SchemaSet& schemas, const Schema& schema, const std::wstring& folder) {
    for (const std::string& uri : schema.References()) {
        const std::wstring file = schemas.contains(uri) ? L"" : FileBeside(folder, uri);
        if (file.empty()) continue;
        std::shared_ptr<const Schema> referenced;
        try {
            referenced = Load(file, uri);
        } catch (const std::runtime_error&) {
            continue;  // it may still be added from elsewhere; until then documents that need it are refused
        }
        schemas.emplace(uri, referenced);
        AddReferencesBeside(schemas, *referenced, folder);
    }
}

}  // namespace

void SchemaCache::add(const _bstr_t& namespaceUri, const _variant_t& path) {
    const std::wstring file = _bstr_t(path).str();
    const std::string uri = ToUtf8(namespaceUri.view());
    // Two adds at once would copy the same set, and the later swap would drop what the earlier one
    // added.
    std::lock_guard changing(changing_);
    auto schemas = std::make_shared<SchemaSet>(*Schemas());
    try {
        const auto schema = Load(file, uri);
        (*schemas)[uri] = schema;
        // "sub/A.xml" gives "sub/". Without a separator npos + 1 is 0, and the folder is empty.
        AddReferencesBeside(*schemas, *schema, file.substr(0, file.find_last_of(L"\\/") + 1));
    } catch (const std::runtime_error& error) {
        Fail(E_FAIL, file + L": " + FromUtf8(error.what()));
    }

    std::lock_guard lock(lock_);
    schemas_ = schemas;
    // A namespace added again gets the new schema but keeps its place and is counted once.
    if (std::find(added_.begin(), added_.end(), namespaceUri.view()) == added_.end()) {
        added_.push_back(namespaceUri.str());
    }
}

IXMLDOMNodePtr SchemaCache::get(const _bstr_t& namespaceUri) {
    std::shared_ptr<const Schema> schema;
    {
        std::lock_guard lock(lock_);
        if (std::find(added_.begin(), added_.end(), namespaceUri.view()) == added_.end()) return nullptr;
        // This cannot miss: add publishes the schema before it lists the namespace, and nothing is
        // taken out of the set.
        schema = schemas_->find(ToUtf8(namespaceUri.view()))->second;
    }
    IXMLDOMDocument2Ptr copy;
    _com_util_CheckError(copy.CreateInstance(CLSID_DOMDocument30));
    copy->PutvalidateOnParse(false);
    copy->loadXML(FromUtf8(schema->Text()));
    return copy->GetdocumentElement();
}

LONG SchemaCache::Getlength() {
    std::lock_guard lock(lock_);
    return static_cast<LONG>(added_.size());
}

_bstr_t SchemaCache::GetnamespaceURI(LONG index) {
    std::lock_guard lock(lock_);
    if (index < 0 || static_cast<std::size_t>(index) >= added_.size()) throw _com_error(E_INVALIDARG);
    return added_[index];
}

std::shared_ptr<const SchemaSet> SchemaCache::Schemas() const {
    std::lock_guard lock(lock_);
    return schemas_;
}

}  // namespace xml
