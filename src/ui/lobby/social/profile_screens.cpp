// What a player has achieved: his own screen, and the pop-up about another one.
#include <cmath>

#include "client/context/cached_prefs.h"
#include "client/context/client_context.h"
#include "client/context/client_statics.h"
#include "client/context/flags.h"
#include "client/context/levels.h"
#include "engine/core/log.h"
#include "game/core/records/tank_specification.h"
#include "nls/nls_adapter.h"
#include "protocol/lobby/acquisitions.h"
#include "protocol/lobby/match_result.h"
#include "protocol/lobby/profile.h"
#include "protocol/lobby/tanks.h"
#include "ui/hud/report_player_command.h"
#include "ui/lobby/own_pop_up.h"
#include "ui/lobby/screen_helpers.h"
#include "ui/lobby/shell/change_user_name_pop_up_view_model.h"

namespace Vornholt::UI {

namespace {

const Engine::Logger profileLog = Engine::Logger::Get("Profile");

Ref<Sprite> IconOfPlayedTank(const std::string& tankId) {
    const auto* tank = Records().GetTankSpecification(tankId);
    // An id that the records do not know gives a placeholder, so one such tank does not spoil the
    // whole profile.
    return tank ? Ref<Sprite>(tank->Icon()) : Records().GetUnknownTankIcon();
}

/// Null for what is not told of: tutorials and tests.
const NLS::StaticString* NameOfPlayedMode(Common::GameMode mode) {
    // Gives the text object and not the text, so that a caller can test for null first and then
    // call it for the string.
    switch (mode) {
        case Common::GameMode::Solo:
            return &Strings::GameModeSoloText;
        case Common::GameMode::Coop:
            return &Strings::GameModeCoopText;
        case Common::GameMode::RankedPvp:
            return &Strings::GameModePvPText;
        case Common::GameMode::NormalPvp:
            return &Strings::GameModeNormalPvPText;
        case Common::GameMode::Custom:
            return &Strings::GameModeCustomText;
        case Common::GameMode::Events:
            return &Strings::GameModeEventsText;
        case Common::GameMode::Simulated:
            return &Strings::GameModeSimulatedText;
        default:
            return nullptr;
    }
}

}  // namespace

/// A match that the player has fought.
struct MatchHistoryEntryViewModel final : GenericViewModel {
    // The mode must have a name, since the pointer is dereferenced without a test; Show checks
    // that before it makes an entry. TankName holds the id at first, and TankIcon, which is
    // declared after it, relies on that.
    explicit MatchHistoryEntryViewModel(const FromLobby::HistoricMatch& match)
        : TankName(match.TankId.value_or("")),
          TankIcon(IconOfPlayedTank(TankName)),
          GameMode((*NameOfPlayedMode(match.GameMode))()),
          Result(match.MatchWasWon ? Strings::uiVictory() : Strings::uiDefeat()),
          KDAText(Engine::Format("{0}/{1}/{2}", match.Kills, match.Deaths, match.Assists)) {
        // From here on the id is replaced by the name that the player reads. For an unknown tank
        // the id stays.
        if (const auto* tank = Records().GetTankSpecification(TankName)) TankName = NLS::Localize(tank->Name);
        // Rounding comes before the split into minutes and seconds. 119.6 seconds become 120 and
        // read 02:00; rounding only the seconds would give 01:60.
        const auto seconds =
            std::lrint(match.MatchEndDate.Utc.SecondsSince(match.MatchStartDate.Utc));  // the minutes take what carries
        Duration = Engine::Format("{0:D2}:{1:D2}", seconds / 60 % 60, seconds % 60);
        // Date and time both come from the local start, so a match begun shortly before midnight
        // UTC may bear the next day's date.
        const Engine::DateTime start = match.MatchStartDate.Utc.ToLocal();
        Date = Engine::FormatLocal("{0:d}", start);
        Time = Engine::FormatLocal("{0:t}", start);
    }

    std::string TankName;
    Ref<Sprite> TankIcon;
    std::string GameMode, Result, KDAText, Duration, Date, Time;

