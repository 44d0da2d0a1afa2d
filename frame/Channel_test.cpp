// The channels of a DTM and the other DTMs below them.

#include "dtm/communication/Channel.h"

#include <gtest/gtest.h>

#include "dtm/communication/ChannelCallbackBase.h"
#include "dtm/communication/DTMProxy.h"
#include "dtm/communication/DtmDeviceList.h"
#include "dtm/communication/IChannelRequestHandler.h"
#include "dtm/communication/LinkedDTM.h"
#include "dtm/communication/LinkedDTMList.h"
#include "dtm/communication/ProtocolId.h"
#include "dtm/documents/DTMParameterDocumentImpl.h"
#include "dtm/runtime/BaseException.h"
#include "dtm/runtime/XMLUtilities.h"
#include "frame/testing/GenericDtmHost.h"

namespace {

// What a channel answers once its DTM has been released and there is no data set to read or write.
constexpr HRESULT notInitialized = static_cast<HRESULT>(0x80040210);
// What SetParameterXML answers while the channel is protected by its assignment.
constexpr HRESULT channelProtected = static_cast<HRESULT>(0x80040241);

// Puts every device at address 9.
class Addresses : public CChannelCallbackBase {
public:
    std::wstring OnGetChannelParameters(const std::wstring&, const std::wstring&) override { return answer; }
    // One switch serves both questions, new parameters and a new child, so a test that clears it
    // has to set it again before it expects a yes to either.
    bool OnSetChannelParameters(const std::wstring&, const std::wstring&, const std::wstring&) override {
        return accepts;
    }
    bool OnValidateChild(const std::wstring&, CDTMProxy&, bool) override { return accepts; }
    void OnSetChildrenAddresses(const std::wstring&, CDtmDeviceList& devices) override {
        // Writes into the elements of the list it is given, so the channel's answer shows whether
        // the callback's changes come back to the caller.
        for (const CDtmDevice& device : devices.GetDevices()) device->setAttribute(L"slaveAddress", L"9");
    }

    // Empty until a test sets it.
    std::wstring answer;
    bool accepts = true;
};

// Accepts every request and keeps the names of what it was asked.
class Requests : public IChannelRequestHandler {
public:
    // Given to CreateChannel together with this handler. The channel has to return it with every
    // request, which Take checks.
    static constexpr ULONG cookie = 42;

    void ConnectRequest(IFdtCommunicationEvents*, BSTR, BSTR, BSTR, VARIANT_BOOL* accepted,
                        ULONG given) override {
        Take(L"connect", accepted, given);
    }
    void DisconnectRequest(BSTR, BSTR, VARIANT_BOOL* accepted, ULONG given) override {
        Take(L"disconnect", accepted, given);
    }
    void TransactionRequest(BSTR, BSTR, VARIANT_BOOL* accepted, ULONG given) override {
        Take(L"transaction", accepted, given);
    }
    void SubTopologyScanRequest(BSTR, VARIANT_BOOL* accepted, ULONG given) override {
        Take(L"scan below", accepted, given);
    }
    void ChannelScanRequest(BSTR, BSTR, VARIANT_BOOL* accepted, ULONG given) override {
        Take(L"scan", accepted, given);
    }
    void CancelAction(BSTR, VARIANT_BOOL* accepted, ULONG given) override {
        Take(L"cancel", accepted, given);
    }
    // Abort has no answer to fill in, hence the null that Take allows for.
    void Abort(BSTR, ULONG given) override { Take(L"abort", nullptr, given); }
    void SequenceBegin(BSTR, VARIANT_BOOL* accepted, ULONG given) override {
        Take(L"begin", accepted, given);
    }
    void SequenceEnd(BSTR, VARIANT_BOOL* accepted, ULONG given) override { Take(L"end", accepted, given); }
    void SequenceStart(BSTR, VARIANT_BOOL* accepted, ULONG given) override {
        Take(L"start", accepted, given);
    }

