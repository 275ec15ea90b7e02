/*
 * Keeps the player's settings in memory as two records, one for the device and one for the
 * account, and moves them to and from where they are stored. The `Setting` objects read and change
 * both through `SettingsCache`, whose `Change` marks the record as dirty. `Save` then writes the
 * device record to the preferences and sends the account record to the lobby as JSON.
 * `LoadServerSettings` goes the other way: it replaces the account record, applies languages and
 * sound, and tells the listeners. The guest token and the login method go around this state and
 * are stored directly.
 */
#include "client/context/cached_prefs.h"

#include <algorithm>
#include <cstdio>
#include <stdexcept>

#include "client/context/audio_controller.h"
#include "client/context/client_context.h"
#include "client/context/i_lobby.h"
#include "client/context/profile_level_progress_percentage.h"
#include "engine/audio/music_engine.h"
#include "engine/core/culture.h"
#include "engine/core/log.h"
#include "engine/core/scene_object.h"
#include "engine/core/text.h"
#include "engine/services/json.h"
#include "engine/services/preferences.h"
#include "engine/services/secret_store.h"
#include "nls/nls_adapter.h"
#include "protocol/lobby/account_information.h"
#include "protocol/lobby/profile.h"

namespace Vornholt::Game::Client {

using Engine::DateTime;
using Engine::Preferences;
using Engine::SecretStore;

namespace {

const Logger prefsLog = Logger::Get("CachedPrefs");

constexpr float firstVolume = 0.8f;
constexpr int32_t mostTutorialStarts = 3;
constexpr const char* guestTokenKey = "GuestToken";

// Reading and writing both walk this table, so a volume added here is loaded, limited and stored
// without further code. The keys name values already on devices; a renamed key no longer finds
// them.
constexpr std::pair<const char*, float ServerSettings::*> volumeKeys[] = {
    {"Sound.MasterVolume", &ServerSettings::MasterVolume},
    {"Sound.SfxVolume", &ServerSettings::SfxVolume},
    {"Sound.MusicVolume", &ServerSettings::MusicVolume},
    {"Sound.UIVolume", &ServerSettings::UIVolume},
};
// Used for loading and for writing alike. The key "ProfileLevel" belongs to the field
// `ProfileLevelLevel`.
constexpr std::pair<const char*, int32_t DeviceSettings::*> numberKeys[] = {
    {"SelectedLobbyAgentIndex", &DeviceSettings::SelectedLobbyAgentIndex},
    {"HasGoogleAppleHalvorikAccount", &DeviceSettings::HasGoogleAppleHalvorikAccount},
    {"TutorialStartedCounter", &DeviceSettings::TutorialStartedCounter},
    {"ProfileLevel", &DeviceSettings::ProfileLevelLevel},
};

/// What holds until the account's settings come: everything is off.
ServerSettings BeforeLogin() {
    ServerSettings settings;
    settings.AutobuyShopItems = settings.ShowCombatMessagesEnabled = false;
    settings.ShowUnitAccountNamesEnabled = settings.ShowAutoAttackRange = false;
    settings.ControlType = ControlType::Touch;
    settings.LastSelectedGameMode = Common::GameMode::Tutorial1;
    settings.SfxVolume = settings.MusicVolume = settings.UIVolume = firstVolume;
    return settings;
}

struct State {
    std::optional<DeviceSettings> Device;  // read at the first use
    ServerSettings Server = BeforeLogin();
    // Set by each `Change`, even if the new value equals the old one.
    bool DeviceDirty = false, ServerDirty = false;
    Engine::Subscription ProfileLevel;
} state;

/// "01/31/2019 13:05:00 +01:00"; `Min` for anything else.
DateTime ParseTime(const std::string& text) {
    int month, day, year, hour, minute, second, offsetHours, offsetMinutes;
    char sign;
    // Nine fields must be read, so an empty or cut-off text ends as `Min`. For the example above
    // the offset is (1 * 60 + 0) * 60 = 3600 seconds; with "+" it is subtracted, which gives
    // 12:05:00 UTC.
    const int read = std::sscanf(text.c_str(), "%2d/%2d/%4d %2d:%2d:%2d %c%2d:%2d", &month, &day, &year, &hour, &minute,
                                 &second, &sign, &offsetHours, &offsetMinutes);
    if (read != 9 || year < 1 || month < 1 || month > 12 || day < 1 || day > 31) return DateTime::Min;
    const int offset = (offsetHours * 60 + offsetMinutes) * 60;
    return DateTime::FromDate(year, month, day, hour, minute, second).AddSeconds(sign == '-' ? offset : -offset);
}

DeviceSettings& LoadedDeviceSettings() {
    if (state.Device) return *state.Device;
    DeviceSettings& device = state.Device.emplace();
    for (const auto& [key, number] : numberKeys) device.*number = Preferences::GetInt(key);
    device.AuthType = Preferences::GetText("AuthType");
    device.AppLaunchedAdTracking = Preferences::GetInt("AppLaunched") != 0;
    device.LastReadNewsTimeStamp = Preferences::GetText("LastReadNewsTimeStamp");
    device.UnreadLines = Preferences::GetText("UnreadLines");
    device.ProfileLevelProgressPercentage = Preferences::GetFloat("ProfileLevelProgressPercentage");
    device.LastSeasonCheckTime = ParseTime(Preferences::GetText("LastSeasonCheckTime"));
    return device;
}

void WriteToDevice(const DeviceSettings& device) {
    for (const auto& [key, number] : numberKeys) Preferences::Set(key, device.*number);
    Preferences::Set("AppLaunched", device.AppLaunchedAdTracking ? 1 : 0);
    Preferences::Set("LastReadNewsTimeStamp", device.LastReadNewsTimeStamp);
    Preferences::Set("UnreadLines", device.UnreadLines);
    Preferences::Set("ProfileLevelProgressPercentage", device.ProfileLevelProgressPercentage);
    // The value is held in UTC, hence the fixed offset of zero. The pattern has to stay one that
    // `ParseTime` can read.
    Preferences::Set("LastSeasonCheckTime",
                     Engine::Format("{0:MM/dd/yyyy HH:mm:ss} +00:00", device.LastSeasonCheckTime));
}

void ReadSoundOfDevice(ServerSettings& settings, float fallback) {
    // The fallback differs by caller: 0.8 before the login, 1 as the base for the account's
    // settings.
    for (const auto& [key, volume] : volumeKeys) settings.*volume = Preferences::GetFloat(key, fallback);
    // Any text other than exactly "True" means not muted.
    settings.Mute = Preferences::GetText("Sound.Mute") == "True";
}

ServerSettings ParseServerSettings(std::string_view json) {
    ServerSettings defaults;
    ReadSoundOfDevice(defaults, 1);
    try {
        // Reading fills a copy, so a text that fails halfway leaves `defaults` whole for the
        // return below.
        ServerSettings settings = defaults;
        if (!json.empty()) Engine::FromJson(json, settings);
        // Whatever the text says, the revision stays that of a fresh record.
        settings.revision = defaults.revision;
        return settings;
    } catch (const std::exception& failure) {
        prefsLog.Error("The settings of the account cannot be read", failure);
        return defaults;
    }
}

void UseCultureOf(const std::string& languageCode) {
    const auto languages = NLS::NLSDefinitions::GetAvailableLanguages();
    const auto language = std::ranges::find(languages, languageCode, &NLS::LanguageInfo::LanguageCode);
    if (language == languages.end()) {
        prefsLog.Error(Engine::Format("Language {0} not found, using en-US as culture instead", languageCode));
    } else if (Engine::Culture::SetCurrent(language->LanguageCultureCode)) {
        return;
    } else {
        prefsLog.Warn(Engine::Format("{0}: Culture {1} is unknown, using en-US instead", languageCode,
                                     language->LanguageCultureCode));
    }
    // Reached by both failures above, an unlisted language and an unknown culture; success has
    // returned already.
    Engine::Culture::SetCurrent("en-US");
}

void RememberProfileLevel(const std::shared_ptr<FromLobby::ProfileLevel>& profile) {
    if (!profile) return;
    // These calls only mark the device record as dirty. The values reach the preferences with the
    // next `Save`.
    CachedPrefs::Lobby::ProfileLevelLevel.Set(profile->Level);
    CachedPrefs::Lobby::ProfileLevelProgressPercentage.Set(CalculateProfileLevelPercentage());
}

}  // namespace

template <>
const DeviceSettings& SettingsCache<DeviceSettings>::Read() {
    return LoadedDeviceSettings();
}

template <>
DeviceSettings& SettingsCache<DeviceSettings>::Change() {
    state.DeviceDirty = true;
    return LoadedDeviceSettings();
}

template <>
const ServerSettings& SettingsCache<ServerSettings>::Read() {
    return state.Server;
}

template <>
ServerSettings& SettingsCache<ServerSettings>::Change() {
    state.ServerDirty = true;
    return state.Server;
}

Engine::Event<> CachedPrefs::ServerSettingsLoaded, CachedPrefs::SoundSettingsChanged;

void CachedPrefs::Authentication::UpdateHasGoogleAppleHalvorikAccount(std::string_view authenticationProvider) {
    using enum Common::AuthenticationProviderType;
    const auto provider = Engine::FromName<Common::AuthenticationProviderType>(authenticationProvider);
    // An unknown name gives no provider and matches none of these. The mark is only ever set here;
    // another provider does not take it back.
    if (provider == Google || provider == GameCenter || provider == HalvorikOffice)
        HasGoogleAppleHalvorikAccount.Set(1);
}

std::string CachedPrefs::Authentication::GuestToken() {
    const std::string token = SecretStore::Current().Get(guestTokenKey);
    // Earlier versions kept it among the preferences. It moves when the next login stores it.
    return token.empty() ? Preferences::GetText(guestTokenKey) : token;
}

void CachedPrefs::Authentication::SetGuestToken(std::string_view token) {
    // The copy in the preferences goes only after the secret store has accepted the token.
    // Otherwise a failed write could lose the only copy.
    if (!SecretStore::Current().Set(guestTokenKey, token)) return;
    Preferences::Remove(guestTokenKey);
    Preferences::Flush();
}

Common::AuthenticationMethod CachedPrefs::Authentication::StoredAuthenticationMethod() {
    const std::string name = Preferences::GetText("StoredAuthenticationMethod", "None");
    // Has to come before the lookup by name, so that a stored "Apple" gives `GameCenter`.
    if (name == "Apple") return Common::AuthenticationMethod::GameCenter;
    if (const auto method = Engine::FromName<Common::AuthenticationMethod>(name)) return *method;
    throw std::invalid_argument(Engine::Format("Unknown AuthenticationMethod: {0}.", name));
}

void CachedPrefs::Authentication::SetStoredAuthenticationMethod(Common::AuthenticationMethod method) {
    Preferences::Set("StoredAuthenticationMethod", Engine::NameOf(method));
    // Every login begins by storing `None`; a crash just then must not make the next start ask.
    if (method != Common::AuthenticationMethod::None) Preferences::Flush();
}

bool CachedPrefs::Lobby::SkipTutorial() {
    // Joins both records: the choice comes from the account, the count from this device. With a
    // count of 3 the answer is true even if the player chose nothing.
    return state.Server.SkipTutorial || TutorialStartedCounter() >= mostTutorialStarts;
}

void CachedPrefs::Lobby::SetSkipTutorial(bool skip) { SettingsCache<ServerSettings>::Change().SkipTutorial = skip; }

void CachedPrefs::Sound::LoadFromDevice() {
    // Writes to the record directly and not through `Change`, so that values from the device do
    // not count as unsaved changes of the account.
    ReadSoundOfDevice(state.Server, firstVolume);
    ApplySound();
}

void CachedPrefs::ApplyLanguage() {
    // An empty choice follows the device's language and stays empty, so it is worked out anew at
    // each call.
    const std::string& chosen = state.Server.SelectedLanguageCode;
    const std::string code = chosen.empty() ? NLS::NLSAdapter::DeviceLanguageCode() : chosen;
    // The culture comes first: listeners of the language write their numbers anew.
    UseCultureOf(code);
    NLS::NLSAdapter::LocalizationManager().SetPrimaryLanguageCode(code);
}

void CachedPrefs::ApplyChatLanguage() {
    auto& languages = NLS::NLSAdapter::LocalizationManager();
    auto& code = state.Server.SelectedGlobalChatLanguageCode;
    // A new account has chosen neither language.
    if (code.value_or("").empty()) code = languages.PrimaryLanguageCode();
    // By now the code has a value: if none was chosen, the line above stored the primary language.
    // That is why `ApplyLanguage` has to run first when settings are loaded.
    languages.SetPrimaryGlobalChatLanguageCode(*code);
}

void CachedPrefs::ApplySound() {
    ServerSettings& settings = state.Server;
    for (const auto& [key, volume] : volumeKeys) {
        // Limits to 0 through 1: 1.4 becomes 1 and -0.2 becomes 0. NaN fails the comparison and
        // becomes 0 too.
        settings.*volume = settings.*volume > 0 ? std::min(settings.*volume, 1.f) : 0;
        Preferences::Set(key, settings.*volume);
    }
    Preferences::Set("Sound.Mute", Engine::ToText(settings.Mute));

    Engine::AudioListener::MasterVolume = settings.MasterVolume;
    auto* music = SceneObject::FindComponent<Engine::MusicEngine>();
    if (music && EnableMusic()) music->Volume = settings.MusicVolume;
    // Raised last, so that listeners find the limited values.
    SoundSettingsChanged.Raise();
}

void CachedPrefs::Save() {
    if (std::exchange(state.DeviceDirty, false)) WriteToDevice(LoadedDeviceSettings());
    // Runs even if the device record is unchanged, since `ApplySound` sets its keys without
    // flushing.
    Preferences::Flush();

    if (!state.ServerDirty || !ClientContext::Current().Lobby()) return;
    // A copy, so that a skip that follows from the number of starts is sent to the lobby but does
    // not become the player's choice in memory.
    ServerSettings saved = state.Server;
    saved.SkipTutorial = Lobby::SkipTutorial();
    ToLobby::SaveSettings message;
    message.UserSettings = Engine::ToJson(saved);
    SendToLobby(std::move(message));
    state.ServerDirty = false;
}

// Where unsaved changes win, `json` is ignored and `ServerSettingsLoaded` is not raised.
void CachedPrefs::LoadServerSettings(std::string_view json) {
    // The account has come back: what was changed while the lobby was away is newer than what the lobby has.
    if (state.ServerDirty && Data().AccountInformation) return Save();
    state.Server = ParseServerSettings(json);
    state.ServerDirty = false;
    ApplyLanguage();
    ApplyChatLanguage();
    ApplySound();
    ServerSettingsLoaded.Raise();
}

void CachedPrefs::Clear() {
    // With the mark still set, the next call could save the old settings instead of loading the
    // defaults. It is set again afterwards so that `Save` sends them. Volumes and mute remain
    // those of the device, from which the defaults take them.
    state.ServerDirty = false;
    LoadServerSettings({});
    state.ServerDirty = true;
    Save();
}

void CachedPrefs::RegisterEvents() { state.ProfileLevel = Data().ProfileLevel.Subscribe(RememberProfileLevel); }

void CachedPrefs::DeregisterEvents() { state.ProfileLevel.Reset(); }

// Drops unsaved changes and the profile level subscription as well. The device record is read
// again at its next use.
void CachedPrefs::Reset() { state = {}; }

}  // namespace Vornholt::Game::Client
