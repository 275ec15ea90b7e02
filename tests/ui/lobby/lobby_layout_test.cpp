/*
 * Walks through garage, workshop, shop and leaderboards and fails where a visible text looks like
 * a raw text id or an unfilled placeholder. `SetUp` furnishes the account, logs in again and then
 * sets screen size and language. After that each test is one long path of taps, where `Look`
 * examines the screen reached and `Show` taps first. Every tap relies on the screen left by the
 * one before, so a step cannot be dropped or moved on its own.
 */
#include <regex>

#include "client/context/cached_prefs.h"
#include "engine/core/text.h"
#include "engine/render/screen.h"
#include "net/common/util.h"
#include "nls/nls_adapter.h"
#include "protocol/lobby/tanks.h"
#include "support/player/lobby_player.h"
#include "ui/lobby/screen_helpers.h"

namespace Vornholt::UI {
namespace {

struct Device {
    int Width, Height;
    const char* Language;
};

/// Goes through many screens on one device. With PICTURES=folder it leaves a picture of each.
class LobbyLayout : public testing::TestWithParam<Device> {
protected:
    // The screen size is global, so the tests that follow get the usual one back.
    ~LobbyLayout() override { Engine::Screen::Width = 1280, Engine::Screen::Height = 720; }

    // The trace puts the screen's name into each failure, as a single test visits many. Half a
    // second lets the screen settle first.
    void Look(const std::string& name) {
        SCOPED_TRACE(name);
        player.Wait(0.5f);
        player.Picture(Engine::Format("layout-{0}-{1}-{2}", name, GetParam().Width, GetParam().Language));
        // Finds ids such as "Tank024.Name" and any brace left from a pattern such as "{0}". A
        // letter must follow the dot, so "50.00%" and "Guest.1001" pass. Cyrillic text never
        // matches the first part.
        static const std::regex unfinished(R"([A-Za-z]\w+\.[A-Za-z]\w+|[{}])");
        for (const std::string& text : player.Texts()) EXPECT_FALSE(std::regex_search(text, unfinished)) << text;
    }
    void Show(const std::string& name, std::string_view button) {
        player.Tap(button);
        Look(name);
    }

    void SetUp() override {
        player.Lobby().Settings().FreeTanks = "week";
        Dev::Account& account = player.Account();
        account.EditTank("Tank024").Experience = {.Level = 6, .Points = 1200};
        account.Profile.Level = 3;
        account.BattlePoints = 9'999'999;  // the longest balance with all its digits
        account.Supplies.Add("Supply001", 3);
        // One component is fitted beforehand, so that the workshop has something to upgrade and to
        // remove.
        account.FittedComponents = {{"Tank024", "MaterialExtractor", "ComponentTier01Variant02"}};
        // The account was changed inside the lobby. Logging in anew makes the client start from
        // the changed state.
        player.Quit();
        player.EnterLobby();
        Engine::Screen::Width = GetParam().Width;
        Engine::Screen::Height = GetParam().Height;
        CachedPrefs::Language::SelectedLanguageCode.Set(GetParam().Language);
    }
    // Expects the main screen and ends at the details of Tank024.
    void ShowBehemoth() {
        Show("tanks", "GarageButton");
        Show("details", NamedAfter("Tank024.Name", "EntryWorldObject"));
    }
    // Entries in lists are named after their translated text without blanks: a tank called "Big
    // One" would be "BigOneEntryWorldObject". The result depends on the language, so call this
    // only after it has been set.
    static std::string NamedAfter(std::string_view textId, std::string_view suffix) {
        return Common::Extensions::RemoveWhitespace(NLS::Localize(textId)).append(suffix);
    }

