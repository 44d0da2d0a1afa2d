#pragma once

#include "DeviceModel/ParameterDescriptionBuilder.h"

class IOperations;

// Tells what the controls of a page show: a ViewData element with one ControlData for each parameter and each
// method, in the order of the page. Made for one request. One that cannot be answered is logged and has an
// empty ViewData.
class CViewBuilder {
public:
    // Controls that are marked for it show the value of the offline data set.
    CViewBuilder(IVirtualMemory& memory, IVirtualMemory& offlineMemory, IOperations* operations,
                 LONG maxValueAge)
        : memory_(memory),
          builder_(memory, maxValueAge),
          offlineBuilder_(offlineMemory, maxValueAge),
          operations_(operations) {}

    // The answer also says whether a method must run before one of the parameters is edited.
    std::wstring GetViewData(const std::wstring& listOfControls);
    std::wstring GetViewData(const std::wstring& layout, LONG viewId);

    // The controls in such a list, and those of a page that have a tag: the id of a parameter or the name of
    // a method.
    static IXMLDOMNodeListPtr SelectControls(const std::wstring& listOfControls);
    static IXMLDOMNodeListPtr SelectControls(const std::wstring& layout, LONG viewId);

private:
    IXMLDOMElementPtr CreateMethodDescription(IXMLDOMDocument2* document, const std::wstring& name);
    bool HasPreEditAction(LONG id);

    IVirtualMemory& memory_;
    CParameterDescriptionBuilder builder_;
    CParameterDescriptionBuilder offlineBuilder_;
    IOperations* operations_;
};
