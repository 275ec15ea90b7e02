#pragma once

#include "game/core/records/npc_specifications.h"
#include "game/server/objectives/trigger_area.h"
#include "game/server/objects/server_unit.h"

namespace Vornholt::Game::Server {

/// A team's tower or marching creep. A utility AI directs it: an instance of its specification's `AIObjectTemplate`
/// below its scene object, made before the unit is registered.
class ServerLaneUnit : public ServerUnit {
public:
    void Init() override;

    int32_t CreditsReward() const { return creditsReward_; }
    /// The tanks that hurt a tank of this unit's team from within its attack range, each once, the earliest first.
    const std::vector<std::shared_ptr<ServerDestructibleObject>>& PreferredTargets() const { return preferredTargets_; }
    /// Drops those that have left its attack range. Its AI calls it.
    void UpdatePreferredTargets();

protected:
    ServerLaneUnit(const Core::UnitSpecification& specification, const ObjectOrigin& origin, int32_t creditsReward,
                   Ref<SceneObject> aiTemplate);

    void InternOnDeathEvent() override;
    void InternOnDestroyEvent() override;
    virtual void OnPreferredTargetsChanged() {}

private:
    void Watch(ServerTank& tank);
    void OnFriendDamaged(const DamageEventArgs& damage);
    bool IsWithinReach(const ServerMapObject& object) const;
    void StopActing();

    const int32_t creditsReward_;
    const Ref<SceneObject> aiTemplate_;
    Ref<SceneObject> aiInstance_;
    std::vector<std::shared_ptr<ServerDestructibleObject>> preferredTargets_;
    std::vector<Engine::Subscription> subscriptions_;
};

class ServerMarchingCreep final : public ServerLaneUnit, public Core::IMarchingCreep {
public:
    ServerMarchingCreep(const Core::MarchingCreepSpecification& specification, const ObjectOrigin& origin);

private:
    void InternOnDeathEvent() override;
};

/// Tells the enemy team whom it prefers, and whether their creeps are there to draw its fire.
class ServerControlTower final : public ServerLaneUnit, public Core::IDestructibleBuilding {
public:
    ServerControlTower(const Core::ControlTowerSpecification& specification, const ObjectOrigin& origin);

    const Core::ControlTowerSpecification& Specification() const override { return specification_; }
    float MarchingCreepDamageMultiplier() const { return specification_.MarchingCreepDamageMultiplier; }

    void ChangeModel(SceneObject* modelTemplate, const std::string& clientModelId = {}) override;

private:
    void OnNetworkSync() override;
    void InternOnDeathEvent() override;
    void InternOnDestroyEvent() override;
    void OnPreferredTargetsChanged() override { syncRequired_ = true; }

    const Core::ControlTowerSpecification& specification_;
    bool syncRequired_ = true;
    TriggerArea range_;
};

}  // namespace Vornholt::Game::Server
