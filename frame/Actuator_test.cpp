/*
 * Checks a simulated actuator from the master's side: orders and settings go in by writing
 * records, and what the valve does is read back from other records. The tests move time on by hand
 * through a clock that stands beside the actuator, so a run of half a minute can be checked at
 * exact moments. A refusal arrives as a thrown DeviceError, which a helper turns into a number to
 * compare. Setters on the actuator choose its type, card, selector and jam before or during a run.
 * The last fixture sends an order over a bus and shows that it outlasts the connection.
 */
#include "frame/Actuator.h"

#include <gmock/gmock.h>
#include <set>
#include <thread>

#include "dtm/runtime/FailureOf.h"
#include "frame/testing/TestDevice.h"
#include "platform/window/Timer.h"

namespace {

using testing::ElementsAre;
using testing::Gt;
using Bytes = Actuator::Bytes;

// The test clock counts milliseconds. A full run from 0 to 1000 takes 30 seconds, so the valve
// covers 100 units in 3 seconds; the positions expected below follow from that.
constexpr DWORD second = 1000;

// The answer's error; 0 when the actuator does what it is told.
WORD ErrorOf(const std::function<void()>& work) {
    // Only a DeviceError becomes a number; anything else that is thrown leaves the helper and
    // fails the test. The codes begin at 0xA0, so 0 cannot be mistaken for one of them.
    try {
        work();
        return 0;
    } catch (DeviceError error) {
        return static_cast<WORD>(error);
    }
}

class SimulatedActuator : public testing::Test {
protected:
    // Joins the bytes with the most significant first, so {0x01, 0x90} reads as 400.
    ULONG Number(BYTE index) { return ToNumber(actuator.Read(0, index)); }
    // Sends two bytes whatever the number is, so it suits two-byte records only. Records of other
    // lengths are written through the actuator itself, as a wrong length is refused with 0xB1.
    void Write(BYTE index, ULONG number) { actuator.Write(0, index, ToBytes(number, 2)); }
    // In tenths of a percent: 0 is closed and 1000 is fully open.
    ULONG Position() { return Number(33); }
    bool Status(ULONG bit) { return (Number(30) & bit) != 0; }
    // The index is a byte, so last has to stay below 255: after 255 it would wrap to 0 and the
    // loop would not end.
    std::vector<ULONG> Numbers(BYTE first, BYTE last) {
        std::vector<ULONG> numbers;
        for (BYTE index = first; index <= last; ++index) numbers.push_back(Number(index));
        return numbers;
    }

    // Values for record 26. Each is a single bit, yet they are not flags to combine: Open | Close,
    // which is 6, is refused as out of range.
    enum Command {
        Stop = 1,
        Close = 2,
        Open = 4,
        EmergencyShutDown = 8,
        GoToPosition = 16,
        PartialStroke = 32
    };
    // Bits of record 30. Moving tells of the valve, the two Running bits of the drive: against a
    // jammed valve RunningOpen is set while Moving is not.
    enum StatusBit : ULONG {
        Moving = 0x0001,
        AtCloseLimit = 0x0002,
        AtOpenLimit = 0x0004,
        RunningClosed = 0x0008,
        RunningOpen = 0x0010,
        RemoteSelected = 0x0020,
        Jammed = 0x0800,
        Positioning = 0x4000,
    };

    // Stands before the actuator because members are built in order and destroyed in reverse, so
    // the clock is there for the actuator's whole life.
    TestClock clock;
    Actuator actuator;
};

}  // namespace

// --- Records ---

