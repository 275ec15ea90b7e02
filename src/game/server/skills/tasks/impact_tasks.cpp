/*
 * Changes what a unit or other object has: its hull, energy, tokens and modifiers. The work is
 * done at once inside Run or Test, which read their variables from the task and keep nothing
 * between calls, so one specification can serve many tasks. Impacts carry a cause along and go
 * through the target's own operations, whereas setting an attribute writes the value directly. A
 * missing object makes most of these tasks do nothing; the condition answers false, and only the
 * attribute task insists on its unit.
 */
#include "game/core/modifiers/modifier_specification.h"
#include "game/server/objects/server_unit.h"
#include "game/server/server_context.h"
#include "game/server/skills/i_server_skill_manager.h"
#include "game/server/skills/server_script.h"

// What skills do to hull, energy, tokens and modifiers.
namespace Vornholt::Game::Server {

namespace {

using Common::PermanentModificationType;
using Engine::Registered;

// ---- Hull, energy and tokens ----

/// Damage, repair, and changes of energy and tokens. Only units deal damage, and only units have energy and tokens.
struct SkillApplyPermanentImpactTaskSpecification final : InstantTaskSpecification {
    // The source may be any map object, but damage from one that is not a unit is dropped. The
    // target must be destructible.
    MapObjectVariable SourceMapObject, TargetMapObject;
    Variable<float> OperationValue;
    Variable<CollisionDataPtr> CollisionData;
    PermanentModificationType ModificationType = PermanentModificationType::BasicDamage;
    // The first two scale the amount whatever the modification type is, so they also work on
    // repair or energy.
    bool UseAbilityDamageMultiplier = false, HasCriticalHitChance = false, CanRicochet = false, HideMessage = false;

    /// Each roll changes the chance of the next one, so it comes last among its conditions.
    void Run(SkillTask& task) const override {
        const MapObjectPtr source = ReadObject(task, SourceMapObject);
        const auto target = ReadObject<ServerDestructibleObject>(task, TargetMapObject);
        const CollisionDataPtr collision = task.GetVariableValue(CollisionData, nullptr);
        // Both objects are needed, even for a repair. The collision data is optional.
        if (!source || !target) return;
        // Null when the object is no unit. These are plain pointers into the objects that source
        // and target hold for the length of this call.
        auto* sourceUnit = source->As<ServerUnit>();
        auto* targetUnit = target->As<ServerUnit>();
        // Only units deflect, and a source unit can be exempt from it. The roll is reached only
        // when a ricochet is possible at all, so other hits leave the chance as it was.
        if (CanRicochet && targetUnit && !(sourceUnit && sourceUnit->IgnoreEnemyRicochet()) &&
            targetUnit->NextIsRicochet()) {
            // The deflected hit ends here: no amount is applied, and the source's critical chance
            // is not rolled.
            return target->OnRicochet(source.get());
        }

        float amount = task.GetVariableValue(OperationValue);
        // A target that is immune, or an impact that cannot be critical, does not use up the
        // source's roll.
        const bool critical =
            !target->ImmuneAgainstCrits() && sourceUnit && HasCriticalHitChance && sourceUnit->NextIsCritical();
        // Both factors multiply: an amount of 100 with critical damage of 1.5 and an ability
        // multiplier of 1.2 becomes 180. The critical flag is passed on separately, because the
        // amount alone no longer shows it.
        if (critical) amount *= sourceUnit->CriticalDamage();
        if (sourceUnit && UseAbilityDamageMultiplier) amount *= sourceUnit->AbilityDamageMultiplier();

        // The cast gives null when the context's manager is not a server skill manager, and the
        // cause then carries none. The collision data is copied in if there is any.
        const Cause cause{source, std::dynamic_pointer_cast<IServerSkillManager>(task.Context()->SkillTaskManager()),
                          !HideMessage, collision ? std::optional(*collision) : std::nullopt};
        Apply(cause, *target, amount, critical);
    }

