#pragma once

#include <memory>

#include "dev/devlobby/settings.h"

namespace Vornholt::Dev {

class AccountStore;

/// Stands in for the lobby agent, which clients log in at, and for the lobby core, which hands matches to game servers.
/// It has no thread and no loop of its own and takes all times from `Engine::Clock`, so a test can run it beside a
/// client:
///
///     DevLobby lobby({.AgentPort = 0, .CorePort = 0, .DataFile = folder + "/lobby.db", .MatchDelaySec = 0});
///     Connect("127.0.0.1", lobby.AgentPort());
///     lobby.Step();   // in every frame
class DevLobby {
public:
    /// Reads the accounts and opens both ports; throws when it cannot.
    explicit DevLobby(DevLobbySettings settings);
    /// Closes all connections and writes the accounts.
    ~DevLobby();

    /// Answers what has arrived and does what has become due.
    void Step();

    int32_t AgentPort() const;
    int32_t CorePort() const;
    size_t ConnectedClients() const;
    size_t RegisteredGameServers() const;

    /// Changes count from the next request on, except those of addresses and files.
    DevLobbySettings& Settings();
    AccountStore& Accounts();

private:
    struct Parts;
    std::unique_ptr<Parts> parts_;
};

}  // namespace Vornholt::Dev
