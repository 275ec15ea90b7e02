#include "ui/hud/settings_screen_view_model.h"

#include <algorithm>

#include "client/context/client_context.h"
#include "client/context/flags.h"
#include "client/context/i_lobby.h"
#include "engine/core/field_table.h"
#include "engine/core/loop.h"
#include "engine/render/sprite.h"
#include "engine/services/device.h"
#include "engine/services/phone.h"
#include "game/core/scene/in_lobby.h"
#include "lobby/auth/login_buttons.h"
#include "lobby/auth/sign_in_services.h"
#include "nls/nls_adapter.h"
#include "nls/static_string_resource.h"
#include "protocol/lobby/account_information.h"
#include "protocol/lobby/connection.h"
#include "ui/framework/interface_resources.h"
#include "ui/framework/screen_table.h"
#include "ui/hud/switch_control_command.h"
#include "ui/hud/virtual_joystick.h"

namespace Vornholt::UI {

using Common::AuthenticationMethod;
using Game::Client::AccountLinkViewModel;
using Game::Client::ControlType;
using NLS::NLSAdapter;

struct SwitchToLanguageCommand final : ICommand {
    explicit SwitchToLanguageCommand(std::string languageCode) : LanguageCode(std::move(languageCode)) {}

    std::string LanguageCode;

    bool CanExecute() override { return NLSAdapter::LocalizationManager().PrimaryLanguageCode() != LanguageCode; }
    void Execute() override {
        CachedPrefs::Language::SelectedLanguageCode.Set(LanguageCode);  // which changes the language
        CachedPrefs::Save();
    }
};

struct LanguageButtonViewModel final : GenericViewModel {
    explicit LanguageButtonViewModel(const NLS::LanguageInfo& language)
        : ButtonText(language.LanguageDisplayString),
          LanguageIcon(GetFlagForLanguageCode(language.LanguageCode)),
          code_(language.LanguageCode) {}

    std::string ButtonText;
    Ref<Engine::Sprite> LanguageIcon;
    bool IsActiveLanguage() const { return NLSAdapter::LocalizationManager().PrimaryLanguageCode() == code_; }
    Command SwitchLanguageCommand() const { return std::make_shared<SwitchToLanguageCommand>(code_); }

