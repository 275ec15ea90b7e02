/*
 * Declares the two components behind the arena's test panel: one passes the wishes of its controls
 * on to the tank and the camera, the other shows on a text and a picture how it is being touched.
 * They do not call each other.
 */
#pragma once

#include <string>

#include "engine/audio/audio_source.h"
#include "engine/core/component.h"
#include "engine/core/scene_object.h"
#include "engine/ui/image.h"
#include "engine/ui/pointer_event.h"
#include "engine/ui/text.h"
#include "game/core/engine_names.h"

namespace Dev {

/// What the test panel of the arena calls.
class ArenaPanel final : public Engine::Component {
public:
    // Player must carry an ArenaDriver and an ArenaTank, and Camera an ArenaCamera; the methods
    // fetch these without a check.
    Engine::Ref<Engine::SceneObject> Player, Camera;
    Engine::Ref<Engine::Text> Report;

    void ChangeTank(const std::string& number);
    void Upgrade();
    void SetDistance(const std::string& metres);
    void Follow(const std::string& follows);
    // Needs an AudioSource on the panel's own object.
    void Click();

    void OnFrame() override;

    static void Fields(auto&& f) {
        f(Member<&ArenaPanel::Player>);
        f(Member<&ArenaPanel::Camera>);
        f(Member<&ArenaPanel::Report>);
    }
};

/// Tells what a finger does with it.
class ArenaButton final : public Engine::Component,
                          public Engine::PointerDownHandler,
                          public Engine::PointerUpHandler,
                          public Engine::DragHandler {
public:
    Engine::Ref<Engine::Text> Report;
    Engine::Ref<Engine::Image> Charge;  // fills while the button is held

    void OnPointerDown(Engine::PointerEvent& event) override;
    void OnPointerUp(Engine::PointerEvent& event) override;
    void OnDrag(Engine::PointerEvent& event) override;
    void OnFrame() override;

    static void Fields(auto&& f) {
        f(Member<&ArenaButton::Report>);
        f(Member<&ArenaButton::Charge>);
    }

private:
    void Discharge();

    // The game time at which the press began; negative while nothing is held.
    float heldSince_ = -1;
};

}  // namespace Dev
