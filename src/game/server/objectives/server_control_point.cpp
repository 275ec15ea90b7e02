/*
 * Adds domination and sentries to the capture of an objective. A tick updates the sentries, runs
 * the inherited capture step, and then drains the enemy of whichever team holds the point, either
 * from the match's points or from a pool kept here. Existing sentry units bar the capture step
 * through CanBeCaptured, which also freezes a capture already under way. Changes to pools, team or
 * sentry count only raise a flag, and OnNetworkSync turns it into one state message; attacks,
 * defenses and single sentries are announced directly.
 */
#include "game/server/objectives/server_control_point.h"

#include <cmath>

#include "engine/core/require.h"
#include "engine/core/scene_object.h"
#include "game/server/i_server_map_service.h"
#include "game/server/npcs/npc_controller.h"
#include "game/server/npcs/server_npc.h"
#include "protocol/match/server_to_client/objectives.h"

namespace Vornholt::Game::Server {

using Common::TeamExtensions;
using Common::Teams;

namespace {

const ServerObjectEntry<ServerControlPoint, Core::ControlPointSpecification> controlPointEntry;

using ModeValues = Core::ControlPointSpecification::GameModeSpecification;

/// All unset for a mode without an entry.
ModeValues ValuesOfMode(const Core::ControlPointSpecification& specification, Common::GameMode mode) {
    const ModeValues* values = specification.GetGameModeSpecification(mode);
    return values ? *values : ModeValues{};
}

// NaN marks a mode value as unset, so 0 is a real setting: a mode value of 0 yields 0 and not the
// fallback. An override wins over both.
float FirstSet(std::optional<float> overridden, float ofGameMode, float otherwise) {
    return overridden.value_or(std::isnan(ofGameMode) ? otherwise : ofGameMode);
}

// Both the full state and the sentry announcement start from this, so either one brings the client
// the current pools.
std::shared_ptr<ToClient::ControlPointState> NewState(const ServerControlPoint& point) {
    auto message = point.NewMessage<ToClient::ControlPointState>();
    message->Team1DominationPointPool = point.GetDominationPointPool(Common::Team::Team01);
    message->Team2DominationPointPool = point.GetDominationPointPool(Common::Team::Team02);
    return message;
}

}  // namespace

ServerControlPoint::ServerControlPoint(const Core::ControlPointSpecification& specification, const ObjectOrigin& origin)
    : ServerCaptureableObject(specification, origin),
      specification_(specification),
      gameMode_(ValuesOfMode(specification, origin.MapService.GameMode())),
      sentries_(std::make_unique<SentryController>(*this)) {
    AddKind<ServerControlPoint>();
    // Every slot starts full. The call reads gameMode_ and specification_, which are initialized
    // by now.
    dominationPointPool_.fill(DominationPoolPerTeam());
}

// Defined here because the header only declares SentryController, and unique_ptr needs the
// complete type to delete it.
ServerControlPoint::~ServerControlPoint() = default;

void ServerControlPoint::Init() {
    // The base subscribes to team changes and sets visibility, so it comes before the point's own
    // subscriptions.
    ServerCaptureableObject::Init();
    subscriptions_.push_back(OnAttacked.Subscribe([this](auto, auto owner) { AnnounceAttack(owner); }));
    subscriptions_.push_back(
        OnDefended.Subscribe([this](auto, auto owner, const auto& defenders) { AnnounceDefense(owner, defenders); }));
    // This flag belongs to the whole match, so a capture of any control point sets it.
    subscriptions_.push_back(
        OnCaptured.Subscribe([this](auto, const auto&) { MapService().FirstControlPointCaptured = true; }));
    // The state message carries the team's sentry count, which can change through sentries built
    // elsewhere.
    subscriptions_.push_back(MapService().OnSentryCountChanged.Subscribe([this] { RequireSync(); }));
}

void ServerControlPoint::InternOnDestroyEvent() {
    // The handlers capture this point, so they are dropped before the sentries and the base are
    // torn down.
    subscriptions_.clear();
    sentries_->Release();
    ServerCaptureableObject::InternOnDestroyEvent();
}

// --- Values

float ServerControlPoint::CapturePointsPerSecondPerTank(Common::Team team) const {
    // The base is named explicitly because a plain call would dispatch back to this override and
    // never end. Its result, which depends on the level, is the last resort after the override and
    // the mode.
    return FirstSet(OverrideCapturePointsPerSecondPerTank, gameMode_.CapturePointsPerSec,
                    ServerCaptureableObject::CapturePointsPerSecondPerTank(team));
}

float ServerControlPoint::DominationLossPerSec() const {
    return FirstSet(OverrideDominationLossPerSec, gameMode_.DominationLossPerSec,
                    specification_.DominationLossPerControlPointPerSec);
}

// The last fallback is the resolved normal loss, override included. With a normal override of 3
// and nothing set for bots, a team of bots also loses 3 per second.
float ServerControlPoint::BotsOnlyDominationLossPerSec() const {
    return FirstSet(OverrideBotsOnlyDominationLossPerSec, gameMode_.BotsOnlyDominationLossPerSec,
                    DominationLossPerSec());
}

float ServerControlPoint::DominationPoolPerTeam() const {
    // The empty braces stand for an absent override: the pool size can only come from the mode or
    // the record.
    return FirstSet({}, gameMode_.DominationPoolPerTeam, specification_.DominationPoolPerTeam);
}

float ServerControlPoint::SentryBuildDurationSec() const {
    return FirstSet(OverrideSentryBuildDurationSec, gameMode_.SentryBuildDurationSec,
                    specification_.SentryBuildDurationSec);
}

// --- Domination

void ServerControlPoint::OnTick() {
    // Units are updated first, so that the capture step below decides on this tick's list of
    // sentries.
    sentries_->UpdateUnits();
    ServerCaptureableObject::OnTick();
    // The team is read after the capture step, so a point taken in this tick already drains for
    // its new holder. A neutral point drains nobody.
    if (Teams::IsPlayerTeam(Team())) Drain(TeamExtensions::GetEnemyTeam(Team()));
}

void ServerControlPoint::Drain(Common::Team team) {
    IServerMapService& match = MapService();
    // The rate depends on the team that loses points, not on the one holding the point.
    const float perSecond = match.IsBotsOnlyTeam(team) ? BotsOnlyDominationLossPerSec() : DominationLossPerSec();
    const float loss = perSecond * match.SecondsPerTick();
    // Without pools the loss comes straight off the match's points for the team, and nothing is
    // stored at this point.
    if (!match.UseDominationPointPool()) {
        match.ManipulateDominationPoints(team, -loss);
        return;
    }
    const float pool = GetDominationPointPool(team);
    if (pool <= 0) return;
    // The loss is capped at what is left: a pool of 0.3 with a loss of 0.5 ends at exactly 0. The
    // completion message then goes out in this tick, and later ticks return at the check above, so
    // it is not repeated.
    SetDominationPointPool(team, pool - std::min(pool, loss));
    if (GetDominationPointPool(team) > 0) return;
    auto message = std::make_shared<ToClient::ControlPointCompleted>();
    message->Team = team;
    match.SendToAll(message);
}

float ServerControlPoint::GetDominationPointPool(Common::Team team) const {
    return Engine::At(dominationPointPool_, TeamExtensions::ToTeamIndex(team));
}

void ServerControlPoint::SetDominationPointPool(Common::Team team, float value) {
    Engine::At(dominationPointPool_, TeamExtensions::ToTeamIndex(team)) = value;
    // Clients show the pools, so each change asks for a sync, which includes every tick of
    // draining.
    RequireSync();
}

void ServerControlPoint::SetControlPointState(Common::Team team, float percentage) {
    if (!Teams::IsPlayerTeam(team)) return;
    // It is the enemy's pool that shrinks. A percentage of 25 leaves 0.75 of the record's pool, so
    // 300 out of 400.
    SetDominationPointPool(TeamExtensions::GetEnemyTeam(team),
                           (100 - percentage) / 100 * specification_.DominationPoolPerTeam);
}

// --- Sentries

bool ServerControlPoint::CanBeCaptured() const { return sentries_->Units().empty(); }

bool ServerControlPoint::HasFreeSentrySlots() const { return sentries_->HasFreeSlots(); }

bool ServerControlPoint::SentriesActive() const { return sentries_->UnitsActive(); }

void ServerControlPoint::BuildSentryImmediately() { sentries_->BuildSentryImmediately(); }

const Core::HatchManager* ServerControlPoint::HatchManager() const {
    return ModelObject() ? ModelObject()->GetComponentInChildren<Core::HatchManager>() : nullptr;
}

void ServerControlPoint::OnTeamChange(Common::Team before, Common::Team now) {
    ServerCaptureableObject::OnTeamChange(before, now);
    // The sentry count in the state is that of the holding team, so a new holder makes the last
    // state sent outdated.
    RequireSync();
    sentries_->ResetSentries();
}

// The result is an index into the model's spawn points, so the third one gives 2. It is -1 when
// the model has no hatches or the sentry's spawn point is not among them.
int32_t ServerControlPoint::HatchOf(const ServerNpc& sentry) const {
    const Core::HatchManager* hatches = HatchManager();
    if (!hatches) return -1;
    const auto& points = hatches->SpawnPoints;
    const auto found = std::ranges::find(points, sentry.SpawnPoint);
    return found == points.end() ? -1 : static_cast<int32_t>(found - points.begin());
}

// --- Telling the clients

void ServerControlPoint::AnnounceAttack(Common::Team controllingTeam) const {
    auto message = std::make_shared<ToClient::ControlPointAttacked>();
    message->DisplayName = DisplayName();
    MapService().SendTo(controllingTeam, message);
}

void ServerControlPoint::AnnounceDefense(Common::Team controllingTeam, const PlayerIds& defenders) const {
    auto message = std::make_shared<ToClient::ControlPointDefended>();
    message->DisplayName = DisplayName();
    message->Players = defenders;
    MapService().SendTo(controllingTeam, message);
}

// Sent at once instead of waiting for the sync, since it describes a single event. It names one
// hatch and leaves the count and the list of filled hatches unset.
void ServerControlPoint::AnnounceSentry(const ServerSentry& sentry, bool activated) const {
    const auto message = NewState(*this);
    message->AnimateHatch = HatchOf(sentry);
    message->SentryInstanceId = sentry.InstanceId();
    message->Activated = activated;
    SendTo(ServerPlayerPredicate::IsVisible, message);
}

// Separate from the base's private method of the same name, which builds the capture progress.
// This one carries pools and hatches, and a hatch entry may be -1.
MessageToClient ServerControlPoint::StateMessage() const {
    const auto message = NewState(*this);
    message->NumActivatedHatches = MapService().GetSentryCount(Team());
    for (const auto& sentry : sentries_->Units()) message->FilledHatches.push_back(HatchOf(*sentry));
    return message;
}

void ServerControlPoint::OnNetworkSync() {
    // Reading and clearing the flag in one step merges all requests since the last sync into one
    // message.
    if (std::exchange(syncRequired_, false)) SendTo(ServerPlayerPredicate::IsVisible, StateMessage());
}

void ServerControlPoint::OnVisibilityChanged(Clients clients, bool visible) {
    // The base sends the capture state and the next line the control point state; a client that
    // gains sight needs both.
    ServerCaptureableObject::OnVisibilityChanged(clients, visible);
    if (visible) MapService().SendTo(clients, StateMessage());
}

}  // namespace Vornholt::Game::Server
