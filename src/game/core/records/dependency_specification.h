#pragma once

#include <vector>

#include "game/core/records/catalogue_record.h"
#include "game/core/records/links.h"

namespace Vornholt::Game::Core {

class ModelLink;
class UnitEffectLink;

/// All that the graphs of a skill may bring into play. What is missing here is loaded in the middle of a match.
struct DependencySpecification final : Asset {
    std::vector<BaseModifierSpecificationLink> DependentModifiers;
    std::vector<MapObjectSpecificationLink> DependentMapObjects;
    std::vector<SoundEffectSpecificationLink> DependentSoundEffects;
    std::vector<SkillSpecificationLink> DependentSkills;
    std::vector<Ref<ModelLink>> DependentModels;
    std::vector<Ref<UnitEffectLink>> DependentUnitEffects;

    static void Fields(auto&& f) {
        f(Member<&DependencySpecification::DependentModifiers>);
        f(Member<&DependencySpecification::DependentMapObjects>);
        f(Member<&DependencySpecification::DependentSoundEffects>);
        f(Member<&DependencySpecification::DependentSkills>);
        f(Member<&DependencySpecification::DependentModels>);
        f(Member<&DependencySpecification::DependentUnitEffects>);
    }
};

}  // namespace Vornholt::Game::Core
