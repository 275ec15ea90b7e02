#include "server/match/session_dump.h"

#include <filesystem>
#include <fstream>

#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/core/text.h"
#include "game/server/server_context.h"
#include "net/link/dump/generic_session_dump_server.h"
#include "net/link/dump/session_dump_writer.h"
#include "net/wire/serializer.h"

namespace Vornholt::Game::Server {

using ConnectionSerializationProtocol::MessageReceivedEvent;

namespace {

const Logger dumpLog = Logger::Get("SessionDump");

enum SessionDumpComponents : int64_t { LobbyCore = 0, GameClientServer = 1 };

/// Several servers may share the folder, and begin a match in the same second.
std::unique_ptr<std::ofstream> CreateFile(const std::filesystem::path& folder) {
    std::filesystem::create_directories(folder);
    const std::string stem = Engine::Format("session_{0:yyyy-MM-dd_H_mm_ss}", Engine::Clock::UtcNow().ToLocal());
    std::filesystem::path path = folder / (stem + ".dump");
    for (int number = 2; std::filesystem::exists(path); ++number)
        path = folder / Engine::Format("{0}-{1}.dump", stem, number);

    auto file = std::make_unique<std::ofstream>(path, std::ios::binary);
    if (!*file) throw std::runtime_error("The session dump " + path.string() + " cannot be created.");
    dumpLog.Info("recording the match in " + path.string());
    return file;
}

}  // namespace

SessionRecording::SessionRecording(const std::string& folder, const FromLobbyCore::BeginMatch& beginMatch,
                                   std::function<int64_t()> currentTick)
    : writer_(std::make_shared<Net::SessionDumpWriter>()) {
    writer_->Start(CreateFile(folder.empty() ? "." : folder), std::move(currentTick));
    Add(beginMatch, std::to_string(Engine::Random::Game().Seed()));
}

SessionRecording::~SessionRecording() { writer_->Close(); }

std::unique_ptr<GameServer> SessionRecording::CreateGameServer() const {
    return std::make_unique<GameServer>(GameServerProtocol, false,
                                        std::make_shared<Net::SessionDumpWriterComponent>(writer_, GameClientServer));
}

void SessionRecording::Add(const FromLobbyCore::BaseMessage& message, std::string id) const {
    const auto encoded = FromLobbyCore::BaseMessage::Protocol.Encode(message);
    const auto record = std::make_shared<MessageReceivedEvent>();
    record->Id = std::move(id);
    record->Message.emplace(encoded->Root().begin(), encoded->Root().end());
    Net::SessionDumpWriterComponent(writer_, LobbyCore).AddSessionEvent(record);
}

SessionReplay::SessionReplay() : reader_(std::make_shared<Net::SessionDumpReader>()) {
    const ServerContext& context = ServerContext::Current();
    const std::string path =
        std::filesystem::path(context.SessionDumpRecordingFolder()) / context.SessionDumpPlaybackFile();
    auto file = std::make_unique<std::ifstream>(path, std::ios::binary);
    if (!*file) throw std::runtime_error("The session dump " + path + " cannot be opened.");
    reader_->Open(std::move(file));

    records_ = reader_->OnSessionDumpEvent.Subscribe([this](const Net::SessionDumpReader::EventPointer& event) {
        const auto* record = dynamic_cast<const MessageReceivedEvent*>(event.get());
        if (!record || record->ComponentId != LobbyCore) return;
        const auto message = FromLobbyCore::BaseMessage::Protocol.Decode(record->Message.value_or(Net::Bytes()));
        const auto beginMatch = std::dynamic_pointer_cast<const FromLobbyCore::BeginMatch>(message);
        if (!beginMatch || std::exchange(hasSetUp_, true)) return OnLobbyMessage.Raise(*message);
        Engine::Random::Game().SetSeed(std::stoi(record->Id.value_or("")));
        ServerContext::Current().SetMatch(beginMatch);
    });
    // The set-up has tick 0 and must be known before the match draws its bots.
    try {
        PlayUntil(0);
    } catch (const std::exception& failure) {
        throw std::runtime_error("The session dump " + path + " cannot be played: " + failure.what());
    }
    if (!hasSetUp_) throw std::runtime_error("The session dump " + path + " does not begin with a match.");
}

std::unique_ptr<GameServer> SessionReplay::CreateGameServer() const {
    return std::make_unique<Net::GenericSessionDumpServer<ServerMapPlayerConnection>>(
        GameServerProtocol, false, std::make_shared<Net::SessionDumpReaderComponent>(reader_, GameClientServer));
}

void SessionReplay::PlayUntil(int64_t tick) const { reader_->ProcessSessionEvents(tick); }

}  // namespace Vornholt::Game::Server