    // Expects the final amount, with all factors applied. Each listed case returns from the
    // method, so the throw at the end is reached only by a value outside the list, such as one
    // from faulty data.
    void Apply(const Cause& cause, ServerDestructibleObject& target, float amount, bool critical) const {
        const auto damage = [&](Common::DamageType type, bool isAutoAttack = false) {
            if (cause.Source->Is<ServerUnit>()) target.AddDamage(cause, {amount, type, isAutoAttack, critical});
        };
        // Takes the operation as a pointer to a member function, so that the four changes of
        // energy and tokens share one test for a unit. Other targets are silently left alone.
        const auto change = [&](float (ServerUnit::*operation)(const Cause&, float)) {
            if (auto* unit = target.As<ServerUnit>()) (unit->*operation)(cause, amount);
        };
        switch (ModificationType) {
            using enum PermanentModificationType;
            case BasicDamage:
                return damage(Common::DamageType::Basic);
            case AutoAttackBasicDamage:
                // Basic damage as well, but marked as an automatic attack.
                return damage(Common::DamageType::Basic, true);
            case AbilityDamage:
                return damage(Common::DamageType::Ability);
            case PureDamage:
                return damage(Common::DamageType::Pure);
            case Repair:
                // Works on anything destructible and for any source, unlike damage. The result is
                // dropped.
                return void(target.Repair(cause, amount));
            case Discharge:
                // What a graph takes from its own unit is a cost.
                if (cause.Source.get() == &target && ServerContext::Current().NoSkillCosts()) return;
                // Reached for energy taken from somebody else even when skills are free, because
                // only a source that is also the target is exempt.
                return change(&ServerUnit::Discharge);
            case Recharge:
                return change(&ServerUnit::Recharge);
            case RemoveTokens:
                return change(&ServerUnit::RemoveTokens);
            case AddTokens:
                return change(&ServerUnit::AddTokens);
        }
        throw std::logic_error("modification type not supported: " +
                               std::to_string(static_cast<int32_t>(ModificationType)));
    }

    static void Fields(auto&& f) {
        using Self = SkillApplyPermanentImpactTaskSpecification;
        f(Extends<Self, InstantTaskSpecification>);
        f(Member<&Self::SourceMapObject>);
        f(Member<&Self::TargetMapObject>);
        f(Member<&Self::OperationValue>);
        f(Member<&Self::CollisionData>);
        f(Member<&Self::ModificationType>);
        f(Member<&Self::UseAbilityDamageMultiplier>);
        f(Member<&Self::HasCriticalHitChance>);
        f(Member<&Self::CanRicochet>);
        f(Member<&Self::HideMessage>);
    }
};
static_assert(Registered<SkillApplyPermanentImpactTaskSpecification>);

/// Unlike an impact, nothing is reduced, credited or shown.
struct SkillSetAttributeTaskSpecification final : UninterruptedTaskSpecification {
    CLASS_ENUM(Attribute, int32_t, HullPoints, EnergyPoints, Tokens);

    // Despite its name this is the unit that is changed.
    MapObjectVariable sourceMapObject;
    Variable<float> value;
    Attribute attribute = Attribute::HullPoints;

    void Run(SkillTask& task) const override {
        // A missing unit is an error here, not a reason to do nothing.
        const auto unit = RequireObject<ServerUnit>(task, sourceMapObject,
                                                    "SkillSetAttributeTask can only be applied to IServerUnit.");
        // The dead are left as they are, so this cannot give hull points back to a wrecked unit.
        if (!unit->IsAlive()) return;
        // No throw follows, so an attribute outside the list changes nothing.
        switch (attribute) {
            case Attribute::HullPoints:
                return unit->SetHullPoints(task.GetVariableValue(value));
            case Attribute::EnergyPoints:
                return unit->SetEnergyPoints(task.GetVariableValue(value));
            case Attribute::Tokens:
                return unit->SetTokens(task.GetVariableValue(value));
        }
    }

    static void Fields(auto&& f) {
        using Self = SkillSetAttributeTaskSpecification;
        f(Extends<Self, UninterruptedTaskSpecification>);
        f(Member<&Self::sourceMapObject>);
        f(Member<&Self::value>);
        f(Member<&Self::attribute>);
    }
};
static_assert(Registered<SkillSetAttributeTaskSpecification>);

// ---- Modifiers ----

/// Gives the target stacks of the modifier, or takes some off it.
struct SkillAddModifierTaskSpecification final : InstantTaskSpecification {
    CLASS_ENUM(Operation, int32_t, Add, Remove);

    MapObjectVariable SourceMapObject, TargetMapObject;
    Core::ModifierSpecificationLink Modifier;
    Operation ManipulationOperation = Operation::Add;
    // Used only when adding; 0 when left out.
    Variable<int32_t> Level;
    Variable<int32_t> OperationParameter;  // stacks: 1 when left out; -1 removes all

