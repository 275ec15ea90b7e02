// The player follows the guided tutorials of the lobby, tapping what they show him.
#include <gmock/gmock.h>

#include "client/context/cached_prefs.h"
#include "dev/devlobby/account_store.h"
#include "engine/core/scene_object.h"
#include "engine/ui/rectangle.h"
#include "protocol/lobby/group.h"
#include "protocol/lobby/profile.h"
#include "protocol/lobby/social.h"
#include "protocol/lobby/tanks.h"
#include "support/player/lobby_player.h"
#include "ui/lobby/screen_helpers.h"

namespace Vornholt::UI {
namespace {

using Prefs = CachedPrefs::Lobby;

// Plays the tutorials step by step. A test usually first makes the player a newcomer again, which
// ends with entering the lobby, where the tutorial starts by itself. It then follows a given
// number of steps and checks that nothing is left running.
class GuidedTutorials : public testing::Test {
protected:
    /// The player leaves and comes back as somebody whom this tutorial still awaits.
    void ReturnAsNewcomer(const auto& completed, const std::function<void(Dev::Account&)>& arrange) {
        // The order matters: the mark is cleared and the account arranged while the player is
        // away, so that entering the lobby finds both already changed. Only on entering is it
        // decided whether a tutorial begins.
        completed.Set(false);
        player.Quit();
        arrange(player.Account());
        player.EnterLobby();
    }

    void ReturnToImproveSkill() {
        ReturnAsNewcomer(Prefs::CompletedTankLevel2Tutorial,
                         [](Dev::Account& account) { account.EditTank("Tank024").Experience.Level = 1; });
    }