TEST_F(SimulatedActuator, HasTheRecordsOfARealOne) {
    const auto lengths = [&](BYTE slot, int first, int last) {
        std::vector<std::size_t> found;
        for (int index = first; index <= last; ++index) {
            found.push_back(actuator.Read(slot, static_cast<BYTE>(index)).size());
        }
        return found;
    };
    std::vector<int> refused;
    std::set<int> readOnly;
    for (int i = 1; i <= 120; ++i) {
        const BYTE index = static_cast<BYTE>(i);
        // Sorts each index by its answers: a refused read means no such record, a refused write of
        // the record's own bytes means read-only, and the rest can be written.
        if (const WORD error = ErrorOf([&] { actuator.Read(0, index); })) {
            EXPECT_EQ(error, 0xB0);
            refused.push_back(i);
        } else if (const Bytes bytes = actuator.Read(0, index);
                   const WORD error = ErrorOf([&] { actuator.Write(0, index, bytes); })) {
            EXPECT_EQ(error, 0xB6) << i;
            // A read-only record answers 0xB6 even to a wrong length, so access is checked before
            // length. Only a writable record gets as far as 0xB1.
            EXPECT_EQ(ErrorOf([&] { actuator.Write(0, index, Bytes(bytes.size() + 1)); }), 0xB6) << i;
            readOnly.insert(i);
        } else {
            EXPECT_EQ(ErrorOf([&] { actuator.Write(0, index, Bytes(bytes.size() + 1)); }), 0xB1) << i;
        }
    }
    // Of the 120 indexes 12 are refused and 57 can only be read, which leaves 51 that take their
    // own bytes back.
    EXPECT_EQ(refused, (std::vector{15, 19, 23, 28, 37, 38, 39, 40, 41, 69, 103, 110}));
    EXPECT_EQ(lengths(0, 16, 18), (std::vector<std::size_t>{1, 2, 1}));
    EXPECT_EQ(lengths(0, 117, 120), (std::vector<std::size_t>{16, 16, 48, 67}));
    EXPECT_EQ(readOnly.size(), 57u);
    EXPECT_TRUE(readOnly.contains(22) && readOnly.contains(42) && readOnly.contains(119));

    // A test that gives such a record other bytes does not open it for the DTM.
    actuator.SetRecord(0, 42, {0x0A, 0xB2});
    EXPECT_EQ(ErrorOf([&] { Write(42, 0); }), 0xB6);
    EXPECT_EQ(Number(42), 0x0AB2u);

    EXPECT_EQ(lengths(1, 0, 5), (std::vector<std::size_t>{130, 130, 130, 130, 11, 105}));
    actuator.InstallPADirectory();
    EXPECT_EQ(lengths(1, 0, 1), (std::vector<std::size_t>{12, 32}));
}

TEST_F(SimulatedActuator, RefusesWhatItsKindLacks) {
    // One record for each reason to have it.
    constexpr BYTE records[] = {3, 4, 5, 15, 32, 35, 42, 66, 70, 78, 86, 95, 97, 103, 104, 120};
    // Each row lists the probed records that this kind refuses, in the order of the probes. Rows
    // that differ in one thing show what it brings: without options, type 8 also loses 86 and 104.
    const struct {
        BYTE type;
        const char* card;
        bool hasOptions;
        std::vector<BYTE> lacks;
    } kinds[] = {
        {8, "VORT 1.23", true, {15, 103}},
        {8, "VORT 1.23", false, {15, 86, 103, 104}},
        {6, "VORT 1.42", true, {5, 35, 70}},
        {6, "VORT 1.22", true, {5, 15, 70, 78, 86, 95, 97, 103, 104, 120}},
        {17, "v2.0", true, {5, 70, 95, 103, 120}},
        {20, "VORT 1.23", true, {4, 5, 15, 42, 66, 70, 78, 86, 95, 103, 104, 120}},
        {5, "VORT 1.23", true, {5, 15, 32, 42, 70, 78, 86, 95, 97, 103, 104, 120}},
    };
    for (const auto& kind : kinds) {
        SCOPED_TRACE(testing::Message() << "type " << int{kind.type} << ", " << kind.card);
        actuator.SetType(kind.type);
        actuator.SetCard(kind.card);
        actuator.SetOptions(kind.hasOptions, kind.hasOptions);
        std::vector<BYTE> refused;
        for (const BYTE index : records) {
            if (ErrorOf([&] { actuator.Read(0, index); }) == 0xB0) refused.push_back(index);
        }
        EXPECT_EQ(refused, kind.lacks);
        // Record 18 is one byte long, so the two-byte helper does not fit. It takes the actuator's
        // own type, while 11 is out of range.
        EXPECT_EQ(ErrorOf([&] { actuator.Write(0, 18, {kind.type}); }), 0);
        EXPECT_EQ(ErrorOf([&] { actuator.Write(0, 18, {11}); }), 0xB7);
    }
}

