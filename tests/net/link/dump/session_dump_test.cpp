#include <gmock/gmock.h>

#include <fstream>
#include <sstream>

#include "net/link/dump/generic_session_dump_server.h"
#include "net/link/dump/session_dump_writer.h"
#include "net/link/generic_client.h"
#include "net/link/network_connection.h"
#include "net/link/test_protocol.h"

namespace Vornholt::Net::Test {
namespace {

using namespace ConnectionSerializationProtocol;
using testing::ElementsAre;
using testing::IsEmpty;

std::string Hex(const Bytes& bytes) {
    std::string text;
    char two[4];
    for (const uint8_t byte : bytes) text += (snprintf(two, sizeof two, "%02X ", byte), two);
    return text;
}

TEST(SessionDumpEvents, PutTheClassBeforeTheBaseFieldsAndLeaveOutZeros) {
    AcceptEvent accept;
    accept.Id = "12345";
    EXPECT_EQ(Hex(Encode(accept)), "09 0A 07 0A 05 31 32 33 34 35 ");
    accept.ComponentId = 1;
    accept.Tick = 250;
    EXPECT_EQ(Hex(Encode(accept)), "12 0A 07 0A 05 31 32 33 34 35 F0 F0 04 01 F8 F0 04 FA 01 ");

    const Bytes record = Encode(accept);
    const auto read = Decode(std::span(record).subspan(1));
    const auto* event = dynamic_cast<const AcceptEvent*>(read.get());
    ASSERT_TRUE(event);
    EXPECT_EQ(event->Id, "12345");
    EXPECT_EQ(event->ComponentId, 1);
    EXPECT_EQ(event->Tick, 250);
}

std::unique_ptr<std::istream> DumpOf(std::initializer_list<int64_t> ticks) {
    std::string file;
    for (const int64_t tick : ticks) {
        AcceptEvent event;
        event.Tick = tick;
        const Bytes record = Encode(event);
        file.append(record.begin(), record.end());
    }
    return std::make_unique<std::istringstream>(file);
}

TEST(SessionDumpReader, HandsOnWhatIsDueAndHoldsTheRest) {
    SessionDumpReader reader;
    std::vector<int64_t> ticks;
    const auto subscription =
        reader.OnSessionDumpEvent.Subscribe([&](const auto& event) { ticks.push_back(event->Tick); });
    reader.Open(DumpOf({100, 100, 101, 105}));
    reader.ProcessSessionEvents(100);
    EXPECT_THAT(ticks, ElementsAre(100, 100));
    reader.ProcessSessionEvents(104);
    EXPECT_THAT(ticks, ElementsAre(100, 100, 101));
    reader.ProcessSessionEvents(105);
    reader.ProcessSessionEvents(106);
    EXPECT_THAT(ticks, ElementsAre(100, 100, 101, 105));
}

TEST(SessionDumpReader, ThrowsForADamagedRecord) {
    for (const char* file : {"\x12\x0A\x07", "\x80", "\xFF\xFF\xFF\xFF\xFF", "\x01\x0A"}) {
        SessionDumpReader reader;
        reader.Open(std::make_unique<std::istringstream>(file));
        EXPECT_THROW(reader.ProcessSessionEvents(0), std::exception) << file;
    }
}

struct DumpedPlayer {
    int Index = 0;
};

/// Notes the events of a server with the tick at which they came.
struct Journal {
    explicit Journal(GenericServer<DumpedPlayer>& server)
        : Subscriptions{server.OnClientAdded.Subscribe([this](const auto& player, const auto*) {
                            player->Index = ++LastIndex;
                            Note("added", *player);
                        }),
                        server.OnClientLost.Subscribe([this](const auto& player, const Failure& failure) {
                            Note(failure ? "lost, as told" : "lost", *player);
                        }),
                        server.OnClientMessageReceived.Subscribe([this](const auto& player, const auto& message) {
                            Note("says " + message->ToString(), *player);
                        }),
                        server.OnClientMessageSent.Subscribe([this](const auto& player, const auto& message) {
                            Note("hears " + static_cast<const ToClient::Echo&>(*message).Text, *player);
                        })} {}

    void Note(const std::string& what, const DumpedPlayer& player) {
        Lines.push_back(std::to_string(Tick) + ": " + std::to_string(player.Index) + " " + what);
    }

