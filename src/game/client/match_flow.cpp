#include "game/client/match_flow.h"

#include "client/context/analytics.h"
#include "client/context/attribution_tracking_events.h"
#include "client/context/cached_prefs.h"
#include "client/context/client_configuration.h"
#include "client/context/client_context.h"
#include "client/context/i_lobby.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/render/quality.h"
#include "game/client/client_map_service.h"
#include "game/client/connection_statistics.h"
#include "game/client/objects/client_npcs.h"
#include "game/client/objects/unit_marks.h"
#include "game/core/items/item_configuration_specification.h"
#include "game/core/items/permanent_modifier_specification.h"
#include "game/core/loading/catalogue.h"
#include "game/core/records/preload_pass.h"
#include "game/server/i_server_map_service.h"
#include "protocol/lobby/connection.h"
#include "protocol/lobby/local_match.h"
#include "protocol/lobby/profile.h"
#include "protocol/match/server_to_client/match_flow.h"

namespace Vornholt::Game::Client {

using Common::GameMode;
using Common::ServerMapState;
using Common::Team;
using Common::Teams;
using Attribution = AttributionTrackingEvents;

namespace {

const Logger flowLog = Logger::Get("ClientMapService");

void Report(Attribution event) { LogAttributionTrackingEvent(event); }

}  // namespace

// --- Loading

bool MatchFlow::NeedsServer() const { return ClientContext::Current().Phase <= ServerMapState::InMatch; }

void MatchFlow::OnPreload(const FromServer::Preload& message) {
    Core::IMap& map = mapService_.Map();
    // A pass for each record: an id that is named twice gets two models.
    const auto preload = [&](const Core::Preloadable* record) {
        Core::PreloadPass pass{map, mapService_.WorldObjectPoolManager(), false,
                               static_cast<Core::CommonStatics::QualitySettingsLevel>(Engine::Quality::Level()),
                               Configuration().MapObjectObjectTemplate};
        if (record) record->Preload(pass);
    };
    if (const auto* mode = mapService_.GameModeSpecification()) {
        preload(mode->Behavior.Get());
        preload(mode->GuidedMatchModifier.Get());
        for (const auto& modifier : mode->HumanPlayerModifiers) preload(modifier.Get());
    }
    preload(&map.MapSpecification());
    mapService_.WorldObjectPoolManager().PreloadObject(UnitMarks::Template());
    if (message.MapObjects.empty()) return;

    for (const std::string& id : message.MapObjects) {
        try {
            preload(map.GetMapObjectSpecification(id));
        } catch (const Core::MissingRecordError& missing) {
            flowLog.Warn("couldn't preload " + id, missing);
        }
    }
    for (const auto* component : map.Components()) preload(component);
    for (const auto* item : map.DefaultItemConfigurations()) preload(item);
}

// --- Phases

bool MatchFlow::IsBeginnersMatch() const {
    const auto& level = ClientContext::Current().DataContext.ProfileLevel;
    return level && level->Level <= 1 && mapService_.GameMode() != GameMode::Tutorial1;
}

void MatchFlow::OnStartPhase(const FromServer::StartPhase& message) {
    flowLog.Debug("starting phase: " + Engine::ToText(message.Phase));
    ClientContext& context = ClientContext::Current();
    context.Phase = message.Phase;
    context.PhaseDurationSec = message.PhaseDurationSec;
    context.CurrentPhaseTimeSec = message.PhaseTimeSec;

    if (message.Phase == ServerMapState::PreparationPhase && IsBeginnersMatch()) Report(Attribution::MatchStarted);
    if (message.Phase == ServerMapState::InMatch) {
        if (FrameRateMeter* meter = FrameRateMeter::Find()) meter->MeasuresMatch = true;
    }
    // Who reconnects after the end may first hear of a later phase, and needs the summary to leave all the same.
    if (message.Phase >= ServerMapState::MatchFinished && !std::exchange(finished_, true))
        FinishMatch(message.WinningTeam);
}

void MatchFlow::ReportMinutesPlayed() {
    static constexpr struct {
        float Minutes;
        Attribution Event;
    } milestones[] = {{1, Attribution::InMatch1Min}, {5, Attribution::InMatch5Min}, {10, Attribution::InMatch10Min}};

    const ClientContext& context = ClientContext::Current();
    if (reportedMilestones_ == std::size(milestones) || context.Phase != ServerMapState::InMatch) return;
    if (context.CurrentPhaseTimeSec < milestones[reportedMilestones_].Minutes * 60 || !IsBeginnersMatch()) return;
    if (reportedMilestones_ == 0) Report(Attribution::MatchStarted);
    Report(milestones[reportedMilestones_++].Event);
}

// --- The end

void MatchFlow::FinishMatch(Team winner) {
    ClientContext& context = ClientContext::Current();
    if (context.RunLocal()) {
        const ToLobby::LocalMatchResult result(Server::IServerMapService::Current().MatchResult());
        context.LocalMatchResult = std::make_shared<ToLobby::LocalMatchResult>(result);
        SendToLobby(result);
    }
    // No further tick comes that would let tracks and engines rest.
    for (const auto& unit : mapService_.AllUnits()) unit->ShowStanding();
    mapService_.OnMatchOver.RaiseGuarded(winner);
    mapService_.GameMode() == GameMode::Tutorial1 ? FinishTutorial(winner) : FinishBattle(winner);
    if (FrameRateMeter* meter = FrameRateMeter::Find()) meter->SendFPSStatistics();
}

void MatchFlow::FinishBattle(Team winner) {
    if (IsBeginnersMatch()) {
        Report(Attribution::MatchPlayed);
        if (winner == mapService_.PlayerTeam()) Report(Attribution::MatchWon);
    }
    const Team loser = winner == Team::Team01 ? Team::Team02 : Team::Team01;
    for (const auto& tower : mapService_.ClientControlTowers()) {
        if (tower->Team() == loser) tower->SetHullPoints(0);
    }
}

void MatchFlow::FinishTutorial(Team winner) {
    const bool isCompleted = Teams::IsPlayerTeam(winner);
    SendToLobby(ToLobby::GameMetrics("Tutorial completed", 80, isCompleted ? 1 : 2, 0));
    if (isCompleted) {
        AnalyticsEvent::TutorialComplete(AnalyticsEventExtensions::Tutorial1Id);
        Report(Attribution::TutorialFinished);
        CachedPrefs::Lobby::SetSkipTutorial(true);
        CachedPrefs::Lobby::TriggerPlayerLevel2Tutorial.Set(true);
        CachedPrefs::Save();
    } else {
        AnalyticsEvent::TutorialSkip(AnalyticsEventExtensions::Tutorial1Id);
        Report(Attribution::TutorialSkipped);
        mapService_.FinishMap();  // no summary comes whose button would lead back
    }
    SendToLobby(ToLobby::GameMetrics("Game entered", 100, 0, 0));
}

}  // namespace Vornholt::Game::Client
