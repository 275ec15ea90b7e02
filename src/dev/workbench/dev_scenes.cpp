/*
 * Holds the table of the workbench's scenes and brings them up one at a time. `OpenDevScene`
 * records the wanted row in `openScene` and starts `OpenWhenReady`, which loads the place, waits
 * until it can be used and then calls the row's `Open`. That function fills in sample data where
 * needed and opens a screen, a pop-up or an example. Because loading takes several frames, another
 * scene can be chosen meanwhile, and `openScene` decides whose `Open` still runs.
 */
#include "dev/workbench/dev_scenes.h"

#include <algorithm>
#include <array>

#include "client/context/client_context.h"
#include "client/context/navigation.h"
#include "client/context/social/chat_service.h"
#include "client/context/social/social_service.h"
#include "client/developer/dev_panel.h"
#include "dev/workbench/examples.h"
#include "dev/workbench/samples.h"
#include "engine/core/field_table.h"
#include "engine/core/scene_object.h"
#include "engine/core/scenes.h"
#include "engine/ui/button.h"
#include "net/common/global_statics.h"
#include "protocol/lobby/account_information.h"
#include "protocol/lobby/match_making.h"
#include "ui/framework/screen_table.h"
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

// Set by `OpenDevScene` and compared by address in `OpenWhenReady`, so it must point at a row that
// lives on, as those of `scenes` do. Null until the first scene is opened.
const DevScene* openScene = nullptr;

// Turns a command that refuses into an exception, so that a scene which cannot open does not pass
// for one that shows nothing.
void Execute(const UI::Command& command) {
    if (!command->CanExecute()) throw std::runtime_error("The scene cannot be opened now");
    command->Execute();
}
// The arguments are deduced by value and moved on. A bare literal would arrive as `const char*`,
// which is why the rows below write `std::string("Tank024")`.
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
    // Looks the object up anew on each call, since it may not exist when the wait begins. `name`
    // is kept as a bare pointer across the wait, so callers must pass text that lives on, such as
    // a literal.
    const auto find = [name] {
        const SceneObject* object = SceneObject::Find(name);
        return object ? object->GetComponent<Engine::Button>() : nullptr;
    };
    const auto isShown = [find] { return find() && find()->Interactable(); };
    // There is no time limit: without such a button the routine goes on waiting. One that exists
    // but is not yet interactable is waited for as well.
    co_await Engine::Until(isShown);
    find()->Click.Raise();
}

// The first friend who is online, or an empty text when there is none; the callers pass that on
// unchanged.
std::string OnlineFriend() {
    for (const auto& user : Data().SocialService().Friends())
        if (user->IsOnline()) return user->Username();
    return {};
}

// Plays a search for a match without asking a server. The answer and the request are both in place
// before the screen opens, so it finds the same state as during a real search.
void ShowWaitForMatch() {
    const auto answer = std::make_shared<ToClient::MatchMakeResponse>();
    answer->Status = ToClient::MatchMakeResponse::MMStatus::INPROGRESS;
    answer->GameMode = Common::GameMode::NormalPvp;
    answer->estimatedWaitTime = 20;
    answer->MatchedPlayers = {{Data().FullUsername(), "Tank024", 1, Common::Team::Team01, ""}};
    Data().MatchMakeResponse.Set(answer);
    Context().MatchMakeRequest = std::make_shared<FromClient::RequestMatch>("Tank024", Common::Team::Team01);
    // Copied from the answer, so that request and answer cannot name different modes.
    Context().MatchMakeRequest->SelectedGameMode = answer->GameMode;
    Show(ScreenId::WaitForMatch, std::make_shared<UI::TankEntryViewModel>("Tank024"));
}

/// In a panel of its own, with a friend who answers.
void ShowChatPanel() {
    Data().ChatService().RestorePrivateChat(OnlineFriend(), "");
    ShowExample("ChatPanel", {});
}

