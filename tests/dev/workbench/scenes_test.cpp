/*
 * Runs the client against a mocked lobby, opens the workbench scenes by name and checks what they
 * show, log and answer to a touch. The first Open starts the player and signs in, and later ones
 * only change the scene, so one player can go through many. The mock moves on before each frame,
 * so its answers come only while the player runs or waits. Tests that rewrite layouts first put a
 * folder of links in place of the assets.
 */
#include "dev/workbench/dev_scenes.h"

#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>
#include <mutex>
#include <set>

#include "client/context/client_context.h"
#include "client/context/navigation.h"
#include "client/context/social/chat_service.h"
#include "client/context/social/social_service.h"
#include "dev/workbench/layout_watch.h"
#include "dev/workbench/lobby_mock.h"
#include "engine/assets/resources.h"
#include "engine/core/engine_log.h"
#include "engine/core/files.h"
#include "engine/core/require.h"
#include "engine/core/scene_object.h"
#include "engine/core/scenes.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "game/core/loading/common_context.h"
#include "lobby/social/team_panel.h"
#include "nls/localization_manager.h"
#include "nls/nls_adapter.h"
#include "protocol/lobby/chat.h"
#include "support/player/test_player.h"

namespace Vornholt::Dev {
namespace {

/// At the workbench, as the program sets it up.
struct Workbench : TestPlayer {
    LobbyMock Mock{Lobby()};
    std::vector<std::string> Log;

    Workbench() {
        // Both callbacks hold this, so a Workbench has to stay where it was built.
        BeforeFrame = [this] { Mock.Step(); };
        logging_ =
            Engine::EngineLog::Subscribe([this](const std::string& text, const std::string&, Engine::EngineLogType) {
                const std::lock_guard lock(logLock_);
                Log.push_back(text);
            });
    }

