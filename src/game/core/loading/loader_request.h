#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/core/ref.h"
#include "game/core/records/links.h"

namespace Engine {
class ResourceRequest;
class Sprite;
class Texture;
}  // namespace Engine

namespace Vornholt::Game::Core {

class ModelLink;
class UnitEffectLink;

/// Something that is loaded or still on its way. All who ask for the same thing share one request.
class LoadState {
public:
    using Result = Engine::LateTarget::Result;

    bool Loaded() const { return loaded_; }
    /// Null until it is loaded, and when there is no such thing.
    void* Get() const { return target_ ? pointer_ : nullptr; }
    /// The first result counts. Runs the callbacks that wait, in their order, before it returns.
    void Complete(const Result& result);
    /// At once when it is loaded.
    void ContinueWith(std::function<void()> callback);

private:
    bool loaded_ = false;
    Engine::Ref<Engine::Referable> target_;
    void* pointer_ = nullptr;
    std::vector<std::function<void()>> waiting_;
};

/// A request for one kind of record. An empty one answers an empty id: it is loaded, and there is nothing.
template <class T>
class LoaderRequest {
public:
    LoaderRequest() = default;
    explicit LoaderRequest(std::shared_ptr<LoadState> state) : state_(std::move(state)) {}

    explicit operator bool() const { return state_ != nullptr; }
    bool operator==(const LoaderRequest&) const = default;

    bool Loaded() const { return !state_ || state_->Loaded(); }
    const T* Resource() const { return state_ ? static_cast<const T*>(state_->Get()) : nullptr; }
    void ContinueWith(std::function<void()> callback) const {
        if (state_) {
            state_->ContinueWith(std::move(callback));
        } else if (callback) {
            callback();
        }
    }

private:
    std::shared_ptr<LoadState> state_;
};

using MapObjectSpecificationLoaderRequest = LoaderRequest<MapObjectSpecification>;
using ComponentSpecificationLoaderRequest = LoaderRequest<ComponentSpecification>;
using ModuleSpecificationLoaderRequest = LoaderRequest<ModuleSpecification>;
using ModifierSpecificationLoaderRequest = LoaderRequest<IModifierSpecification>;
using ItemConfigurationSpecificationLoaderRequest = LoaderRequest<ItemConfigurationSpecification>;
using SoundEffectSpecificationLoaderRequest = LoaderRequest<SoundEffectSpecification>;
using TankDroneSpecificationLoaderRequest = LoaderRequest<TankDroneSpecification>;
using TankDesignSpecificationLoaderRequest = LoaderRequest<TankDesignSpecification>;
using AchievementSpecificationLoaderRequest = LoaderRequest<AchievementSpecification>;
using SupplySpecificationLoaderRequest = LoaderRequest<SupplySpecification>;
using SkillSpecificationLoaderRequest = LoaderRequest<SkillSpecification>;
using ModelLinkLoaderRequest = LoaderRequest<ModelLink>;
using UnitEffectLinkLoaderRequest = LoaderRequest<UnitEffectLink>;
using MapSpecificationLoaderRequest = LoaderRequest<MapSpecification>;
using SpriteLoaderRequest = LoaderRequest<Engine::Sprite>;
using TextureLoaderRequest = LoaderRequest<Engine::Texture>;

}  // namespace Vornholt::Game::Core
