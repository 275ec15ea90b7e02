#pragma once

#include <array>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "game/core/objects/map_object_base.h"
#include "game/core/records/map_object_specification.h"
#include "game/core/scene/map_object_link.h"
#include "game/core/script/variable_storage.h"
#include "game/server/objects/object_kinds.h"
#include "game/server/protocol_names.h"
#include "net/link/action_switch.h"

namespace Engine {
class Animator;
class Collider;
}  // namespace Engine

namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient {
struct ChangeUnitMaterial;
}

namespace Vornholt::Game::Core {
enum class AnimatorType : int32_t;
class UnitMaterialManager;
}  // namespace Vornholt::Game::Core

namespace Vornholt::Game::Server {

struct IServerSkillManager;
struct ServerMapClient;
struct ServerMapPlayer;
struct IServerMapService;

/// Which clients get a message about an object. Each also requires that the client's team has the object created.
enum class ServerPlayerPredicate { IsNetworkVisible, IsNetworkVisibleOrOwner, IsVisible, IsVisibleAndNotSameTeam };

/// What every object is constructed from, beside its specification.
struct ObjectOrigin {
    IServerMapService& MapService;
    const Core::MapObjectSetup& Setup;
    std::shared_ptr<ServerMapObject> Creator{};
};

/// The base of everything in a match: a scene object with a model, a life time, skills that listen to events, and what
/// each team knows of it.
///
/// An object is constructed and initialised by `ServerObjectEntry`, registered by the match service, and ends with
/// `Destroy`. After that it has no scene object, but still answers its last position, its team and its attributes.
class ServerMapObject : public Core::MapObjectBase {
public:
    using Clients = std::span<ServerMapClient* const>;

    ServerMapObject(const Core::MapObjectSpecification& specification, const ObjectOrigin& origin);
    ~ServerMapObject() override;
    /// The second half of construction, in which virtual calls and `Shared()` work. Overrides call their base first.
    virtual void Init();

    Engine::Event<ServerMapObject&, const std::string&> OnAnimationEvent;
    /// Once, when the object has released its scene objects.
    Engine::Event<ServerMapObject&> OnDestroy;
    /// Handlers for the messages that the owner's client addresses to this object.
    Net::ActionSwitch<FromClient::BaseMessage, ServerMapPlayer> PlayerMessageActions;
    int32_t ProfileLevel = 0;

    // Kinds, see object_kinds.h.
    template <class T>
    bool Is() const {
        return (kinds_ & KindBit<T>) != 0;
    }
    template <class T>
    T* As() {
        return Is<T>() ? static_cast<T*>(this) : nullptr;
    }
    template <class T>
    const T* As() const {
        return Is<T>() ? static_cast<const T*>(this) : nullptr;
    }
    /// Shares the ownership of this object; none when it is no T.
    template <class T = ServerMapObject>
    std::shared_ptr<T> Shared() {
        return Is<T>() ? std::shared_ptr<T>(shared_from_this(), static_cast<T*>(this)) : nullptr;
    }
    ServerMapObject* AsServerObject() final { return this; }

    IServerMapService& MapService() const { return mapService_; }
    /// None for what no player owns. Bots own their tanks.
    ServerMapPlayer* Owner() const { return owner_; }
    /// The player whose tank this is; none for every other object.
    ServerMapPlayer* Driver() const;
    const std::shared_ptr<ServerMapObject>& Creator() const { return creator_; }
    const std::string& Name() const final { return name_; }
    const std::string& SpecificationId() const final { return specification_.Id; }
    const Core::MapObjectSpecification& Specification() const override { return specification_; }
    float LifeTimeSec() const override { return specification_.LifeTimeSec; }
    Core::VariableStorage& Variables() final { return variables_; }
    bool HasVariables() const final { return !variables_.Empty(); }

    bool Destroyed() const { return destroyed_; }
    virtual void Destroy();

