#pragma once

#include <functional>
#include <limits>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/enum.h"
#include "game/core/factory_table.h"
#include "game/core/records/catalogue_record.h"
#include "game/core/records/links.h"
#include "game/core/records/nls_resource.h"
#include "game/core/skill/i_tooltip_provider.h"
#include "game/core/skill/skill_unit_targeting_filter.h"
#include "net/common/combat.h"
#include "net/common/skeleton_point_type.h"

namespace Vornholt::Game::Server {
class ServerMapObject;
struct IServerSkillManager;
}  // namespace Vornholt::Game::Server

namespace Vornholt::Game::Client {
class ClientMapObject;
struct IClientSkillManager;
}  // namespace Vornholt::Game::Client

// What the skills of the game are. What they do is written in the graphs that they name.
namespace Vornholt::Game::Core {

struct BaseActivationTaskSpecification;
struct BaseAttachTaskSpecification;
struct BaseAutoAttackTaskSpecification;
struct BaseDetachTaskSpecification;
struct DependencySpecification;
struct VariableExportSpecification;

ENUM(SkillTargetingType, int32_t, Passive, Direct, Unit, Area, AreaRangeOnly, Direction);
ENUM(ResourceType, int32_t, Energy, Tokens, HullPoints);
ENUM(AccessoryType, int32_t, None, Consumable, Attachment);
ENUM(ResearchItemType, int32_t, Item, Research);
ENUM(AIClassType, int32_t, Undefined, HealSelf);

/// How and when bots use a skill.
ENUM(SkillBehaviorType, int32_t, None, AttackUnit, HealUnit, ProtectUnit, DamageArea, Escape, HealArea,
     InterruptHealArea, ResearchUpgrade, Recall, ToggleEnergyActivate, ToggleEnergyInterrupt, DamageDirection,
     MeleeDamageArea, MeleeDamageDirection, DamageAreaIfEnoughEnergyOrInCombat, HealUnitIfEnoughMana,
     ToggleEnergyInterruptLowHullPoints, ApplyInCombat, AggressiveProtectUnit, DamageDirectionDecreasedRange,
     MovementArea, DeadeyeSteadyAim, DeadeyeSteadyAimCancel, BerserkerDissipate, BerserkerDissipateCancel,
     ShredderFireModeSingle, ShredderFireModeDouble, ShredderFireModeQuad, ShredderHeatManagement,
     ShredderDeflectorShield, DamageAura, PrismOrbitalRay, ItemConsumableHeal, ItemConsumableEnergySupply,
     PioneerGrapplingHook, PioneerMaintenanceBeamCancel);

/// Levels count from 0; beyond the last entry its value holds.
struct SkillSpecification : CatalogueRecord {
    NLSStaticStringResource Name;
    std::vector<NLSStaticStringResource> Descriptions;  // per level
    Ref<const Asset> SkillValues;                       // the rows that its tooltip shows

    const NLSStaticStringResource& GetDescription(int32_t level) const;

    /// The skill on its owner, made by the layer that has the class for it, see `ServerSkillManagers`.
    std::shared_ptr<Server::IServerSkillManager> CreateServerSkillManager(
        const std::shared_ptr<Server::ServerMapObject>& source) const;
    /// None for a skill of which the client knows nothing.
    std::shared_ptr<Client::IClientSkillManager> CreateClientSkillManager(
        const std::shared_ptr<Client::ClientMapObject>& source) const;

    static void Fields(auto&& f) {
        f(Extends<SkillSpecification, CatalogueRecord>);
        f(Member<&SkillSpecification::Name>);
        f(Member<&SkillSpecification::Descriptions>);
        f(Member<&SkillSpecification::SkillValues>);
    }

protected:
    void InternPreload(PreloadPass& pass) const override;
};

// Filled by the layers of the two sides, one entry for each class of skills:
//     const ServerSkillManagers::Entry<RecallSkillSpecification> recall = [](const auto& record, const auto& source) {
//         return std::make_shared<RecallSkill>(record, source);
//     };
using ServerSkillManagers = FactoryTable<SkillSpecification, std::shared_ptr<Server::IServerSkillManager>,
                                         const std::shared_ptr<Server::ServerMapObject>&>;
using ClientSkillManagers = FactoryTable<SkillSpecification, std::shared_ptr<Client::IClientSkillManager>,
                                         const std::shared_ptr<Client::ClientMapObject>&>;

/// Runs a graph when it comes to its owner and when it leaves him.
struct EventTriggeredSkillSpecification : SkillSpecification {
    Ref<const BaseAttachTaskSpecification> AttachTask;
    Ref<const BaseDetachTaskSpecification> DetachTask;
    Ref<const VariableExportSpecification> VariableExport;
    /// What the graphs bring into play. They are not searched for it.
    Ref<const DependencySpecification> Dependencies;

