#pragma once

#include "engine/core/ref.h"
#include "engine/math/vector.h"

namespace Engine {

class Camera;
class Raycaster;
class SceneObject;

/// What a pointer has met.
struct PointerHit {
    Ref<SceneObject> Object;
    Ref<Engine::Raycaster> Raycaster;
    float Distance = 0;
    Vector3 WorldPosition, WorldNormal;  // zero on overlay canvases, which stand for no place in the world
    int SortingOrder = 0;
    int Depth = 0;  // on canvases: what is drawn later has more
};

/// One pointer. There is one event object for each, kept current: who holds it sees where the pointer is now.
class PointerEvent final : public Referable {
public:
    int Id = 0;        // fingers count from 0; the mouse is `Input::Mouse`
    Vector2 Position;  // pixels, y up from the lower left corner
    Vector2 PressPosition;
    Vector2 Step;  // since the last frame
    /// Through which it was pressed; none on overlay canvases.
    Ref<Camera> PressCamera;
    /// Who got the press, or would get the click; none once another object has taken the drag.
    Ref<SceneObject> Pressed;
    /// Who gets the click if the pointer is lifted above it: the pressed object, or one that has it inside.
    Ref<SceneObject> Clicked;
    /// Who gets the drag, whether or not it has begun.
    Ref<SceneObject> Dragged;
    bool Dragging = false;
    bool Used = false;  // for game code: a handler has acted on it. False again with the next press
    PointerHit Hit;     // the uppermost; without object when there is none

    bool IsDown = false;
    Vector2 Wheel;  // turns of the mouse wheel, during `OnScroll`
};

// What a component implements to hear of pointers. The receiver of a kind is the nearest object, from the hit upwards,
// with an active component for that kind; all such components on it get the event, in component order.

struct PointerDownHandler {
    virtual void OnPointerDown(PointerEvent& event) = 0;
};
struct PointerUpHandler {
    virtual void OnPointerUp(PointerEvent& event) = 0;
};
struct PointerEnterHandler {
    virtual void OnPointerEnter(PointerEvent& event) = 0;
};
struct PointerExitHandler {
    virtual void OnPointerExit(PointerEvent& event) = 0;
};
struct PointerClickHandler {
    virtual void OnPointerClick(PointerEvent& event) = 0;
};
struct BeginDragHandler {
    virtual void OnBeginDrag(PointerEvent& event) = 0;
};
struct DragHandler {
    virtual void OnDrag(PointerEvent& event) = 0;
};
struct EndDragHandler {
    virtual void OnEndDrag(PointerEvent& event) = 0;
};
struct ScrollHandler {
    virtual void OnScroll(PointerEvent& event) = 0;
};

}  // namespace Engine
