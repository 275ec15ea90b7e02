// What the lobby says of matches and of what they earn: levels, rewards, seasons.
#include <algorithm>

#include "client/context/analytics.h"
#include "client/context/attribution_tracking_events.h"
#include "client/context/cached_prefs.h"
#include "client/context/client_context.h"
#include "client/context/lobby_shell.h"
#include "client/context/navigation.h"
#include "game/server/server_context.h"
#include "lobby/connection/lobby_connection.h"
#include "protocol/lobby/account_information.h"
#include "protocol/lobby/leaderboards.h"
#include "protocol/lobby/local_match.h"
#include "protocol/lobby/match_making.h"
#include "protocol/lobby/match_result.h"
#include "protocol/lobby/missions.h"
#include "protocol/lobby/profile.h"
#include "protocol/lobby/rewards.h"
#include "protocol/lobby/tanks.h"

namespace Vornholt::Game::Client {

using Status = FromLobby::MatchMakeResponse::MMStatus;

namespace {

const std::string newSeasonBadge = "Leaderboard/NewSeason/";

void EvaluateTutorialStarted(const FromLobby::MatchMakeResponse& response) {
    if (response.Status != Status::SUCCESS || response.GameMode != Common::GameMode::Tutorial1) return;
    Context().Tutorial1Running = true;
    AnalyticsEvent::TutorialStart(AnalyticsEventExtensions::Tutorial1Id);
    LogAttributionTrackingEvent(AttributionTrackingEvents::TutorialStarted);
}

void UpdateTank(const FromLobby::UpdateTankData& update) {
    FromLobby::UserTankData* tank = Data().FindUserTankData(update.TankId.value_or(""));
    if (!tank) return;
    const int32_t oldLevel = std::exchange(tank->TankLevel, update.TankLevel);
    tank->ExperiencePointsForLevelUp = update.ExperiencePointsForLevelUp;
    tank->ExperiencePointsSinceLevelUp = update.ExperiencePointsSinceTankLevelUp;
    Data().UserTanks.Raise();
    if (oldLevel < tank->TankLevel) Data().UserTankLevelChanged.Raise(*tank, oldLevel);
}

void TrackProfileLevel(int32_t before, int32_t now) {
    constexpr int32_t tenthLevel = 9;
    const auto& rules = Data().GlobalServerData;
    if (before < now) LogAttributionTrackingEvent(AttributionTrackingEvents::ProfileValue);
    if (rules && rules->RegularPvpProfileLevelRequirement == now)
        LogAttributionTrackingEvent(AttributionTrackingEvents::PvPUnlocked);
    if (before < tenthLevel && now >= tenthLevel)
        LogAttributionTrackingEvent(AttributionTrackingEvents::ProfileLevel10);
}

void StoreProfileLevel(const std::shared_ptr<FromLobby::ProfileLevel>& level) {
    if (const auto& previous = Data().ProfileLevel) TrackProfileLevel(previous->Level, level->Level);
    Data().ProfileLevel.Set(level);
}

/// By the board that is still stored; without one, by when there was none last.
bool IsNewSeason(const FromLobby::LeaderboardData& board) {
    if (const auto& stored = Data().LeaderboardData) return stored->SeasonId != board.SeasonId;
    const Engine::DateTime lastCheck = CachedPrefs::Lobby::LastSeasonCheckTime(),
                           start = board.CurrentSeasonStartDate.Utc;
    return lastCheck != Engine::DateTime::Min && start > lastCheck && Context().LoginTime &&
           start < *Context().LoginTime;
}

void CheckNewSeason(const FromLobby::LeaderboardData& board) {
    if (!board.SeasonActive) return;
    ILobbyMain* main = ILobbyMain::Find();
    UI::DefaultNotificationManager& badges = Context().NotificationManager;
    if (IsNewSeason(board)) {
        if (main) main->RemoveNewSeasonNotificationScheduler();
        badges.SetNotification(newSeasonBadge, true);
    } else if (main && board.NextSeasonStartOffsetHours >= 0 && board.NextSeasonStartOffsetHours < 24) {
        main->ScheduleNewSeasonNotification(board.NextSeasonStartOffsetHours);
    }
    // Until the player has looked, the season is new at every start.
    if (badges.HasNotification(newSeasonBadge)) return;
    CachedPrefs::Lobby::LastSeasonCheckTime.Set(Engine::Clock::UtcNow());
    CachedPrefs::Save();
}

std::shared_ptr<FromLobby::LeaderboardData> EmptyBoardsOf(const FromLobby::SeasonData& season) {
    auto board = std::make_shared<FromLobby::LeaderboardData>();
    board->SeasonActive = season.SeasonActive;
    board->CurrentSeasonStartDate = season.CurrentSeasonStartDate;
    board->CurrentSeasonRemainingHours = season.CurrentSeasonRemainingHours;
    board->NextSeasonStartOffsetHours = season.NextSeasonStartOffsetHours;
    board->SeasonId = season.SeasonId;
    return board;
}

bool ShowsLeaderboard() {
    using enum UI::ScreenId;
    const auto screen = Context().ScreenSwitcher ? Context().ScreenSwitcher->CurrentScreen() : nullptr;
    const UI::ScreenId id = screen ? screen->ScreenId() : None;
    return id == LeaderboardScreen || id == LeaderboardSoloScreen || id == LeaderboardPvpScreen;
}

}  // namespace

void LobbyConnection::AddProgressionHandlers() {
    // Matches
    Store(&LobbyData::ActiveMatchData);
    Store(&LobbyData::ReconnectMatchData);
    Store(&LobbyData::PurchasePostBattleBoostResponse);
    On<FromLobby::MatchMakeResponse>([this](const auto& response) {
        EvaluateTutorialStarted(*response);
        if (response->Status == Status::START) Context().PlayMode = response->PlayMode;
        // The lobby hears that he is on his way. The game server does only when the map is loaded.
        if (response->Status == Status::SUCCESS && !response->RunLocal) SendPing();
        Data().MatchMakeResponse.Set(response);
    });
    On<FromLobby::LocalBeginMatch>(
        [](const auto& local) { Server::ServerContext::Current().BeginMatch = local->BeginMatch; });
    On<FromLobby::MatchFinished>([this](const auto& finished) {
        Context().LocalMatchResult = nullptr;
        ToLobby::MatchFinishedAck acknowledgement;
        acknowledgement.AccountId = finished->AccountId;
        acknowledgement.MatchId = finished->MatchId;
        Send(std::move(acknowledgement));
        Data().MatchFinished.Set(finished);
        // Of a local match that ended while the link was lost, it comes to the launcher. The next lobby shows it.
        if (!Context().ScreenSwitcher && Data().AccountInformation)
            Data().AccountInformation->PendingFinishedMatch = finished;
        if (finished->UpdatedTank) UpdateTank(*finished->UpdatedTank);
        if (finished->ProfileData) StoreProfileLevel(finished->ProfileData);
    });

    // Levels and rewards
    On<FromLobby::ProfileLevel>(StoreProfileLevel);
    Store(&LobbyData::ProfileLevelUp);
    Store(&LobbyData::RewardStatus);
    Store(&LobbyData::ProfileRewards);
    Store(&LobbyData::MissionData);
    Store(&LobbyData::TutorialGiftResponse);

    // Seasons
    const auto storeBoards = [](const std::shared_ptr<FromLobby::LeaderboardData>& board) {
        CheckNewSeason(*board);
        Data().LeaderboardData.Set(board);
    };
    On<FromLobby::LeaderboardData>(storeBoards);
    On<FromLobby::SeasonData>([storeBoards](const auto& season) { storeBoards(EmptyBoardsOf(*season)); });
    On<FromLobby::SeasonClosed>([this](const auto&) {
        using Verbosity = ToLobby::RequestLeaderboardData::RequestType;
        ToLobby::RequestLeaderboardData request;
        request.Verbosity = ShowsLeaderboard() ? Verbosity::Full : Verbosity::Short;
        Send(std::move(request));
        Send(ToLobby::RequestRewardStatus());
    });
}

}  // namespace Vornholt::Game::Client