    static void Fields(auto&& f) {
        using Self = MatchHistoryEntryViewModel;
        f(Extends<Self, GenericViewModel>);
        f(Member<&Self::TankName>);
        f(Member<&Self::TankIcon>);
        f(Member<&Self::GameMode>);
        f(Member<&Self::Result>);
        f(Member<&Self::KDAText>);
        f(Member<&Self::Duration>);
        f(Member<&Self::Date>);
        f(Member<&Self::Time>);
    }
};

/// What both show. `Base` is a screen or a pop-up.
template <class Base>
class PlayerProfile : public Base {
public:
    // Has to be set before RequestProfile, which takes from it both the name to ask for and the
    // name that the answer must bear.
    std::string FullUserName;
    int32_t ProfileLevel = 0;
    // The data counts levels from 0, the player from 1: level 0 is shown as 1.
    std::string ProfileLevelText() const { return Strings::ProfileLevelTextFormatLevel(ProfileLevel + 1); }
    Ref<Sprite> ProfileLevelIcon() const { return GetProfileLevelIcon(ProfileLevel); }
    /// From 0 to 1.
    float LevelProgressValue = 0;
    std::string LevelProgressText, CountMatchesText, CountWinsText;
    Ref<Sprite> BestTankIcon1() const { return BestTankIcon(0); }
    Ref<Sprite> BestTankIcon2() const { return BestTankIcon(1); }
    Ref<Sprite> BestTankIcon3() const { return BestTankIcon(2); }
    std::vector<std::shared_ptr<MatchHistoryEntryViewModel>> MatchHistory;
    bool MatchHistoryIsEmpty() const { return MatchHistory.empty(); }

    static void Fields(auto&& f) {
        using Self = PlayerProfile;
        f(Extends<Self, Base>);
        f(Member<&Self::FullUserName>);
        f(Member<&Self::ProfileLevel>);
        f(Member<&Self::ProfileLevelText>);
        f(Member<&Self::ProfileLevelIcon>);
        f(Member<&Self::LevelProgressValue>);
        f(Member<&Self::LevelProgressText>);
        f(Member<&Self::CountMatchesText>);
        f(Member<&Self::CountWinsText>);
        f(Member<&Self::BestTankIcon1>);
        f(Member<&Self::BestTankIcon2>);
        f(Member<&Self::BestTankIcon3>);
        f(Member<&Self::MatchHistory>);
        f(Member<&Self::MatchHistoryIsEmpty>);
    }

protected:
    /// With the title of his level.
    std::string TitledName() const {
        return Game::Client::ClientStatics::ShrinkSuffix(
            Engine::Format("{0} {1}", GetProfileLevelTitle(ProfileLevel), FullUserName));
    }
    void RequestProfile() {
        // Subscribes before the request is sent, so that the answer cannot slip by. The name is
        // copied, so the comparison stays with the player who was asked for even if FullUserName
        // changes meanwhile.
        this->WhileActive(Data().UserProfile, [this, name = FullUserName](const auto& profile) {
            // Screen and pop-up listen to the same place for profiles, so one that arrives may
            // belong to another player.
            if (profile->UserName != name) return;
            Show(*profile);
            // Runs between filling the fields and telling the listeners, so that what an override
            // changes appears together with the profile.
            OnProfile();
            this->NotifyViewModelChanged();
        });
        ToLobby::RequestProfileData request;
        request.UserName = FullUserName;
        SendToLobby(request);
        // Names no user, unlike the request before it. The own screen counts its components from
        // the answer.
        SendToLobby(ToLobby::RequestUserAcquisitionData());
    }
    virtual void OnProfile() {}

private:
    Ref<Sprite> BestTankIcon(size_t place) const {
        // A profile may bring fewer than three tanks. With two of them, the third place shows the
        // placeholder.
        return place < bestTankIcons_.size() ? bestTankIcons_[place] : Records().GetUnknownTankIcon();
    }
    void Show(const FromLobby::UserProfile& profile) {
        // Without a level in the answer, level and progress keep their former values, while all
        // that follows is replaced.
        if (profile.ProfileLevel) {
            const auto& level = *profile.ProfileLevel;
            const int64_t gained = level.NewProfilePointsSinceLastProfileLevelUp;
            const int64_t needed = level.ProfilePointsForNextProfileLevelUp;
            // A requirement of zero or less is treated like the highest level, so ShareOf gets
            // only a positive divisor.
            const bool isHighest = level.IsMaxLevel || needed <= 0;
            ProfileLevel = level.Level;
            // The highest level has a full bar and a text of its own. Otherwise 150 points gained
            // of 600 needed read "150 / 600".
            LevelProgressValue = isHighest ? 1 : ShareOf(gained, needed);
            LevelProgressText =
                isHighest ? NLS::Localize("ui.profile.highest") : Engine::Format("{0} / {1}", gained, needed);
        }
        CountMatchesText = std::to_string(profile.TotalMatches);
        CountWinsText = std::to_string(profile.TotalWins);
        // Both lists are emptied before they are filled, because a further profile may arrive
        // while this one is shown.
        bestTankIcons_.clear();
        for (const auto& tank : profile.BestTanks) bestTankIcons_.push_back(IconOfPlayedTank(tank.TankId.value_or("")));
        MatchHistory.clear();
        for (const auto& match : profile.MatchHistory) {
            // The constructor of the entry needs a name for the mode. Matches without one are left
            // out and logged, and the rest of the history still appears.
            if (NameOfPlayedMode(match.GameMode)) {
                MatchHistory.push_back(std::make_shared<MatchHistoryEntryViewModel>(match));
            } else {
                profileLog.Warn(Engine::Format("Unexpected Game Mode {0} detected.", match.GameMode));
            }
        }
    }

