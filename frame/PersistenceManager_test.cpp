// The stored data sets of a DTM: what the frame gets, keeps and gives back.

#include <algorithm>
#include <atomic>
#include <fstream>
#include <gtest/gtest.h>
#include <iterator>
#include <thread>

#include "dtm/runtime/ComApartment.h"
#include "frame/FdtDocuments.h"
#include "frame/testing/FaultyStream.h"
#include "frame/testing/GenericDtmHost.h"
#include "frame/testing/TestDevice.h"

namespace {

// The loops run up to this version, and a data set that is written anew must carry it. A new
// version needs its own golden file as well.
constexpr DWORD newestVersion = 4;

// The data set with the two texts "first text" and "second ä" as that version of the DTM wrote it.
std::vector<BYTE> ReadGoldenFile(DWORD version) {
    // Binary, because text mode on Windows would turn line ends into other bytes and stop at a
    // Ctrl+Z.
    std::ifstream file(SOURCE_FOLDER "/frame/datasets/version" + std::to_string(version) + ".bin",
                       std::ios::binary);
    // A file that cannot be opened gives an empty vector, which LoadsEveryVersion checks for
    // before it goes on.
    return {std::istreambuf_iterator<char>(file), {}};
}

// Plays the frame for one or more DTMs. `hosted` is the frame's side with the stored bytes and the
// lock count, and `host.dtm` is the object inside the DTM that was added last. The tests change
// that object, publish, and look at what reaches the frame.
class PersistenceManagerTest : public testing::Test {
protected:
    // Adds a new DTM for these bytes, so after a second call `host.dtm` is another object than
    // before.
    HostedDtm& Load(const std::vector<BYTE>& dataSet) {
        HostedDtm& hosted = host.AddDtm(CGenericDtm::progId);
        hosted.dataSet = dataSet;
        EXPECT_TRUE(hosted.Load());
        return hosted;
    }

    // S_OK means dirty and S_FALSE means clean. Both count as success, so SUCCEEDED() would not
    // tell them apart.
    bool IsDirty(const HostedDtm& hosted) { return hosted.As<IPersistStreamInit>()->IsDirty() == S_OK; }

    // What the frame does not do by itself any more after this.
    void KeepFrameFromSaving() {
        // The host refuses the requests to save, so the data set stays unsaved until a test calls
        // Save() itself. Otherwise the states in between could not be seen.
        host.OnCall(L"SaveRequest", [](FrameCall& call) { call.accepted = false; });
    }

    GenericDtmHost host;
};

}  // namespace

TEST_F(PersistenceManagerTest, LoadsEveryVersion) {
    for (DWORD version = 0; version <= newestVersion; ++version) {
        SCOPED_TRACE(version);
        const std::vector<BYTE> golden = ReadGoldenFile(version);
        ASSERT_FALSE(golden.empty());
        HostedDtm& hosted = Load(golden);
        EXPECT_EQ(host.dtm->first.GetString(), L"first text");
        EXPECT_EQ(host.dtm->second.GetString(), L"second \u00e4");
        EXPECT_EQ(host.dtm->GetDeviceType()->GetVerInfo_Name(), CGenericDtm::deviceTypeName);
        // Older versions do not have these values, so they get their defaults: version 1 gives
        // state 0 and not modified, version 2 gives state 2 and not modified, version 3 gives
        // both.
        EXPECT_EQ(host.dtm->GetDataSetState(), version >= 2 ? 2 : 0);
        EXPECT_EQ(host.dtm->GetIsModifiedInDevice(), version >= 3);
        EXPECT_FALSE(IsDirty(hosted));
        if (version == newestVersion) {
            IRepository* repository = host.dtm->GetPersistenceManager()->GetRepository();
            EXPECT_EQ(repository->GetItem(L"number").lVal, -5);
            EXPECT_EQ(BstrView(repository->GetItem(L"text").bstrVal), L"stored \u20ac");
        }

        // Untouched it is stored again as it was; written anew it has the newest form.
        EXPECT_EQ(hosted.Save(), S_OK);
        // Loading alone does not convert: a data set of version 1 that nobody has touched is still
        // version 1 after a save.
        EXPECT_EQ(hosted.dataSet, golden);
        hosted.Ask(&IDTMBaseServices::LockDataSet);
        // Nothing has changed since loading, so without `force` there would be no reason to write
        // the items again.
        host.dtm->GetPersistenceManager()->Publish({.force = true});
        EXPECT_EQ(hosted.Save(), S_OK);
        hosted.Ask(&IDTMBaseServices::UnlockDataSet);
        // Here the conversion shows: this byte has the newest number, whichever version was
        // loaded.
        EXPECT_EQ(hosted.dataSet[76], newestVersion);
        EXPECT_EQ(hosted.dataSet[80], 2);
        if (version == newestVersion) {
            // Writing the same values in the same version must give the same bytes, otherwise a
            // save without a change would look like one.
            EXPECT_EQ(hosted.dataSet, golden);
        }
        EXPECT_TRUE(hosted.Release());
    }
}