    // A tutorial counts as running as long as highlights are queued. The marks read by
    // HoldsBackKey are kept separately, so an end has to clear both.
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
        // The step is counted here and nowhere else. It numbers the pictures from one, as in
        // "tank_level_2_01".
        player.Picture(Engine::Format("{0}_{1:00}", name, ++step));
        for (const char* side : {"Top", "Bottom", "Left", "Right"}) {
            const SceneObject* message = player.Find(Engine::Format("{0}Hint/{0}Box", side));
            // A side without a hint gives null, and then the hole is not waited for. Steps that
            // have only a narration and no hole therefore pass.
            EXPECT_FALSE(message && Overlap(*message, player.WaitFor("Hole"))) << "step " << step;
        }
    }
    static bool Overlap(const SceneObject& one, const SceneObject& other) {
        const auto a = one.GetComponent<Engine::Rectangle>()->WorldCorners();
        const auto b = other.GetComponent<Engine::Rectangle>()->WorldCorners();
        // Corners 0 and 2 lie opposite each other, with the smaller values at 0. Edges that merely
        // touch do not overlap: with 0 to 10 beside 10 to 20, 10 < 10 is false.
        return a[0].X < b[2].X && b[0].X < a[2].X && a[0].Y < b[2].Y && b[0].Y < a[2].Y;
    }
    /// Does what the next steps ask for.
    void Follow(int steps) {
        // The loop has no increment of its own, since LookAtStep raises the step. From step 8,
        // Follow(5) goes on to step 13.
        for (const int last = step + steps; step < last;) {
            LookAtStep();
            // Where both are seen, the hole is tapped, because the highlighted place is what the
            // step asks for.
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
        // Gives a tutorial time to begin. Checked at once, its absence would prove nothing.
        player.Wait(1);
        EXPECT_FALSE(IsRunning());
    }

    void ExpectInterrupted();

    LobbyPlayer player;
    // Begins the names of the pictures, so a test that takes any sets it before its first step.
    std::string name = "tutorial";
    int step = 0;
};

TEST_F(GuidedTutorials, AfterTheFirstVictoryTheWayLeadsIntoTheNextMatch) {
    name = "player_level_2";
    // This tutorial needs a trigger besides not being completed. Both marks are expected to have
    // changed at the end.
    Prefs::TriggerPlayerLevel2Tutorial.Set(true);
    ReturnAsNewcomer(Prefs::CompletedPlayerLevel2Tutorial, [](auto&) {});
    Follow(3);
    ExpectOver();
    EXPECT_TRUE(Prefs::CompletedPlayerLevel2Tutorial());
    EXPECT_FALSE(Prefs::TriggerPlayerLevel2Tutorial());
    player.WaitUntil([] { return Context().MatchMakeRequest != nullptr; }, 5, "the request for a match");
}

TEST_F(GuidedTutorials, ANewLevelIsCelebratedFirst) {
    // The player is away from the main screen when the tutorials are started, so nothing shows
    // until he goes back.
    player.Tap("GarageButton");
    Prefs::TriggerPlayerLevel2Tutorial.Set(true);
    Prefs::CompletedPlayerLevel2Tutorial.Set(false);
    Engine::Require(Data().ProfileLevel).Level = 1;
    const auto levelUp = std::make_shared<FromLobby::ProfileLevelUp>();
    levelUp->NewProfileLevel = 1;
    Data().ProfileLevelUp.Set(levelUp);
    StartLobbyTutorials();
    player.Tap("NavigationBackButton");
    player.WaitFor("PlayerLevelUp");
    player.Wait(0.5f);
    // The celebration has to be tapped away first. Only then may the narration appear.
    EXPECT_FALSE(IsRunning());
    player.Tap("PlayerLevelUp");
    player.WaitFor("TutorialNarration");
}

TEST_F(GuidedTutorials, TheFirstBetterSkillCostsNothing) {
    name = "tank_level_2";
    ReturnToImproveSkill();
    // Read after the account was arranged and before the first step, so that equality at the end
    // means the skill was free.
    const int32_t battlePoints = player.Account().BattlePoints;
    Follow(7);
    LookAtStep();
    player.Tap("Hole");  // his finger meets the gap between two skills, which leads nowhere
    player.TapAt(player.PlaceOf(player.WaitFor("SkillsHighlightTarget/Skill")));
    Follow(5);
    ExpectOver();
    player.WaitFor("MainScreen");
    // Exactly one of the four skills was raised, by one level. Which one does not matter.
    EXPECT_THAT(player.Account().TankOf("Tank024").SkillLevels, testing::UnorderedElementsAre(1, 0, 0, 0));
    EXPECT_EQ(player.Account().BattlePoints, battlePoints);
    ExpectNoRepetition();
}

TEST_F(GuidedTutorials, TheFirstComponentIsBuiltInFromAGift) {
    name = "player_level_4";
    // Chosen before the player enters the lobby again, so the whole tutorial is played in this
    // language.
    CachedPrefs::Language::SelectedLanguageCode.Set("ru");
    ReturnAsNewcomer(Prefs::CompletedPlayerLevel4Tutorial, [](Dev::Account& account) {
        account.Profile.Level = 3;
        account.EditTank("Tank024").Experience.Level = 2;
    });
    Follow(15);
    ExpectOver();
    const auto& fitted = player.Account().FittedComponents;
    ASSERT_EQ(fitted.size(), 1);
    // Joins three ids to compare them at once: the tank, the item "MaterialExtractor" and the
    // component.
    EXPECT_EQ(fitted[0].TankId + fitted[0].ItemId + fitted[0].ComponentId,
              "Tank024MaterialExtractorComponentTier01Variant02");
    // The gift was used up by fitting it, so none is left in store.
    EXPECT_EQ(player.Account().Components.CountOf("ComponentTier01Variant02"), 0);
    ExpectNoRepetition();
}

TEST_F(GuidedTutorials, WhoCannotPayForABetterSkillIsNotLedToIt) {
    // The two values lie on either side of the limit: with 499 points the tutorial does not begin,
    // with 500 it does.
    for (const int32_t battlePoints : {499, 500}) {
        ReturnAsNewcomer(Prefs::CompletedTankLevel2Tutorial, [&](Dev::Account& account) {
            account.EditTank("Tank024").Experience.Level = 1;
            account.BattlePoints = battlePoints;
        });
        player.Wait(1);
        EXPECT_EQ(IsRunning(), battlePoints == 500);
    }
}

/// Also that the newcomer can go on by himself, and that the tutorial comes again at the next visit only.
void GuidedTutorials::ExpectInterrupted() {
    ExpectOver();
    // Expects the player to be still on the screen of the tank's details, where the interrupted
    // tutorial had led him. A failed ASSERT leaves only this method, and the calling test goes on.
    ASSERT_EQ(player.Screen(), ScreenId::TankInventoryDetailScreen);
    // The key works again only if the mark that held it back is cleared.
    player.PressKey("Escape");
    EXPECT_EQ(player.Screen(), ScreenId::TankInventoryScreen);
    Screens().Home();
    StartLobbyTutorials();  // as after a match
    player.Wait(1);
    ExpectOver();
    player.Quit();
    player.EnterLobby();
    player.WaitFor("TutorialNarration");
    EXPECT_TRUE(player.Reads("Behemoth has gained a level"));
}

TEST_F(GuidedTutorials, ARefusedGiftEndsTheTutorialUntilTheNextVisit) {
    player.ExpectError("RequestTutorialGift");
    ReturnToImproveSkill();
    // Done after the player has entered, so the tutorial begins as usual and fails only when it
    // asks for the gift.
    player.Account().TutorialGifts.clear();  // the lobby fails over it
    Follow(7);
    // The refusal comes back from the lobby after the last tap, so the end has to be awaited.
    player.WaitUntil([] { return !IsRunning(); });
    ExpectInterrupted();
}

TEST_F(GuidedTutorials, AClosedPopUpEndsTheTutorialUntilTheNextVisit) {
    ReturnToImproveSkill();
    Follow(7);
    player.TapAt(player.PlaceOf(player.WaitFor("SkillsHighlightTarget/Skill")));
    LookAtStep();
    // Closes the pop-up of the current step without the tap that the tutorial is waiting for.
    Context().PopUpManager->GetActivePopup()->Close();
    player.WaitUntil([] { return !IsRunning(); });
    ExpectInterrupted();
}

TEST_F(GuidedTutorials, WhoJoinsAFriendCanChooseHisTankAtOnce) {
    ReturnToImproveSkill();
    Follow(4);
    FromLobby::HandleInvitationRespose joined;
    joined.InvitationType = Common::InvitationType::Group;
    joined.Result = FromLobby::HandleInvitationRespose::ResultType::Success;
    joined.User = {.Username = "Ann.2", .ActiveGameMode = Common::GameMode::Coop};
    // The answer is handed over as if the player had joined the friend. The choice of a tank must
    // then open at once, and the tutorial must give way to it.
    Social().HandleGroupInvitationResponse(joined);
    player.WaitFor("TankPickingScreen");
    ExpectOver();

    const auto squad = std::make_shared<FromLobby::GroupStatus>();
    // As long as this squad lasts, even a fresh start of the tutorials at home begins none.
    squad->GroupId = Net::Guid{{7}};
    squad->BossGameMode = Common::GameMode::Coop;
    Social().HandleGroupStatusChanged(squad);
    Screens().Home();
    StartLobbyTutorials();
    player.Wait(1);
    ExpectOver();
    // A status without a squad ends it, and the tutorial then comes by itself, without
    // StartLobbyTutorials being called again.
    Social().HandleGroupStatusChanged(std::make_shared<FromLobby::GroupStatus>());
    player.WaitFor("TutorialNarration");
}

TEST_F(GuidedTutorials, ALostLobbyEndsTheTutorialAndAnotherAccountSeesNothingOfIt) {
    ReturnToImproveSkill();
    Follow(4);
    player.ExpectError("LobbyClientDriver");
    const std::string token = CachedPrefs::Authentication::GuestToken();
    // The first round enters as somebody else and must see no tutorial. The second puts the
    // player's own token back, and his unfinished tutorial runs again.
    for (const bool isOther : {true, false}) {
        // Set before the lobby is lost, so that the entry which follows already uses it.
        CachedPrefs::Authentication::SetGuestToken(isOther ? "" : token);
        player.StopLobby();
        player.WaitForScene("ClientLauncher");
        player.StartLobby();
        player.EnterLobby();
        player.Wait(1);
        EXPECT_EQ(IsRunning(), !isOther);
        EXPECT_EQ(HoldsBackKey(), !isOther);
    }
}

// One row for each tank: the language it is played in and the module expected to be fitted.
struct FirstModuleCase {
    const char *TankId, *Language, *ModuleId;
};

class TheFirstModule : public GuidedTutorials, public testing::WithParamInterface<FirstModuleCase> {};

TEST_P(TheFirstModule, SuitsTheRoleOfTheHighestTankAndCostsNothing) {
    const auto& [tankId, language, moduleId] = GetParam();
    name = Engine::Format("{0}_{1}", tankId, language);
    CachedPrefs::Language::SelectedLanguageCode.Set(language);
    ReturnAsNewcomer(Prefs::CompletedTankLevel6Tutorial, [&](Dev::Account& account) {
        // Tank024 stays one level below the tank in question, which is thereby the highest. Where
        // that is Tank024 itself, the later line raises it from 3 to 4.
        account.EditTank("Tank024").Experience.Level = 3;
        account.AddTank(tankId);
        account.EditTank(tankId).Experience.Level = 4;
    });
    const int32_t battlePoints = player.Account().BattlePoints;
    Follow(17);
    ExpectOver();
    player.WaitFor("RemoveModuleButton");
    // The module must sit in the first place of the tank's first drone.
    EXPECT_EQ(player.Account().FindDrone(tankId, 0)->ModuleIds.at(0), moduleId);
    EXPECT_EQ(player.Account().BattlePoints, battlePoints);
    ExpectNoRepetition();
}

INSTANTIATE_TEST_SUITE_P(GuidedTutorials, TheFirstModule,
                         testing::Values(FirstModuleCase{"Tank024", "en", "Module001"},
                                         FirstModuleCase{"Tank006", "en", "Module002"},
                                         FirstModuleCase{"Tank009", "en", "Module002"},
                                         FirstModuleCase{"Tank002", "ru", "Module003"}),
                         [](const auto& test) { return test.param.TankId; });

}  // namespace
}  // namespace Vornholt::UI
