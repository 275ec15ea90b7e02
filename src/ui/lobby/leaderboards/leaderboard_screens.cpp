// The season's leaderboards: a screen with both leagues, and one for each of them.

#include <cmath>

#include "client/context/client_context.h"
#include "client/context/levels.h"
#include "nls/nls_adapter.h"
#include "protocol/lobby/leaderboards.h"
#include "ui/framework/view.h"
#include "ui/lobby/leaderboards/league_view_model.h"
#include "ui/lobby/screen_helpers.h"

namespace Vornholt::UI {

using Engine::DateTime;
using League = LeagueViewModel::Kind;

namespace {

constexpr double secondsPerHour = 3600, secondsPerDay = 24 * secondsPerHour;
constexpr float leastSeasonProgress = 4;  // per cent; the bar then shows at least a stump

struct SeasonCountdownUnit {
    double Seconds;
    const char* TextId;
};
// Largest first, because SeasonCountdown takes the first unit that fits.
constexpr SeasonCountdownUnit seasonCountdownUnits[] = {
    {secondsPerDay, "ui.days"}, {secondsPerHour, "ui.hours"}, {60, "ui.minutes"}};

// The unit is chosen before rounding, so 86399 s is less than a day and becomes 24 hours, while
// 129600 s is 1.5 days and becomes 2.
std::string SeasonCountdown(double seconds) {
    for (const auto& unit : seasonCountdownUnits)
        if (seconds >= unit.Seconds)
            return Engine::Format(NLS::Localize(unit.TextId), int64_t(std::nearbyint(seconds / unit.Seconds)));
    // Less than a minute is left. A moment that has passed gives 0 and not a negative count.
    return Engine::Format(NLS::Localize("ui.seconds"), int64_t(std::nearbyint(std::max(seconds, 0.))));
}

}  // namespace

/// What the lobby has told of the season, with its spans turned into moments.
struct SeasonReport {
    // Null until the lobby has answered; HasReport tests for that.
    std::shared_ptr<FromLobby::LeaderboardData> Data;
    DateTime SeasonEnd, NextSeasonStart, NextUpdate;

    SeasonReport() = default;
    // Spans are converted once, on arrival: 1.5 hours becomes the moment 5400 s from now. The
    // countdowns can then run on the clock alone, and a report handed to another screen stays
    // right.
    explicit SeasonReport(const std::shared_ptr<FromLobby::LeaderboardData>& data)
        : Data(data),
          SeasonEnd(InHours(data->CurrentSeasonRemainingHours)),
          NextSeasonStart(InHours(data->NextSeasonStartOffsetHours)),
          NextUpdate(InHours(data->NextLeaderboardUpdateHours)) {}

private:
    static DateTime InHours(double hours) { return Engine::Clock::UtcNow().AddSeconds(hours * secondsPerHour); }
};

/// Its figures come anew when the lobby has counted again, and its countdowns run.
class SeasonScreen : public IScreenViewModel {
public:
    SeasonScreen() = default;
    explicit SeasonScreen(SeasonReport report) : report_(std::move(report)) {}

    std::string Title() const override { return Strings::LeaderboardTitleLabel(); }
    bool ShowChatButton() const override { return false; }

    /// Once a second. The question for new figures waits for its answer.
    void Tick() {
        // Without the flag, an overdue update would send a request at every tick until the answer
        // came.
        if (!isAsking_ && report_.NextUpdate <= Engine::Clock::UtcNow()) {
            isAsking_ = true;
            SendToLobby(ToLobby::RequestLeaderboardData());
        }
        // Needed even when nothing was asked, because the countdown texts are worked out from the
        // clock when they are read.
        NotifyViewModelChanged();
    }

    bool HasReport() const { return report_.Data != nullptr; }
    bool IsSeasonActive() const { return HasReport() && report_.Data->SeasonActive; }
    // A start counts from just ahead up to and including 30 days; one further off, or already
    // past, is treated as not scheduled.
    bool IsNextSeasonScheduled() const {
        const double seconds = SecondsUntil(report_.NextSeasonStart);
        return seconds > 0 && seconds <= 30 * secondsPerDay;
    }
    std::string NextUpdateText() const {
        const double seconds = SecondsUntil(report_.NextUpdate);
        // The same limit at which Tick asks for new figures.
        if (seconds <= 0) return Strings::NextLeagueDataUpdateInProgress();
        return seconds > 60 ? Strings::NextLeagueDataUpdateFormatMin(seconds / 60)
                            : Strings::NextLeagueDataUpdateFormatSec(int64_t(seconds) % 60);
    }

    static void Fields(auto&& f) {
        using Self = SeasonScreen;
        f(Extends<Self, IScreenViewModel>);
        f(Member<&Self::HasReport>);
        f(Member<&Self::IsSeasonActive>);
        f(Member<&Self::IsNextSeasonScheduled>);
        f(Member<&Self::NextUpdateText>);
    }

protected:
    const SeasonReport& Report() const { return report_; }
    static double SecondsUntil(DateTime moment) { return moment.SecondsSince(Engine::Clock::UtcNow()); }
    virtual void ShowReport() = 0;

