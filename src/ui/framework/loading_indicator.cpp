/*
 * Finds the indicator on demand and works off its callbacks in order of arrival. With one
 * callback, the first frame runs it and the next hides the spinner.
 */
#include "ui/framework/loading_indicator.h"

#include "engine/core/field_table.h"
#include "engine/core/require.h"
#include "engine/core/scene_object.h"

namespace Vornholt::UI {

namespace {
static_assert(Engine::Registered<LoadingIndicator>);
}

LoadingIndicator& LoadingIndicator::Current() {
    static Ref<LoadingIndicator> cached;
    if (!cached) cached = SceneObject::FindComponent<LoadingIndicator>();
    if (!cached) throw Engine::NullReferenceError("No LoadingIndicator found!");
    return *cached;
}

void LoadingIndicator::ShowLoadingIndicator(std::function<void()> callback) {
    WorldObject->SetActive(true);
    callbacks_.push_back(std::move(callback));
}

void LoadingIndicator::OnFrame() {
    if (callbacks_.empty()) return WorldObject->SetActive(false);
    // Taken out of the queue before it runs, so a callback can queue another without disturbing
    // this one.
    const std::function<void()> callback = std::move(callbacks_.front());
    callbacks_.pop_front();
    if (callback) callback();
}

}  // namespace Vornholt::UI
