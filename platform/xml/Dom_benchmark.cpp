// Loads, searches, changes and writes documents of three sizes, each beside the tree and the XPath of
// libxml2.
//
//     cmake --build --preset default --target xml_benchmark && build/default/bin/xml_benchmark
//
// The smallest is the answer to one read request: one like it is built and one is read for every record.

#include <benchmark/benchmark.h>
#include <libxml/parser.h>
#include <libxml/xpath.h>
#include <libxml/xpathInternals.h>
#include <memory>
#include <stdexcept>

#include "platform/com/Apartment.h"
#include "platform/system/Text.h"
#include "platform/xml/Dom.h"

namespace {

// Bytes that a document may have. The Record benchmarks use the first; the others run with each
// through AllSizes.
constexpr int sizes[] = {300, 100'000, 10'000'000};

const std::string head =
    "<?xml version='1.0'?><FDT xmlns='x-schema:FDTProfibusDPV1CommunicationSchema.xml' "
    "xmlns:fdt='x-schema:FDTDataTypesSchema.xml'>";
const std::string tail = "</FDT>";
const std::string answer =
    "<ReadResponse communicationReference='3F2504E0-4F89' slot='1' index='42' errorCode1='0' errorCode2='0'>"
    "<fdt:CommunicationData byteArray='00FF10A0B1'/></ReadResponse>";

// Repeats the answer as long as the text stays below size: for 300 a second one no longer fits,
// for 100,000 there are about 600. Each text is built once and kept. The size must be one of
// sizes, because its position there picks the string.
const std::string& Document(std::int64_t size) {
    static std::string documents[std::size(sizes)];
    std::string& document = documents[std::find(std::begin(sizes), std::end(sizes), size) - sizes];
    if (document.empty()) {
        document = head + answer;
        while (document.size() + answer.size() + tail.size() < static_cast<std::size_t>(size))
            document += answer;
        document += tail;
    }
    return document;
}

// Ours

class Apartment {
public:
    Apartment() { CoInitialize(nullptr); }
    ~Apartment() { CoUninitialize(); }
};

IXMLDOMDocument2Ptr Load(const _bstr_t& text) {
    IXMLDOMDocument2Ptr document;
    document.CreateInstance(CLSID_DOMDocument30);
    document->PutvalidateOnParse(false);
    if (!document->loadXML(text)) throw std::runtime_error("not loaded");
    // Part of the measured load, but ReadNamespaces remembers the last text for each thread, so
    // the declarations are parsed the first time and found again later.
    document->setProperty(L"SelectionNamespaces", L"xmlns:fdt='x-schema:FDTDataTypesSchema.xml'");
    return document;
}

void Load_Dom(benchmark::State& state) {
    const Apartment apartment;
    // Converted outside the loop: loadXML is given UTF-16, and this step is not part of the
    // loading time.
    const _bstr_t text(FromUtf8(Document(state.range(0))));
    // DoNotOptimize makes the compiler keep the work. The document dies within the round, so
    // tearing it down is measured too; the same holds for libxml2 below.
    for (auto _ : state) benchmark::DoNotOptimize(Load(text));
}

void Select_Dom(benchmark::State& state) {
    // Declared first and so destroyed last, after the document has been released.
    const Apartment apartment;
    const IXMLDOMDocument2Ptr document = Load(FromUtf8(Document(state.range(0))));
    for (auto _ : state) {
        // One search for a single node, then one that collects every match and reads each value.
        benchmark::DoNotOptimize(document->selectSingleNode(L"//@errorCode1")->GetnodeValue());
        const IXMLDOMNodeListPtr found =
            document->selectNodes(L"//ReadResponse/fdt:CommunicationData/@byteArray");
        while (const IXMLDOMNodePtr node = found->nextNode()) benchmark::DoNotOptimize(node->GetnodeValue());
    }
}

void Write_Dom(benchmark::State& state) {
    const Apartment apartment;
    const IXMLDOMDocument2Ptr document = Load(FromUtf8(Document(state.range(0))));
    for (auto _ : state) benchmark::DoNotOptimize(document->Getxml());
}

// A request is made from a template, whose values are found and set; an answer is loaded and read.
void Record_Dom(benchmark::State& state) {
    const Apartment apartment;
    const _bstr_t text(FromUtf8(Document(sizes[0])));
    for (auto _ : state) {
        // Loaded anew in each round, so the values are set in a fresh template every time.
        const IXMLDOMDocument2Ptr request = Load(text);
        for (const wchar_t* query : {L"//@communicationReference", L"//@slot", L"//@index"}) {
            request->selectSingleNode(query)->PutnodeValue(L"17");
        }
        benchmark::DoNotOptimize(request->Getxml());
        const IXMLDOMDocument2Ptr response = Load(text);
        for (const wchar_t* query : {L"//@errorCode1", L"//@byteArray"}) {
            benchmark::DoNotOptimize(response->selectSingleNode(query)->GetnodeValue());
        }
    }
}

// libxml2, with compiled expressions

struct Free {
    // libxml2 has its own function for freeing each of these types; unique_ptr finds the right
    // overload by the type it holds.
    void operator()(xmlDoc* document) const { xmlFreeDoc(document); }
    void operator()(xmlXPathContext* context) const { xmlXPathFreeContext(context); }
    void operator()(xmlXPathObject* object) const { xmlXPathFreeObject(object); }
    void operator()(xmlXPathCompExpr* expression) const { xmlXPathFreeCompExpr(expression); }
    void operator()(xmlChar* text) const { xmlFree(text); }
};
template <class T>
using Owned = std::unique_ptr<T, Free>;

const xmlChar* Chars(const char* text) {
    return reinterpret_cast<const xmlChar*>(text);
}

Owned<xmlDoc> LoadLibxml2(const std::string& text) {
    // NOBLANKS drops white-space-only text as our loading does, so both build a like tree. HUGE
    // lifts the parser's fixed limits for the largest text.
    Owned<xmlDoc> document(xmlReadMemory(text.data(), static_cast<int>(text.size()), nullptr, nullptr,
                                         XML_PARSE_NOBLANKS | XML_PARSE_HUGE));
    if (!document) throw std::runtime_error("not loaded");
    return document;
}

Owned<xmlXPathContext> ContextOf(xmlDoc* document) {
    // The context borrows the document, which must outlive it; callers declare the document first.
    Owned<xmlXPathContext> context(xmlXPathNewContext(document));
    // In XPath 1.0 a name without prefix is in no namespace, so the default namespace gets the
    // prefix d here. Our queries write ReadResponse without one.
    xmlXPathRegisterNs(context.get(), Chars("d"), Chars("x-schema:FDTProfibusDPV1CommunicationSchema.xml"));
    xmlXPathRegisterNs(context.get(), Chars("fdt"), Chars("x-schema:FDTDataTypesSchema.xml"));
    return context;
}

Owned<xmlXPathCompExpr> Compiled(const char* expression) {
    return Owned<xmlXPathCompExpr>(xmlXPathCompile(Chars(expression)));
}

void ReadAll(xmlXPathContext* context, xmlXPathCompExpr* expression) {
    const Owned<xmlXPathObject> found(xmlXPathCompiledEval(expression, context));
    for (int i = 0; i < found->nodesetval->nodeNr; ++i) {
        // The content comes as a new string that the caller frees, hence the Owned for each node.
        // The nodes themselves belong to the document.
        benchmark::DoNotOptimize(Owned<xmlChar>(xmlNodeGetContent(found->nodesetval->nodeTab[i])));
    }
}

Owned<xmlChar> WriteLibxml2(xmlDoc* document) {
    xmlChar* text = nullptr;
    int size = 0;
    xmlDocDumpMemory(document, &text, &size);
    return Owned<xmlChar>(text);
}

void Load_Libxml2(benchmark::State& state) {
    for (auto _ : state) benchmark::DoNotOptimize(LoadLibxml2(Document(state.range(0))));
}

void Select_Libxml2(benchmark::State& state) {
    const Owned<xmlDoc> document = LoadLibxml2(Document(state.range(0)));
    const Owned<xmlXPathContext> context = ContextOf(document.get());
    // The parentheses matter: without them [1] would apply to the attributes of each element, and
    // every errorCode1 would be found instead of the first.
    const auto first = Compiled("(//@errorCode1)[1]");
    const auto all = Compiled("//d:ReadResponse/fdt:CommunicationData/@byteArray");
    for (auto _ : state) {
        ReadAll(context.get(), first.get());
        ReadAll(context.get(), all.get());
    }
}

void Write_Libxml2(benchmark::State& state) {
    const Owned<xmlDoc> document = LoadLibxml2(Document(state.range(0)));
    for (auto _ : state) benchmark::DoNotOptimize(WriteLibxml2(document.get()));
}

void Record_Libxml2(benchmark::State& state) {
    // Compiled expressions belong to no document, so they are made once and run in the context of
    // each new one.
    const Owned<xmlXPathCompExpr> written[] = {Compiled("//@communicationReference"), Compiled("//@slot"),
                                               Compiled("//@index")};
    const Owned<xmlXPathCompExpr> read[] = {Compiled("//@errorCode1"), Compiled("//@byteArray")};
    for (auto _ : state) {
        const Owned<xmlDoc> request = LoadLibxml2(Document(sizes[0]));
        const Owned<xmlXPathContext> requestContext = ContextOf(request.get());
        for (const auto& expression : written) {
            const Owned<xmlXPathObject> found(xmlXPathCompiledEval(expression.get(), requestContext.get()));
            // Sets the first hit, as selectSingleNode does in Record_Dom.
            xmlNodeSetContent(found->nodesetval->nodeTab[0], Chars("17"));
        }
        benchmark::DoNotOptimize(WriteLibxml2(request.get()));
        const Owned<xmlDoc> response = LoadLibxml2(Document(sizes[0]));
        const Owned<xmlXPathContext> responseContext = ContextOf(response.get());
        for (const auto& expression : read) ReadAll(responseContext.get(), expression.get());
    }
}

void AllSizes(benchmark::internal::Benchmark* benchmark) {
    // Each size comes to the benchmark as state.range(0).
    for (const int size : sizes) benchmark->Arg(size);
    benchmark->Unit(benchmark::kMicrosecond);
}

// No argument here: both Record benchmarks read sizes[0] themselves. Each of ours is registered
// next to its libxml2 counterpart, so the results print in pairs.
BENCHMARK(Record_Dom)->Unit(benchmark::kMicrosecond);
BENCHMARK(Record_Libxml2)->Unit(benchmark::kMicrosecond);
BENCHMARK(Load_Dom)->Apply(AllSizes);
BENCHMARK(Load_Libxml2)->Apply(AllSizes);
BENCHMARK(Select_Dom)->Apply(AllSizes);
BENCHMARK(Select_Libxml2)->Apply(AllSizes);
BENCHMARK(Write_Dom)->Apply(AllSizes);
BENCHMARK(Write_Libxml2)->Apply(AllSizes);

}  // namespace