    static void Fields(auto&& f) {
        f(Extends<EventTriggeredSkillSpecification, SkillSpecification>);
        f(Member<&EventTriggeredSkillSpecification::AttachTask>);
        f(Member<&EventTriggeredSkillSpecification::DetachTask>);
        f(Member<&EventTriggeredSkillSpecification::VariableExport>);
        f(Member<&EventTriggeredSkillSpecification::Dependencies>);
    }

protected:
    void InternPreload(PreloadPass& pass) const override;
};

/// A player or a bot activates it, and each time its graph runs.
struct UserTriggeredSkillSpecification : EventTriggeredSkillSpecification, UI::ITooltipProvider {
    std::vector<SkillBehaviorType> BehaviorTypes;
    AIClassType AIClass = AIClassType::Undefined;
    SkillTargetingType TargetingType = SkillTargetingType::Passive;
    SkillUnitTargetingFilter UnitTargetingFilter;
    bool AreaTargetingUseNavmesh = false;
    Common::SkeletonPointType UnitSkeletonPoint = Common::SkeletonPointType::None;
    Common::TargetingSystem Turret = Common::TargetingSystem::None;
    bool IgnoreTurretRotation = false;
    float OverrideTurretTraverseSpeed = -1;  // degrees per second; that of the unit when negative
    bool IsAutoCast = false;
    Ref<Engine::Sprite> Icon, TargetingIndicator;
    std::vector<float> RangeLevels, ImpactRadiusLevels;  // metres
    std::vector<float> CooldownSecLevels;
    ResourceType CostType = ResourceType::Energy;
    std::vector<float> CostLevels;
    Ref<Engine::Sprite> CostIcon;
    bool CanBeCastedWhileDead = false;
    bool CanNotBeDisabled = false;
    bool TriggersCastEvent = true;
    // What the skill's manager does by itself at an activation, so that the graph need not.
    bool AutoCost = true, AutoCooldown = true, AutoTriggerOnActivationEvent = true;
    Ref<const BaseActivationTaskSpecification> ActivationTask;

    float GetRange(int32_t level) const;
    float GetImpactRadius(int32_t level) const;
    float GetCooldownSec(int32_t level) const;
    float GetCosts(int32_t level) const;

    Engine::Sprite* TooltipIcon() const override { return Icon.Get(); }
    std::string NameString() const override;
    /// With the skill's numbers filled in, where there is a user interface.
    std::string DescriptionString() const override;

    static void Fields(auto&& f) {
        f(Extends<UserTriggeredSkillSpecification, EventTriggeredSkillSpecification>);
        f(Member<&UserTriggeredSkillSpecification::BehaviorTypes>);
        f(Member<&UserTriggeredSkillSpecification::AIClass>);
        f(Member<&UserTriggeredSkillSpecification::TargetingType>);
        f(Member<&UserTriggeredSkillSpecification::UnitTargetingFilter>);
        f(Member<&UserTriggeredSkillSpecification::AreaTargetingUseNavmesh>);
        f(Member<&UserTriggeredSkillSpecification::UnitSkeletonPoint>);
        f(Member<&UserTriggeredSkillSpecification::Turret>);
        f(Member<&UserTriggeredSkillSpecification::IgnoreTurretRotation>);
        f(Member<&UserTriggeredSkillSpecification::OverrideTurretTraverseSpeed>);
        f(Member<&UserTriggeredSkillSpecification::IsAutoCast>);
        f(Member<&UserTriggeredSkillSpecification::Icon>);
        f(Member<&UserTriggeredSkillSpecification::TargetingIndicator>);
        f(Member<&UserTriggeredSkillSpecification::RangeLevels>);
        f(Member<&UserTriggeredSkillSpecification::ImpactRadiusLevels>);
        f(Member<&UserTriggeredSkillSpecification::CooldownSecLevels>);
        f(Member<&UserTriggeredSkillSpecification::CostType>);
        f(Member<&UserTriggeredSkillSpecification::CostLevels>);
        f(Member<&UserTriggeredSkillSpecification::CostIcon>);
        f(Member<&UserTriggeredSkillSpecification::CanBeCastedWhileDead>);
        f(Member<&UserTriggeredSkillSpecification::CanNotBeDisabled>);
        f(Member<&UserTriggeredSkillSpecification::TriggersCastEvent>);
        f(Member<&UserTriggeredSkillSpecification::AutoCost>);
        f(Member<&UserTriggeredSkillSpecification::AutoCooldown>);
        f(Member<&UserTriggeredSkillSpecification::AutoTriggerOnActivationEvent>);
        f(Member<&UserTriggeredSkillSpecification::ActivationTask>);
    }
};

/// Can be used as often as there are stacks.
struct ConsumableSkillSpecification : UserTriggeredSkillSpecification {
    float InitialStacks = 1, MaxStacks = 1;
    bool AutoDecrementStacks = true;

