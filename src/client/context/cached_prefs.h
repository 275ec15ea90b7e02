#pragma once

#include <string>
#include <string_view>
#include <type_traits>

#include "client/context/server_settings.h"
#include "engine/core/event.h"
#include "engine/core/time.h"
#include "net/common/account.h"

namespace Vornholt::Game::Client {

/// The settings that stay on the device.
struct DeviceSettings {
    int32_t SelectedLobbyAgentIndex = 0, HasGoogleAppleHalvorikAccount = 0, TutorialStartedCounter = 0;
    std::string AuthType, LastReadNewsTimeStamp, UnreadLines;
    bool AppLaunchedAdTracking = false;
    int32_t ProfileLevelLevel = 0;
    float ProfileLevelProgressPercentage = 0;
    Engine::DateTime LastSeasonCheckTime;  // UTC; `Min` when never
};

/// The values of `DeviceSettings` or `ServerSettings` that hold now.
template <class Record>
struct SettingsCache {
    static const Record& Read();
    /// Marks them as to be saved.
    static Record& Change();
};

// clang-format off
template <> const DeviceSettings& SettingsCache<DeviceSettings>::Read();
template <> DeviceSettings& SettingsCache<DeviceSettings>::Change();
template <> const ServerSettings& SettingsCache<ServerSettings>::Read();
template <> ServerSettings& SettingsCache<ServerSettings>::Change();
// clang-format on

template <class Record, class T>
struct Setting {
    T Record::*Place;
    void (*AfterChange)() = nullptr;

    const T& operator()() const { return SettingsCache<Record>::Read().*Place; }
    void Set(std::type_identity_t<T> value) const {
        SettingsCache<Record>::Change().*Place = std::move(value);
        if (AfterChange) AfterChange();
    }
};

template <class Record, class T, class... Hook>
Setting(T Record::*, Hook...) -> Setting<Record, T>;

/// The player's settings. Nothing is kept before `Save`, but for the login and the sound.
///
///     if (CachedPrefs::Game::AutobuyShopItems()) …
///     CachedPrefs::Game::AutobuyShopItems.Set(false);
///     CachedPrefs::Save();
class CachedPrefs {
    using Device = DeviceSettings;
    using Server = ServerSettings;

    static void ApplyLanguage();
    static void ApplyChatLanguage();
    static void ApplySound();

public:
    struct Authentication {
        static constexpr Setting SelectedLobbyAgentIndex{&Device::SelectedLobbyAgentIndex};
        /// The name of an `AuthenticationProviderType`; read from the device, never written to it.
        static constexpr Setting AuthType{&Device::AuthType};
        static constexpr Setting HasGoogleAppleHalvorikAccount{&Device::HasGoogleAppleHalvorikAccount};
        static void UpdateHasGoogleAppleHalvorikAccount(std::string_view authenticationProvider);

        /// The whole credential of a guest account. It lies in the `SecretStore`; never log it.
        static std::string GuestToken();
        static void SetGuestToken(std::string_view token);
        /// Fails for a stored text that names no method.
        static Common::AuthenticationMethod StoredAuthenticationMethod();
        static void SetStoredAuthenticationMethod(Common::AuthenticationMethod method);
    };

    struct Controls {
        static constexpr Setting AdvancedCameraEnabled{&Server::AdvancedCameraEnabled};
        static constexpr Setting AttackDoubleTapEnabled{&Server::AttackDoubleTapEnabled};
        static constexpr Setting MovementDoubleTapEnabled{&Server::MovementDoubleTapEnabled};
        static constexpr Setting VirtualJoystickFixed{&Server::VirtualJoystickFixed};
        static constexpr Setting ControlType{&Server::ControlType};
    };

    struct Game {
        static constexpr Setting AutobuyShopItems{&Server::AutobuyShopItems};
        static constexpr Setting EnableFpsLimit{&Server::EnableFpsLimit};
        static constexpr Setting ShowAutoAttackRange{&Server::ShowAutoAttackRange};
        static constexpr Setting ShowCombatMessages{&Server::ShowCombatMessagesEnabled};
        static constexpr Setting ShowDebugOutput{&Server::ShowFrameCounterEnabled};
        static constexpr Setting ShowSelectionButtons{&Server::ShowSelectionButtons};
        static constexpr Setting ShowUnitAccountNames{&Server::ShowUnitAccountNamesEnabled};
    };

