#pragma once

#include "net/common/match.h"
#include "protocol/match/client_to_server/base_message.h"
#include "protocol/match/motor_command.h"

// Messages that the game server hands to the instance they name, almost always the sender's own tank.
namespace Vornholt::GameServerGameClientProtocol::GameClientToGameServer {

struct UnitMovementMotorCommand;

/// A new target for one of the unit's motors.
struct UnitTargetingMotorCommand : BaseMessage, IInstanceMessage, IUnitTargetingMotorCommand {
    static void Fields(auto&& f) {
        f(100, Net::Subtype<UnitMovementMotorCommand>);
        f(1, Member<&UnitTargetingMotorCommand::InstanceId>);
        f(2, Member<&UnitTargetingMotorCommand::System>);
        f(3, Member<&UnitTargetingMotorCommand::TargetingType>);
        f(4, Member<&UnitTargetingMotorCommand::TargetDirection>);
        f(5, Member<&UnitTargetingMotorCommand::TargetPoint>);
        f(6, Member<&UnitTargetingMotorCommand::TargetUnit>);
        f(7, Member<&UnitTargetingMotorCommand::TargetUnitPoint>);
        f(8, Member<&UnitTargetingMotorCommand::Range>);
        f(9, Member<&UnitTargetingMotorCommand::TraverseSpeed>);
        f(10, Member<&UnitTargetingMotorCommand::IgnoreRotation>);
        f(11, Member<&UnitTargetingMotorCommand::IsNewCommand>);
        f(12, Member<&UnitTargetingMotorCommand::FinalTargetPoint>);
        f(13, Member<&UnitTargetingMotorCommand::FinalTargetUnit>);
        f(14, Member<&UnitTargetingMotorCommand::StartTick>);
    }
};

struct UnitMovementMotorCommand : UnitTargetingMotorCommand, IUnitMovementMotorCommand {
    static void Fields(auto&& f) {
        f(Engine::Extends<UnitMovementMotorCommand, UnitTargetingMotorCommand>);
        f(1, Member<&UnitMovementMotorCommand::ExactStop>);
        f(2, Member<&UnitMovementMotorCommand::OnlyForward>);
    }
};

/// Nobody sends or handles it.
struct UnitStopMovement : BaseMessage, IInstanceMessage {
    static void Fields(auto&& f) { f(1, Member<&UnitStopMovement::InstanceId>); }
};

/// Nobody sends or handles it.
struct SetPathfindingDestination : BaseMessage, IInstanceMessage {
    std::vector<Engine::Vector3> Path;

    std::string ToString() const override;

    static void Fields(auto&& f) {
        f(1, Member<&SetPathfindingDestination::InstanceId>);
        f(2, Member<&SetPathfindingDestination::Path>);
    }
};

/// Triggers a skill, a supply or an item with the target that its targeting type asks for.
struct ActivateUnitSkill : BaseMessage, IInstanceMessage {
    std::optional<std::string> SkillId;
    std::optional<Engine::Vector3> TargetDirection;
    std::optional<Engine::Vector3> TargetPosition;
    std::optional<int32_t> TargetInstanceId;

    static void Fields(auto&& f) {
        f(1, Member<&ActivateUnitSkill::InstanceId>);
        f(2, Member<&ActivateUnitSkill::SkillId>);
        f(3, Member<&ActivateUnitSkill::TargetDirection>);
        f(4, Member<&ActivateUnitSkill::TargetPosition>);
        f(5, Member<&ActivateUnitSkill::TargetInstanceId>);
    }
};

struct ActivateUnitAutoAttack : BaseMessage, IInstanceMessage {
    std::optional<int32_t> TargetInstanceId;
    bool EnableAutoAttacks = false;

    static void Fields(auto&& f) {
        f(1, Member<&ActivateUnitAutoAttack::InstanceId>);
        f(2, Member<&ActivateUnitAutoAttack::TargetInstanceId>);
        f(3, Member<&ActivateUnitAutoAttack::EnableAutoAttacks>);
    }
};

/// Nobody sends or handles it.
struct VoiceChat : BaseMessage, IInstanceMessage {
    int64_t index = 0;
    int32_t frequency = 0;
    std::optional<Net::Bytes> rawData;

    static void Fields(auto&& f) {
        f(1, Member<&VoiceChat::InstanceId>);
        f(2, Member<&VoiceChat::index>);
        f(3, Member<&VoiceChat::frequency>);
        f(4, Member<&VoiceChat::rawData>);
    }
};

/// The dead tank pays to respawn at once.
struct Buyback : BaseMessage, IInstanceMessage {
    static void Fields(auto&& f) { f(1, Member<&Buyback::InstanceId>); }
};

struct BuySellItem : BaseMessage, IInstanceMessage {
    std::optional<std::string> ItemId;
    /// The level to buy; 0 when selling.
    int32_t Level = 0;
    bool Buy = false;

    static void Fields(auto&& f) {
        f(1, Member<&BuySellItem::InstanceId>);
        f(2, Member<&BuySellItem::ItemId>);
        f(3, Member<&BuySellItem::Level>);
        f(4, Member<&BuySellItem::Buy>);
    }
};

/// The player opened or closed the in-match shop.
struct ShopStatus : BaseMessage, IInstanceMessage {
    bool IsOpen = false;

    static void Fields(auto&& f) {
        f(1, Member<&ShopStatus::InstanceId>);
        f(2, Member<&ShopStatus::IsOpen>);
    }
};

struct PurchaseResearch : BaseMessage, IInstanceMessage {
    int32_t ResearchSpotInstanceId = 0;
    std::optional<std::string> ResearchSkillId;

    static void Fields(auto&& f) {
        f(1, Member<&PurchaseResearch::InstanceId>);
        f(2, Member<&PurchaseResearch::ResearchSpotInstanceId>);
        f(3, Member<&PurchaseResearch::ResearchSkillId>);
    }
};

/// The only message whose `InstanceId` is not field 1.
struct SetAutobuyShopItems : BaseMessage, IInstanceMessage {
    bool Autobuy = false;

    static void Fields(auto&& f) {
        f(1, Member<&SetAutobuyShopItems::Autobuy>);
        f(2, Member<&SetAutobuyShopItems::InstanceId>);
    }
};

struct TutorialResponseEvent : BaseMessage, IInstanceMessage {
    Common::TutorialResponseEventType ResponseEvent{};

    static void Fields(auto&& f) {
        f(1, Member<&TutorialResponseEvent::InstanceId>);
        f(2, Member<&TutorialResponseEvent::ResponseEvent>);
    }
};

/// Asks the sender's bots to prefer a target. Without target and with value 0 it takes the order back.
struct SetCommanderOrder : BaseMessage, IInstanceMessage {
    /// The tank that gets the order; none for the whole team.
    std::optional<int32_t> MapObjectId;
    std::optional<int32_t> TargetId;
    float Value = 0;

    static void Fields(auto&& f) {
        f(1, Member<&SetCommanderOrder::InstanceId>);
        f(2, Member<&SetCommanderOrder::MapObjectId>);
        f(3, Member<&SetCommanderOrder::TargetId>);
        f(4, Member<&SetCommanderOrder::Value>);
    }
};

}  // namespace Vornholt::GameServerGameClientProtocol::GameClientToGameServer