    std::vector<Ref<Sprite>> bestTankIcons_;
};

/// The player's own, with the name by which others find him.
class ProfileScreenViewModel final : public Screen<ScreenId::ProfileScreen, PlayerProfile<IScreenViewModel>> {
public:
    // This name serves only until activation, which takes the current one from the lobby's data.
    explicit ProfileScreenViewModel(const std::string& fullUserName) { FullUserName = fullUserName; }

    std::string Title() const override { return TitledName(); }
    bool ShowTitle() const override { return false; }
    bool ShowCurrencyPanel() const override { return false; }

    // Keeps the content hidden from activation until the profile has come, so that no zeros or old
    // values are seen.
    bool ShowContent = false;
    int32_t BattlePoints() const { return Records().GetBattlePointsBalance(); }
    int32_t BraskPoints() const { return Records().GetBraskPointsBalance(); }
    std::string PremiumTimeString() const { return Records().GetPremiumTimeString(); }
    // One getter for each variant, because Fields binds members and cannot pass an argument;
    // CountOf does the work for all eight.
    int32_t ComponentVariant01Count() const { return CountOf(Common::ComponentId::ComponentTier01Variant01); }
    int32_t ComponentVariant02Count() const { return CountOf(Common::ComponentId::ComponentTier01Variant02); }
    int32_t ComponentVariant03Count() const { return CountOf(Common::ComponentId::ComponentTier01Variant03); }
    int32_t ComponentVariant04Count() const { return CountOf(Common::ComponentId::ComponentTier01Variant04); }
    int32_t ComponentVariant05Count() const { return CountOf(Common::ComponentId::ComponentTier01Variant05); }
    int32_t ComponentVariant06Count() const { return CountOf(Common::ComponentId::ComponentTier01Variant06); }
    int32_t ComponentVariant07Count() const { return CountOf(Common::ComponentId::ComponentTier01Variant07); }
    int32_t ComponentVariant08Count() const { return CountOf(Common::ComponentId::ComponentTier01Variant08); }
    // Comes from the stored preferences and not from the profile, so it does not depend on the
    // lobby's answer.
    Ref<Sprite> CountryFlag() const { return GetPlayerFlag(Game::Client::CachedPrefs::Lobby::CountryCode()); }
    Command ShowFlagsPopupCommand() const { return OpenPopUp(PopUpId::ChangeFlag); }
    Command ChangeUserNameCommand() const {
        // The name is read when the command runs, so a change since the screen opened is taken
        // into account. The command uses the screen and must not outlive it.
        return MakeCommand([this] {
            const auto popUp = std::make_shared<ChangeUserNamePopUpViewModel>(Context().Lobby());
            popUp->NewUserName = Game::Client::ExtractNamePrefixAndClearIfGuest(FullUserName);
            ShowPopUp(popUp);
        });
    }

