#pragma once

#include "engine/core/fields.h"
#include "game/client/client_fwd.h"
#include "game/core/pool/poolable_world_object.h"

namespace Engine {
class MeshRenderer;
class SphereCollider;
class Texture;
}  // namespace Engine

namespace Vornholt::Game::Client {

/// What the client adds below the model of every unit, from the template "Match/UnitMarks": a ring on the ground in the
/// colour of its side, and the collider that takes taps. It goes back to the pool when the model does.
class UnitMarks final : public Core::PoolableWorldObject {
public:
    Ref<Engine::MeshRenderer> Ring;
    /// The sides differ in shape too, for those who cannot tell the colours apart.
    Ref<Engine::Texture> OwnRing, FriendRing, FoeRing;
    Ref<Engine::SphereCollider> TapCollider;
    /// Metres by which both are wider than the unit's attackable radius.
    float Margin = 1.3f;
    float TankMargin = 2;  // for the ring alone: a hull is much longer than its attackable radius
    float Opacity = 0.5f;  // of the ring, except for tanks: they must stand out of a crowd

    static SceneObject& Template();
    /// Gives the object's model its marks, or brings those that it has up to date.
    static void Show(ClientDestructibleObject& object);

    static void Fields(auto&& f) {
        f(Extends<UnitMarks, Core::PoolableWorldObject>);
        f(Member<&UnitMarks::Ring>);
        f(Member<&UnitMarks::TapCollider>);
        f(Member<&UnitMarks::Margin>);
        f(Member<&UnitMarks::TankMargin>);
        f(Member<&UnitMarks::Opacity>);
        f(Member<&UnitMarks::OwnRing>);
        f(Member<&UnitMarks::FriendRing>);
        f(Member<&UnitMarks::FoeRing>);
    }
};

}  // namespace Vornholt::Game::Client
