#pragma once

#include <cstdint>
#include <deque>
#include <memory>
#include <optional>
#include <string>

#include "engine/core/time.h"
#include "engine/math/vector.h"
#include "game/core/engine_names.h"
#include "game/server/protocol_names.h"
#include "protocol/lobbycore/messages.h"

// The participants of a match. They belong to the match service, and a player lives as long as it does.
namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient {
struct TankConfiguration;
}

namespace Vornholt::Game::Server {

class ServerTank;
struct ServerMapPlayer;
struct ServerMapPlayerConnection;

/// A player or a spectator.
struct ServerMapClient {
    virtual ~ServerMapClient() = default;

    /// From 1, never used twice in a match.
    int32_t ClientId = 0;
    /// None for a bot, and while a human is away.
    std::shared_ptr<ServerMapPlayerConnection> Connection;
    std::string OneTimeToken;

    virtual Common::Team Team() const = 0;
    virtual ServerMapPlayer* AsPlayer() { return nullptr; }
};

/// Sees what its team sees. It leaves the match with its connection.
struct ServerMapSpectator final : ServerMapClient {
    explicit ServerMapSpectator(Common::Team team) : team_(team) {}

    Common::Team Team() const override { return team_; }

private:
    Common::Team team_;
};

/// Whether a player still plays. Times are those of the match clock.
struct AfkStatus {
    /// When the player was first found idle; `Min` for never.
    Engine::DateTime AfkTimeStamp = Engine::DateTime::Min;
    bool IsAfk = false;
    /// `Max` for one who cannot become idle.
    Engine::DateTime LastGameCommandTimeStamp = Engine::DateTime::Max;
    bool SentAfkWarning = false;

    bool WasEverAfk() const { return AfkTimeStamp != Engine::DateTime::Min; }
};

struct ConnectionLostStatus {
    /// `Max` while connected.
    Engine::DateTime ConnectionLostTimeStamp = Engine::DateTime::Max;
    /// The player has been away for too long.
    bool IsConnectionLost = false;

    bool IsAway() const { return ConnectionLostTimeStamp != Engine::DateTime::Max; }
};

/// A player's tank at one moment.
struct ServerMapPlayerHistoricData {
    float hullPoints = 0;
    float energyPoints = 0;
    float tokens = 0;
    Vector3 position;
};

/// A human or a bot, with one tank.
struct ServerMapPlayer final : ServerMapClient {
    using Entry = FromLobbyCore::BeginMatch::PlayerEntry;

    /// None only while the tank is being created.
    std::shared_ptr<ServerTank> Tank;
    /// Empty when the player has none.
    std::string PlayerName;
    Entry BeginMatchEntry;
    /// What the tank gets when the preparation phase begins.
    std::shared_ptr<const ToClient::TankConfiguration> Configuration;
    bool DroneAlreadySelected = false;
    /// False for a bot, and for a human who has not come yet: a bot keeps his seat.
    bool HasLoggedIn = false;
    std::optional<ToLobbyCore::GameClientConnectionStats> GameClientConnectionStats;
    Server::AfkStatus AfkStatus;
    Server::ConnectionLostStatus ConnectionLostStatus;
    /// The oldest first; a death clears it.
    std::deque<ServerMapPlayerHistoricData> History;

    /// The tank's, and the entry's until there is a tank.
    Common::Team Team() const override;
    ServerMapPlayer* AsPlayer() override { return this; }
    /// A bot that sits in for a missing human is no bot in this sense.
    bool IsBot() const { return BeginMatchEntry.IsBot(); }
    bool HasPremium() const { return BeginMatchEntry.HasPremium; }

    void RestoreHistoricalData(const ServerMapPlayerHistoricData& data) const;
};

}  // namespace Vornholt::Game::Server
