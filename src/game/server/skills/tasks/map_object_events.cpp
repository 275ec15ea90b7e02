/*
 * Turns an event kind into a subscription on the matching event of a map object, so that a
 * listener gets the same Occurrence whatever the event's own arguments are. SubscribeToEvent uses
 * the kind as an index into a constant table, and the row's function does the subscribing. Most
 * rows are instances of On, which casts the object to the class that declares the event, runs
 * filter functions over the arguments, and lets a carrier function pack them. Movement, team
 * changes and captures have functions of their own because they need a tick, carry nothing, or
 * must look up a player.
 */
#include "game/server/skills/tasks/map_object_events.h"

#include <algorithm>

#include "game/core/modifiers/modifier_specification.h"
#include "game/server/npcs/server_npc.h"
#include "game/server/objectives/server_captureable_object.h"
#include "game/server/objects/server_tank.h"
#include "game/server/skills/i_server_skill_manager.h"
#include "game/server/skills/skill_target.h"

namespace Vornholt::Game::Server {

namespace {

using Common::DamageType;
using Modifiable = ServerModifiableObject;
using Destructible = ServerDestructibleObject;
using Unit = ServerUnit;
using CastSkill = Core::UserTriggeredSkillSpecification;

// ---- What an event carries ----

CollisionDataPtr Share(const std::optional<CollisionData>& collision) {
    // The pointer owns a copy, so the collision data stays valid after the event's arguments are
    // gone. Without a collision it is null.
    return collision ? std::make_shared<const CollisionData>(*collision) : nullptr;
}

// What it points to is the specification of the source skill, not the running skill, and null when
// the damage came from no skill.
Occurrence DamageWith(MapObjectPtr other, const DamageEventArgs& args) {
    return {std::move(other), args.DamageDone, args.SourceSkill ? &args.SourceSkill->Specification() : nullptr,
            Share(args.CollisionData)};
}

// The attacker's event names the target and the victim's event names the source, so the occurrence
// holds the opposite side in both cases.
Occurrence Hit(Unit&, const DamageEventArgs& args) { return DamageWith(args.Target, args); }
Occurrence Damage(Destructible&, const DamageEventArgs& args) { return DamageWith(args.SourceUnit, args); }
// Repairs and resource changes share this carrier because their arguments have the same members.
// No skill is reported for them.
template <class Args>
Occurrence Amount(ServerMapObject&, const Args& args) {
    return {args.Trigger, args.Value, nullptr, Share(args.CollisionData)};
}
// The amount is 0 because a cast has none. The target unit may be null, for instance when a skill
// is cast at no unit.
Occurrence Cast(Unit&, const CastSkill& skill, const SkillTarget& target) { return {target.TargetUnit, 0, &skill}; }
// The skill is left out here, so a listener learns only whom the attack is aimed at.
Occurrence Attack(Unit&, const Core::AutoAttackSkillSpecification&, const SkillTarget& target) {
    return {target.TargetUnit};
}
Occurrence Rejection(Modifiable&, const ModifierEventArgs& args) {
    return {args.Source, static_cast<float>(args.Quantity)};
}
Occurrence CrowdControl(Modifiable&, const CrowdControlEventArgs& args) { return {args.Source}; }
Occurrence PreventedSkill(Modifiable&, const UnitSkillEventArgs& args) { return {args.Source, 0, args.Skill}; }
// The answer travels as a number in the amount, so a listener has to convert it back to the enum
// to read it.
Occurrence Response(ServerTank& tank, Common::TutorialResponseEventType response) {
    return {tank.Shared(), static_cast<float>(response)};
}
Occurrence Self(ServerMapObject& object) { return {object.Shared()}; }
Occurrence Other(ServerMapObject&, ServerMapObject& other) { return {other.Shared()}; }

// ---- Which events count ----

bool IsAutoAttack(ServerMapObject&, const DamageEventArgs& args) { return args.IsAutoAttack; }
// The type is a template argument, so each damage type becomes a function of its own that fits
// into a table row.
template <DamageType type>
bool IsOfType(ServerMapObject&, const DamageEventArgs& args) {
    return args.DamageType == type;
}

// A cast without a target unit does not count, and neither does one at the caster or an ally.
bool IsAtEnemy(Unit& caster, const CastSkill&, const SkillTarget& target) {
    return target.TargetUnit && target.TargetUnit->Team() != caster.Team();
}
// Compares the exact dynamic type, so a record derived from Record does not match. A cast of a
// plain accessory therefore counts as OnCastAccessory but not as OnCastSkill.
template <class Record>
bool IsA(Unit&, const CastSkill& skill, const SkillTarget&) {
    return typeid(skill) == typeid(Record);
}
// Unlike IsA, the dynamic_cast also accepts records derived from the accessory record. Skills of
// other kinds give null and do not count.
template <Core::AccessoryType type>
bool IsAccessory(Unit&, const CastSkill& skill, const SkillTarget&) {
    const auto* accessory = dynamic_cast<const Core::AccessorySpecification*>(&skill);
    return accessory && accessory->Type == type;
}

bool IsOfPlayers(const MapObjectPtr& source) { return source && Common::Teams::IsPlayerTeam(source->Team()); }
bool IsFriendly(Modifiable&, const ModifierEventArgs& args) {
    return args.Modifier->ModifierNature() == Core::ModifierNature::Friendly;
}
// Whatever is not friendly counts as hostile, but only from a source in a player team. A rejected
// hostile modifier without such a source is reported by OnModifierRejected alone.
bool IsHostile(Modifiable& object, const ModifierEventArgs& args) {
    return !IsFriendly(object, args) && IsOfPlayers(args.Source);
}
// Both conditions are needed: another team alone would let in sources that belong to no player
// team. Without a source the answer is no.
template <class Args>
bool IsFromEnemyPlayers(Modifiable& object, const Args& args) {
    return IsOfPlayers(args.Source) && args.Source->Team() != object.Team();
}

// ---- Subscribing ----

template <class Owner, class Event>
Owner* OwnerOf(Event Owner::*, ServerMapObject& object) {
    // The member pointer is there only to deduce Owner. If the event is declared in a base class,
    // the pointer's type names that base, so the cast asks for no more than the event needs.
    return object.As<Owner>();
}

/// For an event of the object that reports what it `carries` when it passes all `tests`.
template <auto event, auto carries, auto... tests>
Engine::Subscription On(ServerMapObject& object, OccurrenceListener listener) {
    // An object of another class gives null here, and the empty subscription returned for it
    // leaves nothing to unsubscribe.
    auto* owner = OwnerOf(event, object);
    if (!owner) return {};
    return (owner->*event).Subscribe([listener = std::move(listener)](auto&&... args) {
        // The tests run from left to right and stop at the first that fails. With no tests the
        // fold is true, so each event is reported. The arguments are not forwarded, because the
        // tests and the carrier read the same ones.
        if ((tests(args...) && ...)) listener(carries(args...));
    });
}

/// A unit that was just told to stop moves for one more tick.
Engine::Subscription OnMovement(ServerMapObject& object, OccurrenceListener listener) {
    auto* unit = object.As<Unit>();
    if (!unit) return {};
    return unit->OnMove.Subscribe(
        [listener, lastIgnored = object.MapService().CurrentTick() + 1](Unit& mover, float value) {
            // A listener added in tick 100 has lastIgnored 101, so moves in ticks 100 and 101 are
            // dropped and the first one reported is in tick 102.
            if (mover.MapService().CurrentTick() > lastIgnored) listener({mover.Shared(), value});
        });
}

Engine::Subscription OnChangeOfTeam(ServerMapObject& object, OccurrenceListener listener) {
    // The teams are dropped and the occurrence is empty, so a listener that needs the new team has
    // to read it from the object.
    return object.OnTeamChanged().Subscribe([listener](Common::Team, Common::Team) { listener({}); });
}

/// Carries the tank of the first player who took part.
Engine::Subscription OnCapture(ServerMapObject& object, OccurrenceListener listener) {
    auto* objective = object.As<ServerCaptureableObject>();
    if (!objective) return {};
    return objective->OnCaptured.Subscribe([listener, objective](Common::Team team, const auto& clientIds) {
        const auto players = objective->MapService().GetPlayersOfTeam(team);
        // The search goes through the team's players and not through clientIds, so the order of
        // the team decides. With players 4, 7 and 9 and the ids 9 and 7, the result is player 7.
        const auto first = std::ranges::find_first_of(players, clientIds, {}, &ServerMapPlayer::ClientId);
        // If none of the ids belongs to a player now in the team, the occurrence is still
        // reported, with a null object.
        listener({first == players.end() ? nullptr : (*first)->Tank});
    });
}

// Subscribe is a plain function pointer, which instances of On and lambdas without captures both
// convert to. That lets the table be constexpr.
struct EventKind {
    MapObjectEventType Type;
    Engine::Subscription (*Subscribe)(ServerMapObject& object, OccurrenceListener listener);
};

using enum MapObjectEventType;
// Rows stand in the order of the enum, so a new kind needs its row at the same position as its
// enumerator. Kinds may overlap: an auto attack that deals Basic damage is reported by OnDamage,
// OnAutoAttackDamage and OnBasicDamage alike.
constexpr EventKind kinds[] = {
    {Never, [](ServerMapObject&, OccurrenceListener) { return Engine::Subscription(); }},
    {OnHit, On<&Unit::OnHit, Hit>},
    {OnAutoAttackDamage, On<&Destructible::OnDamage, Damage, IsAutoAttack>},
    {OnRepair, On<&Destructible::OnRepair, Amount<RepairEventArgs>>},
    {OnRecharge, On<&Unit::OnRecharge, Amount<ResourceEventArgs>>},
    {OnDischarge, On<&Unit::OnDischarge, Amount<ResourceEventArgs>>},
    {OnKill, On<&Unit::OnKill, Other>},
    {OnAssist, On<&Unit::OnAssist, Other>},
    {OnCast, On<&Unit::OnCast, Cast>},
    {OnAutoAttack, On<&Unit::OnAutoAttack, Attack>},
    {OnCastOnEnemyUnit, On<&Unit::OnCast, Cast, IsAtEnemy>},
    {OnDeath, On<&Destructible::OnDeath, Self>},
    {OnRevive, On<&Destructible::OnRevive, Self>},
    {OnDestroy, On<&ServerMapObject::OnDestroy, Self>},
    {OnMove, OnMovement},
    {OnAutoAttackHit, On<&Unit::OnHit, Hit, IsAutoAttack>},
    {OnInterruptSkills, On<&Modifiable::OnInterruptSkills, Self>},
    {OnTokensAdded, On<&Unit::OnTokensAdded, Amount<ResourceEventArgs>>},
    {OnTokensRemoved, On<&Unit::OnTokensRemoved, Amount<ResourceEventArgs>>},
    {OnBasicDamage, On<&Destructible::OnDamage, Damage, IsOfType<DamageType::Basic>>},
    {OnAbilityDamage, On<&Destructible::OnDamage, Damage, IsOfType<DamageType::Ability>>},
    {OnPureDamage, On<&Destructible::OnDamage, Damage, IsOfType<DamageType::Pure>>},
    {OnDamage, On<&Destructible::OnDamage, Damage>},
    {OnAnchored, On<&Destructible::OnAnchored, Self>},
    {OnCastSkill, On<&Unit::OnCast, Cast, IsA<CastSkill>>},
    {OnCastRecall, On<&Unit::OnCast, Cast, IsA<Core::RecallSkillSpecification>>},
    {OnCastSupply, On<&Unit::OnCast, Cast, IsA<Core::SupplySpecification>>},
    {OnCastAccessory, On<&Unit::OnCast, Cast, IsA<Core::AccessorySpecification>>},
    {OnBeforeAutoAttackDamage, On<&Destructible::OnBeforeDamage, Damage, IsAutoAttack>},
    {OnBeforeBasicDamage, On<&Destructible::OnBeforeDamage, Damage, IsOfType<DamageType::Basic>>},
    {OnBeforeAbilityDamage, On<&Destructible::OnBeforeDamage, Damage, IsOfType<DamageType::Ability>>},
    {OnBeforePureDamage, On<&Destructible::OnBeforeDamage, Damage, IsOfType<DamageType::Pure>>},
    {OnBeforeDamage, On<&Destructible::OnBeforeDamage, Damage>},
    {OnDamageBlocked, On<&Destructible::OnDamageBlocked, Damage>},
    {OnAutoAttackDamageBlocked, On<&Destructible::OnDamageBlocked, Damage, IsAutoAttack>},
    {OnBasicDamageBlocked, On<&Destructible::OnDamageBlocked, Damage, IsOfType<DamageType::Basic>>},
    {OnAbilityDamageBlocked, On<&Destructible::OnDamageBlocked, Damage, IsOfType<DamageType::Ability>>},
    {OnPureDamageBlocked, On<&Destructible::OnDamageBlocked, Damage, IsOfType<DamageType::Pure>>},
    {OnModifierRejected, On<&Modifiable::OnModifierRejected, Rejection>},
    {OnFriendlyModifierRejected, On<&Modifiable::OnModifierRejected, Rejection, IsFriendly>},
    {OnHostileModifierRejected, On<&Modifiable::OnModifierRejected, Rejection, IsHostile>},
    {OnCrowdControlPrevented,
     On<&Modifiable::OnCrowdControlPrevented, CrowdControl, IsFromEnemyPlayers<CrowdControlEventArgs>>},
    {OnTutorialResponse, On<&ServerTank::OnTutorialResponse, Response>},
    {OnTeamChanged, OnChangeOfTeam},
    {OnEnemyUnitSkillPrevented,
     On<&Modifiable::OnUnitSkillPrevented, PreventedSkill, IsFromEnemyPlayers<UnitSkillEventArgs>>},
    {OnKilled, On<&Destructible::OnKilled, Other>},
    {OnInterruptRecall, On<&Unit::OnInterruptRecall, Self>},
    {OnInterruptAccessories, On<&ServerTank::OnInterruptAccessories, Self>},
    {OnCaptured, OnCapture},
    {OnNpcActivate, On<&ServerNpc::OnNpcActivate, Self>},
    {OnNpcDeactivate, On<&ServerNpc::OnNpcDeactivate, Self>},
    {OnCastConsumable, On<&Unit::OnCast, Cast, IsAccessory<Core::AccessoryType::Consumable>>},
    {OnCastAttachment, On<&Unit::OnCast, Cast, IsAccessory<Core::AccessoryType::Attachment>>},
};
// The lookup goes by position and never compares Type, so a misplaced row would subscribe to the
// wrong event without any error at run time.
static_assert(Engine::RowsFollowEnum(kinds, &EventKind::Type));

}  // namespace

Engine::Subscription SubscribeToEvent(MapObjectEventType type, ServerMapObject& object, OccurrenceListener listener) {
    // The enum value is the row index, which holds because the enumerators count up from zero
    // without gaps.
    return Engine::At(kinds, static_cast<int32_t>(type)).Subscribe(object, std::move(listener));
}

}  // namespace Vornholt::Game::Server
