/*
 * Adds modifiers and visual effects to a map object on the client. Messages from the server add,
 * update or remove modifiers; such a change brings the visible effects of the modifier in line,
 * recomputes the joint attributes in `modified_` and tells the listeners. Effects hang on points
 * of the model's skeleton, so they are let go before a model leaves, and those of modifiers are
 * shown anew on the next one. Effects that the server announces singly and that follow the unit
 * are kept in a list of their own, since they can end by themselves.
 */
#include "game/client/objects/client_modifiable_object.h"

#include <algorithm>

#include "client/context/client_context.h"
#include "engine/core/log.h"
#include "engine/core/require.h"
#include "engine/core/text.h"
#include "engine/render/quality.h"
#include "engine/render/renderer.h"
#include "game/client/client_map_service.h"
#include "game/client/objects/effect_origin.h"
#include "game/client/objects/pooled_objects.h"
#include "game/core/common_statics.h"
#include "game/core/models/unit_effect_link.h"
#include "game/core/modifiers/modifier_specification.h"
#include "game/core/objects/i_destructible_object.h"
#include "protocol/match/server_to_client/effects.h"
#include "protocol/match/server_to_client/skills.h"

namespace Vornholt::Game::Client {

using Common::SkeletonPointType;
using Core::ModifierAttributes;
using Core::ModifierEffect;

namespace {

const Logger modifierLog = Logger::Get("ClientDestructibleObject");

// Asked whenever an effect is about to be shown, so a changed setting leaves effects that are
// already running alone.
bool IsLowQuality() { return Engine::Quality::Level() == int(Core::CommonStatics::ClientFastest); }

/// Includes inactive renderers: the effect may switch them on later, and the pool leaves them as it got them.
void ShowRenderers(const SceneObject& object, bool show) {
    for (auto* renderer : object.GetComponentsInChildren<Engine::Renderer>(Engine::Include::Inactive))
        renderer->SetEnabled(show);
}

/// The effects of the highest entry that the stacks reach, else the modifier's own.
std::span<const ModifierEffect> EffectsOf(const ModifierAttributes& modifier) {
    const Core::StackDependingEffectsEntry* best = nullptr;
    for (const auto& entry : modifier.Specification.StackDependingEffects()) {
        // The order of the entries does not matter. With entries from 1, 3 and 5 stacks, 4 stacks
        // pick the one from 3; with 0 stacks none is reached.
        if (entry.MinStacks <= modifier.CurrentStacks && (!best || entry.MinStacks > best->MinStacks)) best = &entry;
    }
    return best ? best->Effects : modifier.Specification.Effects;
}

}  // namespace

ClientModifiableObject::ClientModifiableObject(ClientMapService& mapService,
                                               const Core::ModifiableObjectSpecification& specification)
    : ClientMapObject(mapService, specification), specification_(specification) {
    Handle(&ClientModifiableObject::OnUnitModifiers);
    Handle(&ClientModifiableObject::OnUnitModifierUpdate);
    Handle(&ClientModifiableObject::OnAddUnitEffect);
}

void ClientModifiableObject::InternOnDestroyEvent() {
    // Must come before the base class lets go of the root: `ReleaseEffect` compares against
    // `UnitObject()`, and listeners may still want the position.
    RemoveAllModifiers();
    ClientMapObject::InternOnDestroyEvent();
}

void ClientModifiableObject::DropReferences() {
    // No listener hears of this, in contrast to `RemoveAllModifiers`. The modifiers hold their
    // sources, which may in turn hold this object.
    modifiers_.clear();
    modified_.IncreasedHullRepairMapObjectsWithValue.clear();
}

// --- The skeleton

void ClientModifiableObject::ReleaseModel() {
    // What hangs on the skeleton would go to the pool with it.
    ClearEffects();
    // The modifiers themselves stay. Their lists of shown effects are emptied, which makes
    // `UpdateModfifierEffect` show them again once a new model is there.
    for (const auto& modifier : modifiers_) ReleaseEffects(*modifier);
    skeleton_.clear();
    ClientMapObject::ReleaseModel();
}

void ClientModifiableObject::InternChangeModel(SceneObject* modelTemplate) {
    ClientMapObject::InternChangeModel(modelTemplate);
    // Without a model the skeleton stays empty, and effects fall back to `EffectRoot()`.
    if (modelObject_) {
        for (const auto* link : modelObject_->GetComponentsInChildren<Core::UnitSkeletonSpecificationLink>()) {
            // Points from several links end up in one list, and `FindSkeletonPoint` takes the
            // first of a type. Points without a scene object are left out, so they cannot hide a
            // usable one behind them.
            std::ranges::copy_if(link->Points(), std::back_inserter(skeleton_),
                                 [](const Core::SkeletonPoint& point) { return bool(point.LinkedWorldObject); });
        }
    }
    // Only after the skeleton is filled, since the effects look up their parents in it.
    for (const auto& modifier : modifiers_) UpdateModfifierEffect(*modifier);
}

const Core::SkeletonPoint* ClientModifiableObject::FindSkeletonPoint(SkeletonPointType type) const {
    const auto found = std::ranges::find(skeleton_, type, &Core::SkeletonPoint::Type);
    // Tested again although the list was filtered, because the scene object may have been
    // destroyed since.
    return found != skeleton_.end() && found->LinkedWorldObject ? &*found : nullptr;
}

SceneObject* ClientModifiableObject::GetEffectParent(SkeletonPointType type) const {
    if (const Core::SkeletonPoint* point = FindSkeletonPoint(type)) return point->LinkedWorldObject.Get();
    return EffectRoot();
}

// --- Modifiers

std::shared_ptr<ModifierAttributes> ClientModifiableObject::FindModifier(std::string_view modifierId) const {
    const auto found = std::ranges::find_if(
        modifiers_, [&](const auto& modifier) { return modifier->Specification.Id == modifierId; });
    return found == modifiers_.end() ? nullptr : *found;
}

void ClientModifiableObject::AddModifier(const auto& entry) {
    // A template over the entry, because the full list and the single update carry the same
    // fields. Both checks come before any change, so a rejected entry leaves the object as it was;
    // the callers catch and log the exception.
    const auto* specification = mapService_.FindModifierSpecification(entry.ModifierId.value_or(""));
    if (!specification) throw Engine::NullReferenceError("modifier null");
    if (HasModifier(specification->Id)) throw std::invalid_argument("The object has this modifier already");

    const auto modifier =
        std::make_shared<ModifierAttributes>(*specification, mapService_.Find<ClientMapObject>(entry.Source),
                                             entry.Level, entry.CurrentStacks, entry.EndTime);
    modifiers_.push_back(modifier);
    UpdateModfifierEffect(*modifier);
    AggregateAttributes();
    // Raised last, when `modified_` already counts the new modifier.
    OnModifierAdded.Raise(*this, *modifier);
}

void ClientModifiableObject::LogInvalidOperation(const auto& entry, std::string_view operation,
                                                 const std::exception& failure) const {
    const auto source = mapService_.Find<ClientMapObject>(entry.Source);
    // Not every modifiable object has hull points, hence the cast and the "none" below.
    const auto* destructible = dynamic_cast<const Core::IDestructibleObject*>(this);
    modifierLog.Error(
        Engine::Format("invalid modifier operation {0} {1} Target: {2} Source:{3} Target Team: {4} Player Team: {5} "
                       "IsVisible: {6} Position: ({7:F1}, {8:F1}, {9:F1}) Hullpoints: {10}",
                       entry.ModifierId, operation, Name(), source ? source->Name() : "", Team(),
                       mapService_.PlayerTeam(), Visible(), Position().X, Position().Y, Position().Z,
                       destructible ? Engine::ToText(destructible->HullPoints()) : "none"),
        failure);
}

void ClientModifiableObject::OnUnitModifiers(const FromServer::UnitModifiers& message) {
    // The message holds the full list, so whatever is there is replaced, not merged. `AddModifier`
    // would otherwise reject the modifiers that are present already.
    RemoveAllModifiers();
    for (const auto& entry : message.Modifiers) {
        // Caught per entry, so that one bad modifier does not cost the object the rest of the
        // list.
        try {
            AddModifier(entry);
        } catch (const std::exception& failure) {
            LogInvalidOperation(entry, "Add", failure);
        }
    }
}

void ClientModifiableObject::OnUnitModifierUpdate(const FromServer::UnitModifierUpdate& message) {
    using enum FromServer::UnitModifierUpdate::UpdateOperation;
    try {
        switch (message.Operation) {
            case Add:
                return AddModifier(message);
            case Update:
                return UpdateModifier(message);
            case Remove:
                return RemoveModifier(message.ModifierId.value_or(""));
        }
    } catch (const std::exception& failure) {
        LogInvalidOperation(message, Engine::NameOf(message.Operation), failure);
    }
}

void ClientModifiableObject::UpdateModifier(const FromServer::UnitModifierUpdate& update) {
    const auto modifier = FindModifier(update.ModifierId.value_or(""));
    // An update or removal for a modifier that is not here is passed over silently, whereas adding
    // one twice is an error.
    if (!modifier) return;
    modifier->Source = mapService_.Find<ClientMapObject>(update.Source);
    modifier->EndTime = update.EndTime;
    modifier->CurrentStacks = update.CurrentStacks;
    // New stacks may reach another entry in `EffectsOf`, so the effects can change along with the
    // numbers.
    UpdateModfifierEffect(*modifier);
    AggregateAttributes();
}

void ClientModifiableObject::RemoveModifier(std::string_view modifierId) {
    // This pointer keeps the modifier alive while it is taken out of the list.
    const auto modifier = FindModifier(modifierId);
    if (!modifier) return;
    // Listeners of `OnModifierRemoved` run while the modifier is still in the list and still
    // counted in `modified_`. Whoever needs the new values waits for
    // `OnChangeAttributeModifiersEvent`.
    RemoveModifierAttributes(*modifier);
    std::erase(modifiers_, modifier);
    AggregateAttributes();
}

void ClientModifiableObject::RemoveAllModifiers() {
    // Listeners are called inside this loop, so they must not add or remove modifiers of this
    // object.
    for (const auto& modifier : modifiers_) RemoveModifierAttributes(*modifier);
    modifiers_.clear();
    // Once for the whole list, not per modifier.
    AggregateAttributes();
}

void ClientModifiableObject::RemoveModifierAttributes(ModifierAttributes& modifier) {
    ReleaseEffects(modifier);
    OnModifierRemoved.RaiseGuarded(*this, modifier);
}

void ClientModifiableObject::AggregateAttributes() {
    // Computed afresh from the full list, so a removal has nothing to undo and rounding errors
    // cannot pile up.
    modified_ = Core::ModifierManager::DetermineUnitAttributeModifier(specification_, modifiers_);
    // The object adapts itself before others hear of the change.
    OnAttributesChanged();
    OnChangeAttributeModifiersEvent.RaiseGuarded(*this);
}

// --- What shows a modifier

void ClientModifiableObject::UpdateModfifierEffect(ModifierAttributes& modifier) {
    // Compares what is shown with what is wanted, so that effects in both keep running. With A and
    // B shown and B and C wanted, A is released, B is left alone and C is started.
    const std::span<const ModifierEffect> wanted = EffectsOf(modifier);
    const auto isUnwanted = [&](const auto& shown) { return std::ranges::find(wanted, shown.first) == wanted.end(); };
    for (auto& shown : modifier.Effects) {
        // Released before the entries are erased below, since an entry holds the handle that is
        // needed for it.
        if (isUnwanted(shown)) ReleaseEffect(shown.second);
    }
    std::erase_if(modifier.Effects, isUnwanted);

    // An effect that is not to be seen here is recorded too, so that it is not asked for again.
    for (const ModifierEffect& effect : wanted) {
        const auto isThis = [&](const auto& shown) { return shown.first == effect; };
        if (std::ranges::none_of(modifier.Effects, isThis))
            modifier.Effects.emplace_back(effect, ShowModifierEffect(effect));
    }
}

SceneObject* ClientModifiableObject::ShowModifierEffect(const ModifierEffect& effect) {
    // The order counts: `ShowNext()` stands last, so it is not asked for effects that the other
    // tests have ruled out already.
    const bool isShown = effect.Effect && (!effect.OnlyVisibleForCreator || Mine()) &&
                         !(effect.DisableAtLowQualitySetting && IsLowQuality()) &&
                         ClientContext::Current().ShowModifierEffects.ShowNext();
    if (!isShown) return nullptr;
    SceneObject* parent = GetEffectParent(effect.EffectSkeletonParent);
    if (!parent) throw Engine::NullReferenceError("modifierEffectParent null");
    SceneObject& object = TakeFromPoolBelow(mapService_, *effect.Effect, *parent);
    // Taken from the pool even for a unit that is not seen, but with its renderers off, so that it
    // does not betray the unit. A later change of the activation state can switch them on.
    ShowRenderers(object, Visible());
    return &object;
}

// A null handle, as recorded for an effect that was not to be seen here, is passed over.
void ClientModifiableObject::ReleaseEffect(Ref<SceneObject>& effect) {
    // An effect with a life time of its own may have gone back to the pool, and be on another object by now.
    if (effect && effect->Root() == UnitObject()) Release(effect);
}

void ClientModifiableObject::ReleaseEffects(ModifierAttributes& modifier) {
    for (auto& shown : modifier.Effects) ReleaseEffect(shown.second);
    modifier.Effects.clear();
}

// --- Effects that the server announces

void ClientModifiableObject::OnAddUnitEffect(const FromServer::AddUnitEffect& message) {
    // The parent and the effect are both resolved before anything is put into the scene.
    SceneObject& parent = Engine::Require(GetEffectParent(message.SystemId));
    const auto& link = Engine::Require(mapService_.FindUnitEffectLink(message.EffectId.value_or("")));
    if ((link.DisableAtLowQualitySetting && IsLowQuality()) || !ClientContext::Current().ShowUnitEffects.ShowNext())
        return;

    // On a skeleton point the rotation offset is relative to that point; with `None` it is taken
    // as the rotation itself. The position offset is added unrotated in both cases.
    const bool turnsWithParent = message.SystemId != SkeletonPointType::None;
    SceneObject& object =
        ShowEffectOf(*this, *link.Object(), parent.Position() + message.PositionOffset,
                     turnsWithParent ? parent.Rotation() * message.RotationOffset : message.RotationOffset);
    auto& effect = Engine::Require(object.GetComponent<Core::UnitEffectLink>());
    const int64_t age = mapService_.GetDeltaTicks(mapService_.EstimatedTick(), message.CreatedTick);
    // Catches up with the server: an effect created at tick 100 that is shown at an estimated tick
    // 130 starts 30 ticks in. If the estimate lags behind the creation, it starts from its
    // beginning.
    if (age > 0) effect.FastForward(mapService_.TicksToSeconds(age));

    // An effect that does not follow stays where it was put. It is not tracked, so a later change
    // of the model does not touch it.
    if (!message.FollowUnit) return;
    ShowRenderers(object, Visible());
    // Recorded so that `ClearEffects` can detach it before the model it hangs on goes back to the
    // pool.
    effects_.emplace_back(&effect);
    effect.OnEffectDestroyed.Add(this, &ClientModifiableObject::OnEffectDestroyed);
    object.SetParent(&parent);
}

void ClientModifiableObject::OnEffectDestroyed(Core::UnitEffectLink& effect) {
    // The effect may serve another object later, and its end there must not be reported here.
    effect.OnEffectDestroyed.Remove(this, &ClientModifiableObject::OnEffectDestroyed);
    // Also sweeps out handles whose effect has vanished without a report.
    std::erase_if(effects_, [&](const auto& other) { return !other || other == &effect; });
}

void ClientModifiableObject::ClearEffects() {
    // The list is emptied first and the loop runs over the old content, so nothing called from
    // here can change what is being walked.
    for (const auto& effect : std::exchange(effects_, {})) {
        if (!effect) continue;
        // Unsubscribed before `Disconnect()`, so that the effect cannot call back into this object
        // while it is being let go.
        effect->OnEffectDestroyed.Remove(this, &ClientModifiableObject::OnEffectDestroyed);
        effect->Disconnect();
    }
}

}  // namespace Vornholt::Game::Client
