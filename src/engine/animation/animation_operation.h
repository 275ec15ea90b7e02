#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/core/component.h"

namespace Engine {

/// What the events of a clip may call, by name and class, on the components beside the animator. One line in the
/// class's own source file:
///     const Engine::AnimationOperation loadMap("LoadMap", &MatchLoadingScreen::LoadMap);
/// The operation takes the event's text or nothing.
class AnimationOperation {
public:
    using Call = std::function<bool(Component&, const std::string& text)>;  // false: not a component of the class

    template <class T>
    AnimationOperation(std::string_view name, void (T::*operation)()) {
        Add(name, [operation](Component& component, const std::string&) {
            T* target = dynamic_cast<T*>(&component);
            if (target) (target->*operation)();
            return target != nullptr;
        });
    }
    template <class T, class Text>
    AnimationOperation(std::string_view name, void (T::*operation)(Text)) {
        Add(name, [operation](Component& component, const std::string& text) {
            T* target = dynamic_cast<T*>(&component);
            if (target) (target->*operation)(text);
            return target != nullptr;
        });
    }

    /// On every component of the object that has the operation; each call has a barrier.
    static void Run(const SceneObject& object, const std::string& operation, const std::string& text);

private:
    static void Add(std::string_view name, Call call);
};

}  // namespace Engine
