#pragma once

#include "game/core/objects/object_kinds.h"
#include "game/core/records/objective_specifications.h"
#include "game/server/objects/server_destructible_object.h"

namespace Vornholt::Game::Server {

/// An area that blocks sight, and hides the units inside from those outside.
class ServerHideout final : public ServerMapObject {
public:
    ServerHideout(const Core::HideoutSpecification& specification, const ObjectOrigin& origin);
    void Init() override;

    /// What stands in the scene for a hideout in ruins. It is switched off when the hideout leaves the match.
    Ref<SceneObject> Scenery;

    const std::string& HideoutId() const { return specification_.Id; }
    /// For the units that it hides; may be none.
    const Core::IModifierSpecification* HideOutModifier() const;
    /// None once it is removed.
    Engine::Collider* AreaCollider() const;
    void EnableSpottingCollider() { SwitchCollider(true); }
    void DisableSpottingCollider() { SwitchCollider(false); }

    void Destroy() override;

private:
    bool SendDestroyInstantly() const override { return false; }
    void InternOnDestroyEvent() override;
    void SwitchCollider(bool enabled);

    const Core::HideoutSpecification& specification_;
};

/// Leaves a hideout in its ruins.
class ServerDestructibleBuilding final : public ServerDestructibleObject, public Core::IDestructibleBuilding {
public:
    ServerDestructibleBuilding(const Core::DestructibleBuildingSpecification& specification,
                               const ObjectOrigin& origin);

private:
    bool SendDestroyInstantly() const override { return false; }
    void InternOnDeathEvent() override;

    const Core::DestructibleBuildingSpecification& specification_;
    bool hideoutSpawned_ = false;
};

}  // namespace Vornholt::Game::Server
