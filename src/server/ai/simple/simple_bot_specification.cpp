/*
 * Looks up a simple bot's tuning values: intervals and delays by difficulty level, priorities by
 * skill behaviour or research. A missing entry yields a fallback instead of an error; only the
 * list of researches is checked, on loading.
 */
#include "server/ai/simple/simple_bot_specification.h"

#include <algorithm>

#include "engine/core/field_table.h"
#include "engine/core/random.h"
#include "game/core/modifiers/modifier_specification.h"
#include "game/core/records/npc_specifications.h"

namespace Vornholt::Game::Server {

namespace {

static_assert(Engine::Registered<SimpleBotSpecification>);

template <class T>
T AtLevel(const std::vector<T>& byLevel, int32_t level, T otherwise) {
    // With three entries, level 5 reads the third and level -1 the first. The empty list is
    // handled first, as clamping needs a valid upper bound.
    return byLevel.empty() ? otherwise : byLevel[std::clamp<ptrdiff_t>(level, 0, std::ssize(byLevel) - 1)];
}

}  // namespace

void SimpleBotSpecification::OnLoaded() {
    for (const ResearchPriority& entry : ResearchPriorities) {
        // `GetResearchPriority` stops at its first match, so a second entry for a research would
        // never take effect.
        if (!entry.Research || std::ranges::count(ResearchPriorities, entry.Research, &ResearchPriority::Research) > 1)
            throw std::invalid_argument("ResearchPriorities: each entry must name a research of its own.");
    }
}

float SimpleBotSpecification::GetBotIntervalS(int32_t level) const { return AtLevel(AiIntervalS, level, 1.f); }

float SimpleBotSpecification::GetActorDelayS(int32_t level) const {
    const Vector2 bounds = AtLevel(ActorDelayS, level, {1, 1});
    // A new draw at each call, so callers must keep the value if it is to last.
    return Engine::Random::Game().Range(bounds.X, bounds.Y);
}

SimpleBotSpecification::Priority SimpleBotSpecification::GetSkillPrioritySpecification(
    Core::SkillBehaviorType type) const {
    const auto found = std::ranges::find(SkillPriorities, type, &SkillPriorityOutput::BehaviorType);
    return found == SkillPriorities.end() ? nullptr : found->PrioritySpecification;
}

float SimpleBotSpecification::GetResearchPriority(const Core::SkillSpecification* skill) const {
    for (const ResearchPriority& entry : ResearchPriorities) {
        if (skill && entry.Research.Get() == skill) return entry.Priority;
    }
    return 0;
}

}  // namespace Vornholt::Game::Server
