// The process channels of a DTM, made from the modules of its GSD file.

#include <gtest/gtest.h>

#include "DeviceModel/CommandAssembler.h"
#include "DeviceModel/CommonServices.h"
#include "DeviceModel/ICommunication.h"
#include "DeviceModel/NumericParameter.h"
#include "DeviceModel/ParameterFactory.h"
#include "DeviceModel/Parameters.h"
#include "DeviceModel/Profibus/GsdExtractor.h"
#include "DeviceModel/Profibus/ProfibusChannelManager.h"
#include "DeviceModel/Profibus/ProfibusCommand.h"
#include "DeviceModel/Profibus/ProfibusModuleManager.h"
#include "DeviceModel/VirtualMemory.h"
#include "dtm/communication/ProtocolId.h"
#include "dtm/runtime/XMLLoader.h"
#include "dtm/runtime/XMLUtilities.h"
#include "frame/testing/GenericDtmHost.h"
#include "platform/system/Text.h"

namespace {

// What the methods of a channel return when they refuse. Literals with the top bit set are
// unsigned, so they are cast to the signed HRESULT.
constexpr HRESULT notInitialized = static_cast<HRESULT>(0x80040210);
constexpr HRESULT invalidDocument = static_cast<HRESULT>(0x8004020E);
constexpr HRESULT invalidTag = static_cast<HRESULT>(0x8004022F);
constexpr HRESULT channelProtected = static_cast<HRESULT>(0x80040241);

// Direction 1 becomes an input and 2 an output in the documents. The rows are in the order of the
// numbers, which is not the order in the module: there ACTCON comes first.
constexpr struct {
    LONG id;
    const wchar_t* name;
    LONG direction;
} processData[] = {
    {1020, L"PosDemand", 2}, {1021, L"AddConFlags", 2}, {1022, L"IDATA1_2", 1},
    {1023, L"IDATA3_4", 1},  {1024, L"Torque", 1},      {1025, L"Position", 1},
    {1026, L"Temp", 1},      {1027, L"Analog", 1},      {1028, L"ACTCON", 2},
};

// The commands of a device model that never runs one.
class Commands : public ICommandBasedCommunication {
public:
    // The assembler and the selector are real, since the channels look up slot and index there.
    // They have to outlive the channel manager, which holds on to this object.
    explicit Commands(ICommonServices* services) : assembler_(services, nullptr), selector_(services) {}

    CCommandAssembler* GetCommandAssembler() override { return &assembler_; }
    CCommandSelector* GetCommandSelector() override { return &selector_; }
    // Making channels and their documents must not talk to the device, so a command that runs
    // fails the test.
    void ExecuteReadCommand(const CCommandIdentifier&) override { FAIL(); }
    void ExecuteWriteCommand(const CCommandIdentifier&) override { FAIL(); }
    CCommandIdentifier GetReadCommandIdentifier(LONG) override { return {}; }
    CCommandIdentifier GetWriteCommandIdentifier(LONG) override { return {}; }

private:
    CCommandAssembler assembler_;
    CCommandSelector selector_;
};

// What makes the channels of one DTM. It holds the process data in the order in which module 1 has them.
struct Model {
    explicit Model(CDTMBase& dtm) : channels(dtm, modules, parameters, commands) {
        parameters.AddVirtualMemory(&online, DATASET_ONLINE);
        CParameterFactory factory(&online, &services);
        for (const auto& [id, name, direction] : processData) {
            factory.CreateNumericParameter(id, name, ValueType::Int16)->SetProcessDataDirection(direction);
            // The command's number links the two tables. Parameter 1026 gets command 31026, which
            // leads to slot 1 and index 26.
            commands.GetCommandSelector()->AddCommandForParameter(id, 30000 + id, false);
            commands.GetCommandAssembler()->AddCommand(
                std::make_unique<CProfibusCommandSlot>(30000 + id, 1, id - 1000, CProfibusCommand::Read),
                30000 + id);
        }
        CGsdExtractor gsd;
        EXPECT_TRUE(gsd.ReadGsdFile(FromUtf8("C:" SOURCE_FOLDER "/data/Talvex.gsd")));
        gsd.CopySlots(modules.GetSlots());
        gsd.CopyModules(modules.GetModules());
        // The order decides the places, counted for each direction. ACTCON, PosDemand and
        // AddConFlags are the outputs at bits 0, 16 and 32; IDATA1_2, the first input, begins at 0
        // again.
        for (const LONG id : {1028, 1020, 1021, 1022, 1023, 1024, 1025, 1026, 1027}) {
            modules.GetModule(1)->AddParameter(id);
        }
        // A smaller module with parameters that module 1 has too, so that a change of the module
        // leaves some names in place.
        for (const LONG id : {1028, 1022, 1023}) modules.GetModule(2)->AddParameter(id);
        modules.SetChannelManager(&channels);
        channels.SetVendorName(gsd.GetValue(L"Vendor_Name"));
    }

