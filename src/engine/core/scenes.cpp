/*
 * Loads and unloads scenes when Update runs, not inside the call that asks. Ask gathers the
 * requests, and Update carries them out in order: Open fills, wakes and announces a new scene,
 * Close empties old ones. Callers hold the Operation of their request, which tells them of its end
 * or failure. Objects without parent go to the home scene, set while a new scene is filled or
 * woken, else to the active one.
 */
#include "engine/core/scenes.h"

#include <algorithm>
#include <stdexcept>

#include "engine/core/life_cycle.h"
#include "engine/core/log.h"
#include "engine/core/scene_object.h"
#include "engine/core/scene_object_access.h"
#include "engine/core/scheduler.h"

namespace Engine {

struct Scenes::Request {
    enum class Kind { LoadSingle, LoadAdditive, Unload, ReleaseAssets };

    Kind What;
    std::string Name;
    std::shared_ptr<Engine::Operation> Operation;
};

struct Scenes::State {
    std::vector<Scene*> All;
    Scene* Active = nullptr;
    Scene* Home = nullptr;
    Scene* Persistent = nullptr;  // what `KeepAlive` keeps
    std::vector<Request> Requests;
    Scenes::Source Source;
    std::function<void()> ReleaseAssets;
    Event<const Scene&, LoadMode> Loaded;
    Event<Scene*, Scene*> ActiveChanged;
};

Scenes::State& Scenes::TheState() {
    static auto& state = *new State;
    return state;
}

// ---- Operations ----

bool Operation::KeepWaiting() {
    if (Failure) std::rethrow_exception(Failure);
    return !Done;
}

void Operation::Complete() {
    Progress = 1;
    Done = true;
    Completed.RaiseGuarded();
}

std::shared_ptr<Operation> Scenes::Ask(Request request) {
    auto& waiting = TheState().Requests;
    // Loading the same scene twice side by side is a wish; doing the rest twice in a row is none.
    const auto latest = std::find_if(waiting.rbegin(), waiting.rend(),
                                     [&](const Request& other) { return other.Name == request.Name; });
    // Only the latest request of the same name counts: load A, load A joins into one, but load A,
    // unload A, load A stays three, since joining the last to the first would leave A unloaded.
    if (latest != waiting.rend() && latest->What == request.What && request.What != Request::Kind::LoadAdditive) {
        return latest->Operation;
    }
    request.Operation = std::make_shared<Operation>();
    waiting.push_back(request);
    return request.Operation;
}

std::shared_ptr<Operation> Scenes::Load(std::string_view name, LoadMode mode) {
    const auto kind = mode == LoadMode::Single ? Request::Kind::LoadSingle : Request::Kind::LoadAdditive;
    return Ask({kind, std::string(name), nullptr});
}

std::shared_ptr<Operation> Scenes::LoadAsync(std::string_view name, LoadMode mode) { return Load(name, mode); }

std::shared_ptr<Operation> Scenes::Unload(std::string_view name) {
    return Ask({Request::Kind::Unload, std::string(name), nullptr});
}

std::shared_ptr<Operation> Scenes::ReleaseUnusedAssets() { return Ask({Request::Kind::ReleaseAssets, {}, nullptr}); }

void Scenes::Update() {
    std::vector<Request> due;
    // Taken out first: what handlers and hooks ask for meanwhile lands in the emptied list and
    // waits for the next update.
    due.swap(TheState().Requests);
    for (const Request& request : due) {
        switch (request.What) {
            case Request::Kind::LoadSingle:
            case Request::Kind::LoadAdditive:
                Open(request);
                // Open completes the operation itself, since a failed load must not count as done.
                continue;
            case Request::Kind::Unload:
                if (Scene* scene = Find(request.Name)) {
                    Close({scene});
                    // Close has already taken the scene out of the list, so the front is the
                    // oldest one left. With none left, the next call of Active makes an empty
                    // scene.
                    if (scene == TheState().Active) Activate(TheState().All.empty() ? nullptr : TheState().All.front());
                }
                break;
            case Request::Kind::ReleaseAssets:
                LifeCycle::RemoveDestroyed();  // they hold assets
                if (TheState().ReleaseAssets) Guarded(TheState().ReleaseAssets);
                break;
        }
        request.Operation->Complete();
        Scheduler::Resume(RoutineWait::Moment::Completions);
    }
}

// ---- Loading and unloading ----

void Scenes::Open(const Request& request) {
    State& state = TheState();
    const bool single = request.What == Request::Kind::LoadSingle;

    // Filled before the others go, so that a load that fails costs nothing.
    auto* scene = new Scene;
    scene->name_ = request.Name;
    scene->asleep_ = true;
    SetHome(scene);
    try {
        if (!state.Source) throw std::logic_error("There is no source of scenes");
        state.Source(request.Name);
    } catch (...) {
        SetHome(nullptr);
        LogCaught("load of scene \"" + request.Name + "\"");
        // Complete is not called on this path, so Completed stays silent; KeepWaiting throws the
        // failure into whoever waits.
        request.Operation->Failure = std::current_exception();
        Close({scene});
        return;
    }
    SetHome(nullptr);

    Scene* before = state.Active;
    if (single) {
        // The old scene stays active until all are empty, so that what dying objects create
        // without parent lands there and dies too, not in the new scene.
        Close(state.All);
        state.Active = scene;
    }
    state.All.push_back(scene);

    SetHome(scene);
    scene->asleep_ = false;
    SceneObjectAccess::Wake(scene->roots_);
    SetHome(nullptr);
    // Until here Find passes over the scene, although it is already in the list.
    scene->loaded_ = true;

    if (single) state.ActiveChanged.RaiseGuarded(before, scene);
    state.Loaded.RaiseGuarded(*scene, single ? LoadMode::Single : LoadMode::Additive);
    request.Operation->Complete();
    Scheduler::Resume(RoutineWait::Moment::Completions);
    LifeCycle::Start(scene);
}

void Scenes::Close(std::vector<Scene*> scenes) {
    // All fall asleep before the first object dies, as a hook in one scene may create objects in
    // another.
    for (Scene* scene : scenes) scene->asleep_ = true;
    // Dying objects may create others, but none that wakes and could go on for ever.
    const auto isFull = [](const Scene* scene) { return !scene->roots_.empty(); };
    // Starts over from the first scene after each one emptied, because hooks may have put new
    // roots into a scene that was empty before.
    for (auto full = scenes.begin(); full != scenes.end(); full = std::find_if(scenes.begin(), scenes.end(), isFull)) {
        while (isFull(*full)) DestroyNow((*full)->roots_.front());
    }
    for (Scene* scene : scenes) {
        std::erase(TheState().All, scene);
        scene->loaded_ = false;
        scene->Expire();
        // Not deleted here, as Open still passes the old active scene to the handlers of
        // ActiveChanged.
        LifeCycle::ReleaseLater(scene);
    }
}

void Scenes::Reset() {
    State& state = TheState();
    state.Requests.clear();
    auto all = state.All;
    if (state.Persistent) all.push_back(state.Persistent);
    Close(all);
    state.Active = state.Persistent = nullptr;
}

// ---- Loaded scenes ----

Scene* Scenes::Find(std::string_view name) {
    for (Scene* scene : TheState().All) {
        if (scene->loaded_ && scene->name_ == name) return scene;
    }
    return nullptr;
}

Scene* Scenes::Active() {
    State& state = TheState();
    // Also after the last scene was unloaded. The new scene has no name and sits in the list, so
    // the next single load closes it.
    if (!state.Active) {  // before the first load
        state.Active = state.All.emplace_back(new Scene);
        state.Active->loaded_ = true;
    }
    return state.Active;
}

void Scenes::Activate(Scene* scene) {
    State& state = TheState();
    // Changed before the event, so that a handler that asks for the active scene gets the new one.
    Scene* before = std::exchange(state.Active, scene);
    if (before != scene) state.ActiveChanged.RaiseGuarded(before, scene);
}

void Scenes::SetActive(Scene* scene) {
    // This also refuses the persistent scene and one whose objects are still waking, as neither
    // counts as loaded.
    if (!scene || !scene->loaded_) throw std::invalid_argument("Only a loaded scene can be the active one");
    Activate(scene);
}

Scene* Scenes::Home() { return TheState().Home ? TheState().Home : Active(); }

void Scenes::SetHome(Scene* scene) { TheState().Home = scene; }

void Scenes::KeepAlive(SceneObject* object) {
    if (!object || object->IsExpired()) return;
    if (object->Parent()) {
        static const Logger log = Logger::Get("Scenes");
        log.Warn("Only root objects can be kept alive: \"" + object->Name() + "\"");
        return;
    }
    Scene*& persistent = TheState().Persistent;
    // Kept out of the list of scenes, which is why single loads spare it and Find does not see it.
    if (!persistent) persistent = new Scene;
    SceneObjectAccess::Move(*object, *persistent);
}

Event<const Scene&, LoadMode>& Scenes::Loaded() { return TheState().Loaded; }

Event<Scene*, Scene*>& Scenes::ActiveChanged() { return TheState().ActiveChanged; }

void Scenes::SetSource(Source source) { TheState().Source = std::move(source); }

void Scenes::SetAssetRelease(std::function<void()> release) { TheState().ReleaseAssets = std::move(release); }

}  // namespace Engine
