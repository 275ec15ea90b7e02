#include "client/context/news.h"
#include "engine/core/scene_object.h"
#include "engine/render/camera.h"
#include "engine/render/screen.h"
#include "engine/render/texture.h"
#include "support/player/lobby_player.h"
#include "ui/lobby/hangar/hangar.h"

namespace Vornholt::UI {
namespace {

void BringNews(std::vector<Game::Client::NewsEntry> entries) {
    ClientContext::Current().GameNews = std::make_shared<Game::Client::News>(std::move(entries));
    ClientContext::Current().DataContext.UserTanksChanged.Raise();
}

const struct {
    const char *Button, *Screen;
} screens[] = {
    {"PlaySoloButton", "TankPickingScreen"}, {"MissionsButton", "MissionScreen"},
    {"RewardsButton", "RewardsScreen"},      {"NewsButton", "NewsScreen"},
    {"CommunityButton", "CommunityScreen"},
};

TEST(Navigation, TheBackKeyLeadsFromEveryScreenToTheMainScreen) {
    LobbyPlayer player;
    BringNews({});
    for (const auto& [button, screen] : screens) {
        player.Tap(button);
        player.WaitFor(screen);
        player.Wait(0.3f);
        player.Picture(std::string("empty_") + screen);
        player.PressKey("Escape");
        player.WaitFor("MainScreen");
        EXPECT_FALSE(ClientContext::Current().PopUpManager->GetActivePopup()) << screen;
    }
}

TEST(Navigation, ALobbyLostOnAnyScreenIsFoundAgainThroughTheLauncher) {
    LobbyPlayer player;
    player.ExpectError("LobbyClientDriver");
    const auto findLobby = [&] {
        player.WaitForScene("ClientLauncher");
        player.StartLobby();
        player.EnterLobby();
        player.WaitFor("MainScreen");
        // The launcher gives up on a lobby whose links keep ending before their first keep-alive.
        player.WaitUntil([] { return ClientContext::Current().ShortLivedLobbyLinks == 0; }, 20);
    };
    const auto loseAndFindLobby = [&] {
        player.StopLobby();
        findLobby();
    };
    for (const auto& [button, screen] : screens) {
        BringNews({});
        player.Tap(button);
        player.WaitFor(screen);
        loseAndFindLobby();
    }
    player.AskForMatch("PlayPvpButton", "Tank024");
    player.WaitFor("WaitForMatch");
    loseAndFindLobby();
    player.SkipToResult({.PlayerState = Common::MatchPlayerState::Lost});
    player.Wait(0.5f);
    loseAndFindLobby();

    // A request that the lost lobby has never answered does not stand in the way of the next one.
    player.Press("RewardsButton");
    player.StopLobby();
    player.Release();
    findLobby();
    player.Tap("RewardsButton");
    player.WaitFor("RewardsScreen");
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

TEST(Hangar, ThereIsOneAsLargeAsTheScreenAndADragTurnsIt) {
    LobbyPlayer player;
    player.Tap("PlaySoloButton");
    player.WaitFor("Tanks");
    player.Tap("NavigationBackButton");
    player.WaitFor("MainScreen");
    player.Wait(0.1f);
    const auto hangars = SceneObject::FindComponents<Hangar>();
    ASSERT_EQ(hangars.size(), 1);
    const Engine::Camera& camera = *hangars[0]->hangarCamera;
    EXPECT_EQ(camera.Target->Width(), Engine::Screen::Width);
    EXPECT_EQ(camera.Target->Height(), Engine::Screen::Height);

    const Vector3 focus = hangars[0]->hangarFocusPoint->Position();
    const Vector3 seenAt = camera.WorldToViewport(focus);
    const Quaternion before = camera.Object()->Rotation();
    player.Drag("HangarPicture", {300, 0});
    EXPECT_GT(Angle(before, camera.Object()->Rotation()), 30);
    EXPECT_NEAR(camera.WorldToViewport(focus).X, seenAt.X, 0.001f);
    player.Picture("hangar_turned");

    EXPECT_THROW(hangars[0]->ShowTank("Unknown"), std::invalid_argument);
    EXPECT_EQ(hangars[0]->tankPlaceholder->Children().size(), 1);
}

}  // namespace
}  // namespace Vornholt::UI