TEST_F(SimulatedActuator, IsTheOneThatATestChooses) {
    actuator.SetTag("Valve 12");
    actuator.SetCard("VORT 1.42 and more");
    const auto text = [&](BYTE index) {
        const Bytes bytes = actuator.Read(0, index);
        return std::string(bytes.begin(), bytes.end());
    };
    // Both texts are 12 bytes long: the tag has 8 characters and gets 4 blanks, the card text is
    // cut after its twelfth.
    EXPECT_EQ(text(20), "Valve 12    ");
    EXPECT_EQ(text(22), "VORT 1.42 an");

    // The EEPROM holds the texts of slot 0.
    actuator.Write(0, 120, Bytes(67, '!'));
    // The texts begin at byte 12 of a block. In the second one, 48 bytes of record 119 end at 60
    // and 67 bytes of record 120 end at 127.
    const Bytes first = actuator.Read(1, 0);
    const Bytes second = actuator.Read(1, 1);
    EXPECT_EQ(std::string(first.begin() + 12, first.begin() + 28), text(111));
    EXPECT_EQ(std::string(second.begin() + 12, second.begin() + 60), text(119));
    EXPECT_EQ(std::string(second.begin() + 60, second.begin() + 127), text(120));
}

// --- The valve ---

TEST_F(SimulatedActuator, OpensAndClosesTheValve) {
    EXPECT_EQ(Position(), 0u);
    // The mask leaves out the two highest bits, which this test does not settle. The rest must be
    // exactly 0x0222.
    EXPECT_EQ(Number(30) & 0x3FFF, ULONG{0x0200 | RemoteSelected | AtCloseLimit});
    const ULONG starts = Number(67);
    // Eleven torque values for opening, one for every 10 % from 0 to 100, so position 400 belongs
    // to record 44 + 4 = 48. Records 55 to 65 are the same for closing.
    const std::vector<ULONG> earlier = Numbers(44, 54);
    const std::vector<ULONG> closing = Numbers(55, 65);

    Write(26, Open);
    clock.Advance(12 * second);
    EXPECT_EQ(Position(), 400u);
    EXPECT_TRUE(Status(Moving) && Status(RunningOpen));
    EXPECT_FALSE(Status(RunningClosed) || Status(AtCloseLimit) || Status(AtOpenLimit) || Status(Positioning));
    EXPECT_EQ(Number(32), Number(48));  // the torque at 40 % is that of the profile

    // 12 s and 17.999 s are one millisecond short of the full 30 s, so the next step must end the
    // run exactly.
    clock.Advance(17999);
    EXPECT_TRUE(Status(Moving));
    clock.Advance(1);
    EXPECT_EQ(Position(), 1000u);
    EXPECT_TRUE(Status(AtOpenLimit));
    EXPECT_FALSE(Status(Moving) || Status(RunningOpen));
    EXPECT_EQ(Number(32), 0u);
    EXPECT_EQ(Number(67), starts + 1);
    for (std::size_t point = 0; point < earlier.size(); ++point) {
        EXPECT_NE(Numbers(44, 54)[point], earlier[point]) << point;
    }
    EXPECT_EQ(Numbers(55, 65), closing);

    // Whoever looks only once finds the same as one who looks all the time.
    Write(26, Close);
    clock.Advance(100 * second);
    EXPECT_EQ(Position(), 0u);
    EXPECT_NE(Numbers(55, 65), closing);
}

