/*
 * Runs a lobby and a game server for a test and lets it kill, restart or restore them. The
 * constructor starts the lobby first and reads its ports, then starts the game server with a
 * configuration made for the lobby's core port. The same ports join the settings for later starts,
 * so players and game server find the new lobby where the old one was.
 */
#include "play/online_world.h"

#include <gtest/gtest.h>
#include <sqlite3.h>

#include <filesystem>

namespace Vornholt::Game::Client {

namespace {

// The process id keeps test programs that run side by side apart, the counter the worlds within
// one of them: the third world of process 812 gets "online-812-3.db".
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
      lobbySettings_(With(lobbySettings, AccountFile)),
      lobby_(lobbySettings_),
      port_(lobby_->AgentPort()),
      gameServerConfiguration_(Server::GameServerProcess::ConfigurationFor(lobby_->CorePort())) {
    RestartGameServer();
    // The first lobby has started without these two, so they can be read from it and fixed for its
    // successors.
    lobbySettings_.push_back("--AgentPort=" + std::to_string(port_));
    lobbySettings_.push_back("--CorePort=" + std::to_string(lobby_->CorePort()));
}

void OnlineWorld::StartLobby() { lobby_.emplace(lobbySettings_); }

void OnlineWorld::RestoreLobbyFromACopy() {
    const std::string copy = AccountFile + ".copy";
    sqlite3* reader = nullptr;
    EXPECT_EQ(sqlite3_open_v2(AccountFile.c_str(), &reader, SQLITE_OPEN_READONLY, nullptr), SQLITE_OK);
    // Gives one complete file although the lobby may be writing. SQLite refuses a target that has
    // content, so the rename below also frees the name for another call.
    EXPECT_EQ(sqlite3_exec(reader, ("VACUUM INTO '" + copy + "'").c_str(), nullptr, nullptr, nullptr), SQLITE_OK);
    sqlite3_close(reader);
    KillLobby();
    // These belong to the old database; SQLite must not find them beside the copy.
    for (const char* rest : {"-wal", "-shm"}) std::filesystem::remove(AccountFile + rest);
    std::filesystem::rename(copy, AccountFile);
    StartLobby();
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
