#pragma once

#include <filesystem>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/resources.h"
#include "engine/core/ref.h"

namespace Engine {

/// A file that holds many assets, shipped with the game or downloaded; tools/make-bundle makes one. An asset is found
/// by its full path or by its file name, with or without ending and in any case. What its records refer to is looked up
/// in the bundle first, then among the built-in resources.
class Bundle final : public Referable {
public:
    /// Null, with a line in the log, when the file cannot be read or is no bundle. One that is open is answered again.
    static Bundle* Open(const std::filesystem::path& file);
    /// Opens it at the start of a later frame: `Get<Bundle>()` of the request.
    static std::shared_ptr<ResourceRequest> OpenAsync(const std::filesystem::path& file);

    /// What the index of a server calls a file, as a path below a folder. None for a name that would lead out of it.
    static std::optional<std::filesystem::path> PathBelow(const std::filesystem::path& folder, std::string_view name);

    const std::string& Name() const;
    /// Full paths in lower case.
    const std::vector<std::string>& AssetNames() const;
    bool Contains(std::string_view name) const;
    /// Whether it holds scenes. `Scenes::Load` finds them too.
    bool HoldsScenes() const;

    /// Null when there is nothing of that name and class; throws an `AssetError` when the asset holds mistakes.
    template <class T>
    T* Load(std::string_view name) {
        return Contains(name) ? static_cast<T*>(Assets().Find(name, TargetClassOf<T>).Pointer) : nullptr;
    }
    template <class T>
    std::shared_ptr<ResourceRequest> LoadAsync(std::string_view name) {
        return Resources::LoadAsync(Assets().FindLate(name, TargetClassOf<T>));
    }
    template <class T>
    std::vector<T*> LoadAll() {
        std::vector<T*> all;
        for (const std::string& name : AssetNames()) {
            if (T* asset = Load<T>(name)) all.push_back(asset);
        }
        return all;
    }

    /// References to the bundle read none from now on; those to its assets only if these go with it.
    void Unload(bool withAssets);

private:
    class Store;
    explicit Bundle(std::shared_ptr<Store> store);
    ~Bundle() override;
    AssetStore& Assets() const;

    std::shared_ptr<Store> store_;
};

}  // namespace Engine