    // In the order of arrival, so a test can compare the whole sequence and also see that a
    // refused request never came through.
    std::vector<std::wstring> names;

private:
    void Take(const wchar_t* name, VARIANT_BOOL* accepted, ULONG given) {
        EXPECT_EQ(given, cookie);
        names.push_back(name);
        if (accepted) *accepted = VARIANT_TRUE;
    }
};

// Every test runs once for each frame version, and GetParam tells which one is on.
class ChannelTest : public testing::TestWithParam<FrameVersion> {
protected:
    // Works on host.dtm, which is the DTM added last, so a parent's channels have to be added
    // before its child. The protocol goes in before the DTM gets the channel, and the ampersand in
    // its name has to survive being put into XML.
    IChannelConfigurationPtr AddChannel(LONG kind, const wchar_t* id, bool withProtocol = true) {
        const IChannelConfigurationPtr channel =
            host.dtm->CreateChannel(kind, host.dtm, &requests, &callback, Requests::cookie);
        if (withProtocol) {
            channel->AddSupportedProtocol(_bstr_t(ProtocolId::ProfibusDPV1).GetBSTR(),
                                          _bstr_t(L"DP & V1").GetBSTR());
        }
        host.dtm->AddChannel(id, channel);
        return channel;
    }

    template <class Interface, class... Parameters, class... Arguments>
    static std::wstring Read(const _com_ptr_t<Interface>& channel,
                             HRESULT (Interface::*method)(Parameters...), const Arguments&... arguments) {
        _bstr_t text;
        // Each argument becomes a temporary _bstr_t that lives until the call is over; the address
        // for the result comes last, as these methods declare it. A failing HRESULT is reported
        // here and not in the calling test.
        EXPECT_EQ(((*channel).*method)(_bstr_t(arguments).GetBSTR()..., text.GetAddress()), S_OK);
        return text.str();
    }
    template <class Interface, class... Parameters, class... Arguments>
    static bool Ask(const _com_ptr_t<Interface>& channel, HRESULT (Interface::*method)(Parameters...),
                    const Arguments&... arguments) {
        // Starts as yes, so a refusal counts only if the method writes it.
        VARIANT_BOOL answer = VARIANT_TRUE;
        EXPECT_EQ(((*channel).*method)(_bstr_t(arguments).GetBSTR()..., &answer), S_OK);
        return answer == VARIANT_TRUE;
    }

    std::wstring GetParameters() { return hosted->Read(&IDtmParameter::GetParameters, L"FDT"); }

    // Has to stand before hosted, whose initializer adds a DTM to it.
    GenericDtmHost host{GetParam()};
    HostedDtm* hosted = &host.AddRunningDtm();
    Addresses callback;
    Requests requests;
};

INSTANTIATE_TEST_SUITE_P(BothVersions, ChannelTest,
                         testing::Values(FrameVersion::v1_2, FrameVersion::v1_2_1));

}  // namespace

TEST_P(ChannelTest, StandsOnceInTheParameterDocument) {
    // The apostrophe in the id would end a quoted string in an XPath query, so it checks that such
    // an id is found and written like any other.
    AddChannel(CChannel::SubTopology | CChannel::Protectable, L"it's");
    AddChannel(0, L"plain", false);
    const std::wstring document = GetParameters();
    // Reading the document must not add the channels a second time.
    EXPECT_EQ(GetParameters(), document);

    CDTMParameterDocumentImpl parameters;
    parameters.LoadTemplate(document);
    const auto select = [&](const wchar_t* query) { return parameters.GetDocument()->selectNodes(query); };
    const IXMLDOMNodeListPtr ids = select(L"//DtmDevice/fdt:ChannelReferences/fdt:ChannelReference/@idref");
    ASSERT_EQ(ids->Getlength(), 2);
    // A reference is the DTM's system tag followed directly by the channel's id, in the order in
    // which the channels were added.
    EXPECT_EQ(ids->Getitem(0)->Gettext(), hosted->SystemTag() + L"it's");
    EXPECT_EQ(select(L"//BusInformation")->Getlength(), 1);
    // Only the later version writes modes. The channel with a sub-topology is for communication,
    // the one of kind 0 for a process value.
    if (GetParam() == FrameVersion::v1_2_1) {
        const IXMLDOMNodeListPtr modes = select(L"//fdt:ChannelMode/@channelMode");
        ASSERT_EQ(modes->Getlength(), 2);
        EXPECT_EQ(modes->Getitem(0)->Gettext(), L"communication");
        EXPECT_EQ(modes->Getitem(1)->Gettext(), L"processValue");
    }

    // A channel that the inner topology refers to is left to it.
    const IXMLDOMDocument2Ptr own = host.dtm->GetParameterDocument()->GetDocument();
    IXMLDOMNodePtr place = own->selectSingleNode(L"//DtmDevice");
    // Each new element becomes the place for the next, so the three end up nested and place is the
    // Module afterwards.
    for (const wchar_t* name : {L"InternalTopology", L"InternalChannel", L"Module"}) {
        place =
            place->appendChild(CXMLUtilities::CreateElement(own, name, L"x-schema:DTMParameterSchema.xml"));
    }
    for (const wchar_t* name : {L"moduleId", L"slot", L"configurationData"}) {
        IXMLDOMElementPtr(place)->setAttribute(name, L"1");
    }
    place->appendChild(
        CXMLUtilities::CreateElement(own, L"fdt:VersionInformation", FDT_DATA_TYPES, {{L"name", L"m"}}));
    // Refers to the first channel from inside the module. The next reading must then list only the
    // second one at the device itself.
    place->appendChild(CXMLUtilities::CreateElement(own, L"fdt:ChannelReferences", FDT_DATA_TYPES))
        ->appendChild(CXMLUtilities::CreateElement(own, L"fdt:ChannelReference", FDT_DATA_TYPES,
                                                   {{L"idref", hosted->SystemTag() + L"it's"}}));
    parameters.LoadTemplate(GetParameters());
    const IXMLDOMNodeListPtr rest = select(L"//DtmDevice/fdt:ChannelReferences/fdt:ChannelReference/@idref");
    ASSERT_EQ(rest->Getlength(), 1);
    EXPECT_EQ(rest->Getitem(0)->Gettext(), hosted->SystemTag() + L"plain");
}

