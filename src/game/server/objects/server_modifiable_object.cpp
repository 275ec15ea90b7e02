/*
 * Keeps the stackable, timed modifiers and the visual effects of a map object on the server and
 * tells the clients about them. AddModifier and RemoveStacks change a record, have mod_ worked out
 * anew, then report to the clients and raise events; the other ways of removing a modifier end in
 * RemoveStacks. Events and skills can call back into the object, so a record whose CurrentStacks
 * is 0 counts as gone, and AddModifier and RemoveModifiersIf check for that. Effects that follow
 * the object stay in effects_, from which clients that gain sight of it later are served.
 */
#include "game/server/objects/server_modifiable_object.h"

#include <algorithm>
#include <cmath>

#include "engine/core/require.h"
#include "engine/core/scene_object.h"
#include "game/core/models/unit_effect_link.h"
#include "game/core/modifiers/modifier_specification.h"
#include "game/core/pool/world_object_pool_manager.h"
#include "game/core/records/effect_specifications.h"
#include "game/core/skill/skill_specification.h"
#include "game/server/i_server_map_service.h"
#include "game/server/objects/debug_log.h"
#include "game/server/skills/i_server_skill_manager.h"
#include "protocol/match/server_to_client/effects.h"
#include "protocol/match/server_to_client/skills.h"

