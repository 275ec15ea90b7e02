#include "client/context/cached_prefs.h"
#include "client/context/client_configuration.h"
#include "client/context/flags.h"
#include "protocol/lobby/account_settings.h"
#include "ui/lobby/screen_helpers.h"

namespace Vornholt::UI {

using Game::Client::CachedPrefs;

namespace {

/// The world's flag, then those of the configuration without the bots' one.
std::vector<std::string> SelectableCountryCodes() {
    std::vector<std::string> codes{"- "};
    for (const auto& flag : Configuration().PlayerFlags) {
        const bool isReserved = flag.CountryCode == "WB" || flag.CountryCode == "WW";
        if (!isReserved && std::ranges::count(codes, flag.CountryCode) == 0) codes.push_back(flag.CountryCode);
    }
    return codes;
}

}  // namespace

struct FlagViewModel final : GenericViewModel {
    std::string CountryCode;
    Ref<Sprite> Flag() const { return GetPlayerFlag(CountryCode); }
    bool IsSelected = false;
    Command SelectFlagCommand;

    static void Fields(auto&& f) {
        using Self = FlagViewModel;
        f(Extends<Self, GenericViewModel>);
        f(Member<&Self::CountryCode>);
        f(Member<&Self::Flag>);
        f(Member<&Self::IsSelected>);
        f(Member<&Self::SelectFlagCommand>);
    }
};

/// The player's choice counts once he confirms it.
class ChooseFlagPopUpViewModel final : public PopUp<PopUpId::ChangeFlag> {
public:
    std::vector<std::shared_ptr<FlagViewModel>> Flags;
    Command ChangeFlagCommand() {
        return MakeCommand([this] {
            const auto chosen = std::ranges::find_if(Flags, [](const auto& flag) { return flag->IsSelected; });
            if (chosen != Flags.end()) Store((*chosen)->CountryCode);
            Close();
        });
    }

    static void Fields(auto&& f) {
        using Self = ChooseFlagPopUpViewModel;
        f(Extends<Self, IPopUpViewModel>);
        f(Member<&Self::Flags>);
        f(Member<&Self::ChangeFlagCommand>);
    }

private:
    void OnActivate() override {
        Flags.clear();
        for (const std::string& code : SelectableCountryCodes()) {
            FlagViewModel& flag = *Flags.emplace_back(std::make_shared<FlagViewModel>());
            flag.CountryCode = code;
            flag.SelectFlagCommand = MakeCommand([this, code] { Select(code); });
        }
        Select(CachedPrefs::Lobby::CountryCode());
    }
    void Select(std::string_view code) {
        for (const auto& flag : Flags) flag->IsSelected = flag->CountryCode == code;
        NotifyViewModelChanged();
    }
    static void Store(const std::string& code) {
        CachedPrefs::Lobby::CountryCode.Set(code);
        CachedPrefs::Save();
        ToLobby::ChangeCountryCode change;
        change.CountryCode = code;
        change.ResolveFromIp = false;
        SendToLobby(change);
        Screens().CurrentScreen()->NotifyViewModelChanged();
    }
};

static_assert(Engine::Registered<FlagViewModel>);
static_assert(PopUpEntry<ChooseFlagPopUpViewModel>);

}  // namespace Vornholt::UI