    void Open(std::string_view name) {
        const DevScene& scene = Engine::Require(FindDevScene(name));
        if (!std::exchange(hasStarted_, true)) {
            Start();
            Mock.SignIn();
            EnterLobby();
        }
        // The language is set on each call, because a scene opened before may have changed it.
        NLS::NLSAdapter::LocalizationManager().SetPrimaryLanguageCode("en");
        // Taken before the scene opens. Its place may be loaded already, so only a change of the
        // active scene shows that the new one has come.
        const auto before = Engine::Scenes::Active();
        OpenDevScene(scene);
        WaitUntil([&] { return Engine::Scenes::IsLoaded(scene.Place) && Engine::Scenes::Active() != before; }, 20,
                  name);
        Wait(0.6f);
    }
    // The whole message must match here, while HasLogged is content with a part of a line.
    static bool HasHeard(std::string_view words) {
        return std::ranges::any_of(Game::Client::Data().ChatMessages,
                                   [&](const auto& line) { return line->Message == words; });
    }
    bool HasLogged(std::string_view words) {
        const std::lock_guard lock(logLock_);
        return std::ranges::any_of(Log, [&](const std::string& line) { return line.find(words) != line.npos; });
    }

private:
    bool hasStarted_ = false;
    std::mutex logLock_;
    // Declared last and so destroyed first, while the log and the lock that the callback uses
    // still exist.
    std::shared_ptr<void> logging_;
};

// Returns names and not pointers, since a click may remove the objects. Buttons that share a name
// count once.
std::set<std::string> ButtonsOnScreen() {
    std::set<std::string> names;
    for (const auto* button : SceneObject::FindComponents<Engine::Button>())
        if (button->Interactable()) names.insert(button->Object()->Name());
    return names;
}

TEST(DevScenes, EachOpensByItsNameAndItsButtonsAnswer) {
    Workbench player;
    for (const DevScene& scene : DevScenes()) {
        SCOPED_TRACE(scene.Name);
        player.Open(scene.Name);
        player.Picture("scene_" + std::string(scene.Name));
        const std::set<std::string> buttons = ButtonsOnScreen();
        EXPECT_FALSE(player.Texts().empty());
        for (const std::string& name : buttons) {
            if (name == "QuitButton" || scene.Name == "menu") continue;
            // Looked up anew for each name, because an earlier click may have removed or disabled
            // the button.
            SceneObject* object = SceneObject::Find(name);
            auto* button = object ? object->GetComponent<Engine::Button>() : nullptr;
            if (!button || !button->Interactable()) continue;
            // Raised directly and not by a tap, so a button that something covers is pressed too.
            button->Click.Raise();
            player.Wait(0.1f);
        }
    }
}

TEST(DevScenes, TheExamplesLogWhatTheyDo) {
    Workbench player;
    player.Open("navigation");
    player.Log.clear();
    EXPECT_TRUE(player.Sees("CurrencyPanel"));
    player.TapText("OpenBCommand");
    player.Wait(0.3f);
    EXPECT_FALSE(player.Sees("CurrencyPanel"));
    player.Tap("NavigationBackButton");
    player.Wait(0.3f);
    // The order matters: the old screen closes before the new one opens, on the way there and
    // back.
    EXPECT_THAT(player.Log, testing::ElementsAre("Closed A", "Opened B", "Closed B", "Opened A"));

    player.Open("button");
    player.Log.clear();
    player.TapText("Send");
    player.TapText("Send");
    EXPECT_THAT(player.Log, testing::ElementsAre("Button was clicked!")) << "it can be pressed once";

    player.Open("list");
    for (const char* text : {"This is an ExampleString.", "This is an other one.", "And this is a third one."})
        EXPECT_TRUE(player.Reads(text));
    player.Open("binding");
    EXPECT_TRUE(player.Reads("It does work!"));

    player.Open("table");
    player.Log.clear();
    player.TapText("Guest.2191");
    EXPECT_THAT(player.Log, testing::ElementsAre("3 - Guest.2191 - 19915"));

    player.Open("slider");
    player.Log.clear();
    player.Drag("Slider", {80, 0});
    EXPECT_TRUE(player.HasLogged("SlideValue: 0."));
}

TEST(DevScenes, TanksExplodeAndComeBackAndOneDrivesToAndFro) {
    Workbench player;
    player.Open("effects");
    const SceneObject& driver = Engine::Require(SceneObject::Find("MovingTank"));
    const float start = driver.Position().X;
    player.Wait(2);
    EXPECT_GT(driver.Position().X, start + 5);
    // The button names the next kind after each tap, and the fifth tap comes round to E1. The
    // picture is taken before the tap, so "explosion_before_E2" shows the kind in use before E2.
    for (const char* kind : {"E2", "E3", "E4", "E5", "E1"}) {
        player.Tap("Explode");
        EXPECT_FALSE(player.Sees("Tank024"));
        player.Wait(0.3f);
        player.Picture(std::string("explosion_before_") + kind);
        player.Tap("PutBack");
        EXPECT_TRUE(player.Sees("Tank024"));
        player.Tap("ExplosionKind");
        EXPECT_EQ(player.TextOf("ExplosionKind"), kind);
    }
    for (const char* share : {"View 75%", "View 50%", "View 100%"}) {
        player.Tap("View");
        EXPECT_EQ(player.TextOf("View"), share);
    }
    EXPECT_TRUE(Game::Core::CommonContext::Current().AssetBundlesLoaded());
}

TEST(DevScenes, TheTeamHasThreeMembers) {
    Workbench player;
    player.Open("team");
    const auto members = SceneObject::FindComponents<Game::Client::TeamPanelPortrait>();
    ASSERT_EQ(members.size(), 3u);
    EXPECT_TRUE(members[0]->readyIcon->Enabled());
    EXPECT_FALSE(members[1]->readyIcon->Enabled());
}

TEST(DevScenes, AllTextsChangeTheirLanguageEachSecond) {
    Workbench player;
    player.Open("languages");
    // Open has set English, so the Russian word proves the first change, and only after it does
    // "Settings" prove the change back.
    player.WaitForText("Настройки");
    player.WaitForText("Settings");
}

TEST(DevScenes, TheLogNamesWhatLiesInTheWayOfAFinger) {
    Workbench player;
    player.Open("raycaster");
    player.TapAt(player.PlaceOf(*SceneObject::Find("Barrier")));
    EXPECT_TRUE(player.HasLogged("not in Interactive layer: Barrier"));
}

TEST(DevScenes, FriendsComeIntoTheGroupAndAnswer) {
    Workbench player;
    player.KeepsRealTime = true;  // their links need it
    player.Open("friends");
    Game::Client::SocialServiceClientContext& social = Game::Client::Data().SocialService();
    // Searches the list on each call and gives nullptr until she is in it, so the first wait
    // checks for that. The return type is written out because the two returns differ in type.
    const auto ada = [&]() -> Game::Client::SocialServiceClientContext::User {
        for (const auto& user : social.Friends())
            if (user->Username().starts_with("Ada.")) return user;
        return nullptr;
    };
    player.WaitUntil([&] { return ada() && ada()->OnlineStatus() == Common::UserOnlineStatus::Online; }, 10, "Ada");
    Game::Client::Data().ChatService().SendPrivateMessage("Hello", ada()->Username());
    player.WaitUntil([&] { return player.HasHeard("Hello? Tell me more."); }, 10, "her answer");
    social.InviteUser(*ada());
    player.WaitUntil(
        [&] { return ada()->IsInOwnGroup() && ada()->IsReadyForMatch() && ada()->ActiveTankId() == "Tank002"; }, 10,
        "her to be ready");
}

/// Links to all assets, so that a test may replace some.
struct OwnAssets {
    const std::filesystem::path Original = Engine::Resources::Folder(), Folder = testing::TempDir() + "assets";

