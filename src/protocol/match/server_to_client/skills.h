#pragma once

#include "protocol/match/server_to_client/base_message.h"

// Modifiers of map objects, skills of units.
namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient {

/// All modifiers of an object that the client begins to see. None at all takes those away that the client knows.
struct UnitModifiers : BaseMessage, IInstanceMessage {
    struct ModifierEntry {
        int32_t CurrentStacks = 0;
        /// A tick; 0 for a modifier without end.
        uint32_t EndTime = 0;
        Text ModifierId;
        /// The object that applied it.
        std::optional<int32_t> Source;
        int32_t Level = 0;

        static void Fields(auto&& f) {
            f(1, Member<&ModifierEntry::CurrentStacks>);
            f(2, Member<&ModifierEntry::EndTime>);
            f(3, Member<&ModifierEntry::ModifierId>);
            f(4, Member<&ModifierEntry::Source>);
            f(5, Member<&ModifierEntry::Level>);
        }
    };

    std::vector<ModifierEntry> Modifiers;

    static void Fields(auto&& f) {
        f(1, Member<&UnitModifiers::InstanceId>);
        f(2, Member<&UnitModifiers::Modifiers>);
    }
};

/// What has become of one modifier. The values are those after the change.
struct UnitModifierUpdate : BaseMessage, IInstanceMessage {
    CLASS_ENUM(UpdateOperation, int32_t, Add, Update, Remove);

    int32_t CurrentStacks = 0;
    /// A tick; 0 for a modifier without end.
    uint32_t EndTime = 0;
    Text ModifierId;
    UpdateOperation Operation{};
    /// The object that applied it.
    std::optional<int32_t> Source;
    int32_t Level = 0;

    static void Fields(auto&& f) {
        f(1, Member<&UnitModifierUpdate::InstanceId>);
        f(2, Member<&UnitModifierUpdate::CurrentStacks>);
        f(3, Member<&UnitModifierUpdate::EndTime>);
        f(4, Member<&UnitModifierUpdate::ModifierId>);
        f(5, Member<&UnitModifierUpdate::Operation>);
        f(6, Member<&UnitModifierUpdate::Source>);
        f(7, Member<&UnitModifierUpdate::Level>);
    }
};

struct ConsumableSkillState;

/// State of one of the receiver's own skills.
struct UnitSkillState : BaseMessage, IInstanceMessage {
    /// Empty for an empty slot.
    Text SkillId;
    /// 0 idle, 1 active, 2 active and may be interrupted.
    int32_t State = 0;
    /// A tick.
    uint32_t CooldownFinishedTime = 0;
    int32_t Level = 0;

    UnitSkillState() = default;
    UnitSkillState(int32_t id, Text skillId, int32_t state, uint32_t cooldownFinishedTime, int32_t level)
        : IInstanceMessage{id},
          SkillId(std::move(skillId)),
          State(state),
          CooldownFinishedTime(cooldownFinishedTime),
          Level(level) {}

    static void Fields(auto&& f) {
        f(100, Net::Subtype<ConsumableSkillState>);
        f(1, Member<&UnitSkillState::InstanceId>);
        f(2, Member<&UnitSkillState::SkillId>);
        f(3, Member<&UnitSkillState::State>);
        f(4, Member<&UnitSkillState::CooldownFinishedTime>);
        f(5, Member<&UnitSkillState::Level>);
    }
};

struct ConsumableSkillState : UnitSkillState {
    int32_t StacksLeft = 0;

    ConsumableSkillState() = default;
    ConsumableSkillState(int32_t id, Text skillId, int32_t state, uint32_t cooldownFinishedTime, int32_t stacksLeft,
                         int32_t level)
        : UnitSkillState(id, std::move(skillId), state, cooldownFinishedTime, level), StacksLeft(stacksLeft) {}

    static void Fields(auto&& f) {
        f(Engine::Extends<ConsumableSkillState, UnitSkillState>);
        f(100, Member<&ConsumableSkillState::StacksLeft>);
    }
};

/// Which skill is in a slot of a tank.
struct SetSkillSlotSkill : BaseMessage, IInstanceMessage {
    CLASS_ENUM(Type, int32_t, None, TankSkills, Supply);

    Type SlotType{};
    int32_t SlotIndex = 0;
    /// Empty for an emptied slot.
    Text SkillId;
    /// -1 for an emptied supply slot.
    int32_t Level = 0;

    SetSkillSlotSkill() = default;
    SetSkillSlotSkill(int32_t id, Type slotType, int32_t slotIndex, Text skillId, int32_t level)
        : IInstanceMessage{id}, SlotType(slotType), SlotIndex(slotIndex), SkillId(std::move(skillId)), Level(level) {}

    static void Fields(auto&& f) {
        f(1, Member<&SetSkillSlotSkill::InstanceId>);
        f(2, Member<&SetSkillSlotSkill::SlotType>);
        f(3, Member<&SetSkillSlotSkill::SlotIndex>);
        f(4, Member<&SetSkillSlotSkill::SkillId>);
        f(5, Member<&SetSkillSlotSkill::Level>);
    }
};

/// The automatic attack of the receiver's unit went on or off.
struct UnitAutoAttack : BaseMessage, IInstanceMessage {
    /// Absent or -1 for none.
    std::optional<int32_t> TargetInstanceId;
    bool EnableAutoAttacks = false;

    UnitAutoAttack() = default;
    UnitAutoAttack(int32_t id, std::optional<int32_t> targetInstanceId, bool enableAutoAttacks)
        : IInstanceMessage{id}, TargetInstanceId(targetInstanceId), EnableAutoAttacks(enableAutoAttacks) {}

    static void Fields(auto&& f) {
        f(1, Member<&UnitAutoAttack::InstanceId>);
        f(2, Member<&UnitAutoAttack::TargetInstanceId>);
        f(3, Member<&UnitAutoAttack::EnableAutoAttacks>);
    }
};

/// Shows the bar of a channelled skill. Without text and ticks it goes away.
struct StartTankChanneling : BaseMessage, IInstanceMessage {
    Text ChannelingDescription;
    uint32_t StartTick = 0;
    uint32_t EndTick = 0;

    StartTankChanneling() = default;
    StartTankChanneling(int32_t id, Text channelingDescription, uint32_t startTick, uint32_t endTick)
        : IInstanceMessage{id},
          ChannelingDescription(std::move(channelingDescription)),
          StartTick(startTick),
          EndTick(endTick) {}

    static void Fields(auto&& f) {
        f(1, Member<&StartTankChanneling::InstanceId>);
        f(2, Member<&StartTankChanneling::ChannelingDescription>);
        f(3, Member<&StartTankChanneling::StartTick>);
        f(4, Member<&StartTankChanneling::EndTick>);
    }
};

}  // namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient
