/*
 * Changes settings through the real screens, in the lobby and in a match, and checks that they are
 * stored, take effect and outlive a restart. The lobby tests go through the tabs as a player
 * would, while the match tests start from a running HUD. What was sent to the lobby and which
 * pages the phone was asked to open is read from the counters and call lists of the test
 * environment.
 */
#include "client/context/client_context.h"
#include "dev/devlobby/account_store.h"
#include "engine/services/phone.h"
#include "hud_fixture.h"
#include "protocol/lobby/account_information.h"
#include "protocol/lobby/connection.h"
#include "ui/hud/settings_bottom_bar.h"

namespace Vornholt::UI {
namespace {

using SettingsTest = HudFixture;

TEST_F(SettingsTest, WhatHeChoosesInTheLobbyHoldsAtOnceAndAfterARestart) {
    using Prefs = CachedPrefs;
    // Each entry names a tab, an option on it and the setting behind it. Stored reads the current
    // value at each call, so one entry serves for the look before and after the tap.
    const struct {
        const char *Tab, *Option;
        Game::Client::Setting<Game::Client::ServerSettings, bool> Stored;
    } options[] = {
        {"ControlsTab", "FixedVirtualStick", Prefs::Controls::VirtualJoystickFixed},
        {"ControlsTab", "ShowSelectionButtons", Prefs::Game::ShowSelectionButtons},
        {"ControlsTab", "MovementDoubletab", Prefs::Controls::MovementDoubleTapEnabled},
        {"ControlsTab", "AttackDoubletab", Prefs::Controls::AttackDoubleTapEnabled},
        {"ControlsTab", "AdvancedCamera", Prefs::Controls::AdvancedCameraEnabled},
        {"DisplayTab", "ShowUnitAccountNames", Prefs::Game::ShowUnitAccountNames},
        {"DisplayTab", "ShowAutoAttackRange", Prefs::Game::ShowAutoAttackRange},
        {"DisplayTab", "ShowCombatMessages", Prefs::Game::ShowCombatMessages},
        {"DisplayTab", "FpsLimit", Prefs::Game::EnableFpsLimit},
        {"DisplayTab", "ShowDebugOutput", Prefs::Game::ShowDebugOutput},
    };
    player.EnterLobby();
    player.Tap("SettingsButton");
    for (const auto& option : options) {
        const bool before = option.Stored();
        player.Tap(option.Tab);
        player.Tap(option.Option);
        // Only the change is checked, so the table does not depend on the default values.
        EXPECT_NE(option.Stored(), before) << option.Option;
    }
    player.Tap("ControlsTab");
    player.Tap("TouchControl");
    player.Tap("SoundTab");
    // The tap lands in the middle of the slider, hence the volume of about 0.5 below.
    player.Tap("MusicVolume/Slider");
    player.Tap("AccountTab");
    EXPECT_TRUE(player.Sees("AccountWarning"));
    for (const char* button : {"TermsOfServiceButton", "GameRulesButton", "PrivacyPolicyButton"}) player.Tap(button);
    // All three buttons must have opened a page: Times(3) asks for exactly three matching calls.
    EXPECT_THAT(Engine::PhoneServices::Current().Calls(),
                testing::Contains(testing::EndsWith("/legaldocuments/")).Times(3));
    player.Picture("settings-account");
    player.Tap("LanguageTab");
    // The language may have been announced before, so only the increase by one counts.
    const int32_t announced = SentToLobby<ToLobby::DisplayLanguage>();
    player.TapText("Русский (Russian)");
    player.WaitForText("Настройки");
    EXPECT_EQ(SentToLobby<ToLobby::DisplayLanguage>(), announced + 1);
    player.Tap("SettingsCloseButton");
    player.WaitFor("MainScreen");

    // The same values are checked twice, first in the running client and then after it was killed
    // and started again.
    for (const bool isRestarted : {false, true}) {
        if (isRestarted) player.Kill(), player.EnterLobby();
        EXPECT_EQ(Prefs::Controls::ControlType(), ControlType::Touch);
        EXPECT_NEAR(Prefs::Sound::MusicVolume(), 0.5f, 0.02f);
        EXPECT_EQ(Prefs::Language::SelectedLanguageCode(), "ru");
        // The FpsLimit option tapped above shows its effect here, not just its stored value.
        EXPECT_EQ(ClientContext::Current().TargetFps(), 30);
    }
}

TEST_F(SettingsTest, HeSignsOutAfterAQuestion) {
    player.EnterLobby();
    for (const char* button : {"SettingsButton", "AccountTab", "LogoutButton"}) player.Tap(button);
    player.TapText("OK");
    player.WaitForScene("ClientLauncher");
}

TEST_F(SettingsTest, TheBottomBarShowsEachLegalTextInAMessageBox) {
    PlayInPeace();
    // The bar is put on an object of the match HUD and its methods are called directly, so no
    // button of its own is needed.
    SettingsBottomBar& bar = *HudManager::Current().TooltipContainer->AddComponent<SettingsBottomBar>();
    // The first entry spells out std::pair, which fixes the type for the other two. The texts
    // become plain pointers, so their different lengths do not matter.
    for (const auto& [open, words] : {std::pair{&SettingsBottomBar::OpenTermsOfService, "terms of service"},
                                      {&SettingsBottomBar::OpenPrivacyPolicy, "privacy policy"},
                                      {&SettingsBottomBar::OpenGameRules, "game rules"}}) {
        (bar.*open)();
        player.WaitForText(words);
        player.Tap("PositiveButton");
        // Each box must be gone before the next one opens.
        EXPECT_FALSE(player.Reads(words));
    }
}

TEST_F(SettingsTest, InAMatchTheHudFollowsAndTheEndClosesThem) {
    PlayInPeace();
    ChooseControls(ControlType::Touch);
    EXPECT_FALSE(player.Sees("VirtualJoystick") || player.Sees("AttackButton"));
    player.Picture("touch-controls");
    ChooseControls(ControlType::Thumb);
    EXPECT_TRUE(player.Find("VirtualJoystick") && player.Sees("AttackButton"));

    Open("SettingsButton");
    player.Tap("AccountTab");
    // The legal buttons that the account tab has in the lobby are left out during a match.
    EXPECT_FALSE(player.Sees("GameRulesButton"));
    // The end of the match must close the settings although nobody tapped the close button.
    Win();
    EXPECT_FALSE(player.Sees("SettingsScreen"));
}

}  // namespace

}  // namespace Vornholt::UI
