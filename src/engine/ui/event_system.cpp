/*
 * Turns pointer input into enter, exit, down, up, click, drag and scroll calls on scene objects. A
 * loop step runs Process on the current system. Follow finds what lies below a pointer, updates
 * the hovering, then drags or releases; Press comes after it, as it needs the hit found there. One
 * PointerEvent per pointer carries the press between these steps: Press fills in Pressed, Clicked
 * and Dragged, Move may clear the first two, and Release uses them up.
 */
#include "engine/ui/event_system.h"

#include <algorithm>

#include "engine/core/field_table.h"
#include "engine/core/loop.h"
#include "engine/input/input.h"
#include "engine/render/camera.h"
#include "engine/ui/raycaster.h"

namespace Engine {

namespace {

static_assert(Registered<EventSystem>);

// The constant is there for its initializer, which adds the step at static initialization. The
// system is looked up anew at each run, so systems may come and go.
const bool pointersAdded = [] {
    Loop::AddStep(Loop::Stage::Pointers, [] {
        if (EventSystem* system = EventSystem::Current()) system->Process();
    });
    return true;
}();

bool LiesAbove(const PointerHit& a, const PointerHit& b) {
    const Camera* const cameras[] = {a.Raycaster ? a.Raycaster->EventCamera() : nullptr,
                                     b.Raycaster ? b.Raycaster->EventCamera() : nullptr};
    // True when just one of the two has a camera; the one without lies on the screen and wins.
    // Distance counts only between hits with cameras of equal depth.
    if (!cameras[0] != !cameras[1]) return !cameras[0];
    if (cameras[0] && cameras[0]->Depth != cameras[1]->Depth) return cameras[0]->Depth > cameras[1]->Depth;
    if (cameras[0] && a.Distance != b.Distance) return a.Distance < b.Distance;
    return a.SortingOrder != b.SortingOrder ? a.SortingOrder > b.SortingOrder : a.Depth > b.Depth;
}

}  // namespace

EventSystem* EventSystem::Current() {
    // A single enabled system needs no search through the scene.
    if (All().size() < 2) return All().empty() ? nullptr : All().front();
    for (EventSystem* system : SceneObject::FindComponents<EventSystem>()) {  // the oldest first
        if (system->IsActive()) return system;
    }
    return nullptr;
}

void EventSystem::RaycastAll(const PointerEvent& event, std::vector<PointerHit>& hits) {
    hits.clear();
    for (Raycaster* raycaster : Raycaster::All()) raycaster->Raycast(event, hits);
    std::sort(hits.begin(), hits.end(), LiesAbove);
}

void EventSystem::DropClicks(const SceneObject& object) {
    for (const EventSystem* system : All()) {
        for (const Pointer& pointer : system->pointers_) {
            // The walk starts at the clicked object itself, so a press on the object counts as
            // well as one below it. Only the click is dropped: the up and the end of a drag still
            // arrive.
            const SceneObject* clicked = pointer.Event->Clicked.Get();
            while (clicked && clicked != &object) clicked = clicked->Parent();
            if (clicked) pointer.Event->Clicked = nullptr;
        }
    }
}

PointerEvent& EventSystem::EventOf(int pointer) {
    for (const Pointer& known : pointers_) {
        if (known.Event->Id == pointer) return *known.Event;
    }
    // The event has its own allocation, so references to it stay valid when the vector grows.
    pointers_.push_back({std::make_unique<PointerEvent>(), {}});
    pointers_.back().Event->Id = pointer;
    return *pointers_.back().Event;
}

void EventSystem::Process() {
    // By value and index: a handler may feed the input or run another pass.
    for (size_t i = 0; i < Input::PointerChanges().size(); ++i) {
        const Input::Pointer change = Input::PointerChanges()[i];
        Follow(change.Id, change.Position, change.Held);
        // A held change of a pointer that is down already is only a move, which Follow has dealt
        // with.
        if (PointerEvent& event = EventOf(change.Id); change.Held && !event.IsDown) Press(event);
    }
    for (size_t i = 0; i < Input::Pointers().size(); ++i) {
        const Input::Pointer pointer = Input::Pointers()[i];
        // These are followed even without a change, since objects may move below a resting
        // pointer. With an unchanged position the step is zero, and a running drag gets no further
        // call.
        if (pointer.Held || pointer.Id == Input::Mouse) Follow(pointer.Id, pointer.Position, pointer.Held);
        if (const Vector2 wheel = Input::Wheel(); pointer.Id == Input::Mouse && (wheel.X != 0 || wheel.Y != 0)) {
            PointerEvent& event = EventOf(pointer.Id);
            event.Wheel = wheel;
            Execute(Receiver<ScrollHandler>(event.Hit.Object.Get()), &ScrollHandler::OnScroll, event);
        }
    }
}

/// Brings a pointer to its new position, dragging on the way, and releases it there unless it is held.
void EventSystem::Follow(int pointer, Vector2 position, bool held) {
    PointerEvent& event = EventOf(pointer);
    const bool isFinger = pointer != Input::Mouse;
    // The last position of a lifted finger belongs to an earlier touch: landing at (300, 200)
    // after lifting at (10, 10) is no step of (290, 190).
    event.Step = isFinger && !event.IsDown ? Vector2{} : position - event.Position;
    event.Position = position;
    RaycastAll(event, hits_);
    event.Hit = hits_.empty() ? PointerHit() : hits_.front();
    Hover(event, event.Hit.Object.Get());
    if (event.IsDown) Move(event);
    if (held) return;
    if (event.IsDown) Release(event);
    // A lifted finger is over nothing, while the mouse still is. This follows the release, so the
    // up comes before the exit.
    if (isFinger) Hover(event, nullptr);
}

void EventSystem::Hover(PointerEvent& event, SceneObject* over) {
    Ref<SceneObject>& known =
        std::ranges::find(pointers_, &event, [](const Pointer& p) { return p.Event.get(); })->Over;
    if (known == over) return;
    SceneObject* before = known.Get();
    // Stored before the handlers run: a pass started by one of them sees the new object, and the
    // reference into the vector is no longer needed if that pass makes it grow.
    known = over;
    // Moving between the parts of a button is no event for the button.
    SceneObject* left = Receiver<PointerExitHandler>(before);
    if (left && left != Receiver<PointerExitHandler>(over)) Execute(left, &PointerExitHandler::OnPointerExit, event);
    SceneObject* entered = Receiver<PointerEnterHandler>(over);
    if (entered && entered != Receiver<PointerEnterHandler>(before)) {
        Execute(entered, &PointerEnterHandler::OnPointerEnter, event);
    }
}

void EventSystem::Press(PointerEvent& event) {
    SceneObject* hit = event.Hit.Object.Get();
    event.IsDown = true;
    event.Dragging = event.Used = false;
    event.PressPosition = event.Position;
    event.PressCamera = event.Hit.Raycaster ? event.Hit.Raycaster->EventCamera() : nullptr;
    SceneObject* receiver = Receiver<PointerDownHandler>(hit);
    event.Clicked = Receiver<PointerClickHandler>(hit);
    // Where nothing hears the down, the click receiver counts as pressed, so that it gets the up
    // and Move can compare it with the dragged object.
    event.Pressed = receiver ? receiver : event.Clicked.Get();
    event.Dragged = Receiver<DragHandler>(hit);
    Execute(receiver, &PointerDownHandler::OnPointerDown, event);
}

void EventSystem::Move(PointerEvent& event) {
    SceneObject* dragged = event.Dragged.Get();
    if (!dragged || !dragged->IsActive()) return;
    if (!event.Dragging) {
        // With a threshold of 10, a move by (6, 8) is exactly 10 long and starts nothing yet; (6,
        // 9) does. Once the drag runs, the distance no longer matters.
        if ((event.Position - event.PressPosition).Magnitude() <= DragThreshold) return;
        Execute(dragged, &BeginDragHandler::OnBeginDrag, event);
        event.Dragging = true;
    } else if (event.Step.X == 0 && event.Step.Y == 0) {
        return;
    }
    // For a button in a list that takes the drag, the button gets its up here. Pressed is then
    // null, which makes the next test drop the click too. An object that is pressed, clicked and
    // dragged at once keeps its click.
    if (event.Pressed != event.Dragged) {
        Execute(event.Pressed.Get(), &PointerUpHandler::OnPointerUp, event);
        event.Pressed = nullptr;
    }
    if (event.Clicked != event.Pressed) event.Clicked = nullptr;
    Execute(event.Dragged.Get(), &DragHandler::OnDrag, event);
}

void EventSystem::Release(PointerEvent& event) {
    Execute(event.Pressed.Get(), &PointerUpHandler::OnPointerUp, event);
    // Read after the up, so a handler of the up can still prevent the click through DropClicks. If
    // both sides of the comparison are null, Execute does nothing.
    SceneObject* clicked = event.Clicked.Get();
    if (Receiver<PointerClickHandler>(event.Hit.Object.Get()) == clicked) {
        Execute(clicked, &PointerClickHandler::OnPointerClick, event);
    }
    if (event.Dragging) Execute(event.Dragged.Get(), &EndDragHandler::OnEndDrag, event);
    event.IsDown = event.Dragging = false;
    event.Pressed = event.Clicked = event.Dragged = nullptr;
}

/// All pointers are let go then. Who holds a button has not decided to press it.
void EventSystem::OnFocus(bool focused) {
    if (focused) return;
    // The press itself goes on, so Release still sends the up and the end of a drag.
    for (const Pointer& pointer : pointers_) pointer.Event->Clicked = nullptr;
}

void EventSystem::OnDisable() {
    Remove(this);
    for (const Pointer& pointer : pointers_) {
        // With an empty hit, Release finds no click receiver under the pointer, yet still sends
        // the up and the end of a drag, so nothing stays pressed.
        pointer.Event->Hit = {};  // no click
        if (pointer.Event->IsDown) Release(*pointer.Event);
    }
}

}  // namespace Engine