TEST_F(PersistenceManagerTest, RefusesCutOnes) {
    host.AddRunningDtm();  // it keeps the schemas, which take long to read
    for (DWORD version = 1; version <= newestVersion; ++version) {
        const std::vector<BYTE> golden = ReadGoldenFile(version);
        // The golden files must have at least 60 bytes, as this is unsigned and would wrap around.
        const size_t items = golden.size() - 60;  // from about here on every byte counts
        // With 300 bytes, for example, the limit is 240: the sizes go 0, 29, up to 232, then 261,
        // and from there one by one to 299. The full size is left out, since that one loads.
        for (size_t size = 0; size < golden.size(); size += size < items ? 29 : 1) {
            HostedDtm& hosted = host.AddDtm(CGenericDtm::progId);
            hosted.dataSet.assign(golden.begin(), golden.begin() + static_cast<ptrdiff_t>(size));
            EXPECT_FALSE(hosted.Load()) << version << ", " << size;
            // A failed Load() must not leave the DTM stuck: it can still be entered and released.
            EXPECT_TRUE(hosted.Enter()) << "which leads to the release";
            EXPECT_TRUE(hosted.Release());
        }
    }
}

// Half-read values must not get into a new data set.
TEST_F(PersistenceManagerTest, MustBeReadWellOnceItHasBegun) {
    const std::vector<BYTE> golden = ReadGoldenFile(newestVersion);
    HostedDtm& hosted = host.AddDtm(CGenericDtm::progId);
    // One byte less is enough: most values have been read by then, and the failure comes at the
    // very end.
    hosted.dataSet.assign(golden.begin(), golden.end() - 1);
    EXPECT_FALSE(hosted.Load());
    hosted.dataSet = golden;
    // The same object may try again after a failure, and a complete data set makes up for the
    // half-read one.
    EXPECT_TRUE(hosted.Load());
    EXPECT_TRUE(hosted.Release());

    // Now the failure stays. Enter() still works, but Start() must refuse, because a new data set
    // would begin with the values that were read before the end came.
    hosted.dataSet.pop_back();
    EXPECT_FALSE(hosted.Load());
    ASSERT_TRUE(hosted.Enter());
    EXPECT_FALSE(hosted.Start(hosted.FindDeviceType(CGenericDtm::deviceTypeName)));
    EXPECT_NE(host.CallsOf(L"OnErrorMessage").at(0).arguments[1].find(L"only in part"), std::wstring::npos);
    EXPECT_TRUE(hosted.Release());
}

TEST_F(PersistenceManagerTest, TellsTheStepsOfLoadingAndStoring) {
    using enum DataSetEvent;
    using Events = std::vector<DataSetEvent>;
    const std::vector<BYTE> golden = ReadGoldenFile(newestVersion);
    HostedDtm& hosted = Load(golden);
    // The exchange empties the list, so each comparison sees just the events since the one before.
    EXPECT_EQ(std::exchange(host.dtm->events, {}), (Events{BeginImport, EndImport}));
    EXPECT_EQ(hosted.Save(), S_OK);
    EXPECT_EQ(std::exchange(host.dtm->events, {}), (Events{BeginExport, EndExport}));
    const auto persist = hosted.As<IPersistStreamInit>();
    // Without a stream the save fails, but the end of the export is told all the same. Whoever
    // prepared something at BeginExport can rely on its counterpart.
    EXPECT_EQ(persist->Save(nullptr, TRUE), E_FAIL);
    EXPECT_EQ(std::exchange(host.dtm->events, {}), (Events{BeginExport, EndExport}));
    // This DTM has its data set already, so the call is turned down before anything begins, and no
    // event is told.
    EXPECT_EQ(persist->Load(nullptr), E_FAIL);
    EXPECT_TRUE(host.dtm->events.empty()) << "its state forbids it";

    HostedDtm& other = host.AddDtm(CGenericDtm::progId);
    other.dataSet = golden;
    // The length is given because the text has a zero byte inside, as UTF-16 puts it there;
    // without it the view would end after the S. The bytes must occur in the data set, since the
    // next statement writes to the place found.
    const std::string_view small("S\0m", 3);  // the name of the device type
    *std::ranges::search(other.dataSet, small).begin() = 'T';
    EXPECT_FALSE(other.Load());
    // A foreign device type is noticed before BeginImport, so EndImport may come without it. A
    // handler must not take the beginning for granted.
    EXPECT_EQ(host.dtm->events, Events{EndImport});
}