    LobbyPlayer player;
};

TEST_P(LobbyLayout, NothingInTheGarageShowsAnId) {
    player.Tap("GarageButton");
    Show("free", NamedAfter(Data().FreeTankRoster->TankIds.at(0) + ".Name", "EntryWorldObject"));
    Show("free-role", "RoleInfoButton");
    // Two steps back reach the main screen, where ShowBehemoth needs the garage button.
    player.Tap("NavigationBackButton");
    player.Tap("NavigationBackButton");
    ShowBehemoth();
    Show("role", "RoleInfoButton");
    player.Tap("RoleInfoButton");
    Show("skill", "SkillsHighlightTarget/Skill");
    player.Tap("CloseButtonHighlightArea");
    Show("story", "StoryButton");
    player.Tap("CloseButton");
    Show("progression", "ProgressionButton");
    player.Tap("CloseButton");
    Show("reward-design", "Tank024Tier01Design01");
    player.Tap("ChangeSkinButton");
    Show("designs", "Tank024Tier02Design01");
    player.Tap("CloseButton");

    Show("drone", "DroneSetupButton");
    player.Tap("InstallModule1Button");
    Show("module-raise", "PositiveAttackDamage");
    player.Tap("PositiveNextButton");
    Show("module-lower", "NegativeHullRepair");
    player.Tap("NegativeNextButton");
    // Look waits only a fixed half second. Waiting for the button first makes sure that the new
    // step is the one examined.
    player.WaitFor("InstallConfirmButton");
    Look("module-install");
    player.Tap("InstallConfirmButton");
    player.WaitFor("RemoveModuleButton");
    Look("module");
    player.Tap("RemoveModuleButton");
    player.WaitFor("RemoveConfirmButton");
    Look("module-remove");
    // The removal is cancelled, so the module stays in the drone for the screens that follow.
    player.Tap("CancelButton");
    Show("drone-name", "ChangeDroneNameButton");
    player.Tap("CancelButton");
    Show("drone-another", "DroneSlot2WorldObject");
    player.Tap("CancelButton");
    player.Tap("ChangeDroneModelButton");
    Show("drone-models", "DroneModel003");
}

TEST_P(LobbyLayout, NothingInTheWorkshopShowsAnId) {
    ShowBehemoth();
    Show("workshop", "CombatSetupButton");
    Show("component", NamedAfter("MaterialExtractor.Name", "WorldObject"));
    Show("recommend", "SetAsRecommendedButton");
    player.Tap("CancelSetAsRecommendedButton");
    player.Tap("UpgradeButton");
    player.WaitFor("UpgradeComponentButton");
    Look("component-upgrade");
    // Neither the upgrade nor the removal below is carried out, so the component is still fitted
    // for each next step.
    player.Tap("CancelButton");
    player.Tap("RemoveComponentButton");
    player.WaitFor("RemoveConfirmButton");
    Look("component-remove");
    player.Tap("CancelButton");
    player.Tap("HullButton");
    // Both texts are read from the screen, so the comparison holds in either language. The upper
    // case has to cover Cyrillic as well.
    EXPECT_EQ(player.TextOf("ScreenTitle"), Engine::ToUpperLocal(player.TextOf("HullButton")));
    Show("component-default", NamedAfter("LayeredPlating.Name", "WorldObject"));
    Show("component-install", "UpgradeButton");
    player.Tap("CancelButton");
    player.Tap("AddComponentButton");
    Show("component-stock", "ComponentTier01Variant01WorldObject");
}

TEST_P(LobbyLayout, NothingInShopAndLeaderboardsShowsAnId) {
    Look("main");
    Show("missions", "MissionsButton");
    player.Tap("NavigationBackButton");
    Show("shop-Tanks", "ShopButton");
    // Tanks is missing here because the shop opens with it, as looked at above. Premium must stay
    // last, since the package tapped after the loop is on its page.
    for (const char* department : {"TankDesigns", "Drones", "Supplies", "Components", "Premium"}) {
        player.Tap(Engine::Format("Categories/{0}", department));
        Look(Engine::Format("shop-{0}", department));
    }
    Show("shop-package", "PremiumSubscription1Day");
    // One step leads from the package to the shop, the second to the main screen.
    player.Tap("NavigationBackButton");
    player.Tap("NavigationBackButton");
    Show("packages", "CurrencyPanel/BattlePoints");
    player.Tap("NavigationBackButton");

    Show("leaderboards", "LeaderboardButton");
    Show("league", "SoloButton");
    Show("reward-ranks", "RewardRanksButton");
    player.Tap("CloseButton");
    player.Tap("NavigationBackButton");
    player.Tap("NavigationBackButton");

    player.Tap("PlaySoloButton");
    Show("supplies", "SupplyButton");
    Show("supply", "Supply001WorldObject");
}

// Makes names such as "en1280", as GoogleTest permits no punctuation here. The height is left out,
// so within one suite no two devices may share both language and width.
const auto nameOfDevice = [](const auto& test) {
    return Engine::Format("{0}{1}", test.param.Language, test.param.Width);
};
INSTANTIATE_TEST_SUITE_P(, LobbyLayout, testing::Values(Device{1280, 720, "en"}, Device{1024, 768, "ru"}),
                         nameOfDevice);
// Adds the combinations that the first suite lacks, so that together all three sizes run in both
// languages. The prefix lets a filter select or skip them.
INSTANTIATE_TEST_SUITE_P(Long, LobbyLayout,
                         testing::Values(Device{1280, 720, "ru"}, Device{1024, 768, "en"}, Device{1560, 720, "en"},
                                         Device{1560, 720, "ru"}),
                         nameOfDevice);

}  // namespace
}  // namespace Vornholt::UI
