#include "dev/workbench/dev_scenes.h"

#include <algorithm>
#include <array>
#include <filesystem>

#include "client/context/client_context.h"
#include "client/context/navigation.h"
#include "client/context/news.h"
#include "client/context/social/chat_service.h"
#include "client/context/social/social_service.h"
#include "client/developer/dev_panel.h"
#include "dev/devlobby/rules.h"
#include "dev/workbench/examples.h"
#include "dev/workbench/lobby_mock.h"
#include "engine/assets/resources.h"
#include "engine/core/field_table.h"
#include "engine/core/require.h"
#include "engine/core/scene_object.h"
#include "engine/core/scenes.h"
#include "engine/ui/button.h"
#include "game/core/items/permanent_modifier_specification.h"
#include "game/core/loading/cached_resource_loader.h"
#include "net/common/global_statics.h"
#include "nls/nls_string_resource.h"
#include "nls/static_string_resource.h"
#include "protocol/lobby/account_information.h"
#include "protocol/lobby/match_making.h"
#include "protocol/lobby/match_result.h"
#include "protocol/lobby/rewards.h"
#include "ui/framework/presenters.h"
#include "ui/framework/screen_table.h"
#include "ui/lobby/generic_selection.h"
#include "ui/lobby/matchmaking/tank_entry_view_model.h"
#include "ui/lobby/rewards/reward_pop_ups.h"
#include "ui/lobby/shop/purchase.h"
#include "ui/lobby/social/chat_overlay.h"

