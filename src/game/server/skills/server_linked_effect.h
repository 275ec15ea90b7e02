#pragma once

#include <optional>

#include "game/server/objects/server_map_object.h"
#include "net/common/skeleton_point_type.h"

namespace Vornholt::Game::Server {

/// A point of an object or, without an object, a position in the world.
struct LinkEnd {
    std::shared_ptr<ServerMapObject> Object{};
    Common::SkeletonPointType Point = Common::SkeletonPointType::None;
    Vector3 Offset{};  // in world axes
    std::optional<Vector3> Position{};
};

/// A beam between two ends. It stands halfway between them, and lasts until its task destroys it.
class ServerLinkedEffect final : public ServerMapObject {
public:
    ServerLinkedEffect(const Core::MapLinkedEffectSpecification& specification, const ObjectOrigin& origin);

    /// Once, right after it is registered.
    void SetupLink(LinkEnd source, LinkEnd target);

    /// It does not give away a cloaked end.
    bool Cloaked() const override { return ServerMapObject::Cloaked() || linkedUnitIsCloaked_; }

private:
    void OnTick() override;
    void OnNetworkVisibilityChanged(Clients clients, bool networkVisible) override;
    /// Its place would give its ends away.
    bool SendCreateInstantly(Common::Team) const override { return false; }

    LinkEnd source_, target_;
    MessageToClient setupMessage_;
    bool linkedUnitIsCloaked_ = false;
};

}  // namespace Vornholt::Game::Server
