/*
 * Moves an objective from one team to another according to the tanks standing in its trigger area.
 * On a tick, StepCapture turns the tanks reported since the last tick into a step of the capture
 * level, and ends in Repel when the owner has worn the level down to 0 or in CompleteCapture when
 * it reaches 1. Both credit players from the ticks stamped in lastTickInside_, so the stamps may
 * be cleared only after the events are raised. A change of team reaches clients through the
 * OnTeamChanged subscription, and the progress through the state message.
 */
#include "game/server/objectives/server_captureable_object.h"

#include "engine/core/scene_object.h"
#include "game/core/scene/callback_handlers.h"
#include "game/server/i_server_map_service.h"
#include "game/server/objects/server_tank.h"
#include "game/server/server_context.h"
#include "protocol/match/server_to_client/objectives.h"

namespace Vornholt::Game::Server {

using Common::CapturableObjectType;
using Common::Teams;

namespace {

const ServerObjectEntry<ServerCaptureableObject, Core::CaptureableObjectSpecification> captureableObjectEntry;

constexpr Common::Team nobody = Common::Team::TeamNeutral;

CapturableObjectType TypeOf(const ServerMapObject& object) {
    if (object.Is<ServerControlPoint>()) return CapturableObjectType::ControlPoint;
    if (object.Is<ServerObserverSpot>()) return CapturableObjectType::ObserverSpot;
    return object.Is<ServerResearchStation>() ? CapturableObjectType::ResearchStation : CapturableObjectType::None;
}

}  // namespace

ServerCaptureableObject::ServerCaptureableObject(const Core::CaptureableObjectSpecification& specification,
                                                 const ObjectOrigin& origin)
    : ServerMapObject(specification, origin), specification_(specification) {
    AddKind<ServerCaptureableObject>();
}

void ServerCaptureableObject::Init() {
    ServerMapObject::Init();
    for (const auto team : Teams::PlayerTeams) SetVisibleByTeam(team);
    // The handler calls the virtual OnTeamChange, so a derived objective adds its own reaction by
    // overriding that method rather than subscribing again.
    teamChanges_ = OnTeamChanged().Subscribe([this](auto before, auto now) { OnTeamChange(before, now); });
}

void ServerCaptureableObject::ChangeModel(SceneObject* modelTemplate, const std::string& clientModelId) {
    ServerMapObject::ChangeModel(modelTemplate, clientModelId);
    // The trigger belongs to the model, so the area has to be pointed at the new model's handler
    // after every change. Without a model, a null handler is passed.
    area_.Watch({ModelObject() ? ModelObject()->GetComponent<Core::CollisionCallbackHandler>() : nullptr});
}

void ServerCaptureableObject::InternOnDestroyEvent() {
    area_.Release();
    ServerMapObject::InternOnDestroyEvent();
}

// --- Capturing

float ServerCaptureableObject::CapturePointsPerSecondPerTank(Common::Team team) const {
    // The argument of value_or is evaluated in any case, so the level is looked up even when the
    // override wins.
    return OverrideCapturePointsPerSecondPerTank.value_or(
        specification_.CapturePointsPerSecondPerTank(MapService().GetCapturableObjectLevel(specification_.Type, team)));
}

std::vector<std::shared_ptr<ServerTank>> ServerCaptureableObject::TanksInRadius() const {
    std::vector<std::shared_ptr<ServerTank>> tanks;
    // The area can report objects other than tanks. Dead tanks stay in the result, so callers have
    // to filter them.
    for (const auto& object : area_.Inside()) {
        if (object->Is<ServerTank>()) tanks.push_back(object->Shared<ServerTank>());
    }
    return tanks;
}

void ServerCaptureableObject::OnTick() {
    ServerMapObject::OnTick();
    // While capture is barred, StepCapture does not run at all: the level neither rises nor falls
    // and nobody is stamped. The area is still cleared below, or tanks that have left would count
    // again on the next tick.
    if (CanBeCaptured() && StepCapture()) SendTo(ServerPlayerPredicate::IsVisible, StateMessage());
    area_.Clear();
}

bool ServerCaptureableObject::StepCapture() {
    // An empty area and a contested one both freeze the capture.
    const auto tanks = TanksInRadius();
    Common::Team present = nobody;
    int livingTanks = 0;
    for (const auto& tank : tanks) {
        if (tank->IsDead()) continue;
        // The first living tank sets the team and later ones must match it. With teams 1, 1 and 2,
        // the third tank finds a count of 2 and a different team, so the step ends before anyone
        // is stamped.
        if (livingTanks++ > 0 && tank->Team() != present) return false;
        present = tank->Team();
    }
    if (!Teams::IsPlayerTeam(present)) return false;
    for (const auto& tank : tanks) {
        if (tank->Owner()) lastTickInside_[tank->Owner()->ClientId] = CurrentTick();
    }

    const Common::Team owner = Team();
    // The rate follows the level of the owner, not of the attackers. Two living tanks at 0.05 per
    // second and 0.1 seconds per tick give a step of 0.01.
    const float step =
        static_cast<float>(livingTanks) * CapturePointsPerSecondPerTank(owner) * MapService().SecondsPerTick();
    // A new team can only become the capturing one at level 0, so progress is never inherited from
    // another team.
    if (present != owner && present != capturingTeam_ && captureLevel_ <= 0) {
        capturingTeam_ = present;
        lastAttackStartedTick_ = CurrentTick();
        OnAttacked.Raise(capturingTeam_, owner);
    }

    // The owner wears down an attack, and on a neutral objective so does a rival. If team 1 has
    // 0.3 there and team 2 comes alone, the level first falls to 0, and on the next tick team 2
    // starts its own capture.
    const bool wearsDown = present == owner || (owner == nobody && present != capturingTeam_);
    if (wearsDown && captureLevel_ > 0) {
        captureLevel_ = std::clamp(captureLevel_ - step, 0.f, 1.f);
        if (present == owner && captureLevel_ <= 0) Repel();
    } else if (present == capturingTeam_) {
        captureLevel_ = std::clamp(captureLevel_ + step, 0.f, 1.f);
    } else {
        return false;
    }
    if (captureLevel_ >= 1 && owner != capturingTeam_) CompleteCapture();
    return true;
}

// Only an attack that began less than DefenseTimeSpanSec ago counts as defended. An older one ends
// without an event and leaves the stamps in place. The capturing team is reset last because the
// event still names it.
void ServerCaptureableObject::Repel() {
    const float seconds = MapService().ConvertDeltaTicksToSeconds(CurrentTick(), lastAttackStartedTick_);
    if (seconds < ServerContext::Current().Tuning().DefenseTimeSpanSec) {
        OnDefended.Raise(capturingTeam_, Team(), CreditedPlayers(Team()));
        lastTickInside_.clear();
    }
    capturingTeam_ = nobody;
}

// The team is set first, since the event and its credited players are read from Team(). The level
// returns to 0 here, so the state message sent after this step already shows an idle objective.
void ServerCaptureableObject::CompleteCapture() {
    SetTeam(capturingTeam_);
    OnCaptured.Raise(Team(), CreditedPlayers(Team()));
    lastTickInside_.clear();
    captureLevel_ = 0;
    capturingTeam_ = nobody;
}

/// The team's players who were inside lately.
ServerCaptureableObject::PlayerIds ServerCaptureableObject::CreditedPlayers(Common::Team team) const {
    const int32_t window = ServerContext::Current().ServerConfigurationFixed->IncludeInCaptureThresholdSec;
    PlayerIds players;
    // The limit is exclusive: with a window of 10 seconds, a stamp 9.5 seconds old counts and one
    // of exactly 10 does not. The player's present team decides, not the one at the time of the
    // stamp.
    for (const auto& [clientId, tick] : lastTickInside_) {
        const bool lately = MapService().ConvertDeltaTicksToSeconds(CurrentTick(), tick) < static_cast<float>(window);
        if (lately && MapService().FindPlayerById(clientId)->Team() == team) players.push_back(clientId);
    }
    return players;
}

// Unlike a completed capture, this raises no OnCaptured. The state is sent at once because no
// capture step will do it.
void ServerCaptureableObject::ChangeTeam(Common::Team team) {
    SetTeam(team);
    SendTo(ServerPlayerPredicate::IsVisible, StateMessage());
}

// --- Telling the clients

void ServerCaptureableObject::OnTeamChange(Common::Team before, Common::Team now) {
    auto message = NewMessage<ToClient::CapturableObjectTeamChanged>();
    message->DisplayName = DisplayName();
    message->Team = now;
    message->PreviousTeam = before;
    message->Type = TypeOf(*this);
    message->Players = CreditedPlayers(now);
    // Goes to everyone, whereas the state message goes only to those who see the objective.
    MapService().SendToAll(message);
}

MessageToClient ServerCaptureableObject::StateMessage() const {
    auto message = NewMessage<ToClient::CaptureableObjectState>();
    message->Team = Team();
    message->CapturingTeam = capturingTeam_;
    message->CapturingState = captureLevel_;
    return message;
}

void ServerCaptureableObject::OnVisibilityChanged(Clients clients, bool visible) {
    ServerMapObject::OnVisibilityChanged(clients, visible);
    // Progress is sent only to clients who see the objective, so those who gain sight of it need
    // the current state now.
    if (visible) MapService().SendTo(clients, StateMessage());
}

}  // namespace Vornholt::Game::Server
