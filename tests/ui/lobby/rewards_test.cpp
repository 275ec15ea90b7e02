#include "engine/core/scene_object.h"
#include "engine/services/device.h"
#include "engine/services/phone.h"
#include "engine/ui/slider.h"
#include "nls/nls_adapter.h"
#include "nls/static_string_resource.h"
#include "protocol/lobby/account_information.h"
#include "protocol/lobby/profile.h"
#include "support/player/lobby_player.h"
#include "ui/framework/screen_table.h"
#include "ui/lobby/rewards/badge_view_model.h"
#include "ui/lobby/rewards/match_reward_animation_controller.h"
#include "ui/lobby/rewards/mission_summary.h"
#include "ui/lobby/rewards/reward_item_view_model.h"
#include "ui/lobby/rewards/reward_pop_ups.h"

namespace Vornholt::UI {
namespace {

using Common::RewardTitle;
using Common::RewardType;

Dev::FromServer::PlayerResult Victory(int64_t experience, int64_t profilePoints = 120) {
    Dev::FromServer::PlayerResult result;
    result.PlayerState = Common::MatchPlayerState::Won;
    result.Kills = 7;
    result.MissionResults.DamageDealt = 9000;
    result.MissionResults.TowersDestroyed = 2;
    result.GainedExperiencePoints = experience;
    result.GainedBattlePoints = 340;
    result.GainedProfilePoints = profilePoints;
    result.GainedComponentIds = {{"ComponentTier01Variant01", 1}};
    for (const RewardTitle title : {RewardTitle::MatchPlayed, RewardTitle::MatchWon, RewardTitle::FirstStrike,
                                    RewardTitle::MostDamageDealt, RewardTitle::TankKills}) {
        result.RewardList.push_back({.RewardTitleId = title, .XPPoints = 21, .BPPoints = 53, .GenericCounter = 7});
    }
    return result;
}

float ValueOf(TestPlayer& player, std::string_view bar) {
    return player.WaitFor(bar).GetComponent<Engine::Slider>()->Value();
}

/// Makes his first mission one that a single match completes.
void GiveEasyMission(LobbyPlayer& player) {
    Dev::Reward& reward = player.Account().Rewards.front();
    reward.Mission = {0, 1, Common::MissionMode::Any, Common::TankRole::Any, Common::MissionType::MatchesPlayed};
    reward.EarnedAt.reset();
}

TEST(RewardScreen, CountsUpWhatWasBookedAndStopsAtEachNewLevel) {
    LobbyPlayer player;
    player.SkipToResult(Victory(1080));  // 300 and 600 for two levels, and a fifth of the third
    for (const char* level : {"2", "3"}) {
        player.WaitFor("LevelUpOverlay");
        player.Wait(0.5f);
        EXPECT_EQ(player.TextOf("TankLevel"), level);
        player.Picture("tank_level_up");
        player.Tap("LevelUpOverlay");
    }
    player.WaitUntil([&] { return !player.Sees("SkipButton"); });
    player.Picture("match_reward");

    EXPECT_TRUE(player.Sees("Victory"));
    EXPECT_EQ(player.TextOf("Experience/Number"), "+1,080");
    EXPECT_EQ(player.TextOf("Gains/BattlePoints/Number"), "+340");
    EXPECT_FLOAT_EQ(ValueOf(player, "ExperienceBar"), 0.2f);
    EXPECT_EQ(player.WaitFor("Badges").Children().size(), 4);
    EXPECT_EQ(player.TextOf("ComponentGroup"), "1× Armor Plate 1");

    player.Tap("BadgeButton");
    EXPECT_NE(player.TextOf("BadgeInfo").find("53"), std::string::npos);
    player.Picture("badge_info");
    player.Tap("BadgeInfo");
    EXPECT_FALSE(player.Sees("BadgeInfo"));
}

TEST(RewardScreen, ASkipShowsOnlyTheLastLevelAndAllElseAtOnce) {
    LobbyPlayer player;
    player.SkipToResult(Victory(1080));
    player.Tap("SkipButton");
    player.Tap("LevelUpOverlay");
    player.Wait(0.1f);
    EXPECT_EQ(player.TextOf("TankLevel"), "3");
    EXPECT_EQ(player.TextOf("ComponentGroup"), "1× Armor Plate 1");
    player.Wait(3);
    EXPECT_FALSE(player.Sees("LevelUpOverlay"));
}

TEST(RewardScreen, ANewLevelTellsWhatItUnlocks) {
    LobbyPlayer player;
    player.SkipToResult(Victory(0));
    player.Tap("SkipButton");
    const int32_t droneLevel = ClientContext::Current().AbilityPointsCalculator()->DroneLevelThresholds.at(1);
    ClientContext::Current().DataContext.GlobalServerData->ComponentTankLevelRequirements = {0, 1};
    const struct {
        int32_t Level;
        std::string Unlocked;
    } cases[] = {{1, "Tier 1 components"}, {droneLevel, "Drone module slot 2"}, {14, ""}, {15, "design"}};
    for (const auto& [level, unlocked] : cases) {
        MatchRewardAnimationController::Current().LevelUpOverlay.Show("Tank024", level);
        player.Wait(0.5f);
        player.Picture("tank_level_" + std::to_string(level));
        EXPECT_TRUE(player.Reads(unlocked)) << player.TextOf("LevelUpOverlay");
        EXPECT_EQ(player.Sees("Unlocked") || player.Sees("Design"), !unlocked.empty()) << level;
        player.Tap("LevelUpOverlay");
    }
}

TEST(RewardScreen, TheBoostIsBoughtOnlyAfterAYes) {
    LobbyPlayer player;
    player.SkipToResult(Victory(120));
    const int32_t before = player.Account().BraskPoints;
    player.Tap("SkipButton");
    player.Tap("BoostButton");
    player.Tap("CancelButton");
    player.Tap("BoostButton");
    EXPECT_EQ(player.Account().BraskPoints, before);
    player.TapTwice("OkButton");
    player.Wait(2);
    player.Picture("boosted");

    EXPECT_EQ(player.Account().BraskPoints, before - 25);
    EXPECT_EQ(player.TextOf("Experience/Number"), "+180");
    EXPECT_FLOAT_EQ(ValueOf(player, "ExperienceBar"), 0.4f);
    EXPECT_FLOAT_EQ(ValueOf(player, "BoostBar"), 0.6f);
    EXPECT_FALSE(player.Sees("BoostButton"));
}

TEST(RewardScreen, BearsAResultWithoutTankMissionsOrRatingRequest) {
    LobbyPlayer player;
    const auto match = std::make_shared<FromLobby::MatchFinished>();
    match->GameMode = Common::GameMode::Solo;
    match->Result = FromLobby::MatchFinishedResult::Defeat;
    match->GainedExperiencePoints = 100;
    match->GainedComponentIds = {{"Unknown", 1}};
    ClientContext::Current().DataContext.MatchFinished.Set(match);
    player.WaitFor("Defeat");
    player.Wait(2);
    EXPECT_FALSE(player.Sees("Badges"));
    player.Tap("CollectButton");
    player.WaitFor("MainScreen");
}

TEST(RewardScreen, OnAPhoneTheQuestionForARatingFollows) {
    LobbyPlayer player;
    player.SkipToResult(Victory(100));
    ClientContext::Current().DataContext.MatchFinished->StoreRatingRequest = {true, 1};
    player.Tap("SkipButton");
    const auto platform = std::exchange(Engine::Device::Current().Platform, Engine::RuntimePlatform::Android);
    player.Tap("CollectButton");
    Engine::Device::Current().Platform = platform;
    player.Wait(0.2f);
    player.Picture("rating");
    player.Tap("RateNowButton");
    EXPECT_TRUE(Engine::PhoneServices::Current().Calls().back().starts_with("OpenStorePage"));
    player.Tap("ContinueButton");
}

TEST(Missions, OneThatAMatchHasCompletedIsClaimedAndBringsAnActivityReward) {
    LobbyPlayer player;
    GiveEasyMission(player);
    player.SkipToResult(Victory(100));
    player.Tap("SkipButton");
    player.Tap("CollectButton");
    player.WaitFor("MissionProgressScreen");
    EXPECT_FALSE(player.Sees("Completed"));
    player.WaitFor("Completed");
    player.Picture("mission_progress");
    player.Tap("ContinueButton");

    player.WaitFor("MissionsButton/Mark");
    player.Tap("MissionsButton");
    player.WaitFor("ClaimButton");
    player.Picture("missions");
    player.Tap("ClaimButton");
    player.WaitFor("DailyActivity/Reached");
    player.Picture("missions_claimed");
    EXPECT_TRUE(player.Account().Rewards.front().Claimed);

    player.PressKey("Escape");
    const int32_t before = player.Account().BattlePoints;
    player.Tap("RewardsButton");
    player.WaitFor("ClaimButton");
    player.Picture("rewards");
    NLS::NLSAdapter::LocalizationManager().SetPrimaryLanguageCode("ru");
    EXPECT_TRUE(player.Reads(StaticStringResource::ActivityRewardTitle()));
    player.Tap("ClaimButton");
    player.WaitFor("Nothing");
    EXPECT_GT(player.Account().BattlePoints, before);
    player.PressKey("Escape");
    player.WaitFor("MainScreen");
    EXPECT_FALSE(player.Sees("RewardsButton/Mark"));
}

TEST(Missions, NameWhatIsToBeDestroyed) {
    using enum Common::MissionType;
    const std::pair<Common::MissionType, const char*> cases[] = {
        {TowersDestroyed, "Destroy towers"},       {MarchingCreepsDestroyed, "Destroy crawlers"},
        {SentinelsDestroyed, "Destroy sentinels"}, {MaraudersDestroyed, "Destroy marauders"},
        {ReaperDestroyed, "Destroy the Reaper"},
    };
    LobbyPlayer player;
    for (const auto& [type, name] : cases) {
        FromLobby::MissionStatus mission;
        mission.MissionType = type;
        EXPECT_EQ(MissionSummaryOf(mission), name);
    }
}

TEST(Missions, WhatTheClientDoesNotKnowIsLoggedAndLeavesTheScreenUsable) {
    LobbyPlayer player;
    auto& rewards = player.Account().Rewards;
    rewards[0].Mission->MissionType = Common::MissionType::None;
    rewards[0].Entries = {};
    rewards[1].Entries = {{RewardType::Tanks, "Tank001", 1}};
    rewards[2].Entries = {{RewardType::Components, "Gold", 1}};
    player.ExpectError("Unexpected");
    player.Tap("MissionsButton");
    player.WaitFor("DailyActivity");
    EXPECT_GE(player.ErrorsWith("Unexpected"), 3) << "rows are read again at each refresh";
    player.Tap("NavigationBackButton");
    player.WaitFor("MainScreen");
}

TEST(Missions, LeavingBeforeTheAnswerEndsTheWait) {
    LobbyPlayer player;
    OpenScreen(ScreenId::MissionScreen)->Execute();
    ClientContext::Current().ScreenSwitcher->Back();
    EXPECT_FALSE(ClientContext::Current().PopUpManager->GetActivePopup());
}

TEST(ProfileLevel, ANewOneIsCelebratedOnceOnTheMainScreen) {
    LobbyPlayer player;
    player.SkipToResult(Victory(100, 450));
    player.CollectRewards();
    player.Wait(0.2f);
    EXPECT_EQ(player.TextOf("ProfileLevel"), "1");
    player.WaitFor("PlayerLevelUp");
    player.Wait(1);
    player.Picture("profile_level_up");
    EXPECT_EQ(player.TextOf("NewProfileLevel"), "2");
    EXPECT_TRUE(player.Sees("RewardItem"));
    EXPECT_FLOAT_EQ(ValueOf(player, "ProfileBar"), 25);
    player.Tap("PlayerLevelUp");
    player.Tap("FriendsButton");
    player.Tap("NavigationBackButton");
    player.Wait(2);
    EXPECT_FALSE(player.Sees("PlayerLevelUp"));
}

TEST(ProfileLevel, TheHighestOneLeavesTheBarFull) {
    LobbyPlayer player;
    player.Account().Profile = {Dev::MaxProfileLevel - 1, Dev::PointsForProfileLevel(Dev::MaxProfileLevel - 1) - 20};
    player.SkipToResult(Victory(100, 120));
    player.CollectRewards();
    player.WaitFor("PlayerLevelUp");
    player.Wait(1);
    EXPECT_FLOAT_EQ(ValueOf(player, "ProfileBar"), 100);
}

TEST(ProfileLevel, ANewOneHoldsWhenThePlayerLeavesInMidAnimation) {
    LobbyPlayer player;
    player.SkipToResult(Victory(100, 450));
    player.CollectRewards();
    player.Wait(0.1f);
    player.Tap("FriendsButton");
    player.Wait(0.2f);
    EXPECT_EQ(ClientContext::Current().DataContext.ProfileLevel->Level, 1);
}

TEST(SupplyDrop, GreetsANewPlayerWithTheFirstOfSevenGifts) {
    TestPlayer player;
    player.Start();
    player.WaitFor("SupplyDrop");
    player.Wait(0.5f);
    player.Picture("supply_drop");
    EXPECT_NE(player.TextOf("SupplyDrop").find("1d"), std::string::npos);
    player.Tap("SupplyDropCloseButton");
    player.Wait(1);
    EXPECT_FALSE(player.Sees("SupplyDrop"));
    EXPECT_GT(player.Lobby().Accounts().Get(1).BattlePoints, player.Lobby().Settings().StartBattlePoints);
}

TEST(SupplyDrop, WaitsForTheMainScreenAfterAMatchAndTheNewLevelForItsEnd) {
    LobbyPlayer player;
    player.SkipToResult(Victory(100, 450));
    auto& rewards = Data().RewardStatus->AccountRewards;
    std::ranges::find(rewards, Common::RewardClass::RookieBonus, &FromLobby::RewardStatus::AccountReward::Class)
        ->Claimed = false;
    player.CollectRewards();
    player.WaitFor("SupplyDrop");
    player.Wait(3);  // the bar is full
    player.Tap("SupplyDropCloseButton");
    player.WaitFor("PlayerLevelUp");
}

TEST(RewardRanks, MarksThePlayersOwnRanks) {
    LobbyPlayer player;
    const auto popUp = std::make_shared<RewardRanksPopupViewModel>();
    popUp->Title = "Season 3";
    for (const char* ranks : {"1", "2 - 10"}) {
        RewardRankItemViewModel& row = *popUp->RewardRanks.emplace_back(std::make_shared<RewardRankItemViewModel>());
        row.RanksText = ranks;
        row.BattlePointsRewardText = "500";
        row.HasHighlight = popUp->RewardRanks.size() == 2;
    }
    EXPECT_FALSE(ShowRewardRanksCommand(nullptr)->CanExecute());
    ShowRewardRanksCommand(popUp)->Execute();
    EXPECT_EQ(player.WaitFor("Chosen").Parent()->SiblingIndex(), 1);
    player.Picture("reward_ranks");
    player.Tap("CloseButton");
}

TEST(RewardItem, TellsItsQuantityByItsKind) {
    const struct {
        RewardType Type;
        const char* Id;
        int32_t Quantity;
        const char* Text;
    } cases[] = {
        {RewardType::BattlePoints, "", 0, "0"},
        {RewardType::Components, "ComponentTier01Variant01", 3, "x3"},
        {RewardType::Components, "Unknown", 3, ""},
        {RewardType::PremiumDays, "PremiumSubscription12Hours", 2, "24h"},
        {RewardType::PremiumDays, "PremiumSubscription180Days", 1, "180d"},
        {RewardType::PremiumDays, "Unknown", 1, ""},
        {RewardType::ProfilePoints, "", 5, ""},
        {RewardType::Tanks, "Tank001", 5, ""},
    };
    TestPlayer player;
    player.LogInDirectly();
    for (const auto& [type, id, quantity, text] : cases)
        EXPECT_EQ(RewardItemViewModel(type, id, quantity).QuantityText(), text) << id;
}

TEST(RewardItem, SpeaksThePlayersLanguage) {
    const struct {
        RewardType Type;
        const char *Id, *Name, *Description;
    } cases[] = {
        {RewardType::Components, "ComponentTier01Variant01", "Бронепластина 1", "БРОНЯ"},
        {RewardType::Supplies, "Supply001", "Аварийный щит", "меньше урона"},
        {RewardType::Tanks, "Tank001", "Кислота", "Парит"},
        {RewardType::DroneModels, "DroneModel001", "Корректировщик", "спутник"},
        {RewardType::TankDesigns, "Tank002Tier02Design01", "Бык (окраска)", "магазине"},
        {RewardType::BattlePoints, "", "Боевые очки: 5", "Боевые очки: 5"},
    };
    TestPlayer player;
    player.LogInDirectly();
    NLS::NLSAdapter::LocalizationManager().SetPrimaryLanguageCode("ru");
    for (const auto& [type, id, name, description] : cases) {
        const RewardItemViewModel item(type, id, 5);
        EXPECT_EQ(item.NameString(), name);
        EXPECT_NE(item.DescriptionString().find(description), std::string::npos) << item.DescriptionString();
    }
}

TEST(Badges, FollowTitleAndCount) {
    const struct {
        RewardTitle Title;
        int32_t Count;
        BadgeType Badge;
    } cases[] = {
        {RewardTitle::TankKills, 2, BadgeType::None},        {RewardTitle::TankKills, 3, BadgeType::KillsBronze},
        {RewardTitle::TankKills, 9, BadgeType::KillsSilver}, {RewardTitle::TankKills, 10, BadgeType::KillsGold},
        {RewardTitle::TripleKills, 1, BadgeType::None},      {RewardTitle::MatchWon, 0, BadgeType::VictorySilver},
    };
    for (const auto& [title, count, badge] : cases)
        EXPECT_EQ(BadgeFor({.RewardTitleId = title, .GenericCounter = count}, {}), badge)
            << Engine::NameOf(title) << count;
    const FromLobby::MatchRewardEntry both[] = {{RewardTitle::MatchWon}, {RewardTitle::SuperiorWin}};
    EXPECT_EQ(BadgeFor(both[0], both), BadgeType::None);
}

TEST(ExperienceBar, WalksThroughTheLevelsAndNeverBeyondThem) {
    const struct {
        int32_t Level;
        int64_t Points, Gained, Boost;
        BarPosition Before, Boosted;
    } cases[] = {
        {1, 150, 50, 25, {1, 0.5f}, {1, 0.875f}}, {2, 0, 250, 400, {0, 0.5f}, {3, 0}},
        {1, 0, 9999, 0, {0, 0}, {1, 0}},      // more than all earlier levels hold
        {7, 0, 100, 20, {2, 0.75f}, {7, 0}},  // a level of which the lobby has told no size
        {15, 50, 20, 20, {15, 1}, {15, 1}},
    };
    for (const auto& row : cases) {
        FromLobby::MatchFinished match;
        match.UpdatedTank = {"Tank024", row.Level, row.Points, 0, {100, 200, 400}};
        match.GainedExperiencePoints = row.Gained;
        match.PostBoostExperiencePoints = row.Boost;
        const ExperienceBar bar = ExperienceBar::Of(match);
        EXPECT_EQ(bar.Before, row.Before) << row.Level;
        EXPECT_EQ(bar.Boosted, row.Boosted) << row.Level;
    }
}

}  // namespace
}  // namespace Vornholt::UI
