#include "game/core/skill/skill_specification.h"

#include "engine/core/field_table.h"

namespace Vornholt::Game::Core {

namespace {
const Engine::Register<EventTriggeredSkillSpecification> eventTriggered;
const Engine::Register<UserTriggeredSkillSpecification> userTriggered;
const Engine::Register<ConsumableSkillSpecification> consumable;
const Engine::Register<SupplySpecification> supply;
const Engine::Register<ResearchSkillSpecification> research;
}  // namespace

}  // namespace Vornholt::Game::Core
