/*
 * Holds both ends of a remote-controlled player. The test's side starts this same program again,
 * filtered to one disabled test, and sends it commands over a socket. The player's side looks up
 * the first word of a command in a table, runs the entry with the rest as its argument, and
 * answers with "+" and a result or "-" and the reason of a failure. Commands and answers alternate
 * strictly. The first failure ends the player, and closing the socket ends it without one.
 */
#include "play/player_process.h"

#include <gtest/gtest.h>
#include <sys/socket.h>

#include <fstream>

#include "engine/core/scene_object.h"
#include "engine/core/text.h"
#include "engine/ui/text.h"
#include "game/client/control/tank_player_controller.h"
#include "play/monkey.h"
#include "play/running_match.h"
#include "support/player/lobby_player.h"

namespace Vornholt::Game::Client {

namespace {

/// Seconds. It outlasts an invitation without answer.
constexpr float patience = 70;

using UI::LobbyPlayer;

using Obeys = std::string (*)(LobbyPlayer&, const std::string& words);

std::string YesOrNo(bool answer) { return answer ? "yes" : "no"; }

/// For the player's functions that take nothing, or one text.
template <auto Function>
std::string Call(LobbyPlayer& player, const std::string& words) {
    // Chosen at compile time. A function that takes nothing ignores the words, so "Quit" and "Quit
    // now" do the same.
    if constexpr (std::is_invocable_v<decltype(Function), LobbyPlayer&>) {
        (player.*Function)();
    } else {
        (player.*Function)(words);
    }
    return {};
}

std::string SideOf(const ClientTank& tank) { return tank.Team() == Match().PlayerTeam() ? "friend" : "enemy"; }

int32_t HullInPercent() { return int32_t(std::ceil(100 * Tank().HullPoints() / Tank().MaxHullPoints())); }

/// None when there is no such button.
SceneObject* FindBeside(const std::string& button, const std::string& words) {
    // Climbs from a text with these words to the nearest ancestor that has such a button below it,
    // which in a list is the text's own row. If no ancestor has one, the next matching text gets
    // its turn.
    for (const Engine::Text* text : SceneObject::FindComponents<Engine::Text>()) {
        if (text->Content().find(words) == std::string::npos) continue;
        for (const SceneObject* row = text->Object()->Parent(); row; row = row->Parent())
            if (SceneObject* found = row->FindDescendant(button)) return found;
    }
    return nullptr;
}

const std::map<std::string, Obeys> playerCommands{
    {"Start", Call<&TestPlayer::Start>},
    {"Quit", Call<&TestPlayer::Quit>},
    {"Kill", Call<&TestPlayer::Kill>},
    {"EnterLobby", Call<&TestPlayer::EnterLobby>},
    {"CollectRewards", Call<&LobbyPlayer::CollectRewards>},
    {"ExpectError", Call<&TestPlayer::ExpectError>},

    {"Tap", Call<&TestPlayer::Tap>},
    {"TapText", Call<&TestPlayer::TapText>},
    /// "BUTTON WORDS": that of a list's row with these words.
    {"TapBeside",
     [](auto& player, auto& words) {
         // Only the first blank divides: "InviteToGroup Annika" taps InviteToGroup in the row with
         // "Annika", and the words may hold more blanks. Without a blank, npos + 1 wraps to 0, and
         // the whole text serves as both.
         const size_t blank = words.find(' ');
         const auto find = [&] { return FindBeside(words.substr(0, blank), words.substr(blank + 1)); };
         player.WaitUntil(find, patience, words);
         player.Wait(0.3f);  // rows slide in
         // Searched again, because the row may have moved or been replaced during the wait.
         player.TapAt(player.PlaceOf(Engine::Require(find())));
         return std::string();
     }},
    {"Type", Call<&TestPlayer::Type>},
    {"Press", [](auto& player, auto& key) { return player.PressKey(key), std::string(); }},
    {"Picture", Call<&TestPlayer::Picture>},

    {"Sees", [](auto& player, auto& name) { return YesOrNo(player.Sees(name)); }},
    {"Reads", [](auto& player, auto& words) { return YesOrNo(player.Reads(words)); }},
    {"TextOf", [](auto& player, auto& name) { return player.TextOf(name); }},
    {"Wait", [](auto& player, auto& seconds) { return player.Wait(std::stof(seconds)), std::string(); }},
    {"WaitFor", [](auto& player, auto& name) { return player.WaitFor(name, patience), std::string(); }},
    {"WaitForText", [](auto& player, auto& words) { return player.WaitForText(words, patience), std::string(); }},
    {"WaitUntilGone",
     [](auto& player, auto& name) {
         player.WaitUntil([&] { return !player.Sees(name); }, patience, "the end of " + name);
         return std::string();
     }},

    /// "SEED SECONDS"
    {"PlayAtRandom",
     [](auto& player, auto& words) {
         int32_t seed = 0;
         float seconds = 0;
         std::istringstream(words) >> seed >> seconds;
         PlayAtRandom(player, seed, seconds);
         return std::string();
     }},

    // In a match
    {"WaitForOwnTank", Call<&LobbyPlayer::WaitForOwnTank>},
    {"WaitForBattle",
     [](auto& player, auto&) {
         player.WaitForOwnTank();
         player.WaitUntil([] { return ClientContext::Current().Phase == Common::ServerMapState::InMatch; }, patience,
                          "the battle");
         return std::string();
     }},
    /// All tanks that he knows of, such as "friend Ann.1001".
    {"Tanks",
     [](auto&, auto&) {
         std::vector<std::string> tanks;
         for (const auto& tank : Match().AllTanks())
             tanks.push_back(SideOf(*tank) + " " + Match().GetPlayerNameById(tank->Owner()));
         // Sorting makes the answer independent of the order in the match, and puts enemies before
         // friends.
         std::ranges::sort(tanks);
         return Engine::Join(", ", tanks);
     }},
    /// To this place of the map, "X Z".
    {"DriveTo",
     [](auto&, auto& place) {
         Vector3 target;
         std::istringstream(place) >> target.X >> target.Z;
         TankPlayerController::Current().MoveToPosition(target, false);
         return std::string();
     }},
    /// Until an enemy's tank is so many metres away.
    {"WaitForEnemy",
     [](auto& player, auto& distance) {
         // Both positions are read anew at each check, since both tanks may be moving.
         const auto isNear = [&](const auto& tank) {
             return SideOf(*tank) == "enemy" && Distance(tank->Position(), Tank().Position()) < std::stof(distance);
         };
         player.WaitUntil([&] { return std::ranges::any_of(Match().AllTanks(), isNear); }, patience, "the enemy");
         return std::string();
     }},
    /// In percent.
    {"Hull", [](auto&, auto&) { return std::to_string(HullInPercent()); }},
    /// Until no more than so many percent are left.
    {"WaitForHull",
     [](auto& player, auto& percent) {
         player.WaitUntil([&] { return HullInPercent() <= std::stoi(percent); }, patience, "hits");
         return std::string();
     }},
    {"WinNow", [](auto&, auto&) { return WinNow(), std::string(); }},
};

/// Empty when the test has gone.
std::string NextCommand(LobbyPlayer& player) {
    // Asks without blocking from within WaitUntil, so that the client plays on between commands.
    // While nothing has come, recv returns -1 and the wait continues without limit. A closed
    // socket gives 0 and thus the empty command that ends the loop. A command must fit into the
    // 4096 bytes.
    std::string command(4096, ' ');
    ssize_t length = -1;
    player.WaitUntil([&] { return (length = recv(STDIN_FILENO, command.data(), command.size(), MSG_DONTWAIT)) >= 0; },
                     INFINITY);
    return command.substr(0, size_t(length));
}

std::string Obey(LobbyPlayer& player, const std::string& command) {
    // Both limits serve commands without words: for "Quit" blank is 4, the name is "Quit", and the
    // rest starts at min(5, 4), which leaves an empty text.
    const size_t blank = std::min(command.find(' '), command.size());
    const auto found = playerCommands.find(command.substr(0, blank));
    if (found == playerCommands.end()) throw std::invalid_argument("There is no such command.");
    return found->second(player, command.substr(std::min(blank + 1, command.size())));
}

/// Begins with whether it has worked.
void Send(const std::string& answer) { send(STDIN_FILENO, answer.data(), answer.size(), MSG_NOSIGNAL); }

/// The other process.
TEST(PlayerProcess, DISABLED_Obeys) try {
    int32_t lobbyPort = 0;
    std::ifstream("lobby-port") >> lobbyPort;
    LobbyPlayer player(lobbyPort);
    for (std::string command; !(command = NextCommand(player)).empty();) {
        const std::string answer = Obey(player, command);
        // Checked before the answer goes out, so a failure turns it into "-". One that happened
        // while the player waited for a command is reported with the next command.
        if (HasFailure()) throw std::runtime_error("The client has logged an error.");
        Send("+" + answer);
    }
} catch (const std::exception& failure) {
    ADD_FAILURE() << failure.what();
    Send(std::string("-") + failure.what());
}

}  // namespace

PlayerProcess::Connection::Connection() {
    // The other process runs one test, and must not take it for another shard's.
    for (const char* name : {"GTEST_TOTAL_SHARDS", "GTEST_SHARD_INDEX"}) unsetenv(name);
    int ends[2];
    // SEQPACKET keeps message boundaries, so one send is one command or answer and needs no length
    // or end mark. CLOEXEC keeps players that are started later from inheriting these ends; such a
    // copy would hide the end of a connection.
    if (socketpair(AF_UNIX, SOCK_SEQPACKET | SOCK_CLOEXEC, 0, ends) != 0)
        throw std::runtime_error("no connection to a player");
    Own = ends[0];
    Other = ends[1];
}

PlayerProcess::PlayerProcess(int32_t lobbyPort, Connection connection)
    : ProgramProcess(std::filesystem::read_symlink("/proc/self/exe").filename(),
                     {"--gtest_also_run_disabled_tests", "--gtest_filter=PlayerProcess.DISABLED_Obeys"},
                     {{"lobby-port", std::to_string(lobbyPort)}}, connection.Other),
      connection_(connection.Own) {
    // The player has its own copy as standard input. If this one stayed open, recv in Do would
    // block for good after the player's death instead of returning 0.
    close(connection.Other);
}

// The player's next recv returns 0, and its loop ends. This happens before the destructor of the
// base class runs.
PlayerProcess::~PlayerProcess() { close(connection_); }

// Blocks until the player has carried out the command. An unknown one, such as "Fly", throws "Fly:
// There is no such command." If the player has died, MSG_NOSIGNAL spares the test a SIGPIPE, the
// answer stays empty, and the error says that the player has gone.
std::string PlayerProcess::Do(const std::string& command) {
    send(connection_, command.data(), command.size(), MSG_NOSIGNAL);
    std::string answer(65536, ' ');
    const ssize_t length = recv(connection_, answer.data(), answer.size(), 0);
    answer.resize(size_t(std::max<ssize_t>(length, 0)));
    if (!answer.starts_with('+'))
        throw std::runtime_error(command + ": " + (answer.empty() ? "The player has gone." : answer.substr(1)));
    return answer.substr(1);
}

}  // namespace Vornholt::Game::Client
