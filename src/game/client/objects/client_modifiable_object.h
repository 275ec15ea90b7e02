#pragma once

#include <optional>
#include <vector>

#include "game/client/objects/client_map_object.h"
#include "game/core/models/model_components.h"
#include "game/core/modifiers/modifier_manager.h"
#include "game/core/objects/i_modifiable_object.h"
#include "game/core/records/unit_specification.h"

namespace Vornholt::Game::Core {
class UnitEffectLink;
}

namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient {
struct AddUnitEffect;
struct UnitModifiers;
struct UnitModifierUpdate;
}  // namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient

namespace Vornholt::Game::Client {

/// Mirrors the modifiers that the server has put on an object, adds up what they give, and shows their effects and the
/// short-lived ones that the server announces at the skeleton points of the model.
class ClientModifiableObject : public ClientMapObject, public virtual Core::IModifiableObject {
public:
    ClientModifiableObject(ClientMapService& mapService, const Core::ModifiableObjectSpecification& specification);

    Engine::Event<ClientModifiableObject&, const Core::ModifierAttributes&> OnModifierAdded, OnModifierRemoved;
    /// After every change of the modifiers, also of their stacks and end times.
    Engine::Event<ClientModifiableObject&> OnChangeAttributeModifiersEvent;

    const Core::ModifiableObjectSpecification& Specification() const override { return specification_; }
    const Core::UnitAttributeModifier& AttributeModifiers() const { return modified_; }
    std::span<const std::shared_ptr<Core::ModifierAttributes>> Modifiers() const override { return modifiers_; }
    bool HasModifier(std::string_view modifierId) const override { return FindModifier(modifierId) != nullptr; }
    std::shared_ptr<Core::ModifierAttributes> FindModifier(std::string_view modifierId) const;

    const Core::SkeletonPoint* FindSkeletonPoint(Common::SkeletonPointType type) const override;
    SceneObject* GetEffectParent(Common::SkeletonPointType type) const override;

    float SightRadius() const override { return specification_.SightRadius + modified_.InreasedSightRadius; }
    bool Cloaked() const override { return specification_.Cloaked || modified_.Cloaked; }
    bool Detector() const override { return specification_.Detector || modified_.Detector; }
    bool Detected() const override { return modified_.Detected; }
    bool IsUnhidden(Common::Team team) const override { return specification_.Unhidden || modified_.IsUnhidden(team); }
    bool IsUncovered(Common::Team team) const override {
        return specification_.Uncovered || modified_.IsUncovered(team);
    }
    /// Modifiers show it to its enemies, also in a hideout.
    bool Unhidden() const { return modified_.IsUnhidden(Common::TeamExtensions::GetEnemyTeam(Team())); }
    bool PreventCrowdControl() const override {
        return specification_.PreventCrowdControl || modified_.PreventCrowdControl;
    }
    bool PreventEnemyUnitSkills() const override {
        return specification_.PreventEnemyUnitSkills || modified_.PreventEnemyUnitSkills;
    }
    bool ImmutableAgainstHostileModifier() const override {
        return specification_.ImmutableAgainstHostileModifier || modified_.ImmutableAgainstHostileModifier;
    }
    bool ImmutableAgainstFriendlyModifier() const override {
        return specification_.ImmutableAgainstFriendlyModifier || modified_.ImmutableAgainstFriendlyModifier;
    }
    bool InterruptSkills() const override { return modified_.InterruptSkills; }
    bool CanHideInHideout() const override { return specification_.CanHideInHideout; }

    void DropReferences() override;

protected:
    /// Ends the unit effects that follow the object.
    void ClearEffects();
    /// Where effects hang for which the model has no point.
    virtual SceneObject* EffectRoot() const { return UnitObject(); }
    /// Runs before `OnChangeAttributeModifiersEvent`.
    virtual void OnAttributesChanged() {}

    void InternChangeModel(SceneObject* modelTemplate) override;
    void ReleaseModel() override;
    void InternOnDestroyEvent() override;

    Core::UnitAttributeModifier modified_;

private:
    void OnUnitModifiers(const FromServer::UnitModifiers& message);
    void OnUnitModifierUpdate(const FromServer::UnitModifierUpdate& message);
    void OnAddUnitEffect(const FromServer::AddUnitEffect& message);

    /// The entry is one of a full list, or a single update.
    void AddModifier(const auto& entry);
    void LogInvalidOperation(const auto& entry, std::string_view operation, const std::exception& failure) const;
    void UpdateModifier(const FromServer::UnitModifierUpdate& update);
    void RemoveModifier(std::string_view modifierId);
    void RemoveAllModifiers();
    void RemoveModifierAttributes(Core::ModifierAttributes& modifier);
    void AggregateAttributes();

    void OnEffectDestroyed(Core::UnitEffectLink& effect);
    void ReleaseEffect(Ref<SceneObject>& effect);
    void ReleaseEffects(Core::ModifierAttributes& modifier);
    void UpdateModfifierEffect(Core::ModifierAttributes& modifier);
    SceneObject* ShowModifierEffect(const Core::ModifierEffect& effect);

    const Core::ModifiableObjectSpecification& specification_;
    std::vector<std::shared_ptr<Core::ModifierAttributes>> modifiers_;
    std::vector<Core::SkeletonPoint> skeleton_;
    std::vector<Ref<Core::UnitEffectLink>> effects_;  // that follow the object
};

}  // namespace Vornholt::Game::Client
