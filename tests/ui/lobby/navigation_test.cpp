#include <filesystem>

#include "client/context/cached_prefs.h"
#include "client/context/news.h"
#include "engine/assets/resources.h"
#include "engine/core/text.h"
#include "engine/services/phone.h"
#include "support/player/lobby_player.h"
#include "ui/framework/message_pop_ups.h"
#include "ui/framework/screen_table.h"
#include "ui/lobby/main/update_client_notice.h"
#include "ui/lobby/shop/purchase.h"

namespace Vornholt::UI {
namespace {

void BringNews(std::vector<Game::Client::NewsEntry> entries) {
    ClientContext::Current().GameNews = std::make_shared<Game::Client::News>(std::move(entries));
    ClientContext::Current().DataContext.UserTanks.Raise();
}

struct ScreenCase {
    ScreenId Id;
    /// From the main screen.
    void (*Open)(LobbyPlayer& player);
    ScreenId AfterBackKey = ScreenId::MainScreen;
};

void OpenModes(LobbyPlayer& player) {
    CachedPrefs::Lobby::RealMatchCounter.Set(2);
    ClientContext::Current().DataContext.UserTanks.Raise();
    player.Tap("PlayButton");
}

void OpenSupplies(LobbyPlayer& player) {
    player.Tap("PlaySoloButton");
    player.Tap("SupplyButton");
}

void OpenNews(LobbyPlayer& player) {
    BringNews({{0, "event", "Headline", std::string(300, 'a')}});
    player.Tap("NewsButton");
}

void OpenNewsDetail(LobbyPlayer& player) {
    OpenNews(player);
    player.Tap("ReadMoreButton");
}

void OpenMatchReward(LobbyPlayer& player) { player.SkipToResult({.PlayerState = Common::MatchPlayerState::Lost}); }

void OpenMissionProgress(LobbyPlayer& player) {
    OpenMatchReward(player);
    player.Tap("SkipButton");
    player.Tap("CollectButton");
}

void OpenUpdateNotice(LobbyPlayer&) {
    const UpdateClientNotice notice{.Title = "New version",
                                    .ContentMessageText = "This one is too old.",
                                    .RedirectToAppDownloadLabel = "Get it",
                                    .RedirectToAppDownloadCommand = std::make_shared<RedirectToAppDownloadCommand>(),
                                    .ShowBackButton = true};
    OpenScreen(ScreenId::UpdateClientScreen, notice)->Execute();
}

void OpenAddFriends(LobbyPlayer& player) {
    player.Tap("FriendsButton");
    player.Tap("AddFriendButton");
}

void OpenLeague(LobbyPlayer& player, std::string_view button) {
    player.Tap("LeaderboardButton");
    player.Tap(button);
}

void OpenGarage(LobbyPlayer& player) { player.Tap("GarageButton"); }

void OpenTankDetails(LobbyPlayer& player) {
    OpenGarage(player);
    player.Tap("BehemothEntryWorldObject");
}

void OpenTankDesigns(LobbyPlayer& player) {
    OpenTankDetails(player);
    player.Tap("ChangeSkinButton");
}

void OpenComponents(LobbyPlayer& player) {
    OpenTankDetails(player);
    player.Tap("CombatSetupButton");
}

void OpenDrones(LobbyPlayer& player) {
    OpenTankDetails(player);
    player.Tap("DroneSetupButton");
}

void OpenDroneModels(LobbyPlayer& player) {
    OpenDrones(player);
    player.Tap("ChangeDroneModelButton");
}

// The key rests where going back would lose a place in the queue or what a match has brought.
const ScreenCase screens[] = {
    {ScreenId::MainScreen, [](LobbyPlayer&) {}},
    {ScreenId::GameModeSelection, OpenModes},
    {ScreenId::TankPickingScreen, [](LobbyPlayer& player) { player.Tap("PlaySoloButton"); }},
    {ScreenId::GenericSelectionScreen, OpenSupplies, ScreenId::TankPickingScreen},
    {ScreenId::WaitForMatch, [](LobbyPlayer& player) { player.AskForMatch("PlayPvpButton", "Tank024"); },
     ScreenId::WaitForMatch},
    {ScreenId::MatchReward, OpenMatchReward, ScreenId::MatchReward},
    {ScreenId::MissionProgressScreen, OpenMissionProgress, ScreenId::MissionProgressScreen},
    {ScreenId::MissionScreen, [](LobbyPlayer& player) { player.Tap("MissionsButton"); }},
    {ScreenId::RewardsScreen, [](LobbyPlayer& player) { player.Tap("RewardsButton"); }},
    {ScreenId::NewsScreen, OpenNews},
    {ScreenId::NewsDetail, OpenNewsDetail, ScreenId::NewsScreen},
    {ScreenId::CommunityScreen, [](LobbyPlayer&) { OpenScreen(ScreenId::CommunityScreen)->Execute(); }},
    {ScreenId::FriendsManagementScreen, [](LobbyPlayer& player) { player.Tap("FriendsButton"); }},
    {ScreenId::ProfileScreen, [](LobbyPlayer& player) { player.Tap("ProfileButton"); }},
    {ScreenId::AddFriendsScreen, OpenAddFriends, ScreenId::FriendsManagementScreen},
    {ScreenId::SettingsScreen, [](LobbyPlayer& player) { player.Tap("SettingsButton"); }},
    {ScreenId::UpdateClientScreen, OpenUpdateNotice},
    {ScreenId::VornholtShop, [](LobbyPlayer& player) { player.Tap("ShopButton"); }},
    {ScreenId::PurchaseTankScreen,
     [](LobbyPlayer&) { OpenPurchaseScreenCommand(Common::ShopCategory::Tanks, "Tank002")->Execute(); }},
    {ScreenId::PurchaseConfirmationScreen,
     [](LobbyPlayer&) { OpenPurchaseScreenCommand(Common::ShopCategory::Supplies, "Supply001")->Execute(); }},
    {ScreenId::GenericPurchaseScreen, [](LobbyPlayer& player) { player.Tap("CurrencyPanel/BattlePoints"); }},
    {ScreenId::LeaderboardScreen, [](LobbyPlayer& player) { player.Tap("LeaderboardButton"); }},
    {ScreenId::LeaderboardSoloScreen, [](LobbyPlayer& player) { OpenLeague(player, "SoloButton"); },
     ScreenId::LeaderboardScreen},
    {ScreenId::LeaderboardPvpScreen, [](LobbyPlayer& player) { OpenLeague(player, "PvpButton"); },
     ScreenId::LeaderboardScreen},
    {ScreenId::TankInventoryScreen, OpenGarage},
    {ScreenId::TankInventoryDetailScreen, OpenTankDetails, ScreenId::TankInventoryScreen},
    {ScreenId::TankDesignPickingScreen, OpenTankDesigns, ScreenId::TankInventoryDetailScreen},
    {ScreenId::UpgradeCustomizationScreen, OpenComponents, ScreenId::TankInventoryDetailScreen},
    {ScreenId::DroneConfigScreen, OpenDrones, ScreenId::TankInventoryDetailScreen},
    {ScreenId::DroneModelPickingScreen, OpenDroneModels, ScreenId::DroneConfigScreen},
};

TEST(Navigation, EveryScreenThatHasALayoutIsTriedHere) {
    for (const auto& file :
         std::filesystem::directory_iterator(Engine::Resources::Folder() / "UserInterface/Screens")) {
        const auto id = Engine::FromName<ScreenId>(file.path().stem().string());
        EXPECT_EQ(std::ranges::count(screens, id, &ScreenCase::Id), 1) << file.path();
    }
}

void FindLobbyAgain(LobbyPlayer& player) {
    player.WaitForScene("ClientLauncher");
    player.StartLobby();
    player.EnterLobby();
    player.WaitFor("MainScreen");
}

class EveryScreen : public testing::TestWithParam<ScreenCase> {
protected:
    void SetUp() override {
        GetParam().Open(player);
        player.WaitFor(Engine::NameOf(GetParam().Id));
        player.Wait(0.3f);
        EXPECT_FALSE(player.Sees("PleaseWait")) << "Does the lobby answer, and does LobbyConnection keep the answer?";
    }

