/*
 * Decides when the hooks of components run and keeps an exception in one from stopping the others.
 * Refresh compares what a component should be with what it is, calls the wake, enable and disable
 * hooks, and queues it for Start and for the step lists. Steps reach a component once Start has
 * marked it started. Destroyed ones are expired first, then wait with their memory until
 * RemoveDestroyed runs their last hooks and deletes them. All queues live in one shared State.
 */
#include "engine/core/life_cycle.h"

#include <algorithm>
#include <string>
#include <utility>

#include "engine/core/component.h"
#include "engine/core/event.h"
#include "engine/core/scene_object.h"
#include "engine/core/scenes.h"

namespace Engine {

struct LifeCycle::State {
    /// Who gets one kind of step, by order number and age. Changes wait for the next pass.
    struct StepList {
        const Hook Kind;
        const std::string_view Name;
        void (Component::*const Step)();

        std::vector<Component*> Members, Entering;
        // Set instead of erasing at once, because a hook may disable components while Run walks
        // Members.
        bool SomeLeft = false;

        void Update() {
            const auto left = [](const Component* member) { return !member->running_; };
            // A member that stopped and resumed since the last pass is running again, so it stays
            // here although Entering holds it too.
            if (std::exchange(SomeLeft, false)) std::erase_if(Members, left);
            if (Entering.empty()) return;
            std::erase_if(Entering, left);
            std::sort(Entering.begin(), Entering.end(), StepsBefore);
            const auto middle = Members.insert(Members.end(), Entering.begin(), Entering.end());
            // Both halves are sorted already, so merging is enough: with equal Order, ages 1, 4
            // and entering 2, 3 give 1, 2, 3, 4.
            std::inplace_merge(Members.begin(), middle, Members.end(), StepsBefore);
            // Who left and came back in between stands here twice.
            Members.erase(std::unique(Members.begin(), Members.end()), Members.end());
            Entering.clear();
        }

        void Run() {
            Update();
            for (Component* member : Members) {
                // Checked for each call, as an earlier member's step may have disabled or expired
                // this one.
                if (member->running_ && member->started_) Call(*member, Name, Step);
            }
        }
    };

    StepList FixedSteps{HookFixedStep, "OnFixedStep", &Component::OnFixedStep};
    StepList Frames{HookFrame, "OnFrame", &Component::OnFrame};
    StepList LateFrames{HookLateFrame, "OnLateFrame", &Component::OnLateFrame};
    StepList* const StepLists[3] = {&FixedSteps, &Frames, &LateFrames};

