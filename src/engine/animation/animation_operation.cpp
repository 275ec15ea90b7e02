/*
 * Keeps a table from operation names to typed calls and runs them on an object's components. The
 * constructors fill it through Add; Run offers each component to the calls under a name until one
 * accepts it.
 */
#include "engine/animation/animation_operation.h"

#include <functional>
#include <unordered_map>
#include <vector>

#include "engine/core/event.h"
#include "engine/core/scene_object.h"

namespace Engine {

namespace {
auto& Operations() {
    // Built at first use, so static AnimationOperation objects in other source files can register
    // in whatever order they are initialized.
    static std::unordered_map<std::string, std::vector<AnimationOperation::Call>> operations;
    return operations;
}
}  // namespace

void AnimationOperation::Add(std::string_view name, Call call) {
    Operations()[std::string(name)].push_back(std::move(call));
}

void AnimationOperation::Run(const SceneObject& object, const std::string& operation, const std::string& text) {
    const auto found = Operations().find(operation);
    if (found == Operations().end()) return;
    const std::vector<Component*> components = object.Components();  // a call may add or remove some
    for (Component* component : components) {
        if (component->IsExpired()) continue;
        for (const Call& call : found->second) {
            // Stays true when the call throws, so a failed call still counts as the component's
            // own.
            bool done = true;
            Guarded([&] { done = call(*component, text); });
            if (done) break;
        }
    }
}

}  // namespace Engine
