#pragma once

#include <gmock/gmock.h>

#include "engine/core/scene_object.h"
#include "game/core/modifiers/modifier_specification.h"
#include "game/core/records/npc_specifications.h"
#include "game/server/objects/server_tank.h"
#include "protocol/match/client_to_server/instance_messages.h"
#include "support/match/match_harness.h"

namespace Vornholt::Game::Server {

using Common::Team;

/// A match on the map without its objects: Anna in the south, Bert in the north, and records that the test makes
/// itself, so that the tuning of the game changes no result.
class BattleTest : public testing::Test {
    std::vector<std::shared_ptr<void>> records_;  // they outlive the match

protected:
    BattleTest() { match.KeepOnlyMapObjects(); }

    /// A place in the open yard of Anna's base.
    static Vector3 Yard(float x, float z = 0) { return {250 + x, 0.05f, 92 + z}; }

    /// Leaves the map's objects of these classes of records on it.
    template <class... Specifications>
    void Keep() {
        match.KeepOnlyMapObjects([](const Core::MapObjectSpecification& record) {
            return (dynamic_cast<const Specifications*>(&record) || ...);
        });
    }

    template <class T>
    T& NewRecord() {
        const auto record = std::make_shared<T>();
        record->Id = "Record" + std::to_string(records_.size());
        records_.push_back(record);
        return *record;
    }

    /// The record of a unit without model and skills, with 1000 hull points and 100 energy.
    Core::SkillUnitSpecification& NewDummy() {
        auto& record = NewRecord<Core::SkillUnitSpecification>();
        record.HullPoints = record.MaxHullPoints = 1000;
        record.EnergyPoints = 100;
        return record;
    }

    Core::ModifierSpecification& NewModifier(std::vector<Core::FloatAttributeModifierEntry> values = {},
                                             std::vector<Core::BoolAttributedModifierEntry> flags = {}) {
        auto& record = NewRecord<Core::ModifierSpecification>();
        record.FloatAttributeModifiersLevels = {{std::move(values)}};
        record.BoolAttributeModifiersLevels = {{std::move(flags)}};
        record.MaxStackSizeLevels = {1};
        return record;
    }

    template <class T = ServerUnit>
    std::shared_ptr<T> Spawn(const Core::MapObjectSpecification& record, Team team, const Vector3& position = Yard(0)) {
        return As<T>(match.Service().CreateObject(nullptr, &record, record.Id, position, {}, team));
    }

    template <class T>
    std::shared_ptr<T> First(Team team) const {
        return match.Service().AllOfTeam<T>(team).at(0);
    }

    /// Damage that nothing reduces.
    static float Hit(ServerMapObject& source, ServerDestructibleObject& target, float amount) {
        return target.AddDamage({.Source = source.Shared(), .Show = true}, {amount, Common::DamageType::Pure});
    }
    static void Kill(ServerMapObject& killer, ServerDestructibleObject& victim) { Hit(killer, victim, 1e6f); }

    /// As a client would send it, starting in the next tick.
    FromClient::UnitMovementMotorCommand DriveTo(const Vector3& point) const {
        FromClient::UnitMovementMotorCommand command;
        command.System = Common::TargetingSystem::Movement;
        command.TargetingType = Common::TargetingType::Point;
        command.TargetPoint = point;
        command.ExactStop = true;
        command.StartTick = match.Service().CurrentTick() + 1;
        return command;
    }

    static FromClient::ActivateUnitAutoAttack Attack(const ServerMapObject& target) {
        FromClient::ActivateUnitAutoAttack request;
        request.TargetInstanceId = target.InstanceId();
        request.EnableAutoAttacks = true;
        return request;
    }

    MatchHarness match;
    ScriptedClient& anna = match.AddPlayer(Team::Team01);
    ScriptedClient& bert = match.AddPlayer(Team::Team02);
};

}  // namespace Vornholt::Game::Server
