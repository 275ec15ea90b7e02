#pragma once

#include "engine/core/ref.h"

// A link is a reference to a record. In a file it is the path of the record's own file, "GameData/MapObjects/Tank024",
// or `#id` of one in the same file.
namespace Vornholt::Game::Core {

#define RECORD(Name)            \
    struct Name##Specification; \
    using Name##SpecificationLink = Engine::Ref<const Name##Specification>

// Map objects
RECORD(MapObject);
RECORD(Tank);
RECORD(BaseDefense);
RECORD(BaseTarget);
RECORD(ControlTower);
RECORD(Creep);
RECORD(MarchingCreep);
RECORD(Sentry);
RECORD(SkillUnit);
RECORD(Projectile);
RECORD(DestructibleBuilding);
RECORD(MapEffect);
RECORD(MapLinkedEffect);
RECORD(Explosion);
RECORD(CaptureableObject);
RECORD(ControlPoint);
RECORD(ObserverSpot);
RECORD(ResearchStation);
RECORD(ResearchSpot);
RECORD(PowerUpSpot);
RECORD(Hideout);
RECORD(Base);
RECORD(BaseBarrier);
RECORD(CreepCamp);

// Skills
RECORD(Skill);
RECORD(EventTriggeredSkill);
RECORD(UserTriggeredSkill);
RECORD(ConsumableSkill);
RECORD(Supply);
RECORD(ResearchSkill);
RECORD(RecallSkill);
RECORD(Accessory);
RECORD(AutoAttackSkill);
RECORD(InteractionScript);

// Modifiers and items. A base link leads to a modifier of any class: also components, modules and item levels are some.
struct IModifierSpecification;
using BaseModifierSpecificationLink = Engine::Ref<const IModifierSpecification>;
RECORD(Modifier);
RECORD(Component);
RECORD(Module);
RECORD(ItemLevel);
RECORD(ItemConfiguration);

// The rest
RECORD(TankDrone);
RECORD(TankDesign);
RECORD(SoundEffect);
RECORD(Achievement);
RECORD(Map);

#undef RECORD

}  // namespace Vornholt::Game::Core