    OwnAssets() {
        std::filesystem::create_directory(Folder);
        // A folder comes before its contents, so it exists in the copy when links are put into it.
        // Folders are made anew; only files are links.
        for (const auto& file : std::filesystem::recursive_directory_iterator(Original)) {
            const auto copy = Folder / file.path().lexically_relative(Original);
            file.is_directory() ? void(std::filesystem::create_directory(copy))
                                : std::filesystem::create_symlink(file.path(), copy);
        }
        Engine::Resources::SetFolder(Folder);
    }
    ~OwnAssets() {
        Engine::Resources::SetFolder(Original);
        // This removes the links but does not follow them, so the original files stay.
        std::filesystem::remove_all(Folder);
    }
    // Changes the first place where words occurs. It has to occur, or text.replace throws
    // std::out_of_range.
    void Replace(const std::string& path, const std::string& words, const std::string& others) const {
        std::string text = Engine::ReadFile(Folder / path);
        text.replace(text.find(words), words.size(), others);
        // The link must go first, or the stream would write through it into the original file.
        std::filesystem::remove(Folder / path);
        std::ofstream(Folder / path) << text;
    }
};

TEST(DevScenes, AChangedLayoutIsShownAtOnceAndItsScreenStaysAsItIs) {
    // Made before the player and so destroyed after it, which keeps the folder there as long as
    // the player runs.
    const OwnAssets assets;
    Workbench player;
    player.Open("add-friend");
    player.Tap("SearchField");
    player.Type("Ada");
    const auto screen = Game::Client::Context().ScreenSwitcher->CurrentScreen();
    LayoutWatch watch;
    // A hidden file beside the layout must not count as a change, or typing in an editor would
    // reload the screen.
    std::ofstream(assets.Folder / "UserInterface/Screens/.AddFriendsScreen.xml.swp") << "what an editor keeps";
    EXPECT_FALSE(watch.HasChanged());

    assets.Replace("UserInterface/Screens/AddFriendsScreen.xml", "ClearButton", "EraseButton");
    EXPECT_TRUE(watch.HasChanged());
    ReloadLayouts();
    player.Wait(0.3f);
    EXPECT_EQ(Game::Client::Context().ScreenSwitcher->CurrentScreen(), screen);
    EXPECT_TRUE(player.Sees("EraseButton"));
    EXPECT_EQ(player.TextOf("SearchField"), "Ada");

    player.ExpectError("AddFriendsScreen");
    // Without its closing tag the layout cannot be read, and the button disappears. Appending the
    // tag mends it, and since Replace has left a real file here, the original is not touched.
    assets.Replace("UserInterface/Screens/AddFriendsScreen.xml", "</template>", "");
    ReloadLayouts();
    player.Wait(0.3f);
    EXPECT_FALSE(player.Sees("EraseButton"));
    std::ofstream(assets.Folder / "UserInterface/Screens/AddFriendsScreen.xml", std::ios::app) << "</template>";
    ReloadLayouts();
    player.WaitFor("EraseButton");
}

TEST(DevScenes, AnExampleComesBackOnceItsLayoutIsMended) {
    const OwnAssets assets;
    Workbench player;
    player.Open("binding");
    player.ExpectError("Binding.xml");
    assets.Replace("Workbench/Binding.xml", "</template>", "");
    ReloadLayouts();
    player.Wait(0.6f);
    EXPECT_FALSE(player.Reads("It does work!"));
    // The example is not opened again: reloading the mended layout must be enough to bring its
    // text back.
    std::ofstream(assets.Folder / "Workbench/Binding.xml", std::ios::app) << "</template>";
    ReloadLayouts();
    player.WaitForText("It does work!");
}

}  // namespace
}  // namespace Vornholt::Dev
