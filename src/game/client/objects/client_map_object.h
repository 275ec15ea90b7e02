#pragma once

#include <memory>
#include <string>

#include "engine/core/enum.h"
#include "engine/core/scene_object.h"
#include "game/client/client_fwd.h"
#include "game/core/objects/map_object_base.h"
#include "game/core/records/map_object_specification.h"
#include "game/core/scene/map_object_link.h"
#include "game/core/script/variable_storage.h"
#include "net/link/action_switch.h"

namespace Engine {
class Animator;
class AudioSource;
class Sprite;
}  // namespace Engine

namespace Vornholt::Game::Core {
class UnitMaterialManager;
enum class AnimatorType : int32_t;
}  // namespace Vornholt::Game::Core

namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient {
struct ChangeMapObjectPositionRotation;
struct ChangeUnitMaterial;
struct ChangeUnitModel;
struct ContactBroken;
struct MapObjectState;
struct PlaySoundEffect;
struct PlayUnitAnimation;
}  // namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient

namespace Vornholt::Game::Client {

/// How much of an object is in the scene: nothing; what blocks driving; that and its looks; all that, and it can be
/// tapped.
ENUM(ClientActivationState, int32_t, Inactive, ColliderOnly, VisibleDummy, Visible);

/// Has an icon on the minimap.
struct IMiniMapInstance {
    virtual ~IMiniMapInstance() = default;
    virtual Engine::Sprite* MiniMapIconTexture() const = 0;
};

/// The client's mirror of one network instance: a scene object where the server says, with a model that can be
/// replaced, and a table for the messages addressed to it. It decides nothing.
///
/// Constructors only store their arguments and fill `MessageActions`. All that calls virtual operations, such as making
/// the model, happens in `Create`.
class ClientMapObject : public Core::MapObjectBase {
public:
    ClientMapObject(ClientMapService& mapService, const Core::MapObjectSpecification& specification);
    ~ClientMapObject() override;

    Engine::Event<> OnBeforeMapObjectRemoved;
    /// At every change of the activation state.
    Engine::Event<ClientMapObject&> OnVisibilityChanged;
    Net::ActionSwitch<FromServer::BaseMessage> MessageActions;

    // Its life, as the map service leads it.
    virtual void Create(const Core::MapObjectSetup& setup);
    virtual void OnNetworkInstanceInitialized(int32_t instanceId, int32_t owner);
    /// After a reconnect the server takes the client for one that sees nothing yet.
    void OnAnnouncedAgain();
    virtual void OnNetworkInstanceRemoved();
    /// Lets go of other map objects without telling any listener: objects that fight hold each other in circles.
    virtual void DropReferences() {}

    /// Client id of the owning player.
    int32_t Owner() const { return owner_; }
    bool Mine() const { return mine_; }
    bool Visible() const { return activationState_ == ClientActivationState::Visible; }
    bool IsDrawn() const { return activationState_ >= ClientActivationState::VisibleDummy; }
    ClientActivationState ActivationState() const { return activationState_; }
    ClientMapService& MapService() const { return mapService_; }
    SceneObject* ModelObject() const { return modelObject_.Get(); }
    /// Where it is drawn in this frame. `Position` changes only with the ticks, so whatever follows an object on the
    /// screen, such as a bar or the camera, follows this.
    virtual Vector3 ShownPosition() const { return Position(); }

    void ChangeModel(SceneObject* modelTemplate);
    void PlayUnitAnimation(Core::AnimatorType animatorType, const std::string& trigger, float speed = 1,
                           const std::string& speedParameter = {});

    const std::string& SpecificationId() const override { return specification_.Id; }
    const Core::MapObjectSpecification& Specification() const override { return specification_; }
    const std::string& Name() const override { return name_; }
    SceneObject* UnitObject() const override { return unitObject_.Get(); }
    Vector3 Position() const override;
    void SetPosition(const Vector3& position) override;
    Quaternion Rotation() const override;
    void SetRotation(const Quaternion& rotation) override;
    Vector3 Forward() const override { return Rotation() * Vector3::Forward; }

    bool IsVisible(Common::Team) const override { return Visible(); }
    float SightRadius() const override { return specification_.SightRadius; }
    float LifeTimeSec() const override { return specification_.LifeTimeSec; }
    bool Cloaked() const override { return specification_.Cloaked; }
    bool Detector() const override { return specification_.Detector; }
    bool Detected() const override { return false; }
    bool IsUnhidden(Common::Team) const override { return specification_.Unhidden; }
    bool IsUncovered(Common::Team) const override { return specification_.Uncovered; }
    bool AnyUnhidden() const override;
    bool AnyUncovered() const override;

    Core::VariableStorage& Variables() override { return variables_; }
    bool HasVariables() const override { return !variables_.Empty(); }

protected:
    /// Adds a row to `MessageActions`.
    template <class Self, class Message>
    void Handle(void (Self::*handler)(const Message&)) {
        MessageActions.SetAction<Message>(
            [this, handler](const Message& message) { (static_cast<Self*>(this)->*handler)(message); });
    }

    virtual void UpdateActivationState();
    void SetActivationState(ClientActivationState state);
    /// Switches colliders, renderers and obstacles as the state asks.
    virtual void ApplyActivationState();
    virtual void InternChangeModel(SceneObject* modelTemplate);
    /// Hands the model back to the pool.
    virtual void ReleaseModel();
    virtual void InternOnDestroyEvent();
    virtual void OnContactBroken(const FromServer::ContactBroken& message);

    ClientMapService& mapService_;
    Ref<SceneObject> unitObject_, modelObject_;
    Ref<Core::UnitMaterialManager> materialManager_;
    Ref<Engine::Animator> animator_, skeletonAnimator_;
    bool serverVisible_ = false;         // the player's team sees it
    bool serverNetworkVisible_ = false;  // the server tells what it does, seen or not

private:
    void OnPlayUnitAnimation(const FromServer::PlayUnitAnimation& message);
    void OnPlaySoundEffect(const FromServer::PlaySoundEffect& message);
    void OnChangeUnitModel(const FromServer::ChangeUnitModel& message);
    void OnChangeUnitMaterial(const FromServer::ChangeUnitMaterial& message);
    void OnMapObjectState(const FromServer::MapObjectState& message);
    void OnPositionRotationChanged(const FromServer::ChangeMapObjectPositionRotation& message);

    const Core::MapObjectSpecification& specification_;
    std::string name_;
    Vector3 lastPosition_;  // once it is removed
    int32_t owner_ = 0;
    bool mine_ = false;
    ClientActivationState activationState_ = ClientActivationState::Inactive;
    Ref<Engine::AudioSource> audioSource_;
    Core::VariableStorage variables_;
};

/// The owning pointer of an object that an event or a link handed over by reference.
template <class T>
std::shared_ptr<T> Shared(T& object) {
    return {object.shared_from_this(), &object};
}

/// On the root of every client map object.
class ClientMapObjectLink final : public Core::MapObjectLink {
public:
    ClientMapObject* LinkedClientMapObject() const { return dynamic_cast<ClientMapObject*>(LinkedMapObject); }
};

struct ClientHelper {
    /// The map object to which anything in a model belongs; none for what belongs to no one, or to the server.
    static ClientMapObject* GetClientMapObject(const SceneObject& object);
};

}  // namespace Vornholt::Game::Client