TEST_P(ChannelTest, KeepsItsPropertiesInTheDataSet) {
    const IChannelConfigurationPtr channel = AddChannel(CChannel::Protectable, L"c");
    // Another interface of the same channel, so what is set through one can be read through the
    // other.
    const IFdtChannelPtr face = channel;
    EXPECT_EQ(Read(channel, &IChannelConfiguration::GetChannelTag), L"CHANNEL_TAG");
    std::wstring document = Read(channel, &IChannelConfiguration::GetParameterXML);
    // Changes a copy, so the document stays as it was first read. The old text has to occur in it:
    // otherwise replace would throw.
    const auto replace = [&](const std::wstring& old, const std::wstring& text) {
        std::wstring changed = document;
        return changed.replace(changed.find(old), old.size(), text);
    };
    const auto set = [&](const std::wstring& text) {
        return Ask(face, &IFdtChannel::SetChannelParameters, L"", ProtocolId::ProfibusDPV1, text);
    };
    // Three refusals for three reasons: a slash in the tag, an id that is not the channel's, and a
    // callback that says no. Each reports one error and leaves the tag alone.
    EXPECT_FALSE(set(replace(L"CHANNEL_TAG", L"a/b")));
    EXPECT_FALSE(set(replace(L"\"c\"", L"\"other\"")));
    callback.accepts = false;
    EXPECT_FALSE(set(document));
    callback.accepts = true;
    EXPECT_EQ(host.CallsOf(L"OnErrorMessage").size(), 3u);
    EXPECT_EQ(Read(channel, &IChannelConfiguration::GetChannelTag), L"CHANNEL_TAG");

    // Brings in a new attribute along with the tag: the replacement closes the tag's quotes and
    // goes on with the protection.
    EXPECT_TRUE(set(replace(L"\"CHANNEL_TAG\"", L"\"Pump\" protectedByChannelAssignment=\"1\"")));
    EXPECT_TRUE(Ask(channel, &IChannelConfiguration::IsChannelProtected));
    EXPECT_EQ(channel->SetParameterXML(_bstr_t(document).GetBSTR()), channelProtected);
    callback.answer = L"unsupported";
    // This answer of the callback means that there are no parameters for the protocol, so the
    // caller gets an empty text and still S_OK.
    EXPECT_EQ(Read(face, &IFdtChannel::GetChannelParameters, L"", ProtocolId::ProfibusDPV1), L"");

    // The DTM has to give up its lock on the data set before it can be released and loaded again.
    ASSERT_TRUE(host.RunUntil([&] { return hosted->lockCount == 0; }));
    ASSERT_TRUE(hosted->Release());
    ASSERT_TRUE(hosted->Load());
    // The same id finds the stored properties again. The channel is made without Protectable this
    // time, and below it takes the document that the protected one refused.
    const IChannelConfigurationPtr loaded = AddChannel(CChannel::SubTopology, L"c");
    EXPECT_EQ(Read(loaded, &IChannelConfiguration::GetChannelTag), L"Pump");

    // Also for a frame that saves what is modified without being asked to.
    for (const auto& [set, text] : {std::pair{&IChannelConfiguration::SetChannelTag, std::wstring(L"Gear")},
                                    std::pair{&IChannelConfiguration::SetParameterXML, document}}) {
        ASSERT_EQ(hosted->Save(), S_OK);
        EXPECT_EQ(((*loaded).*set)(_bstr_t(text).GetBSTR()), S_OK);
        // IsDirty answers S_OK for modified and S_FALSE for unchanged. The save before each setter
        // makes sure that this setter alone is seen.
        EXPECT_EQ(hosted->As<IPersistStreamInit>()->IsDirty(), S_OK) << text;
    }
}