    void OnActivate() override {
        // An answer that came while the screen was inactive may not have reached the handler
        // below, and a flag left set would block further requests.
        isAsking_ = false;
        WhileActive(Data().LeaderboardData, [this](const auto& data) {
            isAsking_ = false;
            // The order matters: ShowReport builds from report_, and the notification must find
            // both renewed.
            report_ = SeasonReport(data);
            ShowReport();
            NotifyViewModelChanged();
        });
    }

private:
    SeasonReport report_;
    bool isAsking_ = false;
};

/// One league.
template <ScreenId id, League league>
class LeagueScreen : public Screen<id, SeasonScreen> {
public:
    // The report must carry data, because ShowReport dereferences it. Called from a constructor,
    // the virtual call resolves to this class's own version, which is the one wanted. It also
    // means that League is set before any getter runs.
    explicit LeagueScreen(SeasonReport report) : Screen<id, SeasonScreen>(std::move(report)) { ShowReport(); }

    std::shared_ptr<LeagueViewModel> League;
    std::string NextSeasonInfoText() const {
        // The base class depends on a template parameter, so its members are found only through
        // "this->".
        if (!this->IsNextSeasonScheduled()) return Strings::NoActiveSeasonInfoText();
        const double seconds = this->SecondsUntil(this->Report().NextSeasonStart);
        // Days are cut off and the hours get one added, so the text does not come down to 0 hours.
        // With 2 days and 5.5 hours left, 192600 s gives 2 days and 53 % 24 + 1 = 6 hours.
        return Strings::NextSeasonInfoTextFormatDaysTime(int64_t(seconds / secondsPerDay),
                                                         int64_t(seconds / secondsPerHour) % 24 + 1);
    }
    std::string PastSeasonPlayerRankingText() const { return Strings::PastSeasonRankFormatRank(League->Rank); }
    // Rank 0 means that there is no rank to show.
    bool ShowPastSeasonPlayerRankingText() const { return !this->IsSeasonActive() && League->Rank != 0; }

    static void Fields(auto&& f) {
        using Self = LeagueScreen;
        f(Extends<Self, SeasonScreen>);
        f(Member<&Self::League>);
        f(Member<&Self::NextSeasonInfoText>);
        f(Member<&Self::PastSeasonPlayerRankingText>);
        f(Member<&Self::ShowPastSeasonPlayerRankingText>);
    }

private:
    void ShowReport() override { League = std::make_shared<LeagueViewModel>(league, *this->Report().Data); }
};

// A named type for one league; its behaviour and its constructor, which needs a filled report,
// come from the template.
struct LeaderboardSoloScreenViewModel final : LeagueScreen<ScreenId::LeaderboardSoloScreen, League::Solo> {
    using LeagueScreen::LeagueScreen;
    static void Fields(auto&& f) { f(Extends<LeaderboardSoloScreenViewModel, LeagueScreen>); }
};
struct LeaderboardPvpScreenViewModel final : LeagueScreen<ScreenId::LeaderboardPvpScreen, League::Pvp> {
    using LeagueScreen::LeagueScreen;
    static void Fields(auto&& f) { f(Extends<LeaderboardPvpScreenViewModel, LeagueScreen>); }
};

/// The season with both leagues. It opens empty and asks at once.
class LeaderboardCoverScreenViewModel final : public Screen<ScreenId::LeaderboardScreen, SeasonScreen> {
public:
    // Both are null until the first report, which IsRanked allows for.
    std::shared_ptr<LeagueViewModel> Solo, Pvp;
    Command ShowSoloLeaderboardCommand() const { return OpenLeague(UI::ScreenId::LeaderboardSoloScreen); }
    Command ShowPvpLeaderboardCommand() const { return OpenLeague(UI::ScreenId::LeaderboardPvpScreen); }

    std::string PlayerName() const { return Data().FullUsername(); }
    bool ShowProfileLevelWarning() const { return HasReport() && Data().GetPlayerProfileLevel() < MinProfileLevel(); }
    std::string ProfileLevelWarningText() const {
        return Strings::LeaderboardInfoFormatMinProfileLevel(MakeProfileLevelDisplayValue(MinProfileLevel()));
    }
    bool ShowSoloRank() const { return IsRanked(Solo); }
    bool ShowPvpRank() const { return IsRanked(Pvp); }
    // Once there is a report, each league shows exactly one of three things: the level warning,
    // the rank, or the note that there is none. The warning wins even over an existing rank.
    bool ShowNoSoloRank() const { return HasReport() && !ShowProfileLevelWarning() && !IsRanked(Solo); }
    bool ShowNoPvpRank() const { return HasReport() && !ShowProfileLevelWarning() && !IsRanked(Pvp); }

