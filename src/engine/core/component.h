#pragma once

#include <string>

#include "engine/core/ref.h"
#include "engine/core/routine.h"

namespace Engine {

class SceneObject;
struct Type;
struct Contact;

/// What an object does. A component belongs to one object; the engine calls its hooks, each behind a barrier: one that
/// throws is logged and changes nothing else.
///
/// Hooks are public, so that the engine can see at compile time which ones a class overrides: an object that does not
/// ask for frames costs none. A class sets `static constexpr int Order = -100;` to start, step and be drawn before the
/// others.
class Component : public Referable {
public:
    /// Stays valid until the end of the frame in which the object is destroyed.
    SceneObject* Object() const { return object_; }
    const Type& GetType() const { return *type_; }

    bool Enabled() const { return enabled_; }
    void SetEnabled(bool enabled);
    /// Enabled, and its object active in the scene.
    bool IsActive() const;

    /// Once, when the object is first active: inside the call that loads, instantiates, activates or adds.
    virtual void OnWake() {}
    /// Right after waking, then at every change of (enabled and active), inside the call that causes it.
    virtual void OnEnable() {}
    virtual void OnDisable() {}
    /// Once, before the first fixed step or frame, never inside the creating call.
    virtual void OnStart() {}
    virtual void OnFixedStep() {}
    virtual void OnFrame() {}
    /// After animators have written the bones.
    virtual void OnLateFrame() {}
    /// A contact begins or ends. Called even before the component has started and while it is switched off.
    virtual void OnContact(const Contact&) {}
    /// Once, if it woke; `OnDisable` comes before it.
    virtual void OnDestroy() {}
    virtual void OnPause(bool) {}
    virtual void OnFocus(bool) {}
    virtual void OnQuit() {}

    /// Runs the routine at once up to its first wait. It ends with the component, or when the object becomes inactive.
    RoutineHandle StartRoutine(Routine routine);
    void StopRoutines();

private:
    friend class SceneObject;
    friend class LifeCycle;
    template <class T>
    friend class ByAge;

    SceneObject* object_ = nullptr;
    const Type* type_ = nullptr;
    bool enabled_ = true;
    bool woken_ = false;
    bool running_ = false;  // between OnEnable and OnDisable
    bool started_ = false;  // gets its steps while running; false again once destroyed
    bool hasRoutines_ = false;
    uint64_t age_ = 0;
    Component *older_ = nullptr, *younger_ = nullptr;
};

/// "TankMotor of "Tank001"", for logs.
std::string Describe(const Component& component);

}  // namespace Engine
