#pragma once

#include <vector>

#include "dev/devlobby/protocols.h"
#include "net/link/generic_server.h"

namespace Vornholt::Dev {

struct DevLobbySettings;

/// One game server's connection.
struct GameServer : std::enable_shared_from_this<GameServer> {
    /// For players; without an address it is where they have found the lobby. No port until it has registered.
    Net::EndPoint Address;
    std::string Instance;
    /// It waits for a match.
    bool IsFree = false;
    /// On the steady clock.
    double LastHeard = 0;

    /// It has not said for a while that it is there. Perhaps its machine is off the network.
    bool IsSilent() const;
};

/// The port of the game servers, and who of them is there. Towards them it is the lobby core.
class GameServers {
public:
    /// Throws when the port cannot be opened.
    explicit GameServers(const DevLobbySettings& settings);

    int32_t Port() const { return core_.LocalEndPoint().Port; }
    size_t Count() const { return servers_.size(); }
    /// Raises the events and runs the handlers.
    void Step() { core_.ProcessEvents(); }

    /// With the address that it had before on this connection. It comes after each connect, also in mid-match.
    Engine::Event<const GameServer&, const Net::EndPoint&> OnRegistered;
    Engine::Event<const GameServer&> OnLost;
    template <class TMessage>
    void On(std::function<void(GameServer&, const TMessage&)> handler) {
        actions_.SetAction<TMessage>(std::move(handler));
    }

    /// Null when none with that address has registered.
    GameServer* Find(const std::optional<Net::EndPoint>& address) const;
    std::vector<GameServer*> Free() const;
    void Begin(GameServer& server, std::shared_ptr<const ToServer::BeginMatch> match);
    /// The player with this token does not come into its match.
    void Kick(GameServer& server, const std::optional<std::string>& token);
    /// Ends its match, if it still has one. It will say when it is free.
    void Reset(GameServer& server);
    /// Closes the connection.
    void Remove(GameServer& server);

private:
    using Core = Net::GenericServer<GameServer>;

    void Register(GameServer& server, const FromServer::RegisterGameServer& message);

    const DevLobbySettings& settings_;
    Core core_;
    Net::ActionSwitch<Net::Message, GameServer> actions_;
    /// Those that have registered.
    std::vector<Core::Client> servers_;
    /// The same again is no news, and is not logged.
    std::string lastRefusal_;
    std::vector<Engine::Subscription> subscriptions_;
};

}  // namespace Vornholt::Dev
