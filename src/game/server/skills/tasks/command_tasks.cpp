/*
 * Each task type here is a specification whose fields are set beforehand and whose const Run does
 * the work. Run reads its inputs from the variables of the running SkillTask, checks them, and
 * then hands the order to the match, a unit, its motor or a tank. The specification keeps no state
 * of a run: a result goes into a task variable, as the spawned unit does, or straight into the
 * game object. Fields names the base and the members for a visitor, and a static_assert after each
 * type stops the build if it does not satisfy Registered.
 */
#include "game/server/objects/server_tank.h"
#include "game/server/skills/auto_attack_skill_manager.h"
#include "game/server/skills/server_script.h"
#include "game/server/skills/server_user_triggered_skill.h"
#include "protocol/match/server_to_client/skills.h"
#include "protocol/match/server_to_client/tank_setup.h"

// Tasks that make units and end them, and command them as a player would. None waits for the outcome.
namespace Vornholt::Game::Server {

namespace {

using Engine::Registered;

// ---- Making and ending ----

struct SkillSpawnUnitTaskSpecification final : UninterruptedTaskSpecification {
    MapObjectVariable sourceMapObject;  // its player owns the new unit
    std::vector<Core::MapObjectSpecificationLink> skillUnitSpecifications;
    Variable<int32_t> level;  // which of them
    Variable<Vector3> spanLocation;
    Variable<Quaternion> spanRotation;
    Variable<Common::Team> team;
    std::string unitName;
    bool installAI = false;  // of a tank
    MapObjectVariable spawnedUnit;

    void Run(SkillTask& task) const override {
        // Level indexes the list from zero and reads as 0 when unset, so with three links level 2
        // takes the last and an unset level the first.
        const auto& record = Engine::At(skillUnitSpecifications, task.GetVariableValue(level, 0));
        const MapObjectPtr source = ReadObject(task, sourceMapObject);
        const Vector3 position = task.GetVariableValue(spanLocation);
        const Quaternion rotation = task.GetVariableValue(spanRotation, {});
        // A missing source is allowed: the unit then has no owner, and CreateObject gets null as
        // its source too.
        const MapObjectPtr unit = MatchOf(task).CreateObject(source ? source->Owner() : nullptr, record.Get(), unitName,
                                                             position, rotation, task.GetVariableValue(team), source);
        // Stored before the tank branch returns, so that units of other kinds reach the variable
        // as well.
        task.SetVariableValue(spawnedUnit, unit);

        auto* tank = unit->As<ServerTank>();
        if (!tank) return;
        // From here on only tanks are concerned. A spawned tank does not come back after its
        // death, and it starts with all four skill levels at 0.
        tank->SetEnableRespawn(false);
        ToClient::TankConfiguration configuration;
        configuration.SkillLevels = {0, 0, 0, 0};
        configuration.DroneName = "";
        tank->SetTankConfiguration(configuration);
        // The AI comes last, when the tank already has its configuration. For a unit that is no
        // tank the flag is never looked at.
        if (installAI) MatchOf(task).InstallAI(*tank);
    }

    // The visitor sees only what is passed to it here, so a new member needs its own line in this
    // list.
    static void Fields(auto&& f) {
        using Self = SkillSpawnUnitTaskSpecification;
        f(Extends<Self, UninterruptedTaskSpecification>);
        f(Member<&Self::sourceMapObject>);
        f(Member<&Self::skillUnitSpecifications>);
        f(Member<&Self::spanLocation>);
        f(Member<&Self::spanRotation>);
        f(Member<&Self::team>);
        f(Member<&Self::level>);
        f(Member<&Self::unitName>);
        f(Member<&Self::installAI>);
        f(Member<&Self::spawnedUnit>);
    }
};
static_assert(Registered<SkillSpawnUnitTaskSpecification>);

struct SkillMapObjectDestroyTaskSpecification final : InstantTaskSpecification {
    MapObjectVariable MapObject;

    void Run(SkillTask& task) const override {
        // An unset or empty variable makes this a no-op, not an error.
        if (const MapObjectPtr object = ReadObject(task, MapObject)) object->Destroy();
    }