    void Run(SkillTask& task) const override {
        const MapObjectPtr source = ReadObject(task, SourceMapObject);
        const auto target = ReadObject<ServerModifiableObject>(task, TargetMapObject);
        const int32_t level = task.GetVariableValue(Level, 0);
        const int32_t stacks = task.GetVariableValue(OperationParameter, 1);
        // Removal needs a source too, although it makes no use of it.
        if (!source || !target) return;
        const auto* destructible = target->As<ServerDestructibleObject>();
        // A modifier that death takes away must not be put on a target that is already dead, where
        // death would no longer clear it. The test stands before the choice of operation and so
        // skips removal as well. Targets that cannot be destroyed pass it.
        if (destructible && !destructible->IsAlive() && Modifier->RemoveOnDeath()) return;
        switch (ManipulationOperation) {
            case Operation::Add:
                return target->AddModifier(*Modifier, *source, level, stacks);
            case Operation::Remove:
                // Goes by the modifier's id alone; neither level nor source narrows it down.
                return target->RemoveModifier(Modifier->Id, stacks);
        }
        // Reached only by a value that is neither Add nor Remove.
        throw std::logic_error("manipulation operation not implemented");
    }

    static void Fields(auto&& f) {
        using Self = SkillAddModifierTaskSpecification;
        f(Extends<Self, InstantTaskSpecification>);
        f(Member<&Self::SourceMapObject>);
        f(Member<&Self::TargetMapObject>);
        f(Member<&Self::Modifier>);
        f(Member<&Self::ManipulationOperation>);
        f(Member<&Self::Level>);
        f(Member<&Self::OperationParameter>);
    }
};
static_assert(Registered<SkillAddModifierTaskSpecification>);

/// Removes all modifiers that pass the filters which are switched on.
struct SkillRemoveModifierTaskSpecification final : InstantTaskSpecification {
    MapObjectVariable SourceMapObject, MapObject;
    // Each switch turns on the filter of the same name below. With both off neither nature nor
    // category restricts the removal.
    bool ByNature = false, ByCategory = false;
    Core::ModifierNature ModifierNature = Core::ModifierNature::Hostile;
    Core::ModifierCategory ModifierCategory = Core::ModifierCategory::Skill;

    void Run(SkillTask& task) const override {
        // The source may be missing here; the object then receives a null pointer for it.
        const MapObjectPtr source = ReadObject(task, SourceMapObject);
        if (const auto object = ReadObject<ServerModifiableObject>(task, MapObject)) {
            // An empty optional stands for a filter that is off. With only ByNature on and the
            // nature Hostile, the call gets no category and removes hostile modifiers of every
            // category.
            object->RemoveModifiers(ByCategory ? std::optional(ModifierCategory) : std::nullopt,
                                    ByNature ? std::optional(ModifierNature) : std::nullopt, source.get());
        }
    }

    static void Fields(auto&& f) {
        using Self = SkillRemoveModifierTaskSpecification;
        f(Extends<Self, InstantTaskSpecification>);
        f(Member<&Self::SourceMapObject>);
        f(Member<&Self::MapObject>);
        f(Member<&Self::ByNature>);
        f(Member<&Self::ModifierNature>);
        f(Member<&Self::ByCategory>);
        f(Member<&Self::ModifierCategory>);
    }
};
static_assert(Registered<SkillRemoveModifierTaskSpecification>);

// Answers the graph's condition and also writes the details into variables for later use.
struct SkillHasMapObjectModifierTaskSpecification final : ConditionalTaskSpecification {
    MapObjectVariable MapObject;
    Core::BaseModifierSpecificationLink Modifier;
    Variable<bool> Result;
    Variable<int32_t> Level, Stacks;  // 0 without the modifier

    bool Test(SkillTask& task) const override {
        const auto object = ReadObject<ServerModifiableObject>(task, MapObject);
        // A missing object, an object that cannot carry modifiers and an unset link all count as
        // not having it. The order matters, as the last test uses both of the others.
        const bool has = object && Modifier && object->HasModifier(Modifier->Id);
        task.SetVariableValue(Result, has);
        // All three variables are written in either case, so no value from an earlier test
        // survives. With 3 stacks at level 2 they hold true, 3 and 2, without the modifier false,
        // 0 and 0. Testing the flag first also keeps a missing object from being used.
        task.SetVariableValue(Stacks, has ? object->GetModifierStacks(Modifier->Id) : 0);
        task.SetVariableValue(Level, has ? object->GetModifierLevel(Modifier->Id) : 0);
        return has;
    }

    static void Fields(auto&& f) {
        using Self = SkillHasMapObjectModifierTaskSpecification;
        f(Extends<Self, ConditionalTaskSpecification>);
        f(Member<&Self::MapObject>);
        f(Member<&Self::Modifier>);
        f(Member<&Self::Result>);
        f(Member<&Self::Level>);
        f(Member<&Self::Stacks>);
    }
};
static_assert(Registered<SkillHasMapObjectModifierTaskSpecification>);

}  // namespace

}  // namespace Vornholt::Game::Server
