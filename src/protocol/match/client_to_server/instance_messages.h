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
        f(1, "InstanceId", &UnitTargetingMotorCommand::InstanceId);
        f(2, "System", &UnitTargetingMotorCommand::System);
        f(3, "TargetingType", &UnitTargetingMotorCommand::TargetingType);
        f(4, "TargetDirection", &UnitTargetingMotorCommand::TargetDirection);
        f(5, "TargetPoint", &UnitTargetingMotorCommand::TargetPoint);
        f(6, "TargetUnit", &UnitTargetingMotorCommand::TargetUnit);
        f(7, "TargetUnitPoint", &UnitTargetingMotorCommand::TargetUnitPoint);
        f(8, "Range", &UnitTargetingMotorCommand::Range);
        f(9, "TraverseSpeed", &UnitTargetingMotorCommand::TraverseSpeed);
        f(10, "IgnoreRotation", &UnitTargetingMotorCommand::IgnoreRotation);
        f(11, "IsNewCommand", &UnitTargetingMotorCommand::IsNewCommand);
        f(12, "FinalTargetPoint", &UnitTargetingMotorCommand::FinalTargetPoint);
        f(13, "FinalTargetUnit", &UnitTargetingMotorCommand::FinalTargetUnit);
        f(14, "StartTick", &UnitTargetingMotorCommand::StartTick);
    }
};

struct UnitMovementMotorCommand : UnitTargetingMotorCommand, IUnitMovementMotorCommand {
    static void Fields(auto&& f) {
        f(Engine::Extends<UnitMovementMotorCommand, UnitTargetingMotorCommand>);
        f(1, "ExactStop", &UnitMovementMotorCommand::ExactStop);
        f(2, "OnlyForward", &UnitMovementMotorCommand::OnlyForward);
    }
};

/// Nobody sends or handles it.
struct UnitStopMovement : BaseMessage, IInstanceMessage {
    static void Fields(auto&& f) { f(1, "InstanceId", &UnitStopMovement::InstanceId); }
};

/// Nobody sends or handles it.
struct SetPathfindingDestination : BaseMessage, IInstanceMessage {
    std::vector<Engine::Vector3> Path;

    std::string ToString() const override;

    static void Fields(auto&& f) {
        f(1, "InstanceId", &SetPathfindingDestination::InstanceId);
        f(2, "Path", &SetPathfindingDestination::Path);
    }
};

/// Triggers a skill, a supply or an item with the target that its targeting type asks for.
struct ActivateUnitSkill : BaseMessage, IInstanceMessage {
    std::optional<std::string> SkillId;
    std::optional<Engine::Vector3> TargetDirection;
    std::optional<Engine::Vector3> TargetPosition;
    std::optional<int32_t> TargetInstanceId;

    static void Fields(auto&& f) {
        f(1, "InstanceId", &ActivateUnitSkill::InstanceId);
        f(2, "SkillId", &ActivateUnitSkill::SkillId);
        f(3, "TargetDirection", &ActivateUnitSkill::TargetDirection);
        f(4, "TargetPosition", &ActivateUnitSkill::TargetPosition);
        f(5, "TargetInstanceId", &ActivateUnitSkill::TargetInstanceId);
    }
};

struct ActivateUnitAutoAttack : BaseMessage, IInstanceMessage {
    std::optional<int32_t> TargetInstanceId;
    bool EnableAutoAttacks = false;

    static void Fields(auto&& f) {
        f(1, "InstanceId", &ActivateUnitAutoAttack::InstanceId);
        f(2, "TargetInstanceId", &ActivateUnitAutoAttack::TargetInstanceId);
        f(3, "EnableAutoAttacks", &ActivateUnitAutoAttack::EnableAutoAttacks);
    }
};

/// Nobody sends or handles it.
struct VoiceChat : BaseMessage, IInstanceMessage {
    int64_t index = 0;
    int32_t frequency = 0;
    std::optional<Net::Bytes> rawData;

    static void Fields(auto&& f) {
        f(1, "InstanceId", &VoiceChat::InstanceId);
        f(2, "index", &VoiceChat::index);
        f(3, "frequency", &VoiceChat::frequency);
        f(4, "rawData", &VoiceChat::rawData);
    }
};

/// The dead tank pays to respawn at once.
struct Buyback : BaseMessage, IInstanceMessage {
    static void Fields(auto&& f) { f(1, "InstanceId", &Buyback::InstanceId); }
};

struct BuySellItem : BaseMessage, IInstanceMessage {
    std::optional<std::string> ItemId;
    /// The level to buy; 0 when selling.
    int32_t Level = 0;
    bool Buy = false;

    static void Fields(auto&& f) {
        f(1, "InstanceId", &BuySellItem::InstanceId);
        f(2, "ItemId", &BuySellItem::ItemId);
        f(3, "Level", &BuySellItem::Level);
        f(4, "Buy", &BuySellItem::Buy);
    }
};

/// The player opened or closed the in-match shop.
struct ShopStatus : BaseMessage, IInstanceMessage {
    bool IsOpen = false;

    static void Fields(auto&& f) {
        f(1, "InstanceId", &ShopStatus::InstanceId);
        f(2, "IsOpen", &ShopStatus::IsOpen);
    }
};

struct PurchaseResearch : BaseMessage, IInstanceMessage {
    int32_t ResearchSpotInstanceId = 0;
    std::optional<std::string> ResearchSkillId;

    static void Fields(auto&& f) {
        f(1, "InstanceId", &PurchaseResearch::InstanceId);
        f(2, "ResearchSpotInstanceId", &PurchaseResearch::ResearchSpotInstanceId);
        f(3, "ResearchSkillId", &PurchaseResearch::ResearchSkillId);
    }
};

/// The only message whose `InstanceId` is not field 1.
struct SetAutobuyShopItems : BaseMessage, IInstanceMessage {
    bool Autobuy = false;

    static void Fields(auto&& f) {
        f(1, "Autobuy", &SetAutobuyShopItems::Autobuy);
        f(2, "InstanceId", &SetAutobuyShopItems::InstanceId);
    }
};

struct TutorialResponseEvent : BaseMessage, IInstanceMessage {
    Common::TutorialResponseEventType ResponseEvent{};

    static void Fields(auto&& f) {
        f(1, "InstanceId", &TutorialResponseEvent::InstanceId);
        f(2, "ResponseEvent", &TutorialResponseEvent::ResponseEvent);
    }
};

/// Asks the sender's bots to prefer a target. Without target and with value 0 it takes the order back.
struct SetCommanderOrder : BaseMessage, IInstanceMessage {
    /// The tank that gets the order; none for the whole team.
    std::optional<int32_t> MapObjectId;
    std::optional<int32_t> TargetId;
    float Value = 0;

    static void Fields(auto&& f) {
        f(1, "InstanceId", &SetCommanderOrder::InstanceId);
        f(2, "MapObjectId", &SetCommanderOrder::MapObjectId);
        f(3, "TargetId", &SetCommanderOrder::TargetId);
        f(4, "Value", &SetCommanderOrder::Value);
    }
};

}  // namespace Vornholt::GameServerGameClientProtocol::GameClientToGameServer
