#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/core/event.h"
#include "server/match/game_server.h"

namespace Vornholt::Net {
class SessionDumpReader;
class SessionDumpWriter;
}  // namespace Vornholt::Net

// A session dump holds all that comes into a match from outside: its set-up with the seed of the random numbers, the
// lobby core's kicks and reset, and what its clients did, each with its tick. From that the match plays again as it
// did.
namespace Vornholt::Game::Server {

class SessionRecording {
public:
    /// Begins a file in the folder with the present seed and this set-up. Fails when it cannot be created.
    SessionRecording(const std::string& folder, const FromLobbyCore::BeginMatch& beginMatch,
                     std::function<int64_t()> currentTick);
    ~SessionRecording();

    /// A server that writes what its clients do into the dump.
    std::unique_ptr<GameServer> CreateGameServer() const;
    void Add(const FromLobbyCore::BaseMessage& message, std::string id = {}) const;

private:
    const std::shared_ptr<Net::SessionDumpWriter> writer_;
};

class SessionReplay {
public:
    /// Opens the dump that the server context names, gives the context the recorded set-up, and the game's random
    /// numbers the recorded seed. Fails when the file cannot be read.
    SessionReplay();

    /// A server whose clients are those of the dump.
    std::unique_ptr<GameServer> CreateGameServer() const;
    /// Raises all that was recorded up to this tick.
    void PlayUntil(int64_t tick) const;
    /// What the lobby core said during the match.
    Engine::Event<const Net::Message&> OnLobbyMessage;

private:
    const std::shared_ptr<Net::SessionDumpReader> reader_;
    Engine::Subscription records_;
    bool hasSetUp_ = false;
};

}  // namespace Vornholt::Game::Server
