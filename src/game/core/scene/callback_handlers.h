#pragma once

#include <string>

#include "engine/core/component.h"
#include "engine/core/event.h"
#include "engine/physics/contact.h"

namespace Vornholt::Game::Core {

/// Lets others than components hear what touches an object. Every listener also gets the handler, so that one can serve
/// several.
class CollisionCallbackHandler final : public Engine::Component {
public:
    using ContactEvent = Engine::Event<CollisionCallbackHandler&, Engine::Collider&>;

    /// A trigger, or a collider that blocks; entered, touched in this fixed step, left.
    ContactEvent OnTriggerEnterEvent, OnTriggerStayEvent, OnTriggerExitEvent;
    ContactEvent OnCollisionEnterEvent, OnCollisionStayEvent, OnCollisionExitEvent;

    void OnContact(const Engine::Contact& contact) override;
};

/// Passes on the events of an animation, which carry a text.
class AnimationCallbackHandler final : public Engine::Component {
public:
    Engine::Event<AnimationCallbackHandler&, const std::string&> OnAnimationEvent;

    void OnAnimationCallback(const std::string& text) { OnAnimationEvent.Raise(*this, text); }
};

}  // namespace Vornholt::Game::Core