    // The order of the members matters: each one gets pointers or references to those above it,
    // and the channels, which use the most, are destroyed first.
    CCommonServices services;
    CVirtualMemory online{nullptr, &services, L"OnlineParameters", true};
    CParameters parameters;
    Commands commands{&services};
    CProfibusModuleManager modules;
    CProfibusChannelManager channels;
};

// Runs each test with both versions of the frame. The channels belong to the DTM in `host` and are
// reached by name through it, as a frame would do, while `model` decides which ones there are.
class ProcessChannelTest : public testing::TestWithParam<FrameVersion> {
protected:
    ProcessChannelTest() { ForNewDtm(false); }

    // Makes a model for the DTM that `host` has now. With `restore` the channels take their
    // properties from the data set; without it they begin with defaults. After a reload the old
    // model has to be gone before the DTM is released, since it refers to it.
    bool ForNewDtm(bool restore) {
        model = std::make_unique<Model>(*host.dtm);
        return model->channels.RefreshChannels(restore);
    }
    LONG CountChannels() {
        LONG count = 0;
        _com_ptr_t<IFdtChannelCollection>(host.dtm->GetChannelCollection())->GetCount(&count);
        return count;
    }
    IChannelConfigurationPtr Find(const std::wstring& id) { return host.dtm->FindChannelByName(id); }

    // The protocol chooses the document: a channel has one for DPV0 and one for DPV1, which share
    // some of their properties.
    std::wstring GetParameters(const std::wstring& id, const wchar_t* protocol = ProtocolId::ProfibusDPV1) {
        _bstr_t text;
        IFdtChannelPtr(Find(id))->GetChannelParameters(nullptr, _bstr_t(protocol).GetBSTR(),
                                                       text.GetAddress());
        return text.str();
    }
    // The document with other values of these attributes.
    std::wstring Change(const std::wstring& document,
                        std::initializer_list<std::pair<const wchar_t*, const wchar_t*>> values) {
        // Works on a parsed copy, so `document` itself can serve for several changes.
        const IXMLDOMDocument2Ptr changed =
            GetXMLLoader().LoadFromString(document, false, GetNullNamespaceManager());
        for (const auto& [name, value] : values) {
            CXMLUtilities::SetNodeValueByXPath(changed, std::wstring(L"/FDT/FDTChannel/@") + name, value);
        }
        return changed->Getxml().str();
    }
    bool SetParameters(const std::wstring& id, const std::wstring& document,
                       const wchar_t* protocol = ProtocolId::ProfibusDPV1) {
        // Begins with the refusal, so a call that fails without setting it counts as refused.
        VARIANT_BOOL accepted = VARIANT_FALSE;
        IFdtChannelPtr(Find(id))->SetChannelParameters(nullptr, _bstr_t(protocol).GetBSTR(),
                                                       _bstr_t(document).GetBSTR(), &accepted);
        return accepted == VARIANT_TRUE;
    }
    bool IsProtected(const std::wstring& id) {
        VARIANT_BOOL isProtected = VARIANT_FALSE;
        Find(id)->IsChannelProtected(&isProtected);
        return isProtected == VARIANT_TRUE;
    }
    // Tag, protection and frame's tag: "Pump 1 F".
    static std::wstring Properties(const std::wstring& document) {
        // An attribute that is not there reads as empty text. A fresh channel therefore gives
        // "Temp 0 " with a space at the end, where the tag of the frame would stand.
        const IXMLDOMDocument2Ptr parameters =
            GetXMLLoader().LoadFromString(document, true, GetNullNamespaceManager());
        const auto read = [&](const wchar_t* path) {
            return CXMLUtilities::GetNodeValue(parameters, path, false);
        };
        return read(L"/FDT/*/@fdt:tag") + L" " + read(L"/FDT/*/@protectedByChannelAssignment") + L" " +
               read(L"/FDT/*/@frameApplicationTag");
    }
    std::wstring GetTag(const std::wstring& id) {
        _bstr_t tag;
        Find(id)->GetChannelTag(tag.GetAddress());
        return tag.str();
    }