    // Place and model
    SceneObject* UnitObject() const final { return unitObject_.Get(); }
    SceneObject* ModelObject() const { return modelObject_.Get(); }
    Vector3 Position() const final;
    Quaternion Rotation() const final;
    Vector3 Forward() const final { return Rotation() * Vector3::Forward; }
    void SetPosition(const Vector3& position) final;
    void SetRotation(const Quaternion& rotation) final;
    /// No template leaves the object without a model. Clients are told only when there is a `clientModelId`.
    virtual void ChangeModel(SceneObject* modelTemplate, const std::string& clientModelId = {});
    /// False when the server's model plays nothing, so that no animation event will follow.
    virtual bool PlayAnimation(Core::AnimatorType animatorType, const std::string& trigger, float speed = 1,
                               const std::string& speedParameter = {});
    /// The instance id of the message is filled in here.
    void ChangeMaterial(const ToClient::ChangeUnitMaterial& change);

    // Seeing and being seen
    float SightRadius() const override { return specification_.SightRadius; }
    bool SpottingEnabled() const { return SightRadius() > 0; }
    bool Cloaked() const override { return specification_.Cloaked; }
    bool Detector() const override { return specification_.Detector; }
    bool Detected() const override { return false; }
    bool IsUncovered(Common::Team) const override { return specification_.Uncovered; }
    bool IsUnhidden(Common::Team) const override { return specification_.Unhidden; }
    bool AnyUncovered() const final;
    bool AnyUnhidden() const final;
    const std::shared_ptr<ServerHideout>& ActiveHideout() const { return activeHideout_; }
    void SetActiveHideout(std::shared_ptr<ServerHideout> hideout) { activeHideout_ = std::move(hideout); }
    bool IsInHideout() const { return activeHideout_ != nullptr; }
    /// The points between which lines of sight are tested.
    std::vector<Vector3> SpottingMarks() const;
    /// The other object is within the sight radius, and a line between their spotting marks is free.
    virtual bool TestSpotting(const ServerMapObject& other) const;

    // What each team knows; all false for `TeamInvalid`. The spotting pass sets them in every tick.
    bool IsCreated(Common::Team team) const { return Knowledge(team).Created; }
    bool IsVisible(Common::Team team) const final { return Knowledge(team).Visible; }
    /// The team's clients get the object's state, whether they may show it or not.
    bool IsNetworkVisible(Common::Team team) const { return Knowledge(team).NetworkVisible; }
    virtual void SetVisibleByTeam(Common::Team team);
    void SetNetworkVisibleByTeam(Common::Team team);
    void SetHiddenByTeam(Common::Team team);
    void SetVisible();
    void ClearVisibilityFlags();
    /// Tells each team what has changed since `ClearVisibilityFlags`.
    void UpdateNetworkVisibility();

    // Messages
    /// A message about this object, with its instance id filled in.
    template <class T>
    std::shared_ptr<T> NewMessage() const {
        auto message = std::make_shared<T>();
        message->InstanceId = InstanceId();
        return message;
    }
    void SendTo(ServerPlayerPredicate receivers, const MessageToClient& message) const;
    /// Nothing without an owner.
    void SendToOwner(const MessageToClient& message) const;

    // Called by the match service's registry
    virtual void OnNetworkInstanceInitialized(IServerMapService& mapService, int32_t instanceId,
                                              ServerMapPlayer* owner);
    virtual void OnNetworkInstanceReconnect(ServerMapClient& client);
    virtual void OnNetworkInstanceRemoved();

protected:
    template <class T>
    void AddKind() {
        kinds_ |= KindBit<T>;
    }

    /// Once per simulation tick, and once per network sync, while the object is registered.
    virtual void OnTick();
    virtual void OnNetworkSync() {}
    virtual void OnVisibilityChanged(Clients clients, bool visible);
    virtual void OnNetworkVisibilityChanged(Clients clients, bool networkVisible);
    virtual void OnUnhandledMessage(ServerMapPlayer&, const FromClient::BaseMessage&) {}
    /// Releases all that the object holds. Overrides call their base last.
    virtual void InternOnDestroyEvent();
    /// False: the team learns of the object only when it becomes network-visible to it.
    virtual bool SendCreateInstantly(Common::Team) const { return true; }
    /// False: a team learns of the object's end only when it looks.
    virtual bool SendDestroyInstantly() const { return true; }

