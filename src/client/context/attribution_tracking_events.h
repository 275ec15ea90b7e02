#pragma once

#include "engine/core/enum.h"

namespace Vornholt::Game::Client {

/// What the ad-attribution service is told.
ENUM(AttributionTrackingEvents, int32_t, AppLaunched, TutorialStarted, TutorialFinished, TutorialSkipped, LobbyEntered,
     MatchRequested, MatchStarted, MatchPlayed, MatchWon, PvPUnlocked = 11, ProfileValue = 14, AuthenticationInitiated,
     AuthenticationFinished, InMatch1Min, InMatch5Min, InMatch10Min, FirstTankSkillUpgrade = 21, ReturnedWeek1,
     ProfileLevel10, RatingRequested, RatingDone);

/// A failure of the service is logged.
void LogAttributionTrackingEvent(AttributionTrackingEvents kind);

}  // namespace Vornholt::Game::Client

namespace Vornholt::UI {
using Game::Client::AttributionTrackingEvents;
using Game::Client::LogAttributionTrackingEvent;
}  // namespace Vornholt::UI
