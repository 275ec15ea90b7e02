/*
 * Keeps an effect stretched between two ends, which may be objects or fixed positions. `SetupLink`
 * stores the ends and prepares the message that describes them, `OnNetworkVisibilityChanged`
 * delivers it, and `OnTick` keeps the effect midway between the ends. `SetupLink` sends nothing
 * itself, so it has to run before clients gain network visibility if they are to get the message
 * at that moment.
 */
#include "game/server/skills/server_linked_effect.h"

#include "engine/core/scene_object.h"
#include "game/core/records/effect_specifications.h"
#include "game/server/i_server_map_service.h"
#include "game/server/skills/placement.h"
#include "protocol/match/server_to_client/effects.h"

namespace Vornholt::Game::Server {

namespace {

const ServerObjectEntry<ServerLinkedEffect, Core::MapLinkedEffectSpecification> linkedEffectEntry;

/// None when the end's object has left the scene.
std::optional<Vector3> PlaceOf(const LinkEnd& end) {
    // The offset is not added to a fixed position.
    if (!end.Object) return end.Position;
    const SceneObject* anchor = AnchorOf(*end.Object, end.Point);
    // The offset is added along the world axes and does not turn with the anchor.
    return anchor ? std::optional(anchor->Position() + end.Offset) : std::nullopt;
}

std::optional<int32_t> IdOf(const LinkEnd& end) {
    return end.Object ? std::optional(end.Object->InstanceId()) : std::nullopt;
}

// A cloaked object that has been detected does not count as hidden, nor does an end without an
// object.
bool IsHiddenByCloak(const LinkEnd& end) { return end.Object && end.Object->Cloaked() && !end.Object->Detected(); }

}  // namespace

ServerLinkedEffect::ServerLinkedEffect(const Core::MapLinkedEffectSpecification& specification,
                                       const ObjectOrigin& origin)
    : ServerMapObject(specification, origin) {
    AddKind<ServerLinkedEffect>();
}

void ServerLinkedEffect::SetupLink(LinkEnd source, LinkEnd target) {
    const auto message = NewMessage<ToClient::LinkedEffectSetupLink>();
    message->SourceObjectId = IdOf(source);
    message->SourcePoint = source.Point;
    message->SourcePositionOffset = source.Offset;
    message->SourcePosition = source.Position;
    message->TargetObjectId = IdOf(target);
    message->TargetPoint = target.Point;
    message->TargetPositionOffset = target.Offset;
    message->TargetPosition = target.Position;
    // Moved after the message is filled, because the moves empty the parameters.
    source_ = std::move(source);
    target_ = std::move(target);
    setupMessage_ = message;
}

void ServerLinkedEffect::OnNetworkVisibilityChanged(Clients clients, bool networkVisible) {
    ServerMapObject::OnNetworkVisibilityChanged(clients, networkVisible);
    if (networkVisible && setupMessage_) MapService().SendTo(clients, setupMessage_);
}

/// Without its base: no life time applies.
void ServerLinkedEffect::OnTick() {
    const std::optional<Vector3> from = PlaceOf(source_), to = PlaceOf(target_);
    // If an end has left the scene, the effect keeps its last position and cloak state.
    if (!from || !to) return;
    // Ends at (0, 0, 0) and (10, 0, 4) put it at (5, 0, 2).
    SetPosition(*from + (*to - *from) * 0.5f);
    // One hidden end is enough, as the link would otherwise give that unit away.
    linkedUnitIsCloaked_ = IsHiddenByCloak(source_) || IsHiddenByCloak(target_);
}

}  // namespace Vornholt::Game::Server
