/*
 * The fixture shared by the tests of the user interface: it puts an event system and a canvas into
 * the test world, makes rectangles and images on it, and plays fingers. Touch and Lift each run
 * one frame, so their effects can be checked right after them.
 */
#pragma once

#include "engine/core/scene_object.h"
#include "engine/input/input.h"
#include "engine/render/screen.h"
#include "engine/test_world.h"
#include "engine/ui/canvas.h"
#include "engine/ui/event_system.h"
#include "engine/ui/image.h"
#include "engine/ui/raycaster.h"

namespace Engine {

/// A screen of 1000 x 500 with a canvas on it, and fingers to touch it.
class UiWorld : public TestWorld {
protected:
    UiWorld() {
        // Set before the canvas exists, so that it never sees another size.
        Screen::Width = 1000;
        Screen::Height = 500;
        SceneObject::Create("EventSystem")->AddComponent<EventSystem>();
        SceneObject* object = SceneObject::Create("Canvas");
        Canvas = object->AddComponent<Engine::Canvas>();
        object->AddComponent<CanvasRaycaster>();
    }
    ~UiWorld() override {
        // Fingers still down are released while the objects are there to hear of it. Input and
        // screen size are shared by all tests and must not leak into the next.
        Input::ReleaseAll();
        Step();
        Screen::Width = 1280;
        Screen::Height = 720;
    }

    /// From the lower left corner of its parent, or of the canvas.
    Rectangle& Make(const std::string& name, const Rect& place, SceneObject* parent = nullptr) {
        auto& rectangle = Rectangle::Of(*SceneObject::Create(name, parent ? parent : Canvas->Object()));
        rectangle.SetAnchor(Rectangle::Place::BottomLeft);
        rectangle.SetAnchoredPosition({place.X, place.Y});
        rectangle.SetSizeDelta({place.Width, place.Height});
        return rectangle;
    }
    /// The same with an image, which takes hits.
    template <class... Components>
    SceneObject& MakeImage(const std::string& name, const Rect& place, SceneObject* parent = nullptr) {
        SceneObject& object = *Make(name, place, parent).Object();
        // The image comes first, then the components in the order given, which is also the order
        // in which handlers on one object are called.
        object.AddComponent<Image>();
        (object.AddComponent<Components>(), ...);
        return object;
    }

    static void Touch(Vector2 position, int finger = 0) {
        Input::SetPointer(finger, position, true);
        Step();
    }
    // Lifts the finger where it was last. An unknown finger does nothing and runs no frame.
    static void Lift(int finger = 0) {
        for (const Input::Pointer& pointer : Input::Pointers()) {
            if (pointer.Id == finger) return Lift(pointer.Position, finger);
        }
    }
    static void Lift(Vector2 position, int finger) {
        Input::SetPointer(finger, position, false);
        Step();
    }
    static void Tap(Vector2 position) {
        Touch(position);
        Lift();
    }

    // Hides the type of the same name, which therefore has to be written as Engine::Canvas in here
    // and in tests.
    Engine::Canvas* Canvas = nullptr;
};

}  // namespace Engine
