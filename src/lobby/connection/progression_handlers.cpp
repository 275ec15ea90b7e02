// What the lobby says of matches and of what they earn: levels, rewards, seasons.
#include <algorithm>

#include "client/context/analytics.h"
#include "client/context/cached_prefs.h"
#include "client/context/client_context.h"
#include "client/context/lobby_shell.h"
#include "client/context/navigation.h"
#include "client/context/user_tank.h"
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

void EvaluateTutorialStarted(const FromLobby::MatchMakeResponse& response) {
    if (response.Status != Status::SUCCESS || response.GameMode != Common::GameMode::Tutorial1) return;
    Context().Tutorial1Running = true;
    AnalyticsEvent::TutorialStart(AnalyticsEventExtensions::Tutorial1Id);
    Context().LogAttributionTrackingEvent(AttributionTrackingEvents::TutorialStarted);
}

void UpdateTank(const FromLobby::UpdateTankData& update) {
    FromLobby::UserTankData* tank = Data().FindUserTankData(update.TankId.value_or(""));
    if (!tank) return;
    const int32_t oldLevel = std::exchange(tank->TankLevel, update.TankLevel);
    tank->ExperiencePointsForLevelUp = update.ExperiencePointsForLevelUp;
    tank->ExperiencePointsSinceLevelUp = update.ExperiencePointsSinceTankLevelUp;
    if (oldLevel < tank->TankLevel) Data().UserTankLevelChanged.Raise(*tank, oldLevel);
}

void TrackProfileLevel(int32_t before, int32_t now) {
    constexpr int32_t tenthLevel = 9;
    const auto& rules = Data().GlobalServerData;
    if (before < now) Context().LogAttributionTrackingEvent(AttributionTrackingEvents::ProfileValue);
    if (rules && rules->RegularPvpProfileLevelRequirement == now)
        Context().LogAttributionTrackingEvent(AttributionTrackingEvents::PvPUnlocked);
    if (before < tenthLevel && now >= tenthLevel)
        Context().LogAttributionTrackingEvent(AttributionTrackingEvents::ProfileLevel10);
}

void StoreTanks(const std::shared_ptr<FromLobby::UserTanks>& tanks) {
    const auto previous = Data().UserTanks();
    if (Data().AccountInformation) Data().AccountInformation->UserTanks = tanks;
    Data().UserTanksChanged.Raise();

    const auto recordBefore = [&](const FromLobby::UserTankData& tank) -> const FromLobby::UserTankData* {
        if (!previous) return nullptr;
        const auto found = std::ranges::find(previous->Tanks, tank.TankId, &FromLobby::UserTankData::TankId);
        return found != previous->Tanks.end() ? &*found : nullptr;
    };
    for (const FromLobby::UserTankData& tank : tanks->Tanks) TankNotifications::Update(tank, recordBefore(tank));
}

void UpdateRewardBadge(const FromLobby::RewardStatus& status) {
    Context().NotificationManager.SetNotification(
        "Rewards/", std::ranges::any_of(status.AccountRewards,
                                        [](const auto& reward) { return reward.Unlocked && !reward.Claimed; }));
}

/// By the board that is still stored; without one, by when the player last looked.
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
    const bool isNew = IsNewSeason(board);
    CachedPrefs::Lobby::LastSeasonCheckTime.Set(Engine::Clock::UtcNow());
    CachedPrefs::Save();
    if (isNew) {
        if (main) main->RemoveNewSeasonNotificationScheduler();
        Context().NotificationManager.AddNotification("Leaderboard/NewSeason/");
    } else if (main && board.NextSeasonStartOffsetHours >= 0 && board.NextSeasonStartOffsetHours < 24) {
        main->ScheduleNewSeasonNotification(board.NextSeasonStartOffsetHours);
    }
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

void LobbyConnection::HandleProfileLevel(const std::shared_ptr<FromLobby::ProfileLevel>& level) {
    if (const auto previous = Data().ProfileLevel()) TrackProfileLevel(previous->Level, level->Level);
    if (Data().AccountInformation) Data().AccountInformation->ProfileLevel = level;
    Data().ProfileLevelChanged.Raise();
    ProfileLevel.Raise(level);
}

void LobbyConnection::AddProgressionHandlers() {
    // Matches
    Relay(ActiveMatchData);
    Relay(ReconnectMatchData);
    Relay(PurchasePostBattleBoostResponse);
    On<FromLobby::MatchMakeResponse>([this](const auto& response) {
        EvaluateTutorialStarted(*response);
        Data().MatchMakeResponse = response;
        if (response->Status == Status::START) Context().PlayMode = response->PlayMode;
        MatchMakeResponse.Raise(response);
    });
    On<FromLobby::LocalBeginMatch>(
        [](const auto& local) { Server::ServerContext::Current().BeginMatch = local->BeginMatch; });
    On<FromLobby::MatchFinished>([this](const auto& finished) {
        Data().MatchFinished = finished;
        Context().LocalMatchResult = nullptr;
        ToLobby::MatchFinishedAck acknowledgement;
        acknowledgement.AccountId = finished->AccountId;
        acknowledgement.MatchId = finished->MatchId;
        Send(std::move(acknowledgement));
        // Listeners still see the levels from before the match.
        MatchFinished.Raise(finished);
        if (finished->UpdatedTank) UpdateTank(*finished->UpdatedTank);
        if (finished->ProfileData) HandleProfileLevel(finished->ProfileData);
    });

    // Levels and rewards
    Relay(ProfileRewardReceived);
    On<FromLobby::ProfileLevel>([this](const auto& level) { HandleProfileLevel(level); });
    On<FromLobby::ProfileLevelUp>([this](const auto& levelUp) {
        Data().PendingProfileLevelUp = levelUp;
        ProfileLevelUp.Raise(levelUp);
    });
    On<FromLobby::UserTanks>([this](const auto& tanks) {
        StoreTanks(tanks);
        UserTanks.Raise(tanks);
    });
    On<FromLobby::RewardStatus>([this](const auto& status) {
        UpdateRewardBadge(*status);
        Data().RewardStatus = status;
        RewardStatus.Raise(status);
    });
    On<FromLobby::MissionData>([](const auto& missions) { Data().SetMissionData(missions); });

    // Seasons
    const auto storeBoards = [this](const std::shared_ptr<FromLobby::LeaderboardData>& board) {
        CheckNewSeason(*board);
        Data().LeaderboardData = board;
        LeaderboardData.Raise(board);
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
