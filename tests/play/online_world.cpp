#include "play/online_world.h"

#include <gtest/gtest.h>

namespace Vornholt::Game::Client {

namespace {

std::string NewAccountFile() {
    static int made = 0;
    return testing::TempDir() + "online-" + std::to_string(getpid()) + "-" + std::to_string(++made) + ".db";
}

std::vector<std::string> With(std::vector<std::string> settings, const std::string& accountFile) {
    settings.insert(settings.begin(), {"--DataFile=" + accountFile, "--FreeTanks=all", "--MatchDelaySec=0",
                                       "--PvpWaitSec=0", "--DevelopmentRights=EnableMapDevelopmentMenu"});
    return settings;
}

}  // namespace

OnlineWorld::OnlineWorld(const std::vector<std::string>& lobbySettings)
    : AccountFile(NewAccountFile()),
      Lobby(With(lobbySettings, AccountFile)),
      GameServer(Server::GameServerProcess::ConfigurationFor(Lobby.CorePort()), Server::GameServerProcess::FreePort()) {
}

std::string Rename(PlayerProcess& player, const std::string& name) {
    player.Do("Tap ProfileButton", "Tap ChangeNameButton", "Tap NameField", "Type " + name, "Tap OkButton",
              "WaitForText " + name + ".");
    const std::string fullName = player.Do("TextOf FullUserName");
    player.Do("Tap NavigationBackButton", "WaitFor MainScreen");
    return fullName;
}

void MakeFriends(PlayerProcess& one, PlayerProcess& other, const std::string& nameOfOther) {
    one.Do("Tap FriendsButton", "Tap AddFriendButton", "Tap SearchField", "Type " + nameOfOther, "Tap InviteFriend",
           "WaitFor FriendsManagementScreen");
    other.Do("Tap FriendsButton", "Tap RequestsButton", "Tap Accept", "Tap NavigationBackButton", "WaitFor MainScreen");
    one.Do("WaitForText Online", "Tap NavigationBackButton", "WaitFor MainScreen");
}

}  // namespace Vornholt::Game::Client