    // The host comes first and the model last, so the model is destroyed while its DTM still
    // exists.
    GenericDtmHost host{GetParam()};
    HostedDtm* hosted = &host.AddRunningDtm();
    std::unique_ptr<Model> model;
};

INSTANTIATE_TEST_SUITE_P(BothVersions, ProcessChannelTest,
                         testing::Values(FrameVersion::v1_2, FrameVersion::v1_2_1));

}  // namespace

TEST_P(ProcessChannelTest, TellsWhereEachValueStands) {
    EXPECT_EQ(CountChannels(), 9);
    std::wstring places;
    for (const auto& [id, name, direction] : processData) {
        for (const wchar_t* const protocol : {ProtocolId::ProfibusDPV0, ProtocolId::ProfibusDPV1}) {
            const std::wstring text = GetParameters(name, protocol);
            const IXMLDOMDocument2Ptr document =
                GetXMLLoader().LoadFromString(text, true, GetNullNamespaceManager());
            const auto read = [&](const wchar_t* path) {
                return CXMLUtilities::GetNodeValue(document, path, true) + L" ";
            };
            // For DPV0 it is enough that the document can be loaded; the places below are those of
            // DPV1.
            if (protocol == ProtocolId::ProfibusDPV0) continue;
            // A line has the name, number, direction, first bit, slot and index. Temp is the fifth
            // input of 16 bits, so it begins at 4 * 16 = 64; its number 7 counts inputs and
            // outputs together, from 0.
            places += read(L"//@fdt:id") + read(L"//@number") + read(L"//@fdt:signalType") +
                      read(L"//@bitPosition") + read(L"//@slotNumber") + read(L"//@index") + L"\n";
            EXPECT_EQ(read(L"//@fdt:dataType") + read(L"//@bitLength"), L"unsigned 16 ");
        }
    }
    EXPECT_EQ(places,
              L"PosDemand 1 output 16 1 20 \n"
              L"AddConFlags 2 output 32 1 21 \n"
              L"IDATA1_2 3 input 0 1 22 \n"
              L"IDATA3_4 4 input 16 1 23 \n"
              L"Torque 5 input 32 1 24 \n"
              L"Position 6 input 48 1 25 \n"
              L"Temp 7 input 64 1 26 \n"
              L"Analog 8 input 80 1 27 \n"
              L"ACTCON 0 output 0 1 28 \n");

    _bstr_t path;
    IFdtChannelPtr(Find(L"Temp"))->GetChannelPath(path.GetAddress());
    EXPECT_TRUE(path.str().ends_with(L"/Temp"));
}

TEST_P(ProcessChannelTest, FollowsTheSelectedModules) {
    // The new slot is empty for now, so the 3 channels come from module 2 in the first slot.
    model->modules.AddSlot(2, {}, L"Second", NO_MODULE);
    model->modules.SetSelectedModule(1, 2);
    EXPECT_TRUE(model->channels.RefreshChannels(false));
    EXPECT_EQ(CountChannels(), 3);

    // What fails in one slot is told, though the next one has its channels.
    model->modules.AddModule(L"Strange", 10, L"0x00");
    // No parameter has this number, so the module exists but its channels cannot be made.
    model->modules.GetModule(10)->AddParameter(4711);
    model->modules.SetSelectedModule(2, 2);
    // Module 10 has the unknown parameter and module 99 does not exist. In both cases the first
    // slot yields nothing, and the 3 channels are those of the second one.
    for (const LONG module : {10, 99}) {
        model->modules.SetSelectedModule(1, module);
        EXPECT_FALSE(model->channels.RefreshChannels(false));
        EXPECT_EQ(CountChannels(), 3);
    }
    // Positions count in the channel's own module.
    EXPECT_NE(GetParameters(L"IDATA3_4").find(L"bitPosition=\"16\""), std::wstring::npos);

    model->modules.SetSelectedModule(1, NO_MODULE);
    model->modules.SetSelectedModule(2, NO_MODULE);
    // To have no modules is a valid choice: no channels, but no failure either.
    EXPECT_TRUE(model->channels.RefreshChannels(false));
    EXPECT_EQ(CountChannels(), 0);
}