TEST_F(PersistenceManagerTest, HoldsTheLockOfTheFrameUntilTheLastChangeIsSaved) {
    HostedDtm& hosted = Load(ReadGoldenFile(newestVersion));
    KeepFrameFromSaving();
    host.ForgetCalls();
    // What the frame has heard since the last time.
    const auto heard = [&] {
        std::wstring methods;
        for (const FrameCall& call : host.Calls()) methods += call.method + L" ";
        host.ForgetCalls();
        return methods;
    };
    const auto lock = [&] { return hosted.Ask(&IDTMBaseServices::LockDataSet); };
    const auto unlock = [&] { return hosted.Ask(&IDTMBaseServices::UnlockDataSet); };
    const auto publish = [&] { host.dtm->GetPersistenceManager()->Publish({.force = true}); };
    publish();
    EXPECT_TRUE(unlock());
    EXPECT_EQ(heard(), L"") << "nobody holds the lock";
    // The lock is counted: two times on and one time off leaves one, and the frame hears of the
    // first lock alone.
    EXPECT_TRUE(lock() && lock() && unlock());
    EXPECT_EQ(heard(), L"LockDataSet ");
    // The frame tells that somebody else has locked the data set. A request to save would be in
    // vain now, so publishing stays silent.
    hosted.As<IFdtEvents>()->OnLockDataSet(nullptr, nullptr);
    publish();
    EXPECT_EQ(heard(), L"") << "somebody else holds it";
    hosted.Ask(&IFdtEvents::OnUnlockDataSet, L"", L"");
    // The last one of our own locks goes, and as nothing is unsaved the frame gets its lock back
    // at once.
    EXPECT_TRUE(unlock());
    EXPECT_EQ(heard(), L"UnlockDataSet ") << "nothing has changed";

    EXPECT_TRUE(lock());
    publish();
    EXPECT_TRUE(unlock() && lock() && unlock());
    // The first lock asks the frame and publish() asks for a save. The unlock asks again instead
    // of giving the lock back, because the change is not stored. The next lock finds the frame's
    // lock still held, and its unlock asks for the third time.
    EXPECT_EQ(heard(), L"LockDataSet SaveRequest SaveRequest SaveRequest ");
    IStreamPtr copy;
    CreateStreamOnHGlobal(nullptr, TRUE, &copy);
    // FALSE means that the dirty mark is to stay. The bytes have been stored all the same, so the
    // lock goes back while the data set still counts as dirty.
    EXPECT_EQ(hosted.As<IPersistStreamInit>()->Save(copy, FALSE), S_OK);
    EXPECT_EQ(heard(), L"UnlockDataSet ");
    EXPECT_TRUE(IsDirty(hosted));

    EXPECT_TRUE(lock() && unlock());
    // The frame refuses to take its lock back. That is reported as an error, but the save itself
    // has succeeded.
    host.OnCall(L"UnlockDataSet", [](FrameCall& call) { call.accepted = false; });
    EXPECT_EQ(hosted.Save(), S_OK);
    EXPECT_EQ(heard(), L"LockDataSet SaveRequest OnParameterChanged UnlockDataSet OnErrorMessage ");
    // The frame must be asked anew. If the DTM believed it still had the lock, it would change
    // data that it has no right to.
    EXPECT_TRUE(lock());
    EXPECT_EQ(heard(), L"LockDataSet ") << "it has not kept the lock that the frame did not take back";
    host.OnCall(L"UnlockDataSet", nullptr);
    EXPECT_TRUE(hosted.Release());
}

