#include <algorithm>

#include "engine/core/text.h"
#include "engine/math/scalar.h"
#include "game/core/records/tank_specification.h"
#include "game/server/objectives/server_base.h"
#include "game/server/objects/server_tank.h"
#include "game/server/server_context.h"
#include "protocol/match/server_to_client/match_flow.h"
#include "server/match/server_map_service.h"

namespace Vornholt::Game::Server {

using Common::MatchEndReason;
using Mode = Common::GameMode;

namespace {

/// How long a reset waits for clients that may not have heard of the end yet.
constexpr double farewellSec = 3;

}  // namespace

uint32_t ServerMapService::GetPhaseStartTick() const {
    switch (gameState_) {
        case State::WaitingForPlayers:
            return waitingForPlayersStartTick_;
        case State::PreparationPhase:
            return preparationPhaseStartTick_;
        case State::InMatch:
            return inMatchStartTick_;
        default:
            return currentTick_;  // the tick stands still
    }
}

float ServerMapService::CurrentPhaseTimeSec() const {
    return ConvertDeltaTicksToSeconds(currentTick_, GetPhaseStartTick());
}

int32_t ServerMapService::PreparationPhaseTimeout() const {
    if (gameMode_ && gameMode_->PreparationDuration >= 0) return Engine::ToInt(gameMode_->PreparationDuration);
    return context_.Tuning().PreparationPhaseTimeout;
}

MessageToClient ServerMapService::GetStartPhasePackage() const {
    const auto message = std::make_shared<ToClient::StartPhase>();
    message->Phase = gameState_;
    message->PhaseTimeSec = CurrentPhaseTimeSec();
    message->PhaseDurationSec =
        static_cast<float>(gameState_ == State::WaitingForPlayers  ? context_.Tuning().WaitingForPlayersTimeout
                           : gameState_ == State::PreparationPhase ? PreparationPhaseTimeout()
                                                                   : 0);
    message->WinningTeam =
        gameState_ >= State::MatchFinished && matchResult_ ? matchResult_->WinningTeam : Team::TeamInvalid;
    return message;
}

// Entering a state

void ServerMapService::SetGameState(State state) {
    if (state <= State::InMatch) phaseStartUtc_ = UtcNow();
    switch (state) {
        case State::WaitingForPlayers:
            waitingForPlayersStartTick_ = currentTick_;
            break;
        case State::PreparationPhase:
            EnterPreparationPhase();
            break;
        case State::InMatch:
            inMatchStartTick_ = currentTick_;
            break;
        case State::MatchFinished:
            SendEconomy();
            break;
        default:
            break;
    }
    StoreGameState(state);
    // The message of the match's end follows when the winner is known.
    if (State::WaitingForPlayers <= state && state <= State::InMatch) SendToAll(GetStartPhasePackage());
}

void ServerMapService::StoreGameState(State state) {
    if (state == gameState_) return;
    GameStateChanged.RaiseGuarded(gameState_, state);
    gameState_ = state;
}

void ServerMapService::EnterPreparationPhase() {
    OpenEconomy();
    preparationPhaseStartTick_ = currentTick_;
    for (const ServerMapPlayer* player : players_) {
        try {
            player->Tank->SetTankConfiguration(*player->Configuration);
        } catch (const std::exception& failure) {
            log.Error("Error in tank configuration of tank: " + player->Tank->Specification().Name.ResourceString,
                      failure);
            throw;
        }
    }
}

// A script may ask for either phase in the tick in which the match ends. A match that ran again could never end.

void ServerMapService::StartPreparationPhase() {
    if (gameState_ < State::MatchFinished) SetGameState(State::PreparationPhase);
}

void ServerMapService::StartMatch() {
    if (gameState_ >= State::MatchFinished) return;
    SetGameState(State::InMatch);
    for (const auto& barrier : All<ServerBaseBarrier>()) barrier->Destroy();
    log.Info("Game is INMATCH state now.");
    for (ServerMapPlayer* player : players_) MarkActive(*player);
}

// The state check, which decides every change that comes by itself

void ServerMapService::CheckGameState() {
    switch (gameState_) {
        case State::WaitingForPlayers:
            return CheckWaitingForPlayers();
        case State::PreparationPhase:
            return CheckPreparationPhase();
        case State::InMatch:
            CheckVictory();
            if (gameState_ == State::InMatch) CheckAbortConditions();
            return;
        case State::MatchFinished:
            return TransmitResults();
        case State::ResultsTransmitted:
            return;  // the lobby core answers
        case State::ResultsAcknowledged:
            if (!OnServerReset.HasListeners() || ClientsMayStillLackTheEnd()) return;
            log.Info("fire server reset event");
            return OnServerReset.Raise();
        default:
            throw std::logic_error(Engine::Format("Unexpected GameState: {0}", gameState_));
    }
}

bool ServerMapService::HasPassed(uint32_t startTick, int32_t seconds) const {
    return currentTick_ > uint64_t{startTick} + ConvertSecondsToTicksUnsigned(static_cast<float>(seconds));
}

void ServerMapService::CheckWaitingForPlayers() {
    if (IsAnybodyAwaited() && SecondsSince(phaseStartUtc_) <= context_.Tuning().WaitingForPlayersTimeout) return;
    ReportMissingPlayers();
    if (HumanPlayers().empty()) return FinishMatch(MatchEndReason::AbortMatch);
    ReplaceMissingPlayers();
    SetGameState(State::PreparationPhase);
}

void ServerMapService::CheckPreparationPhase() {
    if (HasPassed(preparationPhaseStartTick_, PreparationPhaseTimeout()) || GameMode() == Mode::Simulated) StartMatch();

    const auto isAway = [](const ServerMapPlayer* player) { return player->ConnectionLostStatus.IsAway(); };
    if (Common::GameModeExtensions::IsTutorial(GameMode()) && std::ranges::all_of(HumanPlayers(), isAway)) {
        log.Info("All players disconnected, aborting match.");
        FinishMatch(MatchEndReason::AbortMatch);
    }
}

void ServerMapService::CheckVictory() {
    if (GameMode() == Mode::Simulated) return FinishMatch(MatchEndReason::EndMatch);
    if (gameMode_ && gameMode_->CustomMatchFinish) return;

    bool decided = false;
    if (context_.PlayMode() == Common::GamePlayMode::Domination) {
        for (const Team team : Common::Teams::PlayerTeams) {
            if (UseDominationPointPool()) SetDominationPoints(team, SumOfDominationPools(team));
            decided |= GetDominationPoints(team) <= 0;
        }
    } else {
        decided = std::ranges::any_of(baseTargets_, [](const auto& target) { return target->HullPoints() <= 0; });
    }
    if (decided) FinishMatch(MatchEndReason::EndMatch);
}

void ServerMapService::CheckAbortConditions() {
    if (GameMode() == Mode::TestMatch) return;
    if (HumanPlayers().empty()) {
        if (!HasPassed(inMatchStartTick_, context_.Tuning().NoPlayersTimeout)) return;
        log.Info("No players connected since start of match. Aborting match.");
        FinishMatch(MatchEndReason::AbortMatch);
    } else if (HasPassed(inMatchStartTick_, context_.Tuning().MaxMatchLengthSec) &&
               !Common::GameModeExtensions::IsTutorial(GameMode())) {
        log.Info(Engine::Format("The match took longer than {0} seconds. Aborting match.",
                                context_.Tuning().MaxMatchLengthSec));
        FinishMatch(MatchEndReason::GrandTimeout);
    } else {
        CheckAllPlayersAfkOrConnectionLost();
    }
}

void ServerMapService::TransmitResults() {
    if (GameMode() == Mode::TestMatch) {
        log.Info("TestMatch finished: " + (matchResult_ ? matchResult_->ToString() : ""));
        return SetGameState(State::ResultsAcknowledged);
    }
    if (matchResult_) lobbyCore_.Send(matchResult_);
    SetGameState(State::ResultsTransmitted);
}

bool ServerMapService::ClientsMayStillLackTheEnd() const {
    if (!matchResult_ || connections_.empty() || SecondsSince(matchResult_->EndUtc) > farewellSec) return false;
    // Stopping drops the datagrams that are not acknowledged yet; what TCP has taken still goes out.
    return gameServer_.UseUdp || gameServer_.PendingMessages() > 0;
}

}  // namespace Vornholt::Game::Server
