#pragma once

#include "game/client/objects/client_unit.h"
#include "game/core/objects/object_kinds.h"
#include "game/core/records/npc_specifications.h"

namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient {
struct ControlTowerState;
}

// What can be destroyed, and no player drives.
namespace Vornholt::Game::Client {

class ClientDestructibleBuilding final : public ClientDestructibleObject, public virtual Core::IDestructibleBuilding {
public:
    using ClientDestructibleObject::ClientDestructibleObject;

private:
    void InternChangeModel(SceneObject* modelTemplate) override;
};

class ClientBaseTarget final : public ClientUnit, public virtual Core::IDestructibleBuilding, public IMiniMapInstance {
public:
    ClientBaseTarget(ClientMapService& mapService, const Core::BaseTargetSpecification& specification)
        : ClientUnit(mapService, specification), specification_(specification) {}

    Engine::Sprite* MiniMapIconTexture() const override { return specification_.MinimapIcon.Get(); }

private:
    const Core::BaseTargetSpecification& specification_;
};

/// The colour of an enemy tower's range indicator tells the player whether it would shoot at him.
class ClientControlTower final : public ClientUnit,
                                 public virtual Core::IDestructibleBuilding,
                                 public IMiniMapInstance {
public:
    ClientControlTower(ClientMapService& mapService, const Core::ControlTowerSpecification& specification);

    Engine::Sprite* MiniMapIconTexture() const override { return specification_.MiniMapIcon.Get(); }

private:
    void InternChangeModel(SceneObject* modelTemplate) override;
    void OnControlTowerStateUpdate(const FromServer::ControlTowerState& message);
    void ColorRangeIndicator(const Color& color);

    const Core::ControlTowerSpecification& specification_;
    Ref<Engine::Renderer> rangeIndicator_;
};

/// Has no health bar while it is down in its hatch, where nothing can target it.
class ClientSentry final : public ClientUnit, public virtual Core::ISentry {
public:
    using ClientUnit::ClientUnit;

    /// Not while nothing can be done to it.
    bool ShowsHealthBar() const override;
};

class ClientCreep final : public ClientUnit, public virtual Core::ICreep {
public:
    using ClientUnit::ClientUnit;

    bool ActiveNpc = false;

    bool IsAttackingTeam(Common::Team team) const;
};

class ClientMarchingCreep final : public ClientUnit, public Core::IMarchingCreep {
public:
    using ClientUnit::ClientUnit;
};

class ClientBaseDefense final : public ClientUnit {
public:
    using ClientUnit::ClientUnit;
};

class ClientSkillUnit final : public ClientUnit, public virtual Core::ISkillUnit {
public:
    using ClientUnit::ClientUnit;
};

}  // namespace Vornholt::Game::Client
