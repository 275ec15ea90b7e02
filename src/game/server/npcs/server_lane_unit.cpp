/*
 * Lets the towers and marching creeps of a team answer attacks on friendly tanks. A lane unit
 * listens to the damage events of its team's tanks and collects the enemy tanks within reach that
 * caused it; UpdatePreferredTargets later drops those that have left. Each change of that list is
 * passed to a virtual hook, which the tower uses to request a sync message. Death and destruction
 * both go through StopActing, which ends the AI and the listening.
 */
#include "game/server/npcs/server_lane_unit.h"

#include "engine/core/scene_object.h"
#include "game/core/scene/callback_handlers.h"
#include "game/server/i_server_map_service.h"
#include "game/server/objects/kill_handler.h"
#include "game/server/objects/server_tank.h"
#include "protocol/match/server_to_client/objectives.h"

namespace Vornholt::Game::Server {

namespace {
const ServerObjectEntry<ServerMarchingCreep, Core::MarchingCreepSpecification> marchingCreepEntry;
const ServerObjectEntry<ServerControlTower, Core::ControlTowerSpecification> towerEntry;
}  // namespace

// --- ServerLaneUnit

ServerLaneUnit::ServerLaneUnit(const Core::UnitSpecification& specification, const ObjectOrigin& origin,
                               int32_t creditsReward, Ref<SceneObject> aiTemplate)
    : ServerUnit(specification, origin), creditsReward_(creditsReward), aiTemplate_(std::move(aiTemplate)) {
    AddKind<ServerLaneUnit>();
}

void ServerLaneUnit::Init() {
    ServerUnit::Init();
    if (aiTemplate_) aiInstance_ = Engine::Instantiate(*aiTemplate_, UnitObject());
    // Serves units made during the match, whose tanks may have joined long before; later ones come
    // through the event below.
    for (const auto& tank : MapService().Tanks()) Watch(*tank);
    // The towers stand before the first human has logged in.
    subscriptions_.push_back(
        MapService().OnPlayerJoined.Subscribe([this](ServerMapPlayer& player) { Watch(*player.Tank); }));
}

void ServerLaneUnit::Watch(ServerTank& tank) {
    if (tank.Team() != Team()) return;
    subscriptions_.push_back(
        tank.OnDamage.Subscribe([this](auto&, const DamageEventArgs& damage) { OnFriendDamaged(damage); }));
}

void ServerLaneUnit::OnFriendDamaged(const DamageEventArgs& damage) {
    const auto& attacker = damage.SourceUnit;
    if (!attacker || !attacker->Is<ServerTank>() || attacker->Team() == Team() || !IsWithinReach(*attacker)) return;
    // An attacker already listed keeps its place: hits by A, B and A again give A, B, and the hook
    // is called twice, not three times.
    if (std::ranges::count(preferredTargets_, attacker)) return;
    preferredTargets_.push_back(attacker);
    OnPreferredTargetsChanged();
}

bool ServerLaneUnit::IsWithinReach(const ServerMapObject& object) const {
    return Distance(object.Position(), Position()) <= Specification().AttackRange;
}

void ServerLaneUnit::UpdatePreferredTargets() {
    // Erasing keeps the order of the rest, so the earliest attacker still in reach stays first.
    if (std::erase_if(preferredTargets_, [this](const auto& target) { return !IsWithinReach(*target); }) > 0)
        OnPreferredTargetsChanged();
}

// A killed unit can come here twice, at its death and at its destruction, so each step has to bear
// a second run. The handlers capture this and must not outlive the unit's activity.
void ServerLaneUnit::StopActing() {
    Engine::Destroy(aiInstance_.Get());
    subscriptions_.clear();
    preferredTargets_.clear();
}

void ServerLaneUnit::InternOnDeathEvent() {
    StopActing();
    ServerUnit::InternOnDeathEvent();
}

void ServerLaneUnit::InternOnDestroyEvent() {
    StopActing();
    ServerUnit::InternOnDestroyEvent();
}

// --- ServerMarchingCreep

ServerMarchingCreep::ServerMarchingCreep(const Core::MarchingCreepSpecification& specification,
                                         const ObjectOrigin& origin)
    : ServerLaneUnit(specification, origin, specification.creditReward, specification.AIObjectTemplate) {
    AddKind<ServerMarchingCreep>();
}

void ServerMarchingCreep::InternOnDeathEvent() {
    // Comes before the base class, whose StopActing empties the preferred targets.
    HandleMarchingCreepKill(*this);
    ServerLaneUnit::InternOnDeathEvent();
}

// --- ServerControlTower

ServerControlTower::ServerControlTower(const Core::ControlTowerSpecification& specification, const ObjectOrigin& origin)
    : ServerLaneUnit(specification, origin, specification.creditReward, specification.AIObjectTemplate),
      specification_(specification) {
    AddKind<ServerControlTower>();
}

void ServerControlTower::ChangeModel(SceneObject* modelTemplate, const std::string& clientModelId) {
    ServerLaneUnit::ChangeModel(modelTemplate, clientModelId);
    // The trigger is part of the model, so each new model needs a new search. Without a model or
    // such a descendant, the area is given a null handler.
    const SceneObject* trigger = ModelObject() ? ModelObject()->FindDescendant("RangeTriggerHandler") : nullptr;
    range_.Watch({trigger ? trigger->GetComponentInChildren<Core::CollisionCallbackHandler>() : nullptr});
}

/// At every sync while enemies are in range, and once more when they have left.
void ServerControlTower::OnNetworkSync() {
    ServerLaneUnit::OnNetworkSync();
    bool enemiesInRange = false, creepsInRange = false;
    for (const auto& object : range_.Inside()) {
        if (object->Team() == Team()) continue;
        enemiesInRange = true;
        creepsInRange |= object->Is<ServerMarchingCreep>();
    }
    // Emptied before the early return below, so that this happens at every sync, whether a message
    // goes out or not.
    range_.Clear();
    // The flag remembers whether enemies were there at the last sync, or whether the preferred
    // targets have changed since. Enemies present at syncs 1 and 2 and gone at 3 give messages at
    // 1, 2 and 3; sync 4 finds the flag false and sends nothing. As the flag starts true, the
    // first sync sends in any case.
    if (!std::exchange(syncRequired_, enemiesInRange) && !enemiesInRange) return;

    auto message = NewMessage<ToClient::ControlTowerState>();
    for (const auto& target : PreferredTargets()) message->PreferredTargets.push_back(target->InstanceId());
    message->MarchingCreepsInRange = creepsInRange;
    MapService().SendTo(Common::TeamExtensions::GetEnemyTeam(Team()), message);
}

void ServerControlTower::InternOnDeathEvent() {
    // The kill is handled while the preferred targets are still in place; the base class clears
    // them.
    HandleControlTowerKill(*this);
    ServerLaneUnit::InternOnDeathEvent();
}

void ServerControlTower::InternOnDestroyEvent() {
    range_.Release();
    ServerLaneUnit::InternOnDestroyEvent();
}

}  // namespace Vornholt::Game::Server