    static void Fields(auto&& f) {
        using Self = ProfileScreenViewModel;
        f(Extends<Self, PlayerProfile<IScreenViewModel>>);
        f(Member<&Self::ShowContent>);
        f(Member<&Self::BattlePoints>);
        f(Member<&Self::BraskPoints>);
        f(Member<&Self::PremiumTimeString>);
        f(Member<&Self::ComponentVariant01Count>);
        f(Member<&Self::ComponentVariant02Count>);
        f(Member<&Self::ComponentVariant03Count>);
        f(Member<&Self::ComponentVariant04Count>);
        f(Member<&Self::ComponentVariant05Count>);
        f(Member<&Self::ComponentVariant06Count>);
        f(Member<&Self::ComponentVariant07Count>);
        f(Member<&Self::ComponentVariant08Count>);
        f(Member<&Self::CountryFlag>);
        f(Member<&Self::ShowFlagsPopupCommand>);
        f(Member<&Self::ChangeUserNameCommand>);
    }

private:
    static int32_t CountOf(Common::ComponentId component) {
        // Before the acquisitions have arrived the inventory is not asked and the count is 0.
        // OnActivate refreshes the view when they come.
        return Data().UserAcquisitionClientData ? Records().GetComponentInventory()[component] : 0;
    }
    void OnActivate() override {
        // Precedes RequestProfile, which would otherwise ask for the name given to the
        // constructor.
        FullUserName = Data().FullUsername();
        ShowContent = false;
        RefreshOn(Data().UserAcquisitionClientData);
        // Keeps the displayed name current when the account changes. The profile is not requested
        // again.
        WhileActive(Data().AccountInformation, [this] {
            FullUserName = Data().FullUsername();
            NotifyViewModelChanged();
        });
        // Begun before the request goes out, so that OnProfile cannot end the waiting before it
        // has started.
        profileRequest_.Begin();
        RequestProfile();
    }
    // Both pop-ups can be opened from this screen and would make no sense without it.
    void OnDeactivate() override { CloseOwnPopUp({PopUpId::ChangeUsername, PopUpId::ChangeFlag}); }
    void OnProfile() override {
        profileRequest_.End();
        ShowContent = true;
    }

    PendingRequest profileRequest_{*this};
};

// The profile of whichever player is named, in a pop-up. It has no waiting state: until the answer
// comes it shows the initial values, such as level 1 and an empty history.
class ProfilePopupViewModel final : public PopUp<PopUpId::PlayerProfile, PlayerProfile<IPopUpViewModel>> {
public:
    explicit ProfilePopupViewModel(const std::string& fullUserName) { FullUserName = fullUserName; }

    std::string Title() const { return TitledName(); }
    Command ReportPlayerCommand() const { return std::make_shared<UI::ReportPlayerCommand>(FullUserName); }
    // Asks the same command that the button would run, so the button is shown only where reporting
    // is possible.
    bool ShowReportButton() const { return ReportPlayerCommand()->CanExecute(); }

    static void Fields(auto&& f) {
        using Self = ProfilePopupViewModel;
        f(Extends<Self, PlayerProfile<IPopUpViewModel>>);
        f(Member<&Self::Title>);
        f(Member<&Self::ReportPlayerCommand>);
        f(Member<&Self::ShowReportButton>);
    }

private:
    void OnActivate() override { RequestProfile(); }
};

// Checked at compile time, so a mismatch with the registration shows up in the build. The string
// in the two entries stands for the user name that the constructors take.
static_assert(Engine::Registered<MatchHistoryEntryViewModel>);
static_assert(ScreenEntry<ProfileScreenViewModel, std::string>);
static_assert(PopUpEntry<ProfilePopupViewModel, std::string>);

}  // namespace Vornholt::UI