TEST_P(ProcessChannelTest, SharesWhatIsCommonToItsDocuments) {
    const std::wstring first = GetParameters(L"Temp");
    EXPECT_EQ(Properties(first), L"Temp 0 ");
    ASSERT_TRUE(SetParameters(L"Temp", Change(first, {{L"fdt:tag", L"Oil"},
                                                      {L"protectedByChannelAssignment", L"1"},
                                                      {L"frameApplicationTag", L"F"}})));
    EXPECT_EQ(Properties(GetParameters(L"Temp")), L"Oil 1 F");
    // The protection and the tag of the frame are common to both documents, but each protocol has
    // its own tag. So "Oil" does not show here.
    EXPECT_EQ(Properties(GetParameters(L"Temp", ProtocolId::ProfibusDPV0)), L"Temp 1 F");
    // Setting a document also sets the tag of the channel itself.
    EXPECT_EQ(GetTag(L"Temp"), L"Oil");

    // The tag of a channel has nothing to do with its protection.
    EXPECT_EQ(Find(L"Temp")->SetChannelTag(_bstr_t(L"a/b").GetBSTR()), invalidTag);
    // It works the other way round no more: a new tag of the channel leaves the documents as they
    // were, and is allowed although the channel is protected.
    EXPECT_EQ(Find(L"Temp")->SetChannelTag(_bstr_t(L"Gear").GetBSTR()), S_OK);
    EXPECT_EQ(Properties(GetParameters(L"Temp")), L"Oil 1 F");
    EXPECT_TRUE(IsProtected(L"Temp"));

    // While it is protected the modules stay, and so does the channel.
    EXPECT_FALSE(model->modules.SetDPV0Configuration(model->modules.GetDPV0Configuration()));
    // A protected channel accepts no document that keeps the protection. The original one,
    // accepted below, has "0" there and so takes it away.
    EXPECT_FALSE(SetParameters(L"Temp", Change(first, {{L"protectedByChannelAssignment", L"1"}})));
    EXPECT_EQ(host.CallsOf(L"OnErrorMessage").size(), 1u);
    EXPECT_TRUE(SetParameters(L"Temp", first));
    EXPECT_EQ(Properties(GetParameters(L"Temp", ProtocolId::ProfibusDPV0)), L"Temp 0 ");
    EXPECT_TRUE(model->modules.SetDPV0Configuration(model->modules.GetDPV0Configuration()));

    // The accepted changes must have been stored, or the frame would still be without its lock.
    ASSERT_TRUE(host.RunUntil([&] { return hosted->lockCount == 0; }));
}

TEST_P(ProcessChannelTest, RefusesWhatIsNoParameterDocument) {
    const std::wstring good = GetParameters(L"Temp");
    const IChannelConfigurationPtr channel = Find(L"Temp");
    // The second way in, without a protocol. It tells the reason in its result, where the first
    // way just says no.
    const auto setDefault = [&](const std::wstring& text) {
        return channel->SetParameterXML(_bstr_t(text).GetBSTR());
    };
    // In turn: text that is no XML, a document without a channel, a tag with a character that is
    // not allowed, and a protection that is neither yes nor no.
    for (const std::wstring& text : {
             std::wstring(L"<FDT"),
             std::wstring(L"<FDT/>"),
             Change(good, {{L"fdt:tag", L"a/b"}}),
             Change(good, {{L"protectedByChannelAssignment", L"perhaps"}}),
         }) {
        EXPECT_FALSE(SetParameters(L"Temp", text)) << text;
        EXPECT_EQ(setDefault(text), invalidDocument) << text;
    }
    // The document is well formed but belongs to another channel, and must not be applied to this
    // one.
    EXPECT_FALSE(SetParameters(L"Temp", Change(good, {{L"fdt:id", L"Torque"}})));
    EXPECT_FALSE(SetParameters(L"Temp", good, ProtocolId::Hart));
    // None of the refused documents may have left a part behind, such as a tag set before the
    // error was found.
    EXPECT_EQ(GetParameters(L"Temp"), good);
    // A refusal on the way must give the lock back too.
    EXPECT_TRUE(host.RunUntil([&] { return hosted->lockCount == 0; }));

    EXPECT_EQ(setDefault(Change(good, {{L"protectedByChannelAssignment", L"1"}})), S_OK);
    EXPECT_TRUE(IsProtected(L"Temp"));
    // The document itself is in order, so this has another code than the invalid ones above.
    EXPECT_EQ(setDefault(Change(good, {{L"protectedByChannelAssignment", L"1"}})), channelProtected);
    EXPECT_EQ(setDefault(good), S_OK);
    EXPECT_EQ(GetParameters(L"Temp"), good);

    // For a protocol that the channel does not know there is what every channel has.
    EXPECT_NE(
        GetParameters(L"Temp", ProtocolId::Hart).find(L"<FDTBasicChannel fdt:tag=\"Temp\" fdt:id=\"Temp\"/>"),
        std::wstring::npos);
}