TEST_F(SimulatedActuator, GoesWhereItIsTold) {
    Write(26, Open);
    clock.Advance(6 * second);
    Write(26, Stop);
    clock.Advance(60 * second);
    EXPECT_EQ(Position(), 200u);
    EXPECT_EQ(Number(26), 1u);

    Write(27, 505);
    clock.Advance(second);
    EXPECT_EQ(Position(), 200u);  // the demand alone moves nothing
    Write(26, GoToPosition);
    clock.Advance(second);
    EXPECT_TRUE(Status(Positioning) && Status(Moving));
    clock.Advance(60 * second);
    EXPECT_EQ(Position(), 505u);
    EXPECT_FALSE(Status(Positioning) || Status(Moving));

    // Record 97 chooses what an emergency shutdown does: 0 stays, 1 closes, 2 opens and 3 goes to
    // 200. The order of the rows matters, since the first expects the 505 reached just before.
    for (const auto& [direction, position] : {std::pair{0, 505u}, {1, 0u}, {2, 1000u}, {3, 200u}}) {
        Write(97, static_cast<ULONG>(direction));
        Write(26, EmergencyShutDown);
        clock.Advance(60 * second);
        EXPECT_EQ(Position(), position);
    }

    EXPECT_EQ(ErrorOf([&] { Write(27, 1001); }), 0xB7);
    EXPECT_EQ(ErrorOf([&] { Write(26, Open | Close); }), 0xB7);
    // A refused write leaves the record as it was, so the last accepted order still stands.
    EXPECT_EQ(Number(26), ULONG{EmergencyShutDown});
}

TEST_F(SimulatedActuator, IsOperatedByItsOnlyChannel) {
    constexpr ULONG byAnotherChannel = 0x0200;
    EXPECT_EQ(Number(31) & byAnotherChannel, 0u);
}

TEST_F(SimulatedActuator, StrokesPartiallyFromItsEnd) {
    constexpr ULONG strokes = 0x0800;
    constexpr ULONG failed = 0x1000;
    const ULONG starts = Number(66);
    Write(26, PartialStroke);
    clock.Advance(2 * second);
    // Two seconds make 66.67 units, cut to 66. The same figure at 4 s and 0 at 6 s fit a turn at
    // 100 after 3 s.
    EXPECT_EQ(Position(), 66u);
    EXPECT_EQ(Number(31) & (strokes | failed), strokes);
    clock.Advance(2 * second);
    EXPECT_EQ(Position(), 66u);  // on its way back
    EXPECT_TRUE(Status(RunningClosed));
    clock.Advance(2 * second);
    EXPECT_EQ(Position(), 0u);
    EXPECT_EQ(Number(66), starts + 1);
    EXPECT_EQ(Number(31) & (strokes | failed), 0u);

    Write(17, 0x8000 | 90);  // from the open end, where it is not
    Write(26, PartialStroke);
    clock.Advance(second);
    EXPECT_EQ(Position(), 0u);
    // The order itself is accepted; that the stroke could not start shows only in the failed bit
    // of record 31.
    EXPECT_EQ(Number(31) & (strokes | failed), failed);
}

TEST_F(SimulatedActuator, GivesUpAgainstAJammedValve) {
    Write(26, Open);
    clock.Advance(3 * second);
    actuator.SetJammed(true);
    // The drive pushes for 6 s without movement before it reports the jam, so after 5 s it still
    // runs and the bit is still clear.
    clock.Advance(5 * second);
    EXPECT_EQ(Position(), 100u);
    EXPECT_TRUE(Status(RunningOpen));
    EXPECT_FALSE(Status(Moving) || Status(Jammed));
    EXPECT_EQ(Number(32), Number(43) & 0x7F);  // all the torque that it may give
    clock.Advance(second);                     // record 8
    EXPECT_TRUE(Status(Jammed));
    EXPECT_FALSE(Status(RunningOpen));

    actuator.SetJammed(false);
    Write(26, Stop);
    clock.Advance(60 * second);
    EXPECT_EQ(Position(), 100u);
    EXPECT_TRUE(Status(Jammed));  // until it moves again
    Write(26, Open);
    EXPECT_FALSE(Status(Jammed));
    clock.Advance(60 * second);
    EXPECT_EQ(Position(), 1000u);
}

