#pragma once

#include <filesystem>
#include <memory>
#include <string>
#include <string_view>

#include "engine/assets/asset_store.h"
#include "engine/core/scenes.h"

namespace Engine {

/// A load that completes at the start of a later frame.
class ResourceRequest : public Operation {
public:
    /// Null until it is done, and when there is no such asset.
    template <class T>
    T* Get() const {
        return dynamic_cast<T*>(found_.Get());
    }

private:
    friend class Resources;
    Ref<Referable> found_;
};

/// What is authored below assets/, by path without ending. The folder is found beside the program or above it.
class Resources {
public:
    /// Null when there is nothing of that path and class; throws an `AssetError` when its file holds mistakes.
    template <class T>
    static T* Load(std::string_view path) {
        return static_cast<T*>(Store().Find(path, TargetClassOf<T>).Pointer);
    }
    /// Mistakes are logged, and the request has nothing to give.
    template <class T>
    static std::shared_ptr<ResourceRequest> LoadAsync(std::string_view path) {
        return LoadAsync(Store().FindLate(path, TargetClassOf<T>));
    }

    static AssetStore& Store();
    /// Forgets all that was loaded; references to it read none.
    static void SetFolder(const std::filesystem::path& folder);
    static const std::filesystem::path& Folder();

    static std::shared_ptr<ResourceRequest> LoadAsync(std::unique_ptr<LateTarget> target);

    /// As long as the store lives, `Scenes::Load` finds its scenes too.
    static void AddScenes(std::weak_ptr<AssetStore> store);

private:
    static void CompleteRequests();
};

}  // namespace Engine