TEST_P(ProcessChannelTest, FindsItsPropertiesInTheDataSetAgain) {
    ASSERT_TRUE(SetParameters(
        L"Temp", Change(GetParameters(L"Temp"), {{L"fdt:tag", L"Oil"}, {L"frameApplicationTag", L"F"}})));
    // Now the channel's own tag and that of its DPV1 document differ, so the reload can show that
    // both are stored apart.
    Find(L"Temp")->SetChannelTag(_bstr_t(L"Gear").GetBSTR());
    ASSERT_TRUE(SetParameters(L"Torque",
                              Change(GetParameters(L"Torque"), {{L"protectedByChannelAssignment", L"1"}})));
    ASSERT_TRUE(host.RunUntil([&] { return hosted->lockCount == 0; }));

    // A frame may hold on to a channel longer than to its DTM, so its calls must still be answered
    // after the release.
    const IChannelConfigurationPtr old = Find(L"Temp");
    model.reset();
    ASSERT_TRUE(hosted->Release());
    _bstr_t text;
    EXPECT_EQ(old->GetParameterXML(text.GetAddress()), notInitialized);
    EXPECT_EQ(old->SetParameterXML(text.GetBSTR()), notInitialized);
    // The tag can still be set without a DTM behind it, while the documents need one.
    EXPECT_EQ(old->SetChannelTag(_bstr_t(L"x").GetBSTR()), S_OK);

    ASSERT_TRUE(hosted->Load());
    IRepository& repository = *host.dtm->GetPersistenceManager()->GetRepository();
    ASSERT_FALSE(repository.IsModified());
    EXPECT_TRUE(ForNewDtm(true));
    // Restoring must not write anything back. Otherwise the mere opening of a DTM would change its
    // data set.
    EXPECT_FALSE(repository.IsModified());
    EXPECT_EQ(CountChannels(), 9);
    EXPECT_EQ(GetTag(L"Temp"), L"Gear");
    EXPECT_EQ(Properties(GetParameters(L"Temp")), L"Oil 0 F");
    // "Oil" was set for DPV1 and stays there, while "F" is common to both documents.
    EXPECT_EQ(Properties(GetParameters(L"Temp", ProtocolId::ProfibusDPV0)), L"Temp 0 F");
    EXPECT_TRUE(IsProtected(L"Torque"));
}

TEST_P(ProcessChannelTest, StaysWhileSomebodyElseHasTheDataSet) {
    const std::wstring before = GetParameters(L"Temp");
    const std::wstring changed = Change(before, {{L"fdt:tag", L"Oil"}});
    // A change could not be stored while somebody else has the lock, so it has to be refused as a
    // whole and leave the channel unchanged.
    hosted->As<IFdtEvents>()->OnLockDataSet(nullptr, nullptr);
    EXPECT_FALSE(SetParameters(L"Temp", changed));
    EXPECT_EQ(GetParameters(L"Temp"), before);
    hosted->Ask(&IFdtEvents::OnUnlockDataSet, L"", L"");
    EXPECT_TRUE(SetParameters(L"Temp", changed));
}

