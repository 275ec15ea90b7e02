// The player follows the guided tutorials of the lobby, tapping what they show him.
#include <gmock/gmock.h>

#include "client/context/cached_prefs.h"
#include "dev/devlobby/account_store.h"
#include "engine/core/scene_object.h"
#include "protocol/lobby/tanks.h"
#include "support/player/lobby_player.h"
#include "ui/lobby/screen_helpers.h"

namespace Vornholt::UI {
namespace {

using Prefs = CachedPrefs::Lobby;

class GuidedTutorials : public testing::Test {
protected:
    /// The player leaves and comes back as somebody whom this tutorial still awaits.
    void ReturnAsNewcomer(const auto& completed, const std::function<void(Dev::Account&)>& arrange) {
        completed.Set(false);
        player.Quit();
        arrange(player.Account());
        player.EnterLobby();
    }

    static bool IsRunning() { return !Context().HighlightManager.IsHighlightQueueEmpty(); }
    static bool HoldsBackKey() {
        const ClientContext& context = Context();
        return context.PlayerLevel2TutorialRunning || context.TankLevel2TutorialRunning ||
               context.PlayerLevel4TutorialRunning || context.TankLevel6TutorialRunning;
    }

    void LookAtStep() {
        player.WaitUntil([this] { return player.Sees("TutorialNarration") || player.Sees("Hole"); }, 5,
                         "the next step");
        player.Wait(0.5f);
        player.Picture(Engine::Format("{0}_{1:00}", name, ++step));
    }
    /// Does what the next steps ask for.
    void Follow(int steps) {
        for (const int last = step + steps; step < last;) {
            LookAtStep();
            player.Tap(player.Sees("Hole") ? "Hole" : "TutorialNarration");
        }
    }
    void ExpectOver() {
        EXPECT_FALSE(IsRunning());
        EXPECT_FALSE(HoldsBackKey());
    }
    void ExpectNoRepetition() {
        player.Quit();
        player.EnterLobby();
        player.Wait(1);
        EXPECT_FALSE(IsRunning());
    }

    LobbyPlayer player;
    std::string name = "tutorial";
    int step = 0;
};

TEST_F(GuidedTutorials, AfterTheFirstVictoryTheWayLeadsIntoTheNextMatch) {
    name = "player_level_2";
    Prefs::TriggerPlayerLevel2Tutorial.Set(true);
    ReturnAsNewcomer(Prefs::CompletedPlayerLevel2Tutorial, [](auto&) {});
    Follow(3);
    ExpectOver();
    EXPECT_TRUE(Prefs::CompletedPlayerLevel2Tutorial());
    EXPECT_FALSE(Prefs::TriggerPlayerLevel2Tutorial());
    player.WaitUntil([] { return Context().MatchMakeRequest != nullptr; }, 5, "the request for a match");
}

TEST_F(GuidedTutorials, TheFirstBetterSkillCostsNothing) {
    name = "tank_level_2";
    ReturnAsNewcomer(Prefs::CompletedTankLevel2Tutorial,
                     [](Dev::Account& account) { account.EditTank("Tank024").Experience.Level = 1; });
    const int32_t battlePoints = player.Account().BattlePoints;
    Follow(7);
    LookAtStep();
    player.Tap("Hole");  // his finger meets the gap between two skills, which leads nowhere
    player.TapAt(player.PlaceOf(player.WaitFor("SkillsHighlightTarget/Skill")));
    Follow(5);
    ExpectOver();
    player.WaitFor("MainScreen");
    EXPECT_THAT(player.Account().TankOf("Tank024").SkillLevels, testing::UnorderedElementsAre(1, 0, 0, 0));
    EXPECT_EQ(player.Account().BattlePoints, battlePoints);
    ExpectNoRepetition();
}

TEST_F(GuidedTutorials, TheFirstModuleIsInstalled) {
    name = "tank_level_6";
    ReturnAsNewcomer(Prefs::CompletedTankLevel6Tutorial,
                     [](Dev::Account& account) { account.EditTank("Tank024").Experience.Level = 3; });
    const int32_t battlePoints = player.Account().BattlePoints;
    Follow(17);
    ExpectOver();
    player.WaitFor("RemoveModuleButton");
    EXPECT_FALSE(player.Account().FindDrone("Tank024", 0)->ModuleIds.at(0).empty());
    EXPECT_EQ(player.Account().BattlePoints, battlePoints);
    ExpectNoRepetition();
}

}  // namespace
}  // namespace Vornholt::UI
