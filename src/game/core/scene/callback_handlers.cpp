/*
 * Turns contacts and animation callbacks into events that listeners can subscribe to, without
 * being components themselves.
 */
#include "game/core/scene/callback_handlers.h"

#include "engine/animation/animation_operation.h"
#include "engine/core/field_table.h"

namespace Vornholt::Game::Core {

namespace {

static_assert(Engine::Registered<CollisionCallbackHandler>);
static_assert(Engine::Registered<AnimationCallbackHandler>);
const Engine::AnimationOperation callback("OnAnimationCallback", &AnimationCallbackHandler::OnAnimationCallback);

}  // namespace

void CollisionCallbackHandler::OnContact(const Engine::Contact& contact) {
    // The row is the kind of contact, the column its phase, so both must follow the numbering of
    // the enums. Kind 1 with phase 0 raises `OnCollisionEnterEvent`.
    ContactEvent* const events[2][3] = {{&OnTriggerEnterEvent, &OnTriggerStayEvent, &OnTriggerExitEvent},
                                        {&OnCollisionEnterEvent, &OnCollisionStayEvent, &OnCollisionExitEvent}};
    events[static_cast<int>(contact.Kind)][static_cast<int>(contact.Phase)]->Raise(*this, *contact.Other);
}

}  // namespace Vornholt::Game::Core
