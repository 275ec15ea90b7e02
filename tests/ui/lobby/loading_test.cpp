/*
 * Covers the two scenes that bridge a change of place: `MapLoader` on the way into a match and
 * `LobbyLoader` on the way back. Where only seats and countdown matter, a player is logged in
 * directly and a made-up match response is put into the client's data. The other tests use a real
 * lobby, which some of them stop midway to see where the player ends up. The response has to be in
 * place before the view model or the scene is created.
 */
#include "engine/audio/audio_source.h"
#include "engine/core/scene_object.h"
#include "engine/core/scenes.h"
#include "protocol/lobby/match_making.h"
#include "support/player/lobby_player.h"
#include "ui/hud/match_loading_screen.h"

namespace Vornholt::UI {
namespace {

using Common::Team;

// Empty seats are kept as empty names, so the length of the list is the number of seats unless
// `onlyReady` is set.
std::vector<std::string> NamesOf(const PlayerSlots& slots, bool onlyReady = false) {
    std::vector<std::string> names;
    for (const auto& slot : slots)
        if (!onlyReady || slot->Ready) names.push_back(slot->Name);
    return names;
}

/// As if the lobby had found these players. The one without name is the player himself.
void Match(const std::vector<std::pair<std::string, Team>>& players) {
    // The player must be logged in already, because an empty name is replaced by his full
    // username. Eight needed players make four seats on each side.
    DataContext& data = ClientContext::Current().DataContext;
    const auto match = std::make_shared<FromLobby::MatchMakeResponse>();
    match->GameMode = Common::GameMode::NormalPvp;
    match->NeededPlayers = 8;
    for (const auto& [name, team] : players)
        match->MatchedPlayers.push_back({name.empty() ? data.FullUsername() : name, "Tank002", 3, team});
    data.MatchMakeResponse.Set(match);
}

TEST(MatchLoading, SeatsThePlayerFirstAndFourOnEachSide) {
    TestPlayer player;
    player.LogInDirectly();
    // The player comes third in the list and belongs to Team02. He must still get the first seat,
    // and his team must become `Players` whatever its number. D is the fifth of that team and
    // finds no seat.
    Match({{"A", Team::Team02},
           {"X", Team::Team01},
           {"", Team::Team02},
           {"B", Team::Team02},
           {"C", Team::Team02},
           {"D", Team::Team02},
           {"B", Team::Team01}});
    MapLoaderViewModel teams;
    EXPECT_EQ(NamesOf(teams.Players), (std::vector<std::string>{"Guest.1001", "A", "B", "C"}));
    EXPECT_EQ(NamesOf(teams.EnemyPlayers), (std::vector<std::string>{"X", "B", "", ""}));

    // The empty name must not mark a vacant seat as ready, and D has no seat to mark. B sits on
    // both sides, and only the one in the player's own team is marked.
    for (const char* name : {"", "D", "B", "X"}) teams.SetPlayerLoaded(name);
    EXPECT_EQ(NamesOf(teams.Players, true), std::vector<std::string>{"B"});
    EXPECT_EQ(NamesOf(teams.EnemyPlayers, true), std::vector<std::string>{"X"});
}

TEST(MatchLoading, CountsDownToTheStartAndThenRemovesItself) {
    TestPlayer player;
    player.LogInDirectly();
    Match({{"", Team::Team01}, {"Ada.1002", Team::Team01}, {"Grace.1003", Team::Team02}, {"Linus.1004", Team::Team02}});
    const auto load = Engine::Scenes::Load("MapLoader");
    // Before its first frame, so that it loads no map.
    const auto loaded =
        load->Completed.Subscribe([] { SceneObject::FindComponent<MatchLoadingScreen>()->SetMatchStartTime(5, 30); });
    player.Wait(10.7f);
    auto& screen = *SceneObject::FindComponent<MatchLoadingScreen>();
    screen.SetPlayerLoaded("Grace.1003");
    player.WaitFor("EnemyTeam/Ready");
    EXPECT_NE(player.TextOf("Countdown").find("14"), std::string::npos) << player.TextOf("Countdown");
    player.Picture("loading_match");
    player.Wait(15);
    EXPECT_EQ(player.TextOf("Countdown"), "");

    screen.SetMatchStartTime(0, 60);
    // Closing wins over the countdown: the text vanishes although a minute was left.
    screen.Close();  // all have come
    player.Wait(0.1f);
    EXPECT_EQ(player.TextOf("Countdown"), "");
    player.WaitUntil([] { return !Engine::Scenes::IsLoaded("MapLoader"); }, 2);
}

TEST(MatchLoading, NeitherTheBackKeyNorALostLobbyKeepsThePlayerFromHisMatch) {
    LobbyPlayer player;
    player.Lobby().Settings().TeamSize = 1;
    player.Tap("PlayButton");
    player.WaitUntil([] { return ClientContext::Current().IsInRunningMatch; });
    player.PressKey("Escape");
    // The error has to be announced before the lobby is stopped, since stopping it is what causes
    // the error.
    player.ExpectError("LobbyClientDriver");
    player.StopLobby();
    player.WaitForOwnTank();
}

TEST(MatchLoading, ALobbyLostBeforeTheMapBeginsToLoadLeavesNoDeadEnd) {
    LobbyPlayer player;
    player.Lobby().Settings().TeamSize = 1;
    player.Tap("PlayButton");
    // Stops the lobby earlier than the test above, which waits until the match counts as running.
    // Here the player must fall back to the launcher and be able to enter a new lobby from there.
    player.WaitForScene("MapLoader");
    player.ExpectError("LobbyClientDriver");
    player.StopLobby();
    player.WaitForScene("ClientLauncher");
    player.StartLobby();
    player.EnterLobby();
    player.WaitFor("MainScreen");
}

TEST(LobbyLoading, TheMusicOfTheLobbyBeginsMeanwhileAndGoesOn) {
    LobbyPlayer player;
    Destroy(SceneObject::Find("LobbyMusic"));  // as on the way to a match
    Engine::Scenes::Load("LobbyLoader");
    player.Wait(0.25f);
    const SceneObject* object = SceneObject::Find("LobbyMusic");
    ASSERT_TRUE(object);
    // Held as a Ref, so that the last check can tell whether this very source has outlived the
    // loading scene. A new one started in its place would not do.
    const Ref<Engine::AudioSource> music = object->GetComponent<Engine::AudioSource>();
    EXPECT_GT(music->Hear().Left, 0);
    player.WaitUntil([] { return !Engine::Scenes::IsLoaded("LobbyLoader"); });
    player.Wait(0.25f);
    EXPECT_TRUE(music && music->IsPlaying());
}

TEST(LobbyLoading, WithoutALobbyItLeadsToTheLauncher) {
    LobbyPlayer player;
    // As if he came from a match. The flag must be cleared when he lands in the launcher.
    ClientContext::Current().IsInRunningMatch = true;
    Engine::Scenes::Load("LobbyLoader");
    player.Wait(0.25f);
    player.Picture("loading_lobby");
    player.ExpectError("LobbyClientDriver");
    player.StopLobby();
    player.WaitForScene("ClientLauncher");
    EXPECT_FALSE(ClientContext::Current().IsInRunningMatch);
}

}  // namespace
}  // namespace Vornholt::UI
