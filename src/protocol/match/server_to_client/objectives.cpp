/*
 * Ties the messages about objectives to their tags and writes the state messages as one line of
 * text. Their ToString methods format the fields directly, with lists joined by commas first;
 * messages that report a single event, such as ControlPointAttacked, have no text here.
 */
#include "protocol/match/server_to_client/objectives.h"

#include "engine/core/text.h"
#include "net/wire/codec.h"
#include "protocol/match/server_to_client/rows.h"

namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient {

using Net::Tag;

constinit const Net::MessageRows objectivesRows = {
    Tag<CapturableObjectTeamChanged>(120), Tag<DominationState>(132),         Tag<ControlPointState>(133),
    Tag<ObserverSpotState>(137),           Tag<DestructibleObjectState>(138), Tag<DominationPointsWarning>(142),
    Tag<CaptureableObjectState>(163),      Tag<PowerUpSpotState>(165),        Tag<ControlPointAttacked>(166),
    Tag<ControlPointDefended>(167),        Tag<PowerUpPickedUp>(168),         Tag<ControlPointCompleted>(187),
    Tag<ControlTowerState>(188),
};

std::string DestructibleObjectState::ToString() const {
    return Engine::Format(
        "DestructibleObjectState = {{ InstanceId: {0}, HullPoints: {1}, RespawnTick: {2} InstantChange: {3} "
        "RemainingRespawnTime: {4} }}",
        InstanceId, HullPoints, RespawnTick, InstantChange, RemainingRespawnTime);
}

std::string CaptureableObjectState::ToString() const {
    return Engine::Format(
        "CaptureableObjectState = {{ InstanceId: {0}, Team: {1}, CapturingTeam: {2}, CapturingState: {3} }}",
        InstanceId, Team, CapturingTeam, CapturingState);
}

std::string ObserverSpotState::ToString() const {
    return Engine::Format("ObserverSpotState = {{ InstanceId: {0}, Team: {1}, }}", InstanceId, Team);
}

// The two domination point pools are not shown. FilledHatches is joined beforehand, so hatches 0
// and 2 read "FilledHatches: 0, 2".
std::string ControlPointState::ToString() const {
    return Engine::Format(
        "ControlPointState = {{ InstanceId: {0}, NumActivatedHatches: {1}, FilledHatches: {2}, AnimateHatch: {3}, "
        "SentryInstanceId: {4}, Activated: {5} }}",
        InstanceId, NumActivatedHatches, Engine::Join(", ", FilledHatches), AnimateHatch, SentryInstanceId, Activated);
}

// These are plain literals and not format strings, so the braces stand single: points of 1.5 and
// 2.5 give "DominationState = { 1.5, 2.5 }". The empty case is apart because the joined form would
// leave two spaces between the braces.
std::string DominationState::ToString() const {
    if (dominationPoints.empty()) return "DominationState = {}";
    return "DominationState = { " + Engine::Join(", ", dominationPoints) + " }";
}

// Deactivated is not shown, so an empty spot reads the same whether or not another power-up will
// come.
std::string PowerUpSpotState::ToString() const {
    return Engine::Format("PowerUpSpotState = {{ InstanceId: {0}, PowerUp: {1} }}", InstanceId, PowerUpNr);
}

std::string ControlTowerState::ToString() const {
    return Engine::Format(
        "ControlTowerState = {{ InstanceId: {0}, PreferredTargets: {1}, MarchingCreepsInRange: {2} }}", InstanceId,
        Engine::Join(", ", PreferredTargets), MarchingCreepsInRange);
}

}  // namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient
