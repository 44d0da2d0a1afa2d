/*
 * Rewrites three kinds of documents for a frame of FDT 1.2 by editing them as DOM trees. Each
 * public method builds an Editor, which parses the caller's text, removes and renames nodes in the
 * tree, and at the end stores the serialized tree back into the text. A single removal or
 * replacement logs its own failure and the next step follows. A failure in parsing or in a query
 * of the public method itself ends that method before Store, so the caller's text stays as it was.
 */
#include "dtm/documents/XMLTagFilter.h"

#include <algorithm>

#include "dtm/object/IDTMStatus.h"
#include "dtm/runtime/CatchLadder.h"
#include "dtm/runtime/Logger.h"
#include "dtm/runtime/XMLLoader.h"
#include "dtm/runtime/XMLUtilities.h"

namespace {

// Classifications of devices that FDT 1.2 does not know.
constexpr const wchar_t* newClassificationIds[] = {
    L"universal",
    L"analyser",
    L"remoteIO",
    L"analogCombinedIO",
    L"digitalCombinedIO",
    L"recorder",
    L"controller",
    L"angle",
    L"limitSwitch",
    L"converter",
    L"motor",
    L"switchboard",
    L"circuitBreaker",
    L"powerMonitoring",
    L"distributionPanel",
    L"contactor",
    L"protectionStarter",
    L"softStarter",
    L"drive",
    L"axisControl",
    L"motorControlCenter",
    L"controlValve",
    L"electrical",
    L"density",
    L"quality",
    L"speedOrRotaryFrequency",
    L"radiation",
    L"weightMass",
    L"distanceOrPositionPresence",
    L"pushButton",
    L"joystick",
    L"keypad",
    L"pilotLight",
    L"stackLight",
    L"display",
    L"combinedButtonsAndLights",
    L"operatorStation",
    L"generalInput",
    L"generalOutput",
    L"combinedInputOutput",
    L"relay",
    L"timer",
    L"scanner",
    L"programmableController",
};

// Used in two ways: FitApplications turns standard elements with these ids into general ones, and
// FunctionsDocument deletes the ids from the lists of ordinary functions.
constexpr const wchar_t* newApplicationIds[] = {
    L"fdtIdentify",
    L"fdtCalibration",
    L"fdtMainOperation",
    L"fdtNetworkManagement",
};

template <std::size_t size>
bool Contains(const wchar_t* const (&texts)[size], const std::wstring& text) {
    // Compares characters, not pointers, because one side is a std::wstring. Case matters, and an
    // empty text matches nothing, since the tables hold no empty entry.
    return std::ranges::find(texts, text) != std::end(texts);
}

}  // namespace

// Changes one document step by step. A step that fails is logged, and the next one follows.
class CXMLTagFilter_1_2::Editor {
public:
    Editor(std::wstring& text, const wchar_t* name, IDTMStatus* status)
        : text_(text),
          name_(name),
          tag_(status->GetTag()),
          document_(GetXMLLoader().LoadFromString(text, false, GetNullNamespaceManager())) {}

    IXMLDOMDocument2* GetDocument() const { return document_; }
    void Store() { text_ = document_->Getxml().str(); }

    void RemoveXMLAttribute(IXMLDOMNode* element, const wchar_t* attribute, LogLevel level) {
        LogFailures(tag_, [&] {
            CXMLUtilities::RemoveXMLAttribute(element, attribute);
            Log(level, L"Removed attribute \"" + std::wstring(attribute) + L"\" from node \"" +
                           NameOf(element) + L"\" in " + name_);
        });
    }

    void RemoveXMLElement(IXMLDOMNode* element, LogLevel level) {
        LogFailures(tag_, [&] {
            const std::wstring removed = NameOf(element);
            CXMLUtilities::RemoveXMLElement(element);
            Log(level, L"Removed element \"" + removed + L"\" from " + name_);
        });
    }

    // False when the exchange failed and was logged; FitApplications needs this to end its loop.
    bool ReplaceXMLElement(IXMLDOMNode* old, IXMLDOMNode* replacement, LogLevel level) {
        return LogFailures(tag_, [&] {
            CXMLUtilities::ReplaceXMLElement(old, replacement);
            Log(level, L"Replaced element \"" + NameOf(old) + L"\" with \"" + NameOf(replacement) +
                           L"\" from " + name_);
        });
    }

    // Removes what the query selects below the node, but for the first `kept` elements.
    void RemoveAll(IXMLDOMNode* node, const wchar_t* query, LogLevel level, LONG kept = 0) {
        // The index counts over the whole result of the query, not within a parent: with kept = 1
        // and three matches, those at 1 and 2 go.
        const IXMLDOMNodeListPtr elements = node->selectNodes(query);
        for (LONG i = kept; i < elements->Getlength(); ++i) RemoveXMLElement(elements->Getitem(i), level);
    }

    void RemoveFirst(IXMLDOMNode* node, const wchar_t* query, LogLevel level) {
        if (const IXMLDOMNodePtr element = node->selectSingleNode(query)) RemoveXMLElement(element, level);
    }

