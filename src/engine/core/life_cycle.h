#pragma once

#include <cstdint>
#include <string_view>
#include <type_traits>
#include <vector>

namespace Engine {

class Component;
class Referable;
class Scene;
class SceneObject;
struct Contact;

/// The living members of the world, linked from the oldest to the youngest.
template <class T>
class ByAge {
public:
    T* Oldest() const { return oldest_; }

    void Add(T& member) {
        member.age_ = ++count_;
        member.older_ = youngest_;
        (youngest_ ? youngest_->younger_ : oldest_) = &member;
        youngest_ = &member;
    }
    void Remove(T& member) {
        (member.older_ ? member.older_->younger_ : oldest_) = member.younger_;
        (member.younger_ ? member.younger_->older_ : youngest_) = member.older_;
    }

private:
    T *oldest_ = nullptr, *youngest_ = nullptr;
    uint64_t count_ = 0;
};

/// Calls the hooks of components, each behind a barrier, from waking to the release of their memory.
///
/// A hook may create, destroy and activate anything, also its own object. So code that calls several hooks in a row
/// first notes whom they concern, then asks again before each one what is still to do; and memory is released only at
/// the end of the frame, when no hook is running.
class LifeCycle {
public:
    /// Wakes, enables or disables the component as its object's activity and its own flag now ask for.
    static void Refresh(Component& component);

    /// Starts the components that are due, in order, until none is left. Objects that a start creates belong to the
    /// scene that is being opened, if the starting component does.
    static void Start(Scene* opening = nullptr);
    static void FixedStep();
    static void Frame();
    static void LateFrame();
    /// For physics. Who is created in a step already hears what that step finds, before it starts.
    static void Report(Component& component, const Contact& contact);
    /// To every component that woke.
    static void Pause(bool paused);
    static void Focus(bool focused);
    static void Quit();

    /// No handle reads the component from now on and no step reaches it; `Finish` is still to come.
    static void Expire(Component& component);
    /// The last hooks of expired components.
    static void Finish(const std::vector<Component*>& components);
    static void FinishLater(const std::vector<Component*>& components);
    /// Deletes it at the end of the frame.
    static void ReleaseLater(Referable* target);
    /// The end of the frame: last hooks, then memory.
    static void RemoveDestroyed();

    static ByAge<Component>& Components();

private:
    struct State;
    static State& TheState();
    template <class... Args>
    static void Call(Component& component, std::string_view hookName, void (Component::*hook)(Args...),
                     std::type_identity_t<Args>... args);
    template <class... Args>
    static void TellAll(std::string_view hookName, void (Component::*hook)(Args...),
                        std::type_identity_t<Args>... args);
    static bool StepsBefore(const Component* a, const Component* b);
};

}  // namespace Engine
