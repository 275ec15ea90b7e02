/*
 * Answers named questions about a map object from two tables, one of flags and one of numbers,
 * whose rows pair a name with a function that reads and, for some numbers, one that writes. The
 * templates Read, ReadRequired and Write make such functions from a getter or setter, and so
 * settle what happens when the object is absent or of another kind. Both tables are registered as
 * operators on a variable that holds the object. The task at the end reads through the first rows
 * of the number table, which makes the order of that table matter.
 */
#include <functional>

#include "game/core/script/operators.h"
#include "game/server/objectives/server_control_point.h"
#include "game/server/objects/server_tank.h"
#include "game/server/skills/server_script.h"

// The flags and numbers of map objects, as variables. An object that is absent, or of a kind without the attribute,
// answers false or 0 and ignores writes.
namespace Vornholt::Game::Server {

namespace {

using Common::Team;
using Core::ConverterRow;
using Engine::Register;
using Engine::Registered;
using Source = Core::IGenericVariableContainer<MapObjectPtr>;
using Object = ServerMapObject;
using Modifiable = ServerModifiableObject;
using Destructible = ServerDestructibleObject;
using Unit = ServerUnit;
using ControlPoint = ServerControlPoint;

template <class Kind, auto getter>
auto Read(const Source& source) {
    // As gives null both for no object and for one of another kind, and the answer is then the
    // value-initialised result, false or 0. The getter has to return by value, since a reference
    // cannot be value-initialised.
    const auto object = As<Kind>(source.Variable());
    return object ? std::invoke(getter, *object) : std::invoke_result_t<decltype(getter), Kind&>();
}

/// Fails without an object.
template <auto getter>
bool ReadRequired(const Source& source) {
    return std::invoke(getter, Engine::Require(source.Variable()));
}

/// Through a setter, or into a member.
template <class Kind, auto target>
void Write(Source& source, const float& value) {
    const auto object = As<Kind>(source.Variable());
    if (!object) return;
    // Decided at compile time: a data member is assigned directly, while a setter, or a free
    // function such as SetOtherPools, is invoked with the object as its first argument.
    if constexpr (std::is_member_object_pointer_v<decltype(target)>) {
        (*object).*target = value;
    } else {
        std::invoke(target, *object, value);
    }
}

// ---- Flags ----

bool IsMatchWinner(const Source& source) {
    const MapObjectPtr object = source.Variable();
    const auto result = (object ? object->MapService() : IServerMapService::Current()).MatchResult();
    // While the match has no result the answer is false, even without an object. Once there is a
    // result, a missing object fails in Require.
    return result && result->WinningTeam == Engine::Require(object).Team();
}

// The rows made by ReadRequired, from "Cloaked" to "Unhidden", fail without an object, while those
// made by Read answer false, as they do for an object of another kind. So "IsAlive" and "IsDead"
// are both false for a missing object, and neither can stand for the negation of the other.
// "IsNull" and "IsNotNull" tell the cases apart.
constexpr ConverterRow<bool, Object> attributeBoolRows[] = {
    {"IsNull", [](auto& v) { return v.Variable() == nullptr; }},
    {"IsNotNull", [](auto& v) { return v.Variable() != nullptr; }},
    {"Cloaked", ReadRequired<&Object::Cloaked>},
    {"Destroyed", ReadRequired<&Object::Destroyed>},
    {"Detected", ReadRequired<&Object::Detected>},
    {"Detector", ReadRequired<&Object::Detector>},
    {"IsInHideout", ReadRequired<&Object::IsInHideout>},
    {"Uncovered", ReadRequired<&Object::AnyUncovered>},
    {"Unhidden", ReadRequired<&Object::AnyUnhidden>},
    {"ImmutableAgainstFriendlyModifier", Read<Modifiable, &Modifiable::ImmutableAgainstFriendlyModifier>},
    {"ImmutableAgainstHostileModifier", Read<Modifiable, &Modifiable::ImmutableAgainstHostileModifier>},
    {"InterruptSkills", Read<Modifiable, &Modifiable::InterruptSkills>},
    {"IgnoredBySentries", Read<Destructible, &Destructible::IgnoredByNpcs>},
    {"Invincible", Read<Destructible, &Destructible::Invincible>},
    {"InvincibleAgainstAbilityDamage", Read<Destructible, &Destructible::InvincibleAgainstAbilityDamage>},
    {"InvincibleAgainstBasicDamage", Read<Destructible, &Destructible::InvincibleAgainstBasicDamage>},
    {"InvincibleAgainstDischarge", Read<Destructible, &Destructible::InvincibleAgainstDischarge>},
    {"InvincibleAgainstPureDamage", Read<Destructible, &Destructible::InvincibleAgainstPureDamage>},
    {"IsAlive", Read<Destructible, &Destructible::IsAlive>},
    {"IsDead", Read<Destructible, &Destructible::IsDead>},
    {"ProjectileDisjointing", Read<Destructible, &Destructible::ProjectileDisjointing>},
    {"Protected", Read<Destructible, &Destructible::Protected>},
    {"Unmoveable", Read<Destructible, &Destructible::Unmoveable>},
    {"UntargetableByAutoAttacks", Read<Destructible, &Destructible::UntargetableByAutoAttacks>},
    {"UntargetableByFriendlySkills", Read<Destructible, &Destructible::UntargetableByFriendlySkills>},
    {"UntargetableByHostileSkills", Read<Destructible, &Destructible::UntargetableByHostileSkills>},
    {"Anchored", Read<Unit, &Unit::Anchored>},
    {"AutoAttacksDisabled", Read<Unit, &Unit::AutoAttacksDisabled>},
    {"CastsDisabled", Read<Unit, &Unit::CastsDisabled>},
    {"Immobilized", Read<Unit, &Unit::Immobilized>},
    {"NextIsCritical", Read<Unit, &Unit::NextIsCritical>},  // each read is a roll
    {"SkillUserInputDisabled", Read<Unit, &Unit::SkillUserInputDisabled>},
    {"RecallDisabled", Read<Unit, &Unit::RecallDisabled>},
    {"PreventCrowdControl", Read<Modifiable, &Modifiable::PreventCrowdControl>},
    {"IsMatchWinner", IsMatchWinner},
    {"PreventEnemyUnitSkills", Read<Modifiable, &Modifiable::PreventEnemyUnitSkills>},
    {"InterruptRecall", Read<Unit, &Unit::InterruptRecall>},
    {"InterruptAccessories", Read<ServerTank, &ServerTank::InterruptAccessories>},
    {"HasHealingConsumable", Read<Unit, &Unit::HasHealingConsumable>},
};
const Register<Core::Operator<attributeBoolRows>> attributeBoolConverter("MapObjectBoolConverterSpecification");

// ---- Numbers ----

// The two pools are read crosswise: "Enemy" is what the enemy has left to take from the point's own team.
float OwnPool(const ControlPoint& point) {
    // The pool is asked for only with a player team, so a point that no player team holds answers
    // 0.
    return Common::Teams::IsPlayerTeam(point.Team()) ? point.GetDominationPointPool(point.Team()) : 0;
}
float OtherPool(const ControlPoint& point) {
    const Team other = Common::TeamExtensions::GetEnemyTeam(point.Team());
    return Common::Teams::IsPlayerTeam(other) ? point.GetDominationPointPool(other) : 0;
}
void SetOtherPools(ControlPoint& point, float value) {
    // A point held by a player team keeps that team's own pool, and the other pools are set. If no
    // player team holds it, nothing is skipped and the pool of each player team gets the value.
    for (const Team team : Common::Teams::PlayerTeams) {
        if (team != point.Team()) point.SetDominationPointPool(team, value);
    }
}

// The rows up to "MaxTokens" are also the choices of the task below, which takes them by count, so
// a new row belongs after them unless that count is changed too. Rows with a third entry can be
// written. "CapturePointsPerSecondPerTank" is there for writing alone: reading it throws
// NotSupportedError whatever the object.
constexpr ConverterRow<float, Object> floatRows[] = {
    {"HullPoints", Read<Destructible, &Destructible::HullPoints>, Write<Destructible, &Destructible::SetHullPoints>},
    {"EnergyPoints", Read<Unit, &Unit::EnergyPoints>, Write<Unit, &Unit::SetEnergyPoints>},
    {"MaxHullPoints", Read<Destructible, &Destructible::MaxHullPoints>},
    {"MaxEnergyPoints", Read<Unit, &Unit::MaxEnergyPoints>},
    {"HullRepair", Read<Destructible, &Destructible::HullRepair>},
    {"EnergyRecharge", Read<Unit, &Unit::EnergyRecharge>},
    {"Armor", Read<Destructible, &Destructible::Armor>},
    {"Shield", Read<Destructible, &Destructible::Shield>},
    {"Damage", Read<Unit, &Unit::Damage>},
    {"AttackDelay", Read<Unit, &Unit::AttackDelay>},
    {"BaseAttackTime", Read<Unit, &Unit::BaseAttackTime>},
    {"CriticalDamage", Read<Unit, &Unit::CriticalDamage>},
    {"CriticalChance", Read<Unit, &Unit::CriticalHitChance>},
    {"Ricochet", Read<Destructible, &Destructible::Ricochet>},
    {"HullDrain", Read<Unit, &Unit::HullDrain>},
    {"EnergyDrain", Read<Unit, &Unit::EnergyDrain>},
    {"AbilityDamageMultiplier", Read<Unit, &Unit::AbilityDamageMultiplier>},
    {"CooldownReduction", Read<Unit, &Unit::CooldownReduction>},
    {"DriveSpeed", Read<Unit, &Unit::DriveSpeed>},
    {"SightRadius", Read<Object, &Object::SightRadius>},
    {"Tokens", Read<Unit, &Unit::Tokens>, Write<Unit, &Unit::SetTokens>},
    {"MaxTokens", Read<Unit, &Unit::MaxTokens>},
    {"Velocity", [](auto&) { return 0.f; }},  // the server's units do not measure it
    {"AttackRange", Read<Unit, &Unit::AttackRange>},
    {"AttackSpeed", Read<Unit, &Unit::AttackSpeed>},
    {"SentryBuildDurationSec", Read<ControlPoint, &ControlPoint::SentryBuildDurationSec>,
     Write<ControlPoint, &ControlPoint::OverrideSentryBuildDurationSec>},
    {"CapturePointsPerSecondPerTank", [](auto&) -> float { throw Core::NotSupportedError(); },
     Write<ServerCaptureableObject, &ServerCaptureableObject::OverrideCapturePointsPerSecondPerTank>},
    {"DominationLossPerSec", Read<ControlPoint, &ControlPoint::DominationLossPerSec>,
     Write<ControlPoint, &ControlPoint::OverrideDominationLossPerSec>},
    {"DominationPointsEnemy", Read<ControlPoint, OwnPool>, Write<ControlPoint, SetOtherPools>},
    {"DominationPointsFriendly", Read<ControlPoint, OtherPool>},
    {"BotsOnlyDominationLossPerSec", Read<ControlPoint, &ControlPoint::BotsOnlyDominationLossPerSec>},
    {"Credits", Read<ServerTank, &ServerTank::Credits>},
};
const Register<Core::Operator<floatRows>> floatConverter("MapObjectFloatConverterSpecification");

/// Writes down one of the numbers up to "MaxTokens".
struct SkillGetMapObjectAttributeTaskSpecification final : InstantTaskSpecification {
    MapObjectVariable MapObject;
    Variable<float> Result;