    /// The model that its record gives the object on the server.
    SceneObject* OwnModel() const;
    Engine::Animator* DefaultAnimator() const;
    uint32_t CurrentTick() const;
    /// The server's copy of a model or an effect is neither seen nor heard, although a local client shares its world.
    static void HidePresentation(SceneObject& object);

private:
    struct TeamKnowledge {
        bool Created = false;
        bool Visible = false, NetworkVisible = false;
        bool WasVisible = false, WasNetworkVisible = false;  // in the previous spotting pass
        // Where the team last had the object in its network sight.
        Vector3 Position;
        Quaternion Rotation;
    };
    const TeamKnowledge& Knowledge(Common::Team team) const {
        return team == Common::Team::TeamInvalid ? NoKnowledge : knowledge_[static_cast<size_t>(team)];
    }
    TeamKnowledge& WritableKnowledge(Common::Team team);
    static const TeamKnowledge NoKnowledge;

    void Tick();
    void Sync();
    void InstallModel(SceneObject& modelTemplate);
    void ReleaseModel();
    MessageToClient CreateMapObjectMessage(Common::Team team) const;
    void SendCreation(Common::Team team);
    void SendDestruction(Common::Team team);
    void SendPendingDestruction();
    void SendToCreated(Clients clients, const MessageToClient& message) const;

    IServerMapService& mapService_;
    const Core::MapObjectSpecification& specification_;
    const std::string name_;
    std::shared_ptr<ServerMapObject> creator_;
    ServerMapPlayer* owner_ = nullptr;
    uint32_t kinds_ = KindBit<ServerMapObject>;
    bool destroyed_ = false;
    uint32_t lifeEndTime_ = 0;
    std::array<TeamKnowledge, 4> knowledge_;  // by team
    std::shared_ptr<ServerHideout> activeHideout_;
    std::vector<std::shared_ptr<IServerSkillManager>> eventTriggeredSkills_;
    Core::VariableStorage variables_;

    Ref<SceneObject> unitObject_, modelObject_;
    Vector3 lastPosition_;  // answered while there is no scene object
    Quaternion lastRotation_;
    Ref<Engine::Animator> animator_, skeletonAnimator_;
    Ref<Core::UnitMaterialManager> materialManager_;
    bool hasSpottingMarks_ = false;
    std::vector<Ref<SceneObject>> spottingMarks_;
    std::vector<Engine::Subscription> animationEvents_;
};

/// Leads from the root of an object's scene objects to the object.
class ServerMapObjectLink final : public Core::MapObjectLink {};

/// Any map object as a T; none when it is absent or of another kind.
template <class T>
T* As(Core::IMapObject* object) {
    ServerMapObject* own = object ? object->AsServerObject() : nullptr;
    return own ? own->As<T>() : nullptr;
}
template <class T, class From>
std::shared_ptr<T> As(const std::shared_ptr<From>& object) {
    T* found = As<T>(object.get());
    return found ? std::shared_ptr<T>(object, found) : nullptr;
}

/// The server object to which a collider belongs; none for scenery and for the objects of a local client.
ServerMapObject* GetServerMapObject(const Engine::Collider& collider);

/// Makes T the server's class for the records of a class. One line in T's source file:
///     const ServerObjectEntry<ServerTank, Core::TankSpecification> tankEntry;
template <class T, class Specification>
struct ServerObjectEntry {
    Core::ServerMapObjects::Entry<Specification> Entry =
        [](const Specification& specification, IServerMapService& mapService, const Core::MapObjectSetup& setup,
           const std::shared_ptr<ServerMapObject>& creator) {
            std::shared_ptr<ServerMapObject> object =
                std::make_shared<T>(specification, ObjectOrigin{mapService, setup, creator});
            object->Init();
            return object;
        };
};

}  // namespace Vornholt::Game::Server