    void FitDeviceType(IXMLDOMNode* element);
    void FitApplications(const wchar_t* query, const wchar_t* name);

private:
    static std::wstring NameOf(IXMLDOMNode* node) { return node->GetnodeName().str(); }

    // The default argument is evaluated where Log is called, so a record names a line of this
    // class, not the filter step that asked for the change.
    void Log(LogLevel level, const std::wstring& message,
             const std::source_location& place = std::source_location::current()) {
        GetLogger().Log(level, tag_, FormatSourceLocation(place), message);
    }

    std::wstring& text_;
    std::wstring name_;
    std::wstring tag_;
    IXMLDOMDocument2Ptr document_;
};

// Null is allowed, since a parameter document may come without a device type. The LogFailures
// around the steps catches what the queries throw: the rest of this device type is skipped, but
// the caller goes on and still stores.
void CXMLTagFilter_1_2::Editor::FitDeviceType(IXMLDOMNode* element) {
    if (!element) return;
    LogFailures(tag_, [&] {
        RemoveXMLAttribute(element, L"deviceTypeInformationPath", LogLevel::Info);
        // The attribute goes for ids in the table alone: 'drive' is removed, while 'valve' stays.
        if (Contains(newClassificationIds,
                     CXMLUtilities::GetNodeValue(element, L"./@classificationId", false))) {
            RemoveXMLAttribute(element, L"classificationId", LogLevel::Info);
        }
        RemoveXMLAttribute(element, L"dtmDevTypeID", LogLevel::Info);
        RemoveXMLAttribute(element, L"dtmDevTypeIDVersion", LogLevel::Info);
        RemoveAll(element, L".//fdt:BusCategories/fdt:BusCategory/fdt:PhysicalLayer", LogLevel::Info);

        // One icon remains, which stands for every state.
        if (const IXMLDOMNodePtr general =
                element->selectSingleNode(L".//fdt:DeviceIcon[not(@deviceGraphicState)]")) {
            // With icon a for the state 'device' and icon b without a state, b is the general one
            // and a goes. A second icon without a state goes too, because the comparison is with
            // the one node found above.
            const IXMLDOMNodeListPtr icons = element->selectNodes(L".//fdt:DeviceIcon");
            while (const IXMLDOMNodePtr icon = icons->nextNode()) {
                if (icon != general) RemoveXMLElement(icon, LogLevel::Info);
            }
        } else if (const IXMLDOMNodePtr first = element->selectSingleNode(L".//fdt:DeviceIcon")) {
            // Both queries begin with the same element, so the icon that loses its state here is
            // the one at index 0 that RemoveAll keeps. Without any icon neither branch runs.
            RemoveXMLAttribute(first, L"deviceGraphicState", LogLevel::Info);
            RemoveAll(element, L".//fdt:DeviceIcon", LogLevel::Info, 1);
        }

        RemoveFirst(element, L".//fdt:DtmDocuments", LogLevel::Info);
        RemoveAll(element, L".//fdt:DeviceBitmap", LogLevel::Info);
        RemoveFirst(element, L".//fdt:ClassificationIds", LogLevel::Info);
        RemoveFirst(element, L".//fdt:DataSetFormats", LogLevel::Info);
        // In document order the container comes before the variants inside it, so it is the first
        // match and takes them along.
        RemoveFirst(element, L"(.//fdt:DeviceTypeVariants|.//fdt:DeviceTypeVariant)", LogLevel::Info);
    });
}

// Turns the elements of standard applications that FDT 1.2 does not know into elements of the other name,
// labelled with the application. One may stand inside another, so the selection begins anew after each
// change.
void CXMLTagFilter_1_2::Editor::FitApplications(const wchar_t* query, const wchar_t* name) {
    const auto applicationOf = [](IXMLDOMNode* element) {
        return CXMLUtilities::GetNodeValue(element, L"./appId:ApplicationId/@applicationId", false);
    };
    const auto findNext = [&]() -> IXMLDOMNodePtr {
        const IXMLDOMNodeListPtr elements = document_->selectNodes(query);
        while (IXMLDOMNodePtr element = elements->nextNode()) {
            if (Contains(newApplicationIds, applicationOf(element))) return element;
        }
        return nullptr;
    };
    // A replaced element has a name that the query does not match, so the loop comes to an end.
    // With an fdtIdentify list around an fdtCalibration list, the first round puts a copy of both
    // in place, the second finds the inner one inside that copy, and the third finds nothing.
    while (const IXMLDOMNodePtr element = findNext()) {
        const IXMLDOMElementPtr copy = CXMLUtilities::CloneNode(element, name);
        copy->setAttribute(L"label", _bstr_t(applicationOf(element)));
        RemoveFirst(copy, L"./appId:ApplicationId", LogLevel::Warning);
        for (const auto& [special, general] : {std::pair(L"printableStandardFunction", L"printable"),
                                               std::pair(L"resizableStandardFunction", L"resizable")}) {
            // An absent attribute reads as VT_NULL and is skipped, or the copy would gain one that
            // the original did not have. Otherwise the value moves unchanged:
            // printableStandardFunction='1' becomes printable='1'.
            const _variant_t value = copy->getAttribute(special);
            if (value.vt == VT_NULL) continue;
            copy->setAttribute(general, value);
            RemoveXMLAttribute(copy, special, LogLevel::Warning);
        }
        // A failed exchange can leave the element where findNext would find it again, without end,
        // so the work on this query stops.
        if (!ReplaceXMLElement(element, copy, LogLevel::Warning)) return;
    }
}

