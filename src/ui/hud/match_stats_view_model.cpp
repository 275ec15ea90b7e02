#include "ui/hud/match_stats_view_model.h"

#include "client/context/analytics.h"
#include "client/context/cached_prefs.h"
#include "client/context/client_context.h"
#include "client/context/client_statics.h"
#include "engine/core/field_table.h"
#include "protocol/lobby/match_making.h"
#include "ui/framework/view.h"
#include "ui/hud/hud_context.h"
#include "ui/hud/hud_manager.h"
#include "ui/hud/match_summary.h"
#include "ui/hud/report_player_command.h"
#include "ui/widgets/scene_singleton.h"

namespace Vornholt::UI {

/// The view of the scoreboard pop-up.
class MatchStatsControl final : public ViewBehaviour<MatchStatsViewModel> {
public:
    void OnEnable() override { ViewModel()->SetPlayers(); }

    static void Fields(auto&& f) { f(Extends<MatchStatsControl, ViewBehaviour>); }
};

namespace {

static_assert(Engine::Registered<MatchStatsViewModel, MatchStatsRowViewModel, MatchStatsControl, MatchStats>);

constexpr size_t rowsPerSide = 4;
constexpr int32_t beginnerMatches = 3;

void EvaluateAnalyticsEvents() {
    using Events = Game::Client::AnalyticsEventExtensions;
    ClientContext& context = ClientContext::Current();
    const auto& match = context.DataContext.MatchMakeResponse;
    if (match && match->GameMode == Common::GameMode::Tutorial1) {
        Events::TutorialLeave(Events::Tutorial1Id);
        context.Tutorial1Running = false;
    }
    const int32_t matchNumber = CachedPrefs::Lobby::RealMatchCounter();
    if (1 <= matchNumber && matchNumber <= beginnerMatches) {
        context.IsBeginnerMatchInProgress = false;
        Events::BeginnerMatchFinished(matchNumber);
    }
}

}  // namespace

MatchStats& MatchStats::Current() {
    return RequireSceneSingleton(FindSceneSingleton<MatchStats>("MatchStats"), "No MatchStats found");
}

MatchStatsRowViewModel::MatchStatsRowViewModel(MatchPlayerData player)
    : player_(std::make_shared<const MatchPlayerData>(std::move(player))) {}

std::string MatchStatsRowViewModel::Name() const {
    return Game::Client::ClientStatics::ShrinkSuffix(player_->PlayerName);
}

Command MatchStatsRowViewModel::AddFriendCommand() {
    return std::make_shared<PostMatchInviteFriendCommmand>(player_->PlayerName, [row = Shared(this)] {
        row->isInvited_ = true;
        row->NotifyViewModelChanged();
    });
}

Command MatchStatsRowViewModel::OpenProfileCommand() const {
    return MakeCommand([this] {
        HudManager::Current().CloseLastPopUp();
        HudManager::Current().OpenMatchProfilePopUp(player_);
    });
}

void MatchStatsViewModel::SetPlayers() {
    BluePlayers.clear();
    RedPlayers.clear();
    const auto addRow = [this](const ClientTank& tank) {
        auto& side = tank.Team() == MatchClient().PlayerTeam() ? BluePlayers : RedPlayers;
        if (side.size() == rowsPerSide) return;
        side.push_back(std::make_shared<MatchStatsRowViewModel>(MatchPlayerData::FromTank(tank)));
    };
    if (const ClientTank* own = FindPlayerTank()) {
        addRow(*own);
        for (const auto& tank : MatchClient().AllTanks()) {
            if (!tank->Mine()) addRow(*tank);
        }
    }
    NotifyViewModelChanged();
}

Command MatchStatsViewModel::ClosePopupCommand() const {
    return MakeCommand([] { HudManager::Current().CloseLastPopUp(); });
}

Command MatchStatsViewModel::LeaveMatchButtonCommand() {
    return MakeCommand(
        [this] {
            EvaluateAnalyticsEvents();
            hasLeft_ = true;
            NotifyViewModelChanged();
            MatchSummary::Current().Finish();
        },
        [this] { return !hasLeft_; });
}

}  // namespace Vornholt::UI