TEST_P(ChannelTest, HandsRequestsOn) {
    const IFdtCommunicationPtr channel = AddChannel(CChannel::SubTopology, L"c");
    const IFdtChannelSubTopologyPtr below = channel;
    const IFdtChannelScanPtr scan = channel;
    // There is no real communication here; the state is forced to online so that the channel
    // passes requests on.
    ASSERT_TRUE(hosted->SetCommunication(nullptr));
    host.dtm->SetState(DtmState::Online, StateChange::Forced);
    // Ask turns each argument into a text and cannot pass nulls, so this request has a helper of
    // its own. It starts as no, so a yes has to be written.
    const auto connect = [&](const std::wstring& protocolId) {
        VARIANT_BOOL accepted = VARIANT_FALSE;
        channel->ConnectRequest(nullptr, nullptr, _bstr_t(protocolId).GetBSTR(), nullptr, &accepted);
        return accepted == VARIANT_TRUE;
    };
    EXPECT_FALSE(connect(ProtocolId::Hart));
    // Small letters and no braces still count as the one protocol that the channel supports.
    EXPECT_TRUE(connect(L"036d1499-387b-11d4-86e1-00e0987270b9"));
    EXPECT_TRUE(Ask(channel, &IFdtCommunication::DisconnectRequest, L"", L""));
    EXPECT_TRUE(Ask(channel, &IFdtCommunication::TransactionRequest, L"", L""));
    EXPECT_TRUE(Ask(channel, &IFdtCommunication::SequenceBegin, L""));
    EXPECT_TRUE(Ask(channel, &IFdtCommunication::SequenceStart, L""));
    EXPECT_TRUE(Ask(channel, &IFdtCommunication::SequenceEnd, L""));
    EXPECT_TRUE(Ask(below, &IFdtChannelSubTopology::ScanRequest, L""));
    EXPECT_TRUE(Ask(scan, &IFdtChannelScan::ScanRequest, L"", L""));
    EXPECT_TRUE(Ask(scan, &IFdtChannelScan::CancelAction, L""));
    channel->Abort(nullptr);
    // A single connect for two attempts: the one with the wrong protocol was refused by the
    // channel and never reached the handler.
    EXPECT_EQ(requests.names,
              (std::vector<std::wstring>{L"connect", L"disconnect", L"transaction", L"begin", L"start",
                                         L"end", L"scan below", L"scan", L"cancel", L"abort"}));
    // Undoes the forced state before the fixture is taken down.
    host.dtm->SetState(DtmState::CommunicationSet, StateChange::Forced);
}

TEST_P(ChannelTest, OutlivesItsDtm) {
    // This pointer keeps the channel alive after the DTM has gone. What needs the data set then
    // fails, gives an empty text or says no, but nothing may crash.
    const IChannelConfigurationPtr channel = AddChannel(CChannel::SubTopology, L"c");
    ASSERT_TRUE(hosted->Release());
    const _bstr_t text = L"x";
    _bstr_t answer;
    EXPECT_EQ(Read(channel, &IChannelConfiguration::GetChannelId), L"c");
    EXPECT_EQ(channel->GetParameterXML(answer.GetAddress()), notInitialized);
    EXPECT_EQ(channel->SetParameterXML(text.GetBSTR()), notInitialized);
    // Accepted without effect: there is nowhere to keep the tag, so it reads back empty.
    EXPECT_EQ(channel->SetChannelTag(text.GetBSTR()), S_OK);
    EXPECT_EQ(Read(channel, &IChannelConfiguration::GetChannelTag), L"");

    const IFdtChannelPtr face = channel;
    EXPECT_EQ(Read(face, &IFdtChannel::GetChannelPath), L"");
    EXPECT_EQ(Read(face, &IFdtChannel::GetChannelParameters, L"", L""), L"");
    EXPECT_FALSE(Ask(face, &IFdtChannel::SetChannelParameters, L"", L"", L""));
    const IFdtCommunicationPtr communication = channel;
    EXPECT_FALSE(Ask(communication, &IFdtCommunication::TransactionRequest, L"", L""));
    EXPECT_EQ(communication->Abort(text.GetBSTR()), S_OK);
    const IFdtChannelSubTopologyPtr children = channel;
    EXPECT_FALSE(Ask(children, &IFdtChannelSubTopology::ValidateAddChild, L"x"));
    EXPECT_EQ(children->OnRemoveChild(text.GetBSTR()), S_OK);
}