    int64_t Tick = 0;
    int LastIndex = 0;
    std::vector<std::string> Lines;
    std::array<Engine::Subscription, 4> Subscriptions;
};

TEST(SessionDump, ReplaysIntoTheSameEventsAtTheSameTicks) {
    const std::string file = testing::TempDir() + "session.dump";
    std::vector<std::string> recorded;
    {
        const auto writer = std::make_shared<SessionDumpWriter>();
        GenericServer<DumpedPlayer> server(serverProtocol, false,
                                           std::make_shared<SessionDumpWriterComponent>(writer, 1));
        Journal journal(server);
        writer->Start(std::make_unique<std::ofstream>(file, std::ios::binary), [&] { return journal.Tick; });
        const auto echo = server.OnClientMessageReceived.Subscribe([&](const auto& player, const auto& message) {
            server.Send(player, Echo(0, "echo of " + message->ToString()));
        });
        server.Start({"127.0.0.1", 0});

        const auto first = std::make_shared<GenericClient>(std::make_shared<NetworkConnection>(clientProtocol));
        const auto second = std::make_shared<GenericClient>(std::make_shared<NetworkConnection>(clientProtocol));
        const auto passUntil = [&](size_t lines) {
            EXPECT_TRUE(PumpUntil(
                [&] {
                    ++journal.Tick;
                    server.ProcessEvents();
                    first->ProcessEvents();
                    second->ProcessEvents();
                },
                [&] { return journal.Lines.size() >= lines; }));
        };
        first->Connect("127.0.0.1", server.LocalEndPoint().Port);
        passUntil(1);
        second->Connect("127.0.0.1", server.LocalEndPoint().Port);
        passUntil(2);
        first->Send(Say(0, "hello"));
        second->Send(Say(0, "good bye"));
        passUntil(6);
        second->Close();
        passUntil(7);
        recorded = journal.Lines;
        writer->Close();
    }
    ASSERT_EQ(recorded.size(), 7u);
    // What the server has sent follows from the rest.
    std::erase_if(recorded, [](const std::string& line) { return line.find(" hears ") != line.npos; });

    const auto reader = std::make_shared<SessionDumpReader>();
    GenericSessionDumpServer<DumpedPlayer> server(serverProtocol, false,
                                                  std::make_shared<SessionDumpReaderComponent>(reader, 1));
    Journal journal(server);
    reader->Open(std::make_unique<std::ifstream>(file, std::ios::binary));
    for (journal.Tick = 0; journal.Tick < 100000; ++journal.Tick) reader->ProcessSessionEvents(journal.Tick);
    EXPECT_EQ(journal.Lines, recorded);
}

TEST(SessionDump, LeavesTheSetUpOfTheMatchToItsOwnRecorder) {
    const auto reader = std::make_shared<SessionDumpReader>();
    GenericSessionDumpServer<DumpedPlayer> server(serverProtocol, false,
                                                  std::make_shared<SessionDumpReaderComponent>(reader, 1));
    Journal journal(server);
    reader->Open(DumpOf({1, 2}));  // of component 0
    reader->ProcessSessionEvents(2);
    EXPECT_THAT(journal.Lines, IsEmpty());
}

TEST(SessionDump, EndsAReplayedClientWhoseMessageIsDamaged) {
    AcceptEvent accept;
    accept.Id = "7";
    accept.ComponentId = 1;
    MessageReceivedEvent received;
    received.Id = "7";
    received.ComponentId = 1;
    received.Message = Bytes{0x0A, 0x50};
    Bytes file = Encode(accept);
    for (const uint8_t byte : Encode(received)) file.push_back(byte);

    const auto reader = std::make_shared<SessionDumpReader>();
    GenericSessionDumpServer<DumpedPlayer> server(serverProtocol, false,
                                                  std::make_shared<SessionDumpReaderComponent>(reader, 1));
    Journal journal(server);
    reader->Open(std::make_unique<std::istringstream>(std::string(file.begin(), file.end())));
    reader->ProcessSessionEvents(0);
    EXPECT_THAT(journal.Lines, ElementsAre("0: 1 added", "0: 1 lost, as told"));
}

TEST(SessionDumps, NeedNeitherReaderNorWriter) {
    GenericSessionDumpServer<int> server(serverProtocol, false, nullptr);
    SessionDumpWriterComponent(nullptr, 1).AddSessionEvent(std::make_shared<AcceptEvent>());
}

}  // namespace
}  // namespace Vornholt::Net::Test
