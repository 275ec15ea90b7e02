#pragma once

#include "game/core/skill/skill_specification.h"
#include "game/server/skills/server_script.h"

// The two skill events that carry more than their sender. Their records hand it to variables of the event's graph.
namespace Vornholt::Game::Server {

struct SkillCollisionEventArgs : SkillEventArgs {
    CollisionDataPtr CollisionData;  // may be none
};
using SkillCollisionEvent = Core::GenericSkillEvent<SkillCollisionEventArgs>;

/// Fires the event, if there is one, in the name of the task.
void Fire(const std::shared_ptr<SkillCollisionEvent>& event, SkillTask& sender, CollisionData collision);

/// What happened to a map object. Which members are set depends on the kind of event.
struct Occurrence {
    MapObjectPtr TriggerObject{};  // the other object involved
    float FloatParameter1 = 0;
    Ref<const Core::SkillSpecification> SkillSpecParameter1{};
    CollisionDataPtr CollisionParameter1{};
};

struct SkillMapObjectEventArgs : SkillEventArgs, Occurrence {
    MapObjectPtr MapObject;
};
using SkillMapObjectEvent = Core::GenericSkillEvent<SkillMapObjectEventArgs>;

}  // namespace Vornholt::Game::Server