// Also by a frame that saves what is modified without being asked to.
TEST_P(ProcessChannelTest, IsSavedAfterEachChange) {
    const std::wstring document = GetParameters(L"Temp");
    const auto setTag = [&](const wchar_t* tag) { Find(L"Temp")->SetChannelTag(_bstr_t(tag).GetBSTR()); };
    // Tag of the channel, then the DPV0 document, then the DPV1 one, separated by commas.
    const auto getAll = [&] {
        return GetTag(L"Temp") + L", " + Properties(GetParameters(L"Temp", ProtocolId::ProfibusDPV0)) +
               L", " + Properties(GetParameters(L"Temp"));
    };
    // The cases build on each other, as every one starts from what the last one stored. In the
    // last, the original document is set for DPV0 with an empty tag: that also empties the
    // channel's tag and takes protection and "F" away from both protocols, but the DPV1 tag stays
    // "Temp".
    const std::pair<std::function<void()>, const wchar_t*> cases[] = {
        {[&] { setTag(L"Gear"); }, L"Gear, Temp 0 , Temp 0 "},
        {[&] { setTag(L""); }, L", Temp 0 , Temp 0 "},
        {[&] {
             const std::wstring changed = Change(document, {{L"fdt:tag", L"Oil"},
                                                            {L"protectedByChannelAssignment", L"1"},
                                                            {L"frameApplicationTag", L"F"}});
             EXPECT_EQ(Find(L"Temp")->SetParameterXML(_bstr_t(changed).GetBSTR()), S_OK);
         },
         L"Oil, Temp 1 F, Temp 1 F"},
        {[&] {
             EXPECT_TRUE(
                 SetParameters(L"Temp", Change(document, {{L"fdt:tag", L""}}), ProtocolId::ProfibusDPV0));
         },
         L",  0 , Temp 0 "},
    };
    host.dtm->GetPersistenceManager()->Publish({.notifyFrame = false});
    for (const auto& [change, expected] : cases) {
        SCOPED_TRACE(expected);
        // Stores what came before, so that a dirty data set further down is due to this change.
        ASSERT_EQ(hosted->Save(), S_OK);
        change();
        EXPECT_EQ(getAll(), expected);
        EXPECT_EQ(hosted->As<IPersistStreamInit>()->IsDirty(), S_OK);
        ASSERT_EQ(hosted->Save(), S_OK);
        const std::vector<BYTE> saved = hosted->dataSet;
        model.reset();
        ASSERT_TRUE(hosted->Release());
        // Puts the bytes of the explicit save back, in case the release has stored something more.
        // What counts is that the change was in them already.
        hosted->dataSet = saved;
        ASSERT_TRUE(hosted->Load());
        ForNewDtm(true);
        EXPECT_EQ(getAll(), expected);
    }
}

TEST_P(ProcessChannelTest, StandsInTheParameterDocument) {
    const IXMLDOMDocument2Ptr document = host.dtm->GetParameterDocument()->GetDocument();
    model->modules.SetSelectedModule(1, 2);
    model->channels.RefreshChannels(false);
    // The second round fills the same document again, which must replace the entries of the first
    // one: still one module and three references, not two and six.
    for (int i = 0; i < 2; ++i) {
        model->channels.FillExportDocument(document);
        const std::wstring text = hosted->Read(&IDtmParameter::GetParameters, L"FDT");
        const IXMLDOMDocument2Ptr exported =
            GetXMLLoader().LoadFromString(text, true, GetNullNamespaceManager());
        const IXMLDOMNodeListPtr modules =
            exported->selectNodes(L"//InternalTopology/InternalChannel/Module");
        ASSERT_EQ(modules->Getlength(), 1);
        EXPECT_EQ(CXMLUtilities::GetNodeValue(modules->Getitem(0), L"./@configurationData", true), L"6051");
        const IXMLDOMNodeListPtr ids = exported->selectNodes(L"//fdt:ChannelReference/@idref");
        ASSERT_EQ(ids->Getlength(), 3);
        // The references follow the order of the parameters in module 2, where ACTCON is the
        // first.
        EXPECT_EQ(ids->Getitem(0)->Gettext(), L"ACTCON");
    }
    // Without channels the old module entry has to go from the document, while the InternalChannel
    // element that holds it remains.
    host.dtm->ClearChannels();
    model->channels.FillExportDocument(document);
    EXPECT_EQ(document->selectNodes(L"//InternalTopology/InternalChannel")->Getlength(), 1);
    EXPECT_FALSE(document->selectSingleNode(L"//InternalChannel/Module"));
}
