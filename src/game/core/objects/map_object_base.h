#pragma once

#include "game/core/objects/i_map_object.h"

namespace Vornholt::Game::Core {

/// What the map objects of both sides have in common: their number and their team.
class MapObjectBase : public virtual IMapObject {
public:
    int32_t InstanceId() const override { return instanceId_; }
    void SetInstanceId(int32_t instanceId) { instanceId_ = instanceId; }

    Common::Team Team() const override { return team_; }
    void SetTeam(Common::Team team);
    Engine::Event<Common::Team, Common::Team>& OnTeamChanged() override { return onTeamChanged_; }

protected:
    explicit MapObjectBase(Common::Team team = Common::Team::TeamInvalid) : team_(team) {}

    /// While it is registered as a network instance.
    bool connected = false;

private:
    int32_t instanceId_ = 0;
    Common::Team team_;
    Engine::Event<Common::Team, Common::Team> onTeamChanged_;
};

}  // namespace Vornholt::Game::Core
