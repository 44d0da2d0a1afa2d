#pragma once

#include <memory>
#include <string>
#include <vector>

#include "dtm/object/Answers.h"
#include "dtm/runtime/ErrorCode.h"
#include "interfaces/NorvixSatellite.h"
#include "platform/com/Object.h"
#include "platform/xml/Dom.h"

class CChannelCallbackBase;
class CDTMBase;
class IRepository;

// What the FDT channel objects of a DTM have in common: their DTM, their protocols, and how new parameters of
// the frame get into the data set.
//
// The frame may keep a channel longer than its DTM lives; what needs the DTM then fails like an uninitialised
// channel.
class CChannelBase : public IDispatchImpl<IChannelConfiguration> {
public:
    HRESULT GetChannelId(BSTR* id) override;
    HRESULT GetSupportedProtocolsXML(BSTR* document) override;
    HRESULT AddSupportedProtocol(BSTR protocolId, BSTR protocolName) override;
    HRESULT Reserved1(BSTR, BSTR, BSTR, BSTR, BSTR*) override { return E_NOTIMPL; }
    HRESULT Reserved2(BSTR, BSTR*) override { return E_NOTIMPL; }

protected:
    using Place = std::source_location;

    // An attribute of a parameter document that is stored in the repository of the data set, too.
    struct Property {
        const wchar_t* name;
        const wchar_t* path;
    };
    static constexpr Property tag{L"tag", L"/FDT/*/@fdt:tag"};
    static constexpr Property protection{L"protectedByChannelAssignment",
                                         L"/FDT/*/@protectedByChannelAssignment"};
    static constexpr Property frameTag{L"frameApplicationTag", L"//@frameApplicationTag"};
    static constexpr wchar_t idPath[] = L"/FDT/*/@fdt:id";

    CChannelBase() = default;
    ~CChannelBase() = default;

    void SetOwner(CDTMBase* owner, CChannelCallbackBase* callback);

    static HRESULT ResultOf(ErrorCode code);

    // These throw NotInitialized when there is no DTM any more.
    CDTMBase& GetOwner() const;
    CChannelCallbackBase* GetCallback() const;  // null without one
    IRepository& GetRepository() const;
    bool HasOwner() const { return !ownerLifetime_.expired(); }
    void PublishProperties() const;  // the next save has them, whoever asks for it
    std::wstring GetOwnerTag() const;
    IUnknownPtr HoldOwner() const;  // empty when there is none

    // As in dtm/object/Answers.h. The frame may release the DTM in the middle of the work, so it is held
    // meanwhile.
    template <class Work>
    HRESULT AnswerFlag(VARIANT_BOOL* flag, Work work, const Place& place = Place::current()) {
        const IUnknownPtr owner = HoldOwner();
        return ::AnswerFlag(GetOwnerTag(), flag, work, place);
    }
    template <class Work>
    HRESULT AnswerText(BSTR* text, Work work, const Place& place = Place::current()) {
        const IUnknownPtr owner = HoldOwner();
        return ::AnswerText(GetOwnerTag(), text, work, place);
    }
    template <class Work>
    bool LogFailures(Work work, const Place& place = Place::current()) {
        const IUnknownPtr owner = HoldOwner();
        return ::LogFailures(GetOwnerTag(), work, place);
    }
    void LogWarning(const std::wstring& message, const std::wstring& details = {},
                    const Place& place = Place::current()) const;

    bool IsProtocolSupported(const std::wstring& protocolId);

    static IXMLDOMDocument2Ptr MakeParameters();  // of a channel that has nothing yet
    // Throws InvalidXmlFormat for a text that is no document and InvalidTagCharacter for a tag that cannot be
    // part of a path.
    static IXMLDOMDocument2Ptr ValidateChannelParameters(const std::wstring& text, bool againstSchema);

    // IFdtChannel::SetChannelParameters: new parameters of the frame, checked, taken over and published while
    // the data set is locked. The frame is told `refusal` when they are not accepted.
    HRESULT AcceptParameters(BSTR protocolId, BSTR document, const std::wstring& refusal,
                             VARIANT_BOOL* accepted, const Place& place = Place::current());
    virtual IXMLDOMDocument2Ptr CheckParameters(const std::wstring& text);  // throws
    virtual void TakeParameters(const std::wstring& protocolId, const IXMLDOMDocument2Ptr& parameters) = 0;

    std::wstring id_;

private:
    std::weak_ptr<void> ownerLifetime_;
    CDTMBase* owner_ = nullptr;
    CChannelCallbackBase* callback_ = nullptr;
    struct Protocol {
        std::wstring id;
        std::wstring name;
    };
    std::vector<Protocol> protocols_;
};