namespace Vornholt::Game::Server {

using Common::SkeletonPointType;
using Core::ModifierAttributes;
using Core::ModifierNature;
using Operation = ToClient::UnitModifierUpdate::UpdateOperation;

namespace {

const Logger modifierLog = Logger::Get("ServerModifiableObject");
// Nothing refers to this object by name; it is here for what its construction does at program
// start.
const ServerObjectEntry<ServerEffect, Core::MapEffectSpecification> effectEntry;

// Gives an iterator, which is the end of the list when no record has the id. It must not be used
// after the list has changed.
auto FindRecord(const auto& records, std::string_view modifierId) {
    return std::ranges::find_if(records, [&](const auto& record) { return record->Specification.Id == modifierId; });
}

/// The update of one modifier and an entry of the full list say the same.
void Describe(const ModifierAttributes& record, auto& message) {
    message.ModifierId = record.Specification.Id;
    if (record.Source) message.Source = record.Source->InstanceId();
    message.Level = record.Level;
    message.CurrentStacks = record.CurrentStacks;
    message.EndTime = record.EndTime;
}

// A destroyed object sends nothing, but the callers still raise their events, so listeners on the
// server hear of removals that clients are not told about.
void Report(const ServerModifiableObject& object, const ModifierAttributes& record, Operation operation) {
    if (object.Destroyed()) return;
    auto message = object.NewMessage<ToClient::UnitModifierUpdate>();
    message->Operation = operation;
    Describe(record, *message);
    object.SendTo(ServerPlayerPredicate::IsNetworkVisibleOrOwner, message);
}

}  // namespace

// Template is what the caller of AddEffect passed, and Instance is the server's own copy, which
// can be gone before its entry is. CreatedTick keeps the first tick for clients that see the
// effect later.
struct ServerModifiableObject::FollowingEffect {
    Ref<Core::UnitEffectLink> Instance;
    Ref<const Core::UnitEffectLink> Template;
    EffectPlacement Placement;
    uint32_t CreatedTick;
    Engine::Subscription End;
};

ServerModifiableObject::ServerModifiableObject(const Core::ModifiableObjectSpecification& specification,
                                               const ObjectOrigin& origin)
    : ServerMapObject(specification, origin), base_(specification) {
    AddKind<ServerModifiableObject>();
}

// Stands here and not in the header because the vector of FollowingEffect can be destroyed only
// where that type is complete.
ServerModifiableObject::~ServerModifiableObject() = default;

void ServerModifiableObject::OnTick() {
    ServerMapObject::OnTick();
    // Without modifiers nothing can run out, and InterruptSkills comes from mod_ alone, so the
    // rest of the tick has nothing to do.
    if (modifiers_.empty()) return;
    const uint32_t now = CurrentTick();
    // An EndTime of 0 means that the modifier does not run out. One with EndTime 500 is still
    // there in tick 499 and goes in tick 500. The removal works out mod_ again, so an interruption
    // that ends in this tick is no longer raised below.
    RemoveModifiersIf([now](const ModifierAttributes& record) { return record.EndTime != 0 && record.EndTime <= now; });
    if (mod_.InterruptSkills) OnInterruptSkills.Raise(*this);
}

void ServerModifiableObject::InternOnDestroyEvent() {
    // Comes first because it raises events and detaches skills, which may still use the effects,
    // the skeleton and the base object. It needs a living shared pointer to this object as soon as
    // there is a modifier to remove, so the destructor would be too late for it.
    RemoveAllModifiers();
    ClearEffects();
    skeleton_.clear();
    ServerMapObject::InternOnDestroyEvent();
}

// --- Modifiers

ModifierAttributes* ServerModifiableObject::FindModifier(std::string_view modifierId) const {
    const auto found = FindRecord(modifiers_, modifierId);
    return found == modifiers_.end() ? nullptr : found->get();
}

int32_t ServerModifiableObject::GetModifierStacks(std::string_view modifierId) const {
    const ModifierAttributes* record = FindModifier(modifierId);
    return record ? record->CurrentStacks : 0;
}

// Level 0 is also the default of AddModifier, so a result of 0 does not tell an absent modifier
// from a present one; HasModifier does.
int32_t ServerModifiableObject::GetModifierLevel(std::string_view modifierId) const {
    const ModifierAttributes* record = FindModifier(modifierId);
    return record ? record->Level : 0;
}

// Raises the event that belongs to the refusal itself, so the caller just has to stop. Whatever is
// not hostile is held against the immunity for friendly modifiers.
bool ServerModifiableObject::Refuses(const Core::IModifierSpecification& modifier, ServerMapObject& source,
                                     int32_t level, int32_t stacks) {
    const bool hostile = modifier.ModifierNature() == ModifierNature::Hostile;
    // Compares addresses, not ids: the exception holds for the very specification that the record
    // of this object links to.
    const auto isThis = [&](const auto& link) { return link.Get() == &modifier; };
    if ((hostile ? ImmutableAgainstHostileModifier() : ImmutableAgainstFriendlyModifier()) &&
        !modifier.Unrejectable() && std::ranges::none_of(base_.UnrejectableModifiers, isThis)) {
        OnModifierRejected.Raise(*this, {source.Shared(), &modifier, stacks, level});
        return true;
    }
    // A separate gate: being unrejectable gets a modifier past the immunity above, but not past
    // this one. Whether it counts as crowd control depends on the level with which it comes.
    if (hostile && PreventCrowdControl() && modifier.IsCrowdControlModifier(level)) {
        FireCrowdControlRejected({source.Shared()});
        return true;
    }
    return false;
}

void ServerModifiableObject::AddModifier(const Core::IModifierSpecification& modifier, ServerMapObject& source,
                                         int32_t level, int32_t stacks) {
    // Nothing would take the modifier off a destroyed object again.
    if (Destroyed() || Refuses(modifier, source, level, stacks)) return;
    LogDebug(modifierLog, "Try to add modifier {0} to {1}", modifier.Id, source.Name());
    if (stacks < 1) throw std::invalid_argument("invalid modifier argument");
    // Listeners and skills may drop the last outside reference to this object while the method
    // still runs.
    const auto keepAlive = shared_from_this();

    const auto known = FindRecord(modifiers_, modifier.Id);
    const bool isNew = known == modifiers_.end();
    if (isNew) {
        LogDebug(modifierLog, "add modifier {0}", modifier.Id);
        modifiers_.push_back(std::make_shared<ModifierAttributes>(modifier, nullptr, level));
    }
    // A shared copy, since the iterator ends with the push_back, and the calls below may erase the
    // record from modifiers_.
    const ModifierPtr record = isNew ? modifiers_.back() : *known;
    const float duration = modifier.GetDurationSec(level);
    // A duration of zero, below zero or infinity becomes EndTime 0, which OnTick passes over.
    // Adding the modifier again starts the full duration from the current tick; the rest of the
    // old one is not added to it.
    record->EndTime = duration > 0 && !std::isinf(duration) ? MapService().TickIn(duration) : 0;
    record->Source = source.Shared();

    // The limit is at least 1 and follows the level kept in the record. With a limit of 5, 3
    // stacks present and 4 to add, room is 2 and the record ends at 5. At the limit room is 0, and
    // the attributes are not worked out again.
    const int32_t room = std::max(1, modifier.GetMaxStackSize(record->Level)) - record->CurrentStacks;
    if (room > 0) {
        LogDebug(modifierLog, "update modifier stacks {0}", modifier.Id);
        record->CurrentStacks += std::min(stacks, room);
        UpdateAttributeModifier(true);
    }

    // A new maximum of the hull, and every listener, may have taken the modifier off again.
    const auto isGone = [&] { return record->CurrentStacks == 0; };
    // RemoveStacks has already sent the Remove in that case. Going on would send an Add after it,
    // and the clients would show a modifier that the server no longer has.
    if (isGone()) return;
    if (!isNew) {
        // With no room left, just the end time and the source have changed. The clients are told
        // of that only for a modifier that is no aura and is shown in the info frames; listeners
        // on the server hear of it either way.
        const bool showsCountdown = !modifier.IsAura() && modifier.ShowInInfoFrames();
        if (room > 0 || showsCountdown) Report(*this, *record, Operation::Update);
        OnModifierModified.Raise(*this, *record, room > 0);
        return;
    }
    Report(*this, *record, Operation::Add);
    OnModifierAdded.Raise(*this, *record);
    if (isGone() || !modifier.ModifierSkill) return;
    // Made only when the modifier is new. It is stored in the record before OnAttach runs, so that
    // a removal from within OnAttach finds it and detaches it, while the local copy keeps it alive
    // until the call returns.
    const auto skill = record->SkillManager = modifier.ModifierSkill->CreateServerSkillManager(Shared());
    skill->SetLevel(level);
    skill->OnAttach(source);
}

// Takes the pointer by value on purpose: RemoveModifier passes an element of modifiers_, and a
// reference to it would change under the erase below.
void ServerModifiableObject::RemoveStacks(ModifierPtr record, int32_t stacks) {
    if (stacks < 1) throw std::invalid_argument("invalid stack parameter");
    const auto keepAlive = shared_from_this();
    // Asking for more than there is takes what is left: 5 from 3 leaves 0, never a negative count.
    record->CurrentStacks -= std::min(stacks, record->CurrentStacks);
    const bool isGone = record->CurrentStacks == 0;
    // Must come before the attributes are worked out, or the removed modifier would still count in
    // mod_.
    if (isGone) std::erase(modifiers_, record);
    UpdateAttributeModifier(false);

    if (!isGone) {
        Report(*this, *record, Operation::Update);
        OnModifierModified.Raise(*this, *record, true);
        return;
    }
    // Before the skill's last graph, which may add the same modifier again.
    Report(*this, *record, Operation::Remove);
    // Emptying the field first keeps a nested call from detaching the same skill twice. The source
    // is the one of the latest AddModifier, as adding the modifier again replaces it.
    if (const auto skill = std::exchange(record->SkillManager, nullptr)) {
        skill->OnDetach(Engine::Require(record->Source->AsServerObject()));
    }
    OnModifierRemoved.Raise(*this, *record);
}

// An unknown id is ignored. AllStacks is turned into the present count here; any other number
// below 1 makes RemoveStacks throw.
void ServerModifiableObject::RemoveModifier(std::string_view modifierId, int32_t stacks) {
    const auto found = FindRecord(modifiers_, modifierId);
    if (found != modifiers_.end()) RemoveStacks(*found, stacks == AllStacks ? (*found)->CurrentStacks : stacks);
}

// Collects the matches first, because RemoveStacks erases from modifiers_ and raises events that
// may change it further. The test runs twice for a record, so it must have no side effects. A
// modifier newly added while the loop runs is not among the matches and stays.
void ServerModifiableObject::RemoveModifiersIf(const std::function<bool(const ModifierAttributes&)>& test) {
    std::vector<ModifierPtr> matches;
    std::ranges::copy_if(modifiers_, std::back_inserter(matches), [&](const auto& record) { return test(*record); });
    for (const ModifierPtr& record : matches) {
        // The removal of one modifier may have removed or renewed another.
        if (record->CurrentStacks > 0 && test(*record)) RemoveStacks(record, record->CurrentStacks);
    }
}

void ServerModifiableObject::RemoveModifiers(std::optional<Core::ModifierCategory> category,
                                             std::optional<ModifierNature> nature, ServerMapObject* source) {
    std::vector<const Core::IModifierSpecification*> matches;
    for (const ModifierPtr& record : modifiers_) {
        const Core::IModifierSpecification& modifier = record->Specification;
        if ((!category || modifier.ModifierCategory() == category) && (!nature || modifier.ModifierNature() == nature))
            matches.push_back(&modifier);
    }
    const auto keepAlive = shared_from_this();
    // Raised even when nothing matched, and before anything is removed. A listener may remove
    // modifiers itself: the loop then finds no record for the id and goes on.
    OnRemoveModifiers.Raise(*this, source, nature, !matches.empty());
    for (const auto* modifier : matches) RemoveModifier(modifier->Id);
}

void ServerModifiableObject::RemoveAllModifiers() {
    RemoveModifiersIf([](const ModifierAttributes&) { return true; });
}

// Adds everything up from base_ and the present records instead of applying a difference, so a
// removed modifier leaves nothing behind. When OnAttributesChanged runs, mod_ already holds the
// new values, and the old ones are passed along.
void ServerModifiableObject::UpdateAttributeModifier(bool stacksAdded) {
    const auto before = std::exchange(mod_, Core::ModifierManager::DetermineUnitAttributeModifier(base_, modifiers_));
    OnAttributesChanged(before, stacksAdded);
}

MessageToClient ServerModifiableObject::CreateUnitModifiersMessage() const {
    auto message = NewMessage<ToClient::UnitModifiers>();
    for (const ModifierPtr& record : modifiers_) Describe(*record, message->Modifiers.emplace_back());
    return message;
}

// The owner gets every change, so he needs the full list only when he has missed some.

void ServerModifiableObject::OnNetworkInstanceInitialized(IServerMapService& mapService, int32_t instanceId,
                                                          ServerMapPlayer* owner) {
    ServerMapObject::OnNetworkInstanceInitialized(mapService, instanceId, owner);
    if (owner && IsCreated(owner->Team()) && !modifiers_.empty()) SendToOwner(CreateUnitModifiersMessage());
}

void ServerModifiableObject::OnNetworkInstanceReconnect(ServerMapClient& client) {
    ServerMapObject::OnNetworkInstanceReconnect(client);
    if (&client == Owner()) SendToOwner(CreateUnitModifiersMessage());
}

void ServerModifiableObject::OnNetworkVisibilityChanged(Clients clients, bool networkVisible) {
    ServerMapObject::OnNetworkVisibilityChanged(clients, networkVisible);
    if (networkVisible && !Destroyed()) MapService().SendToOthers(Owner(), clients, CreateUnitModifiersMessage());
}

// --- Effects

void ServerModifiableObject::ChangeModel(SceneObject* modelTemplate, const std::string& clientModelId) {
    // The points lead to objects of the old model. If there is no new model the list stays empty,
    // and GetEffectParent falls back to the object itself.
    skeleton_.clear();
    ServerMapObject::ChangeModel(modelTemplate, clientModelId);
    if (!ModelObject()) return;
    for (const auto* link : ModelObject()->GetComponentsInChildren<Core::UnitSkeletonSpecificationLink>()) {
        for (const Core::SkeletonPoint& point : link->Points()) {
            if (!point.LinkedWorldObject) continue;
            // Keeps at most one point of a type in the list, so the first hit of FindSkeletonPoint
            // is the sole one. The model has already been changed when this throws.
            if (FindSkeletonPoint(point.Type)) {
                throw std::invalid_argument(
                    Engine::Format("the model of {0} has the skeleton point {1} twice", SpecificationId(), point.Type));
            }
            skeleton_.push_back(point);
        }
    }
}

// The pointer leads into skeleton_ and holds only until the next ChangeModel or the destruction of
// the object.
const Core::SkeletonPoint* ServerModifiableObject::FindSkeletonPoint(SkeletonPointType type) const {
    const auto found = std::ranges::find(skeleton_, type, &Core::SkeletonPoint::Type);
    return found == skeleton_.end() ? nullptr : &*found;
}

SceneObject* ServerModifiableObject::GetEffectParent(SkeletonPointType type) const {
    const Core::SkeletonPoint* point = FindSkeletonPoint(type);
    return point && point->LinkedWorldObject ? point->LinkedWorldObject.Get() : UnitObject();
}

// The tick is a parameter because a new effect is sent with the current one, but a client that
// sees it later gets the tick in which it really began.
MessageToClient ServerModifiableObject::EffectMessage(const Core::UnitEffectLink& effect,
                                                      const EffectPlacement& placement, uint32_t tick) const {
    auto message = NewMessage<ToClient::AddUnitEffect>();
    message->EffectId = effect.Id;
    message->CreatedTick = tick;
    message->SystemId = placement.Point;
    message->PositionOffset = placement.PositionOffset;
    message->RotationOffset = placement.RotationOffset;
    message->FollowUnit = placement.FollowObject;
    return message;
}

// Leaves no entry in effects_, so a client that gains sight of the object afterwards does not get
// an effect that was merely announced. HideOnOwnTeam is looked at first and decides when both
// flags are set.
void ServerModifiableObject::AnnounceEffect(const Core::UnitEffectLink& effect,
                                            const EffectPlacement& placement) const {
    const MessageToClient message = EffectMessage(effect, placement, CurrentTick());
    if (effect.HideOnOwnTeam) {
        SendTo(ServerPlayerPredicate::IsVisibleAndNotSameTeam, message);
    } else if (effect.HideOnEnemyTeam) {
        MapService().SendTo(Team(), message);
    } else {
        SendTo(ServerPlayerPredicate::IsVisible, message);
    }
}

Core::UnitEffectLink* ServerModifiableObject::AddEffect(const Core::UnitEffectLink& effect,
                                                        const EffectPlacement& placement) {
    SceneObject* parent = GetEffectParent(placement.Point);
    if (!parent) return nullptr;
    AnnounceEffect(effect, placement);

    // Without a point the offset counts in the world.
    const Quaternion rotation = placement.Point == SkeletonPointType::None
                                    ? placement.RotationOffset
                                    : parent->Rotation() * placement.RotationOffset;
    SceneObject& object = *MapService().WorldObjectPoolManager().GetFreeObject(
        *effect.Object(), parent->Position() + placement.PositionOffset, rotation);
    HidePresentation(object);
    auto* instance = object.GetComponent<Core::UnitEffectLink>();
    // Such an effect stays where it was put. It is not in effects_, so ClearEffects does not end
    // it and OnVisibilityChanged does not send it again.
    if (!placement.FollowObject) return instance;

    object.SetParent(parent);
    // Takes the entry out when its effect ends, along with entries whose instance has vanished
    // without that event.
    auto end = instance->OnEffectDestroyed.Subscribe([this](Core::UnitEffectLink& ended) {
        std::erase_if(effects_, [&](const auto& entry) { return !entry.Instance || entry.Instance.Get() == &ended; });
    });
    effects_.push_back({instance, &effect, placement, CurrentTick(), std::move(end)});
    return instance;
}

void ServerModifiableObject::ClearEffects() {
    for (FollowingEffect& effect : std::exchange(effects_, {})) {
        // The subscription goes first, so that ending the instance does not call back into
        // effects_, which the exchange has already emptied.
        effect.End.Reset();
        if (effect.Instance) effect.Instance->Disconnect();
    }
}

void ServerModifiableObject::OnVisibilityChanged(Clients clients, bool visible) {
    ServerMapObject::OnVisibilityChanged(clients, visible);
    // A client drops the effects of an object that it loses from sight.
    if (!visible || Destroyed()) return;
    for (const FollowingEffect& effect : effects_) {
        if (!effect.Instance) continue;
        const MessageToClient message = EffectMessage(*effect.Template, effect.Placement, effect.CreatedTick);
        for (const ServerMapClient* client : clients) {
            const bool ownTeam = client->Team() == Team();
            // The team of the client picks the flag: an effect with just HideOnEnemyTeam goes to
            // clients of the object's own team and to no others.
            if (!(ownTeam ? effect.Template->HideOnOwnTeam : effect.Template->HideOnEnemyTeam))
                MapService().SendTo(client, message);
        }
    }
}

// --- ServerEffect

ServerEffect::ServerEffect(const Core::MapEffectSpecification& specification, const ObjectOrigin& origin)
    : ServerModifiableObject(specification, origin) {
    AddKind<ServerEffect>();
}

// Its place would give its creator away.
bool ServerEffect::SendCreateInstantly(Common::Team team) const { return team == Team() || !Creator(); }

}  // namespace Vornholt::Game::Server
