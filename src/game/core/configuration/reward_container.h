#pragma once

#include <cstdint>
#include <vector>

#include "engine/core/asset.h"
#include "engine/core/fields.h"
#include "game/core/engine_names.h"
#include "game/core/records/links.h"

namespace Vornholt::Game::Core {

/// One of them is drawn by weight, and one component of it.
struct ComponentRewardList {
    int32_t Weight = 0;
    int32_t Amount = 0;
    std::vector<ComponentSpecificationLink> Components;

    static void Fields(auto&& f) {
        f(Member<&ComponentRewardList::Weight>);
        f(Member<&ComponentRewardList::Amount>);
        f(Member<&ComponentRewardList::Components>);
    }
};

struct ComponentReward : Engine::Asset {
    std::vector<ComponentRewardList> RewardList;

    static void Fields(auto&& f) { f(Member<&ComponentReward::RewardList>); }
};

/// Components that a player may find after a match.
struct RewardContainer {
    float Probability = 0;            // 0 to 1
    int64_t ExperienceThreshold = 0;  // of the player, from which on there is a chance
    Engine::Ref<const ComponentReward> Container;

    static void Fields(auto&& f) {
        f(Member<&RewardContainer::Probability>);
        f(Member<&RewardContainer::ExperienceThreshold>);
        f(Member<&RewardContainer::Container>);
    }
};

}  // namespace Vornholt::Game::Core
