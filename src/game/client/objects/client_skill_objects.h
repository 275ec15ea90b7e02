#pragma once

#include <optional>

#include "game/client/objects/client_destructible_object.h"
#include "game/core/motors/movement_helper.h"
#include "game/core/motors/projectile_flight.h"
#include "game/core/records/effect_specifications.h"

namespace Engine {
class LineRenderer;
}

namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient {
struct LinkedEffectSetupLink;
struct MapObjectPosition;
struct ProjectileSetTarget;
}  // namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient

// What skills put on the map for a while. The client moves these objects itself, in every frame, so that they look
// smooth.
namespace Vornholt::Game::Client {

class ClientEffect final : public ClientModifiableObject {
public:
    ClientEffect(ClientMapService& mapService, const Core::MapEffectSpecification& specification)
        : ClientModifiableObject(mapService, specification), specification_(specification) {}

    void OnNetworkInstanceInitialized(int32_t instanceId, int32_t owner) override;

private:
    void InternChangeModel(SceneObject* modelTemplate) override;

    const Core::MapEffectSpecification& specification_;
};

/// Where the server has sent a projectile or an explosion.
class FlightTarget {
public:
    FlightTarget(const ClientMapService& mapService, const FromServer::ProjectileSetTarget& message);

    /// None while the target is a unit that cannot be flown to: dead, dodging, or hidden.
    std::optional<Core::MovementTarget> Get() const;
    /// The client does not know where a hidden unit is, so the server's positions lead the flight.
    bool IsHidden() const { return unit_ && !unit_->Visible(); }

private:
    std::shared_ptr<ClientDestructibleObject> unit_;
    Core::MovementTarget target_;
};

class ClientProjectile final : public ClientDestructibleObject {
public:
    ClientProjectile(ClientMapService& mapService, const Core::ProjectileSpecification& specification);

    void OnNetworkInstanceInitialized(int32_t instanceId, int32_t owner) override;
    void DropReferences() override;

private:
    bool HideOnDeath() const override { return false; }
    void OnSetTarget(const FromServer::ProjectileSetTarget& message);
    void OnServerPosition(const FromServer::MapObjectPosition& message);
    void OnRenderUpdate(float seconds);

    const Core::ProjectileSpecification& specification_;
    std::optional<FlightTarget> target_;
    std::optional<Core::ProjectileFlight> flight_;
};

/// Grows, and may travel.
class ClientExplosion final : public ClientMapObject {
public:
    ClientExplosion(ClientMapService& mapService, const Core::ExplosionSpecification& specification);

    void OnNetworkInstanceInitialized(int32_t instanceId, int32_t owner) override;
    void DropReferences() override;

private:
    void OnSetTarget(const FromServer::ProjectileSetTarget& message) { target_.emplace(mapService_, message); }
    void OnServerPosition(const FromServer::MapObjectPosition& message);
    void OnRenderUpdate(float seconds);

    const Core::ExplosionSpecification& specification_;
    std::optional<FlightTarget> target_;
    Vector3 initialScale_;
    float scale_ = 1;
};

/// A beam between two objects or points.
class ClientLinkedEffect final : public ClientMapObject {
public:
    ClientLinkedEffect(ClientMapService& mapService, const Core::MapLinkedEffectSpecification& specification);

    void OnNetworkInstanceInitialized(int32_t instanceId, int32_t owner) override;
    void DropReferences() override;

private:
    /// An end as the server names it. The object is looked up in every frame: it may be announced later than the link.
    struct End {
        std::optional<int32_t> ObjectId;
        Common::SkeletonPointType Point{};
        Vector3 Offset;
        std::optional<Vector3> Position;
    };
    struct Place {
        Vector3 Position;
        const SceneObject* Object = nullptr;
    };

    /// None while that end is unknown or hidden.
    std::optional<Place> Locate(const End& end) const;
    void InternChangeModel(SceneObject* modelTemplate) override;
    void OnSetupLink(const FromServer::LinkedEffectSetupLink& message);
    void OnRenderUpdate(float seconds);

    const Core::MapLinkedEffectSpecification& specification_;
    End source_, target_;
    Ref<Engine::LineRenderer> lineRenderer_;
    Ref<Core::LinkedEffectBehaviour> linkedEffectBehaviour_;
};

}  // namespace Vornholt::Game::Client
