#pragma once

#include "game/core/records/catalogue_record.h"
#include "game/core/records/links.h"

namespace Vornholt::Game::Core {

struct SkillSpecification : CatalogueRecord {
    static void Fields(auto&& f) { f(Extends<SkillSpecification, CatalogueRecord>); }
};

struct EventTriggeredSkillSpecification : SkillSpecification {
    static void Fields(auto&& f) { f(Extends<EventTriggeredSkillSpecification, SkillSpecification>); }
};

struct UserTriggeredSkillSpecification : EventTriggeredSkillSpecification {
    static void Fields(auto&& f) { f(Extends<UserTriggeredSkillSpecification, EventTriggeredSkillSpecification>); }
};

struct ConsumableSkillSpecification : UserTriggeredSkillSpecification {
    static void Fields(auto&& f) { f(Extends<ConsumableSkillSpecification, UserTriggeredSkillSpecification>); }
};

struct SupplySpecification final : ConsumableSkillSpecification {
    static void Fields(auto&& f) { f(Extends<SupplySpecification, ConsumableSkillSpecification>); }
};

struct ResearchSkillSpecification final : ConsumableSkillSpecification {
    static void Fields(auto&& f) { f(Extends<ResearchSkillSpecification, ConsumableSkillSpecification>); }
};

}  // namespace Vornholt::Game::Core