TEST_F(SimulatedActuator, ObeysOnRemoteOnly) {
    Write(26, Open);
    clock.Advance(3 * second);
    for (const auto& [selector, bit] :
         {std::pair{Actuator::Selector::Local, 0x80u}, {Actuator::Selector::Stop, 0x40u}}) {
        actuator.SetSelector(selector);
        // The mask covers the three selector bits, so exactly one of them may be set.
        EXPECT_EQ(Number(30) & 0xE0, bit);
        EXPECT_EQ(ErrorOf([&] { Write(26, Close); }), 0xB5);
        clock.Advance(3 * second);
        EXPECT_EQ(Position(), 100u);
    }
    actuator.SetSelector(Actuator::Selector::Remote);
    // Going back to remote does not resume the old order to open; the valve waits at 100 for a new
    // one.
    clock.Advance(3 * second);
    EXPECT_EQ(Position(), 100u);
    Write(26, Close);
    clock.Advance(3 * second);
    EXPECT_EQ(Position(), 0u);
}

// --- Relays and datalogger ---

TEST_F(SimulatedActuator, ClearsOnceAndKeepsItsRelays) {
    const Bytes block = actuator.Read(2, 5);
    actuator.SetRelay(2, true);
    EXPECT_EQ(Number(29), 2u);
    EXPECT_THAT(Numbers(66, 67), testing::Each(Gt(0u)));
    // The high bits of record 29 are one-time orders and the low ones hold the relays. 0x0800
    // clears record 66, 0x000A switches relays 2 and 4 on, and only the relays read back.
    Write(29, 0x0800 | 0x000A);
    EXPECT_EQ(Number(66), 0u);
    EXPECT_GT(Number(67), 0u);
    EXPECT_EQ(Number(29), 0x000Au);
    Write(29, 0x0400);
    EXPECT_EQ(Number(67), 0u);
    EXPECT_EQ(actuator.Read(2, 5), block);
    // 0x1000 clears the log, so the block read at the start changes only now; bit 0 leaves relay 1
    // on alone.
    Write(29, 0x1001);
    EXPECT_EQ(Number(29), 1u);
    EXPECT_NE(actuator.Read(2, 5), block);
}

TEST_F(SimulatedActuator, KeepsItsLogInBlocks) {
    std::vector<int> blocks;
    std::set<Bytes> contents;
    // Counts in an int and stops before 254, which holds the header and not a block.
    for (int i = 0; i <= 253; ++i) {
        const BYTE index = static_cast<BYTE>(i);
        const WORD error = ErrorOf([&] { contents.insert(actuator.Read(2, index)); });
        if (!error) blocks.push_back(i);
    }
    EXPECT_EQ(blocks.size(), 154u);
    EXPECT_EQ(contents.size(), 154u);
    // The readable blocks run from 0 to 127 and go on at 192, which leaves 26 of the 154 there. As
    // many different contents mean that no two blocks are alike.
    EXPECT_THAT(std::vector(blocks.begin() + 126, blocks.begin() + 130), ElementsAre(126, 127, 192, 193));
    EXPECT_EQ(ErrorOf([&] { actuator.Write(2, 3, Bytes(4)); }), 0xB6);

    const Bytes header = actuator.Read(2, 254);
    EXPECT_EQ(header.size(), 132u);
    EXPECT_TRUE(
        std::all_of(header.begin() + 13, header.begin() + 25, [](BYTE c) { return c >= '0' && c <= '9'; }));
}