    static void Fields(auto&& f) {
        f(Extends<SkillMapObjectDestroyTaskSpecification, InstantTaskSpecification>);
        f(Member<&SkillMapObjectDestroyTaskSpecification::MapObject>);
    }
};
static_assert(Registered<SkillMapObjectDestroyTaskSpecification>);

// ---- Commanding ----

struct SkillActivateSkillCommandTaskSpecification final : InstantTaskSpecification {
    CLASS_ENUM(Operation, int32_t, Start, Interrupt);

    MapObjectVariable Unit, Target;
    Variable<Vector3> Position, Direction;
    Core::SkillSpecificationLink Skill;
    Operation OperationSelection = Operation::Start;

    // Resolves unit and skill first, which both operations need; target, position and direction
    // matter to Start alone.
    void Run(SkillTask& task) const override {
        const auto unit = RequireObject<ServerUnit>(
            task, Unit, "SkillActivateSkillCommandTask the attacking unit must be an IServerUnit.");
        // The link may name any skill specification, but only a user-triggered one can be
        // commanded. The cast gives null for other kinds and for an empty link, and the task then
        // does nothing.
        const auto* record = dynamic_cast<const Core::UserTriggeredSkillSpecification*>(Skill.Get());
        // A dead unit gets no skill here, so it can neither start nor interrupt one.
        const auto skill = record && unit->IsAlive() ? unit->FindUnitSkill(*record) : nullptr;
        if (!skill) return;
        if (OperationSelection == Operation::Interrupt) {
            // The skill's own rule decides: one that the user may not interrupt runs on, and the
            // command is dropped silently.
            if (skill->IsInterruptableByUser()) skill->Interrupt();
            return;
        }
        const auto position = ReadOptional(task, Position), direction = ReadOptional(task, Direction);
        const MapObjectPtr target = ReadObject(task, Target);
        const auto destructible = As<ServerDestructibleObject>(target);
        // Being destroyed and being dead are separate states, so both are tested; a target that is
        // not destructible can only fail the first test. No target at all passes, and the skill is
        // activated without one.
        if ((target && target->Destroyed()) || (destructible && destructible->IsDead())) return;
        // Direction goes before position. Both have the same type, so swapping them would still
        // compile.
        unit->ActivateUnitSkill(*skill, direction, target ? std::optional(target->InstanceId()) : std::nullopt,
                                position);
    }

    static void Fields(auto&& f) {
        using Self = SkillActivateSkillCommandTaskSpecification;
        f(Extends<Self, InstantTaskSpecification>);
        f(Member<&Self::Unit>);
        f(Member<&Self::Target>);
        f(Member<&Self::Position>);
        f(Member<&Self::Direction>);
        f(Member<&Self::Skill>);
        f(Member<&Self::OperationSelection>);
    }
};
static_assert(Registered<SkillActivateSkillCommandTaskSpecification>);

struct SkillAutoAttackCommandTaskSpecification final : UninterruptedTaskSpecification {
    CLASS_ENUM(Operation, int32_t, Start, Stop);

    MapObjectVariable unit, target;
    Operation OperationSelection = Operation::Start;

    // Checks everything before it changes anything, then gives the order to the unit and reports
    // it to the unit's owner.
    void Run(SkillTask& task) const override {
        const auto attacker = RequireObject<ServerUnit>(
            task, unit, "SkillAutoAttackCommandTask the attacking unit must be an IServerUnit.");
        const auto victim = ReadObject<ServerDestructibleObject>(task, target);
        const bool start = OperationSelection == Operation::Start;
        // Only Start needs a victim. Stop may come without one, and then passes null on.
        if (start && !victim) {
            throw std::logic_error(
                "SkillAutoAttackCommandTask the attacked object must be an IServerDestructibleObject.");
        }
        // The test of start must stay in front: it keeps a Stop without a victim from
        // dereferencing null. For Start the throw above has already ruled null out.
        if (attacker->Destroyed() || (start && victim->IsDead())) return;
        Engine::Require(attacker->AutoAttack());
        attacker->OrderAttack(victim.get(), start);
        // Carries the same target and start flag as the order, so the owner's picture matches what
        // the unit was told. A Stop without a victim sends no target.
        attacker->SendToOwner(std::make_shared<ToClient::UnitAutoAttack>(
            attacker->InstanceId(), victim ? std::optional(victim->InstanceId()) : std::nullopt, start));
    }