TEST(FaultyStream, BreaksAfterItsBytes) {
    // With room for 5 bytes, "abc" takes 3 and "def" finds 2 left. Both kinds of failure write
    // these 2 and tell the number; with S_OK the number is the sole sign that something went
    // wrong.
    for (const HRESULT failure : {S_OK, E_FAIL}) {
        IStreamPtr memory;
        CreateStreamOnHGlobal(nullptr, TRUE, &memory);
        _com_ptr_t<CComObject<FaultyStream>> stream;
        CComObject<FaultyStream>::CreateInstance(stream, memory, 5, failure);
        ULONG written = 0;
        EXPECT_EQ(stream->Write("abc", 3, &written), S_OK);
        EXPECT_EQ(stream->Write("def", 3, &written), failure);
        EXPECT_EQ(written, 2u);
    }
}

TEST_F(PersistenceManagerTest, StaysDirtyAndLockedUntilItIsStored) {
    HostedDtm& hosted = Load(ReadGoldenFile(newestVersion));
    KeepFrameFromSaving();
    ASSERT_TRUE(hosted.Ask(&IDTMBaseServices::LockDataSet));
    host.dtm->first.SetString(L"edited");
    // The edit is now in the bytes that the next Save() hands out, and the lock of the frame is
    // kept until these are stored.
    host.dtm->GetPersistenceManager()->Publish();
    ASSERT_TRUE(hosted.Ask(&IDTMBaseServices::UnlockDataSet));

    const auto persist = hosted.As<IPersistStreamInit>();
    for (const HRESULT breaks : {E_FAIL, S_OK}) {  // S_OK: a full disk that takes fewer bytes without a word
        IStreamPtr stream;
        CreateStreamOnHGlobal(nullptr, TRUE, &stream);
        _com_ptr_t<CComObject<FaultyStream>> faulty;
        CComObject<FaultyStream>::CreateInstance(faulty, stream, 100u, breaks);
        // For the full disk the stream answers S_OK, so Save() has to compare the number of
        // written bytes with what it wanted to write.
        EXPECT_NE(persist->Save(faulty, TRUE), S_OK);
        EXPECT_TRUE(IsDirty(hosted));
        // If the lock went back now, another user could change the data set while this edit is
        // still unsaved.
        EXPECT_EQ(hosted.lockCount, 1);
    }
    EXPECT_EQ(hosted.Save(), S_OK);
    EXPECT_FALSE(IsDirty(hosted));
    EXPECT_TRUE(host.RunUntil([&] { return hosted.lockCount == 0; }));
}

namespace {

// A stream in whose first write something else happens.
class BusyStream : public FaultyStream {
public:
    // The limit is the greatest ULONG, so this stream does not run out of room in these tests.
    BusyStream(const IStreamPtr& inner, std::function<void()> onWrite)
        : FaultyStream(inner, 0xFFFFFFFF, S_OK), onWrite_(std::move(onWrite)) {}
    HRESULT Write(const void* data, ULONG size, ULONG* written) override {
        // The function is taken out before it is called, so it runs once, even if it leads to
        // another write to this stream.
        if (onWrite_) std::exchange(onWrite_, nullptr)();
        return FaultyStream::Write(data, size, written);
    }

private:
    std::function<void()> onWrite_;
};

}  // namespace

TEST_F(PersistenceManagerTest, StoresWhatIsPublishedDuringASaveWithTheNextOne) {
    HostedDtm& hosted = Load(ReadGoldenFile(newestVersion));
    KeepFrameFromSaving();
    // A whole edit as a control makes it: lock, change, publish, unlock. Since the frame does not
    // save, the lock stays with the DTM afterwards.
    const auto edit = [&](const wchar_t* text) {
        ASSERT_TRUE(hosted.Ask(&IDTMBaseServices::LockDataSet));
        host.dtm->first.SetString(text);
        host.dtm->GetPersistenceManager()->Publish();
        ASSERT_TRUE(hosted.Ask(&IDTMBaseServices::UnlockDataSet));
    };
    edit(L"old");
    IStreamPtr stream;
    CreateStreamOnHGlobal(nullptr, TRUE, &stream);
    _com_ptr_t<CComObject<BusyStream>> busy;
    // The second edit falls into the first write of a save that has already begun with the old
    // bytes.
    CComObject<BusyStream>::CreateInstance(busy, stream, [&] { edit(L"new"); });
    EXPECT_EQ(hosted.As<IPersistStreamInit>()->Save(busy, TRUE), S_OK);
    // TRUE asks to clear the dirty mark, but that would lose "new", which this save has not
    // stored. So the mark and the lock both stay for the next one.
    EXPECT_TRUE(IsDirty(hosted));
    EXPECT_EQ(hosted.lockCount, 1);

    EXPECT_EQ(hosted.Save(), S_OK);
    EXPECT_FALSE(IsDirty(hosted));
    EXPECT_EQ(hosted.lockCount, 0);
    ASSERT_TRUE(hosted.Release());
    // The reloading shows that the bytes have the second text; the dirty mark alone would not
    // prove that.
    ASSERT_TRUE(hosted.Load());
    EXPECT_EQ(host.dtm->first.GetString(), L"new");
}

