/*
 * Builds the parts of the lobby and drives them from `Step`, which the owner has to call again and
 * again.
 */
#include "dev/devlobby/dev_lobby.h"

#include "dev/devlobby/account_store.h"
#include "dev/devlobby/catalogue.h"
#include "dev/devlobby/lobby_agent.h"
#include "dev/devlobby/match_maker.h"
#include "engine/services/device.h"

namespace Vornholt::Dev {

// Members are made in this order and destroyed in reverse. `Settings` must stay first and `Agent`
// last, since each part is handed earlier ones.
struct DevLobby::Parts {
    DevLobbySettings Settings;
    Catalogue Records = Catalogue::Load();
    AccountStore Accounts{Settings.DataFile};
    Sessions Clients{Settings};
    MatchMaker Matches{Settings, Records, Accounts, Clients};
    LobbyAgent Agent{Settings, Records, Accounts, Clients, Matches};

    explicit Parts(DevLobbySettings settings) : Settings(std::move(settings)) {}
};

DevLobby::DevLobby(DevLobbySettings settings) {
    // Must be settled before `Parts` is made, because `Accounts` takes the path in its
    // initializer.
    if (settings.DataFile.empty()) settings.DataFile = Engine::Device::Current().PersistentDataFolder + "/devlobby.db";
    parts_ = std::make_unique<Parts>(std::move(settings));
}

// Stands here because `Parts` is incomplete in the header.
DevLobby::~DevLobby() = default;

void DevLobby::Step() {
    parts_->Clients.Step();
    parts_->Matches.Step();
    // Requests may change accounts, so saving follows, and `SendAnswers` comes after the save.
    parts_->Agent.Step();
    parts_->Accounts.Save();
    parts_->Clients.SendAnswers();
}

int32_t DevLobby::AgentPort() const { return parts_->Clients.Port(); }
int32_t DevLobby::CorePort() const { return parts_->Matches.CorePort(); }
size_t DevLobby::RegisteredGameServers() const { return parts_->Matches.RegisteredGameServers(); }
size_t DevLobby::ConnectedClients() const { return parts_->Clients.Count(); }
DevLobbySettings& DevLobby::Settings() { return parts_->Settings; }
AccountStore& DevLobby::Accounts() { return parts_->Accounts; }

}  // namespace Vornholt::Dev
