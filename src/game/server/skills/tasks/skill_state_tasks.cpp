/*
 * Changes what a skill keeps between uses: the tick its cooldown ends, the stacks it has left and
 * the slot it fills. Two tasks write to the skill whose graph is running and quietly do nothing
 * when it is of another kind; the other two read a unit from a variable and work on the skills it
 * carries. A cooldown is stored as the absolute tick of its end, so starting, shifting or carrying
 * one over means writing that tick. When a skill is replaced, its state must be read before the
 * new one takes its place.
 */
#include <algorithm>

#include "game/server/objects/server_unit.h"
#include "game/server/server_context.h"
#include "game/server/skills/auto_attack_skill_manager.h"
#include "game/server/skills/consumable_skill.h"
#include "game/server/skills/server_script.h"
#include "protocol/match/server_to_client/skills.h"

// Tasks that act on skills.
namespace Vornholt::Game::Server {

namespace {

using Engine::Registered;

/// The skill whose graph the task belongs to; none when it is no T.
template <class T>
T* RunningSkill(const SkillTask& task) {
    // The cast gives null both for a skill of another type and for a missing manager, so callers
    // need a single check. The pointer owns nothing and is meant for use within the current `Run`.
    return dynamic_cast<T*>(task.Context()->SkillTaskManager().get());
}

/// The unit's cooldown reduction does not apply.
struct SkillStartCooldownTaskSpecification final : InstantTaskSpecification {
    Variable<float> OverrideCooldownS;

    void Run(SkillTask& task) const override {
        auto* skill = RunningSkill<ServerUserTriggeredSkill>(task);
        if (!skill) return;
        // An override replaces the cooldown of the skill's current level entirely; the two are not
        // added up.
        const float seconds =
            task.GetVariableValue(OverrideCooldownS, skill->Specification().GetCooldownSec(skill->Level()));
        // The server-wide switch is applied last, so it also beats an override from the graph.
        skill->SetCooldownFinishedTime(
            task.MapService().TickIn(ServerContext::Current().NoSkillCooldowns() ? 0 : seconds));
    }

    static void Fields(auto&& f) {
        f(Extends<SkillStartCooldownTaskSpecification, InstantTaskSpecification>);
        f(Member<&SkillStartCooldownTaskSpecification::OverrideCooldownS>);
    }
};
static_assert(Registered<SkillStartCooldownTaskSpecification>);

/// Moves the ends of a unit's cooldowns.
struct SkillManipulateMapObjectSkillCooldownTaskSpecification final : InstantTaskSpecification {
    MapObjectVariable MapObject;
    Variable<float> Value;          // seconds; negative shortens
    bool UseSpecificSkills = true;  // else all slots, but not the recall
    std::vector<Core::SkillSpecificationLink> Skills;

    void Run(SkillTask& task) const override {
        // Converted once, so that each skill touched by this run moves by the same number of
        // ticks. The type is signed because a shortening gives a negative number.
        const int64_t ticks = task.MapService().ConvertSecondsToTicks(task.GetVariableValue(Value, 0));
        const auto unit = ReadObject<ServerUnit>(task, MapObject);
        if (!unit) return;
        // A null `only` matches every skill. Otherwise specifications are compared by id, and
        // empty slots are passed over.
        const auto shift = [ticks](const UnitSkillSlot::SkillPtr& skill, const Core::SkillSpecification* only) {
            if (!skill || (only && only->Id != skill->Specification().Id)) return;
            // The sum is made in 64 bits and clamped before it is narrowed. An end at tick 100
            // shifted by -150 gives -50 and is stored as 0; narrowed directly, it would wrap to
            // 4294967246 and the skill would be blocked almost for ever.
            const int64_t end = std::clamp<int64_t>(skill->CooldownFinishedTime() + ticks, 0, UINT32_MAX);
            skill->SetCooldownFinishedTime(static_cast<uint32_t>(end));
        };
        if (!UseSpecificSkills) {
            for (const UnitSkillSlot& slot : unit->Skills()) shift(slot.Skill(), nullptr);
            return;
        }
        // Entries are handled independently: a skill listed twice is shifted twice, and one that
        // sits in two slots is shifted in both.
        for (const auto& named : Skills) {
            if (!named) continue;
            for (const UnitSkillSlot& slot : unit->Skills()) shift(slot.Skill(), named.Get());
            // The recall skill is not among the slots, so it has to be tried separately.
            shift(unit->RecallSkill(), named.Get());
        }
    }