    std::string Attribute() const { return row_.Name(); }
    void SetAttribute(const std::string& name) { row_.Set(name); }

    void Run(SkillTask& task) const override {
        // The rows of these two names would answer for any destructible object and for any object
        // at all, so the task itself asks for a Unit. For the other names the row decides which
        // kinds it answers for.
        const bool ofUnitsOnly = row_->Name == "Ricochet" || row_->Name == "SightRadius";
        // The row functions take a variable and not an object, so the object is wrapped in a local
        // one. The task can then share the functions of the converter.
        const Core::GenericVariableContainer<MapObjectPtr> source(ofUnitsOnly ? ReadObject<Unit>(task, MapObject)
                                                                              : ReadObject(task, MapObject));
        task.SetVariableValue(Result, row_->Read(source));
    }

    static void Fields(auto&& f) {
        using Self = SkillGetMapObjectAttributeTaskSpecification;
        f(Extends<Self, InstantTaskSpecification>);
        // Given as getter and setter because there is no string member: setting the name selects
        // the row that Run uses, and the name is read back from that row.
        f(Member<&Self::Attribute>, &Self::SetAttribute);
        f(Member<&Self::MapObject>);
        f(Member<&Self::Result>);
    }

private:
    static constexpr size_t attributes = 22;
    // Row 22 has the index 21 and must be "MaxTokens". This catches a row added or removed before
    // it, but not two earlier rows that change places, which does not matter because rows are
    // chosen by name.
    static_assert(floatRows[attributes - 1].Name == "MaxTokens");
    // Covers the first 22 rows only, so a later one such as "Velocity" or "Credits" is not among
    // the choices.
    Core::Choice<ConverterRow<float, Object>> row_{{floatRows, attributes}};
};
static_assert(Registered<SkillGetMapObjectAttributeTaskSpecification>);

}  // namespace

}  // namespace Vornholt::Game::Server