    LobbyPlayer player;
};

TEST_P(EveryScreen, TheBackKeyLeadsBackOrRests) {
    player.Picture(Engine::Format("screen_{0}", GetParam().Id));
    player.PressKey("Escape");
    player.Wait(0.3f);
    EXPECT_EQ(player.Screen(), GetParam().AfterBackKey);
    EXPECT_TRUE(player.Sees(Engine::NameOf(GetParam().AfterBackKey)));
    const bool asksToQuit = GetParam().Id == ScreenId::MainScreen;
    EXPECT_EQ(ClientContext::Current().PopUpManager->IsPopUpQueueEmpty(), !asksToQuit);
}

TEST_P(EveryScreen, ALostLobbyIsFoundAgainThroughTheLauncher) {
    player.ExpectError("LobbyClientDriver");
    player.StopLobby();
    FindLobbyAgain(player);
    GetParam().Open(player);
    player.WaitFor(Engine::NameOf(GetParam().Id));
}

INSTANTIATE_TEST_SUITE_P(Lobby, EveryScreen, testing::ValuesIn(screens),
                         [](const auto& row) { return std::string(Engine::NameOf(row.param.Id)); });

TEST(Navigation, ARequestThatALostLobbyNeverAnsweredDoesNotBlockTheNextOne) {
    LobbyPlayer player;
    player.ExpectError("LobbyClientDriver");
    player.Press("RewardsButton");
    player.StopLobby();
    player.Release();
    FindLobbyAgain(player);
    player.Tap("RewardsButton");
    player.WaitFor("RewardsScreen");
}

TEST(UpdateNotice, ItsButtonOpensTheStore) {
    LobbyPlayer player;
    OpenUpdateNotice(player);
    player.WaitForText("This one is too old.");
    player.TapText("Get it");
    EXPECT_TRUE(Engine::PhoneServices::Current().Calls().back().starts_with("OpenStorePage"));
}

TEST(News, ALongTextIsCutAfterAWordAndCanBeReadWhole) {
    std::string eightyWords = "Лес";
    for (int word = 1; word < 80; ++word) eightyWords += " Лес";
    LobbyPlayer player;
    BringNews(
        {{1'700'000'000, "tank", "A new tank", "It has arrived."}, {0, "event", "The forest", eightyWords + " ends"}});
    player.Tap("NewsButton");
    player.WaitForText("It has arrived.");
    EXPECT_FALSE(player.Sees("ReadMoreButton"));
    player.TapText("The forest");
    EXPECT_TRUE(player.Reads(eightyWords + "..."));
    player.Picture("news");
    player.Tap("ReadMoreButton");
    player.WaitForText(eightyWords + " ends");
    player.Picture("news_detail");
}

}  // namespace
}  // namespace Vornholt::UI
