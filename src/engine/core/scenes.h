#pragma once

#include <exception>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/event.h"
#include "engine/core/ref.h"
#include "engine/core/routine.h"

namespace Engine {

class SceneObject;

enum class LoadMode { Single, Additive };

/// A load, download or request that takes frames. Routines wait for it; `Completed` comes on the main thread, never
/// inside the call that began it.
class Operation : public Waitable {
public:
    float Progress = 0;  // 0 to 1
    bool Done = false;
    /// Why it will never be done; arrives in the routine that waits.
    std::exception_ptr Failure;
    Event<> Completed;

    bool KeepWaiting() override;
    /// For the code that performs the operation.
    void Complete();
};

class Scene : public Referable {
public:
    const std::string& Name() const { return name_; }
    /// Its objects have woken.
    bool IsLoaded() const { return loaded_; }
    const std::vector<SceneObject*>& Roots() const { return roots_; }

private:
    friend class SceneObject;
    friend struct SceneObjectAccess;
    friend class Scenes;

    std::string name_;
    bool asleep_ = false;  // while it is filled or emptied its objects do not wake
    bool loaded_ = false;
    std::vector<SceneObject*> roots_;
};

/// The loaded scenes. A load may be asked for anywhere, also in event handlers: the code behind the call goes on with
/// live objects, and the load happens at the start of the next frame, several in the order asked.
///
/// When a scene is created: its objects wake; it counts as loaded; `Loaded` is raised; completion callbacks and waiting
/// routines run; its objects start.
class Scenes {
public:
    /// A single load destroys all that is not persistent first; a second request for the same one joins the first.
    static std::shared_ptr<Operation> Load(std::string_view name, LoadMode mode = LoadMode::Single);
    /// Like `Load`, but may take several frames.
    static std::shared_ptr<Operation> LoadAsync(std::string_view name, LoadMode mode = LoadMode::Single);
    /// Asking twice is harmless.
    static std::shared_ptr<Operation> Unload(std::string_view name);

    static Scene* Find(std::string_view name);
    static bool IsLoaded(std::string_view name) { return Find(name) != nullptr; }
    /// Objects created without parent belong to it; while a scene's own objects wake and start they belong to that
    /// scene.
    static Scene* Active();
    static void SetActive(Scene* scene);

    static Event<const Scene&, LoadMode>& Loaded();
    static Event<Scene*, Scene*>& ActiveChanged();  // from, to

    /// Keeps a root object, and all below it, when single loads destroy the rest.
    static void KeepAlive(SceneObject* object);
    /// Waits for the end of the frame, when destroyed objects are gone, then frees assets that nothing holds.
    static std::shared_ptr<Operation> ReleaseUnusedAssets();

    /// Fills a new scene with its objects, which do not wake before it returns; throws when there is no such scene. The
    /// asset layer sets it; tests may put in their own.
    using Source = std::function<void(std::string_view name)>;
    static void SetSource(Source source);
    /// What `ReleaseUnusedAssets` does; the asset layer sets it.
    static void SetAssetRelease(std::function<void()> release);

private:
    friend class LifeCycle;
    friend class Loop;
    friend struct SceneObjectAccess;
    struct Request;
    struct State;
    static State& TheState();

    static std::shared_ptr<Operation> Ask(Request request);
    /// Does what was asked for before this frame.
    static void Update();
    static void Open(const Request& request);
    static void Close(std::vector<Scene*> scenes);
    static void Activate(Scene* scene);
    static void Reset();

    /// Where objects without parent go: the scene being opened while its own objects wake and start, else the active
    /// one.
    static Scene* Home();
    static void SetHome(Scene* scene);
};

}  // namespace Engine