    static void Fields(auto&& f) {
        f(Extends<LanguageButtonViewModel, GenericViewModel>);
        f(Member<&LanguageButtonViewModel::ButtonText>);
        f(Member<&LanguageButtonViewModel::LanguageIcon>);
        f(Member<&LanguageButtonViewModel::IsActiveLanguage>);
        f(Member<&LanguageButtonViewModel::SwitchLanguageCommand>);
    }

private:
    const std::string code_;
};

namespace {

static_assert(Engine::Registered<LanguageButtonViewModel>);
static_assert(ScreenEntry<SettingsScreenViewModel>);

std::string RegionName() {
    const auto& data = ClientContext::Current().DataContext.RegionData;
    if (!data) return {};
    if (data->Region == "eu-central-1") return StaticStringResource::RegionEurope();
    if (data->Region == "ap-southeast-1") return StaticStringResource::RegionAsia();
    if (data->Region == "us-east-1") return StaticStringResource::RegionUs();
    return {};
}

}  // namespace

SettingsScreenViewModel::SettingsScreenViewModel() : CloseButtonCommand(std::make_shared<CloseScreenCommand>()) {
    ShowTermsOfServiceCommand = ShowGameRulesCommand = ShowPrivacyPolicyCommand = std::make_shared<GenericCommand>(
        [] { Engine::PhoneServices::Current().OpenAddress(MetaGameInterfaceResources::Instance()->LegalURL); });
    for (const AuthenticationMethod method : {AuthenticationMethod::Facebook, AuthenticationMethod::Google}) {
        if (Game::Client::IsOfferedOnThisDevice(method)) AccountLinks.push_back(AccountLinkViewModel::Create(method));
    }
    for (const NLS::LanguageInfo& language : NLS::NLSDefinitions::GetAvailableLanguages())
        AvailableLanguages.push_back(std::make_shared<LanguageButtonViewModel>(language));
}

std::string SettingsScreenViewModel::Title() const { return StaticStringResource::SettingsScreenTitle(); }

void SettingsScreenViewModel::OnActivate() {
    for (const auto& link : AccountLinks) RefreshOn(link->PropertyChanged);
    NLSAdapter::LocalizationManager().PrimaryLanguageChanged.Add(this, &SettingsScreenViewModel::ReportLanguage);
}

void SettingsScreenViewModel::OnDeactivate() {
    NLSAdapter::LocalizationManager().PrimaryLanguageChanged.Remove(this, &SettingsScreenViewModel::ReportLanguage);
}

/// Views follow the language by themselves.
void SettingsScreenViewModel::ReportLanguage() {
    ToLobby::DisplayLanguage message;
    message.LanguageCode = NLSAdapter::LocalizationManager().PrimaryLanguageCode();
    SendToLobby(std::move(message));
}

// ---- Controls and display ----

bool SettingsScreenViewModel::ThumbControlEnabled() const {
    return CachedPrefs::Controls::ControlType() == ControlType::Thumb;
}

bool SettingsScreenViewModel::TouchControlEnabled() const {
    return CachedPrefs::Controls::ControlType() == ControlType::Touch;
}

Command SettingsScreenViewModel::SwitchToThumbControlCommand() { return SwitchTo(ControlType::Thumb); }
Command SettingsScreenViewModel::SwitchToTouchbControlCommand() { return SwitchTo(ControlType::Touch); }

Command SettingsScreenViewModel::SwitchTo(ControlType controlType) {
    return MakeCommand(
        [this, controlType] {
            SwitchControlCommand(controlType).Execute();
            TriggerNotifyViewModelChanged();
        },
        [controlType] { return SwitchControlCommand(controlType).CanExecute(); });
}

void SettingsScreenViewModel::FixJoystick(bool isFixed) {
    Store<CachedPrefs::Controls::VirtualJoystickFixed>(isFixed);
    if (VirtualJoystick::IsInstantiated()) VirtualJoystick::Current().FixJoystick(isFixed);
}

void SettingsScreenViewModel::LimitFps(bool isLimited) {
    Store<CachedPrefs::Game::EnableFpsLimit>(isLimited);
    ClientContext& context = ClientContext::Current();
    const int32_t before = context.TargetFps();
    context.EnableFpsLimit = isLimited;
    if (context.TargetFps() != before) Engine::Loop::SetTargetFrameRate(context.TargetFps());
}

// ---- The account ----

bool SettingsScreenViewModel::ShowAccountWarning() const {
    using enum AuthenticationMethod;
    const auto& account = ClientContext::Current().DataContext.AccountInformation;
    return !account || std::ranges::none_of(account->RegisteredAuthenticationMethods, [](AuthenticationMethod method) {
        return method == GameCenter || method == Google || method == Facebook || method == HalvorikOffice;
    });
}

std::string SettingsScreenViewModel::LoginButtonText() const {
    const Engine::RuntimePlatform platform = Engine::Device::Current().Platform;
    if (platform == Engine::RuntimePlatform::Android) return StaticStringResource::LoginButtonTextGooglePlayGames();
    if (platform == Engine::RuntimePlatform::IOS) return StaticStringResource::LoginButtonTextAppleAppStore();
    return NLS::Localize("ui.settings.login");
}

Command SettingsScreenViewModel::LoginCommand() const { return std::make_shared<Game::Client::LoginCommand>(); }
Command SettingsScreenViewModel::LogoutCommand() const { return std::make_shared<Game::Client::LogoutCommand>(); }

bool SettingsScreenViewModel::ShowPolicyButton() const { return Game::Core::IsInLobby(); }

std::string SettingsScreenViewModel::VersionInfo() const {
    const std::string version = Game::Core::AppInfo::publicVersionLong(), region = RegionName();
    return region.empty() ? version : version + "\n" + Engine::Format(StaticStringResource::RegionFormat(), region);
}

}  // namespace Vornholt::UI