    /// Setting a code changes the language of the texts, and how numbers and dates are written.
    struct Language {
        static constexpr Setting SelectedLanguageCode{&Server::SelectedLanguageCode, &ApplyLanguage};
        static constexpr Setting SelectedGlobalChatLanguageCode{&Server::SelectedGlobalChatLanguageCode,
                                                                &ApplyChatLanguage};
    };

    struct Lobby {
        static constexpr Setting AppLaunchedAdTracking{&Device::AppLaunchedAdTracking};
        /// Seconds since 1970, in decimal.
        static constexpr Setting LastReadNewsTimeStamp{&Device::LastReadNewsTimeStamp};
        /// See social/unread_lines.h.
        static constexpr Setting UnreadLines{&Device::UnreadLines};
        static constexpr Setting TutorialStartedCounter{&Device::TutorialStartedCounter};
        static constexpr Setting ProfileLevelLevel{&Device::ProfileLevelLevel};
        static constexpr Setting ProfileLevelProgressPercentage{&Device::ProfileLevelProgressPercentage};
        static constexpr Setting LastSeasonCheckTime{&Device::LastSeasonCheckTime};

        static constexpr Setting LastSelectedGameMode{&Server::LastSelectedGameMode};
        /// At most one for each tank.
        static constexpr Setting SelectedTankDesignIds{&Server::SelectedTankDesignIds};
        static constexpr Setting MostRecentSelectedSupply{&Server::MostRecentSelectedSupply};
        static constexpr Setting CountryCode{&Server::CountryCode};
        static constexpr Setting TutorialGroup{&Server::TutorialGroup};
        static constexpr Setting RealMatchCounter{&Server::RealMatchCounter};
        static constexpr Setting TriggerPlayerLevel2Tutorial{&Server::TriggerPlayerLevel2Tutorial};
        static constexpr Setting CompletedPlayerLevel2Tutorial{&Server::CompletedPlayerLevel2Tutorial};
        static constexpr Setting CompletedDailyLoginLevel2Tutorial{&Server::CompletedDailyLoginLevel2Tutorial};
        static constexpr Setting CompletedPlayerLevel4Tutorial{&Server::CompletedPlayerLevel4Tutorial};
        static constexpr Setting CompletedTankLevel2Tutorial{&Server::CompletedTankLevel2Tutorial};
        static constexpr Setting CompletedTankLevel5Tutorial{&Server::CompletedTankLevel5Tutorial};
        static constexpr Setting CompletedTankLevel6Tutorial{&Server::CompletedTankLevel6Tutorial};

        /// Whether the tutorial is skipped, by choice or because its first part has been started three times.
        static bool SkipTutorial();
        static void SetSkipTutorial(bool skip);

        static bool IsFirstMatch() { return RealMatchCounter() == 0; }
        static bool IsSecondMatch() { return RealMatchCounter() == 1; }
        static bool IsThirdMatch() { return RealMatchCounter() == 2; }
    };

    /// Each change is heard at once, goes to the device, and raises `SoundSettingsChanged`.
    struct Sound {
        static constexpr Setting MasterVolume{&Server::MasterVolume, &ApplySound};
        static constexpr Setting SfxVolume{&Server::SfxVolume, &ApplySound};
        static constexpr Setting MusicVolume{&Server::MusicVolume, &ApplySound};
        static constexpr Setting UIVolume{&Server::UIVolume, &ApplySound};
        static constexpr Setting Mute{&Server::Mute, &ApplySound};

        /// What the device remembers holds until the account's settings come.
        static void LoadFromDevice();
    };

    static Engine::Event<> ServerSettingsLoaded, SoundSettingsChanged;

    /// Writes what has changed. Without a lobby the account's settings wait for the next call.
    static void Save();
    /// An empty or unreadable text gives the defaults.
    static void LoadServerSettings(std::string_view json);
    /// Back to the defaults, at the lobby too.
    static void Clear();

    // In between the device remembers the profile level.
    static void RegisterEvents();
    static void DeregisterEvents();

    /// Forgets everything, as at the start of the process.
    static void Reset();
};

}  // namespace Vornholt::Game::Client

namespace Vornholt::UI {
using Game::Client::CachedPrefs;
}
