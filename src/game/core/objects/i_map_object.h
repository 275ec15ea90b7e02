#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "engine/core/event.h"
#include "engine/math/quaternion.h"
#include "engine/math/vector.h"
#include "game/core/engine_names.h"
#include "game/core/script/variable_context.h"
#include "net/common/team.h"

namespace Vornholt::Game::Server {
class ServerMapObject;
}

// The map objects as shared code sees them: IMapObject, IModifiableObject, IDestructibleObject, IUnit, ITank, each
// extending the one before. The client and the server implement each of them. Objects are `shared_ptr`s owned by the
// match's registry; a destroyed one still answers position, hull and team, and has no `UnitObject`.
namespace Vornholt::Game::Core {

struct MapObjectSpecification;
struct IModifiableObject;
struct IDestructibleObject;
struct IUnit;
struct ITank;

struct IGenericNetworkInstance {
    virtual ~IGenericNetworkInstance() = default;
    /// 0 until the owning side has registered the object.
    virtual int32_t InstanceId() const = 0;
};

struct IMapObject : virtual IGenericNetworkInstance,
                    virtual IVariableContext,
                    std::enable_shared_from_this<IMapObject> {
    IMapObject() = default;
    IMapObject& operator=(const IMapObject&) = delete;

    virtual const std::string& SpecificationId() const = 0;
    virtual const MapObjectSpecification& Specification() const = 0;
    virtual const std::string& Name() const = 0;

    virtual Vector3 Position() const = 0;
    virtual void SetPosition(const Vector3& position) = 0;
    virtual Vector3 Forward() const = 0;
    virtual Quaternion Rotation() const = 0;
    virtual void SetRotation(const Quaternion& rotation) = 0;

    virtual bool IsVisible(Common::Team team) const = 0;
    virtual Common::Team Team() const = 0;
    virtual Engine::Event<Common::Team, Common::Team>& OnTeamChanged() = 0;  // old, new
    virtual float SightRadius() const = 0;
    /// Seconds; infinity is unlimited.
    virtual float LifeTimeSec() const = 0;
    virtual bool IsUnhidden(Common::Team team) const = 0;
    virtual bool AnyUnhidden() const = 0;
    virtual bool AnyUncovered() const = 0;
    virtual bool Cloaked() const = 0;
    virtual bool Detector() const = 0;
    virtual bool Detected() const = 0;
    virtual bool IsUncovered(Common::Team team) const = 0;
    /// The root of its model; none once it is destroyed.
    virtual SceneObject* UnitObject() const = 0;

    // Casts without a search through the class hierarchy; none when the object is of a lesser kind.
    virtual IModifiableObject* AsModifiable() { return nullptr; }
    virtual IDestructibleObject* AsDestructible() { return nullptr; }
    virtual IUnit* AsUnit() { return nullptr; }
    virtual ITank* AsTank() { return nullptr; }
    virtual Server::ServerMapObject* AsServerObject() { return nullptr; }
};

/// The same object seen through another interface, sharing its ownership; none when it does not offer that interface.
template <class T>
std::shared_ptr<T> Cast(const std::shared_ptr<IMapObject>& object) {
    return std::dynamic_pointer_cast<T>(object);
}

}  // namespace Vornholt::Game::Core