    static void Fields(auto&& f) {
        using Self = SkillAutoAttackCommandTaskSpecification;
        f(Extends<Self, UninterruptedTaskSpecification>);
        f(Member<&Self::unit>);
        f(Member<&Self::target>);
        f(Member<&Self::OperationSelection>);
    }
};
static_assert(Registered<SkillAutoAttackCommandTaskSpecification>);

struct SkillMovementCommandTaskSpecification final : UninterruptedTaskSpecification {
    CLASS_ENUM(MovementCommandType, int32_t, TargetPosition, TargetDirection, Stop);

    MapObjectVariable unit;
    Variable<Vector3> position, direction;
    MovementCommandType movementCommandType = MovementCommandType::TargetPosition;
    // These have no effect.
    MapObjectVariable sourceMapObject;
    float atTargetThreshold = 0;
    bool allowReverseDriving = true;

    // Replaces the motor's goal by the one chosen in movementCommandType; only the variable
    // belonging to that choice is read.
    void Run(SkillTask& task) const override {
        const auto driver =
            RequireObject<ServerUnit>(task, unit, "SkillMovementCommandTask can only be applied to ServerUnits.");
        Core::IMovementMotor* motor = driver->MovementMotor();
        // A unit without a motor cannot be moved, and the command is ignored.
        if (!motor) return;
        switch (movementCommandType) {
            case MovementCommandType::TargetPosition:
                return motor->SetTargetPoint(task.GetVariableValue(position));
            case MovementCommandType::TargetDirection:
                return motor->SetTargetDirection(task.GetVariableValue(direction));
            case MovementCommandType::Stop:
                return motor->SetTargetNone();
        }
    }

    static void Fields(auto&& f) {
        using Self = SkillMovementCommandTaskSpecification;
        f(Extends<Self, UninterruptedTaskSpecification>);
        f(Member<&Self::sourceMapObject>);
        f(Member<&Self::unit>);
        f(Member<&Self::position>);
        f(Member<&Self::direction>);
        f(Member<&Self::movementCommandType>);
        f(Member<&Self::atTargetThreshold>);
        f(Member<&Self::allowReverseDriving>);
    }
};
static_assert(Registered<SkillMovementCommandTaskSpecification>);

/// Tells the bot of a tank what to go for; no target takes the order back.
struct SetMapObjectCommanderOrderTaskSpecification final : InstantTaskSpecification {
    MapObjectVariable mapObject, target;
    Variable<float> value;
    float valueDefault = 0;
    bool wholeTeam = false;  // all tanks of the object's team

    // The receiver's team is always the set searched. With wholeTeam the receiver may be any
    // object that has a team; otherwise it must itself be among that team's tanks, or nobody gets
    // the order. In a team of three tanks that means three orders or one.
    void Run(SkillTask& task) const override {
        // The variable wins over the fixed field: with valueDefault 0.5 and value unset, the
        // weight is 0.5.
        const float weight = task.GetVariableValue(value, valueDefault);
        const MapObjectPtr receiver = ReadObject(task, mapObject), goal = ReadObject(task, target);
        if (!receiver) return;
        for (const auto& tank : MatchOf(task).GetTanksOfTeam(receiver->Team())) {
            if (wholeTeam || tank == receiver) tank->SetCommanderOrder(goal.get(), weight);
        }
    }

    static void Fields(auto&& f) {
        using Self = SetMapObjectCommanderOrderTaskSpecification;
        f(Extends<Self, InstantTaskSpecification>);
        f(Member<&Self::mapObject>);
        f(Member<&Self::target>);
        f(Member<&Self::value>);
        f(Member<&Self::wholeTeam>);
        f(Member<&Self::valueDefault>);
    }
};
static_assert(Registered<SetMapObjectCommanderOrderTaskSpecification>);

}  // namespace

}  // namespace Vornholt::Game::Server
