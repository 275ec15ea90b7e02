#pragma once

#include <memory>
#include <span>
#include <vector>

#include "engine/core/event.h"
#include "game/core/engine_names.h"
#include "game/server/objects/object_kinds.h"

namespace Vornholt::Game::Core {
struct MapObjectSpecification;
}

namespace Vornholt::Game::Server {

struct DamageEventArgs;

/// Steers the guards of one place as a group: wakes them, gives them all one target, drives them into range of it, and
/// sends them back when no enemy is left on their leash. Shooting is the work of their automatic attacks.
class NpcController {
public:
    NpcController(const NpcController&) = delete;
    NpcController& operator=(const NpcController&) = delete;

    ServerMapObject& Owner() const { return owner_; }
    /// In the order in which they were spawned.
    const std::vector<std::shared_ptr<ServerNpc>>& Units() const { return units_; }
    bool UnitsActive() const { return unitsActive_; }
    /// Wakes the group against an attacker.
    void AttackUnit(ServerUnit& attacker);
    /// Lets go of all units and enemies, at the owner's end.
    void Release();

protected:
    /// A hostile group attacks whoever comes within the activation radius; any other only defends itself.
    NpcController(ServerMapObject& owner, bool hostile, float activationRadius, float movementRadius);
    ~NpcController();

    /// The part of a tick that all groups share.
    void UpdateGroup();
    /// Takes the units that pass the test out of the group and destroys them. Answers how many.
    size_t DestroyUnitsIf(const std::function<bool(const ServerNpc&)>& test);
    /// On the first spawn point that is free. False when there is none.
    bool Spawn(const Core::MapObjectSpecification* specification, std::span<const Ref<SceneObject>> spawnPoints);
    void SetTarget(std::shared_ptr<ServerUnit> target);
    /// Inactive and without enemies; the units are not told.
    void StandDown();
    /// Within the movement radius plus the attack range.
    bool IsOnLeash(const Vector3& position) const;

    /// The target has attacked a friendly tank.
    bool highPrioTarget_ = false;

private:
    bool IsEnemy(const ServerUnit& unit) const;
    bool IsEnemyInActivationRadius() const;
    void UpdateHostileUnits();
    void ActivateUnits();
    void DeactivateUnits();
    void ChooseTarget();
    void Aim(ServerNpc& unit) const;
    void Approach(ServerNpc& unit);
    float GetAttackRange() const;

    ServerMapObject& owner_;
    const bool hostile_;
    const float activationRadius_, movementRadius_;
    bool unitsActive_ = false;
    bool lackReported_ = false;
    std::vector<std::shared_ptr<ServerNpc>> units_;
    std::vector<std::shared_ptr<ServerUnit>> hostileUnits_;
    std::shared_ptr<ServerUnit> target_;
};

/// The whole camp comes back a fixed time after its last creep has died.
class CreepController final : public NpcController {
public:
    explicit CreepController(ServerCreepCamp& camp);

    void UpdateUnits();

private:
    ServerCreepCamp& camp_;
    float secondsToRespawn_ = 0;
};

/// Builds the sentries of a control point one after the other, and replaces those below their team's level.
class SentryController final : public NpcController {
public:
    explicit SentryController(ServerControlPoint& point);

    void UpdateUnits();
    /// The point has fewer sentries than its team may have.
    bool HasFreeSlots() const;
    void BuildSentryImmediately();
    /// The point has changed hands.
    void ResetSentries();

private:
    void UpgradeSentries();
    void Build();
    void SpawnSentry();
    void OnTankDamage(const ServerMapObject& tank, const DamageEventArgs& damage);

    ServerControlPoint& point_;
    float secondsToBuild_ = 0;  // 0 while no build is under way
    std::vector<Engine::Subscription> subscriptions_;
};

}  // namespace Vornholt::Game::Server
