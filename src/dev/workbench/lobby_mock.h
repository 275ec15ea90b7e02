#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "dev/devlobby/protocols.h"
#include "protocol/lobby/missions.h"

namespace Vornholt::Dev {

class DevLobby;
struct Account;

/// Fills the lobby's stand-in with a player who has something of everything, with friends and strangers, and with the
/// season's boards. Some friends are online: they come into his group, get ready for a match, and answer what he
/// writes.
///
/// All is done by real messages over real links, so whatever a screen asks is answered as ever.
class LobbyMock {
public:
    /// The lobby must be empty.
    explicit LobbyMock(DevLobby& lobby);
    ~LobbyMock();

    /// The client's next login is that of the sample player.
    void SignIn() const;
    /// To be called in every frame: for the lobby, too. A purchase takes a second, so that one sees the wait for it.
    void Step();

private:
    class Friend;

    void AddPlayer();
    void AddOthers();

    DevLobby& lobby_;
    const std::string token_;
    int64_t playerId_ = 0;
    /// On the steady clock.
    std::optional<double> purchaseSince_;
    std::vector<std::unique_ptr<Friend>> friends_;
};

/// The missions of the sample player, which cover all kinds of pay, restrictions and states.
std::vector<ToClient::MissionStatus> SampleMissions();

}  // namespace Vornholt::Dev