TEST_P(ChannelTest, TakesDtmsThatNeedItsProtocol) {
    // Kept now, because host.dtm stands for the child once that has been added.
    CGenericDtm* const parent = host.dtm;
    const IFdtChannelSubTopologyPtr channel = AddChannel(CChannel::SubTopology, L"c");
    const IFdtChannelSubTopologyPtr other = AddChannel(CChannel::SubTopology, L"d", false);
    // A channel without a sub-topology does not offer the interface, and the smart pointer turns
    // that into null.
    EXPECT_FALSE(IFdtChannelSubTopologyPtr(AddChannel(CChannel::Communication, L"e")));
    HostedDtm& child = host.AddRunningDtm();
    const auto validate = &IFdtChannelSubTopology::ValidateAddChild;
    EXPECT_TRUE(Ask(channel, validate, child.SystemTag()));
    EXPECT_FALSE(Ask(other, validate, child.SystemTag()));
    EXPECT_FALSE(Ask(channel, validate, L"unknown"));
    callback.accepts = false;
    EXPECT_FALSE(Ask(channel, validate, child.SystemTag()));

    // What the parent knows of it.
    host.children[L"path"] = {child.SystemTag(), L"unknown"};
    CLinkedDTMListImpl& list = *parent->GetLinkedDTMList();
    // The second refresh must not list the child twice, and the tag that belongs to no DTM is left
    // out, so one entry remains.
    for (int i = 0; i < 2; ++i) list.Refresh(hosted->SystemTag(), L"path", ProtocolId::ProfibusDPV1);
    ASSERT_EQ(list.GetSize(), 1);
    CLinkedDTM& linked = list.GetAt(0);
    EXPECT_EQ(linked.GetTag(), L"small");
    EXPECT_EQ(linked.GetDeviceTypeName(), CGenericDtm::deviceTypeName);
    CMasterSlaveBusInfo wanted;
    wanted.SetBusAddress(7);
    linked.SetBusInformation(wanted.BuildXML());
    // The address goes through to the child DTM itself and is not just noted in the parent's list.
    EXPECT_EQ(host.dtm->busInformation.GetBusAddress(), 7);
    EXPECT_EQ(linked.GetBusInformation(), wanted.BuildXML());

    // Now the child refuses to move. The caller gets an exception, and the list must not show
    // address 8 as if it had worked.
    host.dtm->movesOnBus = false;
    wanted.SetBusAddress(8);
    EXPECT_THROW(linked.SetBusInformation(wanted.BuildXML()), CBaseException);
    EXPECT_NE(linked.GetBusInformation(), wanted.BuildXML());
    // Whatever was borrowed from the child is given back, also on the path that threw.
    EXPECT_EQ(child.borrowedCount, 0);
}

TEST_P(ChannelTest, GivesDevicesTheirAddresses) {
    const IFdtChannelSubTopology2Ptr channel = AddChannel(CChannel::SubTopology, L"c");
    const std::wstring changed =
        Read(channel, &IFdtChannelSubTopology2::SetChildrenAddresses,
             L"<FDT xmlns='x-schema:DTMDeviceListSchema.xml' "
             L"xmlns:fdt='x-schema:FDTDataTypesSchema.xml'><DeviceList>"
             L"<Device fdt:systemTag='a' slaveAddress='1'/><Device fdt:systemTag='b' slaveAddress='2'/>"
             L"</DeviceList></FDT>");
    // Only the later version has such documents.
    const bool isKnown = GetParam() == FrameVersion::v1_2_1;
    // The callback's 9 replaces both addresses, 1 and 2, for the later version; for the earlier
    // one neither may appear as changed.
    EXPECT_EQ(changed.find(L"\"a\" slaveAddress=\"9\"") != std::wstring::npos, isKnown);
    EXPECT_EQ(changed.find(L"\"b\" slaveAddress=\"9\"") != std::wstring::npos, isKnown);
    // XML that cannot be parsed gives an empty text, and Read still expects S_OK.
    EXPECT_EQ(Read(channel, &IFdtChannelSubTopology2::SetChildrenAddresses, L"<FDT/"), L"");
}