void CXMLTagFilter_1_2::ParameterDocument(std::wstring& text) {
    LogFailures(status_->GetTag(), [&] {
        Editor editor(text, L"ParameterDocument", status_);
        IXMLDOMDocument2* document = editor.GetDocument();
        editor.RemoveXMLAttribute(document->selectSingleNode(L"//FDT"), L"fdt:modifiedInDevice",
                                  LogLevel::Info);
        editor.FitDeviceType(document->selectSingleNode(L"//FDT/fdt:DtmDeviceType"));
        editor.RemoveAll(document, L"//fdt:ChannelInformation", LogLevel::Info);
        // The first BusInformation of the document stays and later ones go. This comes before the
        // selection below, so that the loop does not edit elements that are about to leave.
        editor.RemoveAll(document, L"//DtmDevice/BusInformation", LogLevel::Warning, 1);
        const IXMLDOMNodeListPtr buses = document->selectNodes(L"//BusInformation");
        while (const IXMLDOMNodePtr bus = buses->nextNode()) {
            editor.RemoveXMLAttribute(bus, L"fdt:busCategory", LogLevel::Info);
            editor.RemoveFirst(bus, L"fdt:BusRedundancy", LogLevel::Info);
            // One of the three remains, the first in document order: of a SlaveAddress followed by
            // a MasterSlaveBus, the SlaveAddress stays.
            editor.RemoveAll(bus, L"(SlaveAddress|MasterSlaveBus|UserDefinedBus)", LogLevel::Warning, 1);
        }
        editor.RemoveAll(document, L"//fdt:SemanticInformation", LogLevel::Info);
        editor.RemoveAll(document, L"(//fdt:LowerRawValue|//fdt:UpperRawValue)", LogLevel::Info);
        editor.RemoveAll(document,
                         L"(//fdt:LowerRange/fdt:StringData|//fdt:LowerRange/fdt:TimeData|"
                         L"//fdt:UpperRange/fdt:StringData|//fdt:UpperRange/fdt:TimeData)",
                         LogLevel::Info);
        // Reached also when single removals have failed, so the text then holds the changes that
        // did work.
        editor.Store();
    });
}

void CXMLTagFilter_1_2::InformationDocument(std::wstring& text) {
    LogFailures(status_->GetTag(), [&] {
        Editor editor(text, L"InformationDocument", status_);
        IXMLDOMDocument2* document = editor.GetDocument();
        editor.RemoveFirst(document, L"//DtmSchemaPaths", LogLevel::Info);
        const IXMLDOMNodePtr version = document->selectSingleNode(L"//FDTVersion");
        editor.RemoveXMLAttribute(version, L"release", LogLevel::Info);
        editor.RemoveXMLAttribute(version, L"build", LogLevel::Info);
        // FitDeviceType catches its own failures, so one that cannot be fitted does not stop those
        // after it.
        const IXMLDOMNodeListPtr deviceTypes = document->selectNodes(L"//DtmDeviceTypes/fdt:DtmDeviceType");
        while (const IXMLDOMNodePtr deviceType = deviceTypes->nextNode()) editor.FitDeviceType(deviceType);
        editor.Store();
    });
}

void CXMLTagFilter_1_2::FunctionsDocument(std::wstring& text) {
    LogFailures(status_->GetTag(), [&] {
        Editor editor(text, L"FunctionsDocument", status_);
        IXMLDOMDocument2* document = editor.GetDocument();
        editor.RemoveXMLAttribute(document->selectSingleNode(L"//FDT"), L"defaultFunctionId", LogLevel::Info);
        const IXMLDOMNodeListPtr lists = document->selectNodes(L"(//Functions|//StandardFunctions)");
        while (const IXMLDOMNodePtr list = lists->nextNode()) {
            editor.RemoveXMLAttribute(list, L"moduleId", LogLevel::Info);
        }
        // Functions inside a renamed list are copied with it, so the second pass finds them in the
        // new tree.
        editor.FitApplications(L"//StandardFunctions", L"Functions");
        editor.FitApplications(L"//StandardFunction", L"Function");
        // Selected after the renaming, so that functions made by FitApplications are covered too.
        const IXMLDOMNodeListPtr ids =
            document->selectNodes(L"//Function/appId:FDTApplicationIds/appId:ApplicationId");
        while (const IXMLDOMNodePtr id = ids->nextNode()) {
            if (Contains(newApplicationIds, CXMLUtilities::GetNodeValue(id, L"./@applicationId", false))) {
                editor.RemoveXMLElement(id, LogLevel::Warning);
            }
        }
        editor.Store();
    });
}