// A job of the device and the frame's calls may change it at the same time.
TEST_F(PersistenceManagerTest, TakesChangesOfTwoThreads) {
    constexpr int changes = 100;
    HostedDtm& hosted = host.AddRunningDtm();
    CPersistenceManager& dataSet = *host.dtm->GetPersistenceManager();
    // The lock covers the change and its publication. It is taken anew for each number, so the two
    // threads can take turns between any two changes.
    const auto change = [&](CStringObject& item, int number) {
        EXPECT_TRUE(dataSet.Lock());
        dataSet.GetRepository()->SetItem(std::to_wstring(number), _variant_t(number));
        // The text is long enough to need memory of its own, so two threads that touch it
        // unguarded are likely to be noticed.
        item.SetString(L"a text that does not fit into its place " + std::to_wstring(number));
        dataSet.Publish();
        dataSet.Unlock();
    };
    // `i` is captured by value because the jobs run after the loop has ended.
    for (int i = 1; i <= changes; ++i) host.Post([&, i] { change(host.dtm->second, i); });
    // The worker changes `first` while the host serves the posted jobs for `second`, so both go
    // through the same data set and its one repository.
    RunOnDeviceThread(host, [&] {
        for (int i = 1; i <= changes; ++i) change(host.dtm->first, i);
    });
    EXPECT_TRUE(host.RunUntil([&] { return hosted.lockCount == 0; }));
    ASSERT_TRUE(hosted.Release());
    ASSERT_TRUE(hosted.Load());
    // Both texts must end in " 100" after the reload. A last change that got lost would leave a
    // smaller number.
    const std::wstring last = L" " + std::to_wstring(changes);
    EXPECT_TRUE(host.dtm->first.GetString().ends_with(last));
    EXPECT_TRUE(host.dtm->second.GetString().ends_with(last));
}

TEST_F(PersistenceManagerTest, StoresWhatChangesWhileItIsWrittenWithTheNextOne) {
    HostedDtm& hosted = Load(ReadGoldenFile(newestVersion));
    ASSERT_TRUE(hosted.Ask(&IDTMBaseServices::LockDataSet));
    const auto publish = [&] { host.dtm->GetPersistenceManager()->Publish(); };
    host.dtm->first.SetString(L"old");
    // Runs when the item has just been written: the bytes have "old" and the item already has
    // "new".
    host.dtm->first.onWritten = [&] { host.dtm->first.SetString(L"new"); };
    publish();
    // The second publication has to see that the item changed after it was written. If the first
    // one had marked it as written at its end, "new" would not get into the bytes.
    publish();
    ASSERT_TRUE(hosted.Ask(&IDTMBaseServices::UnlockDataSet));
    ASSERT_TRUE(hosted.Release());
    ASSERT_TRUE(hosted.Load());
    EXPECT_EQ(host.dtm->first.GetString(), L"new");
}

TEST_F(PersistenceManagerTest, IsNotStoredBeforeItCouldBeBuilt) {
    HostedDtm& hosted = host.AddDtm(CGenericDtm::progId);
    ASSERT_TRUE(hosted.Enter());
    // The item cannot be written, so the first data set of this new DTM cannot be built and
    // Start() fails.
    host.dtm->first.broken = true;
    EXPECT_FALSE(hosted.Start(hosted.FindDeviceType(CGenericDtm::deviceTypeName)));
    ASSERT_TRUE(hosted.Ask(&IDtm::Config, UserInformationDocument(host.userLevel)));
    // There are no earlier bytes to fall back on, so the save has to fail. Empty or half-built
    // bytes would be taken for a data set at the next Load().
    EXPECT_EQ(hosted.Save(), E_FAIL);
    EXPECT_TRUE(IsDirty(hosted));
    host.dtm->first.broken = false;
    EXPECT_TRUE(hosted.Release());
    EXPECT_TRUE(hosted.Load());
}

