/*
 * Serves authored files from a folder on disk and turns scene files into live objects. The first
 * request for the store looks for the folder unless one was set before, and keeps both in one
 * shared state. Scenes reach this code through hooks registered at static initialisation. Late
 * loads wait in a queue that a loop step works off in order, a few per frame.
 */
#include "engine/assets/resources.h"

#include <algorithm>
#include <chrono>
#include <deque>
#include <stdexcept>

#include "engine/assets/reader.h"
#include "engine/core/files.h"
#include "engine/core/loop.h"
#include "engine/core/scene_object.h"
#include "engine/core/scene_object_access.h"

namespace Engine {

namespace {

class FolderStore final : public AssetStore {
public:
    // The folder is walked once, here. Paths are kept relative to it and with forward slashes, so
    // an id looks like "Scenes/ClientMap" whatever the folder is.
    explicit FolderStore(const std::filesystem::path& folder) : folder_(folder) {
        for (const auto& file : std::filesystem::recursive_directory_iterator(folder)) {
            if (file.is_regular_file()) AddFile(file.path().lexically_relative(folder).generic_string());
        }
    }

    std::string Read(const std::string& path) const override { return ReadFile(folder_ / path); }

private:
    const std::filesystem::path folder_;
};

std::filesystem::path FindFolder() {
    const std::filesystem::path program = std::filesystem::read_symlink("/proc/self/exe");
    // For /opt/game/run this tries /opt/game/assets, then /opt/assets. It stops at the root, which
    // has no relative path, so /assets is not tried.
    for (auto folder = program.parent_path(); folder.has_relative_path(); folder = folder.parent_path()) {
        if (std::filesystem::is_directory(folder / "assets")) return folder / "assets";
    }
    throw std::runtime_error("There is no folder assets/ beside the program or above it");
}

/// The records that a scene brought with it. Its objects need them, also those that outlive it.
struct SceneRecords {
    Ref<Scene> Owner;
    std::vector<Ref<SceneObject>> Roots;
    std::unique_ptr<LoadedFile> File;
};

struct ResourceState {
    std::vector<std::weak_ptr<AssetStore>> OtherScenes;
    std::vector<SceneRecords> Scenes;
    std::filesystem::path Folder;
    std::shared_ptr<AssetStore> Store;
    std::deque<std::pair<std::shared_ptr<ResourceRequest>, std::unique_ptr<LateTarget>>> Requests;
};

ResourceState& State() {
    // Never destroyed, so destructors that run at exit can still reach it.
    static auto& state = *new ResourceState;
    return state;
}

/// A scene "ClientMap" is the file Scenes/ClientMap.xml.
void FillScene(std::string_view name) {
    // Records go only once the scene and each of its roots are gone, since a surviving root may
    // still refer to them.
    std::erase_if(State().Scenes, [](const SceneRecords& scene) {
        return !scene.Owner && std::ranges::none_of(scene.Roots, [](const auto& root) { return bool(root); });
    });

    const std::string id = "Scenes/" + std::string(name);
    std::shared_ptr<AssetStore> store = Resources::Store().shared_from_this();
    // The main store wins, then the added ones in their order. If none has the scene, the last
    // live one is left for ReadScene to search.
    for (const auto& other : State().OtherScenes) {
        if (!store->Contains(id) && !other.expired()) store = other.lock();
    }
    SceneRecords scene;
    for (SceneObject* root : ReadScene(*store, id, scene.File)) {
        // Attaching comes first, because a root has no scene to report before it.
        SceneObjectAccess::Attach(*root, nullptr);
        scene.Roots.push_back(root);
        scene.Owner = root->Scene();
    }
    State().Scenes.push_back(std::move(scene));
}

const bool isSource = [] {
    Scenes::SetSource(FillScene);
    Scenes::SetAssetRelease([] { Resources::Store().ReleaseUnused(); });
    return true;
}();

}  // namespace

AssetStore& Resources::Store() {
    if (!State().Store) SetFolder(FindFolder());
    return *State().Store;
}

const std::filesystem::path& Resources::Folder() {
    Store();
    return State().Folder;
}

void Resources::SetFolder(const std::filesystem::path& folder) {
    // If listing the folder throws, the old store and folder both stay.
    State().Store = std::make_shared<FolderStore>(folder);
    State().Folder = folder;
}

void Resources::AddScenes(std::weak_ptr<AssetStore> store) { State().OtherScenes.push_back(std::move(store)); }

std::shared_ptr<ResourceRequest> Resources::LoadAsync(std::unique_ptr<LateTarget> target) {
    static const bool isRunning = [] {
        Loop::AddStep(Loop::Stage::Completions, CompleteRequests);
        return true;
    }();
    static_cast<void>(isRunning);
    return State().Requests.emplace_back(std::make_shared<ResourceRequest>(), std::move(target)).first;
}

/// One at least, then as many as fit into a few milliseconds, so that a long list does not hold up a frame.
void Resources::CompleteRequests() {
    using namespace std::chrono;
    const auto end = steady_clock::now() + milliseconds(4);
    // The count is taken up front: with three waiting, a fourth queued by a completion waits for
    // the next run.
    for (size_t due = State().Requests.size(); due > 0; --due) {
        const auto [request, target] = std::move(State().Requests.front());
        // Removed before the load and completion run, so these find the queue without it.
        State().Requests.pop_front();
        request->found_ = target->Find().Target;
        request->Complete();
        if (steady_clock::now() > end) break;
    }
}

}  // namespace Engine