    static void Fields(auto&& f) {
        using Self = SkillManipulateMapObjectSkillCooldownTaskSpecification;
        f(Extends<Self, InstantTaskSpecification>);
        f(Member<&Self::MapObject>);
        f(Member<&Self::Value>);
        f(Member<&Self::UseSpecificSkills>);
        f(Member<&Self::Skills>);
    }
};
static_assert(Registered<SkillManipulateMapObjectSkillCooldownTaskSpecification>);

struct SkillDecreaseConsumableStacksTaskSpecification final : InstantTaskSpecification {
    Variable<int32_t> OverrideStacks;  // 1 when left out

    void Run(SkillTask& task) const override {
        if (auto* skill = RunningSkill<ConsumableSkill>(task)) {
            // Stacks are kept as a float, so a partly regained stack survives the use: 2.5 less 1
            // leaves 1.5.
            skill->SetStacksLeft(skill->StacksLeft() - static_cast<float>(task.GetVariableValue(OverrideStacks, 1)));
        }
    }

    static void Fields(auto&& f) {
        f(Extends<SkillDecreaseConsumableStacksTaskSpecification, InstantTaskSpecification>);
        f(Member<&SkillDecreaseConsumableStacksTaskSpecification::OverrideStacks>);
    }
};
static_assert(Registered<SkillDecreaseConsumableStacksTaskSpecification>);

/// Gives a unit other skills. Each takes over the level of the one that it replaces; the attack takes over the target.
struct SkillSwitchSkillTaskSpecification final : UninterruptedTaskSpecification {
    MapObjectVariable MapObject;
    Core::AutoAttackSkillSpecificationLink AutoAttackSkill;
    std::vector<Core::SkillSpecificationLink> Skills;  // by slot; an empty entry leaves its slot alone
    // Concerns the slots alone; `SwitchAttack` does not look at it.
    bool keepSkillCooldowns = true;

    void Run(SkillTask& task) const override {
        const auto unit = RequireObject<ServerUnit>(
            task, MapObject, "SkillSwitchSkillTask: No MapObject of type IServerUnit supplied to operate on.");
        if (AutoAttackSkill) SwitchAttack(unit);
        for (size_t slot = 0; slot < Skills.size(); ++slot) {
            if (Skills[slot]) SwitchSlot(*unit, slot);
        }
    }

    // Target and enabled flag are read before the old attack is detached, so nothing that
    // detaching resets can be lost. The new attack is installed and attached first and given that
    // state afterwards, and it resumes only once both are set. A unit without an attack passes on
    // no target and a disabled state.
    void SwitchAttack(const std::shared_ptr<ServerUnit>& unit) const {
        const auto old = unit->AutoAttack();
        ServerDestructibleObject* target = old ? old->Target() : nullptr;
        const bool wasEnabled = old && old->AutoAttackEnabled();
        if (old) old->OnDetach(*unit);
        // The cast is unchecked: it relies on an auto attack specification creating an
        // `AutoAttackSkillManager`.
        const auto attack =
            std::static_pointer_cast<AutoAttackSkillManager>(AutoAttackSkill->CreateServerSkillManager(unit));
        unit->SetAutoAttack(attack);
        attack->OnAttach(*unit);
        attack->SetTarget(target);
        attack->SetAutoAttackEnabled(wasEnabled);
        attack->ResumeAutoAttacks();
    }

    void SwitchSlot(ServerUnit& unit, size_t index) const {
        UnitSkillSlot& slot = Engine::At(unit.Skills(), index);
        const UnitSkillSlot::SkillPtr old = slot.Skill();
        const int32_t level = old ? old->Level() : 1;
        // Must be read before `Replace`. With an old end at tick 900 and the present at 600, the
        // new skill gets 900 when cooldowns are kept and 600, thus ready now, when they are not. A
        // slot that was empty also gives the current tick, and level 1.
        const uint32_t cooldownEnd =
            old && keepSkillCooldowns ? old->CooldownFinishedTime() : unit.MapService().CurrentTick();
        unit.SendToOwner(std::make_shared<ToClient::SetSkillSlotSkill>(
            unit.InstanceId(), ToClient::SetSkillSlotSkill::Type::TankSkills, static_cast<int32_t>(index),
            Skills[index]->Id, level));
        slot.Replace(Skills[index].Get(), level);
        // The slot is asked again because `old` still points to the replaced skill, and it may be
        // empty after the change.
        if (slot.Skill()) slot.Skill()->SetCooldownFinishedTime(cooldownEnd);
    }

    static void Fields(auto&& f) {
        using Self = SkillSwitchSkillTaskSpecification;
        f(Extends<Self, UninterruptedTaskSpecification>);
        f(Member<&Self::MapObject>);
        f(Member<&Self::AutoAttackSkill>);
        f(Member<&Self::Skills>);
        f(Member<&Self::keepSkillCooldowns>);
    }
};
static_assert(Registered<SkillSwitchSkillTaskSpecification>);

}  // namespace

}  // namespace Vornholt::Game::Server