// `to_array` counts the rows itself. `Open` is a plain function pointer, so the lambdas here
// cannot capture anything. Rows without one, such as "effects" and "main", are finished once their
// place is loaded. Nothing sorts the rows, so a new one has to be put in its alphabetical place by
// hand, and the menu shows them in this order.
const auto scenes = std::to_array<DevScene>({
    {"accordion", "three categories, one of them open", stage, [] { ShowExample("Accordion", AccordionExample()); }},
    {"add-friend", "the search for other players", lobby, [] { Show(ScreenId::AddFriendsScreen); }},
    {"binding", "a text that comes from a view model", stage,
     [] { ShowExample("Binding", std::make_shared<ReflectionTestControlViewModel>()); }},
    {"button", "a button that can be pressed once", stage, [] { ShowExample("Button", {}); }},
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
         // `Open` is an ordinary function and cannot wait, while the button may appear only some
         // frames after the screen. The detached routine does the waiting.
         Engine::StartDetached(PressWhenShown("PvpButton"));
     }},
    {"leaderboard-solo", "the board of the fastest victories", lobby,
     [] {
         Show(ScreenId::LeaderboardScreen);
         Engine::StartDetached(PressWhenShown("SoloButton"));
     }},
    {"list", "three rows", stage, [] { ShowExample("List", ListExample()); }},
    {"main", "the main screen", lobby},
    {"match-reward", "what a match has brought", lobby, [] { Data().MatchFinished.Set(SampleMatch()); }},
    {"menu", "a button for each scene", stage, [] { ShowExample("Menu", {}); }},
    {"mission", "nine missions and two tracks of activity", lobby, [] { Show(ScreenId::MissionScreen); }},
    {"mission-progress", "what a match has done for the missions", lobby,
     [] { Show(ScreenId::MissionProgressScreen, SampleMatch()); }},
    {"navigation", "two screens that lead to each other", stage, ShowNavigationExample},
    {"news", "six headlines", lobby,
     [] {
         // Set before the screen opens, so that the headlines are there when it is built.
         Context().GameNews = SampleNews();
         Show(ScreenId::NewsScreen);
     }},
    {"profile", "the player's own profile", lobby, [] { Show(ScreenId::ProfileScreen, Data().FullUsername()); }},
    {"purchase", "the packages of Battle Points", lobby, [] { Execute(UI::OpenBattlePointsPurchaseScreenCommand()); }},
    {"purchase-tank", "a tank on sale", lobby,
     [] { Execute(UI::OpenPurchaseScreenCommand(ShopCategory::Tanks, "Tank005")); }},
    {"raycaster", "logs what lies in the way of a finger", yard, [] { ShowExample("Raycaster", {}); }},
    {"reward", "rewards that wait to be claimed", lobby,
     [] { Engine::StartDetached(PressWhenShown("RewardsButton")); }},
    {"reward-ranks", "what the ranks of a season earn", lobby,
     [] { Execute(UI::ShowRewardRanksCommand(SampleRewardRanks())); }},
    {"selection", "all components, a few of each", lobby,
     [] { Show(ScreenId::GenericSelectionScreen, SampleSelection()); }},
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
        // Capturing the loop's reference is sound because it refers to the row in the static
        // table, not to something that ends with the iteration.
        for (const DevScene& scene : scenes) AddButton(scene.Name, [&scene] { OpenDevScene(scene); });
    }
    static void Fields(auto&& f) { f(Engine::Extends<DevSceneMenu, DevPanel>); }
};
static_assert(Engine::Registered<DevSceneMenu>);

// Keeps `scene` as a reference across its waits, so the row must outlive the routine.
Engine::Routine OpenWhenReady(const DevScene& scene) {
    // The first way into the lobby leads through the launcher. A second login beside the first would be refused.
    const bool isLobby = scene.Place == lobby;
    // Without account information a lobby scene such as "garage" goes by way of the launcher; once
    // the player is logged in, it loads the lobby directly. A scene on the stage or in the yard
    // always loads its own place.
    const std::string_view way = isLobby && !Data().AccountInformation ? GlobalStatics::SceneNameLauncher : scene.Place;
    // The scene's own place is loaded even if it already stands, which gives each opening a fresh
    // start. The launcher is loaded only if it is not there yet, so a second choice during the
    // login waits for the login under way.
    if (way == scene.Place || !Engine::Scenes::IsLoaded(way)) co_await Engine::Scenes::Load(way);
    // Only lobby scenes need the screen switcher; for the others this holds at once.
    const auto stands = [isLobby] { return !isLobby || Context().ScreenSwitcher; };
    co_await Engine::Until(stands);
    // The lobby's first screen is built by then.
    co_await Engine::Seconds(0.1);
    // If another scene was chosen during the waits, `openScene` points elsewhere and this routine
    // ends without showing anything.
    if (&scene == openScene && scene.Open) scene.Open();
}

}  // namespace

std::span<const DevScene> DevScenes() { return scenes; }

// The name has to match exactly, including its case.
const DevScene* FindDevScene(std::string_view name) {
    const auto found = std::ranges::find(scenes, name, &DevScene::Name);
    return found == scenes.end() ? nullptr : &*found;
}

void OpenDevScene(const DevScene& scene) {
    // Must precede the start of the routine, which compares its scene with this pointer before
    // showing it.
    openScene = &scene;
    ForgetExample();
    // The navigation example's own switcher ends with its scene.
    if (!Engine::Scenes::IsLoaded(lobby)) Context().ScreenSwitcher = nullptr;
    Engine::StartDetached(OpenWhenReady(scene));
}

void ReopenDevScene() {
    if (openScene) OpenDevScene(*openScene);
}

}  // namespace Vornholt::Dev