    bool IsSeasonScheduled() const { return IsSeasonActive() || IsNextSeasonScheduled(); }
    /// How much of the season, or of the pause before the next one, is over; in per cent. Above 100 the lobby is late.
    float SeasonProgress() const {
        if (!IsSeasonScheduled()) return leastSeasonProgress;
        // Start and target are chosen by the same test, so they bound the same span: the season
        // while it is active, else the pause from its end to the next start.
        const DateTime start = IsSeasonActive() ? Report().Data->CurrentSeasonStartDate.Utc : Report().SeasonEnd;
        const double length = SeasonTarget().SecondsSince(start);
        const double passed = Engine::Clock::UtcNow().SecondsSince(start);
        // With 25 of 100 days over this is 25; with 2 days over, the 2 is raised to 4. The test
        // for 0 avoids a division by zero.
        return length == 0 ? leastSeasonProgress : std::max(leastSeasonProgress, float(100 * passed / length));
    }
    std::string FooterMessageText() const {
        // Must come before the plain test for an active season: the end has passed, but the last
        // report still calls the season active.
        if (IsSeasonActive() && SecondsUntil(Report().SeasonEnd) <= 0) return Strings::NextLeagueDataUpdateInProgress();
        if (IsSeasonActive()) return Strings::SeasonEndsInLabel();
        return IsNextSeasonScheduled() ? Strings::NextSeasonStartsInLabel() : Strings::NoSeasonScheduledLabel();
    }
    std::string FooterTimeSpanText() const {
        return IsSeasonScheduled() ? SeasonCountdown(SecondsUntil(SeasonTarget())) : "";
    }

    static void Fields(auto&& f) {
        using Self = LeaderboardCoverScreenViewModel;
        f(Extends<Self, SeasonScreen>);
        f(Member<&Self::Solo>);
        f(Member<&Self::Pvp>);
        f(Member<&Self::ShowSoloLeaderboardCommand>);
        f(Member<&Self::ShowPvpLeaderboardCommand>);
        f(Member<&Self::PlayerName>);
        f(Member<&Self::ShowProfileLevelWarning>);
        f(Member<&Self::ProfileLevelWarningText>);
        f(Member<&Self::ShowSoloRank>);
        f(Member<&Self::ShowPvpRank>);
        f(Member<&Self::ShowNoSoloRank>);
        f(Member<&Self::ShowNoPvpRank>);
        f(Member<&Self::IsSeasonScheduled>);
        f(Member<&Self::SeasonProgress>);
        f(Member<&Self::FooterMessageText>);
        f(Member<&Self::FooterTimeSpanText>);
    }

private:
    void OnActivate() override {
        // The base class sets up the handler that receives the reports, so this call must stay in
        // the override.
        SeasonScreen::OnActivate();
        ForgetBadges();
    }
    // Done again on leaving, for notifications that came in while the screen was shown.
    void OnDeactivate() override { ForgetBadges(); }
    static void ForgetBadges() {
        // The screen may be deactivated when there is no client context, and then there is nothing
        // to remove them from.
        if (ClientContext::IsAvailable()) Context().NotificationManager.RemoveNotification("Leaderboard/");
    }

    void ShowReport() override {
        Solo = std::make_shared<LeagueViewModel>(League::Solo, *Report().Data);
        Pvp = std::make_shared<LeagueViewModel>(League::Pvp, *Report().Data);
    }

    // The league screen builds its content from the report in its constructor, so there is no
    // command before one has arrived. With it, the league screen has figures at once without
    // asking the lobby.
    Command OpenLeague(UI::ScreenId screen) const { return HasReport() ? OpenScreen(screen, Report()) : nullptr; }
    int32_t MinProfileLevel() const { return HasReport() ? Report().Data->MinProfileLevelForLeaderboard : 0; }
    bool IsRanked(const std::shared_ptr<LeagueViewModel>& league) const {
        // Taking part is enough, even with rank 0. Too low a profile level hides both.
        return league && (league->Rank != 0 || league->IsParticipating) && !ShowProfileLevelWarning();
    }
    DateTime SeasonTarget() const { return IsSeasonActive() ? Report().SeasonEnd : Report().NextSeasonStart; }
};

/// Lets a `SeasonScreen` tick while it is shown.
class LeaderboardScreenView final : public View {
public:
    void OnStart() override {
        View::OnStart();
        StartRoutine(TickEverySecond());
    }

    static void Fields(auto&& f) { f(Extends<LeaderboardScreenView, View>); }

private:
    Engine::Routine TickEverySecond() {
        // The first tick comes before the first wait, so an overdue request goes out without a
        // second's delay. The data context is read anew each round; once it is no SeasonScreen,
        // the routine ends, and only OnStart starts it.
        while (auto* screen = DataContext().As<SeasonScreen>()) {
            screen->Tick();
            co_await Engine::Seconds(1);
        }
    }
};

static_assert(Engine::Registered<LeaderboardScreenView>);
static_assert(ScreenEntry<LeaderboardCoverScreenViewModel>);
static_assert(ScreenEntry<LeaderboardSoloScreenViewModel, SeasonReport>);
static_assert(ScreenEntry<LeaderboardPvpScreenViewModel, SeasonReport>);

}  // namespace Vornholt::UI
