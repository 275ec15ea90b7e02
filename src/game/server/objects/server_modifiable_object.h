#pragma once

#include <optional>

#include "game/core/models/model_components.h"
#include "game/core/modifiers/modifier_manager.h"
#include "game/core/objects/i_modifiable_object.h"
#include "game/core/records/unit_specification.h"
#include "game/server/objects/combat_events.h"
#include "game/server/objects/server_map_object.h"

namespace Vornholt::Game::Core {
class UnitEffectLink;
struct MapEffectSpecification;
}  // namespace Vornholt::Game::Core

namespace Vornholt::Game::Server {

/// Where on an object an effect is shown.
struct EffectPlacement {
    Common::SkeletonPointType Point = Common::SkeletonPointType::None;
    Vector3 PositionOffset{};
    Quaternion RotationOffset{};
    bool FollowObject = false;
};

/// An object that carries modifiers and effects.
class ServerModifiableObject : public ServerMapObject, public virtual Core::IModifiableObject {
public:
    static constexpr int32_t AllStacks = -1;

    ServerModifiableObject(const Core::ModifiableObjectSpecification& specification, const ObjectOrigin& origin);
    ~ServerModifiableObject() override;

    Engine::Event<ServerModifiableObject&, const Core::ModifierAttributes&> OnModifierAdded, OnModifierRemoved;
    /// Refreshed, or some of its stacks gone; the flag tells whether the number of stacks changed.
    Engine::Event<ServerModifiableObject&, const Core::ModifierAttributes&, bool> OnModifierModified;
    /// In every tick in which `InterruptSkills` holds.
    Engine::Event<ServerModifiableObject&> OnInterruptSkills;
    /// Before `RemoveModifiers` acts: its source (may be none) and nature, and whether any modifier matched.
    Engine::Event<ServerModifiableObject&, ServerMapObject*, std::optional<Core::ModifierNature>, bool>
        OnRemoveModifiers;
    Engine::Event<ServerModifiableObject&, const ModifierEventArgs&> OnModifierRejected;
    Engine::Event<ServerModifiableObject&, const UnitSkillEventArgs&> OnUnitSkillPrevented;
    Engine::Event<ServerModifiableObject&, const CrowdControlEventArgs&> OnCrowdControlPrevented;
    void FireUnitSkillPrevented(const UnitSkillEventArgs& args) { OnUnitSkillPrevented.Raise(*this, args); }
    void FireCrowdControlRejected(const CrowdControlEventArgs& args) { OnCrowdControlPrevented.Raise(*this, args); }

    const Core::ModifiableObjectSpecification& Specification() const override { return base_; }
    /// What all active modifiers add up to.
    const Core::UnitAttributeModifier& AttributeModifiers() const { return mod_; }

    // Attributes: the value of its record with what the modifiers give.
    // clang-format off
    float SightRadius() const override                     { return base_.SightRadius + mod_.InreasedSightRadius; }
    bool Cloaked() const final                             { return base_.Cloaked || mod_.Cloaked; }
    bool Detector() const final                            { return base_.Detector || mod_.Detector; }
    bool Detected() const final                            { return mod_.Detected; }
    bool IsUncovered(Common::Team team) const final        { return base_.Uncovered || mod_.IsUncovered(team); }
    bool IsUnhidden(Common::Team team) const final         { return base_.Unhidden || mod_.IsUnhidden(team); }
    bool CanHideInHideout() const final                    { return base_.CanHideInHideout; }
    bool InterruptSkills() const final                     { return mod_.InterruptSkills; }
    bool PreventCrowdControl() const final                 { return base_.PreventCrowdControl || mod_.PreventCrowdControl; }
    bool PreventEnemyUnitSkills() const final              { return base_.PreventEnemyUnitSkills || mod_.PreventEnemyUnitSkills; }
    bool ImmutableAgainstHostileModifier() const override  { return base_.ImmutableAgainstHostileModifier || mod_.ImmutableAgainstHostileModifier; }
    bool ImmutableAgainstFriendlyModifier() const override { return base_.ImmutableAgainstFriendlyModifier || mod_.ImmutableAgainstFriendlyModifier; }
    // clang-format on

