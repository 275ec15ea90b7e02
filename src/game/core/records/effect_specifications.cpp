/*
 * Decides what map effects and sound effects warm up in a preload pass, and checks at compile time
 * that the effect records and two related ones are registered. The pass brings along the quality
 * level and the loader that these decisions rest on.
 */
#include "game/core/records/effect_specifications.h"

#include "engine/audio/audio_clip.h"
#include "engine/core/field_table.h"
#include "engine/core/scene_object.h"
#include "engine/render/sprite.h"
#include "game/core/common_statics.h"
#include "game/core/loading/i_resource_loader.h"
#include "game/core/models/model_components.h"
#include "game/core/models/unit_effect_link.h"
#include "game/core/modifiers/modifier_specification.h"
#include "game/core/records/achievement_specification.h"
#include "game/core/records/dependency_specification.h"
#include "game/core/records/preload_pass.h"
#include "game/core/records/sound_effect_specification.h"
#include "game/core/skill/skill_specification.h"

namespace Vornholt::Game::Core {

namespace {
static_assert(Engine::Registered<ExplosionSpecification>);
static_assert(Engine::Registered<MapEffectSpecification>);
static_assert(Engine::Registered<MapLinkedEffectSpecification>);
static_assert(Engine::Registered<ProjectileSpecification>);
static_assert(Engine::Registered<SoundEffectSpecification>);
static_assert(Engine::Registered<AchievementSpecification>);
static_assert(Engine::Registered<DependencySpecification>);
}  // namespace

// An effect with DisableAtLowQualitySetting is warmed up at ClientFantastic and skipped at any
// other level; one without the flag goes on to the base class at every level.
void MapEffectSpecification::InternPreloadModel(PreloadPass& pass) const {
    if (pass.QualityLevel == CommonStatics::ClientFantastic || !DisableAtLowQualitySetting) {
        ModifiableObjectSpecification::InternPreloadModel(pass);
    }
}

// The result is dropped: the call is made for what the loader does with the id.
void SoundEffectSpecification::InternPreload(PreloadPass& pass) const { pass.Loader.GetSoundEffectSpecification(Id); }

}  // namespace Vornholt::Game::Core
