/*
 * Tells whether an object is the player's own, a friend's or a foe's, and stamps that side on
 * free-standing effects so it can be read without their origin.
 */
#include "game/client/objects/effect_origin.h"

#include "client/context/client_context.h"
#include "engine/core/field_table.h"
#include "engine/core/scene_object.h"
#include "game/client/client_map_service.h"
#include "game/client/objects/client_map_object.h"
#include "game/core/pool/world_object_pool_manager.h"

namespace Vornholt::Game::Client {

using Core::Side;

namespace {

struct EffectOrigin final : Component {
    Core::Side Side = Side::Foe;
};
static_assert(Engine::Registered<EffectOrigin>);

}  // namespace

SceneObject& ShowEffectOf(const ClientMapObject& origin, SceneObject& effectTemplate, const Vector3& position,
                          const Quaternion& rotation) {
    SceneObject& effect =
        *origin.MapService().WorldObjectPoolManager().GetFreeObject(effectTemplate, position, rotation);
    // A pooled effect may still carry the note of an earlier use, so the side is overwritten each
    // time. It is fixed here and does not follow later team changes.
    auto* note = effect.GetComponent<EffectOrigin>();
    (note ? note : effect.AddComponent<EffectOrigin>())->Side = SideOf(origin);
    return effect;
}

std::optional<Side> SideOf(const SceneObject& object) {
    if (const ClientMapObject* owner = ClientHelper::GetClientMapObject(object)) return SideOf(*owner);
    const auto* origin = object.GetComponentInParent<EffectOrigin>();
    return origin ? std::optional(origin->Side) : std::nullopt;
}

Side SideOf(const ClientMapObject& object) {
    // Team is tested before ownership, so Own requires both.
    if (object.Team() != ClientContext::Current().PlayerTeam) return Side::Foe;
    return object.Mine() ? Side::Own : Side::Friend;
}

}  // namespace Vornholt::Game::Client