    static void Fields(auto&& f) {
        f(Extends<ConsumableSkillSpecification, UserTriggeredSkillSpecification>);
        f(Member<&ConsumableSkillSpecification::InitialStacks>);
        f(Member<&ConsumableSkillSpecification::MaxStacks>);
        f(Member<&ConsumableSkillSpecification::AutoDecrementStacks>);
    }
};

/// The player takes it into the match.
struct SupplySpecification final : ConsumableSkillSpecification {
    int32_t SortIndex = 0;
    Ref<Engine::Sprite> SquareIcon;

    Engine::Sprite* TooltipIcon() const override { return SquareIcon.Get(); }

    static void Fields(auto&& f) {
        f(Extends<SupplySpecification, ConsumableSkillSpecification>);
        f("sortIndex", &SupplySpecification::SortIndex);
        f("squareIcon", &SupplySpecification::SquareIcon);
    }
};

/// What the shop of a match offers for the whole team.
struct IResearchItemData {
    virtual ~IResearchItemData() = default;
    virtual ResearchItemType ItemType() const = 0;
    virtual float Price() const = 0;
};

/// Bought for the whole team.
struct ResearchSkillSpecification final : ConsumableSkillSpecification, IResearchItemData {
    float price = 0;
    Common::ResearchType Type = Common::ResearchType::Skill;
    int32_t MaxNumUpgrades = 0;
    NLSStaticStringResource ShortDescription;
    std::vector<Ref<Engine::Sprite>> LevelIcons;

    ResearchItemType ItemType() const override { return ResearchItemType::Research; }
    float Price() const override { return price; }
    Engine::Sprite* GetLevelIcon(int32_t index) const;

    static void Fields(auto&& f) {
        f(Extends<ResearchSkillSpecification, ConsumableSkillSpecification>);
        f(Member<&ResearchSkillSpecification::price>);
        f("type", &ResearchSkillSpecification::Type);
        f(Member<&ResearchSkillSpecification::MaxNumUpgrades>);
        f(Member<&ResearchSkillSpecification::ShortDescription>);
        f(Member<&ResearchSkillSpecification::LevelIcons>);
    }
};

/// Brings a tank home.
struct RecallSkillSpecification final : UserTriggeredSkillSpecification {
    static void Fields(auto&& f) { f(Extends<RecallSkillSpecification, UserTriggeredSkillSpecification>); }
};

struct AccessorySpecification final : UserTriggeredSkillSpecification {
    bool DeveloperAccessory = true;
    AccessoryType Type = AccessoryType::None;

    static void Fields(auto&& f) {
        f(Extends<AccessorySpecification, UserTriggeredSkillSpecification>);
        f(Member<&AccessorySpecification::DeveloperAccessory>);
        f(Member<&AccessorySpecification::Type>);
    }
};

/// Its graph runs for every shot at the unit's target.
struct AutoAttackSkillSpecification final : EventTriggeredSkillSpecification {
    Ref<const BaseAutoAttackTaskSpecification> AutoAttackTask;
    Common::TargetingSystem Turret = Common::TargetingSystem::None;

    static void Fields(auto&& f) {
        f(Extends<AutoAttackSkillSpecification, EventTriggeredSkillSpecification>);
        f(Member<&AutoAttackSkillSpecification::AutoAttackTask>);
        f(Member<&AutoAttackSkillSpecification::Turret>);
    }
};

/// Runs on the client alone: the steps of a tutorial.
struct InteractionScriptSpecification final : SkillSpecification {
    Ref<const BaseAttachTaskSpecification> StartTask;
    Ref<const BaseDetachTaskSpecification> TerminateTask;

    static void Fields(auto&& f) {
        f(Extends<InteractionScriptSpecification, SkillSpecification>);
        f(Member<&InteractionScriptSpecification::StartTask>);
        f(Member<&InteractionScriptSpecification::TerminateTask>);
    }
};

}  // namespace Vornholt::Game::Core
