/*
 * Tries out helpers for scenes in an otherwise empty test world: a wrapper that makes a button of
 * an axis, a handler that passes trigger contacts on to subscribers, and lookups by the names and
 * parents of objects. The tests share nothing but the kind of world they run in, and each builds
 * the objects it needs.
 */
#include <gmock/gmock.h>

#include "engine/core/layers.h"
#include "engine/core/scene_object.h"
#include "engine/input/input.h"
#include "engine/physics/character_controller.h"
#include "engine/test_world.h"
#include "game/core/scene/callback_handlers.h"
#include "game/core/scene/container_component.h"
#include "game/core/scene/controller_button_wrapper.h"
#include "game/core/scene/map_object_link.h"

namespace Vornholt::Game::Core {

using Engine::Input;

class SceneSupportTest : public Engine::TestWorld {};

TEST_F(SceneSupportTest, ATriggerOfAPadIsAButton) {
    ControllerButtonWrapper trigger("RightTrigger"), button("PadA");
    std::string calls;
    // The wrapper compares each value with the one before, so it is updated once per value. Going
    // from 0.05 to 0.5 is a press, 0.95 holds it, and the return to 0.05 is a release that is
    // reported once.
    for (const float value : {0.05f, 0.5f, 0.95f, 0.05f, 0.05f}) {
        Input::SetAxis("RightTrigger", value);
        trigger.UpdateButton();
        // Down is asked before held, so a step at which both are true counts as 'd'.
        calls += trigger.GetButtonDown() ? 'd' : trigger.GetButton() ? 'h' : trigger.GetButtonUp() ? 'u' : '-';
    }
    EXPECT_EQ(calls, "-dhu-");
    Input::SetKey("PadA", true);
    EXPECT_TRUE(button.GetButton());
    // The state of the input is static and would otherwise carry the pressed key over into other
    // tests.
    Input::ReleaseAll();
}

TEST_F(SceneSupportTest, AnybodyCanListenToTheTriggersOfAModel) {
    SceneObject* area = SceneObject::Create("area");
    area->SetLayer(Engine::Layers::CaptureArea);
    area->AddComponent<Engine::SphereCollider>()->SetTrigger(true);
    auto* handler = area->AddComponent<CollisionCallbackHandler>();
    SceneObject* tank = SceneObject::Create("tank");
    tank->SetLayer(Engine::Layers::Unit);
    tank->AddComponent<Engine::CharacterController>();

    std::string calls;
    // The name is captured by value because the parameter is gone when the event fires, while the
    // text is captured by reference to collect all calls in order.
    const auto note = [&](CollisionCallbackHandler::ContactEvent& event, const char* name) {
        return event.Subscribe([&calls, name, handler, tank](CollisionCallbackHandler& which, Engine::Collider& other) {
            EXPECT_EQ(&which, handler);
            EXPECT_EQ(other.Object(), tank);
            calls += name;
        });
    };
    const Engine::Subscription subscriptions[] = {note(handler->OnTriggerEnterEvent, "enter "),
                                                  note(handler->OnTriggerStayEvent, "stay "),
                                                  note(handler->OnTriggerExitEvent, "exit")};
    Step(2);
    // Destroying the tank must also end the contact, and the exit callback still gets a collider
    // that leads to the tank.
    Engine::Destroy(tank);
    Step();
    EXPECT_EQ(calls, "enter stay stay exit");
}

TEST_F(SceneSupportTest, FindsWhatIsKeptOnNamedObjects) {
    // With false the lookup only searches and may return null; with true it creates the object
    // once and finds the same one again later.
    EXPECT_EQ(ContainerComponent::Get("_Box", false), nullptr);
    ContainerComponent* box = ContainerComponent::Get("_Box", true);
    EXPECT_EQ(ContainerComponent::Get("_Box", true), box);

    const SceneObject* lid = SceneObject::Create("lid", box->Object());
    // The name is the path from the root down, with a '>' before each object.
    EXPECT_EQ(CommonHelper::GetFullname(lid), ">_Box>lid");
    EXPECT_EQ(CommonHelper::GetMapObject(*lid), nullptr);
}

}  // namespace Vornholt::Game::Core
