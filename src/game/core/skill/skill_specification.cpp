/*
 * Answers questions about skill records: their texts, numbers per level and icons, and which
 * manager runs them on the server or the client. Lookups by level go through AtLevel and differ in
 * what an empty list means: a number becomes 0, an icon falls back to the general one, a missing
 * description throws. Managers come from two factory tables that other layers fill, so nothing
 * here depends on the manager classes. Preloading goes from a skill to the records listed in its
 * Dependencies.
 */
#include "game/core/skill/skill_specification.h"

#include <stdexcept>

#include "engine/core/field_table.h"
#include "engine/render/sprite.h"
#include "game/core/items/i_modifier_texts.h"
#include "game/core/loading/i_resource_loader.h"
#include "game/core/models/model_components.h"
#include "game/core/models/unit_effect_link.h"
#include "game/core/modifiers/modifier_specification.h"
#include "game/core/records/dependency_specification.h"
#include "game/core/records/levels.h"
#include "game/core/records/map_object_specification.h"
#include "game/core/records/preload_pass.h"
#include "game/core/records/sound_effect_specification.h"
#include "game/core/script/task_specification.h"
#include "game/core/skill/variable_export.h"

namespace Vornholt::Game::Core {

namespace {

static_assert(Engine::Registered<EventTriggeredSkillSpecification>);
static_assert(Engine::Registered<UserTriggeredSkillSpecification>);
static_assert(Engine::Registered<ConsumableSkillSpecification>);
static_assert(Engine::Registered<SupplySpecification>);
static_assert(Engine::Registered<ResearchSkillSpecification>);
static_assert(Engine::Registered<RecallSkillSpecification>);
static_assert(Engine::Registered<AccessorySpecification>);
static_assert(Engine::Registered<AutoAttackSkillSpecification>);
static_assert(Engine::Registered<InteractionScriptSpecification>);

// With levels {8, 7, 6}, level 1 gives 7 and level 5 still gives 6, the last entry. An empty list
// gives 0 instead of failing, so a record may leave out numbers it does not need.
float ValueAt(const std::vector<float>& levels, int32_t level) {
    const float* value = AtLevel(levels, level);
    return value ? *value : 0;
}

template <class T>
void PreloadAll(const std::vector<Ref<T>>& records, PreloadPass& pass) {
    for (const Ref<T>& record : records) {
        if (record) record->Preload(pass);
    }
}

}  // namespace

std::string UserTriggeredSkillSpecification::NameString() const { return Localized(Name); }

std::string UserTriggeredSkillSpecification::DescriptionString() const {
    // Takes the text of level 0, whatever level the owner has reached; without an installed
    // IModifierTexts it is returned unfilled.
    const std::string description = Localized(GetDescription(0));
    return IModifierTexts::Installed ? IModifierTexts::Installed->Fill(description, *this) : description;
}

// The reference points into Descriptions, so it must not outlive the record.
const NLSStaticStringResource& SkillSpecification::GetDescription(int32_t level) const {
    const NLSStaticStringResource* description = AtLevel(Descriptions, level);
    if (!description) throw std::logic_error("missing descriptions for Skill " + Id + ".");
    return *description;
}

std::shared_ptr<Server::IServerSkillManager> SkillSpecification::CreateServerSkillManager(
    const std::shared_ptr<Server::ServerMapObject>& source) const {
    return ServerSkillManagers::Create(*this, source);
}

std::shared_ptr<Client::IClientSkillManager> SkillSpecification::CreateClientSkillManager(
    const std::shared_ptr<Client::ClientMapObject>& source) const {
    // typeid matches the exact class only: a plain event-triggered skill gets no client manager,
    // while classes derived from it, such as the user-triggered ones, go on to the table. A
    // dynamic_cast would stop those too.
    if (typeid(*this) == typeid(EventTriggeredSkillSpecification)) return nullptr;
    return ClientSkillManagers::Create(*this, source);
}

void SkillSpecification::InternPreload(PreloadPass& pass) const {
    pass.Loader.GetSkillSpecification(Id);  // from now on the loader has it at hand
}

void EventTriggeredSkillSpecification::InternPreload(PreloadPass& pass) const {
    SkillSpecification::InternPreload(pass);
    // Without the list only the skill itself is preloaded, since nothing here looks into its
    // graphs.
    if (!Dependencies) return;
    PreloadAll(Dependencies->DependentMapObjects, pass);
    PreloadAll(Dependencies->DependentModels, pass);
    PreloadAll(Dependencies->DependentModifiers, pass);
    PreloadAll(Dependencies->DependentSkills, pass);
    PreloadAll(Dependencies->DependentSoundEffects, pass);
    PreloadAll(Dependencies->DependentUnitEffects, pass);
}

float UserTriggeredSkillSpecification::GetRange(int32_t level) const { return ValueAt(RangeLevels, level); }
float UserTriggeredSkillSpecification::GetImpactRadius(int32_t level) const {
    return ValueAt(ImpactRadiusLevels, level);
}
float UserTriggeredSkillSpecification::GetCooldownSec(int32_t level) const { return ValueAt(CooldownSecLevels, level); }
float UserTriggeredSkillSpecification::GetCosts(int32_t level) const { return ValueAt(CostLevels, level); }

Engine::Sprite* ResearchSkillSpecification::GetLevelIcon(int32_t index) const {
    // An entry that exists but is empty yields null; only a lacking entry falls back to Icon.
    const Ref<Engine::Sprite>* icon = AtLevel(LevelIcons, index);
    return (icon ? *icon : Icon).Get();
}

}  // namespace Vornholt::Game::Core
