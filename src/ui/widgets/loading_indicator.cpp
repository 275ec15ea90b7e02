/*
 * Shows `WorldObject` while callbacks wait and runs one of them per frame, in the order they came.
 * The first frame that finds the queue empty hides it again.
 */
#include "ui/widgets/loading_indicator.h"

#include "engine/core/field_table.h"
#include "ui/widgets/scene_singleton.h"

namespace Vornholt::UI {

namespace {
static_assert(Engine::Registered<LoadingIndicator>);
}

LoadingIndicator& LoadingIndicator::Current() {
    static Ref<LoadingIndicator> cached;
    if (!cached) cached = SceneObject::FindComponent<LoadingIndicator>();
    return RequireSceneSingleton(cached.Get(), "No LoadingIndicator found!");
}

void LoadingIndicator::ShowLoadingIndicator(std::function<void()> callback) {
    WorldObject->SetActive(true);
    callbacks_.push_back(std::move(callback));
}

void LoadingIndicator::OnFrame() {
    if (callbacks_.empty()) return WorldObject->SetActive(false);
    // Taken off the queue before it runs, so a callback may queue another one. An empty function
    // just uses up its frame.
    const std::function<void()> callback = std::move(callbacks_.front());
    callbacks_.pop_front();
    if (callback) callback();
}

}  // namespace Vornholt::UI