TEST_F(PersistenceManagerTest, KeepsItsOldBytesWhenAnItemCannotBeWritten) {
    HostedDtm& hosted = host.AddRunningDtm();
    KeepFrameFromSaving();
    const auto publish = [&] { host.dtm->GetPersistenceManager()->Publish(); };

    ASSERT_TRUE(hosted.Ask(&IDTMBaseServices::LockDataSet));
    host.dtm->first.SetString(L"good");
    publish();
    ASSERT_EQ(hosted.Save(), S_OK);
    // The state to compare with: the last bytes that were built completely.
    const std::vector<BYTE> good = hosted.dataSet;

    // A longer text would move what comes after it, so bytes that were changed in part would
    // differ from `good`.
    host.dtm->first.SetString(L"a much longer text than before");
    host.dtm->first.broken = true;
    EXPECT_ANY_THROW(publish());
    // The save succeeds with the old bytes, which are complete. They lack the edit, so the data
    // set must stay dirty.
    EXPECT_EQ(hosted.Save(), S_OK);
    EXPECT_EQ(hosted.dataSet, good);
    EXPECT_TRUE(IsDirty(hosted));  // although it was saved

    host.dtm->first.broken = false;
    // The edit was not lost with the failure: publishing again, without setting the text anew,
    // brings it into the bytes.
    publish();
    EXPECT_EQ(hosted.Save(), S_OK);
    EXPECT_NE(hosted.dataSet, good);
    EXPECT_FALSE(IsDirty(hosted));
    hosted.Ask(&IDTMBaseServices::UnlockDataSet);
    EXPECT_TRUE(hosted.Release());
}

// A worker publishes while the frame writes, and the frame's stream serves its calls.
TEST_F(PersistenceManagerTest, MayBePublishedByAnotherThreadDuringASave) {
    HostedDtm& hosted = Load(ReadGoldenFile(newestVersion));
    CPersistenceManager& dataSet = *host.dtm->GetPersistenceManager();
    dataSet.SetDirty();
    IStreamPtr stream;
    CreateStreamOnHGlobal(nullptr, TRUE, &stream);
    _com_ptr_t<CComObject<BusyStream>> busy;
    // This runs inside Save() on the frame's thread, which waits for the worker. If Publish() in
    // turn waited for the save to end, neither would get on.
    CComObject<BusyStream>::CreateInstance(busy, stream, [&] {
        RunOnDeviceThread(host, [&] {
            dataSet.SetDirty();
            // The worker does not call the frame, whose thread is busy with the save.
            EXPECT_TRUE(dataSet.Publish({.notifyFrame = false}));
        });
    });
    EXPECT_EQ(hosted.As<IPersistStreamInit>()->Save(busy, TRUE), S_OK);
    // The worker's SetDirty() came after the bytes of this save were taken, so the end of the save
    // must not clear it.
    EXPECT_TRUE(IsDirty(hosted));
    EXPECT_TRUE(hosted.Release());
}

TEST_F(PersistenceManagerTest, IsKeptAsItWasSavedLast) {
    HostedDtm& hosted = Load(ReadGoldenFile(newestVersion));
    CPersistenceManager& dataSet = *host.dtm->GetPersistenceManager();
    dataSet.SetDirty();
    // Save() tells the frame about the change, and the frame answers with a second save inside the
    // first. The inner one has the newer bytes.
    host.OnCall(L"OnParameterChanged", [&](FrameCall&) {
        // Has to come first: the inner save tells about its change too and would otherwise lead
        // here again and again.
        host.OnCall(L"OnParameterChanged", nullptr);
        host.dtm->first.SetString(L"newer");
        EXPECT_TRUE(dataSet.Publish({.notifyFrame = false}));
        EXPECT_EQ(hosted.Save(), S_OK);
    });
    EXPECT_EQ(hosted.Save(), S_OK);
    ASSERT_TRUE(hosted.Release());
    ASSERT_TRUE(hosted.Load());
    // The outer save ends last but is the older one, so it must not put its bytes over those of
    // the inner one.
    EXPECT_EQ(host.dtm->first.GetString(), L"newer");
}

