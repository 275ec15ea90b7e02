/*
 * Turns the state of a simple bot into the numbers that its priority expressions read. A variable
 * made from the specification finds the bot through the asker's context and calls `GetInput` at
 * each read, which picks the answer by the input's enum value. The answers draw on the bot's tank,
 * on what it remembers in `seen_`, and on the object and skill being weighed. Those two are shared
 * state: `activeMapObject_` and `activeSkillSpec_` must be set before a priority is read, since
 * the answer concerns whatever they hold at that moment. A read can also change the bot, because
 * preferences are drawn and stored when first asked for.
 */
#include <algorithm>

#include "engine/core/field_table.h"
#include "engine/core/random.h"
#include "engine/core/require.h"
#include "engine/core/text.h"
#include "game/core/records/npc_specifications.h"
#include "game/server/i_server_map_service.h"
#include "game/server/objectives/server_control_point.h"
#include "server/ai/simple/simple_bot.h"

namespace Vornholt::Game::Server {

using Common::Team;
using Engine::Require;

namespace {

/// A number that the bot answers at each read, for its priorities.
struct SimpleBotInputSpecification final : Core::GenericVariableSpecification<float> {
    // Left at `None`, the variable reads 0.
    SimpleBotInput InputType = SimpleBotInput::None;

    static void Fields(auto&& f) {
        f(Extends<SimpleBotInputSpecification, GenericVariableSpecification>);
        f(Member<&SimpleBotInputSpecification::InputType>);
    }

private:
    // The bot is looked up once, here, and held by reference, so it must outlive the container.
    // Only the call to `GetInput` is repeated, which lets one container follow the bot from object
    // to object.
    Container CreateContainer(const Core::Asker& asker, Core::VariableContext) const override {
        return Core::Computed<float>(
            [&bot = SimpleBot::Of(asker.Context), input = InputType] { return bot.GetInput(input); });
    }
};

static_assert(Engine::Registered<SimpleBotInputSpecification>);
const Engine::Register<Core::GenericVariableSpecification<SimpleBot>> variable("SimpleBotVariableSpecification");

/// 0 to 1; 0 of nothing.
float Share(float part, float whole) { return whole > 0 ? std::clamp(part / whole, 0.f, 1.f) : 0; }

/// 1 at the same place, 0 from across the map on.
float Nearness(const ServerMapObject& a, const ServerMapObject& b) {
    // In metres. Squared distances are compared, which saves the root and makes the value fall
    // slowly near by and faster far off: 250 m gives 1 - 62500 / 250000 = 0.75, and 400 m gives
    // 0.36.
    constexpr float mapSize = 500;
    return 1 - Share((a.Position() - b.Position()).SqrMagnitude(), mapSize * mapSize);
}

// Adds up before dividing, so large units weigh more than small ones: 100 of 100 and 100 of 900
// give 200 / 1000 = 0.2, not the mean of the two shares. An empty list gives 0.
float HullShareOf(const std::vector<std::shared_ptr<ServerDestructibleObject>>& units) {
    float hull = 0, maxHull = 0;
    for (const auto& unit : units) {
        hull += unit->HullPoints();
        maxHull += unit->MaxHullPoints();
    }
    return Share(hull, maxHull);
}

/// Drawn at the first call, and the same from then on: so bots differ, and each stays true to itself.
template <class Key>
float PreferenceFor(std::map<Key, float>& preferences, const Key& key) {
    // One lookup both finds and inserts. A new entry starts at 0 and must get its draw at once, or
    // that 0 would stay as the preference for good.
    const auto [preference, isNew] = preferences.try_emplace(key);
    if (isNew) preference->second = Engine::Random::Game().Range(0.f, 1.f);
    return preference->second;
}

}  // namespace

// The way to the active object for inputs that make no sense without one. Inputs that can do
// without use the plain pointer in `GetInput` instead.
ServerMapObject& SimpleBot::Target() const { return Require(activeMapObject_); }

// Hands the answer through unchanged, so it can wrap a return. The object is tested before
// `Target()` is called, because some logged inputs are also answered without one.
float SimpleBot::Logged(SimpleBotInput input, float answer) const {
    if (loggingEnabled_ && activeMapObject_) log.Info(Engine::Format("{0} {1} {2}", input, Target().Name(), answer));
    return answer;
}

// Needs an active object that can be captured. For such an object `IsContested`, `IsCaptured` and
// `IsNotCaptured` exclude each other: being contested rules out the other two, and otherwise
// friendship decides between them.
bool SimpleBot::IsTargetContested() const {
    const bool isContested = Require(Target().As<ServerCaptureableObject>()).IsContestedFor(tank_->Team());
    if (loggingEnabled_)
        log.Info(Engine::Format("capture type: {0} {1} {2}", Target().Name(), isContested, !IsFriend(Target())));
    return isContested;
}

float SimpleBot::GetInput(SimpleBotInput input) {
    const ServerTank& tank = *tank_;
    ServerMapObject* const target = activeMapObject_.get();  // for the questions that have an answer without one
    // 0 stands for no object. Inputs that compare this id test `target` as well, since a
    // remembered id of 0 would otherwise match.
    const int32_t targetId = target ? target->InstanceId() : 0;
    // Compares the addresses of the specifications, not their contents. It dereferences `target`,
    // so callers must test that first.
    const auto isBoss = [&] { return &target->Specification() == specification_.BossCreepSpecification.Get(); };
    const float hull = Share(tank.HullPoints(), tank.MaxHullPoints());

    using enum SimpleBotInput;
    switch (input) {
        case None:
        case TargetHullPoints:
        case IsInBase:
            return 0;
        case FixedOne:
            return 1;
        case Random:
            // Key 0 of the map that `TargetPreference` fills by instance id. It is one draw for
            // each bot that then stays, not a new number at each read.
            return PreferenceFor(objectPreferences_, 0);

        // The bot's own tank
        case HullPoints:
            return hull;
        case MissingHullPoints:
            return 1 - hull;
        case CriticalHullPoints:
            // Runs from 0.5 with a full hull to 1 with none, so it never drops out of a product as
            // `MissingHullPoints` does at full hull.
            return 1 - hull / 2;
        case Energy:
            return Share(tank.EnergyPoints(), tank.MaxEnergyPoints());
        case MissingEnergy:
            return 1 - GetInput(Energy);
        case Tokens:
            return Share(tank.Tokens(), tank.MaxTokens());
        case IsSupporter:
            // Truth values become 1 or 0 on return, here and in the other yes-or-no inputs, so
            // that expressions can multiply by them.
            return tank.UnitRole() == Core::UnitSpecification::Role::Support;
        case IsCloakedAndNotDetected:
            return tank.Cloaked() && !tank.Detected();
        case DistanceToBasePerc:
            // Despite the name this grows as the tank comes closer: 1 at the base, 0 from 500 m
            // on.
            return Nearness(tank, Require(seen_.FriendlyBase));
        case DistanceToEnemyBasePerc:
            return Nearness(tank, Require(seen_.EnemyBase));
        case DistanceToBase:
            // Plain metres, not a share, so it can far exceed 1 and grows with the distance, the
            // other way round from `DistanceToBasePerc`.
            return std::sqrt(SquaredDistanceTo(Require(seen_.FriendlyBase)));
        case DistanceToEnemyBase:
            return std::sqrt(SquaredDistanceTo(Require(seen_.EnemyBase)));

        // Those around it
        case SquadHullPoints:
            return HullShareOf(seen_.Squad);
        case MissingSquadHullPoints:
            // With an empty squad the hull share is 0, and so this answers 1.
            return 1 - HullShareOf(seen_.Squad);
        case EnemySquadHullpoints:
            return HullShareOf(seen_.EnemySquad);
        case SquadCombatValue:
            return CombatValueAround(tank, 0);
        case IsEnemySquadPresent:
            return !seen_.EnemySquad.empty();
        case DistanceToEnemySquadPerc:
            // Counted in squared attack ranges: below 1 the nearest enemy is within range, and at
            // twice the range it is 4.
            return NearestEnemyInRadii(tank, tank.AttackRange());

        // The skill that it considers
        case ResearchPriority:
            return specification_.GetResearchPriority(activeSkillSpec_);
        case SkillPreference:
            return PreferenceFor(skillPreferences_, Require(activeSkillSpec_).Id);
        case SkillImpactDistanceToEnemySquadPerc:
            // Without an object this is 0, which reads like an enemy right at the centre. With an
            // object but no skill the radius is 0 and the answer is 100, as if no enemy were near.
            return target ? NearestEnemyInRadii(
                                *target, activeSkillSpec_ ? activeSkillSpec_->GetImpactRadius(activeSkillLevel_) : 0)
                          : 0;

        // What the object is that it weighs
        case IsControlPoint:
            return target && target->Is<ServerControlPoint>();
        case IsResearchStation:
            return target && target->Is<ServerResearchStation>();
        case IsObserverSpot:
            return target && target->Is<ServerObserverSpot>();
        case IsSentry:
            return target && target->Is<ServerSentry>();
        case IsCreep:
            return target && target->Is<ServerCreep>() && !isBoss();
        case IsCreepBoss:
            return target && target->Is<ServerCreep>() && isBoss();
        case IsSkillUnit:
            return target && target->Is<ServerSkillUnit>();
        case IsTank:
            return target && target->Is<ServerTank>();
        case IsEnemy:
            // The plain opposite of `IsFriendly`: whatever `IsFriend` denies counts as an enemy
            // here.
            return !IsFriend(Target());
        case IsFriendly:
            return IsFriend(Target());

        // Where it is, and how it fares
        case Distance:
            return Logged(input, Nearness(tank, Target()));
        case IsInAttackRange:
            // Both sides are squared to save the root, and the edge of the range still counts as
            // inside.
            return SquaredDistanceTo(Target()) <= tank.AttackRange() * tank.AttackRange();
        case ActivationRadius:
            // With the default radius of 60 m, an object 30 m away gives 1 - 900 / 3600 = 0.75,
            // and one at 60 m or beyond gives 0.
            return 1 - Share(SquaredDistanceTo(Target()),
                             specification_.ActivationRadius * specification_.ActivationRadius);
        case IsCaptured:
            return !IsTargetContested() && IsFriend(Target());
        case IsContested:
            return IsTargetContested();
        case IsNotCaptured:
            return !IsTargetContested() && !IsFriend(Target());
        case MissingTargetHullPoints: {
            const auto& unit = Require(Target().As<ServerDestructibleObject>());
            return 1 - Share(unit.HullPoints(), unit.MaxHullPoints());
        }
        case TargetMovementSpeed: {
            const ServerUnit* unit = As<ServerUnit>(target);
            // A unit need not have a motor, and what has none counts as standing still.
            return unit && unit->MovementMotor() ? unit->MovementMotor()->NormVelocityMagnitude() : 0;
        }
        case TargetUnderAttack: {
            const auto* unit = As<ServerDestructibleObject>(target);
            // Only damage dealt by a tank within the last second counts, so hits from creeps or
            // towers do not.
            return unit && std::ranges::any_of(unit->CombatHistory(), [&](const CombatHistoryEntry& entry) {
                       return entry.What == CombatHistoryEntry::Kind::Damage && As<ServerTank>(entry.SourceMapObject) &&
                              SecondsSince(entry.Tick) < 1;
                   });
        }
        case TargetIsAttacker:
            // Looks through the history of the bot's own tank, not the target's, and takes entries
            // of any kind, not damage alone.
            return target && std::ranges::any_of(tank.CombatHistory(), [&](const CombatHistoryEntry& entry) {
                       return entry.SourceMapObject.get() == target && SecondsSince(entry.Tick) <= 1;
                   });
        case TargetCombatValue:
            // With no strength on either side this answers 1, while `SquadCombatValue` answers 0
            // in the same case.
            return CombatValueAround(Target(), 1);
        case IsEnemySquadPresentOnTarget:
            return !SquadAround(Target(), EnemyTeam()).empty();
        case RemainingPointsOwn:
        case RemainingPointsEnemy:
        case RemainingPoints:
        case GlobalRemainingPointsOwn:
        case GlobalRemainingPointsEnemy:
        case GlobalRemainingPoints:
            return DominationInput(input);

        // What the bot and its commander think of it
        case TargetPreference:
            return Logged(input, PreferenceFor(objectPreferences_, Target().InstanceId()));
        case TargetIsMovementTarget:
            return Logged(input, target && targetId == lastMovementTarget_);
        case TargetWasRecentMovementTarget:
            return Logged(input, RecentMovementTargetMultiplier());
        case IsCommanderOrderTarget:
            return target && targetId == commandedTarget_;
        case TargetPreferenceMultiplierCommander:
            // 1 leaves a product as it is, so without an order no object is favoured. Under an
            // order the commanded object gets the commander's value and all others the
            // specification's multiplier, 0.8 by default.
            if (!target || commandedTarget_ == 0) return Logged(input, 1);
            return Logged(input, targetId == commandedTarget_ ? commandedValue_
                                                              : specification_.NonCommanderOrderTargetMultiplier);
    }
    // Reached by a value that has no case above.
    return 0;
}

/// What is left of the points at the control point, or of those of all three; 1 where points are not counted so.
float SimpleBot::DominationInput(SimpleBotInput input) const {
    using enum SimpleBotInput;
    const auto* point = As<ServerControlPoint>(activeMapObject_.get());
    if (!point || !mapService_.UseDominationPointPool()) return 1;
    // Relies on the order of the enum, in which the three global inputs follow the three local
    // ones. Moving them apart there would break this test.
    const bool isGlobal = input >= GlobalRemainingPointsOwn;
    const auto leftTo = [&](Team team) {
        // A global total is spread over three points and then measured against the pool of this
        // one: a team total of 300 with pools of 100 gives 1. The result is not clamped.
        return (isGlobal ? mapService_.GetDominationPoints(team) / 3 : point->GetDominationPointPool(team)) /
               point->DominationPoolPerTeam();
    };
    if (input == RemainingPointsOwn || input == GlobalRemainingPointsOwn) return leftTo(tank_->Team());
    if (input == RemainingPointsEnemy || input == GlobalRemainingPointsEnemy) return leftTo(EnemyTeam());
    return (leftTo(tank_->Team()) + leftTo(EnemyTeam())) / 2;
}

/// The own team's share of all fighting strength near the object.
float SimpleBot::CombatValueAround(const ServerMapObject& object, float withoutUnits) const {
    const auto strengthOf = [&](Team team) {
        float strength = 0;
        for (const Unit& unit : SquadAround(object, team))
            strength += unit->HullPoints() / (1 + 4 * Nearness(*unit, object));
        return strength;
    };
    const float own = strengthOf(tank_->Team()), all = own + strengthOf(EnemyTeam());
    // Own strength of 300 against 100 gives 0.75. With no strength at all there is no share to
    // take, and the caller says what that means.
    return all > 0 ? Share(own, all) : withoutUnits;
}

/// 1 for a destination that the bot has just given up, fading within a minute.
float SimpleBot::RecentMovementTargetMultiplier() const {
    constexpr float fadingSec = 60;
    const auto memory = memorizedMovementTargets_.find(activeMapObject_ ? activeMapObject_->InstanceId() : 0);
    // The destination being driven to now is not one given up, even if it is still in memory.
    // Otherwise the value fades evenly: 15 seconds after the stored tick it is 0.75, and from 60
    // seconds on it is 0.
    if (memory == memorizedMovementTargets_.end() || memory->first == lastMovementTarget_) return 0;
    return 1 - Share(SecondsSince(memory->second), fadingSec);
}

/// The squared distance of the nearest of the enemy squad, in squared radii; 100 at most.
float SimpleBot::NearestEnemyInRadii(const ServerMapObject& centre, float radius) const {
    // Both the start value and the cap, reached at ten radii. It is also the answer when no enemy
    // is known or the radius is 0, which must not become a divisor.
    float nearest = 100;
    for (const Unit& enemy : seen_.EnemySquad) {
        if (radius > 0)
            nearest = std::min(nearest, (enemy->Position() - centre.Position()).SqrMagnitude() / (radius * radius));
    }
    return nearest;
}

}  // namespace Vornholt::Game::Server