TEST_F(SimulatedActuator, BuildsItsLogOnRequest) {
    actuator.SetType(17);
    const auto write = [&](BYTE index, Bytes bytes) { actuator.Write(2, index, bytes); };
    const auto status = [&] { return actuator.Read(2, 4).at(2); };
    const Bytes everything(4, 0xFF);
    write(3, {0, 0, 0, 1});
    EXPECT_EQ(status(), 0);  // nobody has said what

    // The order is fixed: stop, say what is wanted in 1 and 2, then start. The status moves on by
    // being read, not by the clock: three reads say busy, later ones ready.
    const auto build = [&] {
        write(3, {0, 0, 0, 0});
        write(1, everything);
        write(2, everything);
        write(3, {0, 0, 0, 1});
        std::string states;
        for (int i = 0; i < 5; ++i) states += static_cast<char>('0' + status());
        EXPECT_EQ(states, "11122");
        write(6, {0, 0, 0, 0, 240});
        Bytes log;
        // Each read of index 7 gives the next 240 bytes, until an empty one marks the end.
        for (Bytes chunk; !(chunk = actuator.Read(2, 7)).empty();) {
            EXPECT_EQ(chunk.size(), 240u);
            log.insert(log.end(), chunk.begin(), chunk.end());
        }
        const ULONG size = ToNumber(actuator.Read(2, 5));
        // The last chunk is filled up, so the total is the size rounded up: 213 bytes arrive as
        // 240. The resize then cuts the filling off.
        EXPECT_EQ(log.size(), (size + 239) / 240 * 240);
        log.resize(size);
        return log;
    };
    const auto rows = [](const Bytes& log) { return ToNumber({log.begin() + 205, log.begin() + 208}); };
    const Bytes log = build();
    EXPECT_GT(rows(log), 0u);
    // A head of 213 bytes, with the number of rows in its bytes 205 to 207, and 17 bytes for each
    // row.
    EXPECT_EQ(log.size(), 213 + 17 * rows(log));
    write(3, {0, 0, 0, 0});
    EXPECT_EQ(status(), 0);
    EXPECT_EQ(actuator.Read(2, 5), Bytes(4));

    Write(29, 0x1000);
    EXPECT_EQ(rows(build()), 0u);
    EXPECT_EQ(actuator.Read(2, 254).size(), 132u);
    EXPECT_EQ(ErrorOf([&] { actuator.Read(2, 3); }), 0xB6);
    EXPECT_EQ(ErrorOf([&] { actuator.Read(2, 8); }), 0xB0);
    EXPECT_EQ(ErrorOf([&] { write(6, Bytes(4)); }), 0xB1);
}

// --- Together with others ---

TEST_F(SimulatedActuator, ServesSeveralThreads) {
    std::vector<std::thread> threads;
    for (int relay = 1; relay <= 4; ++relay) {
        // Each thread switches a relay of its own, but all four share record 29, so a lost update
        // would leave a bit missing from 15. Each thread's last value for record 3 is 199, so that
        // stands whichever finishes last.
        threads.emplace_back([this, relay] {
            for (int i = 0; i < 200; ++i) {
                actuator.SetRelay(relay, i % 2 == 0);
                Write(26, i % 2 ? Open : Close);
                Number(30);
                actuator.Read(2, 7);
                actuator.SetRecord(0, 3, {static_cast<BYTE>(i)});
                Number(3);
                actuator.SetJammed(i % 3 == 0);
            }
            actuator.SetRelay(relay, true);
        });
    }
    for (std::thread& thread : threads) thread.join();
    EXPECT_EQ(Number(29), 15u);
    EXPECT_EQ(Number(3), 199u);
}

namespace {

class ActuatorOnABus : public DeviceTest {
protected:
    TestClock clock;
};

}  // namespace

TEST_F(ActuatorOnABus, FinishesItsOrderWhenTheBusIsCut) {
    OnDeviceThread([&] {
        access.Reconnect();
        access.Write(0, 26, L"0004");
    });
    clock.Advance(15 * second);
    channel->SetBusCut(true);
    // The connection has to notice the cut first; otherwise the failing Reconnect below would not
    // start from a lost connection.
    ASSERT_TRUE(host.RunUntil([&] { return !access.IsConnected(); }));
    OnDeviceThread([&] { EXPECT_TRUE(FailureOf([&] { access.Reconnect(); }).starts_with(L"563")); });
    // 15 s before the cut and 15 s during it make the full run of 30 s, so the position reads
    // 03E8, which is 1000.
    clock.Advance(15 * second);
    channel->SetBusCut(false);
    OnDeviceThread([&] {
        access.Reconnect();
        EXPECT_EQ(access.Read(0, 33), L"03E8");
    });
}