namespace {

// What happens while the frame is asked for its lock, for its return or for a save.
class DataSetLock : public testing::Test {
protected:
    // In the middle of the next call of the method.
    void During(const std::wstring& method, std::function<void()> work) {
        // Takes itself out before the work begins, so a further call of the same method inside the
        // work is answered normally.
        host.OnCall(method, [this, method, work = std::move(work)](FrameCall&) {
            host.OnCall(method, nullptr);
            work();
        });
    }

    // One change from lock to unlock. With `force` it is published in any case, so it leads to the
    // calls LockDataSet, SaveRequest and UnlockDataSet that the tests break into.
    void Change() {
        EXPECT_TRUE(dataSet.Lock());
        host.dtm->first.SetString(L"changed");
        EXPECT_TRUE(dataSet.Publish({.force = true}));
        dataSet.Unlock();
    }

    GenericDtmHost host;
    HostedDtm& hosted = host.AddRunningDtm();
    CPersistenceManager& dataSet = *host.dtm->GetPersistenceManager();
};

}  // namespace

TEST_F(DataSetLock, MayBeGivenBackByAControlInTheMiddle) {
    bool communicating = false;
    for (const wchar_t* method : {L"LockDataSet", L"SaveRequest", L"UnlockDataSet"}) {
        const std::wstring invokeId = host.OpenControl(hosted);
        hosted.Ask(&IDTMBaseServices::UnlockDataSet);  // so that the change below asks for it
        ASSERT_TRUE(host.RunUntil([&] { return hosted.lockCount == 0; }));
        bool closed = false;
        During(method, [&] {
            host.control->onUpdate = [&] { closed = hosted.CloseControl(invokeId); };
            // The value has to differ from the last one for the control to be updated. It goes
            // true, false, true over the three rounds.
            host.dtm->SetIsCommunicating(communicating = !communicating);
            // The control closes on the frame's thread while the worker's call to the frame is
            // still open. Waiting for that call inside the closing would block both.
            EXPECT_TRUE(host.RunUntil([&] { return closed; }));
        });
        // From another thread, so that the frame's own thread is free to serve the control in the
        // meantime.
        RunOnDeviceThread(host, [&] { Change(); });
        EXPECT_TRUE(closed) << method;
        EXPECT_TRUE(host.RunUntil([&] { return hosted.lockCount == 0; })) << method;
    }
    // However the calls cross each other, the frame must get its lock back as often as it gave it.
    EXPECT_EQ(host.CallsOf(L"LockDataSet").size(), host.CallsOf(L"UnlockDataSet").size());
    EXPECT_TRUE(host.CallsOf(L"OnErrorMessage").empty());
}

TEST_F(DataSetLock, IsGivenBackAsOftenAsItWasGiven) {
    bool alsoLocked = false;
    // The second Lock() comes before the frame has answered the first one, so the frame is asked
    // twice and counts 2.
    During(L"LockDataSet", [&] { alsoLocked = dataSet.Lock(); });
    EXPECT_TRUE(dataSet.Lock());
    EXPECT_TRUE(alsoLocked);
    EXPECT_EQ(hosted.lockCount, 2);
    // One user is left, so the frame keeps both. The second Unlock() has to give back two, not
    // one.
    dataSet.Unlock();
    EXPECT_EQ(hosted.lockCount, 2);
    dataSet.Unlock();
    EXPECT_TRUE(host.RunUntil([&] { return hosted.lockCount == 0; }));

    // A frame that gives it once only has given it to both.
    host.OnCall(L"LockDataSet", [&](FrameCall& call) {
        host.OnCall(L"LockDataSet", nullptr);
        EXPECT_TRUE(dataSet.Lock());
        // The inner request was granted and the outer one is refused. As the DTM has the lock by
        // then, the outer Lock() succeeds too.
        call.accepted = false;
    });
    EXPECT_TRUE(dataSet.Lock());
    dataSet.Unlock();
    // Two users share the one lock of the frame, so it goes back with the second Unlock() and not
    // with the first.
    EXPECT_EQ(hosted.lockCount, 1);
    dataSet.Unlock();
    EXPECT_TRUE(host.RunUntil([&] { return hosted.lockCount == 0; }));
    EXPECT_TRUE(host.CallsOf(L"OnErrorMessage").empty());
}