    std::vector<Component*> Starting;   // enabled for the first time, not started yet
    std::vector<Component*> Finishing;  // destroyed, their last hooks come at the end of the frame
    std::vector<Referable*> Released;   // destroyed, their memory goes at the end of the frame
    ByAge<Component> Components;
};

// Never destroyed: static objects may hold templates and components while the process ends.
LifeCycle::State& LifeCycle::TheState() {
    static auto& state = *new State;
    return state;
}

ByAge<Component>& LifeCycle::Components() { return TheState().Components; }

// Lower Order goes first; among equals the smaller age_ does.
bool LifeCycle::StepsBefore(const Component* a, const Component* b) {
    return a->type_->Order != b->type_->Order ? a->type_->Order < b->type_->Order : a->age_ < b->age_;
}

// Args are deduced from the hook alone, and the values passed convert to them.
template <class... Args>
void LifeCycle::Call(Component& component, std::string_view hookName, void (Component::*hook)(Args...),
                     std::type_identity_t<Args>... args) {
    try {
        (component.*hook)(args...);
    } catch (...) {
        LogCaught(std::string(hookName) + " of " + Describe(component));
    }
}

void LifeCycle::Refresh(Component& component) {
    if (component.IsExpired() || component.object_->IsTemplate()) return;
    if (!component.woken_) {
        if (!component.object_->IsActive()) return;
        // Set before the call, so a Refresh from within OnWake does not wake it again. Waking
        // needs an active object, not an enabled component.
        component.woken_ = true;
        Call(component, "OnWake", &Component::OnWake);
    }
    if (!component.object_->IsActive()) component.StopRoutines();
    // Read after OnWake, which may have changed it.
    const bool run = component.IsActive();
    if (run == component.running_) return;
    component.running_ = run;

    State& state = TheState();
    for (State::StepList* list : state.StepLists) {
        if (!(component.type_->Hooks & list->Kind)) continue;
        if (run) {
            list->Entering.push_back(&component);
        } else {
            list->SomeLeft = true;
        }
    }
    // Queued even without an OnStart hook, since steps wait for started_. Toggling may queue it
    // twice; Start skips the second entry.
    if (run && !component.started_) state.Starting.push_back(&component);

    if (run) {
        Call(component, "OnEnable", &Component::OnEnable);
    } else {
        Call(component, "OnDisable", &Component::OnDisable);
    }
}

void LifeCycle::Start(Scene* opening) {
    auto& waiting = TheState().Starting;
    // An OnStart may enable further components, so this repeats until a round adds none. Swapping
    // keeps the vector being walked unchanged.
    while (!waiting.empty()) {
        std::vector<Component*> due;
        due.swap(waiting);
        std::sort(due.begin(), due.end(), StepsBefore);
        for (Component* component : due) {
            // One disabled meanwhile drops out here; Refresh queues it again when it next runs.
            if (!component->running_ || component->started_ || component->IsExpired()) continue;
            component->started_ = true;
            if (!(component->type_->Hooks & HookStart)) continue;
            Scenes::SetHome(component->object_->Scene() == opening ? opening : nullptr);
            Call(*component, "OnStart", &Component::OnStart);
        }
    }
    Scenes::SetHome(nullptr);
}

void LifeCycle::FixedStep() { TheState().FixedSteps.Run(); }
void LifeCycle::Frame() { TheState().Frames.Run(); }
void LifeCycle::LateFrame() { TheState().LateFrames.Run(); }

void LifeCycle::Report(Component& component, const Contact& contact) {
    // Asks for woken_ rather than running_, so disabled components on active objects get contacts
    // too.
    if (!(component.type_->Hooks & HookContact) || !component.woken_) return;
    if (component.IsExpired() || !component.object_->IsActive()) return;
    Call(component, "OnContact", &Component::OnContact, contact);
}

template <class... Args>
void LifeCycle::TellAll(std::string_view hookName, void (Component::*hook)(Args...),
                        std::type_identity_t<Args>... args) {
    // Hooks may create or destroy components, so the list is copied before the first call and
    // expiry checked before each.
    std::vector<Component*> woken;
    for (Component* component = Components().Oldest(); component; component = component->younger_) {
        if (component->woken_) woken.push_back(component);
    }
    for (Component* component : woken) {
        if (!component->IsExpired()) Call(*component, hookName, hook, args...);
    }
}

void LifeCycle::Pause(bool paused) { TellAll("OnPause", &Component::OnPause, paused); }
void LifeCycle::Focus(bool focused) { TellAll("OnFocus", &Component::OnFocus, focused); }
void LifeCycle::Quit() { TellAll("OnQuit", &Component::OnQuit); }

void LifeCycle::Expire(Component& component) {
    if (component.IsExpired()) return;
    component.Expire();
    // Ends its steps at once. running_ and woken_ stay set, as they tell Finish which last hooks
    // are due.
    component.started_ = false;
    if (component.age_) Components().Remove(component);
}

// Goes through all components once per stage, so no OnDestroy runs before every OnDisable here is
// done. Clearing each flag before its call keeps the hook from running twice.
void LifeCycle::Finish(const std::vector<Component*>& components) {
    State& state = TheState();
    for (Component* component : components) component->StopRoutines();
    for (Component* component : components) {
        if (!component->running_) continue;
        component->running_ = false;
        for (State::StepList* list : state.StepLists) list->SomeLeft = true;
        Call(*component, "OnDisable", &Component::OnDisable);
    }
    for (Component* component : components) {
        if (!component->woken_) continue;
        component->woken_ = false;
        Call(*component, "OnDestroy", &Component::OnDestroy);
    }
}

void LifeCycle::FinishLater(const std::vector<Component*>& components) {
    // Routines end now, while the hooks wait for RemoveDestroyed.
    for (Component* component : components) component->StopRoutines();
    auto& finishing = TheState().Finishing;
    finishing.insert(finishing.end(), components.begin(), components.end());
}

void LifeCycle::ReleaseLater(Referable* target) { TheState().Released.push_back(target); }

// Must not be called from within a step, since Update changes the Members that Run is walking.
void LifeCycle::RemoveDestroyed() {
    State& state = TheState();
    while (!state.Finishing.empty()) {  // last hooks may destroy others
        std::vector<Component*> finishing;
        finishing.swap(state.Finishing);
        Finish(finishing);
    }
    if (state.Released.empty()) return;

    // Finish has cleared running_, so this and the next line drop the pointers to finished
    // components before their memory goes.
    for (State::StepList* list : state.StepLists) list->Update();
    std::erase_if(state.Starting, [](const Component* component) { return !component->running_; });
    std::vector<Referable*> released;
    // Whatever a destructor releases in turn lands in the emptied list and waits for the next
    // call.
    released.swap(state.Released);
    for (Referable* target : released) delete target;
}

}  // namespace Engine
