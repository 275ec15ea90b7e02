#pragma once

#include <memory>
#include <vector>

#include "engine/core/component.h"
#include "engine/core/event.h"
#include "engine/core/fields.h"
#include "engine/core/scene_object.h"
#include "engine/render/active_list.h"
#include "engine/ui/pointer_event.h"

namespace Engine {

/// Sends what pointers do to the objects below them. Of several, the oldest active one works.
///
/// When a pointer is lifted: up, click, end of the drag. The click needs the pressed object to be still under the
/// pointer, and comes after a drag, too. A drag begins when the pointer has moved beyond the threshold. When it goes to
/// another object than the pressed one, as to a list under a button, the pressed one gets its up at once and no click.
class EventSystem : public Component, public ActiveList<EventSystem> {
public:
    float DragThreshold = 10;  // pixels

    /// Null when there is none.
    static EventSystem* Current();

    /// All hits of all raycasters: first what lies on the screen, the uppermost first, then by distance.
    static void RaycastAll(const PointerEvent& event, std::vector<PointerHit>& hits);

    /// The nearest object, from this one upwards, that hears of such events; null when there is none.
    template <class Handler>
    static SceneObject* Receiver(SceneObject* from) {
        for (SceneObject* object = from; object; object = object->Parent()) {
            if (Hears<Handler>(*object)) return object;
        }
        return nullptr;
    }

    /// Lets all components of an active object that handle this kind do so, each behind a barrier. False when there is
    /// none.
    ///     EventSystem::Execute(target, &PointerClickHandler::OnPointerClick, event);
    template <class Handler>
    static bool Execute(SceneObject* target, void (Handler::*handle)(PointerEvent&), PointerEvent& event) {
        bool done = false;
        if (!target || target->IsExpired()) return false;
        const std::vector<Component*> components = target->Components();  // a handler may change the list
        for (Component* component : components) {
            if (!component->IsActive()) continue;
            auto* handler = dynamic_cast<Handler*>(component);
            if (!handler) continue;
            done = true;
            Guarded([&] { (handler->*handle)(event); });
        }
        return done;
    }

    /// Presses at the object and below it end without a click, since it stands for something else from now on.
    static void DropClicks(const SceneObject& object);

    /// Reads the pointers of this frame.
    void Process();

    void OnEnable() override { Add(this); }
    void OnFocus(bool focused) override;
    void OnDisable() override;

    static void Fields(auto&& f) { f(Member<&EventSystem::DragThreshold>); }

private:
    template <class Handler>
    static bool Hears(const SceneObject& object) {
        for (Component* component : object.Components()) {
            if (component->IsActive() && dynamic_cast<Handler*>(component)) return true;
        }
        return false;
    }

    PointerEvent& EventOf(int pointer);
    void Follow(int pointer, Vector2 position, bool held);
    void Hover(PointerEvent& event, SceneObject* over);
    void Press(PointerEvent& event);
    void Move(PointerEvent& event);
    void Release(PointerEvent& event);

    struct Pointer {
        std::unique_ptr<PointerEvent> Event;
        Ref<SceneObject> Over;
    };
    std::vector<Pointer> pointers_;
    std::vector<PointerHit> hits_;
};

}  // namespace Engine