    // Modifiers, one record per id, in the order in which they came
    std::span<const std::shared_ptr<Core::ModifierAttributes>> Modifiers() const final { return modifiers_; }
    bool HasModifier(std::string_view modifierId) const final { return FindModifier(modifierId) != nullptr; }
    int32_t GetModifierStacks(std::string_view modifierId) const;  // 0 when absent
    int32_t GetModifierLevel(std::string_view modifierId) const;   // 0 when absent
    /// Adding it again renews its duration and source and adds stacks, but keeps its first level.
    virtual void AddModifier(const Core::IModifierSpecification& modifier, ServerMapObject& source, int32_t level = 0,
                             int32_t stacks = 1);
    void RemoveModifier(std::string_view modifierId, int32_t stacks = AllStacks);
    /// All that match; an absent category or nature matches every modifier.
    void RemoveModifiers(std::optional<Core::ModifierCategory> category, std::optional<Core::ModifierNature> nature,
                         ServerMapObject* source);
    void RemoveAllModifiers();

    // Effects
    const Core::SkeletonPoint* FindSkeletonPoint(Common::SkeletonPointType type) const final;
    SceneObject* GetEffectParent(Common::SkeletonPointType type) const final;
    /// Tells the clients that may see the effect, and nothing else.
    void AnnounceEffect(const Core::UnitEffectLink& effect, const EffectPlacement& placement) const;
    /// Announces it and makes the server's own copy, which is returned; none once the object is destroyed.
    Core::UnitEffectLink* AddEffect(const Core::UnitEffectLink& effect, const EffectPlacement& placement);
    void ClearEffects();

    void ChangeModel(SceneObject* modelTemplate, const std::string& clientModelId = {}) override;
    void OnNetworkInstanceInitialized(IServerMapService& mapService, int32_t instanceId,
                                      ServerMapPlayer* owner) override;
    void OnNetworkInstanceReconnect(ServerMapClient& client) override;

protected:
    void OnTick() override;
    void OnVisibilityChanged(Clients clients, bool visible) override;
    void OnNetworkVisibilityChanged(Clients clients, bool networkVisible) override;
    void InternOnDestroyEvent() override;

    /// After `mod_` was worked out anew because stacks were added, or removed.
    virtual void OnAttributesChanged(const Core::UnitAttributeModifier& /*before*/, bool /*stacksAdded*/) {}
    /// Removes all stacks of the modifiers that pass the test.
    void RemoveModifiersIf(const std::function<bool(const Core::ModifierAttributes&)>& test);

    Core::UnitAttributeModifier mod_;

private:
    struct FollowingEffect;
    using ModifierPtr = std::shared_ptr<Core::ModifierAttributes>;

    Core::ModifierAttributes* FindModifier(std::string_view modifierId) const;
    bool Refuses(const Core::IModifierSpecification& modifier, ServerMapObject& source, int32_t level, int32_t stacks);
    void RemoveStacks(ModifierPtr record, int32_t stacks);
    void UpdateAttributeModifier(bool stacksAdded);
    MessageToClient CreateUnitModifiersMessage() const;
    MessageToClient EffectMessage(const Core::UnitEffectLink& effect, const EffectPlacement& placement,
                                  uint32_t tick) const;

    const Core::ModifiableObjectSpecification& base_;
    std::vector<ModifierPtr> modifiers_;
    std::vector<Core::SkeletonPoint> skeleton_;
    std::vector<FollowingEffect> effects_;
};

/// What a map effect is on the server.
class ServerEffect final : public ServerModifiableObject {
public:
    ServerEffect(const Core::MapEffectSpecification& specification, const ObjectOrigin& origin);

private:
    bool SendCreateInstantly(Common::Team team) const override;
};

}  // namespace Vornholt::Game::Server
