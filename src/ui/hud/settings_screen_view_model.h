#pragma once

#include <memory>
#include <string>
#include <vector>

#include "client/context/cached_prefs.h"
#include "client/context/navigation.h"
#include "lobby/auth/account_link.h"

namespace Vornholt::UI {

struct LanguageButtonViewModel;

/// The settings, in the lobby and in a match. Every change holds and is saved at once.
class SettingsScreenViewModel final : public Screen<ScreenId::SettingsScreen> {
public:
    SettingsScreenViewModel();

    std::string Title() const override;
    bool ShowBackButton() const override { return false; }
    bool CanBeLeft() const override { return true; }
    bool ShowTitle() const override { return false; }
    bool ShowCurrencyPanel() const override { return false; }
    bool ShowChatButton() const override { return false; }
    bool Fullscreen() const override { return true; }

    /// Goes back one screen, unless it is replaced.
    Command CloseButtonCommand;
    int32_t SelectedTabIndex = 0;

    bool ThumbControlEnabled() const;
    bool TouchControlEnabled() const;
    Command SwitchToThumbControlCommand();
    Command SwitchToTouchbControlCommand();

    std::vector<std::shared_ptr<LanguageButtonViewModel>> AvailableLanguages;

    std::vector<std::shared_ptr<Game::Client::AccountLinkViewModel>> AccountLinks;
    /// Only this device knows the way into the account.
    bool ShowAccountWarning() const;
    /// Where no provider is offered, the guest's account is the only one.
    bool ShowLoginButton() const { return !AccountLinks.empty(); }
    /// Names the sign-in service of this device.
    std::string LoginButtonText() const;
    Command LoginCommand() const;
    Command LogoutCommand() const;

    bool ShowPolicyButton() const;
    /// All three open the same page in the browser, unless they are replaced.
    Command ShowTermsOfServiceCommand, ShowGameRulesCommand, ShowPrivacyPolicyCommand;
    std::string VersionInfo() const;

    void TriggerNotifyViewModelChanged() { NotifyViewModelChanged(); }

    static void Fields(auto&& f) {
        using Self = SettingsScreenViewModel;
        using Controls = CachedPrefs::Controls;
        using Game = CachedPrefs::Game;
        using Sound = CachedPrefs::Sound;
        f(Extends<Self, IScreenViewModel>);
        f(Member<&Self::CloseButtonCommand>);
        f(Member<&Self::SelectedTabIndex>);
        f(Member<&Self::ThumbControlEnabled>);
        f(Member<&Self::TouchControlEnabled>);
        f(Member<&Self::SwitchToThumbControlCommand>);
        f(Member<&Self::SwitchToTouchbControlCommand>);
        f(Member<&Self::AvailableLanguages>);
        f(Member<&Self::AccountLinks>);
        f(Member<&Self::ShowAccountWarning>);
        f(Member<&Self::ShowLoginButton>);
        f(Member<&Self::LoginButtonText>);
        f(Member<&Self::LoginCommand>);
        f(Member<&Self::LogoutCommand>);
        f(Member<&Self::ShowPolicyButton>);
        f(Member<&Self::ShowTermsOfServiceCommand>);
        f(Member<&Self::ShowGameRulesCommand>);
        f(Member<&Self::ShowPrivacyPolicyCommand>);
        f(Member<&Self::VersionInfo>);

        f("ToggleFixedVirtualStick", &Self::Read<Controls::VirtualJoystickFixed>, &Self::FixJoystick);
        f("ToggleFpsLimit", &Self::Read<Game::EnableFpsLimit>, &Self::LimitFps);
        Option<Controls::MovementDoubleTapEnabled>(f, "ToggleMovementDoubletab");
        Option<Controls::AttackDoubleTapEnabled>(f, "ToggleAttackDoubletab");
        Option<Controls::AdvancedCameraEnabled>(f, "ToggleAdvancedCamera");
        Option<Game::ShowUnitAccountNames>(f, "ToggleShowUnitAccountNames");
        Option<Game::ShowAutoAttackRange>(f, "ToggleShowAutoAttackRange");
        Option<Game::ShowCombatMessages>(f, "ToggleShowCombatMessages");
        Option<Game::ShowDebugOutput>(f, "ToggleShowDebugOutput");
        Option<Game::ShowSelectionButtons>(f, "ToggleShowSelectionButtons");
        Option<Sound::MasterVolume>(f, "MasterVolume");
        Option<Sound::MusicVolume>(f, "MusicVolume");
        Option<Sound::SfxVolume>(f, "SfxVolume");
        Option<Sound::UIVolume>(f, "UIVolume");
    }

private:
    template <const auto& setting>
    using ValueOf = std::remove_cvref_t<decltype(setting())>;

    template <const auto& setting>
    ValueOf<setting> Read() const {
        return setting();
    }
    template <const auto& setting>
    void Store(ValueOf<setting> value) {
        setting.Set(value);
        CachedPrefs::Save();
    }
    /// A property that is nothing but a stored setting.
    template <const auto& setting>
    static void Option(auto& f, const char* name) {
        f(name, &SettingsScreenViewModel::Read<setting>, &SettingsScreenViewModel::Store<setting>);
    }

    void OnActivate() override;
    void OnDeactivate() override;
    void ReportLanguage();
    void FixJoystick(bool isFixed);
    void LimitFps(bool isLimited);
    Command SwitchTo(Game::Client::ControlType controlType);
};

}  // namespace Vornholt::UI
