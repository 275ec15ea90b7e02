#include "client/context/context_fixture.h"
#include "engine/audio/audio_source.h"
#include "engine/core/text.h"
#include "engine/services/device.h"
#include "nls/nls_adapter.h"

namespace Vornholt::Game::Client {

using CachedPrefsTest = ContextTest;
using Engine::Preferences;

TEST_F(CachedPrefsTest, SendsTheAccountsSettingsOnlyWhenChangedAndReadsThemBack) {
    CachedPrefs::LoadServerSettings("{}");
    CachedPrefs::Save();
    EXPECT_TRUE(lobby->Sent.empty());

    CachedPrefs::Game::AutobuyShopItems.Set(false);
    CachedPrefs::Game::ShowDebugOutput.Set(true);
    CachedPrefs::Lobby::SelectedTankDesignIds.Set({{"Desert", "Tank024"}});
    CachedPrefs::Lobby::TutorialStartedCounter.Set(3);
    CachedPrefs::Save();
    const std::string json = *lobby->Take<ToLobby::SaveSettings>().at(0).UserSettings;
    for (const char* member :
         {R"({"AdvancedCameraEnabled":false,)", R"("ShowFrameCounterEnabled":true)", R"("SkipTutorial":true)",
          R"([{"SkinId":"Desert","TankId":"Tank024"}])", R"("revision":1})"})
        EXPECT_THAT(json, testing::HasSubstr(member));

    CachedPrefs::Reset();
    CachedPrefs::LoadServerSettings(json);
    EXPECT_FALSE(CachedPrefs::Game::AutobuyShopItems());
    EXPECT_EQ(CachedPrefs::Lobby::SelectedTankDesignIds().at(0).SkinId, "Desert");
}

TEST_F(CachedPrefsTest, TakesTheDefaultsForSettingsThatCannotBeRead) {
    for (const char* json : {"", "nonsense", "[]", R"({"AutobuyShopItems":false,"ControlType":"x"})"}) {
        CachedPrefs::LoadServerSettings(json);
        EXPECT_TRUE(CachedPrefs::Game::AutobuyShopItems()) << json;
        EXPECT_EQ(CachedPrefs::Controls::ControlType(), ControlType::Thumb) << json;
    }
}

TEST_F(CachedPrefsTest, ANewAccountChatsInTheLanguageThatItReads) {
    const auto& languages = NLS::NLSAdapter::LocalizationManager();
    for (const char* json : {"{}", R"({"SelectedGlobalChatLanguageCode":""})"}) {
        CachedPrefs::LoadServerSettings(json);
        EXPECT_EQ(languages.PrimaryGlobalChatLanguageCode(), languages.PrimaryLanguageCode());
        EXPECT_NE(languages.PrimaryGlobalChatLanguageCode(), "");
    }
}

TEST_F(CachedPrefsTest, LanguageAndNumbersAreTheAccountsChoiceElseThatOfTheDevice) {
    using enum Engine::SystemLanguage;
    const struct {
        const char* Json;
        Engine::SystemLanguage Device;
        const char *Code, *Number;
    } cases[] = {{"{}", Russian, "ru", "0,5"},
                 {R"({"SelectedLanguageCode":"en"})", Russian, "en", "0.5"},
                 {R"({"SelectedLanguageCode":"ru"})", English, "ru", "0,5"},
                 {"{}", English, "en", "0.5"}};
    for (const auto& [json, device, code, number] : cases) {
        Engine::Device::Current().Language = device;
        CachedPrefs::LoadServerSettings(json);
        EXPECT_EQ(NLS::NLSAdapter::LocalizationManager().PrimaryLanguageCode(), code) << json;
        EXPECT_EQ(Engine::FormatLocal("{0}", 0.5f), number) << json;
    }
}

TEST_F(CachedPrefsTest, KeepsChangesUntilTheyCanBeSaved) {
    const Engine::DateTime checked = Engine::DateTime::FromDate(2031, 1, 31, 13, 5, 0);
    CachedPrefs::Lobby::LastSeasonCheckTime.Set(checked);
    CachedPrefs::LoadServerSettings("{}");
    CachedPrefs::Lobby::RealMatchCounter.Set(2);
    context.SetLobby(nullptr);
    CachedPrefs::Save();
    EXPECT_EQ(Preferences::GetText("LastSeasonCheckTime"), "01/31/2031 13:05:00 +00:00");

    context.SetLobby(lobby);
    CachedPrefs::Save();
    EXPECT_EQ(lobby->Take<ToLobby::SaveSettings>().size(), 1u);

    Preferences::Set("LastSeasonCheckTime", "01/31/2031 14:05:00 +01:00");
    CachedPrefs::Reset();
    EXPECT_EQ(CachedPrefs::Lobby::LastSeasonCheckTime(), checked);
}

TEST_F(CachedPrefsTest, TheLoginOfTheSameAccountDoesNotUndoWhatWasChangedMeanwhile) {
    CachedPrefs::LoadServerSettings("{}");
    CachedPrefs::Game::AutobuyShopItems.Set(false);
    CachedPrefs::LoadServerSettings("{}");
    EXPECT_FALSE(CachedPrefs::Game::AutobuyShopItems());
    EXPECT_EQ(lobby->Take<ToLobby::SaveSettings>().size(), 1u);
}

TEST_F(CachedPrefsTest, SoundIsHeardAndStoredAtOnce) {
    CachedPrefs::Sound::LoadFromDevice();
    CachedPrefs::Sound::MasterVolume.Set(0.25f);
    EXPECT_EQ(Engine::AudioListener::MasterVolume, 0.25f);
    EXPECT_EQ(Preferences::GetFloat("Sound.MasterVolume"), 0.25f);

    context.DataContext.AccountInformation.Take();
    CachedPrefs::LoadServerSettings(R"({"UIVolume":1e9})");
    EXPECT_EQ(CachedPrefs::Sound::MasterVolume(), 0.25f) << "an account without it takes the device's";
    EXPECT_EQ(CachedPrefs::Sound::SfxVolume(), 0.8f);
    EXPECT_EQ(CachedPrefs::Sound::UIVolume(), 1);
}

TEST_F(CachedPrefsTest, RemembersThatThePlayerHasUsedAProvider) {
    for (const auto& [provider, hasUsedOne] : {std::pair{"Guest", 0}, {"Google", 1}, {"Guest", 1}}) {
        CachedPrefs::Authentication::UpdateHasGoogleAppleHalvorikAccount(provider);
        EXPECT_EQ(CachedPrefs::Authentication::HasGoogleAppleHalvorikAccount(), hasUsedOne);
    }
}

}  // namespace Vornholt::Game::Client