TEST_F(DataSetLock, IsGivenBackWhenTheFrameReleasesTheDtmInTheMiddle) {
    // Keeps the object alive beyond the release, as `dataSet` belongs to it and is still in use.
    const IUnknownPtr kept = hosted.As<IUnknown>();
    During(L"LockDataSet", [&] { EXPECT_TRUE(hosted.Release()); });
    bool locked = true;
    RunOnDeviceThread(host, [&] { locked = dataSet.Lock(); });
    // The frame did say yes, but to a DTM that was released meanwhile. Lock() therefore fails, and
    // what the frame gave must go back, as no Unlock() follows a failed Lock().
    EXPECT_FALSE(locked);
    EXPECT_EQ(hosted.lockCount, 0);
}

TEST_F(DataSetLock, IsNotWaitedForDuringARelease) {
    const IUnknownPtr kept = hosted.As<IUnknown>();
    // Written by one thread and read by another, hence atomic.
    std::atomic<bool> waiting = false, refused = false;
    std::thread waiter;
    During(L"LockDataSet", [&] {
        waiter = std::thread([&] {
            // A thread of its own needs COM set up before it may lead to calls of the frame's
            // interfaces.
            const ComApartment apartment;
            waiting = true;
            refused = !dataSet.Lock();
        });
        host.RunUntil([&] { return waiting.load(); });
        // `waiting` is set just before Lock(), so the thread gets a little time to arrive inside
        // it.
        host.RunFor(5);
        EXPECT_FALSE(refused) << "it waits for the answer";
        // The release must wake the waiter and refuse it. If the waiter hung on until the release
        // was over, this would run into its 5 seconds.
        host.dtm->onRelease = [&] { EXPECT_TRUE(PumpUntil([&] { return refused.load(); }, 5000)); };
        EXPECT_TRUE(hosted.Release());
    });
    // This lock starts it all: its call to the frame runs the work above. It fails as well,
    // because the DTM was released before the answer.
    RunOnDeviceThread(host, [&] { EXPECT_FALSE(dataSet.Lock()); });
    // The thread uses locals of this test, so it has to end before they do.
    waiter.join();
    EXPECT_EQ(hosted.lockCount, 0);
}

// It may stand above the very call that it waits for.
TEST_F(DataSetLock, DoesNotKeepTheThreadOfTheFrameForLong) {
    bool told = false, locked = true;
    const std::wstring invokeId = host.OpenControl(hosted);
    hosted.Ask(&IDTMBaseServices::UnlockDataSet);
    ASSERT_TRUE(host.RunUntil([&] { return hosted.lockCount == 0; }));
    During(L"LockDataSet", [&] {
        host.control->onUpdate = [&] {
            // This runs on the frame's thread, above the open LockDataSet that the worker waits
            // for. That call cannot return before this one does, so Lock() has to give up and say
            // no.
            locked = dataSet.Lock();
            told = true;
        };
        host.dtm->SetIsCommunicating(true);
        EXPECT_TRUE(host.RunUntil([&] { return told; }));
    });
    RunOnDeviceThread(host, [&] { Change(); });
    EXPECT_FALSE(locked);
    EXPECT_TRUE(hosted.Release());
}

TEST_F(DataSetLock, IsNeededForEverythingThatCountsAsStored) {
    const std::wstring parameters = hosted.Read(&IDtmParameter::GetParameters, L"FDT");
    hosted.As<IFdtEvents>()->OnLockDataSet(nullptr, nullptr);
    EXPECT_FALSE(hosted.Ask(&IDtmParameter::SetParameters, L"FDT", parameters));
    // The frame grants the lock, but the DTM was told that somebody else has it, and that still
    // counts.
    ASSERT_TRUE(dataSet.Lock());
    host.dtm->SignalUploadFinished(L"up", true);
    // Values read from the device cannot be stored now, so the upload is told as failed, though
    // `true` was passed. After OnUnlockDataSet the same call tells "1".
    EXPECT_EQ(host.CallsOf(L"OnUploadFinished").at(0).arguments[1], L"0");
    hosted.Ask(&IFdtEvents::OnUnlockDataSet, L"", L"");
    host.dtm->SignalUploadFinished(L"up", true);
    EXPECT_EQ(host.CallsOf(L"OnUploadFinished").at(1).arguments[1], L"1");
    dataSet.Unlock();
    EXPECT_TRUE(hosted.Ask(&IDtmParameter::SetParameters, L"FDT", parameters));
}
