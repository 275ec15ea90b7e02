#pragma once

#include "support/match/program_process.h"

// Several players in one test. Each has a process of his own, in which a `TestPlayer` plays on in real time and obeys:
//
//     const LobbyProcess lobby({"--FreeTanks=all"});
//     PlayerProcess ann(lobby.AgentPort()), ben(lobby.AgentPort());  // both go to the main screen
//     ben.Do("Tap FriendsButton", "Tap AddFriendButton", "Tap SearchField", "Type Ann", "WaitForText Ann.1001");
//     ben.Do("Picture found");                                       // drawn when PICTURES names a folder
//     EXPECT_EQ(ann.Do("TextOf ProfileLevel"), "1");
//
// `player_process.cpp` lists all commands.
namespace Vornholt::Game::Client {

class PlayerProcess : public ProgramProcess {
public:
    explicit PlayerProcess(int32_t lobbyPort) : PlayerProcess(lobbyPort, Connection()) {}
    ~PlayerProcess();

    /// Returns the last command's answer. One that fails throws, with what was on the screen.
    std::string Do(const std::string& command);
    std::string Do(const std::string& command, const auto&... more) {
        Do(command);
        return Do(more...);
    }

private:
    struct Connection {
        Connection();
        int Own = -1, Other = -1;
    };
    PlayerProcess(int32_t lobbyPort, Connection connection);

    const int connection_;
};

}  // namespace Vornholt::Game::Client