namespace Vornholt::Dev {

using Common::FilterAttribute;
using Common::GlobalStatics;
using Common::ShopCategory;
using Game::Client::Context;
using Game::Client::Data;
using UI::PopUpId;
using UI::ScreenId;

namespace {

constexpr std::string_view lobby = GlobalStatics::SceneNameLobby, stage = "Workbench", yard = "WorkbenchEffects";

const DevScene* openScene = nullptr;

void Execute(const UI::Command& command) {
    if (!command->CanExecute()) throw std::runtime_error("The scene cannot be opened now");
    command->Execute();
}
template <class... Arguments>
void Show(ScreenId id, Arguments... arguments) {
    Execute(UI::OpenScreen(id, std::move(arguments)...));
}
template <class... Arguments>
void Show(PopUpId id, Arguments... arguments) {
    Execute(UI::OpenPopUp(id, std::move(arguments)...));
}

/// Waits for a button of the screen that was just opened, and presses it.
Engine::Routine PressWhenShown(const char* name) {
    const auto find = [name] {
        const SceneObject* object = SceneObject::Find(name);
        return object ? object->GetComponent<Engine::Button>() : nullptr;
    };
    const auto isShown = [find] { return find() && find()->Interactable(); };
    co_await Engine::Until(isShown);
    find()->Click.Raise();
}

std::shared_ptr<ToClient::MatchFinished> SampleMatch() {
    const auto match = std::make_shared<ToClient::MatchFinished>();
    match->Result = ToClient::MatchFinishedResult::Victory;
    match->GameMode = Common::GameMode::NormalPvp;
    match->UpdatedTank = {"Tank024", 10, 900, ExperienceForTankLevel(10), {}};
    for (int32_t level = 0; level < GlobalStatics::MaxTankLevel; ++level)
        match->UpdatedTank->TankLevelThresholds.push_back(ExperienceForTankLevel(level));
    match->GainedExperiencePoints = 700;
    match->BoostExperiencePoints = match->PostBoostExperiencePoints = 350;
    match->GainedBattlePoints = 420;
    match->BoostBattlePoints = match->PostBoostBattlePoints = 210;
    match->PostMatchBoostEnabled = true;
    match->GainedProfilePoints = 90;
    match->GainedComponentIds = {{"ComponentTier01Variant01", 2}, {"ComponentTier01Variant04", 1}};
    match->MatchRewardEntries = {{Common::RewardTitle::FirstStrike, 20, 10, 5, 1},
                                 {Common::RewardTitle::TankKills, 60, 30, 5, 4},
                                 {Common::RewardTitle::MatchWon, 100, 100, 20, 1}};
    match->ProfileData = Data().AccountInformation->ProfileLevel;
    match->StoreRatingRequest.emplace();
    Data().MatchFinished = match;  // as the lobby's connection does
    match->MissionStatusAfterMatch = match->MissionStatusBeforeMatch = SampleMissions();
    for (ToClient::MissionStatus& before : match->MissionStatusBeforeMatch) before.Progress /= 2;
    return match;
}

std::string OnlineFriend() {
    for (const auto& user : Data().SocialService().Friends())
        if (user->IsOnline()) return user->Username();
    return {};
}

void ShowSelection() {
    const auto makeEntries = [] {
        std::vector<UI::SelectionEntry> entries;
        for (const auto* component : Context().ResourceManager().Components()) {
            const auto tier = FilterAttribute(int32_t(FilterAttribute::Tier01) + component->Level - 1);
            entries.push_back({component->Id, component->Icon, NLS::Localize(component->Name),
                               component->DescriptionString(), int32_t(entries.size() % 11), tier});
        }
        return entries;
    };
    Show(ScreenId::GenericSelectionScreen,
         UI::GenericSelection{.SelectionCategory = UI::GenericSelectionCategory::Components,
                              .CategoryTitle = StaticStringResource::GenericSelectionTitleComponent.ResourceId(),
                              .MakeEntries = makeEntries});
}

void ShowWaitForMatch() {
    const auto answer = std::make_shared<ToClient::MatchMakeResponse>();
    answer->Status = ToClient::MatchMakeResponse::MMStatus::INPROGRESS;
    answer->GameMode = Common::GameMode::NormalPvp;
    answer->estimatedWaitTime = 20;
    answer->MatchedPlayers = {{Data().FullUsername(), "Tank024", 1, Common::Team::Team01, ""}};
    Data().MatchMakeResponse = answer;
    Context().MatchMakeRequest = std::make_shared<FromClient::RequestMatch>("Tank024", Common::Team::Team01);
    Context().MatchMakeRequest->SelectedGameMode = answer->GameMode;
    Show(ScreenId::WaitForMatch, std::make_shared<UI::TankEntryViewModel>("Tank024"));
}

/// Half of the days are claimed, and the next one can be.
std::shared_ptr<ToClient::RewardStatus> SampleSupplyDrop() {
    const auto status = std::make_shared<ToClient::RewardStatus>();
    for (int32_t day = 0; day < 7; ++day) {
        ToClient::RewardStatus::AccountReward& reward = status->AccountRewards.emplace_back();
        reward.Id = day + 1;
        reward.Class = Common::RewardClass::RookieBonus;
        reward.Index = day;
        reward.RewardEntries = {{Common::RewardType::BattlePoints, "", 500}};
        reward.Claimed = day < 3;
        reward.Unlocked = day < 4;
    }
    return status;
}

std::shared_ptr<UI::RewardRanksPopupViewModel> SampleRewardRanks() {
    const auto popUp = std::make_shared<UI::RewardRanksPopupViewModel>();
    popUp->Title = "Reward Ranks for Solo Leaderboard of Season 8";
    for (const auto& [ranks, points] :
         std::initializer_list<std::pair<const char*, const char*>>{{"Rank 1", "15000"},
                                                                    {"Rank 2", "12000"},
                                                                    {"Rank 3", "10000"},
                                                                    {"Rank 4 - Rank 5", "8000"},
                                                                    {"Rank 6 - Rank 7", "7000"},
                                                                    {"Rank 8 - Rank 9", "6000"},
                                                                    {"Rank 10 - Rank 99", "3000"},
                                                                    {"Rank 100 - Rank 999", "2000"},
                                                                    {"Rank 1000 - Rank 7893", "1000"},
                                                                    {"Rank 7894 - Rank 9999", "500"}}) {
        UI::RewardRankItemViewModel& row =
            *popUp->RewardRanks.emplace_back(std::make_shared<UI::RewardRankItemViewModel>());
        row.RanksText = ranks;
        row.BattlePointsRewardText = points;
        row.HasHighlight = popUp->RewardRanks.size() == 6;
    }
    return popUp;
}

void ShowNews() {
    std::vector<Game::Client::NewsEntry> entries;
    for (const char* icon : {"tank", "event", "event", "tank", "tank", "event"}) {
        Game::Client::NewsEntry& entry = entries.emplace_back();
        entry.timestamp = Game::Client::Context().LoginTime ? 1'700'000'000 - int64_t(entries.size()) * 86'400 : 0;
        entry.icon = icon;
        entry.headline = "News 0" + std::to_string(entries.size());
    }
    entries.front().text =
        "The first paragraph tells what has changed, and is long enough to need more than one line of the screen.\n\n"
        "The second one says when.";
    Context().GameNews = std::make_shared<Game::Client::News>(std::move(entries));
    Show(ScreenId::NewsScreen);
}

/// In a panel of its own, with a friend who answers.
void ShowChatPanel() {
    Data().ChatService().RestorePrivateChat(OnlineFriend(), "");
    ShowExample("ChatPanel", {});
}

const auto scenes = std::to_array<DevScene>({
    {"accordion", "three categories, one of them open", stage, [] { ShowExample("Accordion", AccordionExample()); }},
    {"add-friend", "the search for other players", lobby, [] { Show(ScreenId::AddFriendsScreen); }},
    {"binding", "a text that comes from a view model", stage,
     [] { ShowExample("Binding", std::make_shared<ReflectionTestControlViewModel>()); }},
    {"chat", "a friend who answers", lobby, [] { Execute(UI::OpenFriendsChatOverlayCommand(OnlineFriend())); }},
    {"chat-panel", "a conversation as a part of a screen", lobby, ShowChatPanel},
    {"drone", "the drone of a tank, with its modules", lobby,
     [] { Show(ScreenId::DroneConfigScreen, std::string("Tank024")); }},
    {"effects", "tanks, explosions, light and camera", yard},
    {"friends", "friends, invitations, who is online", lobby, [] { Show(ScreenId::FriendsManagementScreen); }},
    {"garage", "the player's tanks", lobby, [] { Show(ScreenId::TankInventoryScreen); }},
    {"languages", "all texts of a screen in two languages in turn", lobby,
     [] {
         Show(ScreenId::SettingsScreen);
         ShowExample("Languages", {});
     }},
    {"leaderboard", "the season, with both leagues", lobby, [] { Show(ScreenId::LeaderboardScreen); }},
    {"leaderboard-pvp", "the board of the matches against people", lobby,
     [] {
         Show(ScreenId::LeaderboardScreen);
         Engine::StartDetached(PressWhenShown("PvpButton"));
     }},
    {"leaderboard-solo", "the board of the fastest victories", lobby,
     [] {
         Show(ScreenId::LeaderboardScreen);
         Engine::StartDetached(PressWhenShown("SoloButton"));
     }},
    {"list", "three rows", stage, [] { ShowExample("List", ListExample()); }},
    {"main", "the main screen", lobby},
    {"match-reward", "what a match has brought", lobby, [] { Show(ScreenId::MatchReward, SampleMatch()); }},
    {"menu", "a button for each scene", stage, [] { ShowExample("Menu", {}); }},
    {"mission", "nine missions and two tracks of activity", lobby, [] { Show(ScreenId::MissionScreen); }},
    {"mission-progress", "what a match has done for the missions", lobby,
     [] { Show(ScreenId::MissionProgressScreen, SampleMatch()); }},
    {"navigation", "two screens that lead to each other", stage, ShowNavigationExample},
    {"news", "six headlines", lobby, ShowNews},
    {"profile", "the player's own profile", lobby, [] { Show(ScreenId::ProfileScreen, Data().FullUsername()); }},
    {"purchase", "the packages of Battle Points", lobby, [] { Execute(UI::OpenBattlePointsPurchaseScreenCommand()); }},
    {"purchase-tank", "a tank on sale", lobby,
     [] { Execute(UI::OpenPurchaseScreenCommand(ShopCategory::Tanks, "Tank005")); }},
    {"raycaster", "logs what lies in the way of a finger", yard, [] { ShowExample("Raycaster", {}); }},
    {"reward", "rewards that wait to be claimed", lobby,
     [] { Engine::StartDetached(PressWhenShown("RewardsButton")); }},
    {"reward-ranks", "what the ranks of a season earn", lobby,
     [] { Execute(UI::ShowRewardRanksCommand(SampleRewardRanks())); }},
    {"selection", "all components, a few of each", lobby, ShowSelection},
    {"settings", "the settings", lobby, [] { Show(ScreenId::SettingsScreen); }},
    {"shop", "the tanks on sale", lobby,
     [] { Show(ScreenId::VornholtShop, ShopCategory::Tanks, FilterAttribute::None); }},
    {"shop-supplies", "the supplies on sale", lobby,
     [] { Show(ScreenId::VornholtShop, ShopCategory::Supplies, FilterAttribute::None); }},
    {"skill-upgrade", "a skill and its next level", lobby,
     [] { Show(PopUpId::SkillUpgrade, std::string("Tank024"), Common::AbilityIndex::Ability01); }},
    {"slider", "a slider that logs its moves", stage,
     [] { ShowExample("Slider", std::make_shared<SliderViewModel>()); }},
    {"supply-drop", "the gifts of the first week", lobby, [] { Show(PopUpId::SupplyDrop, SampleSupplyDrop()); }},
    {"table", "ten ranks; a click logs its row", stage, [] { ShowExample("Table", {}); }},
    {"tank-design", "the designs of a tank", lobby,
     [] { Show(ScreenId::TankDesignPickingScreen, std::string("Tank024")); }},
    {"tank-details", "a tank with its skills", lobby,
     [] { Show(ScreenId::TankInventoryDetailScreen, std::string("Tank024")); }},
    {"tank-picking", "the choice of a tank for a match", lobby,
     [] { Show(ScreenId::TankPickingScreen, Common::GameMode::Solo, UI::Role::None); }},
    {"team", "the panel of the player's group", stage, [] { ShowExample("Team", {}); }},
    {"upgrades", "the parts of a tank", lobby,
     [] { Show(ScreenId::UpgradeCustomizationScreen, std::string("Tank001"), Common::ItemType::Turret); }},
    {"wait-for-match", "the wait for other players", lobby, ShowWaitForMatch},
});

/// Lists the scenes.
struct DevSceneMenu final : DevPanel {
    void OnWake() override {
        for (const DevScene& scene : scenes) AddButton(scene.Name, [&scene] { OpenDevScene(scene); });
    }
    static void Fields(auto&& f) { f(Engine::Extends<DevSceneMenu, DevPanel>); }
};
static_assert(Engine::Registered<DevSceneMenu>);

Engine::Routine OpenWhenReady(const DevScene& scene) {
    // The first way into the lobby leads through the launcher. A second login beside the first would be refused.
    const bool isLobby = scene.Place == lobby;
    const std::string_view way = isLobby && !Data().AccountInformation ? GlobalStatics::SceneNameLauncher : scene.Place;
    if (way == scene.Place || !Engine::Scenes::IsLoaded(way)) co_await Engine::Scenes::Load(way);
    const auto stands = [isLobby] { return !isLobby || Context().ScreenSwitcher; };
    co_await Engine::Until(stands);
    // The lobby's first screen is built by then.
    co_await Engine::Seconds(0.1);
    if (&scene == openScene && scene.Open) scene.Open();
}

}  // namespace

std::span<const DevScene> DevScenes() { return scenes; }

const DevScene* FindDevScene(std::string_view name) {
    const auto found = std::ranges::find(scenes, name, &DevScene::Name);
    return found == scenes.end() ? nullptr : &*found;
}

void OpenDevScene(const DevScene& scene) {
    openScene = &scene;
    // That of the navigation example ends with its scene.
    if (!Engine::Scenes::IsLoaded(lobby)) Context().ScreenSwitcher = nullptr;
    Engine::StartDetached(OpenWhenReady(scene));
}

void ReloadLayouts() {
    for (const std::string_view folder : {"UserInterface/", "Workbench/"}) Engine::Resources::Store().Reread(folder);
    if (openScene && openScene->Place != lobby) return OpenDevScene(*openScene);
    for (auto* presenter : SceneObject::FindComponents<UI::PresenterControl>()) presenter->ShowAnew();
}

LayoutWatch::LayoutWatch() : known_(LatestChange()) {}

bool LayoutWatch::HasChanged() {
    const int64_t latest = LatestChange();
    return std::exchange(known_, latest) != latest;
}

int64_t LayoutWatch::LatestChange() {
    int64_t latest = INT64_MIN;  // the clock of files counts from the future
    for (const char* folder : {"UserInterface", "Workbench"}) {
        for (const auto& file : std::filesystem::recursive_directory_iterator(Engine::Resources::Folder() / folder)) {
            std::error_code gone;  // an editor may replace it just now
            const auto time = file.last_write_time(gone);
            if (!gone) latest = std::max(latest, int64_t(time.time_since_epoch().count()));
        }
    }
    return latest;
}

}  // namespace Vornholt::Dev
